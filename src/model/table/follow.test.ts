/*
 * Checks that cells can be traced from one state of a table to another by their text alone, and
 * that two changes made from the same state are merged instead of the last one winning. Tables are
 * written as short strings, so each case shows its rows side by side. Fixed cases follow one cell,
 * random ones compare every cell with where its letter went, and the last group sends pairs of
 * changes through the entity store's own way of applying them.
 */
import { applyTransactions } from "model/entities/apply";
import { type Axis, deleteLines, insertLines, moveLines } from "model/table/core";
import { cellFollower } from "model/table/follow";
import type { EntityMap, TableBlock, Transaction } from "model/types";
import { seededRandom } from "tests/sync/random";
import { expect, it } from "vitest";

/** Rows with blanks between them, a letter for each cell; "." is an empty one. */
const cells = (text: string) =>
  text.split(" ").map((row) => [...row].map((one) => one.replace(".", ""))) as TableBlock["cells"];

// Each case has a name, the table before and after, and the new address as row and column from
// zero, or undefined when the cell is gone. In "ab cd" the cell [1 1] is d; with a blank row on
// top it is at [2, 1]. A blank row may be found again as a blank one further down, but "cd" must
// not be taken for the blank row that ends "ab ef gh ..", as the rows known before each differ in
// number.
it.each([
  ["a row added above", "ab cd", ".. ab cd", [2, 1]],
  ["a row added below", "ab cd", "ab cd ..", [1, 1]],
  ["a column deleted before it", "ab cd", "b d", [1, 0]],
  ["its row moved", "ab cd ef", "cd ab ef", [0, 1]],
  ["its empty row moved", "ab .. ef", "ab ef ..", [2, 1]],
  ["its row moved, and other words in it", "ab cd ef", "xd ab ef", [0, 1]],
  ["other words in its row", "ab cd cd", "ab xd cd", [1, 1]],
  ["a row, a column and words at once", "ab cd", "... .ab xcd", [2, 2]],
  ["a row replaced by one further down", "ab cd ef gh", "ab ef gh ..", undefined],
  ["the row above replaced by one further down", "ab cd ef gh", "cd ef gh ..", [0, 1]],
  ["an empty row among filled ones deleted", "ab .. ef", "ab ef", undefined],
  ["its row deleted", "ab cd ef", "ab ef", undefined],
  ["a row added, and a column with equal words moved past it", "1yn 2nn 3yy", "1ny ... 2nn 3yy", [2, 2]],
  ["a row added to a half empty table, and a column moved past it", "a. .d e.", ".a .. d. .e", [2, 0]],
])("follows the cell [1 1] through %s", (_, before, after, address) => {
  expect(cellFollower(cells(before), cells(after))([1, 1])).toEqual(address);
});

it("follows every cell through rows and columns that come, go and move together", () => {
  const random = seededRandom(1);
  const changes: readonly ((table: TableBlock, axis: Axis, index: number) => TableBlock)[] = [
    insertLines,
    (table, axis, index) => deleteLines(table, axis, [index]),
    (table, axis, index) => moveLines(table, axis, [index], 1),
  ];
  // Twelve different letters, so a letter alone tells which cell it was. With a repeated one the
  // check below could not tell a right address from a wrong one.
  const before = cells("abcd efgh ijkl");
  for (let round = 0; round < 500; round++) {
    let after = { cells: before, frame: {} } as TableBlock;
    for (let steps = 1 + random.below(4); steps > 0; steps--)
      after = random.pick(changes)?.(after, random.pick(["row", "column"]) ?? "row", random.below(3)) ?? after;
    const follow = cellFollower(before, after.cells);
    const found = before.map((line, row) =>
      line.map((_, column) => {
        // A cell that is gone gets -1 for both, which no array has, and so reads as "".
        const [r = -1, c = -1] = follow([row, column]) ?? [];
        return after.cells[r]?.[c] ?? "";
      }),
    );
    const kept = new Set(after.cells.flat());
    // A letter that is still somewhere must be found at the followed address. For a deleted one ""
    // is expected, which an address of an empty cell would give too.
    expect(found).toEqual(before.map((line) => line.map((text) => (kept.has(text) ? text : ""))));
  }
});

// Both changes start from "ab cd"; the last string is what must come of them. Rows added by both
// stay, the earlier one's above: "x." and "y." give "ab cd x. y.". A deleted row stays deleted,
// even if the other change wrote in it.
it.each([
  ["words in two cells", "xb cd", "ab cy", "xb cy"],
  ["a new row, then words", ".. ab cd", "ab cy", ".. ab cy"],
  ["words, then a new column", "ab cy", ".ab .cd", ".ab .cy"],
  ["a new row, then a new column", "ab .. cd", "axb cyd", "axb ... cyd"],
  ["moved rows, then words", "cd ab", "ab cy", "cy ab"],
  ["a new row with words, then a new row", "ab cd x.", "ab cd ..", "ab cd x. .."],
  ["a new row with words, then one above it", "ab .x cd", ".. ab cd", ".. ab .x cd"],
  ["two rows with words", "ab cd x.", "ab cd y.", "ab cd x. y."],
  ["a new column with words, then a new column", "axb c.d", "ab. cd.", "axb. c.d."],
  ["a new row with words, then a new column", "ab x. cd", "a.b c.d", "a.b x.. c.d"],
  ["a new row and column with words, then a new row", "ab. cd. ..x", "ab cd ..", "ab. cd. ..x ..."],
  ["a new row each", "ab cd ..", "ab cd ..", "ab cd .. .."],
  ["a row replaced by one further down, then words", "cd ..", "ab cy", "cy .."],
  ["a row replaced by one further down, then a new row", "cd ..", "ab cd ..", "cd .. .."],
  ["a moved row, then a new one", "cd ab", "ab .. cd", "cd ab .."],
  ["a deleted row, then words in it", "ab", "ab cy", "ab"],
  ["a cleared cell, then words", ".b cd", "ab cy", ".b cy"],
])("keeps both of two changes made at one moment: %s", (_, earlier, later, merged) => {
  const base = cells("ab cd");
  // Both changes name the same old value, so the later one knows nothing of the earlier. Merely
  // setting its value would lose the x of "xb cd".
  const change = (text: string) =>
    ({
      ops: [{ op: "set", entity: "t", attribute: "cells", oldValue: base, value: cells(text) }],
    }) as unknown as Transaction;
  const entities = applyTransactions({ t: { cells: base } } as unknown as EntityMap, [change(earlier), change(later)]);
  expect(entities.t).toEqual({ cells: cells(merged) });
});
