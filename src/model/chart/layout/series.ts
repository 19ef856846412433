import { sum } from "lib/number";
import { type ChartAttributes, MOST_SERIES, seriesCount } from "model/chart/core";
import { type ChartCell, drawnValue, valueFormat, valueFormatter } from "model/chart/format";

/** A row of the data. */
export interface ChartCategory {
  readonly label: ChartCell;
  readonly values: readonly ChartCell[];
  /** The row's `categoryMeta`. */
  readonly meta?: unknown;
}

function categoryCell(raw: string): ChartCell {
  const text = raw.trim();
  return { type: text ? "category-label" : "blank", raw, text };
}

// Pasting ends here too. A document from elsewhere can claim any number, and every cell takes time to draw.
const MOST_ROWS = 10_000;

/** Every row with one cell for each series; a pie takes values above zero only. */
export function chartSeries(chart: ChartAttributes): readonly ChartCategory[] {
  const format = valueFormat(chart.formats);
  const formatValue = valueFormatter(format);
  const isPie = chart.chartType === "pie";
  const length = Math.min(MOST_SERIES, seriesCount(chart));

  function valueCell(raw: string): ChartCell {
    const value = drawnValue(raw, format, chart.chartType);
    if (typeof value === "string") return { type: value, raw, text: value === "blank" ? "" : raw };
    return { type: "number", raw, value, text: formatValue(value) };
  }

  const categories = chart.data.slice(0, MOST_ROWS).map((row, index) => ({
    label: categoryCell(String(row[0] ?? "")),
    values: Array.from({ length }, (_, series) => valueCell(String(row[series + 1] ?? ""))),
    meta: chart.categoryMeta?.[index],
  }));
  const showsShares = isPie && chart.piePercentages !== false && format.kind === "percentage";
  // A share is a fraction whatever the data were, so their multiplier doesn't apply.
  return showsShares ? asShares(categories, valueFormatter({ ...format, multiplier: 1 })) : categories;
}

function asShares(
  categories: readonly ChartCategory[],
  formatShare: (share: number) => string,
): readonly ChartCategory[] {
  const total = sum(categories.map(({ values }) => values[0]?.value ?? 0));
  const asShare = (cell: ChartCell): ChartCell =>
    cell.value === undefined ? cell : { ...cell, value: cell.value / total, text: formatShare(cell.value / total) };
  return categories.map((category) => ({ ...category, values: category.values.slice(0, 1).map(asShare) }));
}
