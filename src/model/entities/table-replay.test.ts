/*
 * Checks undo and redo of one person's change to a table on which somebody else has made another
 * change since. A test builds the table of now from small changes that run one after the other,
 * and notes its own step as ops from the table before it to the table after it. The inverse of
 * these is replayed on the table of now, and the outcome is read back as a few short values. Redo
 * inverts the ops that undo has yielded, so undo has to run before it.
 */
import { applyTransactions } from "model/entities/apply";
import { entityMap, transactionOf } from "model/entities/fixtures";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import { deleteLines, insertLines, moveLines } from "model/table/core";
import type { CellKey, EntityMap, Op, TableBlock } from "model/types";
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
  borderWidth: 0,
} as unknown as TableBlock;

/**
 * Has to return a new table and leave the given one alone, since the tests share `table`.
 */
type Change = (table: TableBlock) => TableBlock;

/**
 * Sets all four attributes, also those that are the same before and after: a table step is only
 * understood with the cells on both sides. Pass `before` when the step doesn't start from the
 * first table.
 */
function stepTo(after: TableBlock, before = table): readonly Op[] {
  const attributes = ["cells", "sizes", "cellStyles", "frame"] as const;
  return attributes.map((attribute) => ({
    op: "set",
    entity: "t",
    attribute,
    oldValue: before[attribute],
    value: after[attribute],
  }));
}

/**
 * `free` goes back to the caller, too, since redo has to invert what was applied here, which can
 * differ from the step that was asked for.
 */
function replay(entities: EntityMap, ops: readonly Op[], seen: readonly TableBlock[] = []) {
  const free = uncontestedOps(entities, ops, seen);
  return { free, entities: applyTransactions(entities, [transactionOf(free)]) };
}

/**
 * Gives the rows, their heights, the styles and the lower edge. Heights are joined without blanks,
 * so they need to be single digits: 1, 1, 2, 3, 4 reads "11234". Keys are sorted because their
 * order in the record means nothing. Of a style only boldness shows, and column widths are left
 * out.
 */
function read({ t }: EntityMap): readonly unknown[] {
  const { cells, sizes, cellStyles = {}, frame } = t as TableBlock;
  const rows = cells.map((row) => row.map((text) => text || ".").join("")).join(" ");
  const styles = Object.entries(cellStyles).map(([key, { fontWeight }]) => (fontWeight ? `${key} bold` : key));
  return [rows, sizes?.rows.join(""), styles.sort().join("; "), frame.yEnd];
}

const writing =
  (row: number, text: string): Change =>
  (now) => ({ ...now, cells: now.cells.with(row, [text, ...(now.cells[row] ?? []).slice(1)] as never) });
/**
 * Keeps what the cell's style already holds, and adds to it.
 */
const styling =
  (key: CellKey): Change =>
  (now) => ({ ...now, cellStyles: { ...now.cellStyles, [key]: { ...now.cellStyles?.[key], fontWeight: 700 } } });
/** One row takes more room, and the table stands further down. */
const growing =
  (row: number): Change =>
  ({ sizes, frame, ...now }) => ({
    ...now,
    sizes: sizes && { ...sizes, rows: sizes.rows.with(row, 9) },
    frame: { ...frame, yStart: 5, yEnd: frame.yEnd + 14 - (sizes?.rows[row] ?? 0) },
  });

/**
 * From left to right: a later change addresses the rows and columns that the earlier ones have
 * left.
 */
const both =
  (...changes: readonly Change[]): Change =>
  (now) =>
    changes.reduce((changed, change) => change(changed), now);

