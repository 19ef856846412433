/*
 * Builds a ten-page picture portfolio in two near-monochrome styles. Most pages set one or two
 * photos against a short text, with each box placed by hand as [left, top, width, height] so that
 * text and picture stay apart. Lists of facts, projects and working steps go through columns or
 * rows, whose callback turns one entry and its cell into parts. The footer is made once and listed
 * last on five of the pages. A further set of everyday pages is built from the light style and
 * four more photos.
 */
import {
  body,
  capitals,
  centred,
  columns,
  display,
  everydayPages,
  flushRight,
  focus,
  footnote,
  headline,
  image,
  midway,
  page,
  photo,
  rows,
  rule,
  runningFoot,
  small,
  standing,
  stylesIn,
  subhead,
  topic,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Subheads repeat the headline family because the running text is in Karla: the name of a project
 * or a step is then set in the same serif as the titles. Changing the display face means changing
 * it in both entries.
 */
const style = stylesIn({
  headlines: { fontFamily: "Libre Caslon Display", fontWeight: 400, letterSpacing: -0.015 },
  subheads: { fontFamily: "Libre Caslon Display", fontWeight: 400 },
  text: "Karla",
  sizes: [190],
});
/**
 * The accent equals the ink, so parts drawn in the accent look the same as text and the photos
 * bring the colour. The one grey outside the palette is #8a8c8f, given directly to the large
 * numerals on the page about working together.
 */
const light = style("Gallery white", { ground: "#f7f6f3", ink: "#16181a", soft: "#55585c", accent: "#16181a" });
/**
 * Roughly the light style turned round: its ink is exactly the light ground, #f7f6f3, while its
 * ground is a shade darker than the light ink. Accent and ink match here as well.
 */
const dark = style("Gallery black", { ground: "#131416", ink: "#f7f6f3", soft: "#b4b6b8", accent: "#f7f6f3" });

/**
 * Made once and shared by light and dark pages alike, so no colour is set here. It is left off the
 * pages where a photo fills the slide or runs its full height, and off the one with the wide
 * bridge photo. Unlike a heading that changes from page to page, the wording is fixed, so it can
 * be wrapped in runningFoot here and not at each use.
 */
const foot = runningFoot(footnote("Ines Falk, architect"));

/**
 * The three photos on the overview page return later, each on the page of its own project, so
 * swapping a picture means changing its name in both places. That overview ignores the cell
 * height: the photo is always 520 high and the last line ends at y + 652, within the 660 given to
 * columns. On pages with a picture at the side the text box starts or stops short of it; on the
 * title page the name ends at 850 and the photo begins at 880. The quote box leaves 330 on either
 * side, 330 + 1260 + 330 = 1920.
 */
export const portfolio: GalleryTemplate = {
  key: "portfolio",
  id: "7d6933f3-8cb1-4ac2-aeb0-540e1b5f0b95",
  name: "Portfolio",
  description: "Black, white and your own pictures. A quiet frame for the work of an architect, photographer or maker.",
  categories: ["design", "proposals"],
  maker: "northlight",
  pages: [
    page(
      dark,
      [
        image(photo("curved-facade-in-black-and-white"), [880, 0, 1040, 1080]),
        small([120, 110, 660, 80], "Selected work", capitals),
        display([120, 205, 730, 640], "Ines Falk", { ...standing, size: 134 }),
        body([120, 880, 700, 110], "Buildings for weather and water"),
      ],
      { type: "title" },
    ),
    page(light, [
      small([120, 130, 300, 80], "About", capitals),
      headline([520, 110, 1080, 680], "I design small public buildings for places where the view was there first.", {
        size: 104,
      }),
      columns(
        [520, 800, 1280, 180],
        48,
        [
          ["14 years", "in practice"],
          ["23 buildings", "in five countries"],
          ["4 people", "in the studio"],
        ],
        ([figure, words], [x, y, w, h]) => [
          rule([x, y, w, h]),
          subhead([x, y + 24, w, 84], figure, { size: 64 }),
          small([x, y + 108, w, 90], words, { size: 34 }),
        ],
      ),
      foot,
    ]),
    page(
      light,
      [
        topic("Three places"),
        columns(
          [120, 310, 1680, 660],
          32,
          [
            ["jetty-in-the-fog", "The bathing pier", "Lake Orra"],
            ["mountain-trail-below-snowy-peaks", "The high path", "Col de Brenne"],
            ["cables-of-a-bridge-against-the-sky", "The tide bridge", "Saltmarsh"],
          ],
          ([name, work, place], [x, y, w]) => [
            image(photo(name), [x, y, w, 520]),
            subhead([x, y + 540, w, 64], work),
            small([x, y + 602, w, 50], place),
          ],
        ),
        foot,
      ],
      { type: "agenda" },
    ),
    page(
      dark,
      [
        image(photo("island-in-the-blue-night"), [0, 0, 1920, 1080]),
        small([120, 110, 900, 80], "One · Lake Orra", { ...capitals, color: "#ffffff" }),
        display([120, 570, 1680, 400], "The bathing pier", standing),
      ],
      { type: "image" },
    ),
    page(
      light,
      [
        image(photo("jetty-in-the-fog"), [0, 0, 1060, 1080]),
        headline([1160, 110, 560, 350], "Forty metres, all in larch"),
        body(
          [1160, 370, 640, 280],
          "The town asked for a ladder. We gave it a place to stand before the cold, and to sit after it.",
          { size: 38 },
        ),
        rows(
          [1160, 724, 640, 246],
          0,
          [
            ["Client", "Town of Orra"],
            ["Built in", "Eleven weeks"],
            ["Material", "Larch and steel"],
          ],
          ([name, value], [x, y, w, h]) => [
            rule([x, y, w, h]),
            small([x, y + 6, 170, h - 8], name, midway),
            small([x + 180, y + 6, w - 180, h - 8], value, { ...midway, ...flushRight, fontWeight: 700 }),
          ],
        ),
      ],
      { type: "image-and-text" },
    ),
    page(
      light,
      [
        image(photo("mountain-trail-below-snowy-peaks"), [120, 110, 1080, 850]),
        image(photo("pale-wooden-boards"), [1260, 110, 540, 380]),
        headline([1260, 530, 540, 240], "The high path", { size: 88 }),
        small([1260, 770, 540, 192], "Nine benches and a shelter. Every board was carried up.", {
          ...standing,
          size: 34,
        }),
        foot,
      ],
      { type: "image-and-text" },
    ),
    page(
      dark,
      [
        image(photo("cables-of-a-bridge-against-the-sky"), [0, 0, 1920, 720], focus(50, 90)),
        headline([120, 790, 860, 240], "The tide bridge"),
        body([1040, 806, 760, 230], "Two hundred metres on one mast. Twice a day, it is the only way home.", {
          size: 38,
        }),
      ],
      { type: "image-and-text" },
    ),
    page(dark, [
      headline([330, 180, 1260, 560], "“She spent three days on the shore before she drew a line. You can tell.”", {
        ...centred,
        ...midway,
        size: 100,
      }),
      small([460, 790, 1000, 80], "Henrik Aas, mayor of Orra", { ...centred, ...capitals }),
      foot,
    ]),
    page(
      light,
      [
        topic("How we would work"),
        columns(
          [120, 420, 1680, 520],
          48,
          [
            ["I", "Visit", "In good weather and in bad. No drawings yet."],
            ["II", "Sketch", "Three ideas, in card, on your table."],
            ["III", "Plan", "One idea, to the last screw and the last euro."],
            ["IV", "Build", "On site every week until you have the key."],
          ],
          ([numeral, name, words], [x, y, w, h]) => [
            headline([x, y, w, 130], numeral, { color: "#8a8c8f" }),
            rule([x, y + 150, w, h]),
            subhead([x, y + 180, w, 84], name, { size: 64 }),
            body([x, y + 274, w, h - 274], words, { size: 34 }),
          ],
        ),
        foot,
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        image(photo("still-lake-at-dawn"), [1240, 0, 680, 1080], focus(80)),
        display([120, 110, 1060, 700], "Tell me about your place", { size: 140 }),
        body([120, 780, 1000, 190], "ines@falk.example\nQuay Street 4, second floor", {
          ...standing,
          paragraphSpacing: 0.1,
        }),
      ],
      { type: "closing" },
    ),
  ],
  everyday: everydayPages(light, {
    photos: [
      "snowy-mountains-over-a-lake",
      "dune-grass-by-the-sea",
      "wooden-deck-by-the-water",
      "stream-between-rocks",
    ],
  }),
};
