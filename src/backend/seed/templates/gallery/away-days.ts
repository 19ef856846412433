/*
 * Builds an eight-page template about a team's trip from the kit's helpers. Boxes are given as x,
 * y, width and height on a slide of 1920 by 1080. Two styles, one dark and one light, share their
 * lettering and take turns through the pages. Repeated parts go through `rows` and `columns`,
 * which hand each item to a callback together with its box. The page about the walk draws ground,
 * route and stops from one list of points, so that they fit each other.
 */
import { deckId } from "backend/seed/compose/deck";
import {
  body,
  bold,
  centred,
  circle,
  columns,
  display,
  edged,
  entry,
  focus,
  headline,
  icon,
  image,
  labelled,
  line,
  midway,
  outline,
  page,
  photo,
  rect,
  rgb,
  rows,
  rule,
  small,
  stage,
  standing,
  stylesIn,
  subhead,
  table,
  themed,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Both the styles and the shapes on the pages use these, so a change here reaches both.
 */
const [pine, snow, flare, stone] = ["#12262b", "#eef2ee", "#ff7a1a", "#d9e2dc"] as const;
/**
 * Kept apart from the styles because the day names in the programme use it too: they are labels on
 * coloured boxes, and get the look of the headlines this way.
 */
const poster = {
  fontFamily: "Big Shoulders Display",
  fontWeight: 800,
  textTransform: "uppercase",
  letterSpacing: 0,
} as const;
const style = stylesIn({ headlines: poster, text: "Barlow", sizes: [240, 120] });
const dark = style("Before sunrise", { ground: pine, ink: snow, soft: "#c2d2cf", accent: flare });
/**
 * The accent is a darker orange here, as `flare` has too little contrast for words on the pale
 * ground.
 */
const light = style("Above the snow line", { ground: snow, ink: pine, soft: "#3f5558", accent: "#b54700" });

/**
 * For the two pages with a photo behind the words: 40 percent of the dark ground colour over the
 * picture keeps the pale letters readable.
 */
const shade = { overlayColor: rgb(pine), overlayOpacity: 0.4 };

/**
 * The box begins at 120 and is 1680 wide, so it ends at 1800 and leaves the same 120 free on the
 * right.
 */
const heading = (words: string) => headline([120, 60, 1680, 262], words, midway);
/**
 * Points of the walk from left to right. As y grows downwards, the smallest one, 440 at x 1140, is
 * the summit. The ground runs from the left edge through all six, on to the right edge and back
 * along the bottom. The route joins neighbours, so six points make five lines. The first and last
 * only carry the line outwards; the four between them are the stops, picked by index, so a point
 * put in among them moves the names too.
 */
const profile = [
  [120, 860],
  [460, 780],
  [800, 560],
  [1140, 440],
  [1470, 640],
  [1800, 800],
] as const;

/**
 * Callbacks place everything from the corner of the box they get, so parts move along when the
 * boxes change. In the reasons for going, a row that starts at x 860 has its number there and its
 * words at 980, with the width cut by the same 120. In the programme, a pattern finds the times
 * and passes them through `bold`; it wants digits, a colon and digits, so "8:10" is found and "8
 * am" would not be.
 */
export const awayDays: GalleryTemplate = {
  key: "away-days",
  id: deckId("template-away-days"),
  name: "Away days",
  description: "A team’s trip on a few slides: why, where, the programme, the route and what to pack.",
  categories: ["plans", "people"],
  maker: "amara-quist",
  draft: true,
  pages: [
    page(
      dark,
      [
        labelled(rect([120, 110, 380, 84], themed), "12 to 14 June", 42, themed),
        display([120, 215, 1500, 775], "Three days without signal", { ...standing, size: 210, lineHeight: 0.92 }),
      ],
      { backdrop: photo("mountain-trail-below-snowy-peaks"), shade },
    ),
    page(dark, [
      headline([120, 110, 716, 540], "Why we are going"),
      rows(
        [860, 130, 940, 830],
        0,
        [
          ["To choose next year’s one big thing", "We have five candidates, and room for one."],
          ["To meet the new half of the team", "Nine of us have only ever been a small square."],
          ["To be tired for a good reason", "No laptops. There is one socket, and it is the cook’s."],
        ],
        ([name, words], [x, y, w, h], index) => [
          rule([x, y, w, h]),
          headline([x, y + 36, 115, 140], `${index + 1}`, { color: flare }),
          entry([x + 120, y + 50, w - 120, h - 60], name, words),
        ],
      ),
    ]),
    page(light, [
      image(photo("autumn-woods-below-a-mountain"), [0, 0, 1000, 1080], focus(65)),
      headline([1100, 100, 720, 280], "The Brenne hut", standing),
      body([1100, 410, 700, 300], "Twenty beds, one long table and a stove, an hour’s walk above the last bus stop."),
      columns(
        [1100, 760, 700, 200],
        20,
        [
          ["1,640", "metres up"],
          ["3 h", "by train"],
          ["1", "socket"],
        ],
        ([figure, words], [x, y, w, h]) => [
          rule([x, y, w, h], flare, 6),
          headline([x, y + 24, w, 90], figure, { size: 60, textTransform: "none" }),
          small([x, y + 112, w, 50], words, { size: 34 }),
        ],
      ),
    ]),
    page(light, [
      heading("The programme"),
      columns(
        stage,
        32,
        [
          ["Thursday", "8:10 Train from Central\n13:00 Walk up\n16:00 The year, honestly\n19:00 Dinner"],
          ["Friday", "6:30 Summit, if you like\n13:00 Five pitches\n16:00 We choose one\n21:00 Fire"],
          ["Saturday", "9:00 Who does what\n11:00 Walk down\n13:00 Swim\n18:40 Home"],
        ],
        ([day, times], [x, y, w, h]) => [
          rect([x, y, w, h], stone),
          labelled(rect([x, y, w, 140], pine), day, 76, snow, poster),
          body([x + 44, y + 190, w - 70, h - 210], times.replace(/\d+:\d+/g, bold), { size: 38, paragraphSpacing: 1 }),
        ],
      ),
    ]),
    page(dark, [
      outline([0, 440, 1920, 640], `M0 880L${profile.flat().join(" ")} 1920 830V1080H0z`, "#1f3f46"),
      heading("Friday’s walk: 11 km, 760 m up"),
      profile.slice(1).map((to, index) => line(profile[index] ?? to, to, flare, 10)),
      (
        [
          [1, "Hut", "6:30"],
          [2, "Lake", "7:45"],
          [3, "Summit", "9:00"],
          [4, "Dairy", "11:00"],
        ] as const
      ).map(([stop, name, time]) => {
        // The stop is an index into `profile`: 3, the summit, gives 1140 and 440.
        const [x, y] = profile[stop];
        // The caption is 260 wide and starts 130 to the left of the point, which centres it: for
        // the summit it runs from 1010 to 1270, and starts at 516, 76 below. Stops lie at least
        // 330 apart, so captions do not touch; closer ones would need a narrower box.
        return [edged(circle([x, y], 24, snow), flare, 8), entry([x - 130, y + 76, 260, 150], name, time, centred)];
      }),
    ]),
    page(light, [
      heading("What to pack"),
      columns(
        stage,
        64,
        [
          ["footprints", "To wear", "[ ] Boots that know you\n[ ] A rain jacket\n[ ] One warm layer"],
          ["backpack", "To carry", "[ ] A sheet sleeping bag\n[ ] A bottle and a torch\n[ ] Earplugs"],
          ["ban", "To leave", "- Your laptop\n- Your slides\n- Anything with wheels"],
        ],
        ([sign, name, things], [x, y, w, h]) => [
          rect([x, y, 170, 170], flare),
          icon(sign, [x + 33, y + 33, 104], pine),
          subhead([x, y + 210, w, 76], name, { size: 56 }),
          body([x, y + 310, w, h - 310], things),
        ],
      ),
    ]),
    page(light, [
      heading("Who looks after what"),
      table([120, 340], { columns: [560, 400, 712], rowHeight: 118, fontSize: 0.95 }, [
        ["For", "Ask", "Tell them by 1 June"],
        ["Tickets", "Omar", "Where you get on"],
        ["Food", "Mei", "What you don’t eat"],
        ["Beds", "Theo", "Whether you snore"],
        ["First aid and the easy route", "Imani", "Anything that she should know"],
      ]),
    ]),
    page(
      dark,
      [
        display([120, 110, 1680, 750], "Platform 4, 8:10", standing),
        subhead([120, 880, 1400, 120], "The train won’t wait, and the next one leaves at noon."),
      ],
      { backdrop: photo("sunset-over-the-hills"), shade },
    ),
  ],
};
