/*
 * Checks charts from the reading and writing of numbers up to the placing of labels. Most tests
 * write their data as short text, which rows splits, and pass it through layout for charts with
 * axes or slices for pies. The tests of fitting follow a fixed order instead: fitPlot finds the
 * room left for the plot, layoutCartesian draws in that size, and fitValueLabels picks the labels
 * that can stay. All of them must get the same categories and the same measure, or the sizes would
 * not belong to the labels.
 */
import { BLACK, contrast, toHex, toRgb, WHITE } from "lib/color";
import type { Point } from "lib/geometry";
import {
  type ChartAttributes,
  newChartBlock,
  seriesColors,
  themeChartColors,
  withChartDefaults,
} from "model/chart/core";
import { readValue, valueFormatter } from "model/chart/format";
import {
  chartSeries,
  estimatedWidth,
  hiddenOverlaps,
  labelMeasure,
  labelSizes,
  layoutCartesian,
} from "model/chart/layout";
import { fitPlot, fitValueLabels, valueScale } from "model/chart/layout/fit";
import { pieSlices } from "model/chart/layout/pie";
import { calloutLabels } from "model/chart/layout/pie-labels";
import { defaultTheme, expandTheme } from "model/theme/core";
import type { ChartType, ValueFormat } from "model/types";
import { expect, it } from "vitest";

/**
 * A bar separates categories and a semicolon separates cells, the name first and then one value
 * for each series: "a;1|b;2" is two categories of one series. Cells stay text, so the charts have
 * to read the numbers themselves.
 */
const rows = (text: string) => text.split("|").map((row) => row.split(";"));
type Segment = readonly [Point, Point];
const measureOf = (chart: ChartAttributes) => labelMeasure(chart, defaultTheme, estimatedWidth);

/**
 * Lays out a plot of 800 by 400 px, the numbers that the expected positions below rest on. What
 * own holds wins, even over the data.
 */
function layout(chartType: ChartType, data: string, own?: Partial<ChartAttributes>) {
  const chart = { chartType, data: rows(data), ...own };
  const categories = chartSeries(chart);
  const plotted = { ...chart, width: 800, height: 400, seriesColors: seriesColors(chart, defaultTheme) };
  return layoutCartesian(plotted, categories, labelSizes(categories, measureOf(chart)));
}

function slices(data: string, own?: Partial<ChartAttributes>) {
  const chart = withChartDefaults<ChartAttributes>({ chartType: "pie", data: rows(data), ...own });
  return pieSlices(chart, chartSeries(chart), [400, 300], [200, 400, 200, 400], measureOf(chart));
}

// Odd input must still give text: -0.2 rounds to 0 without a minus sign, an unknown currency code
// is written as it stands, and a billion decimals are cut to 20.
it.each<[ValueFormat, number, string]>([
  [{ decimals: 2 }, 1234.5, "1,234.50"],
  [{ decimals: 2, style: "without-thousand-sep" }, 1234.5, "1234.50"],
  [{}, -0.2, "0"],
  [{ kind: "none" }, 1234.5, "1234.5"],
  [{ kind: "percentage", decimals: 1, multiplier: 0.01 }, 45, "45.0%"],
  [{ kind: "currency", currencyCode: "USD", style: "short-form", decimals: 1 }, 2_500_000, "$2.5M"],
  [{ kind: "currency", currencyCode: "EUR", style: "short-form", locale: "de_DE" }, 2e6, "2\u00a0Mio. €"],
  [
    { kind: "currency", currencyCode: "not a code", locale: "no such locale", decimals: 1e9 },
    1,
    `not a code1.${"0".repeat(20)}`,
  ],
])("formats with %j", (format, value, text) => {
  expect(valueFormatter(format)(value)).toBe(text);
});

// Text that is not plainly a number in its locale gives undefined rather than a guess. "1,5" is
// refused in en-US, where a comma separates thousands, "0x10" although JavaScript would read 16,
// and "1e999" because it would overflow to Infinity.
it.each([
  ["1,234.5", "en-US", 1234.5],
  ["1.234,5 €", "de-DE", 1234.5],
  ["−45 %", "en-US", -45],
  ["$ (1,234.50)", "en-US", -1234.5],
  ["(a) 12", "en-US", undefined],
  ["1,5", "en-US", undefined],
  ["15.01.2023", "de-DE", undefined],
  ["12,34,567", "en-IN", 1234567],
  ["0x10", "en-US", undefined],
  ["1e999", "en-US", undefined],
  ["%", "en-US", undefined],
])("reads %j in %s", (text, sourceLocale, value) => {
  expect(readValue(text, { sourceLocale })).toBe(value);
});

