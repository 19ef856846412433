/*
 * Builds a ten-page deck that reports a study, from question to recommendation. Pages after the
 * first open with a numbered section line, and those that show method or data close with a source
 * line; both come from small helpers in the same monospaced type. The title page stands on a
 * scatter of dots that is computed once at load without a random generator. Figures and captions
 * are typed by hand, so a number repeated on several pages has to be changed on each of them.
 */
import { deckId } from "backend/seed/compose/deck";
import {
  body,
  chart,
  columns,
  display,
  drawing,
  entry,
  headline,
  image,
  labelSizes,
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
  table,
  tinted,
  topic,
  withoutScale,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Fog and slate trade places as ground and ink in the two styles. Signal marks what matters and
 * steel what stays in the background, in the dots of the title page as well as on the page about
 * limits.
 */
const [fog, slate, signal, steel] = ["#eef1f4", "#1c2a36", "#cf431b", "#9fb0bf"] as const;
/**
 * Headlines are in the serif and running text in the sans of one type family; the subheads entry
 * sets only a weight.
 */
const style = stylesIn({
  headlines: { fontFamily: "IBM Plex Serif", fontWeight: 500, letterSpacing: -0.02 },
  subheads: { fontWeight: 600 },
  text: "IBM Plex Sans",
  sizes: [140],
});
/**
 * Besides the accent this style also sets onAccent, which the dark style does not.
 */
const light = style("Journal grey", { ground: fog, ink: slate, soft: "#475866", accent: signal, onAccent: "#ffffff" });
/**
 * The accent is a lighter orange than signal, to stand out on slate. The question page passes the
 * same #ff8a63 to tinted as a literal, so the two have to be changed together.
 */
const dark = style("Journal slate", { ground: slate, ink: fog, soft: "#bccad6", accent: "#ff8a63" });

/**
 * A base to spread from: section uses it as it is, while others write a size after the spread so
 * that theirs replaces the 26.
 */
const mono = { fontFamily: "IBM Plex Mono", size: 26 } as const;
/**
 * Sits between y 56 and y 96, above headings that start at 110 or lower. The number is part of the
 * words, so inserting or moving a section means renumbering the calls by hand; "3 · Findings" is
 * repeated on four pages.
 */
const section = (words: string) => small([120, 56, 1200, 40], words, mono);
/**
 * Starts at y 990, below the charts, which end at y 960. The size has to follow the spread, or the
 * 26 from mono would win.
 */
const source = (words: string) => small([120, 990, 1680, 40], words, { ...mono, size: 24 });

/**
 * Position counts: the empty object holds the first place so that the decimal setting lands on the
 * second. Both charts that use it plot a single series of degrees, with values such as 0.1 and 4.1
 * that would mean little as whole numbers.
 */
const tenths = [{}, { decimals: 1 }];

/** The same cloud every time, behind the right half of the slide. */
const cloud = drawing(
  [0, 0, 1920, 1080],
  Array.from({ length: 170 }, (_, index) => {
    // Gives a repeatable fraction from 0 up to but not including 1: the sine is scaled up and only
    // the part after the decimal point is kept. Math.random would give another cloud at each load.
    // The salt picks the sequence, so the three uses below need different salts, or position and
    // scatter would move together. For index 0 the sine is 0, so the result is 0 whatever the
    // salt.
    const chance = (salt: number) => Math.abs(Math.sin(index * salt) * 9301) % 1;
    // Runs from 30 to just under 970, spread over the width of the cloud.
    const x = 30 + chance(12.9) * 940;
    // A falling line plus scatter; as y counts downwards on a slide, the cloud rises to the right.
    // Two fractions less 1 lie between -1 and 1 and fall mostly near 0, so the dots gather along
    // the line and thin out towards 170 on either side. For index 0, x is 30 and y is 760 - 18.6 -
    // 170 = 571.4.
    const y = 760 - x * 0.62 + (chance(78.2) + chance(37.7) - 1) * 170;
    // The remainder is 0, and so false, for every fifth index starting at 0: 34 of the 170 dots
    // are large and orange, the other 136 small and grey. Choosing the pair at once keeps size and
    // colour together.
    const [radius, fill] = index % 5 ? [11, steel] : [20, signal];
    // Moves the cloud into place on the slide; index 0 lands at [890, 701]. Over the full range
    // the centres stay between x 890 and 1830 and y 119 and 1041, so even the large dots are not
    // cut off by the slide's edge. The leftmost possible edge, 870, is also clear of the small
    // text on the title page, which ends at 820.
    return `<circle cx="${Math.round(860 + x)}" cy="${Math.round(130 + y)}" r="${radius}" fill="${fill}"/>`;
  }).join(""),
);

/**
 * Keep the repeated figures in step. The 212 streets appear on the title page, on the method page
 * and in the caption of Fig. 1. The 92 days are June to August, 30 + 31 + 31. The headline's four
 * degrees rest on the 4.1 that both charts show, for over 50% cover and for 3 pm. The heading
 * about 30% cover depends on the jump from 0.7 to 2.2 between the third and fourth bars. Row 1,
 * marked in the table, is the Foundry when the heading counts as 0, the district that the
 * recommendation names.
 */
export const research: GalleryTemplate = {
  key: "research",
  id: deckId("template-research"),
  name: "Research results",
  description:
    "Question, method, findings, limits. For a study, a thesis or a round of interviews, with a line for every source.",
  categories: ["reports", "teaching"],
  maker: "amara-quist",
  pages: [
    page(
      light,
      [
        display([120, 110, 1000, 580], "Do trees cool our streets?", { size: 132 }),
        small([120, 850, 700, 120], "212 streets, one hot summer\nInstitute for Urban Climate", {
          ...standing,
          ...mono,
          size: 32,
        }),
      ],
      { backdrop: cloud },
    ),
    page(light, [
      section("In short"),
      headline([120, 110, 660, 440], "Yes, by up to four degrees"),
      rows(
        [820, 140, 980, 820],
        0,
        [
          ["Shade matters more than species", "Cover explains most of the difference."],
          ["The gain starts at 30% cover", "A few scattered trees change almost nothing."],
          ["The hottest streets have the fewest", "And the oldest residents live in them."],
        ],
        ([name, words], [x, y, w, h], index) => [
          rule([x, y, w, h]),
          headline([x, y + 30, 112, 100], `${index + 1}`, { color: signal }),
          entry([x + 130, y + 46, w - 130, h - 56], name, words),
        ],
      ),
    ]),
    page(dark, [
      section("1 · Question"),
      display(
        [120, 190, 1360, 630],
        `How many trees does a street need before people ${tinted("#ff8a63", "feel the difference?")}`,
        { size: 104 },
      ),
      body([120, 820, 900, 150], "Earlier studies measured roofs, from satellites. We measured where people walk."),
    ]),
    page(light, [
      section("2 · Method"),
      topic("One sensor on every tenth lamp post"),
      columns(
        [120, 400, 1680, 500],
        32,
        [
          ["212", "streets", "Drawn by lot from all twelve districts."],
          ["640", "sensors", "At head height, out of the direct sun."],
          ["92", "days", "June to August, read every ten minutes."],
          ["48", "interviews", "With people who live on the ground floor."],
        ],
        ([figure, name, words], [x, y, w, h]) => [
          rect([x, y, w, h], "#ffffff"),
          rule([x, y, w, h], signal, 6),
          display([x + 36, y + 48, w - 54, 100], figure, { size: 72 }),
          entry([x + 36, y + 200, w - 54, h - 236], name, words),
        ],
      ),
      source("Nine sensors failed and were left out."),
    ]),
    page(light, [
      section("3 · Findings"),
      topic("Below 30% cover, little happens"),
      chart(
        "bar",
        [120, 320, 1190, 640],
        {
          categories: ["0–10%", "10–20%", "20–30%", "30–40%", "40–50%", "Over 50%"],
          series: { Degrees: [0.1, 0.3, 0.7, 2.2, 3.3, 4.1] },
        },
        {
          ...withoutScale,
          ...labelSizes(36, 28),
          showCategoryAxis: true,
          barWidth: 150,
          formats: tenths,
        },
      ),
      rule([1400, 360, 400, 0]),
      entry(
        [1400, 390, 400, 540],
        "Crowns touch",
        "From then on, the pavement stays in shade all day and stores no heat for the night.",
      ),
      source("Fig. 1 · Degrees cooler than a bare street at 3 pm, by tree cover. n = 212"),
    ]),
    page(light, [
      section("3 · Findings"),
      topic("The gap is widest in the afternoon"),
      chart(
        "line",
        [120, 310, 1680, 650],
        {
          categories: ["6 am", "9 am", "Noon", "3 pm", "6 pm", "9 pm", "Midnight"],
          series: { Degrees: [0.5, 2, 3.4, 4.1, 3.6, 2.4, 1.5] },
          colors: [signal, slate, steel],
        },
        { showValueLabels: false, lineWidth: 7, showDots: true, dotRadius: 10, formats: tenths },
      ),
      source("Fig. 2 · Degrees cooler with over 50% cover than on a bare street, on the ten hottest days"),
    ]),
    page(light, [
      section("3 · Findings"),
      topic("Where a tree would do the most good"),
      table(
        [120, 340],
        {
          columns: [550, 280, 280, 280, 280],
          rowHeight: 102,
          figuresFrom: 1,
          marked: { row: 1, fill: "#fbdccf", color: slate },
        },
        [
          ["District", "Streets", "Tree cover", "At 3 pm", "Aged over 75"],
          ["Foundry", "24", "8%", "35.2 °C", "14%"],
          ["Old Town", "31", "17%", "34.6 °C", "11%"],
          ["Riverside", "19", "34%", "32.7 °C", "8%"],
          ["Garden Hill", "22", "56%", "30.8 °C", "7%"],
        ],
      ),
      source("Table 1 · Four of twelve districts"),
    ]),
    page(dark, [
      image(photo("path-through-a-forest"), [1320, 0, 600, 1080]),
      section("3 · Findings"),
      headline([120, 200, 1080, 560], "“In August I plan my way to the shop from tree to tree. There are three.”", {
        ...midway,
        fontStyle: "italic",
        fontWeight: 400,
        size: 96,
      }),
      small([120, 820, 1080, 80], "Resident, 81, Foundry district", { ...mono, size: 30 }),
    ]),
    page(light, [
      section("4 · Limits"),
      topic("What we can and can’t say"),
      columns(
        [120, 360, 1680, 590],
        80,
        [
          [
            "We are confident that",
            "- Dense cover cools the air we breathe\n- The effect lasts into the night\n- It holds for wide and narrow streets",
            signal,
          ],
          [
            "We don’t know yet",
            "- Whether it holds in a dry year\n- How much of it reaches the flats\n- How long young trees will need",
            steel,
          ],
        ],
        ([name, points, color], [x, y, w, h]) => [
          rule([x, y, w, h], color, 6),
          subhead([x, y + 40, w, 70], name),
          body([x, y + 150, w, h - 150], points, { size: 44, paragraphSpacing: 1 }),
        ],
      ),
    ]),
    page(dark, [
      section("5 · Recommendation"),
      display([120, 190, 1560, 620], "Plant whole streets, and start in the Foundry.", { size: 124 }),
      rule([120, 820, 1680, 0]),
      small(
        [120, 850, 1680, 110],
        "Data and code: urbanclimate.example/trees\nQuestions: l.marsh@urbanclimate.example",
        { ...mono, size: 32 },
      ),
    ]),
  ],
};
