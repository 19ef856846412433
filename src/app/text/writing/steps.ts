// Writing is stored every few keys, and undone as a whole.
import { historyOf } from "app/documents/undo/history";
import type { HistoryEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { textEditors, updateTextEditors } from "app/text/editor/db";
import { isEqual } from "lib/equal";
import type { Op, SetOp } from "model/types";

export function newestStep(state: AppState): HistoryEntry | undefined {
  return state.document && historyOf(state, state.document.id).undoStack.at(-1);
}

/** Nothing when somebody else wrote in between: undoing both at once would take their words too. */
export function joinOps(earlier: readonly Op[], later: readonly Op[]): readonly Op[] | undefined {
  const joined = new Map<string, SetOp>();
  for (const op of [...earlier, ...later]) {
    if (op.op !== "set") return undefined;
    const key = `${op.entity} ${op.attribute}`;
    const first = joined.get(key);
    if (first && !isEqual(first.value, op.oldValue)) return undefined;
    joined.set(key, first ? { ...op, oldValue: first.oldValue } : op);
  }
  return [...joined.values()].filter((op) => !isEqual(op.value, op.oldValue));
}

/** Makes the step that a save has added after `before` the open one, or a part of it. */
export function joinOpenStep(state: AppState, before: HistoryEntry | undefined): AppState {
  const added = newestStep(state);
  if (!added || added === before || added.action) return state;
  const open = before && !before.action && before === textEditors(state).openStep ? before : undefined;
  const ops = open && joinOps(open.ops, added.ops);
  if (!ops) return updateTextEditors(state, { openStep: added });
  const stacks = historyOf(state, added.documentId);
  const joined = ops.length > 0 ? [{ ...open, ops }] : [];
  const undoStack = [...stacks.undoStack.slice(0, -2), ...joined];
  const histories = { ...state.histories, [added.documentId]: { ...stacks, undoStack } };
  return updateTextEditors({ ...state, histories }, { openStep: joined[0] });
}
