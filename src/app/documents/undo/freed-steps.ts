/*
 * Weighs refused steps against the document before and after others' changes, and moves those that
 * only the new entities let be undone from the redo stack to the undo stack; the document itself
 * isn't changed here.
 */
import { historyOf, withHistory } from "app/documents/undo/history";
import { freeOps, isGone, type Opened } from "app/documents/undo/obstacles";
import type { HistoryEntry, TransactionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { invertOps } from "model/entities/inverse";
import type { EntityMap } from "model/types";

function canBeUndone(db: Opened, entry: TransactionEntry): boolean {
  const back = invertOps(entry.ops);
  // One free op is enough, since undo also goes ahead with part of a step.
  return !isGone(db, entry, back) && freeOps(db.document?.entities ?? {}, entry, back).length > 0;
}

/** Once a colleague has taken back what had kept a step from being undone, it is the next one to undo. */
export function withFreedSteps(state: AppState, entities: EntityMap): AppState {
  const { document } = state;
  if (!document) return state;
  const after = { document: { ...document, entities } };
  const isFreed = (entry: HistoryEntry): entry is TransactionEntry =>
    !entry.action && entry.refused === true && !canBeUndone(state, entry) && canBeUndone(after, entry);
  const { undoStack, redoStack } = historyOf(state, document.id);
  const freed = redoStack.filter(isFreed);
  if (freed.length === 0) return state;
  // Undo took the newest step first, so the order is turned round: C, then B refused leaves [C,
  // B], which returns as [B, C], and C is undone first.
  return withHistory(state, document.id, {
    undoStack: [...undoStack, ...freed.toReversed().map((entry) => ({ ...entry, refused: false }))],
    redoStack: redoStack.filter((entry) => !freed.some((one) => one === entry)),
  });
}
