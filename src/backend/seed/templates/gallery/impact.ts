/*
 * Builds the yearly report of an invented woodland charity, leading from a photo title through
 * results, charts and plans to a request for gifts. Light and dark pages alternate loosely, and
 * both styles draw on one palette and one pair of fonts. The footer and the photo overlay are made
 * once and reused across pages. Several figures appear in more than one place, as chart data and
 * again as text, and nothing links them, so they have to be edited together.
 */
import { deckId } from "backend/seed/compose/deck";
import {
  body,
  capitals,
  centred,
  chart,
  circle,
  columns,
  display,
  entry,
  flushRight,
  focus,
  footnote,
  grid,
  headline,
  icon,
  image,
  italic,
  labelSizes,
  midway,
  page,
  photo,
  rgb,
  rows,
  rule,
  small,
  standing,
  stylesIn,
  subhead,
  topic,
  withoutScale,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Rust belongs to neither style; pages set it by hand on single lines and in the chart of
 * spending.
 */
const [cream, forest, moss, rust, lichen] = ["#f6f0e1", "#17301f", "#467033", "#b5501f", "#cfdc9a"] as const;
/**
 * Headlines are set light at 400 and subheads heavier at 600 in the same serif, so a subhead holds
 * its own at a smaller size. The signature under the letter goes back to 400 in italics.
 */
const style = stylesIn({
  headlines: { fontFamily: "Fraunces", fontWeight: 400, letterSpacing: -0.025 },
  subheads: { fontFamily: "Fraunces", fontWeight: 600, letterSpacing: -0.01 },
  text: "Mulish",
  sizes: [170],
});
/**
 * Moss is dark enough to serve as an accent on cream; the dark style needs the pale lichen for the
 * same role.
 */
const light = style("Birch", { ground: cream, ink: forest, soft: "#46543f", accent: moss });
/**
 * On the two pages with a photo behind them, the smaller lines are set to cream by hand instead of
 * being left to this style's soft tone, since the picture varies beneath them.
 */
const dark = style("Undergrowth", { ground: forest, ink: cream, soft: "#d3dbc3", accent: lichen });

/**
 * One value placed on six pages, so new wording here changes them all. The area chart has a
 * footnote of its own, which says what is being counted, and the quote and the two photo pages
 * have none.
 */
const foot = footnote("Friends of Alder Wood · Our year");
/**
 * Darkens a backdrop so that pale text stays readable. The title page uses it as it is; the
 * closing page spreads it and then sets the opacity to 0.55. That key has to come after the
 * spread, or 0.3 would win.
 */
const shade = { overlayColor: rgb("#08140c"), overlayOpacity: 0.3 };

/**
 * The doughnut hides its own labels, so the rows beside it are its legend: order, colours and
 * shares must match in both, and the shares add up to 46 + 29 + 17 + 8 = 100. In the area chart
 * the six values pair with the six categories by position. Its last step, 198 - 156, is the 42
 * hectares named on the page of results, and 198 / 64 is about 3.1, which bears out "tripled". The
 * species cards use fixed heights, 430 for the photo and text from 456 to 660, so a taller box
 * alone would not stretch them.
 */
export const impact: GalleryTemplate = {
  key: "impact",
  id: deckId("template-impact"),
  name: "Annual report",
  description:
    "For a charity, a club or a cause: what a year of giving has done, where the money went, and what comes next.",
  categories: ["reports", "people"],
  maker: "northlight",
  pages: [
    page(
      dark,
      [
        small([360, 110, 1200, 44], "Friends of Alder Wood", { ...capitals, ...centred, size: 30, color: cream }),
        display([260, 200, 1400, 680], `A year of ${italic("letting things grow")}`, {
          ...centred,
          ...midway,
          size: 150,
        }),
        body([360, 930, 1200, 70], "Our report to all who gave", { ...centred, color: cream }),
      ],
      { backdrop: photo("path-through-a-forest"), shade },
    ),
    page(light, [
      image(photo("dandelions-in-evening-light"), [120, 110, 680, 850], { radius: 340, ...focus(18) }),
      headline([920, 110, 880, 220], "Dear friends,", standing),
      body(
        [920, 370, 860, 460],
        "Ten years ago this was a gravel pit with a fence around it. In May, a child on a school visit asked us who had put the forest there.\nYou did. These pages say what else you did this year.",
      ),
      subhead([920, 840, 860, 70], "Ruth Alder, chair", { fontStyle: "italic", fontWeight: 400, color: rust }),
      foot,
    ]),
    page(dark, [
      headline([120, 110, 640, 420], "What your gifts have done"),
      grid(
        [800, 130, 1000, 830],
        2,
        60,
        [
          ["18,400", "trees planted, of nineteen kinds"],
          ["42", "hectares bought, and safe for good"],
          ["3,100", "children spent a school day here"],
          ["9 km", "of stream can wander again"],
        ],
        ([figure, words], [x, y, w, h]) => [
          rule([x, y, w, h]),
          display([x, y + 40, w + 36, 126], figure, { size: 94, color: lichen }),
          body([x, y + 180, w - 40, h - 180], words),
        ],
      ),
      foot,
    ]),
    page(light, [
      image(photo("stream-between-rocks"), [960, 0, 960, 1080]),
      small([120, 110, 700, 44], "The year’s story", { ...capitals, color: rust }),
      headline([120, 180, 760, 380], "We let the stream out again", standing),
      body(
        [120, 600, 740, 360],
        "It took sixty volunteers and eleven weekends. The first trout came back before we had returned the digger.",
      ),
      foot,
    ]),
    page(light, [
      topic("Who has moved in"),
      columns(
        [120, 310, 1680, 660],
        40,
        [
          ["nuthatch-on-a-trunk", 40, "Nuthatches", "Now fourteen pairs"],
          ["ladybird-on-a-stalk", 85, "Beetles", "212 kinds, two of them rare"],
          ["one-red-plant-among-green-moss", 70, "Mosses", "A sign that the air is clean"],
        ],
        ([name, across, kind, words], [x, y, w]) => [
          image(photo(name), [x, y, w, 430], { radius: 20, ...focus(across) }),
          entry([x, y + 456, w, 204], kind, words),
        ],
      ),
      foot,
    ]),
    page(dark, [
      headline([120, 110, 1680, 200], "The wood has tripled in six years"),
      chart(
        "area",
        [120, 330, 1680, 630],
        {
          categories: ["Year 5", "Year 6", "Year 7", "Year 8", "Year 9", "This year"],
          series: { Hectares: [64, 78, 102, 121, 156, 198] },
        },
        {
          ...withoutScale,
          ...labelSizes(36, 30),
          lineWidth: 6,
          showDots: true,
          dotRadius: 9,
          areaOpacity: 0.55,
          gradientEndOpacity: 0.02,
        },
      ),
      footnote("Hectares in our care"),
    ]),
    page(light, [
      topic("Where each pound went"),
      chart(
        "pie",
        [120, 345, 640, 615],
        {
          categories: ["Land", "Planting", "Schools", "Office"],
          series: { Pence: [46, 29, 17, 8] },
          colors: [forest, moss, rust, "#c9b98f"],
        },
        { doughnut: true, holeSize: 0.62, showValueLabels: false, showCategoryLabels: false },
      ),
      rows(
        [920, 340, 880, 600],
        0,
        [
          ["46p", "Buying land", forest],
          ["29p", "Planting and care", moss],
          ["17p", "School days", rust],
          ["8p", "Office and post", "#c9b98f"],
        ],
        ([share, name, fill], [x, y, w, h]) => [
          rule([x, y, w, h]),
          circle([x + 24, y + h / 2], 24, fill),
          body([x + 80, y + 10, 400, h - 20], name, { ...midway, size: 44 }),
          headline([x + 490, y + 10, 390, h - 20], share, { ...midway, ...flushRight, size: 72 }),
        ],
      ),
      foot,
    ]),
    page(dark, [
      image(photo("fallen-maple-leaves"), [0, 0, 760, 1080], focus(75)),
      headline([880, 160, 920, 600], "“I came to plant a tree for my father. That was four hundred trees ago.”", {
        ...midway,
        fontStyle: "italic",
        size: 80,
        lineHeight: 1.15,
      }),
      small([880, 820, 920, 80], "Tom, volunteer on Saturdays", { ...capitals, color: lichen }),
    ]),
    page(light, [
      topic("Next year, with your help"),
      columns(
        [120, 380, 1680, 560],
        64,
        [
          ["trees", "Join the two woods", "One field lies between them, and it is for sale."],
          ["route", "A path for all", "Two kilometres, level and dry, from gate to pond."],
          ["school", "A roof for classes", "So that rain no longer sends the children home."],
        ],
        ([sign, name, words], [x, y, w, h]) => [
          circle([x + 110, y + 110], 110, lichen),
          icon(sign, [x + 55, y + 55, 110], forest),
          entry([x, y + 270, w, h - 270], name, words),
        ],
      ),
      foot,
    ]),
    page(
      dark,
      [
        display([260, 180, 1400, 420], "Thank you", { ...centred, ...standing, size: 220 }),
        body(
          [410, 640, 1100, 220],
          "Twelve pounds plants a tree and looks after it for five years: alderwood.example/give",
          { ...centred, size: 46, color: cream },
        ),
      ],
      { backdrop: photo("raindrops-on-leaves"), shade: { ...shade, overlayOpacity: 0.55 } },
    ),
  ],
};
