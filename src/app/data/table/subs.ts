/*
 * Derives what the views show of a table's selection. The stored edit state is matched to the
 * block's present cells first, and the styles and formats are then read for the cells selected in
 * that result.
 */
import { cellLook } from "app/data/table/cells";
import { followEdit, restingTable } from "app/data/table/db";
import { commonValue } from "app/editor/operations/attributes";
import { cellStyle, soundTable } from "model/table/core";
import type { BlockId, TableBlock } from "model/types";
import { type Read, regSub } from "store/subs";

function tableOf(read: Read, id: BlockId): TableBlock | undefined {
  const block = read("editor/block", id);
  return block?.kind === "block" && block.type === "table" ? soundTable(block) : undefined;
}

regSub("table/edit-state", ({ read, select }, id) => {
  const state = read("editor/block-state", id);
  if (!state) return restingTable;
  const [table, stored, border] = [tableOf(read, id), select((db) => db.tableEdit), select((db) => db.tableBorder)];
  // Another table's edit state must not show here, but the highlighted border is passed on all the
  // same.
  if (!table || stored?.id !== id || (state !== "cells" && state !== "editing")) return { ...restingTable, border };
  const edit = followEdit(stored, table.cells);
  // The stored state may still name a cell being edited when the block is merely in "cells"; it is
  // hidden then.
  return { ...edit, border, editing: state === "editing" ? edit.editing : undefined };
});

regSub("table/cell-style", ({ read }, id) => {
  const table = tableOf(read, id) ?? {};
  const styles = read("table/edit-state", id).selected.map((cell) => cellStyle(table, cell) ?? {});
  // With no cell selected there are no keys, and the result is an empty object.
  const keys = Object.keys(styles[0] ?? {}) as (keyof (typeof styles)[number])[];
  return Object.fromEntries(keys.map((key) => [key, commonValue(styles, (style) => style[key])]));
});

regSub("table/cell-formats", ({ read }, id) => {
  const [table, theme] = [tableOf(read, id), read("design-panel/theme")];
  return table ? read("table/edit-state", id).selected.map((cell) => cellLook(table, cell, theme).text) : [];
});

// Measures stored for another table give undefined.
regSub("table/measures", ({ select }, id) =>
  select((db) => (db.tableMeasures?.id === id ? db.tableMeasures.measures : undefined)),
);
