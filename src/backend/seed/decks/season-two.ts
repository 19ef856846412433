/*
 * Builds the demo deck with the most activity around it: nine slides, then threads, reactions and
 * a history of edits. Slides are prepared as constants and put in order by the list at the very
 * end. That order matters, because links, threads, reactions and history entries refer to slides
 * by their position, counted from 1. The slides are written as they stood before the history, so
 * several texts here are the old side of a later edit.
 */
import {
  aboveBars,
  across,
  assign,
  bold,
  caption,
  chart,
  circle,
  deck,
  deckId,
  edged,
  group,
  heading,
  image,
  labelled,
  labelSizes,
  line,
  outline,
  paragraph,
  pill,
  rect,
  removeSlide,
  reword,
  setStatus,
  slide,
  slideIds,
  styled,
  tinted,
  title,
  toSlide,
  withoutScale,
} from "backend/seed/compose";
import { crescent, vesperDay as day, house, vesperNight as night } from "backend/seed/decks/house";
import { coffeeByTheWindow, viaduct } from "backend/seed/drawings/viaduct";
import { demoFolder } from "backend/seed/folders";
import { mention } from "backend/seed/store-deck";
import { daysAgo, hoursAgo } from "backend/seed/time";

const { cream, pine, deep, red, gold, peach, mint } = house;
/**
 * Shared by the deck, its slide ids and the removal in the history. They must use the same key, or
 * the references point at slides of another deck.
 */
const key = "season-two";
const slideId = slideIds(key);
const headline = (words: string) => heading([104, 226], words, { size: 150 });

const cover = slide(
  day,
  [title([110, 260], "Vesper Line"), paragraph([118, 340], "Plan for the second season", { size: 52 })],
  {
    backdrop: viaduct,
    ground: peach,
    status: "done",
    notes: "Wait until the room is quiet. Then ask who has ever slept on a train.",
  },
);

/**
 * Left without a status here, since the history sets slide 2 to done.
 */
const airport = slide(night, [
  title([110, 420], `Nobody\n${tinted(gold, "sleeps")}\nat the airport.`, { size: 230, lineHeight: 0.96 }),
  paragraph([118, 970], "212 passengers, asked in March", { size: 38, color: mint }),
  crescent([1655, 280], 150, gold),
]);

/**
 * The size is relative to the label it sits in: 3.2 times 36 gives about 115. The history rewords
 * 29,800 to 31,400, so this figure has to stay the old one for that edit to find it.
 */
const nightsSlept = styled(
  "font-family: font-Outfit; font-size: 3.2em; font-weight: 800; letter-spacing: -0.025em",
  "29,800",
);
/**
 * Stands for a month without a value in a series. A zero would be a value of its own and could get
 * a label.
 */
const gap = undefined;

/**
 * Both series hold the same measure, the percentage sold, and a month has a value in just one of
 * them. Stacking therefore shows a single bar per month, and the series merely picks its colour:
 * May is 76 in pine, June 93 in red. The lines of the notes start at the margin because
 * indentation inside the template string would become part of the text. The link to slide 7 has to
 * follow if the slides are reordered.
 */
const bedsSold = slide(
  day,
  [
    headline("Full by June"),
    paragraph([112, 300], "Beds sold, in per cent", { size: 38 }),
    chart(
      "stack-bar",
      [94, 370, 1040, 620],
      {
        categories: ["Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct"],
        series: { "Beds left": [41, 58, 76, gap, gap, gap, 88, 64], Full: [gap, gap, gap, 93, 98, 97, gap, gap] },
        colors: [pine, red],
      },
      {
        ...withoutScale,
        ...aboveBars,
        ...labelSizes(34, 30),
        "value-labels/font-weight": 900,
        barWidth: 98,
        cornerRadius: 18,
      },
    ),
    labelled(rect([1230, 110, 580, 210], gold, 36), `${nightsSlept}\nnights slept on board`, 36, pine, {
      fontWeight: 400,
      lineHeight: 1,
      paragraphSpacing: 0.35,
      textAlign: "left",
    }),
    image(viaduct, [1230, 350, 580, 628], { radius: 36, scale: 1.307, focalPoint: { x: 86.5, y: 100 } }),
  ],
  {
    status: "in-progress",
    assignee: "mira",
    notes: `From June to August every bed is sold. ${bold("Say it, then wait.")}
- The 98 is without the charter trains
- March is the gap: we start selling too late
If someone asks for prices, go to ${toSlide(slideId(7), "what it takes")}.`,
  },
);

