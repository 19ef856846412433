/*
 * Builds a ten-page business review in which charts, tables and figure cards support the
 * headlines. Chart series and table rows are typed in by hand and nothing is calculated from them,
 * so figures that occur on several pages agree only as long as they are edited together. Two
 * styles share one font setup, and green and amber mark good and bad results in both places where
 * results are judged. The first and last pages share a drawn mountain line, made from a single
 * path that is completed in two different ways.
 */
import {
  body,
  capitals,
  chart,
  columns,
  display,
  entry,
  everydayPages,
  footnote,
  headline,
  icon,
  inset,
  labelSizes,
  ornament,
  outline,
  page,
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
  withLegend,
  withoutScale,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Assigned by position, so the order of the list matters. Navy and blue are used both inside the
 * styles and directly in charts, rules and the marked table row; a new palette has to be made
 * here, not in the style calls.
 */
const [navy, blue, sky, mist, green, amber] = [
  "#0c2d6b",
  "#1f5eff",
  "#9dbcff",
  "#eef3ff",
  "#087a55",
  "#b45309",
] as const;
/**
 * No subhead settings are passed here, so pages that want a lighter or coloured subhead say so in
 * the call, as the page with the 11 months does with weight 500.
 */
const style = stylesIn({
  headlines: { fontFamily: "Manrope", fontWeight: 800, letterSpacing: -0.035 },
  text: "Manrope",
  sizes: [150],
});
/**
 * Ink is the navy that the other style uses as its ground, so the two styles mirror each other.
 */
const light = style("Ledger white", { ground: "#ffffff", ink: navy, soft: "#4d5a73", accent: blue });
/**
 * The accent changes from blue to the paler sky, because blue on navy would have little contrast.
 */
const dark = style("Ledger navy", { ground: navy, ink: "#ffffff", soft: "#c4d4f7", accent: sky });

/**
 * Shared by seven pages; the title, the single big figure and the closing page go without it. The
 * same caption is typed again as the subhead of the title page, so a new quarter means changing
 * both.
 */
const foot = runningFoot(footnote("Harbour Lane · Third quarter"));
/**
 * Nine labels, one for each value in the Actual and Plan series; adding a month means adding a
 * number to both. The last three months add up to the quarter used elsewhere: 1330 + 1390 + 1480 =
 * 4200 actual and 1260 + 1300 + 1340 = 3900 planned. The heading rests on the pairs too: May is
 * 1170 against 1180, June 1280 against 1220.
 */
const months = ["Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep"];
/**
 * Nine points, 240 apart, from the left edge to the right in slide coordinates. A smaller y is
 * higher, so the line rises from 990 to 380 with small dips on the way. It is left open at [1920,
 * 380] because both shapes below carry on from that last point; closing it here would break them.
 */
const climb = "M0 990L240 940 480 965 720 840 960 860 1200 700 1440 720 1680 490 1920 380";
/**
 * Continues down the right edge to 1080, back along the bottom to x 0 and up to the start, which
 * fills everything under the line. The box matches the path: its top is the highest point, 380,
 * and 380 + 700 reaches the bottom of the slide.
 */
const hill = (fill: `#${string}`) => outline([0, 380, 1920, 700], `${climb}V1080H0z`, fill);
/**
 * Turns the line into a band about 16 thick. From the right end it drops 16, then runs back to the
 * left through points just below those of climb: [1680, 490] returns as [1685, 505]. These points
 * and the box are written by hand, so if climb changes they have to be changed with it. The box
 * ends at 380 + 626 = 1006, the lowest point of the band.
 */
const ridge = outline(
  [0, 380, 1920, 626],
  `${climb}v16L1685 505 1446 736 1204 716 964 876 723 856 483 981 241 956 0 1006z`,
  blue,
);

/**
 * The same quarter is told several ways and has to add up to 4,200 each time: 2850 + 1350 for
 * subscriptions and projects, 1320 + 1180 + 790 + 560 + 350 for the regions, and the Revenue row.
 * The table's last row is revenue less the three costs: 4,200 - 1,510 - 1,610 - 570 = 510. The
 * margin of 64% is (4,200 - 1,510) / 4,200. The marked row 5 is that result when the heading row
 * counts as 0, so it has to move if a row is added above it.
 */
export const quarter: GalleryTemplate = {
  key: "quarter",
  id: "75e69e57-3bcb-4695-9651-8eb81c23f568",
  name: "Quarter in numbers",
  description: "A business review in which every headline is a finding, with a chart or a table to back it up.",
  categories: ["reports", "meetings"],
  maker: "ostrel",
  pages: [
    page(
      light,
      [
        ornament(hill("#dbe7ff"), ridge),
        subhead([120, 110, 1400, 60], "Harbour Lane · Third quarter", { color: blue }),
        display([120, 200, 1000, 560], "Up 18%, and ahead of plan", { size: 134 }),
      ],
      { type: "title" },
    ),
    page(
      light,
      [
        topic("The quarter at a glance"),
        columns(
          [120, 340, 1680, 420],
          28,
          [
            ["Revenue", "€4.2m", "+18% on last year", green],
            ["Gross margin", "64%", "+3 points", green],
            ["Customers", "1,284", "+142 new", green],
            ["Left us", "2.9%", "0.4 above plan", amber],
          ],
          ([name, figure, change, color], [x, y, w, h]) => [
            rect([x, y, w, h], mist, 20),
            small([x + 36, y + 40, w - 60, 44], name, capitals),
            display([x + 36, y + 176, w - 50, 96], figure, { size: 72 }),
            body([x + 36, y + 286, w - 60, 98], change, { size: 32, fontWeight: 700, color }),
          ],
        ),
        body(
          [120, 810, 1400, 150],
          "Three of our four figures beat the plan. The fourth is the small shops, who leave after their first year more often than we thought.",
        ),
        foot,
      ],
      { type: "columns" },
    ),
    page(light, [
      topic("Revenue has beaten plan since June"),
      small([120, 342, 1000, 40], "Thousand euros a month"),
      chart(
        "bar",
        [120, 392, 1680, 578],
        {
          categories: months,
          series: {
            Actual: [980, 1010, 1060, 1090, 1170, 1280, 1330, 1390, 1480],
            Plan: [1020, 1060, 1100, 1140, 1180, 1220, 1260, 1300, 1340],
          },
          colors: [blue, sky, navy],
        },
        { ...withLegend, barWidth: 62 },
      ),
      foot,
    ]),
    page(light, [
      topic("Subscriptions carry the growth"),
      chart(
        "stack-bar",
        [120, 330, 1110, 640],
        {
          categories: ["Q4", "Q1", "Q2", "Q3"],
          series: { Subscriptions: [1500, 1750, 2200, 2850], Projects: [1400, 1300, 1340, 1350] },
          colors: [blue, sky, navy],
        },
        {
          ...withoutScale,
          showLegend: true,
          barWidth: 190,
          labelColor: "auto",
        },
      ),
      rows(
        [1330, 360, 470, 600],
        30,
        [
          ["Two thirds recur", "A year ago it was half. Next year’s base is already booked."],
          ["Projects are level", "By choice: we take only those that lead to a subscription."],
        ],
        ([name, words], [x, y, w, h]) => [rule([x, y, w, h], blue, 4), entry([x, y + 28, w, h - 28], name, words)],
      ),
      foot,
    ]),
    page(
      dark,
      [
        small([120, 110, 1200, 44], "The figure of the quarter", capitals),
        display([120, 300, 1680, 300], "11 months", { size: 260 }),
        subhead(
          [120, 610, 1300, 220],
          "until a new customer has paid back what it cost to win them. A year ago it took seventeen.",
          { size: 52, fontWeight: 500, color: sky },
        ),
      ],
      { type: "big-number" },
    ),
    page(light, [
      topic("Costs grew half as fast as revenue"),
      table(
        [120, 330],
        {
          columns: [588, 270, 270, 270, 270],
          rowHeight: 100,
          figuresFrom: 1,
          marked: { row: 5, fill: blue, color: "#ffffff" },
        },
        [
          ["Thousand euros", "Last year", "Plan", "Actual", "Change"],
          ["Revenue", "3,560", "3,900", "4,200", "+18%"],
          ["Cost of sales", "1,390", "1,450", "1,510", "+9%"],
          ["People", "1,480", "1,640", "1,610", "+9%"],
          ["Everything else", "520", "560", "570", "+10%"],
          ["Operating result", "170", "250", "510", "+200%"],
        ],
      ),
      foot,
    ]),
    page(light, [
      headline([120, 110, 650, 420], "The north is now our largest region"),
      body([120, 620, 560, 330], "Revenue in thousand euros. Our two new people there brought in a third.", standing),
      chart(
        "horizontal-bar",
        [800, 110, 1000, 850],
        {
          categories: ["North", "Capital", "Coast", "South", "Abroad"],
          series: { Revenue: [1320, 1180, 790, 560, 350] },
        },
        { ...withoutScale, ...labelSizes(34, 32), barWidth: 110, cornerRadius: 10 },
      ),
      foot,
    ]),
    page(
      light,
      [
        topic("What went well, and what didn’t"),
        columns(
          stage,
          40,
          [
            [
              "trending-up",
              green,
              "#e8f6f0",
              "Better than planned",
              "- Yearly contracts rose from 31% to 48%\n- Support answers within two hours\n- The price rise cost us no large account",
            ],
            [
              "trending-down",
              amber,
              "#fdf3e3",
              "Worse than planned",
              "- Small shops leave after one year\n- The new warehouse link is a month late\n- Two engineering posts are still open",
            ],
          ],
          ([sign, color, fill, name, points], cell) => {
            // Two boxes are needed, so the callback takes the cell whole and not split into x, y,
            // w and h: the coloured panel fills the cell, while the content is laid out inside the
            // inset box.
            const [x, y, w, h] = inset(cell, 56);
            // The panel is listed first so that the content lies on it. Below, the offsets stack
            // up: the icon takes 96, the name starts 20 under it at y + 116 and ends at y + 186,
            // and the list starts at y + 196 and takes the rest, h - 196, so it ends with the
            // inset box.
            return [
              rect(cell, fill, 20),
              icon(sign, [x, y, 96], color),
              subhead([x, y + 116, w, 70], name, { color }),
              body([x, y + 196, w, h - 196], points, { size: 36 }),
            ];
          },
        ),
        foot,
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        topic("Three things for the fourth quarter"),
        columns(
          [120, 400, 1680, 540],
          60,
          [
            ["Keep the small shops", "A call in month nine for each of them. Goal: under 2.5% leave."],
            ["Ship the warehouse link", "Forty customers are waiting. Goal: live by 15 November."],
            ["Fill the open posts", "Both offers go out this month. Goal: at work in January."],
          ],
          ([name, words], [x, y, w, h], index) => [
            display([x, y, w, 160], `${index + 1}`, { color: sky }),
            rule([x, y + 190, w, h]),
            entry([x, y + 226, w, h - 226], name, words),
          ],
        ),
        foot,
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        ornament(hill("#143d8f"), ridge),
        display([120, 110, 1680, 320], "Your questions", { ...standing, size: 138 }),
        body([120, 460, 1000, 160], "The full figures are with finance@harbourlane.example"),
      ],
      { type: "closing" },
    ),
  ],
  everyday: everydayPages(light, {
    photos: [
      "cables-of-a-bridge-against-the-sky",
      "wave-on-a-beach-from-above",
      "deep-blue-curves",
      "jetty-in-the-fog",
    ],
  }),
};