// Limits that leave no room still give a rising scale: with 5 as both minimum and maximum it runs
// to 6. Given ends are kept even if they aren't round, with round steps between them, as in 3, 10,
// 20, 30, 37.
it.each<[string, Partial<ChartAttributes>, number[]]>([
  ["a;100", {}, [0, 20, 40, 60, 80, 100, 120]],
  ["a;40", { scaleMin: 50 }, [50, 52, 54, 56, 58, 60]],
  ["a;0|b;0", { scaleSteps: 1 }, [0, 1]],
  ["a;7", { scaleMin: 5, scaleMax: 5, scaleSteps: 2 }, [5, 5.5, 6]],
  ["a;7", { scaleMin: 3, scaleMax: 37 }, [3, 10, 20, 30, 37]],
])("scales %s with %j", (data, own, ticks) => {
  expect(layout("bar", data, own).scale.ticks).toEqual(ticks);
});

it("stacks bars by their sign, and areas on whatever came before", () => {
  const spans = (chartType: ChartType) => {
    const { points, scale } = layout(chartType, "a;10;-5;20");
    // Turns pixels back into values. As y grows downwards, a value is its distance above the
    // baseline divided by the pixels for one unit.
    return points.flat().map(({ y0, y1 }) => [y0, y1].map((y) => Math.round((scale.baseline - y) / scale.factor)));
  };
  // The 20 goes on top of the 10 and skips the -5, which hangs below zero. In the areas below it
  // starts from the running sum, 10 - 5 = 5, and ends at 25.
  expect(spans("stack-bar")).toEqual([
    [0, 10],
    [0, -5],
    [10, 30],
  ]);
  expect(spans("stack-area")).toEqual([
    [0, 10],
    [10, 5],
    [5, 25],
  ]);
});

it("leaves gaps in lines but not in stacked areas, and puts a single category in the middle", () => {
  const xs = (chartType: ChartType, data: string) => layout(chartType, data).points[0]?.map(({ x }) => x);
  // The line keeps only a and d, the first and last of four places, as b has no value and x is not
  // a number. The stacked area keeps a point for b, since the areas above need something to stand
  // on.
  expect([xs("line", "a;1|b|c;x|d;2"), xs("stack-area", "a;1|b|c;2"), xs("line", "a;1")]).toEqual([
    [0, 800],
    [0, 400, 800],
    [400],
  ]);
});

it("gives no label to a value above the scale, and hides one that its segment can't hold", () => {
  const own = { ...newChartBlock("stack-bar"), data: rows("a;1;60;80"), scaleMax: 100, colors: [BLACK, WHITE] };
  // The values end at 1, 61 and 141. The last passes 100 and gets no label at all, which the match
  // proves because it also compares the lengths. The 1 is only about 4 px high, so its label is
  // hidden. Each label takes the colour that stands out from its own segment.
  expect(layout("stack-bar", "", own).valueLabels).toMatchObject([
    { text: "1", hidden: true, color: WHITE },
    { text: "60", hidden: false, color: BLACK },
  ]);
});

it("stacks the labels of lines that lie close together", () => {
  // At 400 px for 200 units the three values lie only 2 px apart, far less than the 38 px that a
  // label is taken to need.
  const ys = layout("line", "a;50;51;52", { labelStacking: "stack", scaleMax: 200 }).valueLabels.map(({ y }) => y);
  // Positions are handed over from the top down; the series run from the lowest value up, so they
  // are reversed.
  expect(hiddenOverlaps(ys.toReversed(), [38, 38, 38], 0)).toEqual([false, false, false]);
  // Neighbours are 50 apart but need 60 + 15 = 75. Hiding the middle one leaves 100 between the
  // others, which is enough.
  expect(hiddenOverlaps([0, 50, 100], [60, 60, 60], 15)).toEqual([false, true, false]);
});

