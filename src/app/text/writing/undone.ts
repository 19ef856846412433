// What is undone in an open text is redone there, and by the presentation's own history once the text is closed.
import { historyOf } from "app/documents/undo/history";
import type { HistoryStacks, TransactionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { textEditors, updateTextEditors } from "app/text/editor/db";
import { newestStep } from "app/text/writing/steps";
import { isEqual } from "lib/equal";
import { Draft } from "model/entities/apply";
import type { Op } from "model/types";

type RedoStack = HistoryStacks["redoStack"];

/** Taken before the undo: storing its result empties the redo stack, as any change does. */
export interface BeforeUndo {
  /** What is written joins it. */
  readonly step: TransactionEntry;
  /** What its ops had led to. */
  readonly values: readonly unknown[];
  readonly redoStack: RedoStack;
}

const valuesOf = ({ document }: AppState, { ops }: TransactionEntry): readonly unknown[] => {
  const draft = new Draft(document?.entities ?? {});
  return ops.map((op) => draft.valueFor(op));
};

export const redoStackOf = (state: AppState): RedoStack => historyOf(state, state.document?.id ?? "").redoStack;

/** Nothing when something else was done since the text was written. */
export function beforeUndo(state: AppState): BeforeUndo | undefined {
  const { openStep: step } = textEditors(state);
  if (!step || step.action || step !== newestStep(state)) return undefined;
  return { step, values: valuesOf(state, step), redoStack: redoStackOf(state) };
}

export function isUndoneInText(state: AppState): boolean {
  const next = redoStackOf(state).at(-1);
  return next !== undefined && textEditors(state).undoneSteps?.includes(next) === true;
}

export function withRedoStack(state: AppState, redoStack: RedoStack): AppState {
  const documentId = state.document?.id ?? "";
  const stacks = { ...historyOf(state, documentId), redoStack };
  return { ...state, histories: { ...state.histories, [documentId]: stacks } };
}

/** One step of redo for each undo. */
export function keepUndone(state: AppState, { step, values, redoStack }: BeforeUndo): AppState {
  const now = valuesOf(state, step);
  const ops = step.ops.flatMap(({ op, entity, attribute }, index): readonly Op[] => {
    const [oldValue, value] = [now[index], values[index]];
    return op !== "set" || isEqual(oldValue, value) ? [] : [{ op, entity, attribute, oldValue, value }];
  });
  if (ops.length === 0) return withRedoStack(state, redoStack);
  const undone = { ...step, ops };
  const { undoneSteps = [] } = textEditors(state);
  const known = undoneSteps.filter((one) => redoStack.includes(one));
  return updateTextEditors(withRedoStack(state, [...redoStack, undone]), { undoneSteps: [...known, undone] });
}
