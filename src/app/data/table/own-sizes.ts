// A table's rows and columns are stored as large as they are drawn. These are the sizes that they have of their own, to
// which they go back when the words need less room: in another style, or in the size that they had before.
import { measureRows } from "app/data/table/dom";
import { fitSizes, sizesOf, withSizes } from "app/data/table/resize";
import { REFERENCE_HEIGHT } from "lib/geometry";
import { sum } from "lib/number";
import { minColumnWidths, NEW_ROW_HEIGHT } from "model/table/core";
import type { BlockId, ResolvedTheme, TableBlock } from "model/types";

type Sizes = readonly number[];

/** The rows of a table, or its columns. */
interface Lines {
  readonly own: Sizes;
  /** What they had together. Before the table outgrows that, lines with room to spare give some to the others. */
  readonly total: number;
}

interface KnownLines {
  readonly rows: Lines;
  readonly columns: Lines;
}

/** As last reckoned here. Of any other table only the present sizes tell. */
const known = new Map<BlockId, KnownLines>();

const isSame = (one: number, other = 0) => Math.abs(one - other) < 1 / REFERENCE_HEIGHT;

function knownLines({ id, sizes }: TableBlock, axis: keyof KnownLines): Lines | undefined {
  const lines = known.get(id)?.[axis];
  return lines?.own.length === sizes?.[axis].length ? lines : undefined;
}

function sizesFor({ own, total }: Lines, needs: Sizes): Sizes {
  const wanted = sum(own.map((size, line) => Math.max(size, needs[line] ?? 0)));
  return fitSizes(own, needs, Math.min(total, wanted));
}

/** A line that its words fill has grown with them. */
const isFilled = isSame;

/** Of a row that its words fill, when nothing else is known of it. */
function usualHeight(rows: Sizes): number {
  const middle = [...rows].sort((one, other) => one - other)[Math.floor((rows.length - 1) / 2)];
  return Math.min(middle ?? NEW_ROW_HEIGHT, NEW_ROW_HEIGHT);
}

/** To which a row goes back when its text gets shorter. */
export function lowestHeight(table: TableBlock, row: number, theme: ResolvedTheme): number {
  const { rows } = sizesOf(table);
  const height = rows[row] ?? 0;
  const own = knownLines(table, "rows")?.own[row] ?? usualHeight(rows);
  return isFilled(height, measureRows(table, theme, [row])[row]) ? Math.min(height, own) : height;
}

/** `smallest`: of lines that are filled, and of which nothing is known. */
function linesOf(sizes: Sizes, needs: Sizes, before: Lines | undefined, smallest = Infinity): Lines {
  const left = before ? sizesFor(before, needs) : [];
  const own = sizes.map((size, line) => {
    const ownBefore = before?.own[line] ?? smallest;
    // Where it isn't as it was left, somebody has changed it since.
    if (before && isSame(size, left[line])) return ownBefore;
    return isFilled(size, needs[line]) ? Math.min(size, ownBefore) : size;
  });
  return { own, total: (before?.total ?? 0) + sum(sizes) - sum(left) };
}

interface Setting {
  readonly theme: ResolvedTheme;
  /** The same unless given. */
  readonly themeBefore?: ResolvedTheme;
  /** Rows only give back what their own words needed, and no row gives room to another. */
  readonly grows?: boolean;
}

/** The lines that were changed have the sizes that they were given. */
function changed(lines: Lines, before: Sizes, after: Sizes): Lines {
  const own = after.map((size, line) => (isSame(size, before[line]) ? (lines.own[line] ?? size) : size));
  return { own, total: lines.total + sum(own) - sum(lines.own) };
}

/** In the sizes that the words need in `after`. Those that they needed `before` are given back. */
export function refitTable(
  before: TableBlock,
  after: TableBlock,
  { theme, themeBefore = theme, grows = false }: Setting,
): TableBlock {
  const [old, now] = [sizesOf(before), sizesOf(after)];
  const needed = measureRows(before, themeBefore);
  const rows = linesOf(old.rows, needed, knownLines(before, "rows"), usualHeight(old.rows));
  const columns = linesOf(old.columns, minColumnWidths(before, themeBefore), knownLines(before, "columns"));
  const own = { rows: changed(rows, old.rows, now.rows), columns: changed(columns, old.columns, now.columns) };
  known.set(before.id, own);
  const wide = withSizes(after, { columns: sizesFor(own.columns, minColumnWidths(after, theme)) });
  const needs = measureRows(wide, theme);
  if (!grows) return withSizes(wide, { rows: sizesFor(own.rows, needs) });
  const least = (size: number, row: number) =>
    isFilled(old.rows[row] ?? 0, needed[row]) ? Math.min(size, own.rows.own[row] ?? size) : size;
  return withSizes(wide, { rows: now.rows.map((size, row) => Math.max(least(size, row), needs[row] ?? 0)) });
}
