import type { BlockId } from "model/types";

/** Rows may differ in length; undefined: no cell. */
export type Rows = readonly (readonly (string | undefined)[])[];
export type FilledRows = readonly (readonly string[])[];

export const MOST_LINES = 10_000;

export const isEmptyCell = (cell: string | undefined): boolean => !cell?.trim();
export const isEmptyRow = (row: Rows[number]): boolean => row.every(isEmptyCell);
export const widthOf = (rows: Rows): number => rows.reduce((most, row) => Math.max(most, row.length), 0);

/** Empty rows and columns between others stay. */
export function trimEmptyEdges(rows: Rows): Rows {
  const isFilled = (cell: string | undefined) => !isEmptyCell(cell);
  const kept = rows.slice(
    Math.max(
      0,
      rows.findIndex((row) => !isEmptyRow(row)),
    ),
    rows.findLastIndex((row) => !isEmptyRow(row)) + 1,
  );
  const starts = kept.map((row) => row.findIndex(isFilled)).filter((start) => start >= 0);
  const start = starts.reduce((least, one) => Math.min(least, one), Number.POSITIVE_INFINITY);
  const end = kept.reduce((most, row) => Math.max(most, row.findLastIndex(isFilled) + 1), 0);
  return kept.map((row) => row.slice(start, end));
}

/** All as long as the longest, and at least `width`. */
export function fillRows(rows: Rows, width = 0): FilledRows {
  const length = Math.max(width, widthOf(rows));
  const isFull = (row: Rows[number]): row is FilledRows[number] => row.length === length && !row.includes(undefined);
  return rows.map((row) => (isFull(row) ? row : Array.from({ length }, (_, column) => row[column] ?? "")));
}

/** The block laid over the rows. Where it has no cell, theirs stays. */
export function pasteRows(
  rows: Rows,
  block: Rows,
  { row: top = 0, column: left = 0, maxRows = MOST_LINES, maxColumns = MOST_LINES } = {},
): FilledRows {
  const pasted = Array.from({ length: Math.min(maxRows, Math.max(rows.length, top + block.length)) }, (_, row) => {
    const [own = [], given] = [rows[row], block[row - top]];
    if (!given && own.length <= maxColumns) return own;
    const length = Math.min(maxColumns, Math.max(own.length, given ? left + given.length : 0));
    return Array.from({ length }, (_, column) => given?.[column - left] ?? own[column]);
  });
  return fillRows(pasted);
}

export function transpose(rows: FilledRows): FilledRows {
  return (rows[0] ?? []).map((_, column) => rows.map((row) => row[column] ?? ""));
}

const DATE = /^\d{2,4}[/.\-|\\]\d{2}[/.\-|\\]\d{2,4}$/;
const AMOUNT = /^[+-]?\d{1,3}(?:(?:,?\d{3})*(?:\.\d{2})?|(?:\.?\d{3})*(?:,\d{2})?)$/;

export function cellType(cell: string | undefined): "empty" | "number" | "date" | "currency" | "text" {
  if (cell === undefined) return "empty";
  if (cell !== "NaN" && String(Number.parseFloat(cell)) === cell) return "number";
  if (DATE.test(cell)) return "date";
  const [digits, rest] = [cell.replace(/[^\d+,\-./\\]/g, ""), cell.replace(/[\d+,\-./\\!^]/g, "")];
  return digits.length >= rest.length && AMOUNT.test(digits) ? "currency" : "text";
}

export interface Sheet {
  readonly name: string;
  readonly data: FilledRows;
}

/** What the importer opens. label: name of the file or spreadsheet. */
export type ImportSource =
  | { readonly source: "file"; readonly text: string; readonly label: string }
  | { readonly source: "clipboard"; readonly text: string }
  | {
      readonly source: "google-sheet";
      readonly label: string /** If it fails, the importer says so. */;
      readonly load: () => Promise<readonly Sheet[]>;
    };

/** The chart whose data are replaced; absent: a new block. */
export interface ImportTarget {
  readonly chartId?: BlockId;
}

/** Of the chart popover; "charts": new ones with sample data. */
export type ChartSource =
  "charts" | "csv" | "google-sheets" | "google-analytics" | "chartmogul" | "google-analytics-integration";