it("cuts a pie of its values above zero, and shows shares whatever the data's multiplier", () => {
  const formats = [{}, { kind: "percentage", multiplier: 0.01 }] as const;
  // Only 45 and 55 are left, and their sum of 100 is the whole. The multiplier belongs to the data
  // and must not turn 45% into 0.45%.
  expect(slices("a;45|b;-1|c;0|d|e;55", { formats })).toMatchObject([
    { value: "45%", outerRadius: 150, innerRadius: 0 },
    { value: "55%" },
  ]);
  // Even the extremes leave something to see: a hole of at least 10 px, and a ring of 150 - 145 =
  // 5 px.
  expect([0, 1].map((holeSize) => slices("a;1", { doughnut: true, holeSize })[0]?.innerRadius)).toEqual([10, 145]);
});

it("keeps callouts apart and inside the chart, and loses none", () => {
  const many = slices(["big;100", ...Array.from({ length: 20 }, (_, index) => `s${index};${index + 1}`)].join("|"));
  // Labels are placed from the centre of the pie, so 350 is the room above and below it.
  const { labels } = calloutLabels(many, 350, measureOf({ chartType: "pie", data: [] }));
  const left = labels.filter(({ anchor }) => anchor === "end").sort((a, b) => a.y - b.y);
  expect(
    hiddenOverlaps(
      left.map(({ y }) => y),
      left.map(({ scale = 1 }) => 38 * scale),
      0,
    ),
  ).not.toContain(true);
  expect(Math.max(...labels.map(({ y }) => Math.abs(y)))).toBeLessThan(350);
  expect(labels.map(({ text }) => text)).toEqual(expect.arrayContaining(["big", "s0", "s19"]));
});

/**
 * Tells on which side of the line through a and b the point c lies; 0 means on the line itself.
 */
const signOf = ([a, b, c]: readonly [Point, Point, Point]) =>
  Math.sign((b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0]));
/**
 * Both segments must have their ends strictly on opposite sides of the other. A shared end gives 0
 * and doesn't count, so the joined pieces of one line, or a segment compared with itself, are no
 * crossing.
 */
const doCross = ([a, b]: Segment, [c, d]: Segment) =>
  signOf([a, b, c]) * signOf([a, b, d]) < 0 && signOf([c, d, a]) * signOf([c, d, b]) < 0;

it.each([
  [
    "last",
    "Search;500|Direct;300|Social;150|Email;40|Partners;5|Ads;3|Print;2",
    "Print Ads Partners Email Social Direct",
  ],
  ["first", "Print;2|Ads;3|Partners;5|Email;40|Social;150|Direct;300|Search;500", "Search"],
  ["at the bottom", "Search;500|Ads;5|Print;3|Radio;2|Partners;4|Direct;490", "Direct Partners Radio Print Ads"],
])("writes the names of small slices that come %s in their order, with lines around the others", (_, data, onLeft) => {
  const pie = slices(data);
  const { labels, lines } = calloutLabels(pie, 250, measureOf({ chartType: "pie", data: [] }));
  const names = labels.filter(({ kind, anchor }) => kind === "category-labels" && anchor === "end");
  // Slices run clockwise from the top, so the left side, read downwards, shows the last ones
  // first. In the first case Search is 500 of 1000 and fills the right half, which leaves the
  // other six names on the left.
  expect(names.toSorted((a, b) => a.y - b.y).map(({ text }) => text)).toEqual(onLeft.split(" "));

  // Cuts each line into its straight pieces; the slice starts at the second point, so the same
  // index in the whole line is the point before it.
  const segments = lines.flatMap((line) => line.slice(1).map((point, index): Segment => [line[index] ?? point, point]));
  // Samples 21 points on each piece, both ends included, because a piece could cut through the pie
  // though its ends lie outside.
  const points = segments.flatMap(([[x1, y1], [x2, y2]]) =>
    Array.from({ length: 21 }, (_, step) => Math.hypot(x1 + ((x2 - x1) * step) / 20, y1 + ((y2 - y1) * step) / 20)),
  );
  expect(Math.min(...points)).toBeGreaterThan(pie[0]?.outerRadius ?? 0);
  expect(segments.filter((one) => segments.some((other) => doCross(one, other)))).toEqual([]);
});

it("counts no series for a row that only claims a length", () => {
  // An object with a length passes for an array in careless loops and would claim thousands of
  // series. The cast gets it past the compiler, as stored data might.
  const data = [["a", "1"], { length: 5000 }] as unknown as ChartAttributes["data"];
  expect(chartSeries({ chartType: "bar", data }).map(({ values }) => values.length)).toEqual([1, 1]);
});

