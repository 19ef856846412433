import { makeTransaction, showTransaction } from "app/documents/entities/core";
import { handOver } from "app/documents/entities/fx";
import { recordHistory } from "app/documents/undo/history";
import { regFx } from "store/effects";
import type { Interceptor } from "store/events";
import type { AppEvent } from "store/registry";
import { getState, setState } from "store/state";

/** The event whose effects are running. */
let originEvent: AppEvent | undefined;

/** Records what an event has changed by `withTransaction`, and hands it to the document's manager before its other effects. */
export const undoHistory: Interceptor = {
  id: "undo-history",
  after(step) {
    originEvent = step.event;
    const changed = step.effects.db ?? step.db;
    if (!changed.transaction) return step;
    const { transaction, ...state } = changed;
    const isReplay = step.event[0] === "history/undo" || step.event[0] === "history/redo";
    const db = isReplay ? state : recordHistory(state, { ...transaction, originEvent });
    return { ...step, effects: { "entities/hand-over": transaction, ...step.effects, db } };
  },
};

regFx("editor/transact", ({ db, eventsAfter, ...input }) => {
  const transaction = makeTransaction(db, input);
  if (transaction && originEvent) {
    setState(recordHistory(showTransaction(getState(), transaction), { ...transaction, originEvent }));
  }
  return handOver(transaction, eventsAfter);
});
