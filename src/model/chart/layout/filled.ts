import { REFERENCE_WIDTH } from "lib/geometry";
import { clamp } from "lib/number";
import { type ChartAttributes, chartTypeInfo, type FilledChart, withChartDefaults } from "model/chart/core";
import type { Sides } from "model/chart/layout/labels";
import { type ChartCategory, chartSeries } from "model/chart/layout/series";

/** With more there are at most two pixels for each: no label can be read, and drawing them would hold the page. */
const MOST_LABELLED = 1000;

function withoutCrowdedLabels(chart: ChartAttributes): Partial<ChartAttributes> | undefined {
  if (chart.data.length <= MOST_LABELLED) return undefined;
  const { family, horizontal } = chartTypeInfo(chart);
  return {
    showValueLabels: false,
    showDots: false,
    // A row of names shows those that have room; a column or a ring of them has none.
    categoryLabelMode: "hide",
    ...((family === "pie" || horizontal) && { showCategoryLabels: false }),
    ...(family === "pie" && { showLegend: false }),
  };
}

function marginOf({ margin }: ChartAttributes): Sides {
  const side = (index: number) => clamp(Number(margin?.[index]) || 0, 0, REFERENCE_WIDTH);
  return [side(0), side(1), side(2), side(3)];
}

/** With its gaps filled and its data read. */
export function filledChart<Chart extends ChartAttributes>(
  chart: Chart,
): FilledChart<Chart> & { readonly margin: Sides; readonly categories: readonly ChartCategory[] } {
  return {
    ...withChartDefaults(chart),
    ...withoutCrowdedLabels(chart),
    margin: marginOf(chart),
    categories: chartSeries(chart),
  };
}
