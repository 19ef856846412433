/*
 * Builds a nine-slide planning deck as one constant object, put together once when the module
 * loads. Two themes that share their fonts colour the slides, and each slide is a list of elements
 * placed by boxes of left, top, width and height. Repeated parts go through `columns` and `rows`,
 * which hand a callback each entry with its own box, so positions there are offsets from that box.
 * The task bars of the month slide also read the shared month width and calendar box, which tie
 * them to the columns behind.
 */
import {
  type Box,
  body,
  capitals,
  centred,
  circle,
  columns,
  display,
  edged,
  entry,
  everydayPages,
  flushRight,
  footnote,
  type Hex,
  headline,
  icon,
  labelled,
  midway,
  ornament,
  page,
  pill,
  rect,
  rows,
  rule,
  runningFoot,
  small,
  stage,
  standing,
  stylesIn,
  subhead,
  table,
  topic,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * `bar` compares its fill with `ochre` by value to choose the text colour: `ink` on ochre, `white`
 * on every other fill. Another pale fill would get white words unless that test is widened. `as
 * const` keeps the literal types, where a plain array would give `string`.
 */
const [paper, ink, green, ochre, brick, indigo] = [
  "#f4f1ea",
  "#22201c",
  "#2f6f4f",
  "#e9b23a",
  "#c2481f",
  "#3c4f8a",
] as const;
/**
 * Differs from `paper`, the ground of the light slides, so the cards under "Now, next, later"
 * stand out from the page.
 */
const white = "#ffffff";
/**
 * `stylesIn` returns a function that makes a theme from a name and its colours, so a change of
 * font or spacing here reaches both themes.
 */
const style = stylesIn({
  headlines: { fontFamily: "Rubik", fontWeight: 700, letterSpacing: -0.015 },
  subheads: { fontWeight: 500, letterSpacing: -0.01 },
  text: "Rubik",
  sizes: [150],
});
/**
 * The everyday pages at the end take this theme too, so its colours reach beyond the slides
 * written out here.
 */
const light = style("Planner paper", { ground: paper, ink, soft: "#5a554b", accent: green, onAccent: white });
/**
 * The accent is the pale ochre, so what stands on it is `ink`, the same pairing that `bar` makes.
 */
const dark = style("Planner green", { ground: "#1d4532", ink: paper, soft: "#cfe0d2", accent: ochre, onAccent: ink });

/**
 * One value placed on six slides, light and dark alike. The title, divider and closing slides go
 * without it.
 */
const foot = runningFoot(footnote("Ferry tickets · Roadmap"));
/** A bar is as long as its work takes, whatever that is called. */
const bar = (box: Box, words: string, fill: Hex, size = 34) =>
  labelled(pill(box, fill), words, size, fill === ochre ? ink : white, { fontWeight: 500 });
/**
 * Width of one month, shared by the calendar columns and the task bars. A bar keeps 8 units free
 * at each end: "One test gate", with `from` 2 and `months` 1.5, runs from 468 + 8 + 444 = 920 to
 * 1237, and "All four quays", from 3.5, starts at 1253. `from` is 0 for November, and `from +
 * months` must not pass 6 or the bar runs beyond April.
 */
const MONTH = 222;
/**
 * The left edge is worked back from the right margin: 1800 - 6 * 222 = 468. The 6 must match the
 * number of month names, and the gap given to `columns` must stay 0, or the bars drift from their
 * months. Team names end at 120 + 340 = 460, so a wider month would run into them.
 */
const calendar: Box = [1800 - 6 * MONTH, 330, 6 * MONTH, 630];

/**
 * Later elements lie over earlier ones, so the month columns come before the task bars, and the
 * grey line before the dots of the four dates. Those dots are centred at 370 + 178 = 548, the
 * middle of the line from 540 to 556. Under "Now, next, later" a third card ends at 320 + 116 + 2
 * * 178 + 156 = 948, inside the box that ends at 960; a fourth would not fit.
 */
export const roadmap: GalleryTemplate = {
  key: "roadmap",
  id: "d3124333-e11a-4a17-8987-669e7968abdc",
  name: "Roadmap",
  description: "One goal, the steps towards it on a calendar, what is left out, and what could get in the way.",
  categories: ["plans", "meetings"],
  maker: "ostrel",
  pages: [
    page(
      light,
      [
        display([120, 26, 1680, 400], "Four steps to spring", { ...standing, size: 130 }),
        ornament(
          bar([120, 480, 620, 104], "Listen", green, 50),
          bar([440, 604, 660, 104], "Build", ochre, 50),
          bar([860, 728, 580, 104], "Try it out", brick, 50),
          bar([1230, 852, 570, 104], "Open", indigo, 50),
        ),
        body([120, 852, 700, 104], "Ferry tickets: the next six months", standing),
      ],
      { type: "title" },
    ),
    page(
      dark,
      [
        ornament(pill([120, 880, 1680, 44], "#2b5c44"), pill([120, 880, 420, 44], ochre)),
        small([120, 110, 900, 44], "The goal", { ...capitals, color: ochre }),
        display([120, 240, 1400, 630], "By April, nobody misses a ferry because of the queue.", { size: 104 }),
      ],
      { type: "divider" },
    ),
    page(light, [
      topic("How we will know"),
      rows(
        stage,
        44,
        [
          ["Tickets bought by phone", "22% today", "70% in April", 0.31, green],
          ["Boarded in under a minute", "48% today", "95% in April", 0.5, brick],
          ["Would recommend us", "61% today", "80% in April", 0.76, indigo],
        ],
        ([name, now, goal, share, color], [x, y, w]) => [
          subhead([x, y, 1200, 64], name),
          body([x + 1240, y + 4, w - 1240, 60], goal, flushRight),
          pill([x, y + 76, w, 76], "#e4dfd2"),
          bar([x, y + 76, w * share, 76], now, color),
        ],
      ),
      foot,
    ]),
    page(light, [
      topic("Six months on one page"),
      columns(calendar, 0, ["Nov", "Dec", "Jan", "Feb", "Mar", "Apr"], (month, [x, y, w, h], index) => [
        rect([x + 3, y, w - 6, h], index % 2 ? "#ece8dd" : "#faf8f3", 16),
        small([x, y + 22, w, 44], month, { ...centred, ...capitals }),
      ]),
      rows(
        [120, 426, 1680, 504],
        48,
        [
          [
            "Research",
            [
              [0, 1.5, "Quay interviews"],
              [4, 1, "Survey"],
            ],
            green,
          ],
          [
            "App",
            [
              [1, 2, "Buy and show a ticket"],
              [3, 2, "Season tickets"],
            ],
            ochre,
          ],
          [
            "Gates",
            [
              [2, 1.5, "One test gate"],
              [3.5, 2, "All four quays"],
            ],
            brick,
          ],
          [
            "Crew",
            [
              [3, 2, "Training"],
              [5, 1, "Opening"],
            ],
            indigo,
          ],
        ],
        ([team, tasks, fill], [x, y, _, h]) => [
          subhead([x, y, 340, h], team, { ...midway, size: 44 }),
          tasks.map(([from, months, task]) =>
            bar([calendar[0] + 8 + from * MONTH, y, months * MONTH - 16, h], task, fill, 30),
          ),
        ],
      ),
      foot,
    ]),
    page(
      light,
      [
        topic("Now, next, later"),
        columns(
          [120, 320, 1680, 640],
          36,
          [
            ["Now", green, ["Talk to forty commuters", "Choose how people pay", "Sketch the ticket"]],
            ["Next", ochre, ["Tickets that work offline", "A gate at the north quay", "Refunds in one tap"]],
            ["Later", indigo, ["Book a place for a car", "Live departure times"]],
          ],
          ([when, fill, cards], [x, y, w]) => [
            bar([x, y, 220, 80], when, fill, 40),
            cards.map((words, place) =>
              labelled(rect([x, y + 116 + place * 178, w, 156], white, 24), words, 36, ink, {
                fontWeight: 400,
                textAlign: "left",
              }),
            ),
          ],
        ),
        foot,
      ],
      { type: "columns" },
    ),
    page(
      light,
      [
        topic("Four dates to keep"),
        ornament(pill([120, 540, 1680, 16], "#ddd7c8")),
        columns(
          [120, 370, 1680, 560],
          40,
          [
            ["15 Dec", "Findings", "We know why people queue.", green],
            ["31 Jan", "First ticket", "Bought, shown and checked.", ochre],
            ["10 Mar", "Pilot ends", "A thousand crossings, no paper.", brick],
            ["20 Apr", "Opening", "Every quay, every boat.", indigo],
          ],
          ([day, name, words, fill], [x, y, w]) => [
            headline([x, y - 40, w, 160], day, { ...standing, size: 56 }),
            edged(circle([x + 44, y + 178], 44, fill), paper, 10),
            entry([x, y + 270, w - 20, 280], name, words),
          ],
        ),
        foot,
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        headline([120, 110, 680, 420], "What we won’t do this time"),
        rows(
          [860, 130, 940, 820],
          0,
          [
            ["A loyalty scheme", "It would not shorten the queue by one person."],
            ["Closing the ticket office", "One in six passengers pays cash, and may go on."],
            ["Gates of our own", "The trams have good ones. We buy the same."],
          ],
          ([name, words], [x, y, w, h]) => [
            rule([x, y, w, h]),
            icon("circle-x", [x, y + 48, 72], ochre),
            entry([x + 110, y + 54, w - 110, h - 60], name, words),
          ],
        ),
        foot,
      ],
      { type: "bullet-points" },
    ),
    page(light, [
      topic("What could get in the way"),
      table(
        [120, 340],
        { columns: [500, 250, 660, 260], rowHeight: 118, marked: { row: 1, fill: "#f8e3b0", color: ink } },
        [
          ["Risk", "How likely", "What we do about it", "Who"],
          ["No signal on the water", "Certain", "Tickets are kept on the phone", "Yuna"],
          ["Gates arrive late", "Possible", "The crew scans by hand", "Omar"],
          ["Salt gets into the readers", "Possible", "One winter outside, as a test", "Finn"],
          ["Fares change in March", "Unlikely", "Prices are not in the app", "Nadia"],
        ],
      ),
      foot,
    ]),
    page(
      dark,
      [
        display([120, 30, 1680, 440], "Two decisions today", { ...standing, size: 144 }),
        columns(
          [120, 540, 1680, 400],
          60,
          [
            ["Money", "Release €80,000 for the test gate and the first two months.", ochre],
            ["People", "Lend us one deckhand on Fridays, to keep us honest.", brick],
          ],
          ([name, words, fill], [x, y, w, h]) => [
            bar([x, y, 260, 84], name, fill, 40),
            subhead([x, y + 120, w - 40, h - 120], words, { size: 52, fontWeight: 400 }),
          ],
        ),
      ],
      { type: "closing" },
    ),
  ],
  everyday: everydayPages(light, {
    photos: [
      "path-through-a-forest",
      "rowing-boats-on-a-lake-at-sunset",
      "ribs-of-a-green-leaf",
      "dune-grass-by-the-sea",
    ],
    radius: 16,
  }),
};