it.each([
  ["rotate", 30],
  ["auto", 30],
  ["hide", 8],
] as const)(
  "draws every value of 30 bars, and in the mode %s as many categories as it says",
  (categoryLabelMode, count) => {
    const data = Array.from({ length: 30 }, (_, index) => [`Week ${index}`, "1000"]);
    const chart = withChartDefaults({
      chartType: "bar",
      data,
      categoryLabelMode,
      showValueLabels: true,
      labelPosition: "center",
    });
    const [categories, measure] = [chartSeries(chart), measureOf(chart)];
    const plot = fitPlot(chart, categories, [1200, 600], [0, 0, 0, 0], measure);
    const plotted = { ...chart, width: plot.width, height: plot.height, seriesColors: [] };
    const sizes = labelSizes(categories, measure);
    // With 0 digits the difference must be under 0.5, so exactly 30. With -1 it must be under 5,
    // so 4 to 12 names pass where some are hidden.
    expect(plot.categoryTexts.filter(Boolean).length).toBeCloseTo(count, count === 30 ? 0 : -1);
    expect(fitValueLabels(plotted, layoutCartesian(plotted, categories, sizes), sizes, plot)).toHaveLength(30);
  },
);

it.each<[string, ValueFormat | undefined, Partial<ChartAttributes>, string]>([
  ["a;1|b;2", undefined, {}, "0.0 0.5 1.0 1.5 2.0 2.5"],
  ["a;100", undefined, {}, "0 20 40 60 80 100 120"],
  ["a;1700", { style: "short-form" }, {}, "0 500 1K 1.5K 2K"],
  ["a;9", undefined, { scaleMax: 10, scaleSteps: 4 }, "0.0 2.5 5.0 7.5 10.0"],
  ["a;9", undefined, { scaleMax: 10, scaleSteps: 3 }, "0.0 3.3 6.7 10.0"],
  ["a;0.1", { kind: "percentage" }, { scaleMax: 0.1, scaleSteps: 4 }, "0.0% 2.5% 5.0% 7.5% 10.0%"],
])("writes the steps of %s (%o, %o) with as many decimals as their lines need", (data, format, scale, steps) => {
  // The second format belongs to the values, the first to the category names. The longest need
  // decides for all steps: 2.5 makes 0 and 10 into 0.0 and 10.0, while thirds stop at one decimal.
  const chart = withChartDefaults({ ...newChartBlock("bar", rows(data)), ...scale, formats: [{}, { ...format }] });
  const plot = fitPlot(chart, chartSeries(chart), [1200, 600], [0, 0, 0, 0], measureOf(chart));
  expect(plot.scaleTexts.join(" ")).toBe(steps);
});

it.each<[ChartType, Partial<ChartAttributes>, value: string, scale: string, count: number]>([
  ["bar", {}, "1010", "smaller", 18],
  ["horizontal-bar", {}, "1010", "smaller", 18],
  ["bar", { "value-labels/font-size": 1 }, "1010", "whole", 18],
  ["stack-bar", {}, "1010", "whole", 18],
  ["stack-bar", {}, "12500000", "smaller", 18],
  ["bar", {}, "12500000", "smaller", 9],
])("writes the values of a %s with %o, such as %s, in %s letters, as many as can be read", (...args) => {
  const [chartType, own, value, scale, count] = args;
  // Nine categories with two series make 18 values. A count of 9 therefore means that half of them
  // had to go even in smaller letters.
  const data = Array.from({ length: 9 }, (_, index) => [`Month ${index}`, value, value]);
  const chart = withChartDefaults({ ...newChartBlock(chartType, data), ...own, showValueLabels: true });
  const [categories, measure] = [chartSeries(chart), measureOf(chart)];
  const plot = fitPlot(chart, categories, [1600, 500], [0, 0, 0, 0], measure);
  const plotted = { ...chart, width: plot.width, height: plot.height, seriesColors: [] };
  const sizes = labelSizes(categories, measure);
  const layout = layoutCartesian(plotted, categories, sizes);
  // The factor for the letters is worked out once and handed on, so the labels are chosen at the
  // size in which they would be written. Below 1 they shrink.
  const fitting = valueScale(plotted, layout, sizes);
  expect(fitting < 1 ? "smaller" : "whole").toBe(scale);
  expect(fitValueLabels(plotted, layout, sizes, plot, fitting)).toHaveLength(count);
});

