/*
 * Builds the sample deck that shows the brand rules of an invented restaurant, as one plain object
 * put together when the module loads. A palette feeds three styles, and each page pairs one of
 * them with a list of elements placed by hand on a 1920 by 1080 canvas. The fig emblem is a single
 * path drawn at many sizes and colours through one helper. Chapter numbers are typed into the
 * texts, so moving a page means renumbering.
 */
import { deckId } from "backend/seed/compose/deck";
import {
  body,
  capitals,
  centred,
  circle,
  columns,
  display,
  emblem,
  focus,
  type Hex,
  headline,
  image,
  labelled,
  midway,
  page,
  photo,
  rect,
  rows,
  rule,
  small,
  standing,
  stylesIn,
  subhead,
  tinted,
  topic,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";
import type { Point } from "lib/geometry";

/**
 * Names bind by position. The const assertion keeps each colour a literal type instead of a plain
 * string, which lets it pass where a Hex is asked for.
 */
const [fig, salt, char, plum, olive] = ["#dd3512", "#f3ece2", "#1b1412", "#5a1a33", "#b9b44a"] as const;
/**
 * The type page names Syne and DM Sans in its own text, so a change of font here has to be
 * repeated there.
 */
const style = stylesIn({
  headlines: { fontFamily: "Syne", fontWeight: 700, letterSpacing: -0.03 },
  text: "DM Sans",
  subheads: { fontFamily: "Syne", fontWeight: 700, letterSpacing: -0.02 },
  sizes: [200],
});
const light = style("Salt", { ground: salt, ink: char, soft: "#54473f", accent: fig, onAccent: "#ffffff" });
/**
 * On the fig ground both ink and soft are white, so secondary text differs by size, not by tint.
 */
const loud = style("Fig", { ground: fig, ink: "#ffffff", soft: "#ffffff", accent: char, onAccent: salt });
const dark = style("Plum", { ground: plum, ink: salt, soft: "#ecd3d3", accent: olive, onAccent: char });

/**
 * The outline runs clockwise inside a square of 100 units, filling 10 to 90 across and 0 to 100
 * down.
 */
const FIG = "M46 0h10c0 20 8 27 21 38 9 8 13 17 13 27 0 22-18 35-40 35S10 87 10 65c0-10 4-19 13-27C36 27 46 20 46 0z";
/**
 * Each centre becomes a circle of radius 4.5 in the same units: [50, 52] starts at 45.5, arcs to
 * 54.5 and comes back. The arcs have sweep flag 0 and so run against the outline, which makes the
 * seeds holes under the nonzero fill rule. Drawn the other way round, they would vanish into the
 * fill.
 */
const SEEDS = [
  [50, 52],
  [38, 63],
  [62, 63],
  [43, 78],
  [57, 78],
]
  .map(([x, y]) => `M${x} ${y}m-4.500 0a4.500 4.500 0 1 0 9 0a4.500 4.500 0 1 0-9 0z`)
  .join("");
/**
 * Takes the centre, not the corner: [176, 176] with side 130 gives a box starting at 111, 111. A
 * centre of 1620 with side 880 ends at 2060, so that box deliberately passes the page edge at
 * 1920.
 */
const mark = ([x, y]: Point, side: number, fill: Hex) =>
  emblem([x - side / 2, y - side / 2, side, side], FIG + SEEDS, fill);
/**
 * Takes no colour, so the type page, whose label sits on a dark panel, repeats this box with its
 * own colour. Move both together.
 */
const chapter = (words: string) => small([120, 60, 700, 40], words, capitals);

/**
 * Backgrounds come before what lies on them. Many positions depend on each other: on the mark page
 * the blocks fill 800 + 560 + 560 = 1920 across, and each mark sits at the centre of its block. On
 * the voice page the two headings are (1680 - 60) / 2 = 810 wide, so the right-hand text starts at
 * x + 870, which is 810 plus the gap of 60.
 */
export const brandGuide: GalleryTemplate = {
  key: "brand-guide",
  id: deckId("template-brand-guide"),
  name: "Brand guide",
  description:
    "Mark, colours, type, pictures and tone of voice: all that somebody needs to make a thing that looks like you.",
  categories: ["design"],
  maker: "northlight",
  pages: [
    page(loud, [
      image(photo("half-a-fig-in-a-red-bowl"), [1000, 0, 920, 1080], focus(62)),
      mark([176, 176], 130, "#ffffff"),
      display([120, 250, 850, 600], "Fig and Salt", { ...standing, size: 100 }),
      body([120, 890, 800, 110], "How we look and sound"),
    ]),
    page(dark, [
      mark([1620, 560], 880, "#6b2743"),
      chapter("01 · Idea"),
      display([120, 140, 1060, 720], `A few things, ${tinted(olive, "all of them ripe,")} on a long table.`, {
        size: 120,
      }),
      body(
        [120, 870, 1100, 110],
        "That is how we cook, and how we design. When in doubt, take something away and make the rest larger.",
      ),
    ]),
    page(light, [
      rect([800, 0, 1120, 700], fig),
      rect([800, 700, 560, 380], char),
      rect([1360, 700, 560, 380], olive),
      mark([1360, 350], 440, salt),
      mark([1080, 890], 200, salt),
      mark([1640, 890], 200, plum),
      chapter("02 · Mark"),
      headline([120, 110, 640, 360], "One fig, five seeds"),
      body([120, 560, 580, 400], "In one colour, and upright.\nLeave half its width free on every side.", standing),
    ]),
    page(light, [
      chapter("03 · Colour"),
      topic("Five colours from the kitchen"),
      (
        [
          ["Fig", fig, "#ffffff", 0, 480],
          ["Plum", plum, salt, 480, 360],
          ["Olive", olive, char, 840, 360],
          ["Char", char, salt, 1200, 360],
          ["Plate", "#ffffff", char, 1560, 360],
        ] as const
      ).map(([name, fill, color, left, width]) => {
        // The first swatch starts at 0, which is falsy, so its text goes to the page margin of
        // 120; Plum at 480 gets 520. Each left is the sum of the widths before it, so a new width
        // shifts all that follow.
        const x = left ? left + 40 : 120;
        // The printed code is made from the fill itself, so it follows the palette: fig reads
        // #DD3512. The lists stay nested inside the page's list.
        return [
          rect([left, 340, width, 740], fill),
          subhead([x, 700, 300, 232], name, { ...standing, color, size: 42 }),
          small([x, 936, 250, 44], fill.toUpperCase(), { color }),
        ];
      }),
    ]),
    page(light, [
      rect([0, 0, 860, 1080], char),
      small([120, 60, 700, 40], "04 · Type", { ...capitals, color: salt }),
      display([120, 220, 720, 640], "Aa", { ...midway, size: 400, color: salt }),
      rows(
        [980, 130, 820, 830],
        0,
        [
          ["Headlines: Syne, bold", headline, "Lunch is up"],
          ["Dishes: Syne, bold", subhead, "Burnt leeks, hazelnuts, curd"],
          ["All else: DM Sans", body, "We buy on the day, so the menu changes when the market does."],
        ],
        ([use, set, words], [x, y, w, h]) => [
          rule([x, y, w, h]),
          small([x, y + 24, w, 44], use, { color: fig, fontWeight: 700 }),
          set([x, y + 74, w, h - 76], words),
        ],
      ),
    ]),
    page(light, [
      image(photo("red-marigold"), [760, 0, 1160, 620], focus(80)),
      image(photo("yellow-flower"), [760, 620, 580, 460], focus(80)),
      image(photo("dune-grass-by-the-sea"), [1340, 620, 580, 460]),
      chapter("05 · Pictures"),
      headline([120, 110, 600, 460], "Close enough to smell", { size: 84 }),
      body([120, 620, 560, 340], "- Daylight only\n- One thing at a time\n- Crumbs may stay", {
        ...standing,
        paragraphSpacing: 0.3,
      }),
    ]),
    page(dark, [
      chapter("06 · Voice"),
      topic("Write as you would say it"),
      columns([120, 350, 1680, 50], 60, ["We say", "We don’t"], (words, cell) =>
        small(cell, words, { ...capitals, color: olive }),
      ),
      rows(
        [120, 410, 1680, 560],
        0,
        [
          ["The plums are good today.", "Discover our sun-kissed heritage range."],
          ["We’re full. Try at nine?", "Regrettably we are at capacity."],
          ["Sorry. We’ll cook it again.", "We value your feedback."],
        ],
        ([ours, theirs], [x, y, w, h]) => [
          rule([x, y, w, h]),
          subhead([x, y + 10, 820, h - 20], ours, { ...midway, size: 52 }),
          body([x + 870, y + 10, 810, h - 20], theirs, { ...midway, textDecoration: "line-through" }),
        ],
      ),
    ]),
    page(light, [
      chapter("07 · In use"),
      topic("On paper, on the door, on a jar"),
      rect([120, 340, 440, 620], "#ffffff"),
      mark([340, 440], 100, fig),
      subhead([150, 520, 380, 64], "Today", { ...centred, size: 42 }),
      small([150, 610, 380, 320], "Bread and oil\nBurnt leeks\nBeans with sage\nFigs, salt, cream", {
        ...centred,
        paragraphSpacing: 0.8,
      }),
      labelled(circle([960, 650], 310, fig), "Open", 120, "#ffffff", { fontFamily: "Syne", letterSpacing: -0.04 }),
      rect([1400, 380, 360, 80], char, 14),
      rect([1360, 466, 440, 494], plum, 70),
      rect([1360, 570, 440, 290], olive),
      mark([1580, 670], 120, plum),
      subhead([1380, 760, 400, 64], "Fig jam", { ...centred, size: 42 }),
    ]),
    page(loud, [
      mark([1530, 540], 560, "#ffffff"),
      display([120, 60, 1100, 640], "Not sure? Ask\u00a0us.", { ...standing, size: 150 }),
      body([120, 750, 1000, 190], "Files and fonts: figandsalt.example/brand"),
    ]),
  ],
};
