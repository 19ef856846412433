/*
 * Turns a change into the one that takes it back. Insertions and deletions change places, as do
 * the old and new values of a set op, and a list of ops is also reversed, because later ops may
 * build on earlier ones.
 */
import type { ListOp, Op, OpKind, TransactionMeta } from "model/types";

const INVERSE_KINDS: Readonly<Record<string, ListOp["op"]>> = {
  "insert-after": "delete-after",
  "delete-after": "insert-after",
  "insert-before": "delete-before",
  "delete-before": "insert-before",
};

const INVERSE_FLAGS: Readonly<Record<string, string>> = {
  slidesAdded: "slidesRemoved",
  slidesRemoved: "slidesAdded",
  blocksAdded: "blocksRemoved",
  blocksRemoved: "blocksAdded",
  stylesAdded: "stylesRemoved",
  stylesRemoved: "stylesAdded",
};

export function invertOpKind<Kind extends OpKind>(kind: Kind): Kind | ListOp["op"] {
  return INVERSE_KINDS[kind] ?? kind;
}

export function invertOp(op: Op): Op {
  if (op.op !== "set") return { ...op, op: invertOpKind(op.op) };
  const { value, oldValue, ...place } = op;
  // A side that is undefined is left out: undoing the first set of an attribute gives an op
  // without `value`.
  return {
    ...place,
    ...(oldValue !== undefined && { value: oldValue }),
    ...(value !== undefined && { oldValue: value }),
  };
}

export function invertOps(ops: readonly Op[]): readonly Op[] {
  return ops.map(invertOp).reverse();
}

/**
 * The values stay and only their keys are exchanged. Inverting twice still leaves `undo: true`.
 */
export function invertMeta(meta: TransactionMeta): TransactionMeta {
  const exchanged = Object.entries(meta).map(([key, value]) => [INVERSE_FLAGS[key] ?? key, value]);
  return { ...Object.fromEntries(exchanged), undo: true };
}

export const isDeletion = (op: Op): op is ListOp & { op: `delete-${string}` } =>
  op.op === "delete-after" || op.op === "delete-before";
export const isInsertion = (op: Op) => op.op === "insert-after" || op.op === "insert-before";
