// Writing is stored every few keys, and undone as a whole.
import { historyOf, withHistory } from "app/documents/undo/history";
import type { HistoryEntry, TransactionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { textEditors, updateTextEditors } from "app/text/editor/db";
import { indexBy } from "lib/collections";
import { Draft, isSameValue } from "model/entities/apply";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import { isBlankHtml } from "model/rich-html";
import type { DocumentId, EntityMap, Op, SetOp } from "model/types";

const placeOf = ({ entity, attribute }: Op): string => `${entity} ${attribute}`;

export function newestStep(state: AppState): HistoryEntry | undefined {
  return state.document && historyOf(state, state.document.id).undoStack.at(-1);
}

/** Whether what is written joins it. It may have been amended since it was opened. */
export function isOpenStep(state: AppState, step: HistoryEntry | undefined): step is TransactionEntry {
  const { openStep } = textEditors(state);
  return openStep !== undefined && !step?.action && step?.originEvent === openStep.originEvent;
}

const leadsNowhere = (op: Op) => op.op === "set" && isSameValue(op, op.value, op.oldValue);

/** Nothing when somebody else wrote in between. */
export function joinOps(earlier: readonly Op[], later: readonly Op[]): readonly SetOp[] | undefined {
  const joined = new Map<string, SetOp>();
  for (const op of [...earlier, ...later]) {
    if (op.op !== "set") return undefined;
    const first = joined.get(placeOf(op));
    if (first && !isSameValue(op, first.value, op.oldValue)) return undefined;
    joined.set(placeOf(op), first ? { ...op, oldValue: first.oldValue } : op);
  }
  const ops = [...joined.values()];
  const isSized = ({ entity }: Op) =>
    ops.some((op) => op.entity === entity && op.attribute === "sizes" && !leadsNowhere(op));
  // Those of a table go along with its sizes, to tell which lines are meant.
  return ops.filter((op) => !leadsNowhere(op) || (op.attribute === "cells" && isSized(op)));
}

export const isRoom = ({ attribute }: Op) => ["frame", "rotation", "sizes"].includes(attribute);
/** Texts get other letters as the words need it. */
const isLetters = ({ attribute }: Op) => ["fontSize", "lineHeight"].includes(attribute);
const isOfWords = (op: Op) => !isRoom(op) && !isLetters(op);

/** What leads from one state of the document to the other, wherever `ops` have set something. */
export function opsBetween(before: Draft, after: Draft, ops: readonly Op[]): readonly SetOp[] {
  return Object.values(indexBy(ops, placeOf)).flatMap(({ op, entity, attribute }): readonly SetOp[] => {
    const place = { entity, attribute };
    const [oldValue, value] = [before.valueFor(place), after.valueFor(place)];
    return op !== "set" || isSameValue(place, oldValue, value) ? [] : [{ op, ...place, oldValue, value }];
  });
}

/**
 * The ops between the document with both steps undone and the document as it is: what others wrote meanwhile is in both.
 * The room that a text has taken stays when others have written, too, and need it, and so do letters that they have
 * made smaller still.
 */
function joinAround(entities: EntityMap, earlier: readonly Op[], later: readonly Op[]): readonly SetOp[] | undefined {
  const before = new Draft(entities);
  let keepsRoom = false;
  const keptLetters = new Set<string>();
  for (const ops of [later, earlier]) {
    const undone = uncontestedOps(before.result(), invertOps(ops));
    const words = [ops, undone].map((some) => some.filter(isOfWords).length);
    if (words[0] !== words[1] || undone.some(({ op }) => op !== "set")) return undefined;
    keepsRoom ||= undone.length < ops.length;
    const places = undone.map(placeOf);
    for (const op of ops.filter(isLetters)) if (!places.includes(placeOf(op))) keptLetters.add(placeOf(op));
    for (const op of undone) before.apply(op);
  }
  const joined = [...earlier, ...later].filter((op) => !keptLetters.has(placeOf(op)) && !(keepsRoom && isRoom(op)));
  return opsBetween(before, new Draft(entities), joined);
}

const joined = (state: AppState, earlier: readonly Op[], later: readonly Op[]) =>
  joinOps(earlier, later) ?? joinAround(state.document?.entities ?? {}, earlier, later);

/** In place of the newest two steps. What is written next joins the last of these. */
function replaceNewest(state: AppState, documentId: DocumentId, steps: readonly TransactionEntry[]): AppState {
  const stacks = historyOf(state, documentId);
  const undoStack = [...stacks.undoStack.slice(0, -2), ...steps];
  const openStep = steps.at(-1);
  return updateTextEditors(withHistory(state, documentId, { ...stacks, undoStack }), {
    openStep,
    fullest: openStep?.ops,
  });
}

/** None when they lead nowhere. */
const asOneStep = (state: AppState, step: TransactionEntry, ops: readonly Op[]) =>
  replaceNewest(state, step.documentId, ops.length > 0 ? [{ ...step, ops }] : []);

/** Some words are again what they were before: one step would have nothing to undo there. */
const leadsBack = (before: readonly Op[], after: readonly Op[]) =>
  before.some((op) => isOfWords(op) && !leadsNowhere(op) && !after.some((one) => placeOf(one) === placeOf(op)));

/** Whether deleting alone can have led from `whole` to `rest`. */
function isRestOf(rest: string, whole: string): boolean {
  let found = 0;
  for (const letter of whole) if (rest.startsWith(letter, found)) found += letter.length;
  return found === rest.length;
}

/** A text, or those of a table's cells. */
const textsOf = (value: unknown): readonly string[] =>
  (Array.isArray(value) ? value.flat() : [value]).map((text) => (typeof text === "string" ? text : ""));

/** New words had taken the place of others, and are deleted: one step would lead past them. */
const clearsNewWords = (fullest: readonly Op[], after: readonly Op[]) =>
  fullest.some((op) => {
    const cleared = after.find((one) => !isRoom(one) && placeOf(one) === placeOf(op));
    if (!cleared || op.op !== "set") return false;
    const [left, old] = [textsOf(cleared.value), textsOf(op.oldValue)];
    return textsOf(op.value).some((text, at) => isBlankHtml(left[at] ?? "") && !isRestOf(text, old[at] ?? ""));
  });

/** As while words are typed anew that had been there. When all is gone, it was cut. */
const leavesPart = (ops: readonly Op[]) =>
  ops.every((op) => {
    if (op.op !== "set" || isRoom(op)) return isRoom(op);
    const old = textsOf(op.oldValue);
    return textsOf(op.value).every(
      (text, at) => text === old[at] || (!isBlankHtml(text) && isRestOf(text, old[at] ?? "")),
    );
  });

const lengthOf = (ops: readonly Op[]) => ops.reduce((length, { value }) => length + textsOf(value).join("").length, 0);

/**
 * Words that were written and all deleted again can be had back: one step leads to the text when it was fullest, and one
 * from there to what it is now.
 */
function splitAtFullest(
  state: AppState,
  open: TransactionEntry,
  added: TransactionEntry,
  ops: readonly SetOp[],
): AppState | undefined {
  const { fullest } = textEditors(state);
  if (!fullest || lengthOf(fullest) <= lengthOf(open.ops)) return undefined;
  const now = new Draft(state.document?.entities ?? {});
  const written = fullest.filter((op) => op.op === "set");
  const valueBefore = (op: SetOp) => {
    const whole = ops.find((one) => placeOf(one) === placeOf(op));
    return whole ? whole.oldValue : now.valueFor(op);
  };
  // Else a colleague's words would go with one's own.
  if (!written.every((op) => isRoom(op) || isSameValue(op, op.oldValue, valueBefore(op)))) return undefined;
  const ownValue = (op: SetOp) => {
    const own = [...open.ops, ...added.ops].findLast((one) => placeOf(one) === placeOf(op));
    return own ? own.value : op.oldValue;
  };
  const back = written
    // Where a colleague has put a text meanwhile is no part of it.
    .filter((op) => isSameValue(op, ownValue(op), now.valueFor(op)))
    .map((op) => ({ ...op, oldValue: op.value, value: now.valueFor(op) }));
  return replaceNewest(state, open.documentId, [
    { ...open, ops: fullest },
    { ...added, ops: [...back, ...ops.filter((op) => !written.some((one) => placeOf(one) === placeOf(op)))] },
  ]);
}

/** Makes the step that a save has added after `open` a part of that, or the open one. */
export function joinOpenStep(state: AppState, open: HistoryEntry | undefined): AppState {
  const added = newestStep(state);
  if (!added || added === open || added.action) return state;
  const { fullest = [] } = textEditors(state);
  const opened = updateTextEditors(state, { openStep: added, fullest: added.ops });
  if (!isOpenStep(state, open)) return opened;
  const ops = joined(state, open.ops, added.ops);
  if (!ops) return opened;
  if (leadsBack(open.ops, ops) || clearsNewWords(fullest, ops))
    return (
      splitAtFullest(state, open, added, ops) ??
      updateTextEditors(opened, { detour: leavesPart(open.ops) ? open : undefined })
    );
  const next = asOneStep(state, open, ops);
  return lengthOf(ops) < lengthOf(fullest) ? updateTextEditors(next, { fullest }) : next;
}

/**
 * Whoever writes "Beetles and bugs" in place of "Beetles" comes by that again. Once the text's own undo is through, the
 * letters that happened to be saved on the way there are no state to go back to.
 */
export function withoutDetour(state: AppState): AppState {
  const { detour } = textEditors(state);
  const open = newestStep(state);
  if (!detour || !isOpenStep(state, open)) return state;
  const ops = historyOf(state, open.documentId).undoStack.at(-2) === detour && joined(state, detour.ops, open.ops);
  return ops ? asOneStep(state, detour, ops) : state;
}

/**
 * The newest step becomes a part of `open`, when that is the one before it. Together they may lead nowhere, and are gone
 * then. Gives the step, too, that a next one can become a part of.
 */
export function joinNewest(state: AppState, open: HistoryEntry | undefined): readonly [AppState, HistoryEntry?] {
  const added = newestStep(state);
  if (!open || open.action || !added || added.action) return [state, added];
  const stacks = historyOf(state, open.documentId);
  const ops = stacks.undoStack.at(-2) === open && joined(state, open.ops, added.ops);
  if (!ops) return [state, added];
  const whole = ops.length > 0 ? [{ ...open, ops }] : [];
  const undoStack = [...stacks.undoStack.slice(0, -2), ...whole];
  return [withHistory(state, open.documentId, { ...stacks, undoStack }), whole[0]];
}

/**
 * What was undone in a text leaves no step behind, as the save of any other change would. Once all of `step` is gone, it
 * stays the open one, without ops: the text may still have words that couldn't be undone.
 */
export function withoutUndone(state: AppState, step: TransactionEntry): AppState {
  const stacks = historyOf(state, step.documentId);
  const [before, added] = [stacks.undoStack.at(-2), stacks.undoStack.at(-1)];
  const emptied = { openStep: { ...step, ops: [] } };
  if (step.ops.length === 0 && isOpenStep(state, added)) {
    const undoStack = stacks.undoStack.slice(0, -1);
    return updateTextEditors(withHistory(state, step.documentId, { ...stacks, undoStack }), emptied);
  }
  if (!before || !added || before.action || added.action) return state;
  // Not `step` itself: an undo that leads back to the first letter has split it, as deleting the words does.
  const ops = before.originEvent === step.originEvent && joined(state, before.ops, added.ops);
  if (!ops) return state;
  const whole = asOneStep(state, step, ops);
  return ops.length > 0 ? whole : updateTextEditors(whole, emptied);
}
