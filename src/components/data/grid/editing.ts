// What keys, the clipboard and the menu do to the grid.
import { type FilledRows, fillRows, isEmptyRow, MOST_LINES, pasteRows, widthOf } from "app/data/chart/data-import";
import { type CellRange, isInRange, upright, valuesIn } from "app/data/chart/ranges";
import { t } from "app/data/chart/texts";
import { parseRows, printRows } from "app/data/csv";
import type { Modifiers } from "app/editor/canvas/interaction";
import { copiedTable } from "app/editor/clipboard";
import { type MenuItem, separator } from "app/frame/menu/core";
import { htmlToDoc } from "app/text/editor/html";
import type { GridProps, LinesChange } from "components/data/grid/types";
import { clamp } from "lib/number";

/**
 * Only what `changeLines` reads, so it can be called without a whole grid.
 */
type GridLines = Pick<GridProps, "rows" | "size" | "onChange" | "onSelect">;

const PAGE = 10;
/**
 * Beyond any sheet; the clamping in `movedSelection` turns it into the first or last line.
 */
const FAR = Number.MAX_SAFE_INTEGER;

// biome-ignore format: a table
const STEPS: Readonly<Record<string, readonly [down: number, right: number]>> = {
  ArrowUp: [-1, 0], ArrowDown: [1, 0], ArrowLeft: [0, -1], ArrowRight: [0, 1],
  PageUp: [-PAGE, 0], PageDown: [PAGE, 0], Home: [0, -FAR], End: [0, FAR],
};

/** Nothing for a key that moves nothing. With `mod` it goes as far as there are data. */
export function movedSelection(grid: GridProps, key: string, { shift, mod }: Modifiers): CellRange | undefined {
  const { selection, rows, size } = grid;
  const [down, right] = STEPS[key] ?? [];
  if (down === undefined || right === undefined) return undefined;
  // With shift the second corner moves and the first stays; otherwise the move starts at the first
  // corner and both end up together.
  const [row, column] = shift ? [selection[2], selection[3]] : selection;
  // At least 1, so that without data the last index is 0 and not -1.
  const [lastRow, lastColumn] = mod ? [Math.max(1, rows.length), Math.max(1, widthOf(rows))] : size;
  const way = (step: number) => (mod ? Math.sign(step) * FAR : step);
  // Home and End move the row only with `mod`, where `down || right` lends it their direction:
  // mod+End goes to the last row and column of the data. Mod+ArrowRight has a step of 1, so its
  // row stays.
  const end = [
    down === 0 && Math.abs(right) < FAR ? row : clamp(row + way(mod ? down || right : down), 0, lastRow - 1),
    right === 0 ? column : clamp(column + way(right), 0, lastColumn - 1),
  ] as const;
  return shift ? [selection[0], selection[1], ...end] : [...end, ...end];
}

/** In reading order; nothing past the first or the last cell, where Tab leaves the grid. */
export function tabbedSelection({ selection, size: [rows, columns] }: GridProps, back: boolean): CellRange | undefined {
  // With 3 columns, cell [1, 2] has index 5; one further is 6, which is cell [2, 0].
  const index = selection[0] * columns + selection[1] + (back ? -1 : 1);
  const cell = [Math.floor(index / columns), index % columns] as const;
  return index >= 0 && index < rows * columns ? [...cell, ...cell] : undefined;
}

/** The data grow by a line at least, also beyond what a paste may bring. */
const mostLines = (own: number) => Math.max(own + 1, MOST_LINES);

/**
 * A typed text is a block of one cell, so typing and pasting keep to the same limits.
 */
export function written(rows: FilledRows, block: FilledRows, row: number, column: number): FilledRows {
  const [maxRows, maxColumns] = [mostLines(rows.length), mostLines(widthOf(rows))];
  return pasteRows(rows, block, { row, column, maxRows, maxColumns });
}

export function clearSelection({ rows, selection, onChange }: GridProps): void {
  const range = upright(selection);
  // Goes over stored cells only: the data keep their shape, and a selection beyond them adds
  // nothing.
  onChange(rows.map((cells, row) => cells.map((text, column) => (isInRange(range, row, column) ? "" : text))));
}

export function selectedValues({ rows, selection }: GridProps): FilledRows {
  const values = valuesIn(rows, upright(selection));
  // Empty rows at the end are dropped, those between values stay: "3", "", "5", "", "" gives three
  // rows. If all are empty, `findLastIndex` gives -1 and one row is left.
  return values.slice(0, Math.max(1, values.findLastIndex((row) => !isEmptyRow(row)) + 1));
}

