// The season's report has one slide for each kind of chart, and two tables.
import {
  caption,
  chart,
  header,
  heading,
  labelSizes,
  paragraph,
  rgb,
  slide,
  table,
  title,
  withLegend,
  withoutScale,
} from "backend/seed/compose";
import { annual, report, reportCover } from "backend/seed/decks/annual";

/**
 * On the white-on-dark and dark-on-light slides alike, series take their colours from this palette
 * by position: the first colour belongs to the first series, or in a pie to the first category.
 */
const { paper, ink, cobalt, pink, lime, orange, mist } = annual;
/**
 * Each series by month needs exactly eight values in this order, since nothing but the position
 * ties a value to its month.
 */
const months = ["Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct"];
/**
 * Left, top, width and height of the seven charts that sit below a header. It runs from 110 to
 * 1810 across and ends at 980, so changing it moves them all together; the two pies stand beside
 * text and have frames of their own.
 */
const plot = [110, 340, 1700, 640] as const;
/**
 * For the two stacked bar charts, whose labels fall on segments of different colours, so that no
 * single label colour is named for them.
 */
const insideBars = { showLegend: true, labelColor: "auto" } as const;
/**
 * The data holds whole numbers such as 68, while a percentage format expects a fraction: 68 times
 * 0.01 is 0.68, shown as 68%. Without the multiplier it would read 6800%. The first of the two
 * formats is left at its defaults.
 */
const percent = [{}, { kind: "percentage", multiplier: 0.01 }] as const;

/**
 * The figures are typed by hand but agree across slides, so change them together. The nights sold
 * add up to 31,400, and so do the bookings; month by month they match too, as in March, where 900
 * + 900 + 290 = 2090. The pie of the fare follows the accounts in the last table: 684 of 1,800 is
 * 38 per cent for people, and the 108 left over is 6. Answers about sleep add up to 100 in each
 * row, which is why that scale ends there. In the accounts, the marked row 5 is the result,
 * counting the heading row as 0.
 */
