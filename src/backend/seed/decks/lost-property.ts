/*
 * Builds a five-slide deck on what passengers left behind in a month. The cover is a grid of
 * pictures, and the same drawings return under the bars of the chart and beside the steps at the
 * end. Figures are typed in by hand, so the total of 214 on the cover has to agree with the pie,
 * where 131, 59 and 24 add up to it.
 */
import {
  across,
  assign,
  type Box,
  chart,
  deck,
  group,
  header,
  heading,
  image,
  labelSizes,
  linked,
  paragraph,
  rect,
  slide,
  slideIds,
  style,
  title,
  withoutScale,
} from "backend/seed/compose";
import { lostColors, lostThings } from "backend/seed/drawings/lost-things";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const { ink, brick, rose, sand, moss, sun } = lostColors;
const { umbrella, suitcase, glasses, mitten, hat, key, book, bear, sock, ball, bottle } = lostThings;
const shelf = style("Shelf", { ground: "#fdf7ec", ink, accent: brick });
/**
 * The ground is the ink of the other style, which is also the colour of the box behind the total
 * on the cover.
 */
const cupboard = style("Cupboard", { ground: ink, ink: sand, accent: sun });

/** The cover has five places across and three down. They overlap a little, or a thumbnail would show seams. */
const place = (index: number, span = 1): Box => [(index % 5) * 384, Math.floor(index / 5) * 360, 384 * span + 4, 364];

/**
 * Bars and pictures are both mapped from this list, so they stay in the same order. The pictures
 * stand in for the category labels, which are switched off: six bars share 1744, about 290.7 each,
 * and a bar of 220 leaves 35 on either side, hence a first picture at 88 + 35 = 123.
 */
const mostLost = [
  ["Socks", sock, 58],
  ["Books", book, 41],
  ["Glasses", glasses, 33],
  ["Bottles", bottle, 27],
  ["Hats", hat, 19],
  ["Keys", key, 12],
] as const;

/**
 * A tuple of picture, step and explanation; the constant assertion keeps the three positions typed
 * apart for destructuring.
 */
const steps = [
  [suitcase, "Label it", "Date, carriage and bunk"],
  [key, "Lock it up", "The cupboard in carriage two"],
  [umbrella, "Write that day", "We know who slept there"],
] as const;

/**
 * The cover fills all fifteen places: the title takes 0 and 1, eleven pictures take 2 to 12, and
 * the total takes 13 and 14. The box for the total comes after the pictures and so covers their
 * overlap. The assignment in the history counts slides from one, so 4 is the bear; moving that
 * slide means changing the number.
 */
export const lostProperty = deck(
  "lost-property",
  {
    name: "Lost property, April",
    place: demoFolder("springPlans"),
    made: { by: "leyla", at: daysAgo(6) },
    history: [{ by: "leyla", at: daysAgo(3), change: assign(slideIds("lost-property")(4), "mara") }],
  },
  [
    slide(cupboard, [
      group(rect(place(0, 2), brick), heading([44, 168], "Lost\nproperty", { size: 132, lineHeight: 0.97 })),
      [umbrella, suitcase, glasses, mitten, hat, key, book, bear, sock, ball, bottle].map((thing, index) =>
        image(thing, place(index + 2)),
      ),
      rect(place(13, 2), ink),
      heading([1196, 886], "214", { size: 140 }),
      paragraph([1200, 964], "things left behind in April,\n131 of them home again", {
        size: 50,
        lineHeight: 1.2,
        color: rose,
      }),
    ]),
    slide(shelf, [
      header("Socks, mostly"),
      chart(
        "bar",
        [88, 250, 1744, 500],
        {
          categories: mostLost.map(([name]) => name),
          series: { Found: mostLost.map(([, , count]) => count) },
          colors: [ink],
        },
        {
          ...withoutScale,
          ...labelSizes(56, 34),
          showCategoryLabels: false,
          "value-labels/font-weight": 900,
          barWidth: 220,
          cornerRadius: 20,
        },
      ),
      mostLost.map(([, picture], index) => image(picture, [123 + index * 290.7, 764, 220, 206], { radius: 20 })),
    ]),
    slide(cupboard, [
      heading([104, 440], "Six in ten\nfound their\nway home", { size: 140, width: 760 }),
      chart(
        "pie",
        [880, 140, 960, 800],
        {
          categories: ["Home again", "Waiting", "Given away"],
          series: { Things: [131, 59, 24] },
          colors: [sun, rose, brick],
        },
        { doughnut: true, ...labelSizes(48, 34) },
      ),
    ]),
    slide(
      cupboard,
      [
        image(bear, [860, 40, 1060, 1000]),
        paragraph([112, 250], "Still waiting, since 9 April", { color: rose, fontWeight: 700 }),
        title([104, 450], "The bear\nfrom bunk\nsix", { size: 170, width: 860 }),
        paragraph([112, 930], `Do you know him? ${linked("mailto:lost@vesper.example", "Write to us")}`),
      ],
      { ground: moss },
    ),
    slide(shelf, [
      header("Found something?"),
      across(steps, 40, ([picture, step, how], left, width) =>
        group(
          image(picture, [left, 310, width, 480], { radius: 28 }),
          heading([left, 896], step, { size: 68, width }),
          paragraph([left, 960], how, { size: 38, width }),
        ),
      ),
    ]),
  ],
);
