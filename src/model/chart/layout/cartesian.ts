import { clamp } from "lib/number";
import { type ChartAttributes, chartTypeInfo, withChartDefaults } from "model/chart/core";
import type { ChartCell } from "model/chart/format";
import type { LabelSizes } from "model/chart/layout/labels";
import { scaleTicks, valueSpans } from "model/chart/layout/scale";
import type { ChartCategory } from "model/chart/layout/series";
import { type ValueLabel, valueLabels } from "model/chart/layout/value-labels";
import type { Color } from "model/types";

/** Lengths are px of the reference slide; `width` and `height` are the plot's. */
export interface PlottedChart extends ChartAttributes {
  readonly width: number;
  readonly height: number;
  readonly seriesColors: readonly Color[];
  /** Behind the labels. */
  readonly backdrop?: Color;
  /** Of value labels that have no colour of their own. */
  readonly textColor?: Color;
}

export interface ChartPoint {
  readonly x: number;
  readonly y0: number;
  /** Where the value lies. */
  readonly y1: number;
  readonly category: ChartCategory;
  readonly categoryIndex: number;
  readonly value: ChartCell;
}

export interface CartesianLayout {
  /** A value lies at baseline - value × factor. */
  readonly scale: { readonly ticks: readonly number[]; readonly factor: number; readonly baseline: number };
  /** x of each category. */
  readonly positions: readonly number[];
  /** The chart's own, or less where its bars would run into each other. */
  readonly barWidth: number;
  /** By series. */
  readonly points: readonly (readonly ChartPoint[])[];
  readonly valueLabels: readonly ValueLabel[];
}

/** How much of a category's band its bars may take. */
const BAND_FILL = 0.82;
/** From one bar of a group to the next, in bar widths. */
const GROUP_PITCH = 1.08;

/** Wider ones would run into each other along an axis of this length. */
export function widestBar(length: number, categories: number, sideBySide: number): number {
  return ((length / Math.max(1, categories)) * BAND_FILL) / (Math.max(1, sideBySide) * GROUP_PITCH);
}

export function categoryPositions(chart: ChartAttributes, count: number, width: number): readonly number[] {
  const isBanded = chartTypeInfo(chart).family === "bar" || count === 1;
  return Array.from({ length: count }, (_, index) =>
    isBanded ? ((index + 0.5) * width) / count : (index * width) / (count - 1),
  );
}

/** For every chart but a pie; horizontal ones lie upright here and are turned when drawn. */
export function layoutCartesian(
  chart: PlottedChart,
  categories: readonly ChartCategory[],
  labels: LabelSizes,
): CartesianLayout {
  const { family, stacked } = chartTypeInfo(chart);
  if (family === "pie") throw new Error(`No matching clause: ${chart.chartType}`);
  const ticks = scaleTicks(chart, categories);
  const [bottom = 0, top = 1] = [ticks[0], ticks.at(-1)];
  const factor = chart.height / (top - bottom);
  const baseline = chart.height + bottom * factor;
  const positions = categoryPositions(chart, categories.length, chart.width);

  const seriesCount = categories[0]?.values.length ?? 0;
  const sideBySide = family === "bar" && !stacked ? seriesCount : 1;
  const widest = widestBar(chart.width, categories.length, sideBySide);
  const barWidth = Math.max(0, Math.min(withChartDefaults(chart).barWidth || 0, widest));
  const shift = (series: number) => (sideBySide > 1 ? (series - (sideBySide - 1) / 2) * barWidth * GROUP_PITCH : 0);
  // Values far outside a fixed scale would otherwise give coordinates that a browser can't draw.
  const yOf = (value: number) => clamp(baseline - value * factor, -1e6, 1e6);

  const spans = categories.map((category) => valueSpans(chart, category));
  const points = Array.from({ length: seriesCount }, (_, series) =>
    categories.flatMap((category, categoryIndex): ChartPoint[] => {
      const value = category.values[series];
      const [from, to] = spans[categoryIndex]?.[series] ?? [0, 0];
      if (!value || (value.type !== "number" && chart.chartType !== "stack-area")) return [];
      const x = Math.round((positions[categoryIndex] ?? 0) + shift(series));
      return [{ x, y0: yOf(from), y1: yOf(to), category, categoryIndex, value }];
    }),
  );
  return {
    scale: { ticks, factor, baseline },
    positions,
    barWidth,
    points,
    valueLabels: valueLabels(chart, points, barWidth, labels),
  };
}
