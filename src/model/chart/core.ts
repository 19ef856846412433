import { over, without } from "lib/collections";
import { lightnessRange } from "lib/color";
import { clamp } from "lib/number";
import { centeredFrame } from "model/block/core";
import { getColorPalette } from "model/chart/palettes";
import { BASE_FONT_SIZE } from "model/slide-size";
import { homeOf } from "model/theme/build";
import type { BlockBase, ChartBlock, ChartLabelKind, ChartType, Color, EdgeRect, ResolvedTheme } from "model/types";

/** A chart apart from its place on a slide. */
export type ChartAttributes = Omit<ChartBlock, keyof BlockBase | "type">;

export interface ChartTypeInfo {
  /** Areas are lines. */
  readonly family: "bar" | "line" | "pie";
  readonly stacked: boolean;
  /** Categories from top to bottom. */
  readonly horizontal: boolean;
  /** Value columns that it can show. */
  readonly maxSeries: number;
}

/** Value columns of any chart. */
export const MOST_SERIES = 24;

const info = (family: ChartTypeInfo["family"], traits?: Partial<ChartTypeInfo>): ChartTypeInfo => ({
  family,
  stacked: false,
  horizontal: false,
  maxSeries: MOST_SERIES,
  ...traits,
});

/** In the order offered. */
export const chartTypes: ReadonlyMap<ChartType, ChartTypeInfo> = new Map([
  ["bar", info("bar")],
  ["horizontal-bar", info("bar", { horizontal: true })],
  ["stack-bar", info("bar", { stacked: true })],
  ["stack-horizontal-bar", info("bar", { stacked: true, horizontal: true })],
  ["line", info("line")],
  ["area", info("line")],
  ["stack-area", info("line", { stacked: true })],
  ["pie", info("pie", { maxSeries: 1 })],
]);

export function chartTypeInfo({ chartType }: Pick<ChartAttributes, "chartType">): ChartTypeInfo {
  const found = chartTypes.get(chartType);
  if (!found) throw new Error(`No matching clause: ${chartType}`);
  return found;
}

export function isArea({ chartType }: Pick<ChartAttributes, "chartType">): boolean {
  return chartType === "area" || chartType === "stack-area";
}

/** Bars of several series beside each other are too narrow for their figures. */
export function hasNarrowBars({ chartType, data }: Pick<ChartAttributes, "chartType" | "data">): boolean {
  const { family, stacked } = chartTypeInfo({ chartType });
  return family === "bar" && !stacked && (data[0]?.length ?? 0) > 2;
}

/** Figures at bars that get narrow by the changes would run into each other. The scale tells them, too. */
export function labelsForNarrower(chart: ChartAttributes, changes: Partial<ChartAttributes>): Partial<ChartAttributes> {
  const isNarrower = hasNarrowBars({ ...chart, ...changes }) && !hasNarrowBars(chart);
  return isNarrower ? { showValueLabels: false, showScaleLabels: true } : {};
}

/** A new chart is stored with these. */
const STORED_DEFAULTS = {
  smooth: true,
  labelPositioning: "callout",
  dotRadius: 5,
  padAngle: 0.15,
  categoryLabelMode: "auto",
  piePercentages: true,
  dashedGrid: true,
  pieCornerRadius: 0.2,
} satisfies Partial<ChartAttributes>;

/** What an absent key stands for. */
const ABSENT_MEANS = {
  ...STORED_DEFAULTS,
  lineWidth: 4,
  barWidth: 80,
  cornerRadius: 0,
  areaOpacity: 0.75,
  gradientEndOpacity: 0.3,
  holeSize: 0.55,
  showValueLabels: true,
  showCategoryLabels: true,
  scalePosition: "left",
  showScaleLabels: true,
  showGrid: true,
  showCategoryAxis: true,
} satisfies Partial<ChartAttributes>;

export type FilledChart<Chart extends ChartAttributes = ChartAttributes> = Chart &
  Required<Pick<ChartAttributes, keyof typeof ABSENT_MEANS>>;

export function withChartDefaults<Chart extends ChartAttributes>(chart: Chart): FilledChart<Chart> {
  return over(ABSENT_MEANS, chart) as FilledChart<Chart>;
}

const SAMPLE_DATA = [
  ["Spring", "32"],
  ["Summer", "54"],
  ["Autumn", "41"],
  ["Winter", "23"],
];

