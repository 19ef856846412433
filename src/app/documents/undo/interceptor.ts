import "app/documents/entities/fx";
import { recordHistory } from "app/documents/undo/history";
import type { Interceptor } from "store/events";

/** Records what an event has changed by `withTransaction`, and hands it to the document's manager before its other effects. */
export const undoHistory: Interceptor = {
  id: "undo-history",
  after(step) {
    const changed = step.effects.db ?? step.db;
    if (!changed.transaction) return step;
    const { transaction, ...state } = changed;
    const isReplay = step.event[0] === "history/undo" || step.event[0] === "history/redo";
    const db = isReplay ? state : recordHistory(state, { ...transaction, originEvent: step.event });
    return { ...step, effects: { "entities/hand-over": transaction, ...step.effects, db } };
  },
};
