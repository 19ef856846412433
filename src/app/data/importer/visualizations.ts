// What is made of the selected cells.
import type { FilledRows } from "app/data/chart/data-import";
import { type CellRange, valuesIn } from "app/data/chart/ranges";
import { seriesName } from "app/data/chart/series";
import { cellHtml } from "app/data/csv";
import { detectFormat } from "app/data/importer/numbers";
import type { ImportRegions } from "app/data/importer/regions";
import { REFERENCE_WIDTH } from "lib/geometry";
import { clamp, sum } from "lib/number";
import { type ChartAttributes, chartTypeInfo, seriesCount } from "model/chart/core";
import { drawnValue, valueFormat } from "model/chart/format";
import { BASE_FONT_SIZE } from "model/slide-size";
import { maxTableSize, newTable } from "model/table/core";
import { fitSizes } from "model/table/widths";
import type { ChartType } from "model/types";

export type Visualization = ChartType | "table";
export type BuiltChart = Pick<ChartAttributes, "chartType" | "data"> & Partial<ChartAttributes>;

const MOST_SERIES = 7;

export function buildChart(
  rows: FilledRows,
  regions: ImportRegions,
  chartType: ChartType,
  commaLikely: boolean,
): BuiltChart {
  const values = regions.data ? valuesIn(rows, regions.data) : [[]];
  const categories = regions.categories && valuesIn(rows, regions.categories);
  const names = regions.headers && valuesIn(rows, regions.headers)[0];
  return {
    chartType,
    data: values.map((row, index) => [categories?.[index]?.[0] ?? "", ...row]),
    seriesNames: names ?? (values[0] ?? []).map((_, series) => seriesName(series)),
    // The slices of a pie have their names beside them.
    showLegend: names !== undefined && chartType !== "pie",
    categoryLabelMode: values.length > 10 ? "hide" : "auto",
    formats: [{}, detectFormat(values, commaLikely)],
  };
}

export function hasNumbers({ data, formats, chartType }: BuiltChart): boolean {
  const format = valueFormat(formats);
  return data.some((row) => row.slice(1).some((text) => typeof drawnValue(text, format, chartType) === "number"));
}

export function isTooMuch(visualization: Visualization, [r1, c1, r2, c2]: CellRange = [0, 0, 0, 0]): boolean {
  const [rows, columns] = [r2 - r1 + 1, c2 - c1 + 1];
  if (visualization === "table") return rows > maxTableSize || columns > maxTableSize;
  const { family, stacked } = chartTypeInfo({ chartType: visualization });
  const tooLong = { bar: (stacked ? rows : rows * columns) > 120, line: rows > 500, pie: rows > 150 };
  return columns > MOST_SERIES || tooLong[family];
}

export function fitsPreview(chart: BuiltChart): boolean {
  const { family, stacked } = chartTypeInfo(chart);
  const [rows, cells] = [chart.data.length, seriesCount(chart) + 1];
  return family === "bar" && !stacked ? cells * rows < 90 : cells < 80 && rows < 100;
}

/** Of the slide's width. */
const WIDEST_TABLE = 0.85;
const LETTER = (0.55 * BASE_FONT_SIZE) / REFERENCE_WIDTH;
/** A longer text takes several lines. */
const LONGEST_LINE = 40;
/** A longer one is an address, which may come apart. */
const LONGEST_WORD = 20;

/** A column takes what its texts need, and what it must as a new one, as long as the slide has room. */
function columnWidths(values: FilledRows, widths: readonly number[], fontSize: number): readonly number[] {
  const needs = widths.map((width, column) => {
    const letters = Math.max(...values.map((row) => row[column]?.length ?? 0));
    return Math.max(0, (Math.min(letters, LONGEST_LINE) + 2) * LETTER * fontSize - width);
  });
  const room = Math.max(0, WIDEST_TABLE - sum(widths));
  const share = Math.min(1, room / (sum(needs) || 1));
  return widths.map((width, column) => width + (needs[column] ?? 0) * share);
}

/** Of its longest word in full size, with the padding and something for wide letters. */
function wordWidth(values: FilledRows, column: number): number {
  const words = values.flatMap((row) => row[column]?.split(/\s+/) ?? []);
  return (Math.min(Math.max(0, ...words.map(({ length }) => length)), LONGEST_WORD) + 3) * LETTER;
}

/** Columns with room to spare give some to those in which a word would come apart. */
function withRoomForWords(widths: readonly number[], words: readonly number[], fontSize: number): readonly number[] {
  const needs = words.map((width) => width * Math.min(fontSize, WIDEST_TABLE / sum(words)));
  return fitSizes(widths, needs, Math.max(sum(widths), sum(needs)));
}

/** Its rows and its text are the smaller the more there are, and its text also the longer its words, so that it fits. */
export function buildTable(values: FilledRows) {
  const table = newTable({ rows: values.length, columns: values[0]?.length ?? 1 });
  const { columns = [], rows = [] } = table.sizes ?? {};
  const words = columns.map((_, column) => wordWidth(values, column));
  const fontSize = clamp(Math.min(9 / rows.length, 6 / columns.length, WIDEST_TABLE / sum(words)), 0.3, 1);
  return {
    ...table,
    cells: values.map((row) => row.map(cellHtml)),
    sizes: {
      columns: withRoomForWords(columnWidths(values, columns, fontSize), words, fontSize),
      rows: rows.map((height) => Math.min(height, 0.8 / rows.length)),
    },
    fontSize: fontSize < 1 ? Math.floor(fontSize * 20) / 20 : undefined,
  };
}
