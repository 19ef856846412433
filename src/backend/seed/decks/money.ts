/*
 * Builds a three-slide deck about a winter shortage of cash. Stacks of coins on the cover show the
 * balance falling, a bar chart shows the monthly result behind it, and three columns offer ways
 * out. The coins and the chart hold separate figures typed by hand, so a change to one has to be
 * carried over to the other.
 */
import {
  aboveBars,
  across,
  chart,
  deck,
  group,
  header,
  heading,
  labelSizes,
  paragraph,
  rect,
  slide,
  style,
  subheading,
  title,
  withoutScale,
} from "backend/seed/compose";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const [wine, blush, copper, sage] = ["#4a1526", "#f9ece4", "#d9744b", "#4f7d68"] as const;
const fonts = { face: { fontFamily: "Playfair Display", fontWeight: 700, letterSpacing: -0.015 }, fontFamily: "Lato" };
const ledger = style("Ledger", { ground: blush, ink: wine, accent: copper, ...fonts });
/**
 * Ground and ink of the ledger swapped, for the cover. A coin in blush, used where a month has
 * just one left, stands out here from the copper ones.
 */
const binding = style("Ledger, binding", { ground: wine, ink: blush, accent: copper, ...fonts });

/** What is in the bank from October to March, a coin for each fifty thousand. */
const coins = [12, 9, 8, 4, 1, 6].map((count, month) =>
  group(
    Array.from({ length: count }, (_, coin) =>
      rect([1000 + month * 138, 920 - coin * 62, 120, 50], count === 1 ? blush : copper, 16),
    ),
  ),
);

/**
 * Amounts are text because the slide prints them as they are, plus sign included. The line breaks
 * are set by hand for three columns.
 */
const remedies = [
  ["+140", "Sell earlier", "Open March and April\nin November."],
  ["+90", "Lend the train", "Two film crews have\nasked for January."],
  ["+60", "Pay later", "The yard will wait\nuntil the first of April."],
] as const;

/**
 * Marks a month that has no value in a series. Each of the seven months is filled in either Gain
 * or Loss and left open in the other, so a month gets one bar in the colour of its sign; a 0 would
 * be a value, not an absence.
 */
const gap = undefined;

/** In a private folder of Mara's that she shares. */
export const money = deck(
  "money",
  { name: "Money until spring", place: demoFolder("boardPapers"), made: { by: "mara", at: daysAgo(16) } },
  [
    slide(binding, [
      coins,
      title([104, 290], "Money\nuntil\nspring", { width: 800 }),
      paragraph([112, 960], "For the board only", { size: 50 }),
    ]),
    slide(ledger, [
      header("Four months go downhill", "Income less costs, in thousands"),
      chart(
        "stack-bar",
        [110, 330, 1700, 660],
        {
          categories: ["Sep", "Oct", "Nov", "Dec", "Jan", "Feb", "Mar"],
          series: { Gain: [120, 30, gap, gap, gap, gap, 220], Loss: [gap, gap, -140, -80, -180, -150, gap] },
          colors: [sage, copper],
        },
        { ...withoutScale, ...aboveBars, ...labelSizes(44, 36), barWidth: 170, cornerRadius: 14 },
      ),
    ]),
    slide(ledger, [
      header("Three ways to sleep better", "In thousands, by the end of February"),
      across(remedies, 50, ([amount, remedy, how], left, width) =>
        group(
          rect([left, 460, width, 4], wine),
          heading([left, 630], amount, { size: 170, color: sage, width }),
          subheading([left, 800], remedy, { width }),
          paragraph([left, 880], how, { width }),
        ),
      ),
    ]),
  ],
);
