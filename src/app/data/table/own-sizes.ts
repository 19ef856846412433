// A table's rows and columns are stored as large as they are drawn. These are the sizes that they have of their own, to
// which they go back when the words need less room: in another style, or in the size that they had before.
import { measureRows } from "app/data/table/dom";
import { sizesOf, withSizes } from "app/data/table/resize";
import { inOwnLetters, isSetSmaller } from "app/editor/operations/letter-sizes";
import { isEqual } from "lib/equal";
import { REFERENCE_HEIGHT } from "lib/geometry";
import { sum } from "lib/number";
import { ownBefore } from "lib/own-before";
import { minColumnWidths, NEW_ROW_HEIGHT } from "model/table/core";
import { fitSizes } from "model/table/widths";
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

/** Of a row that its words fill, when nothing else is known of it. The middle row may have grown with its words, too. */
function usualHeight(rows: Sizes, needs: Sizes): number {
  const heights = rows.map((height, row) => ({ height, isFull: isFilled(height, needs[row]) }));
  const middle = heights.toSorted((one, other) => one.height - other.height)[Math.floor((rows.length - 1) / 2)];
  return middle?.isFull === false ? middle.height : Math.min(middle?.height ?? NEW_ROW_HEIGHT, NEW_ROW_HEIGHT);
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

interface Before extends KnownLines {
  readonly table: TableBlock;
  readonly theme: ResolvedTheme;
  /** What its words needed of each row. */
  readonly needed: Sizes;
}

/** Measuring takes time. Every step of a drag asks for it, and the table stays the same meanwhile. */
let latest: Before | undefined;

function linesBefore(table: TableBlock, theme: ResolvedTheme): Before {
  if (latest?.table === table && latest.theme === theme) return latest;
  const { rows, columns } = sizesOf(table);
  const needed = measureRows(table, theme);
  latest = {
    table,
    theme,
    needed,
    rows: linesOf(rows, needed, knownLines(table, "rows"), usualHeight(rows, needed)),
    columns: linesOf(columns, minColumnWidths(table, theme), knownLines(table, "columns")),
  };
  return latest;
}

function remembered(table: TableBlock, theme: ResolvedTheme): Before {
  const lines = linesBefore(table, theme);
  known.set(table.id, { rows: lines.rows, columns: lines.columns });
  return lines;
}

/** With the rows that the words need in the columns of `after`. */
function withRows(after: TableBlock, { table, needed, rows }: Before, { theme, grows }: Setting): TableBlock {
  const needs = measureRows(after, theme);
  if (!grows) return withSizes(after, { rows: sizesFor(rows, needs) });
  const old = sizesOf(table).rows;
  const least = (size: number, row: number) =>
    isFilled(old[row] ?? 0, needed[row]) ? Math.min(size, rows.own[row] ?? size) : size;
  const heights = sizesOf(after).rows.map((size, row) => Math.max(least(size, row), needs[row] ?? 0));
  return withSizes(after, { rows: heights });
}

/** In the sizes that the words need in `after`. Those that they needed `before` are given back. */
export function refitTable(before: TableBlock, after: TableBlock, setting: Setting): TableBlock {
  const { theme, themeBefore = theme } = setting;
  const lines = linesBefore(before, themeBefore);
  const [old, now] = [sizesOf(before), sizesOf(after)];
  const own = {
    rows: changed(lines.rows, old.rows, now.rows),
    columns: changed(lines.columns, old.columns, now.columns),
  };
  known.set(before.id, own);
  const wide = withSizes(after, { columns: sizesFor(own.columns, minColumnWidths(after, theme)) });
  return withRows(wide, { ...lines, ...own }, setting);
}

/** The same after its columns were made wider or narrower, which keep what they were given. */
export function refitRows(before: TableBlock, after: TableBlock, setting: Setting): TableBlock {
  const lines = remembered(before, setting.theme);
  // Rows give room to each other before the table gets higher than it is.
  const rows = { ...lines.rows, total: sum(sizesOf(before).rows) };
  return withRows(after, { ...lines, rows }, setting);
}

/** Of the rows, when their words need no more. */
export const ownHeights = (table: TableBlock, theme: ResolvedTheme): Sizes => linesBefore(table, theme).rows.own;

/** Of the rows, before they had to share what room there is. */
const shared = ownBefore<Sizes>();

export const rememberRows = (own: TableBlock, given: TableBlock): void =>
  shared.remember(own.id, sizesOf(own).rows, sizesOf(given).rows);

/** Nothing when they have their own heights, or somebody has changed them since. */
export const rowsBefore = (table: TableBlock): Sizes | undefined =>
  shared.find(table.id, (given, own) => isEqual(given, sizesOf(table).rows) && !isEqual(given, own))?.own;

/** Where it lies, as if there were room enough for it. */
export function inOwnSizes(table: TableBlock): TableBlock {
  const rows = rowsBefore(table);
  return rows || isSetSmaller(table) ? withSizes(inOwnLetters(table), rows && { rows }) : table;
}

/** To which a row goes back when its text gets shorter, from now on also when it has outgrown what somebody gave it. */
export function lowestHeight(table: TableBlock, row: number, theme: ResolvedTheme): number {
  const height = sizesOf(table).rows[row] ?? 0;
  return Math.min(height, remembered(table, theme).rows.own[row] ?? height);
}
