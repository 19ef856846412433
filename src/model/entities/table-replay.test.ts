import { applyTransactions } from "model/entities/apply";
import { entityMap, transactionOf } from "model/entities/fixtures";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import { deleteLines, insertLines } from "model/table/core";
import type { EntityMap, Op, TableBlock } from "model/types";
import { expect, it } from "vitest";

/** Each row as high, and each column as wide, as its number in the first table. Rows have blanks between them. */
const table = {
  id: "t",
  kind: "block",
  type: "table",
  cells: ["AB", "CD", "EF", "GH"].map((row) => [...row]),
  sizes: { rows: [1, 2, 3, 4], columns: [1, 2] },
  cellStyles: { "1,0": { fontSize: 9 } },
  frame: { xStart: 0, xEnd: 3, yStart: 0, yEnd: 10 },
} as unknown as TableBlock;

type Change = (table: TableBlock) => TableBlock;

function stepTo(after: TableBlock): readonly Op[] {
  const attributes = ["cells", "sizes", "cellStyles", "frame"] as const;
  return attributes.map((attribute) => ({
    op: "set",
    entity: "t",
    attribute,
    oldValue: table[attribute],
    value: after[attribute],
  }));
}

function replay(entities: EntityMap, ops: readonly Op[]) {
  const free = uncontestedOps(entities, ops);
  return { free, entities: applyTransactions(entities, [transactionOf(free)]) };
}

function read({ t }: EntityMap): readonly unknown[] {
  const { cells, sizes, cellStyles = {}, frame } = t as TableBlock;
  const rows = cells.map((row) => row.map((text) => text || ".").join("")).join(" ");
  return [rows, sizes?.rows.join(""), Object.keys(cellStyles).join(" "), frame.yEnd];
}

const writing: Change = (now) => ({ ...now, cells: now.cells.with(1, ["<p>x</p>" as never, ""]) }) as TableBlock;

it.each<[string, Change, Change, readonly unknown[]]>([
  [
    "a deleted row, below another's new one",
    (now) => deleteLines(now, "row", [1]),
    (now) => insertLines(now, "row", 0),
    [".. AB CD EF GH", "11234", "2,0", 11],
  ],
  [
    "a deleted row, in another's new column",
    (now) => deleteLines(now, "row", [1]),
    (now) => insertLines(now, "column", 1),
    ["A.B C.D E.F G.H", "1234", "1,0", 10],
  ],
  [
    "a new row, above another's",
    (now) => insertLines(now, "row", 1),
    (now) => insertLines(now, "row", 5),
    ["AB CD EF GH ..", "12344", "1,0", 14],
  ],
  [
    "not a new row that another has written in",
    (now) => insertLines(now, "row", 1),
    (now) => writing(insertLines(now, "row", 5)),
    ["AB <p>x</p>. CD EF GH ..", "112344", "2,0", 15],
  ],
])("undoes and redoes in a table that somebody has given other lines: %s", (_, mine, theirs, expected) => {
  const now = entityMap(theirs(mine(table)));
  const undone = replay(now, invertOps(stepTo(mine(table))));
  expect(read(undone.entities)).toEqual(expected);
  expect(read(replay(undone.entities, invertOps(undone.free)).entities)).toEqual(read(now));
});
