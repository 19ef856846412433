// What somebody does and takes back before others have heard of it is no change: sent as two, it would take away what
// they have done there meanwhile.
import { isEqual } from "lib/equal";
import { isSameValue } from "model/entities/apply";
import { invertOp, isDeletion, isInsertion } from "model/entities/inverse";
import type { ListOp, Op, SetOp, Transaction } from "model/types";

/** Nothing is written as either. */
const isSame = (op: SetOp, one: unknown, other: unknown) => isSameValue(op, one ?? undefined, other ?? undefined);

/** From which op on all leads back to the value that `op` sets. `path`: one attribute's ops, each going on from the last. */
const startOfReturn = (path: readonly Op[], op: SetOp) =>
  path.findIndex((earlier) => earlier.op === "set" && isSame(op, earlier.oldValue, op.value));

function isReversal(last: Op | undefined, op: ListOp): boolean {
  if (!last || last.op === "set" || last.value !== op.value) return false;
  return isInsertion(last) ? isDeletion(op) : isEqual(invertOp(last), op);
}

const goesOn = (last: Op | undefined, op: Op) =>
  op.op !== "set" || last?.op !== "set" || isSame(op, last.value, op.oldValue);

function takenBack(ops: readonly Op[]): ReadonlySet<Op> {
  const paths = new Map<string, readonly Op[]>();
  const gone = new Set<Op>();
  for (const op of ops) {
    const key = `${op.entity} ${op.attribute}`;
    const known = paths.get(key) ?? [];
    const path = goesOn(known.at(-1), op) ? known : [];
    const start = op.op === "set" ? startOfReturn(path, op) : isReversal(path.at(-1), op) ? path.length - 1 : -1;
    if (start >= 0) for (const one of [...path.slice(start), op]) gone.add(one);
    paths.set(key, start >= 0 ? path.slice(0, start) : [...path, op]);
  }
  return gone;
}

/** Of what was deleted and has come back to another place, nothing may be left out: somebody may have deleted it, too. */
function isMoved(ops: readonly Op[], gone: ReadonlySet<Op>): boolean {
  const remade = new Set([...gone].flatMap(({ entity, attribute }) => (attribute === "kind" ? entity : [])));
  return ops.some((op) => op.op !== "set" && !gone.has(op) && remade.has(op.value));
}

/** The same changes, in their order. Those that lose nothing are the same objects. */
export function withoutTakenBack<Change extends { readonly transaction: Transaction }>(
  changes: readonly Change[],
): readonly Change[] {
  const ops = changes.flatMap(({ transaction }) => transaction.ops);
  const gone = takenBack(ops);
  if (gone.size === 0 || isMoved(ops, gone)) return changes;
  return changes.map((change) => {
    const left = change.transaction.ops.filter((op) => !gone.has(op));
    if (left.length === change.transaction.ops.length) return change;
    return { ...change, transaction: { ...change.transaction, ops: left } };
  });
}