/** The words of cells that were copied from a table, as a spreadsheet gives them. */
export function pastedRows(text: string): string {
  // Printed back to text, so that `paste` has one kind of input to parse; text without a table
  // passes unchanged.
  const cells = copiedTable(text)?.cells;
  return cells ? printRows(cells.map((row) => row.map((html) => (html ? htmlToDoc(html).textContent : "")))) : text;
}

/** One value fills the whole selection. */
export function paste(grid: GridProps, text: string): void {
  const { rows, selection, onPaste = (block) => block } = grid;
  const range = upright(selection);
  const [row, column] = range;
  const given = fillRows(parseRows(text, "\t"));
  // Undefined means no single value; an empty string is one, hence the comparison below with
  // undefined.
  const only = given.length === 1 && given[0]?.length === 1 ? given[0][0] : undefined;
  const filled = only === undefined ? given : valuesIn(rows, range).map((cells) => cells.map(() => only));
  // The limit counts from the top of the data, so the rows above the target take up part of it.
  const fitting = filled.slice(0, mostLines(rows.length) - row);
  // Not asked when nothing was parsed. What it returns counts from here on, for the data as for
  // the selection.
  const block = given.length > 0 ? onPaste(fitting, column, filled.length - fitting.length) : undefined;
  if (!block) return;
  grid.onChange(written(rows, block, row, column));
  grid.onSelect([row, column, row + block.length - 1, column + widthOf(block) - 1], true);
}

export function withLines(rows: FilledRows, { axis, index, count }: LinesChange): FilledRows {
  // One of the two is 0, so a single splice serves both ways: -2 removes two lines, 2 adds two.
  const [gone, added] = [Math.max(0, -count), Math.max(0, count)];
  const empty = (length: number) => Array.from({ length }, () => "");
  // A splice past the end of a short row would put the new cells too far left, so the rows go
  // through `fillRows` with the index first.
  if (axis === "column") return fillRows(rows, index).map((row) => row.toSpliced(index, gone, ...empty(added)));
  return rows.toSpliced(index, gone, ...empty(added).map(() => empty(widthOf(rows))));
}

/** What has come is selected, and takes what is typed next. */
export function changeLines({ rows, size, onChange, onSelect }: GridLines, change: LinesChange): void {
  const { axis, index, count } = change;
  // The change goes along, as the rows alone do not tell which lines moved.
  onChange(withLines(rows, change), change);
  // After a removal the selection is left as it is; `DataGrid` clamps what then lies outside.
  if (count > 0) onSelect(axis === "row" ? [index, 0, index, size[1] - 1] : [0, index, size[0] - 1, index], true);
}

/**
 * Positions in an upright `CellRange`.
 */
const EDGES = { top: 0, left: 1, bottom: 2, right: 3 } as const;

/** `now`: colleagues may change the data, and move what is selected, while the menu is open. */
export function menuItems({ rows, columnMenu }: GridProps, selection: CellRange, now: () => GridProps) {
  const [top, left, bottom, right] = upright(selection);
  const item = (label: string, edge: keyof typeof EDGES, count: number): MenuItem => ({
    label,
    itemClass: count < 0 ? ["action-delete"] : undefined,
    onChoose() {
      // Label and count are fixed when the menu opens, the place is read only now.
      const grid = now();
      const axis = edge === "top" || edge === "bottom" ? "row" : "column";
      // With rows 2 to 4 selected, "top" gives 2 and "bottom" 5, the place after the last one.
      const index = upright(grid.selection)[EDGES[edge]] + (edge === "bottom" || edge === "right" ? 1 : 0);
      changeLines(grid, { axis, index, count });
    },
  });
  // Removal must leave a column from `first` on: with 4 columns and `first` 1, two may go but not
  // three.
  const { first, add, remove } = columnMenu;
  const [height, width] = [bottom - top + 1, right - left + 1];
  const forColumns = [
    add && left >= first && item(t("grid/column-left"), "left", 1),
    add && item(t("grid/column-right"), "right", 1),
    remove &&
      left >= first &&
      width < widthOf(rows) - first &&
      item(t("grid/remove-columns", { count: width }), "left", -width),
  ].filter((one) => one !== false);
  // Rows below the data are only shown, so there is nothing to remove when the selection begins
  // there.
  return [
    item(t("grid/row-above"), "top", 1),
    item(t("grid/row-below"), "bottom", 1),
    { ...item(t("grid/remove-rows", { count: height }), "top", -height), enabled: top < rows.length },
    ...(forColumns.length > 0 ? [separator, ...forColumns] : []),
  ];
}
