// Which cells of a sheet are meant, and as what.
import { cellType, type FilledRows, isEmptyCell, isEmptyRow, transpose } from "app/data/chart/data-import";
import { type CellRange, upright, valuesIn } from "app/data/chart/ranges";
import { mostFrequent } from "app/data/importer/files";
import { logger } from "lib/logging";
import { currencyName } from "model/chart/format";

const log = logger("app/data/importer/regions");
const LOOKED_AT = 10;

export interface ImportSettings {
  /** The first column of the selection holds them. */
  readonly categories: boolean;
  /** The first row holds the names of the series. */
  readonly headers: boolean;
  readonly singleRow: boolean;
}

export interface ImportRegions {
  readonly selection: CellRange;
  readonly headers?: CellRange;
  readonly categories?: CellRange;
  readonly data?: CellRange;
}

/** "Q1", "May 2024" and "08:15" have as many digits as an amount of money, but are names. */
function readType(cell: string): ReturnType<typeof cellType> {
  const type = cellType(cell);
  return type === "currency" && /[\p{L}:]/u.test(cell) && !currencyName(cell) ? "text" : type;
}

const areWords = (cells: readonly string[]) =>
  ["date", "text"].includes(mostFrequent(cells.map(readType))[0] ?? "text");

/** Above a column of figures a year is its name. */
const isYear = (cell: string) => /^(19|20)\d\d$/.test(cell.trim());

export function detectSettings(rows: FilledRows, [r1, c1, r2, c2]: CellRange): ImportSettings {
  const firstColumn = valuesIn(rows, [r1, c1, Math.min(r2, r1 + LOOKED_AT - 1), c1]).flat();
  const firstRow = valuesIn(rows, [r1, c1, r1, Math.min(c2, c1 + LOOKED_AT - 1)]).flat();
  return {
    categories: c2 > c1 && areWords(firstColumn),
    // Of a name and a figure, it is the figure that tells.
    headers: r2 > r1 && areWords(firstRow.toReversed().map((cell) => (isYear(cell) ? "" : cell))),
    singleRow: r1 === r2,
  };
}

export function selectionRegions(selection: CellRange, { categories, headers }: ImportSettings): ImportRegions {
  const [r1, c1, r2, c2] = selection;
  const [top, left] = [headers ? r1 + 1 : r1, categories ? c1 + 1 : c1];
  return {
    selection,
    headers: headers ? [r1, Math.min(left, c2), r1, c2] : undefined,
    categories: categories ? [top, c1, r2, c1] : undefined,
    data: left <= c2 ? [top, left, r2, c2] : undefined,
  };
}

/** Without its empty rows above and below, and without the columns beyond the data, unless nothing would be left. */
export function shrunk(rows: FilledRows, selection: CellRange): CellRange {
  const [r1, c1, r2, c2] = upright(selection);
  const filled = rows.slice(r1, r2 + 1).map((row) => !isEmptyRow(row.slice(c1, c2 + 1)));
  if (!filled.includes(true)) return [r1, c1, r2, c2];
  return [r1 + filled.indexOf(true), c1, r1 + filled.lastIndexOf(true), Math.min(c2, (rows[0]?.length ?? 1) - 1)];
}

const hasDigits = (cell: string | undefined) => /^[^\p{L}]*\d[^\p{L}]*$/u.test(cell ?? "");

/** The longest run of rows, without the titles above it and the notes below it. A chart has no remarks beside its data. */
function mainBlock(rows: FilledRows): Preselection["ranges"] {
  const isWide = (row: FilledRows[number]) => !isEmptyRow(row.slice(1));
  const wide = rows.some(isWide);
  let [best, start]: [readonly [number, number], number] = [[0, 0], -1];
  for (const [index, row] of rows.entries()) {
    if (isEmptyRow(row)) start = -1;
    else if (!wide || isWide(row)) {
      if (start < 0) start = index;
      if (index - start > best[1] - best[0] || !isWide(rows[best[0]] ?? []) === wide) best = [start, index];
    }
  }
  const block = rows.slice(best[0], best[1] + 1);
  const last = (test: (cell: string) => boolean) =>
    block.reduce((most, row) => Math.max(most, row.findLastIndex(test)), 0);
  const upTo = (column: number): CellRange => [best[0], 0, best[1], column];
  const filled = last((cell) => !isEmptyCell(cell));
  return { chart: upTo(last(hasDigits) || filled), table: upTo(filled) };
}

export interface Preselection {
  readonly transposed: boolean;
  /** Of what the cells will be. */
  readonly ranges: Readonly<Record<"chart" | "table", CellRange>>;
  readonly settings: ImportSettings;
}

/** Such an export has its days in a row and a row for each segment, below a few lines that describe it. */
function segmentationExport(rows: FilledRows): Preselection | undefined {
  const isDay = (cell: string) => /^\d{4}-\d\d-\d\d/.test(cell.trim());
  const row = rows.findIndex((cells) => cells.some(isDay) && !isDay(cells[0] ?? ""));
  const cells = rows[row];
  if (!cells) return undefined;
  log.info("Figuring out preselection for Amplitude");
  const end = rows.findIndex((one, index) => index > row && isEmptyRow(one));
  const range = [
    cells.findIndex(isDay) - 1,
    row,
    cells.findLastIndex(isDay),
    (end < 0 ? rows.length : end) - 1,
  ] as const;
  return {
    transposed: true,
    ranges: { chart: range, table: range },
    settings: { categories: true, headers: true, singleRow: false },
  };
}

export function preselection(rows: FilledRows, label = ""): Preselection {
  const known = label.includes("Event Segmentation") ? segmentationExport(rows) : undefined;
  const ranges = mainBlock(rows);
  return known ?? { transposed: false, ranges, settings: detectSettings(rows, ranges.chart) };
}

export const shownRows = (rows: FilledRows, transposed: boolean): FilledRows => (transposed ? transpose(rows) : rows);
