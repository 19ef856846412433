// @vitest-environment happy-dom
import "app/data/table/losses";
import { openTable, withEdit } from "app/data/table/db";
import { block, heard, openEditor, run } from "app/editor/operations/fixtures";
import { id } from "model/entities/fixtures";
import type { CellAddress, Entity, RichTextHtml, TableBlock } from "model/types";
import { getState, setState } from "store/state";
import { expect, test } from "vitest";

const TABLE = 10;
const cellsOf = (...rows: readonly string[]) =>
  rows.map((row) => row.split(" ").map((word): RichTextHtml => `<p>${word}</p>` as RichTextHtml));
const before = cellsOf("Stop Seat", "Brack 19", "Inch 36");
/**
 * "Inchmore" is the one text that `before` lacks, so no other can be reported. "36" goes with the
 * same row but was there already.
 */
const written = cellsOf("Stop Seat", "Brack 19", "Inchmore 36");

// The message depends on the changed text and not on the deletion: without the "Brack" row,
// "Inchmore" survives in the row above and nothing is said.
test.each<[what: string, next: TableBlock["cells"], editing: CellAddress | undefined, said: boolean]>([
  ["the row", cellsOf("Stop Seat", "Brack 19"), undefined, true],
  ["the column", cellsOf("Seat", "19", "36"), undefined, true],
  ["another row", cellsOf("Stop Seat", "Inchmore 36"), undefined, false],
  ["the row that is still written in", cellsOf("Stop Seat", "Brack 19"), [2, 0], false],
])("when somebody else deletes %s", async (_, cells, editing, said) => {
  const table = block(TABLE, [200, 200, 900, 400], { type: "table", cells: written });
  openEditor([table]);
  const open = openTable(getState(), id(TABLE));
  // The edited cell is in the lost row, which is enough to keep the message back.
  if (open && editing) setState(withEdit(open, { selected: [editing], editing }));
  const change = { op: "set", entity: id(TABLE), attribute: "cells", value: written, oldValue: before } as const;
  // The open table still has the `written` cells, and the event brings the table without them; the
  // loss is found by comparing the two.
  await run(["table/tell-losses", { [id(TABLE)]: { ...table, cells } as Entity }, [change]]);
  expect(heard).toEqual(
    said ? [["alerts/show", expect.objectContaining({ message: expect.stringContaining("“Inchmore”") })]] : [],
  );
});
