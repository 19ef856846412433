// Tables as they were before colleagues changed their rows or columns here: one that undo brings back finds its place by
// them.
import { blocksById, blocksIn } from "app/editor/operations/edit";
import { changesLines, isCells } from "model/table/follow";
import type { ResolvedSlide, TableBlock, Transaction } from "model/types";

const MOST_SEEN = 50;
/** The latest last. */
export const seenTables: TableBlock[] = [];

/** As the others had it, who may not have known yet of what was changed here. */
const asOthersHadIt = (table: TableBlock, others: readonly Transaction[]): readonly TableBlock[] =>
  others
    .flatMap(({ ops }) => ops)
    .flatMap((op) => {
      if (op.op !== "set" || op.entity !== table.id || op.attribute !== "cells") return [];
      return isCells(op.value) && changesLines(op.oldValue, op.value) ? [{ ...table, cells: op.value }] : [];
    });

export function rememberTables(before: ResolvedSlide, after: ResolvedSlide, others: readonly Transaction[]): void {
  const now = blocksById(after.children);
  for (const table of blocksIn(before.children)) {
    const later = now[table.id];
    if (table.type === "table" && later?.type === "table" && changesLines(table.cells, later.cells))
      seenTables.push(...asOthersHadIt(table, others), table);
  }
  seenTables.splice(0, seenTables.length - MOST_SEEN);
}
