/*
 * Keeps the notices in the `alerts` slice. Showing one queues it and, given a timeout, also
 * schedules its expiry with the very object that was queued; the subscription then passes on what
 * the current page allows.
 */
import { regEventDbIn, regEventFxIn, slice } from "app/events";
import { canShowAlert, withAlert } from "app/frame/alerts/core";
import { regSub } from "store/subs";

const regAlertsDb = regEventDbIn(slice("alerts"));
const regAlertsFx = regEventFxIn(slice("alerts"));

regAlertsFx("alerts/show", ({ db }, shown) => {
  // The same object goes into the queue and into the delayed event, which "alerts/expire" depends
  // on. A timeout of 0 counts as none.
  const alert = { ...shown, id: shown.id ?? shown.type };
  return {
    db: { ...db, queue: withAlert(db.queue, alert) },
    "dispatch-later": alert.timeout ? [{ ms: alert.timeout, dispatch: ["alerts/expire", alert] }] : undefined,
  };
});

// Compares objects, not ids: when a notice has been replaced under its id, the timer of the old
// one finds nothing to remove, and the new one keeps its full time.
regAlertsDb("alerts/expire", (db, expired) => ({ ...db, queue: db.queue.filter((alert) => alert !== expired) }));

regAlertsDb("alerts/close", (db, id) => ({ ...db, queue: db.queue.filter((alert) => alert.id !== id) }));

regAlertsDb("alerts/set-bottom-offset", (db, bottomOffset) => ({ ...db, bottomOffset }));
// Rebuilds the slice from the queue alone, so a further field added to it would be lost here.
regAlertsDb("alerts/clear-bottom-offset", ({ queue }) => ({ queue }));

regSub("alerts/queue", ({ select, read }) => {
  const context = read("page/context");
  return select((db) => db.alerts.queue).filter((alert) => canShowAlert(alert, context));
});

regSub("alerts/bottom-offset", ({ select }) => select((db) => db.alerts.bottomOffset));
