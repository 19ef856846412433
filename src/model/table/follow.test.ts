import { applyTransactions } from "model/entities/apply";
import { cellFollower } from "model/table/follow";
import type { EntityMap, TableBlock, Transaction } from "model/types";
import { expect, it } from "vitest";

/** Rows with blanks between them, a letter for each cell; "." is an empty one. */
const cells = (text: string) =>
  text.split(" ").map((row) => [...row].map((one) => one.replace(".", ""))) as TableBlock["cells"];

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
])("follows the cell [1 1] through %s", (_, before, after, address) => {
  expect(cellFollower(cells(before), cells(after))([1, 1])).toEqual(address);
});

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
  const change = (text: string) =>
    ({
      ops: [{ op: "set", entity: "t", attribute: "cells", oldValue: base, value: cells(text) }],
    }) as unknown as Transaction;
  const entities = applyTransactions({ t: { cells: base } } as unknown as EntityMap, [change(earlier), change(later)]);
  expect(entities.t).toEqual({ cells: cells(merged) });
});
