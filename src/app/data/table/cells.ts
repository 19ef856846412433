// Changes of what cells hold, and of how they look.
import { sizesOf } from "app/data/table/resize";
import { holds } from "app/data/table/selection";
import { textAttributesOf } from "app/editor/operations/formats";
import { htmlWithout } from "app/editor/operations/marks";
import { isEqual } from "lib/equal";
import { type Axis, cellStyle, dimensions, insertLines, isAlternateRow, isHeaderCell } from "model/table/core";
import { followPlaces } from "model/table/follow";
import type { CellAddress, CellStyle, ResolvedTheme, RichTextHtml, TableBlock, TextAttributes } from "model/types";

type Cells = readonly CellAddress[];
type Html = RichTextHtml | "";

/** Rows that stay as they are keep their identity, and aren't drawn anew. */
export function mapCells(table: TableBlock, cells: Cells, change: (html: Html, cell: CellAddress) => Html): TableBlock {
  const isMeant = holds(cells);
  const rows = table.cells.map((line, row) => {
    const changed = line.map((html, column) => (isMeant([row, column]) ? change(html ?? "", [row, column]) : html));
    return isEqual(changed, line) ? line : changed;
  });
  return { ...table, cells: rows };
}

export function mapStyles(
  table: TableBlock,
  cells: Cells,
  change: (style: CellStyle, cell: CellAddress) => CellStyle | undefined,
): TableBlock {
  const changed = Object.fromEntries(cells.map((cell) => [String(cell), change(cellStyle(table, cell) ?? {}, cell)]));
  const kept = Object.entries({ ...table.cellStyles, ...changed }).filter(([, style]) => style && !isEqual(style, {}));
  return { ...table, cellStyles: kept.length > 0 ? (Object.fromEntries(kept) as TableBlock["cellStyles"]) : undefined };
}

/** Formats inside the text would hide what is set for its cell. */
export function styleCells(table: TableBlock, cells: Cells, style: CellStyle): TableBlock {
  const marks = Object.keys(style).map((key) => (key === "cellFontStyle" ? "fontStyle" : key));
  const plain = mapCells(table, cells, (html) => html && htmlWithout(html, marks));
  return mapStyles(plain, cells, (own) => ({ ...own, ...style }));
}

/** As the cell is drawn: its own style over the header's or the band's, over the table's. */
export function cellLook(table: TableBlock, cell: CellAddress, theme: ResolvedTheme) {
  const themed = theme.styles.table;
  const base = textAttributesOf(table, theme);
  const own = cellStyle(table, cell) ?? {};
  const header = isHeaderCell(table, cell) ? table : undefined;
  const [background, textColor] = header
    ? [table.headerBackground ?? themed.headerBackgroundColor, table.headerTextColor ?? themed.headerTextColor]
    : isAlternateRow(table, cell[0])
      ? [
          table.alternateBackground ?? themed.alternateRowBackgroundColor,
          table.alternateTextColor ?? themed.alternateRowTextColor,
        ]
      : [table.background ?? themed.backgroundColor, base.textColor];
  const text: TextAttributes = {
    ...base,
    fontSize: own.fontSize ?? base.fontSize,
    fontWeight: own.fontWeight ?? header?.headerFontWeight ?? base.fontWeight,
    fontStyle: own.cellFontStyle ?? header?.headerFontStyle ?? base.fontStyle,
    textColor: own.textColor ?? textColor,
    textAlign: own.textAlign ?? base.textAlign,
    verticalAlign: own.verticalAlign ?? base.verticalAlign,
  };
  return { text, background: own.background ?? background };
}

type Places = ReturnType<typeof followPlaces>["rows"];

/** Where a deleted line belongs: behind those that stood before it. */
function placeOf(places: Places, index: number): number {
  return places[index] ?? (places.slice(0, index).findLast((place) => place !== undefined) ?? -1) + 1;
}

