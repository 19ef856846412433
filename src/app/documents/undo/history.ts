import { newOrders } from "app/documents/undo/list-orders";
import type { HistoryEntry, HistoryStacks, Places, TransactionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { changedLike } from "lib/geometry";
import type { FormatsByChart } from "model/entities/chart-replay";
import { isDeletion } from "model/entities/inverse";
import type { DocumentId, EdgeRect, EntityId, Op, SlideId, Transaction } from "model/types";
import type { AppEvent } from "store/registry";

const MAX_UNDO_STEPS = 1000;
const EMPTY: HistoryStacks = { undoStack: [], redoStack: [] };

export function historyOf(state: AppState, documentId: DocumentId): HistoryStacks {
  return state.histories[documentId] ?? EMPTY;
}

export function withHistory(state: AppState, documentId: DocumentId, stacks: HistoryStacks): AppState {
  return { ...state, histories: { ...state.histories, [documentId]: stacks } };
}

function placesOn({ document }: AppState, slideId: SlideId | undefined, deleted: readonly EntityId[]): Places {
  const { [slideId ?? ""]: slide, ...entities } = document?.entities ?? {};
  const ids = slide?.kind === "slide" ? slide.children : [];
  return Object.fromEntries(
    [...ids, ...deleted].flatMap((id) => {
      const child = entities[id];
      return child && "frame" in child ? [[id, child.frame]] : [];
    }),
  );
}

export const formatsIn = ({ document }: AppState, ops: readonly Op[]): FormatsByChart =>
  Object.fromEntries(
    ops.flatMap(({ entity: id, attribute }) => {
      const chart = attribute === "data" && document?.entities[id];
      return chart && "formats" in chart ? [[id, chart.formats]] : [];
    }),
  );

const deletedBy = ({ ops }: Transaction): readonly EntityId[] =>
  ops.flatMap((op) => (op.attribute === "children" && isDeletion(op) ? op.value : []));

/** The selection to come back to is the one from before the gesture that made the change. */
export function recordHistory(
  state: AppState,
  transaction: Transaction & { readonly originEvent: AppEvent },
): AppState {
  const { documentId } = transaction;
  const editor = state.editors[documentId];
  const selection = editor?.selectionBefore ?? editor?.selection;
  const deleted = deletedBy(transaction);
  const currentSlideId = transaction.meta.onSlide ?? editor?.currentSlideId;
  const slide = state.document?.entities[currentSlideId ?? ""];
  const context = {
    currentSlideId,
    children: slide?.kind === "slide" ? slide.children : undefined,
    selectedSlideIds: editor?.selectedSlideIds ?? new Set(),
    blockSelection: selection?.blocks ?? [],
    groupSelection: selection?.groups ?? [],
    orders: newOrders(state, transaction),
    formats: formatsIn(state, transaction.ops),
    ...(deleted.length > 0 && { places: placesOn(state, editor?.currentSlideId, deleted) }),
  };
  const undoStack = [...historyOf(state, documentId).undoStack.slice(1 - MAX_UNDO_STEPS), { ...transaction, context }];
  const recorded = withHistory(state, documentId, { undoStack, redoStack: [] });
  // A change that arrives in the middle of a gesture is not its end.
  if (!editor?.selectionBefore || editor.gesture) return recorded;
  const { selectionBefore: _, ...settled } = editor;
  return { ...recorded, editors: { ...state.editors, [documentId]: settled } };
}

/** Moves the newest entry to the other stack; applies nothing. */
export function shiftHistory(direction: "undo" | "redo", state: AppState, entry: HistoryEntry): AppState {
  const documentId = entry.action ? state.document?.id : entry.documentId;
  if (!documentId) return state;
  const { selection, currentSlideId } = state.editors[documentId] ?? {};
  // What is selected on another slide says nothing about this change.
  const isElsewhere = currentSlideId !== entry.context.currentSlideId;
  const selected = { blockSelection: selection?.blocks ?? [], groupSelection: selection?.groups ?? [] };
  const moved = entry.action || isElsewhere ? entry : { ...entry, context: { ...entry.context, ...selected } };
  const { undoStack, redoStack } = historyOf(state, documentId);
  return withHistory(
    state,
    documentId,
    direction === "undo"
      ? { undoStack: undoStack.slice(0, -1), redoStack: [...redoStack, moved] }
      : { undoStack: [...undoStack, moved], redoStack: redoStack.slice(0, -1) },
  );
}

/** Whether the step has made what the op changes. */
export const makes = (entry: HistoryEntry, { entity }: Pick<Op, "entity">): entry is TransactionEntry =>
  !entry.action && entry.ops.some((op) => op.entity === entity && op.attribute === "kind");

const lastLike = ({ ops }: TransactionEntry, op: Op) =>
  ops.findLast(({ entity, attribute }) => entity === op.entity && attribute === op.attribute);

/**
 * The table may have other rows and columns than the step has left; what has become of each is told when it is undone.
 */
const isOfOtherLines = (entry: TransactionEntry, op: Op) =>
  op.attribute === "cells" ||
  (op.attribute === "sizes" && op.op === "set" && !isEqual(lastLike(entry, op)?.value, op.oldValue));

const setsWhat = (entry: HistoryEntry, { entity, attribute }: Op) =>
  !entry.action &&
  entry.ops.some((op) => op.entity === entity && (op.attribute === attribute || op.attribute === "kind"));

/** What others have moved since is no part of the step: it goes on from where it has left the frame itself. */
function joining(entry: TransactionEntry, op: Op): Op {
  const last = lastLike(entry, op);
  const [left, from, to] = [last?.value, op.op === "set" && op.oldValue, op.value] as readonly (EdgeRect | undefined)[];
  if (op.attribute !== "frame" || !left || !from || !to || isEqual(left, from)) return op;
  return { op: "set", entity: op.entity, attribute: "frame", oldValue: left, value: changedLike(left, from, to) };
}

/**
 * For this window's changes that are no step of their own, such as the end of an upload. Each joins the newest step
 * that made the entity or set the attribute, whose undo would else take it for somebody else's work.
 */
export function amendHistory(
  state: AppState,
  { documentId, ops }: Transaction,
  isPartOf: (entry: HistoryEntry, op: Op) => boolean = setsWhat,
): AppState {
  const stacks = historyOf(state, documentId);
  const undoStack = ops.reduce((stack, op) => {
    const index = op.op === "set" ? stack.findLastIndex((entry) => isPartOf(entry, op)) : -1;
    const entry = stack[index];
    if (!entry || entry.action || isOfOtherLines(entry, op)) return stack;
    return stack.with(index, { ...entry, ops: [...entry.ops, joining(entry, op)] });
  }, stacks.undoStack);
  return undoStack === stacks.undoStack ? state : withHistory(state, documentId, { ...stacks, undoStack });
}

/**
 * For a change that will never be sent. What the backend has taken of its step stays, and can be undone: with the lost
 * end it would pass for somebody else's work.
 */
export function withdrawFromHistory(state: AppState, { documentId, ops, meta }: Transaction): AppState {
  if (meta.undo) return state;
  const stacks = historyOf(state, documentId);
  const isLost = (op: Op, lost: Op) =>
    op.entity === lost.entity && op.attribute === lost.attribute && op.op === lost.op && isEqual(op.value, lost.value);
  const undoStack = ops.reduceRight((stack, lost) => {
    const index = stack.findLastIndex((entry) => !entry.action && entry.ops.some((op) => isLost(op, lost)));
    const entry = stack[index];
    if (!entry || entry.action) return stack;
    const kept = entry.ops.flatMap((op): readonly Op[] => {
      if (!isLost(op, lost)) return [op];
      const isPart = op.op === "set" && lost.op === "set" && !isEqual(op.oldValue, lost.oldValue);
      return isPart ? [{ ...op, value: lost.oldValue }] : [];
    });
    return kept.length > 0 ? stack.with(index, { ...entry, ops: kept }) : stack.toSpliced(index, 1);
  }, stacks.undoStack);
  return undoStack === stacks.undoStack ? state : withHistory(state, documentId, { ...stacks, undoStack });
}
