/*
 * Turns router events into navigation effects and keeps the current route in the store. The
 * route-changed handler also clears an old page failure and reports the page view, all in one
 * step.
 */
import { pageContext } from "app/frame/page/core";
import type { AppState } from "app/state";
import { type Route, type RouteState, routeParam } from "lib/router";
import { href } from "modules/router/navigation";
import { regEventFx } from "store/events";
import type { Effects } from "store/registry";
import { regSub } from "store/subs";

regEventFx("router/navigate", (_, route) => ({ "router/navigate": route }));
regEventFx("router/navigate-replace", (_, route) => ({ "router/navigate-replace": route }));
regEventFx("router/navigate-to-path", (_, path) => ({ "router/navigate-to-path": path }));

// Without a current workspace the route's params can't be filled, so the app route is taken
// instead.
regEventFx("router/navigate-to-route", ({ db }, name) => {
  const workspaceId = db.workspaces.currentId;
  return { "router/navigate": workspaceId ? ({ name, params: { workspaceId } } as Route) : { name: "app" } };
});

// `closing` still finds the route being left in `db`, as the new one is set on a copy.
regEventFx("router/route-changed", ({ db }, route) => ({
  db: { ...db, route, page: db.page.failure ? { ...db.page, failure: undefined } : db.page },
  "analytics/page-view": true,
  "analytics/track": closing(db, route),
}));

/**
 * Going from document A to the dashboard reports A as closed; going from A to B reports nothing,
 * since a document is still open.
 */
function closing(db: AppState, entered: RouteState): Effects["analytics/track"] | undefined {
  const documentOf = (route?: RouteState) =>
    pageContext(route) === "workspace" ? undefined : routeParam(route, "documentId");
  const [closed, documentId] = [documentOf(db.route), documentOf(entered)];
  if (!closed || documentId) return undefined;
  return ["presentation/closed", { closedCount: 1, documentId: closed, openCount: db.tabs.order.length }];
}

regSub("router/current-route", ({ select }) => select((db) => db.route));
regSub("router/url-for", () => href);
