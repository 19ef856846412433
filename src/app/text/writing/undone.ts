// What is undone in an open text is redone there, and by the presentation's own history once the text is closed.
import { historyOf } from "app/documents/undo/history";
import type { HistoryEntry, HistoryStacks } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { textEditors, updateTextEditors } from "app/text/editor/db";
import { joinOps, newestStep } from "app/text/writing/steps";
import { invertOps } from "model/entities/inverse";
import type { Op } from "model/types";

/** As it was before an undo or redo in the text. Storing its result empties the redo stack, as any change does. */
export interface BeforeReplay extends Pick<HistoryStacks, "redoStack"> {
  /** Only when the result will join it. */
  readonly openStep?: HistoryEntry;
}

export function beforeReplay(state: AppState): BeforeReplay {
  const { redoStack } = historyOf(state, state.document?.id ?? "");
  const { openStep } = textEditors(state);
  return { redoStack, ...(openStep === newestStep(state) && { openStep }) };
}

/** The next redo is the open text's; elsewhere the presentation's history has something newer, or has redone it itself. */
export function isRedoneInText(state: AppState): boolean {
  return beforeReplay(state).redoStack.at(-1) === textEditors(state).undoneStep;
}

const opsOf = (entry: HistoryEntry | undefined): readonly Op[] => (entry && !entry.action ? entry.ops : []);

/** All that is undone in one text is one step of redo. Nothing can be kept when a colleague has written meanwhile. */
export function keepUndone(state: AppState, before: BeforeReplay): AppState {
  const { openStep, undoneStep } = textEditors(state);
  const step = before.openStep ?? openStep;
  if (!step || step.action) return state;
  const known = before.redoStack.at(-1) === undoneStep ? undoneStep : undefined;
  const back = joinOps(invertOps(opsOf(openStep)), opsOf(before.openStep));
  const ops = back && joinOps(back, opsOf(known));
  if (!ops) return updateTextEditors(state, { undoneStep: undefined });
  const undone = ops.length > 0 ? { ...step, ops } : undefined;
  const others = known ? before.redoStack.slice(0, -1) : before.redoStack;
  const stacks = { ...historyOf(state, step.documentId), redoStack: undone ? [...others, undone] : others };
  const histories = { ...state.histories, [step.documentId]: stacks };
  return updateTextEditors({ ...state, histories }, { undoneStep: undone });
}
