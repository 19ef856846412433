/*
 * Builds a thirteen-slide investor deck as one constant object when the module loads. Three themes
 * drawn from the same four colours alternate between slides, and each slide is a list of elements
 * in boxes of left, top, width and height, with later elements lying over earlier ones. Lists of
 * content are laid out by callbacks that receive an entry, its box and, where needed, its index.
 * The ringed disc and the phone screen are prepared first, since the slides use them as they are
 * built.
 */
import {
  body,
  chart,
  circle,
  columns,
  display,
  drawing,
  entry,
  everydayPages,
  focus,
  footnote,
  type Hex,
  headline,
  icon,
  image,
  inset,
  labelled,
  labelSizes,
  midway,
  ornament,
  page,
  photo,
  portrait,
  rect,
  rows,
  rule,
  runningFoot,
  small,
  stage,
  standing,
  stylesIn,
  subhead,
  topic,
  withoutScale,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";
import type { Point } from "lib/geometry";

/**
 * The photo slide repeats `coal` by hand as its overlay colour, r 20, g 22, b 11, which is #14160b
 * in decimal; change both together. On the slide about the sum raised, the pie's `colors` and the
 * fills in the rows beside it must keep the same order, because the pie's own labels are off and
 * the rows serve as its legend.
 */
const [lime, coal, ember, paper] = ["#d9f24b", "#14160b", "#ff5a36", "#f7f8ef"] as const;
/**
 * Font settings for the three themes below. Headlines and running text use different families
 * here, so text moved from `body` to `headline` changes its typeface as well as its weight.
 */
const style = stylesIn({
  headlines: { fontFamily: "font-Outfit", fontWeight: 800, letterSpacing: -0.02 },
  text: "DM Sans",
  sizes: [190],
});
/**
 * Accent and ink are both `coal`, so on this ground an accent differs from the text by shape or
 * size, not by colour.
 */
const bright = style("Ember lime", { ground: lime, ink: coal, soft: "#33381a", accent: coal });
/**
 * Ember is bright enough to carry dark text, so `onAccent` is `coal`. The everyday pages are built
 * on this theme as well.
 */
const light = style("Ember paper", { ground: paper, ink: coal, soft: "#4a4e3a", accent: ember, onAccent: coal });
/**
 * Ground and ink are those of the light theme swapped round, with lime as the accent because
 * `coal` would vanish on this ground.
 */
const dark = style("Ember coal", { ground: coal, ink: paper, soft: "#c3c8ad", accent: lime });

/**
 * One value reused on nine slides under all three themes. The title, divider, full-photo and
 * closing slides leave it out.
 */
const foot = runningFoot(footnote("Ember · Seed round"));

/**
 * Callers pass `outer` and `core` to suit the ground: coal round lime on the lime slides, lime
 * round coal on the dark one. An `outer` equal to the ground would disappear and leave the ember
 * ring as the edge. The centre may lie close to a slide edge: [1640, 910] with radius 350 reaches
 * 1990 across and 1260 down, so part of the disc falls outside the 1920 by 1080 slide.
 */
function burner(centre: Point, radius: number, outer: Hex, core: Hex) {
  // The largest circle comes first, since each later one covers the middle of the one before. A
  // radius of 400 gives circles of 400, 256 and 116, and as both inner sizes are fractions of
  // `radius`, the rings keep their proportions.
  return ornament(
    circle(centre, radius, outer),
    circle(centre, radius * 0.64, ember),
    circle(centre, radius * 0.29, core),
  );
}

/**
 * Coordinates are those of the 400 by 800 drawing, not of the slide. Both arcs of the dial start
 * at the same point, and the ember one is drawn second so that it covers the first part of the
 * pale one. In the bar chart y grows downwards, so `620 - high` stands each bar on a line at 620:
 * the tallest, 150, starts at 470, inside the panel that starts at 430. The seventh bar ends at 60
 * + 6 * 42 + 28 = 340, and an eighth would pass the panel's edge at 368. `join("")` keeps commas
 * out of the markup.
 */
const appScreen = drawing(
  [0, 0, 400, 800],
  `<rect width="400" height="800" fill="${paper}"/><rect x="140" y="20" width="120" height="30" rx="15" fill="${coal}"/>
  <g fill="none" stroke-width="40" stroke-linecap="round"><path d="M115 345a120 120 0 1 1 170 0" stroke="#e2e5d2"/>
  <path d="M115 345a120 120 0 1 1 198-126" stroke="${ember}"/></g>
  <path d="M200 210q42 42 36 70a37 37 0 0 1-72 0q-2-18 14-34 4 14 12 14-6-26 10-50z" fill="${coal}"/>
  <rect x="32" y="430" width="336" height="220" rx="28" fill="${coal}"/>
  ${[60, 90, 76, 120, 104, 150, 132].map((high, day) => `<rect x="${60 + day * 42}" y="${620 - high}" width="28" height="${high}" rx="8" fill="${lime}"/>`).join("")}
  <rect x="32" y="680" width="336" height="76" rx="38" fill="${lime}"/><path d="M180 718l14 14 26-28" fill="none" stroke="${coal}" stroke-width="8"/>`,
);

/** It has a slide of each common type: the annotation tool shows them as examples. */
export const seedRound: GalleryTemplate = {
  key: "seed-round",
  id: "666b7ad1-a6e0-4127-affe-0f2d46339f4d",
  name: "Seed round",
  description: "The problem, the proof, the people and the sum: a loud, short deck for a first meeting with investors.",
  categories: ["proposals"],
  maker: "ostrel",
  preview: "video",
  pages: [
    page(
      bright,
      [
        burner([1640, 910], 350, coal, lime),
        display([120, 110, 1160, 760], "Heat from old\u00a0servers", { size: 166 }),
        subhead([120, 850, 1000, 120], "Ember · Seed round, autumn", standing),
      ],
      { type: "title" },
    ),
    page(
      light,
      [
        headline([120, 110, 620, 400], "The next ten minutes"),
        rows(
          [860, 130, 940, 820],
          0,
          ["The heat that nobody uses", "A boiler that computes", "Four hundred warm flats", "The team and the ask"],
          (words, [x, y, w, h], index) => [
            rule([x, y, w, h]),
            headline([x, y + 20, 190, h - 40], `0${index + 1}`, { ...midway, size: 72, color: ember }),
            subhead([x + 210, y + 20, w - 210, h - 40], words, { ...midway, size: 52 }),
          ],
        ),
        foot,
      ],
      { type: "agenda" },
    ),
    page(
      dark,
      [
        display([120, 170, 1680, 460], "97%", { ...standing, size: 350, color: lime }),
        subhead(
          [120, 660, 1240, 240],
          "of the power that goes into a data centre leaves it as heat, through the roof.",
          { size: 64 },
        ),
        foot,
      ],
      { type: "big-number", notes: "Open with the one figure that makes the problem plain. Say where it comes from." },
    ),
    page(
      light,
      [
        image(photo("jetty-in-the-fog"), [1040, 0, 880, 1080]),
        headline([120, 110, 820, 410], "Next door, people are cold", standing),
        body(
          [120, 560, 780, 380],
          "Heating takes a fifth of what a poor household earns, and most of it is still done with gas.\nLandlords have to replace those boilers within ten years. Few know with what.",
        ),
        foot,
      ],
      { type: "image-and-text" },
    ),
    page(
      dark,
      [
        burner([1700, 170], 400, lime, coal),
        small([120, 110, 600, 50], "Our answer", { size: 36, color: lime, fontWeight: 700 }),
        display([120, 200, 1180, 770], "A boiler that computes", standing),
      ],
      { type: "divider" },
    ),
    page(
      light,
      [
        topic("One box, paid for twice"),
        columns(
          stage,
          36,
          [
            ["server", "We rescue servers", "Bought by weight, and good for ten more years."],
            ["cpu", "Studios rent them", "Rendering and research, at half the usual price."],
            ["flame", "Homes get the heat", "Hot water all year, for a fixed monthly fee."],
          ],
          ([sign, name, words], [x, y, w, h], index) => [
            rect([x, y, w, h], index === 2 ? lime : "#e9ecd9", 36),
            icon(sign, [x + 48, y + 52, 130], coal),
            entry([x + 48, y + 340, w - 88, h - 360], name, words),
          ],
        ),
        foot,
      ],
      { type: "columns" },
    ),
    page(
      bright,
      [
        ornament(circle([1400, 540], 400, ember), rect([1184, 104, 432, 872], coal, 64)),
        image(appScreen, inset([1184, 104, 432, 872], 16), { radius: 50 }),
        headline([120, 110, 800, 410], "Tenants see every degree", standing),
        body(
          [120, 560, 740, 380],
          "The app shows how warm the water is, and what was saved on gas.\nWhen a server fails, we know before the shower does.",
        ),
        foot,
      ],
      { type: "mockup" },
    ),
    page(light, [
      topic("From 12 flats to 410 in six quarters"),
      chart(
        "bar",
        [120, 320, 1130, 640],
        { categories: ["Q2", "Q3", "Q4", "Q1", "Q2 ", "Q3 "], series: { Flats: [12, 38, 90, 170, 280, 410] } },
        { ...withoutScale, ...labelSizes(40, 30), barWidth: 150, cornerRadius: 20 },
      ),
      rows(
        [1340, 360, 460, 600],
        30,
        [
          ["€61k", "revenue a month"],
          ["0", "buildings have left"],
          ["2,300", "flats on the waiting list"],
        ],
        ([figure, words], [x, y, w]) => [
          headline([x, y, w + 35, 104], figure),
          body([x, y + 104, w, 60], words, { size: 32 }),
        ],
      ),
      foot,
    ]),
    page(
      dark,
      [
        headline([120, 110, 620, 500], "Why now, and why us"),
        body(
          [860, 124, 940, 820],
          "- New gas boilers are banned in our first three markets\n- Demand for computing doubles every two years, and the grid can’t follow\n- Our heat exchanger is patented, and fits through a cellar door\n- Two housing trusts have signed for all their buildings",
          { size: 48, paragraphSpacing: 1, color: paper },
        ),
        foot,
      ],
      { type: "bullet-points" },
    ),
    page(
      dark,
      [
        image(photo("sunset-over-the-hills"), [0, 0, 1920, 1080], {
          ...focus(50, 30),
          overlayColor: { r: 20, g: 22, b: 11, a: 1 },
          overlayOpacity: 0.35,
        }),
        display([120, 560, 1400, 410], "A million warm homes in ten years", { ...standing, size: 130 }),
      ],
      { type: "image" },
    ),
    page(
      light,
      [
        topic("We have built both halves before"),
        columns(
          stage,
          40,
          [
            ["Nadia Okoro", "Founder. Ran a city’s heat network."],
            ["Finn Halloran", "Hardware. Used to cool data centres."],
            ["Yuna Park", "Software. Wrote the scheduler."],
            ["Omar Reyes", "Sales. Knows every housing trust."],
          ],
          ([name, role], [x, y, w], index) => [
            portrait(index, [x, y, w, w], [lime, coal], 36),
            entry([x, y + w + 28, w, 200], name, role),
          ],
        ),
        foot,
      ],
      { type: "team" },
    ),
    page(light, [
      topic("We are raising €2.5 million"),
      chart(
        "pie",
        [120, 345, 640, 615],
        {
          categories: ["Boilers", "People", "Approvals"],
          series: { Share: [55, 30, 15] },
          colors: [ember, coal, lime],
        },
        { doughnut: true, holeSize: 0.55, showValueLabels: false, showCategoryLabels: false },
      ),
      rows(
        [900, 380, 900, 570],
        30,
        [
          ["55%", "Three hundred boilers", "Enough for the whole waiting list", ember, coal],
          ["30%", "Eight more people", "Fitters first, then support", coal, paper],
          ["15%", "Two new countries", "Approvals and a pilot in each", lime, coal],
        ],
        ([share, name, words, fill, ink], [x, y, w, h]) => [
          labelled(rect([x, y, 230, 124], fill, 28), share, 48, ink),
          entry([x + 270, y, w - 270, h], name, words),
        ],
      ),
      foot,
    ]),
    page(
      bright,
      [
        burner([1560, 540], 250, coal, lime),
        display([120, 80, 1130, 660], "Come and feel the pipes", { ...standing, size: 160 }),
        subhead([120, 770, 1100, 170], "Nadia Okoro\nnadia@ember.example"),
      ],
      { type: "closing" },
    ),
  ],
  everyday: everydayPages(light, {
    photos: ["still-lake-at-dawn", "autumn-woods-below-a-mountain", "wooden-deck-by-the-water", "young-grass"],
    radius: 24,
  }),
};