export const chartSlides = [
  slide(report, [
    header("Ahead of the plan from May", "Nights slept on board"),
    chart(
      "bar",
      plot,
      {
        categories: months,
        series: {
          Planned: [2600, 3000, 3300, 3700, 4000, 4000, 3500, 2700],
          Sold: [2090, 2960, 3880, 4750, 5000, 4950, 4500, 3270],
        },
        colors: [mist, cobalt],
      },
      { ...withLegend, barWidth: 68, cornerRadius: 10 },
    ),
  ]),
  slide(report, [
    header("Why they took the train", "Of 212 passengers; more than one answer was allowed"),
    chart(
      "horizontal-bar",
      plot,
      {
        categories: [
          "It saves a hotel night",
          "It is cleaner than flying",
          "I always wanted to",
          "The bicycle comes along",
          "The breakfast",
        ],
        series: { Passengers: [68, 57, 44, 21, 12] },
        colors: [cobalt],
      },
      { ...withoutScale, ...labelSizes(44, 40), formats: percent, barWidth: 88, cornerRadius: 14 },
    ),
  ]),
  slide(report, [
    header("Bunks pay the bills", "Ticket income, in thousands"),
    chart(
      "stack-bar",
      plot,
      {
        categories: months,
        series: {
          Bunks: [68, 96, 126, 150, 158, 156, 146, 106],
          Cabins: [34, 48, 62, 84, 90, 88, 72, 52],
          Seats: [24, 26, 30, 38, 42, 40, 34, 26],
        },
        colors: [cobalt, pink, lime],
      },
      { ...withoutScale, ...insideBars, ...labelSizes(30, 32), barWidth: 156, cornerRadius: 14 },
    ),
  ]),
  slide(report, [
    header("How did you sleep?", "Answers at breakfast, in per cent"),
    chart(
      "stack-horizontal-bar",
      plot,
      {
        categories: ["Cabin", "Lower bunk", "Upper bunk", "Seat"],
        series: { "Like a stone": [64, 52, 45, 12], "Well enough": [29, 37, 38, 41], Hardly: [7, 11, 17, 47] },
        colors: [cobalt, mist, orange],
      },
      { ...withoutScale, ...insideBars, ...labelSizes(38, 38), barWidth: 104, cornerRadius: 14, scaleMax: 100 },
    ),
  ]),
  slide(
    reportCover,
    [
      header("We learned to be on time", "Arrivals within five minutes"),
      chart(
        "line",
        plot,
        {
          categories: months,
          series: {
            "To the sea": [72, 78, 86, 91, 90, 94, 96, 95],
            "Back to the hills": [58, 61, 72, 80, 77, 85, 89, 88],
          },
          colors: [lime, pink],
        },
        {
          ...withoutScale,
          showLegend: true,
          showCategoryAxis: true,
          formats: percent,
          lineWidth: 9,
          showDots: true,
          dotRadius: 11,
          scaleMin: 40,
          scaleMax: 100,
          labelColor: "auto",
        },
      ),
    ],
    { ground: ink },
  ),
  slide(report, [
    header("A third come back", "Share of passengers who had slept with us before"),
    chart(
      "area",
      plot,
      { categories: months, series: { Returning: [1, 4, 9, 13, 16, 22, 29, 34] }, colors: [orange] },
      {
        ...withoutScale,
        ...labelSizes(40, 32),
        showCategoryAxis: true,
        formats: percent,
        lineWidth: 8,
        showDots: true,
        dotRadius: 10,
        gradientEndOpacity: 0.05,
      },
    ),
  ]),
  slide(report, [
    header("The phone took over", "Bookings, by where they were made"),
    chart(
      "stack-area",
      plot,
      {
        categories: months,
        series: {
          Counter: [900, 950, 900, 880, 820, 760, 640, 430],
          Website: [900, 1300, 1650, 1900, 1850, 1700, 1400, 940],
          Phone: [290, 710, 1330, 1970, 2330, 2490, 2460, 1900],
        },
        colors: [ink, cobalt, pink],
      },
      { ...withLegend, areaOpacity: 1, gradientEndOpacity: 1 },
    ),
  ]),
  slide(report, [
    heading([104, 204], "Where a\nticket goes", { width: 640 }),
    title([104, 850], "57.30", { color: cobalt, width: 620 }),
    paragraph([110, 930], "is the average fare"),
    chart(
      "pie",
      [740, 130, 1100, 820],
      {
        categories: ["People", "Track", "Engine", "Linen", "Left over"],
        series: { Share: [38, 27, 19, 10, 6] },
        colors: [cobalt, ink, pink, orange, lime],
      },
      { ...labelSizes(44, 34), formats: percent },
    ),
  ]),
  slide(reportCover, [
    heading([104, 460], "Nine in ten\nwould tell\na friend", { size: 140, width: 740 }),
    chart(
      "pie",
      [860, 130, 980, 820],
      { categories: ["Yes", "Perhaps", "No"], series: { Answers: [191, 15, 6] }, colors: [lime, pink, paper] },
      { ...labelSizes(44, 34), formats: percent, doughnut: true, holeSize: 0.62 },
    ),
  ]),
  slide(report, [
    header("Three ways to spend the night"),
    table(
      [110, 320],
      {
        columns: [500, 396, 396, 398],
        rowHeight: 118,
        textAlign: "left",
        figuresFrom: 1,
        headerPosition: "both",
        headerBackground: rgb(cobalt),
        alternateRows: false,
        borders: true,
      },
      [
        ["", "Seat", "Bunk", "Cabin"],
        ["On each train", "48", "88", "24"],
        ["Sold", "63%", "81%", "92%"],
        ["Fare, from", "29", "54", "119"],
        ["Breakfast", "At the bar", "On a tray", "In bed"],
      ],
    ),
    caption([110, 984], "Children under six share a bunk for nothing."),
  ]),
  slide(report, [
    header("A little is left over", "The season’s accounts, in thousands"),
    table(
      [110, 360],
      { columns: [700, 330, 330, 330], rowHeight: 100, figuresFrom: 1, marked: { row: 5, fill: lime, color: ink } },
      [
        ["", "Planned", "Actual", "Difference"],
        ["Tickets", "1,540", "1,800", "+260"],
        ["People", "−650", "−684", "−34"],
        ["Track and engine", "−810", "−828", "−18"],
        ["Linen and breakfast", "−150", "−180", "−30"],
        ["Result", "−70", "108", "+178"],
      ],
    ),
  ]),
];
