/*
 * Checks that a deleted row or column comes back complete, and which looks the rows have after a
 * paste that makes the table longer. Both work on one 3 by 3 table whose letters and sizes all
 * differ, so that a line in the wrong place shows.
 */
import { pasteCells, placeFor } from "app/data/table/cells";
import { makeBlock } from "model/block/make";
import { deleteLines, newTable } from "model/table/core";
import type { RichTextHtml, TableBlock } from "model/types";
import { expect, it } from "vitest";

const cells = ["abc", "def", "ghi"].map((row) => [...row] as RichTextHtml[]);
const sizes = { rows: [0.1, 0.2, 0.3], columns: [0.15, 0.25, 0.35] };
const seen = makeBlock("table", { ...newTable(), cells, sizes, cellStyles: { "1,1": { fontSize: 2 } } });
/**
 * Takes "def", the height 0.2 and the style of "1,1" away, all of which must return.
 */
const withoutRow = deleteLines(seen, "row", [1]);
const withoutColumn = deleteLines(seen, "column", [1]);

it.each<[string, TableBlock]>([
  ["row", withoutRow],
  ["column", withoutColumn],
  ["row and column", deleteLines(withoutRow, "column", [1])],
])("brings the whole %s of a cell back", (_, table) => {
  const [{ cellStyles, ...restored }, cell] = placeFor(table, [1, 1], seen);
  expect([restored.cells, restored.sizes, cellStyles, cell]).toEqual([cells, sizes, seen.cellStyles, [1, 1]]);
});

// Four rows go into three. Three columns replace the last row entirely, so the new row comes
// before it and its look moves from 2 to 3. Two columns leave part of it, so the look is in both.
it.each([
  ["leaves the look of the last row below when longer rows replace all of it", 3, "3"],
  ["gives new rows the look of the last one, of which a part stays", 2, "2,3"],
])("%s", (_, columns, looks) => {
  const row = Array.from({ length: columns }, (): RichTextHtml => "x" as RichTextHtml);
  const total = { ...seen, cellStyles: { "2,0": { fontWeight: 700 } } };
  const { table } = pasteCells(total, [[0, 0]], { cells: [row, row, row, row] }, { withStyles: false });
  expect(Object.keys(table.cellStyles ?? {})).toEqual(looks.split(",").map((at) => `${at},0`));
});
