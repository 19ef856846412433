/*
 * Holds two sorts of dialog with opposite rules: a question has a single slot that a later one
 * takes over, while error dialogs queue up and show from the front.
 */
import { isEqual } from "lib/equal";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

// One question at a time: whoever asked the one before hears that it was declined.
regEventFx("confirmation-dialog/open", ({ db }, question) => ({
  db: { ...db, question },
  dispatch: db.question?.cancelEvent,
}));

// Unlike declining, this dispatches no cancelEvent, so whoever asked hears nothing from it.
regEventDb("confirmation-dialog/close", (db) => ({ ...db, question: undefined }));
regEventFx("confirmation-dialog/decline", ({ db }) =>
  db.question ? { db: { ...db, question: undefined }, dispatch: db.question.cancelEvent } : undefined,
);

regEventDb("dialog/show", (db, _type, key, detail, intendedFor) => {
  const dialog = { key, detail, intendedFor };
  // `dialog` is built anew each time, so it is compared by content: an error that is already
  // waiting with the same key, detail and address isn't queued twice.
  return db.errorDialogs.some((other) => isEqual(other, dialog))
    ? db
    : { ...db, errorDialogs: [...db.errorDialogs, dialog] };
});

// Brings up the next dialog, if there is one; an empty queue stays empty.
regEventDb("dialog/close", (db) => ({ ...db, errorDialogs: db.errorDialogs.slice(1) }));

regSub("confirmation-dialog/state", ({ select }) => select((db) => db.question));
regSub("dialog/current", ({ select }) => select((db) => db.errorDialogs[0]));
