import type { AppState } from "app/state";
import { applyTransactions } from "model/entities/apply";
import { findEntity } from "model/entities/read";
import { buildTransaction, checkEntities, inputToOps, refuse } from "model/entities/transactions";
import type { Entity, EntityId, NoChange, Transaction, TransactionInput } from "model/types";

/** Of the open document. */
export function entityById(state: AppState, id: EntityId): Entity | undefined {
  return state.document && findEntity(state.document.entities, id);
}

/** For the open document, not applied yet. Throws "Not a valid transaction". */
export function makeTransaction(state: AppState, input: TransactionInput): Transaction | NoChange {
  const { id: documentId, entities } = state.document ?? refuse(input, "No document is open");
  checkEntities(entities, input);
  const ops = inputToOps(entities, input);
  return ops.length > 0 ? buildTransaction(state.sources, { documentId, ops, meta: input.meta, entities }) : undefined;
}

/** The open document with the change in it; that of another document leaves the state as it is. */
export function showTransaction(state: AppState, transaction: Transaction): AppState {
  const { document } = state;
  if (document?.id !== transaction.documentId) return state;
  return { ...state, document: { ...document, entities: applyTransactions(document.entities, [transaction]) } };
}

/** Changes the open document; undo and sending follow by themselves. All calls of one event make one transaction. */
export function withTransaction(
  state: AppState,
  input: TransactionInput | ((state: AppState) => TransactionInput),
): AppState {
  const added = makeTransaction(state, typeof input === "function" ? input(state) : input);
  if (!added) return state;
  const earlier = state.transaction;
  const transaction = earlier
    ? { ...earlier, ops: [...earlier.ops, ...added.ops], meta: { ...earlier.meta, ...added.meta } }
    : added;
  return { ...showTransaction(state, added), transaction };
}
