/*
 * Keeps what the window knows of its page: the route shown, why one failed, how often the
 * connection came back, and which document and slide are current. The failure stored by
 * "page/failed" decides what "page/retry" does, and "page/back-online" may send that retry by
 * itself. Changes to the document and the slide are left to the functions of page/core, and the
 * subscriptions read the same state back.
 */
import { pageContext, withCurrentDocument, withCurrentSlide } from "app/frame/page/core";
import type { PageState } from "app/frame/page/db";
import type { AppState } from "app/state";
import { entry } from "lib/config";
import { isEqual } from "lib/equal";
import { routeParam } from "lib/router";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

/**
 * Compares by value and returns the same state object when nothing differs, so setting an equal
 * location again is no change.
 */
function withPage(db: AppState, changes: Partial<PageState>): AppState {
  const page = { ...db.page, ...changes };
  return isEqual(page, db.page) ? db : { ...db, page };
}

regEventFx("page/activating", ({ db }, staysOnPage) => ({
  "dispatch-after": [
    staysOnPage ? undefined : ["popover/close"],
    staysOnPage ? undefined : ["context-menu/close"],
    // Before the first page, a new session may have a question of its own.
    staysOnPage || !db.page.shownRoute ? undefined : ["confirmation-dialog/decline"],
    ["document/set-open-error"],
  ],
}));

regEventDb("page/shown", (db, shownRoute) => ({ ...db, page: { ...db.page, shownRoute } }));
regEventDb("page/failed", (db, failure) => withPage(db, { failure }));

// The order matters: in the desktop app "sign-in" has to be caught first, as the next check
// matches it too and would reload. Other failures, such as "offline" or "backend", go to the
// present route again.
regEventFx("page/retry", ({ db }) => {
  const { failure } = db.page;
  // Only the shell can sign in there; a reload would end on this page again.
  if (failure === "sign-in" && entry("desktop-app")) return { dispatch: ["auth/sign-in-again"] };
  // A session that has failed, or a script that didn't load, is beyond the running page.
  if (failure === "sign-in" || failure === "unknown") return { "window/reload": {} };
  return { "router/navigate-replace-force": db.route };
});

regEventFx("page/back-online", ({ db }) => {
  const { failure, reconnections } = db.page;
  // The count goes up in any case, but only trouble with the connection is tried again; a
  // "backend" failure alone dispatches nothing.
  const waits = failure === "offline" || failure === "unreachable" || db.documentOpenError?.code === "offline";
  return { db: withPage(db, { reconnections: reconnections + 1 }), dispatch: waits ? ["page/retry"] : undefined };
});

regEventDb("document/set-current", withCurrentDocument);
// Meta for a document that is no longer the open one is dropped.
regEventDb("document/set-meta", (db, id, meta) =>
  db.document?.id === id ? { ...db, document: { ...db.document, meta } } : db,
);
regEventDb("slide/set-current", withCurrentSlide);
regEventDb("document/set-public-mode", (db, publicMode) => withPage(db, { publicMode }));
regEventDb("location/set", (db, location) => withPage(db, { location }));
regEventDb("dashboard/set-last-route", (db, lastDashboard) => withPage(db, { lastDashboard }));

regSub("page/context", ({ select }) => select((db) => pageContext(db.route)));
regSub("page/shown-route", ({ select }) => select((db) => db.page.shownRoute));
regSub("page/reconnections", ({ select }) => select((db) => db.page.reconnections));
regSub("page/failure", ({ select }) => select((db) => db.page.failure));
// The person may have lost the workspace since the route was stored, so it is given only while the
// list still holds that workspace.
regSub("dashboard/remembered-location", ({ select, read }) => {
  const route = select((db) => db.page.lastDashboard);
  const isThere = read("workspaces/list").some(({ workspaceId }) => workspaceId === routeParam(route, "workspaceId"));
  return isThere ? route : undefined;
});
regSub("document/meta", ({ select }) => select((db) => db.document?.meta));
regSub("editor/current-slide-id", ({ select }) => select((db) => db.editors[db.document?.id ?? ""]?.currentSlideId));
