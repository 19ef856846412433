import { nice, ticks } from "d3-array";
import { clamp, sum } from "lib/number";
import { type ChartAttributes, chartTypeInfo } from "model/chart/core";
import type { ChartCategory } from "model/chart/layout/series";

/** Keeps the largest value off the plot's edge. */
const NUDGE = 0.0001;
const TICKS = 4;
const MOST_STEPS = 50;

/** Where each value of a category starts and ends on the scale. */
export function valueSpans(
  chart: ChartAttributes,
  { values }: ChartCategory,
): readonly (readonly [from: number, to: number])[] {
  const { stacked, family } = chartTypeInfo(chart);
  const numbers = values.map(({ value }) => value ?? 0);
  return numbers.map((value, series) => {
    // Bars of either sign make a stack of their own; the layers of an area lie on whatever came before.
    const below = stacked
      ? numbers.slice(0, series).filter((other) => family !== "bar" || other < 0 === value < 0)
      : [];
    return [sum(below), sum(below) + value];
  });
}

const usable = (end: number | undefined) => (end !== undefined && Math.abs(end) <= 1e100 ? end : undefined);

function scaleEnds(chart: ChartAttributes, categories: readonly ChartCategory[]): readonly [low: number, high: number] {
  const ends = categories.flatMap((category) => valueSpans(chart, category).map(([, to]) => to));
  const min = ends.reduce((least, end) => Math.min(least, end), 0);
  const max = ends.reduce((most, end) => Math.max(most, end), 0);
  const fixedMin = usable(chart.scaleMin);
  const low = fixedMin ?? (min < 0 ? min - NUDGE : min);
  const high = usable(chart.scaleMax) ?? (max > 0 ? max + NUDGE : max);
  // Adding a small number changes nothing in a very large one.
  const span = (least: number) => Math.max(least, Math.abs(low) * 1e-6, Math.abs(high) * 1e-6);
  if (low === high) return [low, high + span(1)];
  if (low < high) return [low, high];
  return fixedMin === undefined ? [high - span(10), high] : [low, low + span(10)];
}

/** Ascending; at least two. */
export function scaleTicks(chart: ChartAttributes, categories: readonly ChartCategory[]): readonly number[] {
  const [low, high] = scaleEnds(chart, categories);
  const [niceLow, niceHigh] = nice(low, high, TICKS);
  const first = usable(chart.scaleMin) === undefined ? niceLow : low;
  const last = usable(chart.scaleMax) === undefined ? niceHigh : high;
  if (!chart.scaleSteps)
    return [first, ...ticks(niceLow, niceHigh, TICKS).filter((tick) => tick > first && tick < last), last];
  const steps = Math.round(clamp(chart.scaleSteps, 1, MOST_STEPS));
  return Array.from({ length: steps + 1 }, (_, step) => first + ((last - first) * step) / steps);
}