// Each case has my change, theirs on top of it, and what undo of mine should give. In the first,
// deleting CD leaves heights 1, 3, 4, and their new row makes them 1, 1, 3, 4. Undo puts CD back
// with its 2, so the lower edge is at 11, and the style of "1,0" is now at "2,0". Where theirs
// ignores its argument, they have put the whole table back themselves.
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
    "a deleted row, in a table that another has moved, and written larger",
    (now) => deleteLines(now, "row", [1]),
    both(writing(1, "X"), growing(1)),
    ["AB CD XF GH", "1294", "1,0", 21],
  ],
  [
    "not a deleted row that has come back with what another was writing in it",
    (now) => deleteLines(now, "row", [1]),
    () => writing(1, "X")(table),
    ["AB XD EF GH", "1234", "1,0", 10],
  ],
  [
    "not a deleted column that has come back so",
    (now) => deleteLines(now, "column", [1]),
    () => writing(1, "X")(table),
    ["AB XD EF GH", "1234", "1,0", 10],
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
    both((now) => insertLines(now, "row", 5), writing(1, "X")),
    ["AB X. CD EF GH ..", "112344", "2,0", 15],
  ],
  [
    "a moved row, beside another's new one",
    (now) => moveLines(now, "row", [1], 1),
    (now) => insertLines(now, "row", 4),
    ["AB CD EF GH ..", "12344", "1,0", 14],
  ],
  [
    "words, below another's new row",
    writing(1, "X"),
    (now) => insertLines(now, "row", 0),
    [".. AB CD EF GH", "11234", "2,0", 11],
  ],
  ["not words that another has replaced", writing(1, "X"), writing(1, "Y"), ["AB YD EF GH", "1234", "1,0", 10]],
  [
    "not the room alone for words whose column another has deleted",
    both(writing(1, "X"), growing(1)),
    (now) => deleteLines(now, "column", [0]),
    ["B D F H", "1934", "", 22],
  ],
  [
    "a cell's style, below another's new row",
    styling("2,1"),
    both((now) => insertLines(now, "row", 0), styling("0,0")),
    [".. AB CD EF GH", "11234", "0,0 bold; 2,0", 11],
  ],
  [
    "a cell's style, beside another's in the same cell",
    styling("3,1"),
    (now) => ({ ...now, cellStyles: { ...now.cellStyles, "3,1": { fontWeight: 700, fontSize: 12 } } }),
    ["AB CD EF GH", "1234", "1,0; 3,1", 10],
  ],
  [
    "a row's height, below another's new row",
    growing(2),
    (now) => insertLines(now, "row", 0),
    [".. AB CD EF GH", "11234", "2,0", 11],
  ],
])("undoes and redoes in a table that somebody has changed since: %s", (_, mine, theirs, expected) => {
  const now = entityMap(theirs(mine(table)));
  const undone = replay(now, invertOps(stepTo(mine(table))));
  expect(read(undone.entities)).toEqual(expected);
  // Redo must lead back to the table as it was before undo, with their change still in it. Where
  // undo had to leave all as it was, this holds as well.
  expect(read(replay(undone.entities, invertOps(undone.free)).entities)).toEqual(read(now));
});

it.each([
  ["not when it has come back with more of the only words in it", "Four people", 4],
  ["not when it has come back with fewer of them", "Fo", 4],
  ["beside another's new one", "Five", 5],
])("brings a deleted row back by undo: %s", (_, words, rows) => {
  // The second cell is blank so that the word is all that stands in the row. With the D still
  // there, one of two cells would match, which is enough to take "Five" for the deleted row.
  const row = (text: string) => writing(1, text)({ ...table, cells: table.cells.with(1, ["", ""]) });
  // The step leads from the table with "Four" to the one without that row, so its inverse brings
  // the row in. The table of now already has four rows, and a fifth means that both stand side by
  // side.
  const step = stepTo(deleteLines(row("Four"), "row", [1]), row("Four"));
  const { entities } = replay(entityMap(row(words)), invertOps(step));
  expect((entities.t as TableBlock).cells).toHaveLength(rows);
});

it.each<[string, Change, string]>([
  ["taken theirs back", (now) => deleteLines(now, "row", [1]), "AB CD EF GH"],
  ["written in the upper one", writing(1, "X"), "AB X. CD EF GH"],
  ["written in the lower one", writing(2, "X"), "AB X. CD EF GH"],
])("takes one of two new rows away by undo when a colleague has %s", (_, theirs, expected) => {
  // Two blank rows lie at 1 and 2 afterwards, and nothing in their cells tells them apart.
  const start = insertLines(table, "row", 1);
  const mine = growing(0)(insertLines(start, "row", 1));
  const now = entityMap(theirs(mine));
  // From `start`, since only the second of the new rows belongs to the step. It also makes the
  // first row higher, but undo of that alone won't do: a blank row has to go with it.
  const undone = replay(now, invertOps(stepTo(mine, start)));
  expect(read(undone.entities)[0]).toBe(expected);
  expect(read(replay(undone.entities, invertOps(undone.free)).entities)).toEqual(read(now));
});

it("brings a column back with what it held in a row that a colleague has brought back before it", () => {
  const start = styling("1,1")(table);
  const [withoutRow, withoutColumn] = [deleteLines(start, "row", [1]), deleteLines(start, "column", [1])];
  // My step deletes the column while the row is already gone, so its ops never held the D where
  // the two cross. The table of now has the row but not the column, and lacks it as well. Only
  // `start`, given as seen earlier, still has the letter and its bold style.
  const step = stepTo(deleteLines(withoutRow, "column", [1]), withoutRow);
  const { entities } = replay(entityMap(withoutColumn), invertOps(step), [start]);
  expect(read(entities)).toEqual(read(entityMap(start)));
});
