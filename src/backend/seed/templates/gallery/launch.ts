/*
 * Builds a launch deck for an invented lamp, staged as a dark room with a single light in it. Both
 * the lamp and the glow behind it are SVG drawings made in code: the lamp is drawn once and shown
 * at two sizes, while the glow is drawn anew for each page that wants it, with its own centre and
 * radius. The glow fades into the ground colour of the dark style, so pages with and without it
 * belong together. One light page interrupts the dark for a comparison table.
 */
import {
  body,
  centred,
  columns,
  display,
  drawing,
  entry,
  everydayPages,
  headline,
  icon,
  image,
  midway,
  page,
  photo,
  rect,
  rgb,
  stage,
  standing,
  stylesIn,
  subhead,
  table,
  themed,
  tinted,
  topic,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Glow, plum and dusk are also the three stops of the backdrop, so changing one recolours the sky
 * as well as the text and shapes. Card is a little lighter than dusk, just enough to lift a panel
 * off the ground.
 */
const [dusk, plum, glow, peach, card] = ["#160b2e", "#b1356d", "#ff8f5a", "#ffd9c7", "#271646"] as const;
/**
 * One family serves headlines and text. The taglines on the title, figure and closing pages set
 * their subheads to weight 400, to stay quiet beside the large bold lines.
 */
const style = stylesIn({
  headlines: { fontFamily: "Urbanist", fontWeight: 700, letterSpacing: -0.025 },
  text: "Urbanist",
  bullets: { fontWeight: 900 },
  sizes: [180],
});
/**
 * The ground must stay the same colour as the last stop of the sky, or the outer parts of a
 * backdrop would no longer match the plain pages.
 */
const dark = style("Afterglow", { ground: dusk, ink: "#ffffff", soft: "#d9c8e6", accent: glow });
/**
 * Used for the comparison table alone; its accent, plum, is also the fill of the marked row.
 */
const light = style("First light", { ground: "#fff1e8", ink: dusk, soft: "#54405f", accent: plum });

/**
 * Paints a full-page round glow. The centre is in page units and may lie outside the page: on the
 * title page y is 1340, 260 below the bottom edge, and the radius of 1300 brings the light up to y
 * = 40, so only its upper part shows, like a dawn. With y at -420 the same light falls from above.
 * On the lamp page the centre, 1390 by 470, lies close to the middle of the globe.
 */
function sky(x: number, y: number, radius: number) {
  // A stop without an offset counts as 0. Plum comes at 38 per cent of the radius, and past the
  // full radius SVG carries on with the last colour, so dusk fills the rest of the page.
  const stops = `<stop stop-color="${glow}"/><stop offset=".38" stop-color="${plum}"/><stop offset="1" stop-color="${dusk}"/>`;
  // With userSpaceOnUse the centre and radius are read as page units. By default they would be
  // fractions of the shape's box, and on a wide page the circle would turn into an ellipse. The id
  // has to match the one in the fill.
  return drawing(
    [0, 0, 1920, 1080],
    `<radialGradient id="glow" gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="${radius}">${stops}</radialGradient><path d="M0 0h1920v1080H0z" fill="url(#glow)"/>`,
  );
}

/**
 * Drawn from back to front: the base, the globe, then the ring. The globe reaches down to 290 +
 * 280 = 570 and the base starts at 520, so the globe hides the base's straight top edge. Its
 * gradient uses fractions of the circle's own box, with the centre at .62, so the brightest spot
 * sits below the middle. Keep the 600 by 760 proportions when placing it: the closing page uses
 * 330 by 418, which is 0.55 of each.
 */
const lamp = drawing(
  [0, 0, 600, 760],
  `<radialGradient id="globe" cx=".5" cy=".62" r=".62"><stop stop-color="#fffdf5"/><stop offset=".55" stop-color="#ffe0b0"/><stop offset="1" stop-color="#ffa56e"/></radialGradient>
  <linearGradient id="foot"><stop stop-color="#1b1033"/><stop offset=".45" stop-color="#54367a"/><stop offset="1" stop-color="#1b1033"/></linearGradient>
  <path d="M205 520h190l45 200q4 30-30 30H190q-34 0-30-30z" fill="url(#foot)"/><circle cx="300" cy="290" r="280" fill="url(#globe)"/>
  <circle cx="300" cy="668" r="26" fill="none" stroke="${peach}" stroke-width="5"/>`,
);

/**
 * On the price page the middle card is chosen by index 1. It spreads a normal rectangle and adds a
 * gradient to it, so moving Lumo 2 in the list means changing the index too. Feature icons are
 * centred by hand: 160 wide, they start 80 left of the middle of the card. The lamp pages line up
 * lamp and sky: on the closing page 795 + 330 / 2 = 960, the x of the glow, so moving one means
 * moving the other.
 */
export const launch: GalleryTemplate = {
  key: "launch",
  id: "32a57989-9b77-445a-996d-26b406290074",
  name: "Product launch",
  description: "A dark stage and one thing in the light: the reveal, three features, the price and the date.",
  categories: ["proposals", "design"],
  maker: "northlight",
  preview: "video",
  isNew: true,
  pages: [
    page(
      dark,
      [
        display([120, 28, 1680, 630], "Lumo 2", {
          ...centred,
          ...standing,
          size: 210,
          color: "#ffffff",
        }),
        subhead([360, 690, 1200, 160], "A lamp that knows when to stop", {
          ...centred,
          size: 60,
          fontWeight: 400,
          color: peach,
        }),
      ],
      { type: "title", backdrop: sky(960, 1340, 1300) },
    ),
    page(
      dark,
      display([260, 200, 1400, 680], `Your lamp has no idea ${tinted(glow, "what time it is.")}`, {
        ...centred,
        ...midway,
        size: 140,
      }),
      { type: "divider", notes: "Say it, and wait for two breaths." },
    ),
    page(
      dark,
      [
        image(lamp, [1090, 170, 600, 760]),
        display([120, 40, 880, 590], "This one does.", { ...standing, size: 145, color: "#ffffff" }),
        body(
          [120, 660, 700, 300],
          "Bright at breakfast, amber after dinner, and out by itself when you have fallen asleep.",
          { size: 44, color: peach },
        ),
      ],
      { type: "mockup", backdrop: sky(1390, 470, 900) },
    ),
    page(
      dark,
      [
        topic("Three things it does alone", centred),
        columns(
          stage,
          32,
          [
            ["sunrise", "Wakes you slowly", "Thirty minutes of dawn, timed to your alarm."],
            ["book-open", "Follows the evening", "The blue fades as the sun goes down outside."],
            ["moon-star", "Lets you sleep", "It hears your breathing slow, and dims to nothing."],
          ],
          ([sign, name, words], [x, y, w, h]) => [
            rect([x, y, w, h], card, 48),
            icon(sign, [x + w / 2 - 80, y + 90, 160], glow),
            entry([x + 40, y + 340, w - 80, h - 360], name, words, centred),
          ],
        ),
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        image(photo("milky-way-over-the-sea"), [0, 0, 900, 1080]),
        headline([1020, 140, 780, 400], "Nothing leaves the bedroom", standing),
        body([1020, 580, 760, 360], "No account, no camera, no cloud. What Lumo hears is forgotten a second later.", {
          size: 44,
        }),
      ],
      { type: "image-and-text" },
    ),
    page(
      dark,
      [
        display([120, 60, 1680, 520], "24 minutes", { ...centred, ...standing, size: 260, color: "#ffffff" }),
        subhead([410, 610, 1100, 220], "more sleep a night, in a trial with three hundred poor sleepers", {
          ...centred,
          size: 60,
          fontWeight: 400,
          color: peach,
        }),
      ],
      { type: "big-number", backdrop: sky(960, -420, 1200) },
    ),
    page(light, [
      topic("Better in every way we could measure", centred),
      table(
        [260, 330],
        {
          columns: [592, 400, 400],
          rowHeight: 118,
          figuresFrom: 1,
          fontSize: 1,
          marked: { row: 4, fill: plum, color: "#ffffff" },
        },
        [
          ["", "The first Lumo", "Lumo 2"],
          ["Brightest", "600 lumens", "1,100 lumens"],
          ["Dimmest", "A candle", "A full moon"],
          ["Battery", "Two evenings", "Nine evenings"],
          ["Parts you can replace", "One", "All seven"],
        ],
      ),
    ]),
    page(
      dark,
      [
        topic("Choose yours", centred),
        columns(
          [120, 330, 1680, 640],
          32,
          [
            ["Mini", "€89", "For a child’s room\nFour evenings a charge"],
            ["Lumo 2", "€149", "For the bedside\nNine evenings a charge"],
            ["Pair", "€269", "One for each side\nThey dim one at a time"],
          ],
          ([name, price, words], [x, y, w, h], index) => [
            index === 1
              ? {
                  ...rect([x, y, w, h], themed, 48),
                  fillGradient: { start: rgb("#5a1f66"), stop: rgb(plum), angle: 180 },
                }
              : rect([x, y, w, h], card, 48),
            subhead([x + 30, y + 100, w - 60, 70], name, centred),
            display([x + 12, y + 224, w - 24, 140], price, { ...centred, size: 120 }),
            body([x + 30, y + 430, w - 60, 170], words, {
              ...centred,
              size: 36,
              paragraphSpacing: 0.2,
              color: "#ffffff",
            }),
          ],
        ),
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        image(lamp, [795, 620, 330, 418]),
        display([120, 50, 1680, 330], "Yours on 12 March", { ...centred, ...standing, size: 160, color: "#ffffff" }),
        subhead([360, 410, 1200, 140], "Order from tonight at lumo.example", {
          ...centred,
          size: 56,
          fontWeight: 400,
          color: peach,
        }),
      ],
      { type: "closing", backdrop: sky(960, 860, 860) },
    ),
  ],
  everyday: everydayPages(dark, {
    photos: ["violet-facets", "island-in-the-blue-night", "soft-lilac-folds", "band-of-golden-stars"],
    radius: 36,
  }),
};
