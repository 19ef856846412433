/*
 * Checks how a table's selection moves, grows and follows removed rows, and how dragging a border
 * changes sizes and frame. The cases share one table of three by three and call the functions
 * directly, without a store or events. Each starts from restingTable or fresh sizes, so none
 * depends on the order in which they run.
 */
import { followEdit, restingTable } from "app/data/table/db";
import { dragBorder, withSizes } from "app/data/table/resize";
import { axisCells, linesOf, moveSelection, selectAxis } from "app/data/table/selection";
import { makeBlock } from "model/block/make";
import { cellsInRange, newTable } from "model/table/core";
import type { CellAddress } from "model/types";
import { expect, it } from "vitest";

const table = makeBlock("table", { ...newTable({ rows: 3, columns: 3 }) });

// Going down counts along columns: [2, 1] is index 1 * 3 + 2 = 5, and 6 is [0, 2]. From [2, 2] the
// index 9 wraps to 0. With `extend` or `toEdge` the step is held at the edge.
it.each([
  ["down", [2, 1], {}, [[0, 2]]],
  ["down", [2, 2], {}, [[0, 0]]],
  ["up", [0, 0], {}, [[2, 2]]],
  ["up", [0, 2], {}, [[2, 1]]],
  ["next", [0, 2], {}, [[1, 0]]],
  ["right", [1, 0], { toEdge: true }, [[1, 2]]],
  ["up", [0, 1], { extend: true }, [[0, 1]]],
  [
    "down",
    [1, 0],
    { extend: true, toEdge: true },
    [
      [1, 0],
      [2, 0],
    ],
  ],
] as const)("goes %s from %j with %j", (direction, anchor, options, cells) => {
  expect(moveSelection(table, { ...restingTable, selected: [anchor], anchor }, direction, options)[0]).toEqual(cells);
});

// A direction along the whole line lands on its first cell. One across it steps on from there:
// down from row 1 goes to [2, 0].
it.each([
  ["next", "row", [1, 0]],
  ["right", "row", [1, 0]],
  ["down", "row", [2, 0]],
  ["next", "column", [0, 1]],
  ["down", "column", [0, 1]],
  ["right", "column", [0, 2]],
] as const)("goes %s from a whole %s", (direction, axis, cell) => {
  const selected = axisCells(axis, 1, 1, { rows: 3, columns: 3 });
  expect(moveSelection(table, { ...restingTable, selected }, direction)[0]).toEqual([cell]);
});

it.each([
  ["the last row for a whole one", [2, 0], [2, 2], [1, 0], [1, 2]],
  ["the last cell for one behind it", [2, 0], [2, 0], [1, 2], [1, 2]],
] as const)("selects %s that was added and undone", (_, from, to, first, last) => {
  // The selection was made in three rows and is followed into the first two.
  const edit = { ...restingTable, id: table.id, cells: table.cells, selected: cellsInRange(from, to) };
  expect(followEdit(edit, table.cells.slice(0, 2)).selected).toEqual(cellsInRange(first, last));
});

it("selects a run of columns with Shift, and takes one out with the command key", () => {
  const pressing = (selected: readonly CellAddress[], index: number, keys: object) =>
    selectAxis(table, { ...restingTable, selected, anchor: [0, 0] }, "column", index, keys);
  // The first press selects column 0; Shift then runs from the anchor's column 0 to 2, three
  // columns of three cells.
  const run = pressing(pressing([], 0, {}), 2, { shift: true });
  expect(run).toHaveLength(9);
  expect(linesOf("column", pressing(run, 1, { mod: true }))).toEqual([0, 2]);
  expect(linesOf("column", pressing(run, 1, {}))).toEqual([1]);
});

// Columns start at 0.15 and the minimum is 0.05, so a way of 0.5 moves just 0.1 between
// neighbours: 0.25 and 0.05. The last pair is how far the frame's start and end have moved.
it.each([
  ["between two columns", "column", 0, 0.5, [0.25, 0.05, 0.15], [0, 0]],
  ["behind the last column", "column", 2, 0.1, [0.15, 0.15, 0.25], [0, 0.1]],
  ["on the left, past the slide's edge", "column", -1, -1, [0.422, 0.15, 0.15], [-0.272, 0]],
  ["below a row, further than its text allows", "row", 1, -0.5, [0.085, 0.05, 0.085], [0, -0.035]],
] as const)("drags the border %s", (_, axis, index, way, sizes, edges) => {
  const before = withSizes(table, {});
  const { frame, ...dragged } = dragBorder(before, { axis, index }, way, [0.05, 0.05, 0.05]);
  const moved = (axis === "row" ? (["yStart", "yEnd"] as const) : (["xStart", "xEnd"] as const)).map(
    (edge) => frame[edge] - before.frame[edge],
  );
  expect([...(dragged.sizes?.[`${axis}s`] ?? []), ...moved]).toEqual(
    [...sizes, ...edges].map((one) => expect.closeTo(one, 3)),
  );
});
