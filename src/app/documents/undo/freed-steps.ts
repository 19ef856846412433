import { historyOf, withHistory } from "app/documents/undo/history";
import { seenTables } from "app/documents/undo/seen-tables";
import type { AppState } from "app/state";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import type { EntityMap, Op } from "model/types";

const canBeUndone = (entities: EntityMap, ops: readonly Op[]) =>
  uncontestedOps(entities, invertOps(ops), seenTables).length > 0;

/** Once a colleague has taken back what had kept a step from being undone, it is the next one to undo. */
export function withFreedSteps(state: AppState, entities: EntityMap): AppState {
  const { id = "", entities: before = {} } = state.document ?? {};
  const { undoStack, redoStack } = historyOf(state, id);
  const freed = redoStack.filter(
    (entry) => !entry.action && entry.refused && !canBeUndone(before, entry.ops) && canBeUndone(entities, entry.ops),
  );
  if (freed.length === 0) return state;
  return withHistory(state, id, {
    undoStack: [...undoStack, ...freed.toReversed()],
    redoStack: redoStack.filter((entry) => !freed.includes(entry)),
  });
}
