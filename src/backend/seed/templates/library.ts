// The templates of the demonstration workspace, in its own colours.

import { deckId } from "backend/seed/compose/deck";
import { carriage, crescent, house } from "backend/seed/decks/house";
import { coffeeByTheWindow, viaduct } from "backend/seed/drawings/viaduct";
import type { LibraryTemplate } from "backend/seed/library-templates";
import {
  body,
  chart,
  circle,
  columns,
  display,
  edged,
  entry,
  focus,
  headline,
  icon,
  image,
  type Page,
  page,
  pill,
  rect,
  standing,
  stylesIn,
  table,
  themed,
  topic,
  withoutScale,
} from "backend/seed/templates/kit";
import { entitiesOf } from "backend/seed/templates/template";

/**
 * The carriages and crescents come from the same module and are handed these colours below, so
 * drawings and slides match.
 */
const { cream, pine, red, gold, peach, mint, deep } = house;
/**
 * Holds what the three styles have in common, and returns a function that adds a name and colours.
 * A change of face or size here reaches every template in the library.
 */
const style = stylesIn({
  headlines: { fontFamily: "font-Outfit", fontWeight: 800, letterSpacing: -0.02 },
  text: "Lato",
  sizes: [180],
});
/**
 * Cream shapes drawn on this style vanish into its ground unless something lies behind or around
 * them, which is why the stops below have a red edge.
 */
const day = style("Vesper slides, day", { ground: cream, ink: pine, soft: "#2f5650", accent: red });
/**
 * Turns the day round, with pine as the ground and cream as the ink. Parts that appear on both
 * should therefore take their colour from the style and not name one.
 */
const night = style("Vesper slides, night", { ground: pine, ink: cream, soft: mint, accent: gold });
/**
 * Ink and soft are the same here, so the two don't differ on a notice. It also names the colour
 * that goes on its accent, which day and night leave out.
 */
const notice = style("Vesper notices", { ground: gold, ink: deep, soft: deep, accent: pine, onAccent: cream });

/**
 * Serves day and night slides alike, so the bar is themed and the texts name no colour. The words
 * start 156 below the cell's top and end with the cell: of 500 they get 344.
 */
const points = (items: readonly (readonly [string, string])[]) =>
  columns([120, 420, 1680, 500], 56, items, ([name, words], [x, y, w, h]) => [
    pill([x, y, w, 12], themed),
    headline([x, y + 48, w, 90], name, { size: 70 }),
    body([x, y + 156, w, h - 156], words, { size: 48 }),
  ]);

/**
 * Index 0 counts as false, so the first panel is gold and the rest are mint. Both stay the same in
 * any style, and so the words are fixed to pine. The figure takes the style's ink, which is pine
 * on the day slides where this is used. The words end 48 above the panel's bottom, as 280 + h -
 * 328 is h - 48.
 */
const figures = (items: readonly (readonly [string, string])[]) =>
  columns([120, 360, 1680, 520], 36, items, ([figure, words], [x, y, w, h], index) => [
    rect([x, y, w, h], index ? mint : gold, 36),
    display([x + 48, y + 60, w - 64, 130], figure, { size: 100 }),
    body([x + 48, y + 280, w - 96, h - 328], words, { ...standing, color: pine }),
  ]);

/**
 * The line runs from 488 to 512, with its middle at 500, and the discs are centred there too: 456
 * + 44 is 500. Shift the one and the other has to follow. The line is listed first so that the
 * discs cover it. Their cream is the ground of the day style, in which both timelines are set, so
 * they look like openings in the line.
 */
const stops = (items: readonly (readonly [string, string])[]) => [
  pill([120, 488, 1680, 24], themed),
  columns([120, 456, 1680, 460], 40, items, ([name, words], [x, y, w, h]) => [
    edged(circle([x + 44, y + 44], 44, cream), red, 16),
    entry([x, y + 130, w - 20, h - 130], name, words),
  ]),
];

/**
 * Adds the heading itself, so callers pass just their lines, each with three cells; the type
 * doesn't check that number. The columns add up to 1672. With three lines the table is four rows
 * of 130 high and ends at 340 + 520 = 860.
 */
const tasks = (lines: readonly (readonly string[])[]) =>
  table([120, 340], { columns: [1032, 320, 320], rowHeight: 130, fontSize: 1 }, [["What", "Who", "By"], ...lines]);

