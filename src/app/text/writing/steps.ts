// Writing is stored every few keys, and undone as a whole.
import { historyOf } from "app/documents/undo/history";
import type { HistoryEntry, TransactionEntry } from "app/documents/undo/types";
import type { AppState } from "app/state";
import { textEditors, updateTextEditors } from "app/text/editor/db";
import { indexBy } from "lib/collections";
import { Draft, isSameValue } from "model/entities/apply";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import type { EntityMap, Op, SetOp } from "model/types";

export function newestStep(state: AppState): HistoryEntry | undefined {
  return state.document && historyOf(state, state.document.id).undoStack.at(-1);
}

/** Nothing when somebody else wrote in between. */
export function joinOps(earlier: readonly Op[], later: readonly Op[]): readonly Op[] | undefined {
  const joined = new Map<string, SetOp>();
  for (const op of [...earlier, ...later]) {
    if (op.op !== "set") return undefined;
    const key = `${op.entity} ${op.attribute}`;
    const first = joined.get(key);
    if (first && !isSameValue(op, first.value, op.oldValue)) return undefined;
    joined.set(key, first ? { ...op, oldValue: first.oldValue } : op);
  }
  return [...joined.values()].filter((op) => !isSameValue(op, op.value, op.oldValue));
}

export const isRoom = ({ attribute }: Op) => ["frame", "rotation", "sizes"].includes(attribute);

/**
 * The ops between the document with both steps undone and the document as it is: what others wrote meanwhile is in both.
 * The room that a text has taken stays when others have written, too, and need it.
 */
function joinAround(entities: EntityMap, earlier: readonly Op[], later: readonly Op[]): readonly Op[] | undefined {
  const before = new Draft(entities);
  let keepsRoom = false;
  for (const ops of [later, earlier]) {
    const undone = uncontestedOps(before.result(), invertOps(ops));
    const words = [ops, undone].map((some) => some.filter((op) => !isRoom(op)).length);
    if (words[0] !== words[1] || undone.some(({ op }) => op !== "set")) return undefined;
    keepsRoom ||= undone.length < ops.length;
    for (const op of undone) before.apply(op);
  }
  const now = new Draft(entities);
  const joined = [...earlier, ...later].filter((op) => !keepsRoom || !isRoom(op));
  const places = indexBy(joined, ({ entity, attribute }) => `${entity} ${attribute}`);
  return Object.values(places).flatMap(({ entity, attribute }): readonly Op[] => {
    const place = { entity, attribute };
    const [oldValue, value] = [before.valueFor(place), now.valueFor(place)];
    return isSameValue(place, oldValue, value) ? [] : [{ op: "set", ...place, oldValue, value }];
  });
}

const joined = (state: AppState, earlier: readonly Op[], later: readonly Op[]) =>
  joinOps(earlier, later) ?? joinAround(state.document?.entities ?? {}, earlier, later);

/** In place of the newest two steps. */
function withOpenStep(state: AppState, step: TransactionEntry, ops: readonly Op[]): AppState {
  const stacks = historyOf(state, step.documentId);
  const open = ops.length > 0 ? [{ ...step, ops }] : [];
  const undoStack = [...stacks.undoStack.slice(0, -2), ...open];
  const histories = { ...state.histories, [step.documentId]: { ...stacks, undoStack } };
  return updateTextEditors({ ...state, histories }, { openStep: open[0], fullest: ops });
}

/** Words that are cut and put back: one step would have nothing to undo. */
const leadsBack = (before: readonly Op[], after: readonly Op[]) =>
  before.some((op) => !isRoom(op) && !after.some((one) => one.entity === op.entity && one.attribute === op.attribute));

const lengthOf = (ops: readonly Op[]) =>
  ops.reduce((length, { value }) => length + (typeof value === "string" ? value.length : 0), 0);

/** Words that were written and all deleted again can be had back: one step to the fullest text, and one from there. */
function parted(state: AppState, open: TransactionEntry, added: TransactionEntry): AppState | undefined {
  const { fullest } = textEditors(state);
  if (!fullest || lengthOf(fullest) <= lengthOf(open.ops)) return undefined;
  const now = new Draft(state.document?.entities ?? {});
  const written = fullest.filter((op) => op.op === "set");
  // Else a colleague's words would go with one's own.
  if (!written.every((op) => isRoom(op) || isSameValue(op, op.oldValue, now.valueFor(op)))) return undefined;
  const ownValue = ({ entity, attribute, oldValue }: SetOp) => {
    const own = [...open.ops, ...added.ops].findLast((op) => op.entity === entity && op.attribute === attribute);
    return own ? own.value : oldValue;
  };
  const back = written
    // Where a colleague has put a text meanwhile is no part of it.
    .filter((op) => isSameValue(op, ownValue(op), now.valueFor(op)))
    .map((op) => ({ ...op, oldValue: op.value, value: now.valueFor(op) }));
  const stacks = historyOf(state, open.documentId);
  const steps = [
    { ...open, ops: fullest },
    { ...added, ops: back },
  ] as const;
  const undoStack = [...stacks.undoStack.slice(0, -2), ...steps];
  const histories = { ...state.histories, [open.documentId]: { ...stacks, undoStack } };
  return updateTextEditors({ ...state, histories }, { openStep: steps[1], fullest: steps[1].ops });
}

/** Makes the step that a save has added after `before` the open one, or a part of it. */
export function joinOpenStep(state: AppState, before: HistoryEntry | undefined): AppState {
  const added = newestStep(state);
  if (!added || added === before || added.action) return state;
  const { openStep, fullest = [] } = textEditors(state);
  const open = before === openStep ? openStep : undefined;
  const ops = open && joined(state, open.ops, added.ops);
  if (!ops || leadsBack(open.ops, ops))
    return (ops && parted(state, open, added)) ?? updateTextEditors(state, { openStep: added, fullest: added.ops });
  const next = withOpenStep(state, open, ops);
  return lengthOf(ops) < lengthOf(fullest) ? updateTextEditors(next, { fullest }) : next;
}

/** What was undone in a text leaves no step behind, as the save of any other change would. */
export function withoutUndone(state: AppState, step: TransactionEntry): AppState {
  const [before, added] = historyOf(state, step.documentId).undoStack.slice(-2);
  if (!before || !added || before.action || added.action) return state;
  // Undone to the first letter, it has been parted like words that somebody has deleted.
  const ops = before.originEvent === step.originEvent && joined(state, before.ops, added.ops);
  return ops ? withOpenStep(state, step, ops) : state;
}
