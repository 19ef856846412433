/*
 * Adds to an event's transaction the entities whose colours have to follow the change, so that
 * edit and new colours are one step to undo.
 */
import { withTransaction } from "app/documents/entities/core";
import { inkedEntities } from "app/text/styles/inks-of-place";
import { regInterceptor } from "store/events";

regInterceptor({
  id: "inks-of-place",
  after(step) {
    const { db } = step.effects;
    if (!db?.transaction) return step;
    const putEntities = inkedEntities(step.db, db, db.transaction.ops);
    return putEntities.length > 0
      ? { ...step, effects: { ...step.effects, db: withTransaction(db, { putEntities }) } }
      : step;
  },
});
