/*
 * Pins down how chart options and edits to chart data affect each other. The functions under test
 * return only the attributes to change, so many tests spread the result over the chart and then
 * read what chartSeries would show. A missing attribute in a result therefore means that the chart
 * keeps its own.
 */
import { areaOpacities, scaleEnd } from "app/data/chart/options";
import { withData, withKind, withLocale, withSeries, withTyped } from "app/data/chart/series";
import { BLACK, WHITE } from "lib/color";
import { type ChartAttributes, newChartBlock, themeChartColors } from "model/chart/core";
import { chartSeries } from "model/chart/layout";
import { builtInTheme, builtInThemes } from "model/theme/core";
import { expect, it } from "vitest";

// The two slopes meet at 0.7. Below it, 0.35 is half way, so 0.1 + 0.5 * 0.1 = 0.15; above it,
// 0.85 is half way to 1, so 0.2 + 0.5 * 0.8 = 0.6.
it.each([
  [0, 0.1],
  [0.35, 0.15],
  [0.7, 0.2],
  [0.85, 0.6],
  [1, 1],
])("ends an area of opacity %f at %f", (areaOpacity, gradientEndOpacity) => {
  expect(areaOpacities(areaOpacity)).toEqual({ areaOpacity, gradientEndOpacity });
});

it("makes an end of the scale automatic when it would cross the other", () => {
  // A minimum of 100 is not below the maximum of 50, so it is given up. A maximum of 0 lies above
  // -5 and stays: zero counts as a value, not as a missing one.
  expect([scaleEnd("scaleMin", 100, 50), scaleEnd("scaleMax", 0, -5)]).toEqual([
    { scaleMin: undefined },
    { scaleMax: 0 },
  ]);
});

it.each([
  ["keeps what values mean", "1.234", 1.234],
  ["keeps thousands and signs", "$1,234.50", 1234.5],
  ["mends values that couldn't be read", "1,5", 1.5],
])("another notation %s", (_, text, value) => {
  const chart = newChartBlock("bar", [["A", text]]);
  const german = { ...chart, ...withLocale(chart, "de-DE") };
  // The row typed after the switch is read in German notation, where the point groups thousands:
  // "1.300" is 1300. The older "1.234" must still mean 1.234.
  const typed = { ...german, data: [...german.data, ["B", "1.300"]] };
  // chartSeries gives an entry for each row, holding a value for each series, so this collects the
  // first figure of A and of B.
  expect(chartSeries(typed).map(({ values }) => values[0]?.value)).toEqual([value, 1300]);
});

it("shows decimals that only the chosen notation can read", () => {
  const chart = newChartBlock("bar", [["A", "3,25"]]);
  expect(chartSeries({ ...chart, ...withLocale(chart, "de-DE") })[0]?.values[0]?.text).toBe("3,25");
});

// An expected undefined means that no new number of decimals is set. In the last case "4.25" was
// already shown with 0 decimals, so typing "31.5" must not undo the rounding.
it.each([
  ["shows a typed fraction", undefined, "4", "31.5", 1],
  ["keeps more decimals than are typed", 2, "4", "31.5", undefined],
  ["goes on rounding what was rounded", 0, "4.25", "31.5", undefined],
])("%s", (_, decimals, there, typed, expected) => {
  const chart = { ...newChartBlock("bar", [["A", there]]), formats: [{}, { decimals }] };
  const { formats } = withTyped(chart, [
    ["A", there],
    ["B", typed],
  ]);
  expect(formats?.[1]?.decimals).toBe(expected);
});

it("shows whole figures without decimals once none has any", () => {
  const chart = { ...newChartBlock("bar", [["A", "4.2"]]), formats: [{}, { decimals: 1 }] };
  // It has to be an explicit 0, since the chart's own setting of 1 would otherwise remain.
  expect(withTyped(chart, [["A", "310"]]).formats?.[1]?.decimals).toBe(0);
});

it.each([
  ["whole figures", "71", "71%"],
  ["parts of one", "0.71", "71%"],
])("shows %s as per cent", (_, typed, shown) => {
  const chart = newChartBlock("bar", [["A", typed]]);
  expect(chartSeries({ ...chart, ...withKind(chart, "percentage") })[0]?.values[0]?.text).toBe(shown);
});

it("shows per cent once all figures are typed so", () => {
  const chart = newChartBlock("bar", [["A", "61.5%", "4"]]);
  const typed = withTyped(chart, [["A", "61.5%", "4%"]]);
  // Both figures share one number of decimals, so "4%" gains a zero beside "61.5%".
  expect(chartSeries({ ...chart, ...typed })[0]?.values.map(({ text }) => text)).toEqual(["61.5%", "4.0%"]);
  // A single figure without the sign is enough to keep the format from changing.
  expect(withTyped(chart, [["A", "61.5%", "5"]])).not.toMatchObject({ formats: [{}, { kind: "percentage" }] });
});

it("takes names, colours and formats away with their series", () => {
  const formats = [{}, { kind: "currency" }, {}] as const;
  const chart = {
    ...newChartBlock("bar", [["A", "1", "2"]]),
    seriesNames: ["One", "Two"],
    colors: [BLACK, WHITE],
    formats,
  };
  // The colour of the removed series moves to the end of the list, where a later series can use it
  // again.
  expect(withSeries(chart, 0, -1)).toEqual({
    seriesNames: ["Two"],
    colors: [WHITE, BLACK],
    formats: formats.slice(0, 2),
  });
  // New formats are merged with the old ones column by column: the currency stays and the decimals
  // are added.
  expect(withData(chart, { data: [["B", "3"]], formats: [{}, { decimals: 2 }] })).toEqual({
    data: [["B", "3"]],
    seriesNames: ["One"],
    formats: [{}, { kind: "currency", decimals: 2 }],
  });
});

it("shows the scale in place of figures once bars of several series stand beside each other", () => {
  const chartOf = (data: ChartAttributes["data"]) => ({ ...newChartBlock("bar", data), showScaleLabels: false });
  const changesOf = (data: ChartAttributes["data"], before = [["A", "1"]]) => withData(chartOf(before), { data });
  const several = [["A", "1250", "1300", "1420"]];
  for (const changes of [changesOf(several), withTyped(chartOf([["A", "1250"]]), several)])
    expect(changes).toMatchObject({ showValueLabels: false, showScaleLabels: true });
  // Only the step from one series to several switches the labels. Data that stay at one series, or
  // had several before, leave the person's choice alone.
  for (const kept of [changesOf([["B", "3"]]), changesOf(several, several)])
    expect(kept).not.toHaveProperty("showScaleLabels");
});

it("tells the first two series apart by a legend, unless somebody has chosen otherwise", () => {
  const chart = newChartBlock("line", [["A", "1"]]);
  const legendOf = (showLegend?: boolean) => withSeries({ ...chart, showLegend }, 1, 1).showLegend;
  // The second result is undefined because the change leaves showLegend out, so the chosen false
  // survives.
  expect([legendOf(), legendOf(false)]).toEqual([true, undefined]);
});

it.each(Object.keys(builtInThemes))("gives the first series of the style %s colours that can be told apart", (id) => {
  const theme = builtInTheme(id);
  // The background takes part too, as a series close to it would be hard to see. Each pair is
  // compared once, and the closest pair decides.
  const colors = [...themeChartColors(theme).slice(0, 5), theme.backgroundColor];
  const distances = colors.flatMap((a, index) =>
    colors.slice(index + 1).map((b) => Math.hypot(a.r - b.r, a.g - b.g, a.b - b.b)),
  );
  expect(Math.min(...distances)).toBeGreaterThan(60);
});
