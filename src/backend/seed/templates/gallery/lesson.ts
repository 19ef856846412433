/*
 * Builds a ten-page teaching deck as one constant, evaluated while the module loads. Colours feed
 * three styles, and each page pairs one style with a list of parts placed by [left, top, width,
 * height] in a 1920 by 1080 space. Repeated layouts go through columns or rows, whose callback
 * receives one data entry and the cell for it, and places its parts relative to that cell. The
 * styles and the step helper are constants, so they have to be set before the page list that uses
 * them.
 */
import {
  type Box,
  body,
  capitals,
  centred,
  circle,
  columns,
  display,
  drawing,
  entry,
  everydayPages,
  flushRight,
  focus,
  type Hex,
  headline,
  icon,
  image,
  labelled,
  line,
  midway,
  ornament,
  page,
  photo,
  rect,
  rows,
  runningHead,
  small,
  stage,
  standing,
  stylesIn,
  subhead,
  themed,
  tinted,
  topic,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";
import type { Point } from "lib/geometry";

/**
 * The names take their colours by position, so inserting or moving an entry shifts each later name
 * to another colour. With "as const" the values keep their exact literal types instead of widening
 * to string, which lets sunset be passed where wave asks for a Hex.
 */
const [night, sun, sky, chalk, sunset] = ["#14345c", "#ffe08a", "#8cc0de", "#f4f9fd", "#f0765a"] as const;
/**
 * Used twice: as the accent of the Day sky style and as the second ring of the halo. A change here
 * shows in both places.
 */
const blue = "#2b6ba3";
/**
 * The result is itself a function: it is called once per palette below, so the three styles share
 * these fonts and differ only in name and colours.
 */
const style = stylesIn({
  headlines: { fontFamily: "Lexend", fontWeight: 400, letterSpacing: -0.035 },
  subheads: { fontWeight: 700, letterSpacing: -0.02 },
  text: "Lexend",
});
/**
 * The accent is the same sun colour that the title passes to tinted and that the halo uses for its
 * innermost disc.
 */
const dark = style("Night sky", { ground: night, ink: "#ffffff", soft: "#c5dcee", accent: sun });
/**
 * Ink and ground swap roles against the dark style: night is the text colour here and the ground
 * there. The everyday pages at the end of the template are built from this style too.
 */
const light = style("Day sky", { ground: chalk, ink: night, soft: "#3f5876", accent: blue });
/**
 * The ground is already the sun colour, so the dark style's accent would vanish on it; night
 * serves as both ink and accent instead.
 */
const sunny = style("Sunlight", { ground: sun, ink: night, soft: "#2c4464", accent: night });

/** Behind the slide: a title may reach into the corner of it that is free. */
function halo([x, y]: Point, radius: number) {
  // Each ring is 16% of the full radius smaller than the one before. For a radius of 820 the five
  // come out at 820, 688.8, 557.6, 426.4 and 295.2. They are filled discs, and SVG paints in
  // document order, so the largest must come first or it would cover the others. A seventh colour
  // would leave a factor of only 0.04, and an eighth would turn the radius negative.
  const rings = ["#1d4a7d", blue, "#4d93c4", sky, sun].map(
    (fill, ring) => `<circle cx="${x}" cy="${y}" r="${radius * (1 - 0.16 * ring)}" fill="${fill}"/>`,
  );
  // The drawing spans the whole slide, so the centre is given in slide coordinates and may lie on
  // or past the edge. The closing page uses [960, 1240] with radius 640: the centre is 160 below
  // the slide and the top of the outer ring is at y 600, just where the body text box ends (445 +
  // 155).
  return drawing([0, 0, 1920, 1080], rings.join(""));
}
/**
 * The label ends at y 100, which leaves 10 before headlines that start at 110. Callers wrap the
 * result in runningHead themselves, since the words change from page to page.
 */
const step = (words: string) => small([120, 60, 1000, 40], words, capitals);

/**
 * Draws a wave of the given number of crests, centred vertically in the box. The count must be a
 * whole number of at least 1: zero makes the repeat count negative, which throws, and a fraction
 * can leave the curve short of the full width.
 */
function wave([left, top, width, height]: Box, crests: number, color: Hex) {
  // One crest and one trough make a full wave, so this is the width of a single arch. A width of
  // 1200 with 4 crests gives 150.
  const half = width / crests / 2;
  // The first arch is written out, and each "t" mirrors the previous control point, so the arches
  // alternate up and down. With half = 150 and 4 crests the path is one q and seven t, and 8 times
  // 150 fills the 1200. A quadratic curve reaches only half way to its control point, so the
  // offset of 100 gives a swing of 50, from y 10 to y 110.
  const path = `M0 60q${half / 2} -100 ${half} 0${` t${half} 0`.repeat(2 * crests - 1)}`;
  // Half the stroke, 6, lies outside the path and the round caps add 6 at each end. The drawing
  // leaves room for both: the curve with its stroke covers y 4 to 116 of 120, and there are 8
  // spare units on either side.
  const stroke = `fill="none" stroke="${color}" stroke-width="12" stroke-linecap="round"`;
  // The image box has the same size as the drawing, width + 16 by 120, so the wave is not
  // stretched and the stroke stays 12 wide. It reaches 16 past the width that was asked for. The
  // caller allows for that: it starts at x + 480 and asks for w - 500, so the image ends at x + w
  // - 4, inside its cell. A box lower than 120 is overrun equally above and below.
  return image(drawing([-8, 0, width + 16, 120], `<path d="${path}" ${stroke}/>`), [
    left,
    top + (height - 120) / 2,
    width + 16,
    120,
  ]);
}

export const lesson: GalleryTemplate = {
  key: "lesson",
  id: "6dcc3311-b7e6-4e94-a2a8-1488ed52a307",
  name: "Lesson with one question",
  description: "Ask, let them guess, explain, try it, check. Forty-five minutes around a single good question.",
  categories: ["teaching"],
  maker: "amara-quist",
  pages: [
    page(
      dark,
      [
        display([120, 130, 1150, 720], `Why is the ${tinted(sun, "sky\u00a0blue?")}`, { size: 160 }),
        body([120, 860, 900, 110], "Physics, year 8", standing),
      ],
      { type: "title", backdrop: halo([1920, 1080], 820) },
    ),
    page(
      light,
      [
        image(photo("kite-in-a-blue-sky"), [1100, 0, 820, 1080], focus(80)),
        runningHead(step("Today")),
        headline([120, 110, 880, 340], "When the bell rings, you can"),
        body(
          [120, 470, 860, 490],
          "1. Say what white light is made of\n2. Explain what the air does to it\n3. Tell your family why the evening sky is red",
          { size: 44, paragraphSpacing: 0.8 },
        ),
      ],
      { type: "bullet-points" },
    ),
    page(
      sunny,
      [
        runningHead(step("Guess")),
        topic("What do you think? Hands up."),
        columns(
          stage,
          36,
          [
            ["A", "The sky mirrors the sea"],
            ["B", "Air is a pale blue\u00a0gas"],
            ["C", "Air throws blue light about"],
          ],
          ([letter, words], [x, y, w, h]) => [
            rect([x, y, w, h], "#fffaf0", 48),
            labelled(circle([x + 120, y + 120], 68, themed), letter, 64, themed),
            subhead([x + 52, y + 260, w - 104, h - 312], words, { ...standing, size: 56, fontWeight: 400 }),
          ],
        ),
      ],
      { type: "columns", notes: "Count the hands and write the numbers on the board. Come back to them at the end." },
    ),
    page(dark, [
      runningHead(step("Explain")),
      topic("Sunlight is every colour at once"),
      rows(
        [120, 330, 1680, 630],
        24,
        [
          ["Red", "long, lazy waves", 4, sunset],
          ["Green", "in between", 6, "#7fd6a4"],
          ["Blue", "short, quick waves", 9, "#6db7ff"],
        ],
        ([name, words, crests, color], [x, y, w, h]) => [
          entry([x, y + 36, 420, h - 36], name, words),
          wave([x + 480, y, w - 500, h], crests, color),
        ],
      ),
    ]),
    page(dark, [
      ornament(
        circle([0, 620], 230, sun),
        line([270, 590], [1760, 590], sunset, 12, { markerEnd: "arrow" }),
        line([270, 650], [1000, 650], "#6db7ff", 12),
        (
          [
            [760, 880],
            [1000, 940],
            [1250, 870],
            [790, 400],
            [1230, 400],
          ] as const
        ).map((to) => line([1000, 650], to, "#6db7ff", 12, { markerEnd: "arrow" })),
        circle([1000, 630], 66, "#ffffff"),
      ),
      runningHead(step("Explain")),
      topic("The air scatters short waves most"),
      body([1380, 420, 420, 120], "Red goes straight on", { ...standing, ...flushRight, color: "#ffb3a1" }),
      body([1330, 790, 470, 190], "Blue comes at you from all over the sky", { ...flushRight, color: "#a9d4ff" }),
    ]),
    page(
      sunny,
      [
        runningHead(step("Remember")),
        display([120, 290, 1680, 260], "5 times", { ...centred, size: 260 }),
        subhead([410, 630, 1100, 240], "Blue light is scattered about five times as much as red light.", {
          ...centred,
          size: 60,
          fontWeight: 400,
        }),
      ],
      { type: "big-number" },
    ),
    page(
      light,
      [
        runningHead(step("Try it")),
        topic("Make a sky in a glass"),
        columns(
          [120, 350, 1680, 610],
          48,
          [
            ["glass-water", "Fill", "A tall, clear glass with cold water."],
            ["milk", "Stir", "Half a teaspoon of milk. No more."],
            ["flashlight", "Shine", "A torch from the side, lights off."],
            ["eye", "Look", "From the front, then into the beam."],
          ],
          ([sign, name, words], [x, y, w, h], index) => [
            circle([x + w / 2, y + 150], 150, index === 3 ? sun : "#d8eaf6"),
            icon(sign, [x + w / 2 - 75, y + 75, 150], night),
            entry([x, y + 350, w, h - 350], name, words, centred),
          ],
        ),
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        image(photo("rowing-boats-on-a-lake-at-sunset"), [0, 0, 1920, 620], focus(50, 0)),
        headline([120, 690, 700, 350], "So why is the evening red?", { size: 80 }),
        body([960, 702, 840, 260], "The light has crossed so much air that its blue is gone before it gets to you.", {
          size: 44,
        }),
      ],
      { type: "image-and-text" },
    ),
    page(light, [
      runningHead(step("Check")),
      topic("Three questions, in pairs"),
      rows(
        stage,
        28,
        [
          "What colour is the sky on the moon, and why?",
          "Why are clouds white, not blue?",
          "Would the sky be blue if the sun were red?",
        ],
        (words, [x, y, w, h], index) => [
          rect([x, y, w, h], "#e1eef8", 40),
          labelled(circle([x + 96, y + h / 2], 52, themed), `${index + 1}`, 48, themed),
          subhead([x + 190, y + 10, w - 230, h - 20], words, { ...midway, size: 52, fontWeight: 400 }),
        ],
      ),
    ]),
    page(
      dark,
      [
        display([120, 30, 1680, 385], "Look up tonight", { ...centred, ...standing, size: 128 }),
        body(
          [440, 445, 1040, 155],
          "Photograph the same piece of sky at four and at sunset. What has changed?",
          centred,
        ),
      ],
      { type: "closing", backdrop: halo([960, 1240], 640) },
    ),
  ],
  everyday: everydayPages(light, {
    photos: ["milky-way-over-the-sea", "sunset-over-the-hills", "drop-of-water", "storm-over-a-road"],
    radius: 32,
  }),
};
