// What can be chosen for a chart.
import { namesOf } from "app/data/chart/series";
import type { ChartPart } from "app/editor/design-panel/core";
import { rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { type ChartAttributes, chartTypeInfo, chartTypes, seriesCount, withChartDefaults } from "model/chart/core";
import { widestBar } from "model/chart/layout/cartesian";
import { barWidths, defaultChartBackground } from "model/presets";
import type { ChartBlock, ChartType } from "model/types";

/** Nothing can be stacked on one series. */
export function chartTypesFor(series: number, current?: string): readonly ChartType[] {
  return [...chartTypes].flatMap(([type, { stacked }]) => (!stacked || series > 1 || type === current ? type : []));
}

const SWITCHES = {
  background: "background",
  "value-labels": "showValueLabels",
  "category-labels": "showCategoryLabels",
  "scale-labels": "showScaleLabels",
  grid: "showGrid",
  "category-axis": "showCategoryAxis",
  legend: "showLegend",
} as const satisfies Record<ChartPart, keyof ChartAttributes>;

/** Without axes there is no plot to put a background behind. */
const PIE_PARTS: readonly ChartPart[] = ["value-labels", "category-labels", "legend"];

function hasPart(chart: ChartBlock, part: ChartPart): boolean {
  if (chart.chartType === "pie") return PIE_PARTS.includes(part);
  return part !== "legend" || seriesCount(chart) > 1 || chart.showLegend === true;
}

/** Those that all of them have. */
export function chartParts(charts: readonly ChartBlock[]): readonly ChartPart[] {
  return (Object.keys(SWITCHES) as ChartPart[]).filter((part) => charts.every((chart) => hasPart(chart, part)));
}

export const isPartOn = (chart: ChartBlock, part: ChartPart): boolean =>
  Boolean(withChartDefaults(chart)[SWITCHES[part]]);

export function switchedPart(charts: readonly ChartBlock[], part: ChartPart, on: boolean): Partial<ChartAttributes> {
  if (part === "background") return { background: on ? defaultChartBackground : undefined };
  const [only, ...others] = charts;
  // A legend without names would show nothing.
  const names = part === "legend" && on && only && others.length === 0 && { seriesNames: namesOf(only) };
  return { [SWITCHES[part]]: on, ...names };
}

/** Px */
export function maxBarWidth(chart: ChartBlock): number {
  const { horizontal, stacked } = chartTypeInfo(chart);
  const length = (horizontal ? rectHeight : rectWidth)(rectToUnits(chart.frame));
  return Math.max(barWidths.min, Math.floor(widestBar(length, chart.data.length, stacked ? 1 : seriesCount(chart))));
}

/** The lower end of an area's gradient stays faint until the area is nearly opaque. */
export function areaOpacities(opacity: number): Partial<ChartAttributes> {
  const end = opacity > 0.7 ? 0.2 + ((opacity - 0.7) / 0.3) * 0.8 : 0.1 + (opacity / 0.7) * 0.1;
  return { areaOpacity: Number(opacity.toFixed(2)), gradientEndOpacity: Number(end.toFixed(2)) };
}

/** An end of the scale that would cross the other one becomes automatic. */
export function scaleEnd(end: "scaleMin" | "scaleMax", value: number | undefined, other: number | undefined) {
  const crosses = value !== undefined && other !== undefined && (end === "scaleMin" ? value >= other : value <= other);
  return { [end]: crosses ? undefined : value };
}