/**
 * Keys are positions on the line, counted from 0 to 10. The names and times are copied from the
 * station list and not read from it, so a change there has to be made here too.
 */
const namedStops = new Map([
  [0, ["20:40", "Hallow Hill"]],
  [2, ["22:15", "Brack"]],
  [5, ["00:30", "Lower Tarn"]],
  [8, ["05:05", "Inch"]],
  [10, ["07:10", "Port Ansel"]],
]);

/**
 * Draws one stop of the route: a large ringed circle with time and name if the map has an entry,
 * otherwise a small dot.
 */
function stop(index: number) {
  // These steps keep the stops on the red line of the slide: stop 0 is at 160, 800, stop 5 at 960,
  // 620 and stop 10 at 1760, 440, which are the line's ends and middle. Change the line and these
  // numbers together.
  const [x, y] = [160 + index * 160, 800 - index * 36];
  const [time, name] = namedStops.get(index) ?? [];
  // Stops without an entry arrive here with both values undefined. The check also narrows the
  // types for the paragraphs below.
  if (!time || !name) return circle([x, y], 13, cream);
  return group(
    edged(circle([x, y], 38, cream), red, 16),
    paragraph([x, y + 112], time, { size: 56, fontWeight: 900, textAlign: "center" }),
    paragraph([x, y + 164], name, { size: 38, textAlign: "center" }),
  );
}

/**
 * The line comes before the stops so that the circles lie on top of it.
 */
const stops = slide(
  day,
  [
    headline("Eleven stops, one night"),
    line([160, 800], [1760, 440], red, 26),
    Array.from({ length: 11 }, (_, index) => stop(index)),
  ],
  { ground: mint, status: "todo" },
);

const hoursAwake = [
  ["Night train", 2, red],
  ["Plane", 6, pine],
  ["Car", 11, pine],
] as const;

/**
 * An hour is 108 wide, so the bars can be compared by eye: 2 hours end at 420 + 216 = 636, 11
 * hours at 1608. The figure starts 28 to the right of its bar, and rows are 150 apart. Slide 5 has
 * no assignee here because the history gives it to jonas.
 */
const awake = slide(
  day,
  [
    headline("Two hours awake,\nnot eleven"),
    hoursAwake.map(([by, hours, fill], row) =>
      group(
        paragraph([110, 560 + row * 150], by, { fontWeight: 700 }),
        rect([420, 496 + row * 150, hours * 108, 100], fill, 20),
        heading([448 + hours * 108, 572 + row * 150], `${hours} h`, { size: 74 }),
      ),
    ),
  ],
  {
    ground: gold,
    notes: "Door to door, from Hallow Hill to the quay. The plane's six hours include the two in the queue.",
  },
);

/**
 * Hidden, but still the sixth in the list. Taking it out would move the following slides up and
 * shift what slideId(7) and slideId(9) refer to.
 */
const breakfast = slide(
  night,
  [
    image(coffeeByTheWindow, [900, 0, 1020, 1080]),
    title([104, 420], "Breakfast\nat 6:40,\nin bed", { size: 170, lineHeight: 0.94 }),
  ],
  { ground: red, visibility: "hidden" },
);

/**
 * The 36 is the old figure: the history rewords it to 38, and the thread on slide 7 explains why.
 * The edit looks for the number right after an opening paragraph tag, so the figure has to stay at
 * the start of its text.
 */
const needs = [
  ["4", "carriages, second-hand,\nfrom the old coast line", red],
  ["36", "people on board\nand in the yard", pine],
  ["2.4 m", "to run until spring,\n1.9 m of it from tickets", pine],
] as const;

