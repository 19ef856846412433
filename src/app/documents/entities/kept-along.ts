import type { EntityMap, Op, Transaction } from "model/types";

/** What the document keeps of a change beside the change itself. It is no part of a step, and nobody undoes it. */
type KeptAlong = (entities: EntityMap, transaction: Transaction) => readonly Op[];

let known: KeptAlong = () => [];

/** The editor comes to the page later. */
export function provideKeptAlong(kept: KeptAlong): void {
  known = kept;
}

export const withKeptAlong = (entities: EntityMap, transaction: Transaction): Transaction => ({
  ...transaction,
  ops: [...transaction.ops, ...known(entities, transaction)],
});