/**
 * The sign is centred on the disc: 1430 + 130 is 1560 and 410 + 130 is 540. It comes after the
 * disc in the list, or it would be hidden. The disc reaches left to 1320, and the texts stop at
 * 1220 at the latest, so longer words wrap before they touch it.
 */
const announcement = (sign: string, words: string, more: string) => [
  circle([1560, 540], 240, themed),
  icon(sign, [1430, 410, 260], cream),
  display([120, 110, 1060, 560], words, { ...standing, size: 150 }),
  body([120, 720, 1100, 240], more, { size: 52 }),
];

/**
 * On the first slide both texts end by 360, which leaves the rest of the height to the viaduct
 * behind them. Parts may be nested, as with points, which returns a list of its own.
 */
const houseSlides = [
  page(
    day,
    [
      display([120, 40, 1680, 230], "Your title here", { ...standing, size: 110 }),
      body([120, 290, 1200, 70], "Your name, and the day", { size: 52 }),
    ],
    { backdrop: viaduct },
  ),
  page(night, [crescent([1620, 270], 150, gold), display([120, 400, 1400, 560], "A new part begins", standing)]),
  page(day, [
    topic("Three points, no more"),
    points([
      ["What", "The thing itself, in a passenger’s words."],
      ["Why", "What gets better, on board or in the yard."],
      ["When", "The first night on which somebody will notice."],
    ]),
  ]),
  page(night, [
    image(coffeeByTheWindow, [960, 0, 960, 1080]),
    headline([120, 140, 760, 380], "A picture and a thought", standing),
    body([120, 560, 720, 380], "Take the picture from the library, so that it is one of ours."),
  ]),
  page(day, [
    topic("Say what the chart shows"),
    chart(
      "bar",
      [120, 330, 1680, 640],
      { categories: ["May", "Jun", "Jul", "Aug", "Sep", "Oct"], series: { "Beds sold": [76, 93, 98, 97, 88, 64] } },
      { ...withoutScale, barWidth: 200, cornerRadius: 18 },
    ),
  ]),
  page(night, [
    circle([1610, 300], 150, cream),
    display([120, 300, 1280, 400], "Thank you", { ...standing, size: 220 }),
    body([120, 740, 1200, 120], "you@vesper.example"),
  ]),
];

/**
 * The carriages stand 570 apart, 30 more than the 540 that each is given as its size, so change
 * the two together. The dark strip below them starts at 932 and is 148 high, which takes it to the
 * slide's lower edge at 1080.
 */
const depotUpdate = [
  page(night, [
    display([120, 80, 1680, 380], "From the depot", { ...standing, size: 150 }),
    body([120, 480, 1200, 70], "The month in five minutes", { size: 48 }),
    [120, 690, 1260].map((left) =>
      carriage([left, 770], 540, { body: cream, stripe: red, windows: gold, wheels: deep }),
    ),
    rect([0, 932, 1920, 148], deep),
  ]),
  page(day, [
    topic("The fleet this month"),
    figures([
      ["22", "of 24 carriages are in service"],
      ["3", "faults found on the way, none serious"],
      ["96%", "of trains left the yard on time"],
    ]),
  ]),
  page(day, [
    topic("In the shed"),
    points([
      ["Finished", "New mattresses in carriages 4 to 9."],
      ["Under way", "The heating of carriage 12, until the 20th."],
      ["Waiting", "Two door motors, promised for next week."],
    ]),
  ]),
  page(day, [
    topic("What we need from you"),
    tasks([
      ["Report cold cabins by their number", "Conductors", "Every night"],
      ["Approve the order for wheel sets", "Mara", "Friday"],
      ["Keep track 3 free for the crane", "Control", "The 14th"],
    ]),
  ]),
];

/**
 * The picture fills the right side to the edge, 1060 + 860 = 1920, and the title ends 40 before
 * it. Stops appear in the order given, and times are plain text: sorting them would put 00:30
 * before 20:40.
 */
const newStop = [
  page(day, [
    image(viaduct, [1060, 0, 860, 1080], focus(85)),
    display([120, 90, 900, 650], "Why we should stop here", { ...standing, size: 130 }),
    body([120, 790, 860, 140], "The town’s name, and yours"),
  ]),
  page(day, [
    topic("Who would get on"),
    figures([
      ["18k", "people live within half an hour"],
      ["14", "of them on an average night"],
      ["4 min", "added to the whole journey"],
    ]),
  ]),
  page(day, [
    topic("Where it fits into the night"),
    stops([
      ["20:40", "Hallow Hill"],
      ["22:15", "Brack"],
      ["23:05", "The new stop"],
      ["00:30", "Lower Tarn"],
    ]),
  ]),
  page(night, [
    topic("What it takes"),
    points([
      ["Platform", "Long enough for six carriages, and lit."],
      ["People", "One person for an hour, evening and morning."],
      ["Money", "What it costs, and when it has paid for itself."],
    ]),
  ]),
];

