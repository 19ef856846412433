/*
 * Leads to the full-page error and out of it again. Showing one stores the route that failed and
 * puts "app-error" in its place, so the ways out that need the workspace or the address take them
 * from the stored route. An error that shows without this change of route uses the current one
 * instead.
 */
import { dashboardRoute } from "app/frame/tabs/core";
import { routeParam } from "lib/router";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

// When an error page is already up, its `from` is carried over. Taking db.route then would record
// "app-error" as the route that failed, and the way back would be lost.
regEventFx("error-page/show", ({ db }, page) => ({
  db: { ...db, errorPage: { page, from: db.route?.name === "app-error" ? db.errorPage?.from : db.route } },
  "router/navigate-replace": { name: "app-error" },
}));

regEventFx("error-page/shown", (_, code) => ({ "analytics/track": ["error-page/shown", { code }] }));

regEventFx("error-page/go-to-dashboard", ({ db }, code) => ({
  "analytics/track": ["error-page/dashboard-opened", { code }],
  "router/navigate": dashboardRoute(
    db,
    routeParam(db.route?.name === "app-error" ? db.errorPage?.from : db.route, "workspaceId"),
  ),
}));

// The list of workspaces may be what was wrong.
regEventFx("error-page/return", () => ({
  "dispatch-after": [
    ["workspaces/set-loaded", false],
    ["router/navigate", { name: "app" }],
  ],
}));

regEventFx("error-page/reload", ({ db, read }) => {
  const failed = db.route?.name === "app-error" ? db.errorPage?.from : undefined;
  // On "app-error" the window's own address is no longer the failed one, so the address is made
  // from the stored route. Elsewhere `failed` is undefined, and no href is given.
  return { "window/reload": { href: failed && read("router/url-for")(failed) } };
});

// Setting the same object again returns the state itself, so nothing counts as changed.
regEventDb("document/set-open-error", (db, page) =>
  db.documentOpenError === page ? db : { ...db, documentOpenError: page },
);

regEventFx("document/open-fallback", () => ({ "router/navigate-replace": { name: "app" } }));

regSub("error-page/current", ({ select }) => select((db) => db.errorPage));
regSub("document/open-error", ({ select }) => select((db) => db.documentOpenError));
