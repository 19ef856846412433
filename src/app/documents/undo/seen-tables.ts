// Tables as they were before colleagues changed their rows or columns here: one that undo brings back finds its place by
// them.
import { blocksById, blocksIn } from "app/editor/operations/edit";
import { changesLines } from "model/table/follow";
import type { ResolvedSlide, TableBlock } from "model/types";

const MOST_SEEN = 50;
/** The latest last. */
export const seenTables: TableBlock[] = [];

export function rememberTables(before: ResolvedSlide, after: ResolvedSlide): void {
  const now = blocksById(after.children);
  for (const table of blocksIn(before.children)) {
    const later = now[table.id];
    if (table.type === "table" && later?.type === "table" && changesLines(table.cells, later.cells))
      seenTables.push(table);
  }
  if (seenTables.length > MOST_SEEN) seenTables.shift();
}
