import type { TableEditState } from "app/editor/subs";
import { clamp } from "lib/number";
import { type Axis, cellsInRange, dimensions, type TableSize } from "model/table/core";
import type { CellAddress, TableBlock } from "model/types";

export type Direction = "up" | "down" | "left" | "right" | "next" | "previous";
type Cells = readonly CellAddress[];

// biome-ignore format: a table
const STEPS = {
  up: [-1, 0], down: [1, 0], left: [0, -1], right: [0, 1], previous: [0, -1], next: [0, 1],
} as const;

/** Past an edge it goes on in the next row or column, and past the last one at the beginning. */
export function nextCell(direction: Direction, { rows, columns }: TableSize, [row, column]: CellAddress): CellAddress {
  const [down, right] = STEPS[direction];
  const wrapped = (index: number) => (index + rows * columns) % (rows * columns);
  if (down !== 0) {
    const index = wrapped(column * rows + row + down);
    return [index % rows, Math.floor(index / rows)];
  }
  const index = wrapped(row * columns + column + right);
  return [Math.floor(index / columns), index % columns];
}

function heldCell(direction: Direction, { rows, columns }: TableSize, cell: CellAddress, steps: number): CellAddress {
  const [down, right] = STEPS[direction];
  return [clamp(cell[0] + down * steps, 0, rows - 1), clamp(cell[1] + right * steps, 0, columns - 1)];
}

/** Of several cells none is the current one, so Tab, and an arrow along a whole row or column, begins with the first. */
function beginsWithFirst(selected: Cells, direction: Direction, size: TableSize): boolean {
  const [[row, column] = [0, 0]] = selected;
  const line = { right: axisCells("row", row, row, size), down: axisCells("column", column, column, size) };
  const isAlong = (direction === "right" || direction === "down") && line[direction].every(holds(selected));
  return selected.length > 1 && (direction === "next" || isAlong);
}

/** What is selected after an arrow key or Tab. `extend`: a range from the anchor; `toEdge`: as far as the table goes. */
export function moveSelection(
  table: TableBlock,
  edit: TableEditState,
  direction: Direction,
  { extend = false, toEdge = false } = {},
): readonly [cells: Cells, range: Pick<TableEditState, "anchor" | "focus">] {
  const size = dimensions(table.cells);
  const [first = [0, 0]] = edit.selected;
  if (!extend && !toEdge && beginsWithFirst(edit.selected, direction, size)) return [[first], { anchor: first }];
  const anchor = edit.anchor ?? first;
  const steps = toEdge ? size.rows + size.columns : 1;
  if (extend) {
    const focus = heldCell(direction, size, edit.focus ?? anchor, steps);
    return [cellsInRange(anchor, focus), { anchor, focus }];
  }
  const cell = toEdge ? heldCell(direction, size, anchor, steps) : nextCell(direction, size, anchor);
  return [[cell], { anchor: cell }];
}

export function holds(cells: Cells): (cell: CellAddress) => boolean {
  const keys = new Set(cells.map(String));
  return (cell) => keys.has(String(cell));
}

export function except(cells: Cells, others: Cells): Cells {
  const isOther = holds(others);
  return cells.filter((cell) => !isOther(cell));
}

export const united = (cells: Cells, others: Cells): Cells => [...cells, ...except(others, cells)];

/** The rows or columns that hold one of the cells, ascending. */
export function linesOf(axis: Axis, cells: Cells): readonly number[] {
  return [...new Set(cells.map((cell) => cell[axis === "row" ? 0 : 1]))].sort((a, b) => a - b);
}

/** Whole rows or columns, from one to the other. */
export function axisCells(axis: Axis, from: number, to: number, { rows, columns }: TableSize): Cells {
  return axis === "row" ? cellsInRange([from, 0], [to, columns - 1]) : cellsInRange([0, from], [rows - 1, to]);
}

/** After a press on the strip: Shift adds the run from the anchor's line, `mod` adds a line or takes it away. */
export function selectAxis(
  table: TableBlock,
  { selected, anchor }: TableEditState,
  axis: Axis,
  index: number,
  { shift = false, mod = false } = {},
): Cells {
  const [from = index] = shift && anchor ? linesOf(axis, [anchor]) : [];
  const cells = axisCells(axis, from, index, dimensions(table.cells));
  if (!shift && !mod) return cells;
  return !shift && cells.every(holds(selected)) ? except(selected, cells) : united(selected, cells);
}