/**
 * The first notice contains "the tea is", which the entry in decks repeats under unpublished, so
 * reword the two together. The last slide isn't an announcement, because it shows a crescent in
 * place of a sign, but it keeps the same places for its texts.
 */
const stationNotices = [
  page(notice, announcement("clock", "Tonight we leave at 21:10", "The waiting room is open, and the tea is on us.")),
  page(notice, announcement("signpost", "Please go to platform 2", "Over the bridge, or by the lift at its far end.")),
  page(notice, announcement("bus", "A bus takes you to Brack", "It waits in front of the station.")),
  page(night, [
    crescent([1560, 540], 220, gold),
    display([120, 110, 1160, 560], "Quiet, please", { ...standing, size: 150 }),
    body([120, 720, 1100, 240], "People are asleep on this train.", { size: 52 }),
  ]),
];

/**
 * The first slide swaps the ground for peach and keeps the rest of the day style. Its disc and
 * sign share the centre 1540, 540, since the sign's 1400 and 400 plus half of 280 come to just
 * that.
 */
const lateNight = [
  page(
    day,
    [
      circle([1540, 540], 270, themed),
      icon("search", [1400, 400, 280], cream),
      display([120, 110, 1120, 600], "The night we were late", { ...standing, size: 160 }),
      body([120, 760, 1100, 160], "We look for causes, not for culprits"),
    ],
    { ground: peach },
  ),
  page(day, [
    topic("Minute by minute"),
    stops([
      ["01:12", "The train stops short of Inch."],
      ["01:30", "The driver finds the fault."],
      ["02:05", "Those who are awake are told."],
      ["03:20", "We move again."],
    ]),
  ]),
  page(night, [
    topic("What we learned"),
    points([
      ["Went well", "The heating held, and most people slept through it."],
      ["Went badly", "It took almost an hour until anybody was told."],
      ["Was luck", "A fitter happened to be on board, in bunk six."],
    ]),
  ]),
  page(day, [
    topic("So that it won’t happen again"),
    tasks([
      ["A spare relay on every engine", "Jonas", "This week"],
      ["First word to passengers within 15 minutes", "Leyla", "From now"],
      ["Practise it once, in the yard", "Tomas", "In March"],
    ]),
  ]),
];

/**
 * What has to be written by hand for a deck. The two fields left out are derived further down, the
 * document's id from the key and the entities from the pages.
 */
interface LibraryDeck extends Omit<LibraryTemplate, "documentId" | "entities"> {
  /**
   * Id and entities are made from it, so it must differ from deck to deck, and it should stay when
   * a deck's name changes.
   */
  readonly key: string;
  readonly pages: readonly Page[];
}

/**
 * The library lists its templates in this order, whatever their age. Fields other than key and
 * pages go into the template unchanged.
 */
const decks: readonly LibraryDeck[] = [
  { key: "house-slides", name: "House slides", by: "mara", age: 21, pages: houseSlides },
  { key: "depot-update", name: "Depot update", by: "jonas", age: 48, pages: depotUpdate },
  { key: "new-stop", name: "Case for a new stop", by: "mira", age: 35, pages: newStop },
  {
    key: "station-notices",
    name: "Station notices",
    by: "leyla",
    age: 60,
    pages: stationNotices,
    unpublished: ["the tea is", "the soup is"],
  },
  { key: "late-night", name: "Review of a late night", by: "tomas", age: 75, pages: lateNight },
];

/**
 * Keeps the pages along with the id, for those who need a deck before it is turned into entities.
 */
export const libraryDecks = decks.map((deck) => ({ ...deck, id: deckId(deck.key) }));

/**
 * Key, id and pages are taken out first, so that told holds just what a template may carry. The
 * document's id and the entities must come from the same id, or the template would point to a
 * document other than its own.
 */
export const libraryTemplates: readonly LibraryTemplate[] = libraryDecks.map(({ key, id, pages, ...told }) => ({
  documentId: id,
  ...told,
  entities: entitiesOf({ key, id, pages }),
}));
