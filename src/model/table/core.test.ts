/*
 * Pins down how the table functions keep cells, sizes, styles and frame in step, mostly on one
 * table of two by two cells. The tests share it, which works because the functions return new
 * tables and leave the given one as it is.
 */
import {
  cellsInRange,
  deleteLines,
  insertLines,
  isHeaderCell,
  minColumnWidths,
  newTable,
  soundTable,
  subTable,
} from "model/table/core";
import { defaultTheme } from "model/theme/core";
import type { TableBlock } from "model/types";
import { expect, it } from "vitest";

/**
 * The sizes add up to the frame, and all are sums of powers of two, so the results can be compared
 * without rounding.
 */
const table = {
  id: "t",
  kind: "block",
  type: "table",
  header: true,
  frame: { xStart: 0, xEnd: 0.75, yStart: 0, yEnd: 0.5 },
  sizes: { columns: [0.25, 0.5], rows: [0.125, 0.375] },
  cells: [
    ["a", "b"],
    ["c", "d"],
  ],
  cellStyles: { "0,1": { fontSize: 1.5 }, "1,0": { fontWeight: 700 } },
} as unknown as TableBlock;

it("caps a new table, and shares the width among the columns asked for", () => {
  // 0.8 / 40 = 0.02: the width is shared among the 40 asked for, though only 25 are made.
  expect(newTable({ columns: 40, rows: 1 }).sizes).toEqual({ columns: Array(25).fill(0.02), rows: [0.085] });
});

it("inserts a row with the size and styles of its neighbour, and grows the frame", () => {
  // Nothing stands before index 0, so the old first row is the model: its 0.125 makes `yEnd` 0.5 +
  // 0.125.
  expect(insertLines(table, "row", 0)).toMatchObject({
    cells: [
      ["", ""],
      ["a", "b"],
      ["c", "d"],
    ],
    sizes: { rows: [0.125, 0.125, 0.375] },
    cellStyles: { "0,1": { fontSize: 1.5 }, "1,1": { fontSize: 1.5 }, "2,0": { fontWeight: 700 } },
    frame: { yEnd: 0.625 },
  });
  // Of the 99 only 25 - 2 = 23 are added.
  expect(insertLines(table, "column", 2, 99).cells[0]).toHaveLength(25);
});

it("deletes a column with its styles, but never the last one", () => {
  // The style at "0,1" moves to "0,0"; the one at "1,0" goes with its column.
  const narrower = deleteLines(table, "column", [0]);
  expect([narrower.cells, narrower.cellStyles, narrower.frame.xEnd]).toEqual([
    [["b"], ["d"]],
    { "0,0": { fontSize: 1.5 } },
    0.5,
  ]);
  expect(deleteLines(table, "row", [0, 1]).cells).toEqual([["a", "b"]]);
});

it("cuts the selected cells, without header and frame", () => {
  const { cells, cellStyles, ...rest } = subTable(table, [
    [0, 0],
    [1, 1],
  ]);
  // Neither styled cell is selected, so no styles remain.
  expect([cells, cellStyles, Object.keys(rest).sort()]).toEqual([
    [
      ["a", null],
      [null, "d"],
    ],
    undefined,
    ["kind", "sizes", "type"],
  ]);
});

it.each([
  ["top", "0,0 0,1"],
  ["left", "0,0 1,0"],
  ["both", "0,0 0,1 1,0"],
  ["bottom", "1,0 1,1"],
] as const)("has its header cells at the %s", (headerPosition, expected) => {
  expect(
    cellsInRange([1, 1], [0, 0])
      .filter((cell) => isHeaderCell({ ...table, headerPosition }, cell))
      .join(" "),
  ).toBe(expected);
});

// In the last case "wide" gives way to the last size, 0.2; the rows have no finite number at all
// and get the usual height.
it.each([
  ["many", undefined],
  [{ columns: "wide", rows: [0.1] }, undefined],
  [
    { columns: ["wide", 0.2], rows: [null, {}] },
    { columns: [0.2, 0.2], rows: [0.085, 0.085] },
  ],
])("reads the sizes of a damaged file, %j", (sizes, read) => {
  const damaged = { ...newTable({ columns: 2, rows: 2 }), sizes } as unknown as TableBlock;
  expect(soundTable(damaged).sizes).toEqual(read);
});

it("keeps room in each column for its largest font", () => {
  // 0.85 * 40 px = 34, doubled by the default padding: 68. The font of 1.5 in the second column
  // makes it 102.
  const [plain = 0, large = 0] = minColumnWidths({ ...table, fontSize: 1 }, defaultTheme);
  expect([plain * 1920, large * 1920].map(Math.round)).toEqual([68, 102]);
});
