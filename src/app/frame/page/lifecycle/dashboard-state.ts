/*
 * Carries out what happens around the dashboard's pages when a route is shown or left. On showing,
 * the open document is cleared, workspace and location flags are set and the page view is tracked;
 * the modal or settings panel that the route names opens after that. On leaving, unsynced changes
 * are confirmed first, then state is reset or kept depending on both the route left and the one
 * entered. The two directions share state through the store, and an event that doesn't apply is
 * handed over as false.
 */
import { clearDocumentState } from "app/frame/page/lifecycle/document-state";
import { confirmUnsyncedChanges } from "app/frame/page/lifecycle/leaving";
import { dispatchInOrder } from "app/frame/page/lifecycle/visit";
import { personalRoutes, templatePickerRoutes } from "app/frame/routes";
import { entry } from "lib/config";
import { type Route, type RouteName, type RouteState, routeParam } from "lib/router";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";

/** For tracking. */
const pageTypes: { readonly [Name in RouteName]?: string } = {
  dashboard: "all-presentations",
  home: "workspace",
  folder: "workspace-folder",
  "private-space": "private",
  "private-folder": "private-folder",
  "shared-space": "shared",
  "shared-folder": "shared-folder",
  "guest-workspace": "guest",
  library: "library",
  trash: "trash",
  welcome: "welcome",
};

/** What the parameter "tab" opens over the page. */
const tabEvents: Readonly<Record<string, AppEvent>> = {
  notifications: ["notifications/open-settings", "notifications"],
  "email-preferences": ["notifications/open-settings", "email-preferences"],
  "notifications-preferences": ["notifications/open-settings", "notifications-preferences"],
  "notifications-preferences-success": ["notifications/open-settings", "notifications-preferences", "success"],
  "notifications-preferences-failed": ["notifications/open-settings", "notifications-preferences", "failed"],
};

/** Errands on top of a page: the way back from a presentation doesn't lead to them. */
const detours: readonly RouteName[] = [
  "template-details",
  "invite-members",
  "template-picker",
  "library-details",
  "new-in-workspace",
];

/**
 * Leaving one of these routes closes all modals, except on a move between picker routes. Routes
 * that are absent here, such as "new-in-workspace" or "welcome", leave open modals alone.
 */
const closingModals: readonly RouteName[] = [
  "private-folder",
  "private-space",
  "folder",
  "dashboard",
  "shared-space",
  "shared-folder",
  "trash",
  "library",
  "library-details",
  "home",
  "template-picker",
  "template-details",
  "workspace-editors",
  "workspace-settings",
  "guest-workspace",
  "guest-workspace-sidebar",
  "sidebar",
  "settings",
  "workspace-notifications",
];

const isPickerRoute = ({ name }: RouteState) => templatePickerRoutes.has(name);

/** Shows the dashboard's page, and opens the modal that its route names. */
export function openModalRoute(route: RouteState): void {
  enterDashboard(route);
  const tab = routeParam(route, "tab") ?? "";
  // The tab comes from the address, so a plain lookup of "constructor" would find a member that
  // objects inherit; `hasOwn` lets just the keys above through. Without a tab the result is false.
  const tabEvent = Object.hasOwn(tabEvents, tab) && tabEvents[tab];
  // The picker goes first so that a template's details, when the route names them, open above it.
  dispatchInOrder(isPickerRoute(route) && ["modal/open", "template-picker"], openingEvent(route), tabEvent);
}

function openingEvent(route: RouteState): AppEvent | false {
  switch (route.name) {
    case "template-picker":
      // The caller opens the picker itself; what is closed here are details that may still lie
      // over it.
      return ["modal/close", "template-details"];
    case "template-details":
      return ["modal/open", "template-details", { templateId: route.params.templateId }];
    case "library-details": {
      const { libraryFolderKey, libraryItemId: templateId } = route.params;
      return libraryFolderKey === "templates" && ["modal/open", "template-details", { templateId }];
    }
    case "workspace-editors":
      return ["workspace/fetch-editors"];
    case "new-in-workspace":
      return ["dashboard/create-presentation"];
    default:
      return false;
  }
}

function enterDashboard(route: RouteState): void {
  const { name } = route;
  clearDocumentState();
  dispatchInOrder(
    ["workspace/set-current", routeParam(route, "workspaceId")],
    [
      "location/set",
      {
        guest: name === "guest-workspace" || name === "guest-workspace-sidebar",
        sharedSpace: name === "shared-space" || name === "shared-folder",
        sharedFolder: name === "shared-folder",
        privateSpace: name === "private-space" || name === "private-folder",
      },
    ],
    entry("desktop-app") && ["app-bar/set-template-route", isPickerRoute(route)],
  );
  const pageType = pageTypes[name];
  // Routes without a page type, for example "template-details", end here untracked; the state
  // above has been set for them all the same.
  if (!pageType) return;
  // The cookie's name counts only at the start or after "; ", so a longer name that merely ends
  // alike doesn't match. Its value isn't looked at.
  const inBeta = getState().session.user?.publishingBeta && /(^|; )accessed-publishing-beta=/.test(document.cookie);
  const action = inBeta ? { action: "open-publishing-beta-page" } : undefined;
  // `route.opts` is spread last and so wins over a `pageType` or `action` of the same name.
  dispatch(["analytics/track-event", "dashboard/page-viewed", { pageType, ...action, ...route.opts }]);
}

export async function leaveDashboard(left: RouteState, entered: RouteState): Promise<void> {
  // If this rejects, nothing below runs and the page's state stays as it was.
  await confirmUnsyncedChanges(left, entered);
  // Going back must not open the settings panel again, hence no tab; "generate" is remembered as
  // the dashboard.
  const remembered = {
    name: left.name === "generate" ? "dashboard" : left.name,
    params: { ...left.params, tab: undefined },
  };
  // Else the way back would lead from one to the other for ever.
  const isBetweenPersonal = personalRoutes.has(left.name) && personalRoutes.has(entered.name);
  dispatchInOrder(
    // A page in a workspace sets its own when it shows; until then this one stays whole.
    !routeParam(entered, "workspaceId") && ["workspace/set-current"],
    !(detours.includes(left.name) || isBetweenPersonal) && ["dashboard/set-last-route", remembered as Route],
    // Below a template's details the picker stays as it is.
    closingModals.includes(left.name) && !(isPickerRoute(left) && isPickerRoute(entered)) && ["modal/close", "all"],
    left.name === "workspace-editors" && ["workspaces/reload"],
    entry("desktop-app") && ["app-bar/set-template-route", false],
  );
}