const whatItTakes = slide(
  day,
  [
    headline("What it takes"),
    across(needs, 40, ([figure, words, color], left, width) =>
      group(
        pill([left, 450, width, 12], color),
        title([left - 6, 680], figure, { color, width }),
        paragraph([left + 2, 775], words, { size: 42, width }),
      ),
    ),
  ],
  { status: "todo" },
);

/**
 * The path is written in slide coordinates, and the box has to enclose it. It starts at 800,
 * reaches 750 at the right edge, and the final 330 brings it to 1080, just where the box ends: 690
 * + 390.
 */
const goodNight = slide(
  night,
  [
    circle([1610, 300], 150, cream),
    outline([0, 690, 1920, 390], "M0 800c300-110 600-40 900-70s700-90 1020 20v330H0z", pine),
    title([104, 560], "Good night", { size: 250 }),
    paragraph([118, 660], "Questions until the lights go out", { color: mint }),
  ],
  { ground: deep },
);

/**
 * The slide that the history deletes. It must stay in the list as number nine, since the removal
 * and one of the threads refer to it. Being last, it leaves the other numbers alone when it goes.
 */
const diningCar = slide(night, [
  title([104, 480], `And one day,\n${tinted(gold, "a dining car")}`),
  caption([114, 790], "Twenty-four seats, one cook, no date yet", { size: 44, color: mint }),
]);

/** The one that people have worked on together: threads, reactions, a history, and a slide that was deleted. */
export const seasonTwo = deck(
  key,
  {
    name: "Vesper Line, season two",
    place: demoFolder("springPlans"),
    made: { by: "mara", at: daysAgo(92) },
    public: true,
    history: [
      { by: "tomas", at: daysAgo(9), change: reword("29,800", "31,400") },
      { by: "mara", at: daysAgo(6), change: removeSlide(deckId(key), slideId(9)) },
      { by: "mara", at: daysAgo(5), change: assign(slideId(5), "jonas") },
      { by: "tomas", at: hoursAgo(26), change: setStatus(slideId(2), "done") },
      { by: "mara", at: hoursAgo(0.17), change: reword("<p>36", "<p>38") },
    ],
    threads: [
      {
        by: "mara",
        at: daysAgo(10),
        slideId: slideId(3),
        message: "<p>Does the number of nights have October in it?</p>",
        replies: [{ by: "tomas", at: daysAgo(9), message: "<p>It does now: 31,400.</p>" }],
        resolved: { by: "tomas", at: daysAgo(9) },
      },
      {
        by: "jonas",
        at: daysAgo(7),
        slideId: slideId(9),
        message: `<p>${mention("tomas")} we can't promise this yet, can we?</p>`,
      },
      {
        by: "mira",
        at: hoursAgo(5),
        slideId: slideId(3),
        message: "<p>Is the 98 in July with or without the charter trains?</p>",
        replies: [
          {
            by: "tomas",
            at: hoursAgo(4.8),
            message: `<p>Without. ${mention("jonas")} has the numbers with them, it would be over a hundred.</p>`,
          },
          { by: "jonas", at: hoursAgo(3), message: "<p>Can we say what October would need to be full as well?</p>" },
        ],
      },
      {
        by: "leyla",
        at: hoursAgo(1),
        slideId: slideId(7),
        message: `<p>${mention("mara")} with the two new fitters we are 38.</p>`,
      },
    ],
    reactions: [
      { by: "tomas", at: daysAgo(4), slideId: slideId(3), type: "clap" },
      { by: "jonas", at: daysAgo(4), slideId: slideId(3), type: "clap" },
      { by: "mara", at: daysAgo(3), slideId: slideId(3), type: "clap" },
      { by: "bram", at: daysAgo(3), slideId: slideId(2), type: "laugh" },
      { by: "leyla", at: hoursAgo(2), slideId: slideId(1), type: "heart" },
    ],
  },
  [cover, airport, bedsSold, stops, awake, breakfast, whatItTakes, goodNight, diningCar],
);