/** Puts a deleted line back at `at`, with what `seen` held there. `across`: where the lines that cross it are now. */
function restoreLine(
  table: TableBlock,
  axis: Axis,
  at: number,
  { seen, index, across }: { readonly seen: TableBlock; readonly index: number; readonly across: Places },
): TableBlock {
  const cellAt = (line: number, place: number): CellAddress => (axis === "row" ? [line, place] : [place, line]);
  const grown = insertLines(table, axis, at);
  const [now, before] = [sizesOf(grown), sizesOf(seen)];
  const sizes = now[`${axis}s`].map((size, line) => (line === at ? (before[`${axis}s`][index] ?? size) : size));
  return across.reduce<TableBlock>(
    (restored, place, crossing) => {
      if (place === undefined) return restored;
      const [cell, old] = [cellAt(at, place), cellAt(index, crossing)];
      const filled = mapCells(restored, [cell], () => seen.cells[old[0]]?.[old[1]] ?? "");
      return mapStyles(filled, [cell], () => cellStyle(seen, old));
    },
    { ...grown, sizes: { ...now, [`${axis}s`]: sizes } },
  );
}

/**
 * Where a cell of `seen` is now. When its row or column has been deleted meanwhile, all of it comes back, not this cell
 * alone: the others' words would be missing.
 */
export function placeFor(
  table: TableBlock,
  [row, column]: CellAddress,
  seen: TableBlock,
): readonly [table: TableBlock, cell: CellAddress] {
  const { rows, columns } = followPlaces(seen.cells, table.cells);
  const cell = [placeOf(rows, row), placeOf(columns, column)] as const;
  const isRowGone = rows[row] === undefined;
  const withRow = isRowGone ? restoreLine(table, "row", cell[0], { seen, index: row, across: columns }) : table;
  if (columns[column] !== undefined) return [withRow, cell];
  const allRows = isRowGone ? followPlaces(seen.cells, withRow.cells).rows : rows;
  return [restoreLine(withRow, "column", cell[1], { seen, index: column, across: allRows }), cell];
}

/** The table grows for them as far as it can. A single cell fills all that are selected. */
export function pasteCells(
  table: TableBlock,
  selected: Cells,
  block: Pick<TableBlock, "cells" | "cellStyles">,
  { withStyles }: { readonly withStyles: boolean },
): { readonly table: TableBlock; readonly pasted: Cells; readonly isCut: boolean } {
  const [top, left] = [Math.min(...selected.map(([row]) => row)), Math.min(...selected.map(([, column]) => column))];
  const given = block.cells.flatMap((line, row) =>
    line.flatMap((html, column): CellAddress[] => (html === null ? [] : [[top + row, left + column]])),
  );
  const before = dimensions(table.cells);
  const width = block.cells.reduce((most, line) => Math.max(most, line.length), 0);
  // The total's look stays below when all of the last row is replaced.
  const isReplaced = before.rows > 2 && top < before.rows && left === 0 && width >= before.columns;
  const end = isReplaced ? before.rows - 1 : before.rows;
  const longer = insertLines(table, "row", end, Math.max(0, top + block.cells.length - before.rows));
  const grown = insertLines(longer, "column", before.columns, Math.max(0, left + width - before.columns));
  const { rows, columns } = dimensions(grown.cells);
  const isSingle = block.cells.length === 1 && width === 1;
  const pasted = isSingle ? selected : given.filter(([row, column]) => row < rows && column < columns);
  const source = ([row, column]: CellAddress): CellAddress => (isSingle ? [0, 0] : [row - top, column - left]);
  const filled = mapCells(grown, pasted, (_, cell) => block.cells[source(cell)[0]]?.[source(cell)[1]] ?? "");
  return {
    table: withStyles ? mapStyles(filled, pasted, (_, cell) => cellStyle(block, source(cell))) : filled,
    pasted,
    isCut: pasted.length < given.length,
  };
}