it.each<[string, Partial<ChartAttributes>, string]>([
  ["a new chart", {}, "300 500 950"],
  ["one without options for its values", { labelStacking: undefined, labelOverflow: undefined }, "300 500 950"],
  ["one that is to show all", { labelOverflow: "none" }, "300 500 950 960"],
])("leaves out what would lie on another line's value at the upper edge of %s", (_, own, shown) => {
  // 950 and 960 almost touch, so only one of them can be read. Options that are present but
  // undefined must behave as if they were absent.
  const data = ["Mar", "Apr"].map((month) => [month, "300", "500", "950", "960"]);
  const chart = withChartDefaults({ ...newChartBlock("line", data), ...own });
  const [categories, measure] = [chartSeries(chart), measureOf(chart)];
  const plot = fitPlot(chart, categories, [1200, 600], [0, 0, 0, 0], measure);
  const plotted = { ...chart, width: plot.width, height: plot.height, seriesColors: [] };
  const sizes = labelSizes(categories, measure);
  const labels = fitValueLabels(plotted, layoutCartesian(plotted, categories, sizes), sizes, plot);
  // Both months hold the same values, so the first one is enough; the empty array drops the rest.
  const texts = labels.flatMap(({ text, categoryIndex }) => (categoryIndex === 0 ? text : []));
  expect(texts.join(" ")).toBe(shown);
});

it("shows as many values of a crowded line as can be read", () => {
  const data = Array.from({ length: 200 }, (_, index) => [`Day ${index}`, "1000"]);
  const chart = withChartDefaults(newChartBlock("line", data));
  const [categories, measure] = [chartSeries(chart), measureOf(chart)];
  const plot = fitPlot(chart, categories, [1200, 600], [0, 0, 0, 0], measure);
  const plotted = { ...chart, width: plot.width, height: plot.height, seriesColors: [] };
  const sizes = labelSizes(categories, measure);
  const places = fitValueLabels(plotted, layoutCartesian(plotted, categories, sizes), sizes, plot).map(({ x }) => x);
  const [width = 0] = measure("1,000", "value-labels");
  // Without a least number, a chart that shows no values at all would pass the next check.
  expect(places.length).toBeGreaterThan(5);
  // 200 points share at most 1200 px, about 6 px each, so most values must go. The shown ones are
  // equally wide and don't overlap if their places are a full width apart.
  expect(places.every((x, index) => index === 0 || x - (places[index - 1] ?? 0) >= width)).toBe(true);
});

it("lays no value on another where lines of small and of large figures cross", () => {
  // The first line climbs from 13,500 to 23,400 and passes the level 15,200 between the second and
  // third month, where the labels of both compete for one place.
  const data = Array.from({ length: 12 }, (_, month) => [`${month + 1}`, `${13_500 + 900 * month}`, "2.8", "15200.0"]);
  const chart = withChartDefaults(newChartBlock("line", data));
  const [categories, measure] = [chartSeries(chart), measureOf(chart)];
  const plot = fitPlot(chart, categories, [1100, 600], [0, 0, 0, 0], measure);
  const plotted = { ...chart, width: plot.width, height: plot.height, seriesColors: [] };
  const sizes = labelSizes(categories, measure);
  const labels = fitValueLabels(plotted, layoutCartesian(plotted, categories, sizes), sizes, plot).map((label) => {
    const [width, height] = measure(label.text, "value-labels");
    return { ...label, width, height };
  });
  // Compares each pair once. Two labels cover each other only if they are too close in both
  // directions, with 1 px allowed for rounding.
  const covered = labels.filter((a, place) =>
    labels
      .slice(place + 1)
      .some((b) => Math.abs(a.x - b.x) < (a.width + b.width) / 2 - 1 && Math.abs(a.y - b.y) < a.height - 1),
  );
  // More than 12 labels in 12 months means that the values of at least two lines are shown, so the
  // check can't pass by dropping all but one.
  expect(labels.length).toBeGreaterThan(12);
  expect(covered).toEqual([]);
});

it.each(["#ffe45e", "#087a55", "#1f5eff", "#8899aa"])("draws groups that can be told from a slide in %s", (hex) => {
  const backgroundColor = toRgb(hex) ?? WHITE;
  // The first colour is left out; the demands on contrast and difference are made of the others.
  const [, ...others] = themeChartColors(expandTheme({ ...defaultTheme, backgroundColor }));
  for (const color of others) expect(contrast(color, backgroundColor)).toBeGreaterThan(1.8);
  // Compared as hex text, since a Set would take equal colour objects for different ones.
  expect(new Set(others.map(toHex)).size).toBe(others.length);
});