/** For a chart of several series. */
export const severalSamples = {
  data: [
    ["Spring", "32", "21", "20"],
    ["Summer", "54", "33", "18"],
    ["Autumn", "41", "36", "25"],
    ["Winter", "48", "27", "19"],
  ],
  seriesNames: ["North", "West", "South"],
  showLegend: true,
} satisfies Partial<ChartAttributes>;

/** So that the values at lines keep clear of each other. */
const AT_LINES = { lineLabelPlacement: "above-below", labelStacking: "stack" } satisfies Partial<ChartAttributes>;

/** So that each value stands in its part. */
const IN_BARS = {
  labelOverflow: "hide",
  labelPosition: "center",
  labelSegmentStroke: "segment",
} satisfies Partial<ChartAttributes>;

/** Without these a chart of several series can't be read. */
export function labelArrangement(chartType: ChartType): Partial<ChartAttributes> {
  const { family, stacked } = chartTypeInfo({ chartType });
  return family === "line" ? AT_LINES : stacked ? IN_BARS : {};
}

/** What a new chart is given; without data a sample table. */
export function newChartBlock(
  chartType: ChartType,
  given?: ChartBlock["data"],
): ChartAttributes & { readonly type: "chart"; readonly frame: EdgeRect } {
  const { family, stacked } = chartTypeInfo({ chartType });
  const sample = stacked && !given ? severalSamples : undefined;
  const data = given ?? sample?.data ?? SAMPLE_DATA;
  const isPlainBar = family === "bar" && !stacked;
  const isNarrow = hasNarrowBars({ chartType, data });
  return {
    ...STORED_DEFAULTS,
    ...sample,
    type: "chart",
    chartType,
    data,
    // A pie fills its square frame; its labels stand around it.
    ...(family === "pie"
      ? { frame: centeredFrame(0.3), margin: [120, 420, 120, 420] }
      : { frame: centeredFrame(0.5, 0.5) }),
    showValueLabels: !isNarrow,
    barWidth: isNarrow && chartType === "horizontal-bar" ? 40 : ABSENT_MEANS.barWidth,
    ...AT_LINES,
    ...IN_BARS,
    labelStroke: isArea({ chartType }) ? "none" : "background",
    labelColor: isPlainBar || isArea({ chartType }) ? "none" : "auto",
  };
}

/** The chart after a change of its frame or looks. Drawing fits the bars; only the snapshot is out of date. */
export function relayout(chart: ChartBlock): ChartBlock {
  return without(chart, "svgString");
}

const THEME_COLORS = 8;

function cycled(colors: readonly Color[], length: number): readonly Color[] {
  return Array.from({ length }, (_, index) => colors[index % colors.length] as Color);
}

/** The number in a series' theme classes, as in "chart-fill-1". */
export function themeIndex(series: number): number {
  return (series % THEME_COLORS) + 1;
}

/** The eight behind the classes "chart-fill-1" to "-8". */
export function themeChartColors(theme: ResolvedTheme): readonly Color[] {
  const { color, palette } = theme.styles.chart;
  return cycled(getColorPalette(color, palette, homeOf(theme))?.colors ?? lightnessRange(color), THEME_COLORS);
}

export function seriesCount({ data }: Pick<ChartAttributes, "data">): number {
  // Anything but a list could claim a length that no memory holds.
  return data.reduce((most, row) => (Array.isArray(row) ? Math.max(most, row.length - 1) : most), 0);
}

/** One for each series, of a pie for each slice: the chart's own, else the theme's, over and over. */
export function seriesColors(chart: ChartAttributes, theme: ResolvedTheme): readonly Color[] {
  const count = chart.chartType === "pie" ? chart.data.length : seriesCount(chart);
  return cycled(chart.colors?.length ? chart.colors : themeChartColors(theme), count);
}

export interface LabelFont {
  readonly family: string;
  /** px */
  readonly size: number;
  readonly weight: number;
  readonly style: "normal" | "italic";
  readonly color: Color;
}

export function labelFont(chart: ChartAttributes, kind: ChartLabelKind, { styles }: ResolvedTheme): LabelFont {
  return {
    family: chart[`${kind}/font-family`] ?? styles.chart.fontFamily,
    size: clamp((chart[`${kind}/font-size`] ?? styles.chart.fontSize) || 0, 0.05, 10) * BASE_FONT_SIZE,
    weight: clamp(chart[`${kind}/font-weight`] || 400, 1, 1000),
    style: chart[`${kind}/font-style`] === "italic" ? "italic" : "normal",
    color: chart[`${kind}/font-color`] ?? styles.chart.textColor,
  };
}
