// What is undone in an open text is redone there, and by the presentation's own history once the text is closed.
import { showTransaction } from "app/documents/entities/core";
import { historyOf, withHistory } from "app/documents/undo/history";
import type { HistoryStacks, TransactionEntry } from "app/documents/undo/types";
import { blocksIn, isText, slideHolding } from "app/editor/operations/edit";
import { isMisfit } from "app/editor/operations/refit";
import type { AppState } from "app/state";
import { textEditors, updateTextEditors } from "app/text/editor/db";
import { isOpenStep, isRoom, newestStep, opsBetween, withoutUndone } from "app/text/writing/steps";
import { Draft } from "model/entities/apply";
import { invertMeta, invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import { buildTransaction } from "model/entities/transactions";
import type { EntityId, EntityMap, Op, Transaction } from "model/types";

type RedoStack = HistoryStacks["redoStack"];

/** Taken before the undo: storing its result empties the redo stack, as any change does. */
export interface BeforeUndo {
  /** What is written joins it. */
  readonly step: TransactionEntry;
  /** What it had led to. */
  readonly entities: EntityMap;
  readonly redoStack: RedoStack;
}

const entitiesOf = ({ document }: AppState): EntityMap => document?.entities ?? {};

export const redoStackOf = (state: AppState): RedoStack => historyOf(state, state.document?.id ?? "").redoStack;

export function isUndoneInText(state: AppState): boolean {
  const next = redoStackOf(state).at(-1);
  return next !== undefined && textEditors(state).undoneSteps?.includes(next) === true;
}

/** Nothing when something else was done since the text was written, or last undone there. */
export function beforeUndo(state: AppState): BeforeUndo | undefined {
  const newest = newestStep(state);
  const { openStep, activeId } = textEditors(state);
  // A size may have been chosen for the whole text between two words.
  const isInText = !newest?.action && newest?.ops.some(({ entity }) => entity === activeId);
  const emptied = openStep?.ops.length === 0 && !isInText && isUndoneInText(state) ? openStep : undefined;
  const step = isOpenStep(state, newest) ? newest : emptied;
  return step && { step, entities: entitiesOf(state), redoStack: redoStackOf(state) };
}

export function withRedoStack(state: AppState, redoStack: RedoStack): AppState {
  const documentId = state.document?.id ?? "";
  return withHistory(state, documentId, { ...historyOf(state, documentId), redoStack });
}

interface Undone {
  readonly state: AppState;
  readonly transaction?: Transaction;
}

/** Whether words would have another room than they need: a colleague may have written in the same text. */
function hasMisfit(state: AppState, ids: readonly EntityId[]): boolean {
  const slide = slideHolding(state, ids);
  return blocksIn(slide?.children ?? []).some(
    (block) => isText(block) && ids.includes(block.id) && slide !== undefined && isMisfit(block, slide.theme),
  );
}

/** Once the words are gone, what had only made way for them goes back too, and is no step of its own. */
function withoutRoom(state: AppState): Undone {
  const step = newestStep(state);
  if (!isOpenStep(state, step) || !step.ops.every(isRoom)) return { state };
  const { documentId, meta } = step;
  const entities = entitiesOf(state);
  const { undoStack, redoStack } = historyOf(state, documentId);
  const shorter = withHistory(state, documentId, { undoStack: undoStack.slice(0, -1), redoStack });
  const rest = updateTextEditors(shorter, { openStep: { ...step, ops: [] } });
  const ops = uncontestedOps(entities, invertOps(step.ops));
  if (ops.length === 0) return { state: rest };
  const transaction = buildTransaction(state.sources, { documentId, ops, meta: invertMeta(meta), entities });
  const shown = showTransaction(rest, transaction);
  return hasMisfit(
    shown,
    ops.map(({ entity }) => entity),
  )
    ? { state: rest }
    : { state: shown, transaction };
}

export function undoneInText(saved: AppState, before: BeforeUndo): Undone {
  const { state, transaction } = withoutRoom(withoutUndone(saved, before.step));
  return { state: keepUndone(state, before, textEditors(saved).openStep?.ops), transaction };
}

/** One step of redo for each undo. */
function keepUndone(state: AppState, { step, entities, redoStack }: BeforeUndo, saved: readonly Op[] = []): AppState {
  const { openStep } = textEditors(state);
  // What the step had changed and put back is in its ops only now.
  const touched = [...step.ops, ...saved, ...(openStep?.ops ?? [])];
  const ops = opsBetween(new Draft(entitiesOf(state)), new Draft(entities), touched);
  if (ops.length === 0) return withRedoStack(state, redoStack);
  const undone = { ...step, ops };
  const { undoneSteps = [] } = textEditors(state);
  const known = undoneSteps.filter((one) => redoStack.includes(one));
  return updateTextEditors(withRedoStack(state, [...redoStack, undone]), { undoneSteps: [...known, undone] });
}
