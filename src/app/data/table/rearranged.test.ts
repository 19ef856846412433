/*
 * Checks that colours remembered for another style follow their cells when rows are moved.
 */
import { rearranged } from "app/data/table/rearranged";
import { moveLines, newTable } from "model/table/core";
import type { TableBlock } from "model/types";
import { expect, it } from "vitest";

it("takes the colours that cells had in another style along with the cells", () => {
  const former = { theme: "light", name: "cellStyles", own: { "1,0": { textColor: "red" } }, given: { "1,0": {} } };
  const table = {
    ...newTable({ rows: 3, columns: 1 }),
    frame: { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 },
    formerColors: [former],
  } as unknown as TableBlock;
  // Row 1 moves down by one, so the key "1,0" becomes "2,0" in both `own` and `given`, even where
  // the entry is empty.
  expect(rearranged(table, (one) => moveLines(one, "row", [1], 1)).formerColors).toEqual([
    { ...former, own: { "2,0": { textColor: "red" } }, given: { "2,0": {} } },
  ]);
});
