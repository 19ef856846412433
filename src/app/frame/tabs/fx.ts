/*
 * Keeps the list of open documents and leads the window from one to another. The state has the
 * tabs by document id and, apart from them, their order; the dashboard is position 0 and is never
 * stored. Keys for the next, the previous or a numbered tab end in one function, which dispatches
 * a switch to a document or to the dashboard, and those events navigate. Closing a tab keeps a
 * copy with its position, from which it is put back if the person stays on the page.
 */
import { isAsking } from "app/frame/modal/core";
import { nextAndPrevious, switchToDocumentTab } from "app/frame/page/core";
import { dashboardRoute, workspaceRoute } from "app/frame/tabs/core";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { routeParam } from "lib/router";
import type { DocumentId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { isRegistered, regSub } from "store/subs";

// Opening a document again keeps its place in the order. A tab that names no slide takes over the
// one known before: b with slide "s", set again without any, still has "s".
regEventDb("tabs/set-document", (db, tab) => {
  const { documents, order } = db.tabs;
  const { documentId } = tab;
  return {
    ...db,
    tabs: {
      documents: { ...documents, [documentId]: { ...tab, slideId: tab.slideId ?? documents[documentId]?.slideId } },
      order: order.includes(documentId) ? order : [...order, documentId],
    },
  };
});

// Titles are kept apart from the tabs, so removing a tab leaves its title in place.
regEventDb("tabs/remember-title", (db, documentId, title) => ({
  ...db,
  tabTitles: { ...db.tabTitles, [documentId]: title },
}));

/**
 * Changes only a navigation, of which the route is carried over; other events pass as they are,
 * and so does undefined.
 */
function replacing(event: AppEvent | undefined): AppEvent | undefined {
  if (event?.[0] === "router/navigate") return ["router/navigate-replace", event[1]];
  return event;
}

regEventFx("tabs/switch-to", ({ db }, { documentId, replace }) => {
  if (routeParam(db.route, "documentId") === documentId) return undefined;
  // The flag has two uses: it skips the tracking here, and below it turns the navigation into one
  // that replaces.
  const effects = switchToDocumentTab(db, documentId, { skipTracking: replace });
  return replace && effects ? { ...effects, "dispatch-n": effects["dispatch-n"]?.map(replacing) } : effects;
});

/**
 * Takes the id out of both the documents and the order, which have to stay in step.
 */
function withoutTab(db: AppState, documentId: DocumentId): AppState {
  const { [documentId]: _, ...documents } = db.tabs.documents;
  return { ...db, tabs: { documents, order: db.tabs.order.filter((id) => id !== documentId) } };
}

regEventFx("tabs/close-document", ({ db }, { documentId, active }) => {
  const tab = db.tabs.documents[documentId];
  if (!tab) return undefined;
  // In a browser there are no tabs to be seen: another presentation would look like what is left of this one.
  const next = db.config["desktop-app"] ? nextAndPrevious(db, documentId) : undefined;
  const successor: AppEvent = next
    ? ["tabs/switch-to", { documentId: next.documentId, replace: true }]
    : ["tabs/go-to-dashboard"];
  // Counted from the state before the removal, hence one less.
  const openCount = db.tabs.order.length - 1;
  // The index is taken from the old order, as the tab is gone from the new one. Closing a tab in
  // the background leaves the one remembered before.
  const closedTab = active ? { tab, index: db.tabs.order.indexOf(documentId) } : db.closedTab;
  return {
    db: { ...withoutTab(db, documentId), closedTab },
    "analytics/track": ["presentation/closed", { closedCount: 1, documentId, workspaceId: tab.workspaceId, openCount }],
    dispatch: active ? successor : undefined,
  };
});

regEventDb("page/stayed", (db) => {
  const { tabs, closedTab } = db;
  const documentId = routeParam(db.route, "documentId") ?? "";
  // Nothing is put back unless the route still shows the closed document and its tab is missing,
  // so a second event of this kind changes nothing.
  if (closedTab?.tab.documentId !== documentId || documentId in tabs.documents) return db;
  const { tab, index } = closedTab;
  // With b closed at index 1, the order a, c becomes a, b, c again. toSpliced gives a new array,
  // so the earlier state isn't touched.
  return {
    ...db,
    tabs: { documents: { ...tabs.documents, [documentId]: tab }, order: tabs.order.toSpliced(index, 0, documentId) },
  };
});

regEventFx("tabs/go-to-dashboard", ({ db, read }) => {
  // By the second half of a double click the route has changed, and the page hasn't.
  const left = routeParam(db.route, "documentId") ?? routeParam(db.page.shownRoute, "documentId");
  // The subscription may not be registered yet; it is then not read, and the choice below goes on
  // without the document's place.
  const documentId = isRegistered("dashboard/document-location") ? left : undefined;
  // After a deletion, nobody wants to find themselves in the trash.
  const location = documentId ? read("dashboard/document-location", documentId) : undefined;
  const ownPlace = location?.kind === "trash" ? undefined : location?.route;
  // First the place remembered, then the folder of the document just left, and last the dashboard
  // of the workspace.
  return { "router/navigate": read("dashboard/remembered-location") ?? ownPlace ?? dashboardRoute(db) };
});

function goToTab(db: AppState, index: number): EffectMap | undefined {
  if (index === 0) return { dispatch: ["tabs/go-to-dashboard"] };
  // Position 1 is order[0]. A position past the last tab finds no id and has no effects.
  const documentId = db.tabs.order[index - 1];
  return documentId ? { dispatch: ["tabs/switch-to", { documentId }] } : undefined;
}

function stepTabs(db: AppState, step: 1 | -1): EffectMap | undefined {
  const count = db.tabs.order.length + 1;
  // indexOf gives -1 for the dashboard, or for a document without a tab, and so both count as
  // position 0.
  const shown = db.tabs.order.indexOf(routeParam(db.route, "documentId") ?? "") + 1;
  // Adding count keeps the remainder from being negative: with three documents, one step back from
  // the dashboard is (0 - 1 + 4) % 4 = 3, the last tab.
  return count > 1 ? goToTab(db, (shown + step + count) % count) : undefined;
}

regEventFx("app-bar/go-to-tab", ({ db }, index) => goToTab(db, index));
regEventFx("app-bar/next-tab", ({ db }) => stepTabs(db, 1));
regEventFx("app-bar/previous-tab", ({ db }) => stepTabs(db, -1));

regEventFx("workspace/switch-to-index", ({ db, read }, index) => {
  const workspace = read("workspaces/list")[index];
  // A document's route can carry a workspace id too, so that alone doesn't show that the dashboard
  // is open.
  const onDashboard = routeParam(db.route, "workspaceId") && !routeParam(db.route, "documentId");
  // A stray key must not take a half-filled form away.
  const busy = isAsking(db) || db.route?.name === "invite-members";
  return workspace && onDashboard && !busy ? { "router/navigate": workspaceRoute(workspace) } : undefined;
});

regSub("window/tabs", ({ select, read }) => {
  const { documents, order } = select((db) => db.tabs);
  // An id in the order without its tab is passed over.
  const open = order.flatMap((id) => documents[id] ?? []);
  return [
    { type: "dashboard" },
    ...open.map((tab) => ({
      ...tab,
      type: "document" as const,
      title:
        read("document/title", tab.documentId) || select((db) => db.tabTitles[tab.documentId]) || t("frame/untitled"),
      playMark: tab.mode === "player",
    })),
  ];
});
