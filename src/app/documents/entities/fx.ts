/*
 * Brings transactions to the open document's manager and the result back into the state. The
 * manager comes first, as its entities are what the previews and the state then take over. The
 * effects differ in one thing: "entities/transact" amends the undo history before the hand-over,
 * while the other two leave it alone.
 */
import { withKeptAlong } from "app/documents/entities/kept-along";
import { rememberEntities } from "app/documents/entities/previews";
import { amendHistory } from "app/documents/undo/history";
import { AppError } from "lib/error";
import { getResource } from "lib/resource-proxy";
import type { NoChange, Transaction } from "model/types";
import { regFx } from "store/effects";
import { dispatchSync, regEventDb } from "store/events";
import type { AppEvent } from "store/registry";
import { batch, getState, setState } from "store/state";

/** The document's manager takes the transaction at once; the state and the events follow in a microtask. */
async function handOver(
  transaction: Transaction | NoChange,
  eventsAfter: readonly (AppEvent | undefined)[] = [],
): Promise<void> {
  if (!transaction) return;
  const { documentId } = transaction;
  const manager = getResource(["document-manager", documentId]);
  // Thrown in an async function, so the caller sees a rejected promise.
  if (!manager) throw new AppError("The document can't be changed: it is not open", { documentId });
  manager.transact(withKeptAlong(manager.document().entities, transaction));
  await Promise.resolve();
  // Asked anew, since later events of the same queue may have changed the document again.
  const { entities } = manager.document();
  // The events after the change run in the same batch and find the new entities in the state.
  batch(() => {
    rememberEntities(documentId, entities, manager.seqId());
    // The person may have gone to another document by now; its entities must not be replaced by
    // these.
    if (getState().document?.id === documentId) dispatchSync(["entities/document-changed", documentId, entities]);
    for (const event of eventsAfter) if (event) dispatchSync(event);
  });
}

/** A change that is no undo step. */
export function transact(
  transaction: Transaction | NoChange,
  eventsAfter?: readonly (AppEvent | undefined)[],
): Promise<void> {
  if (transaction) setState(amendHistory(getState(), transaction));
  return handOver(transaction, eventsAfter);
}

regFx("entities/replay", ([transaction, eventsAfter]) => handOver(transaction, eventsAfter));

regFx("entities/transact", ([transaction, eventsAfter]) => transact(transaction, eventsAfter));

regFx("entities/hand-over", (transaction) => handOver(transaction));

regEventDb("entities/document-changed", ({ document, ...db }, id, entities) => {
  // An undefined id takes the document out of the state. A different id starts a new one without
  // the old one's other fields, such as its meta.
  if (id === undefined) return db;
  return { ...db, document: document?.id === id ? { ...document, entities } : { id, entities } };
});
