// The ways into the template picker and a template's details, and out again.
import type { SpaceRoot } from "app/dashboard/core";
import { withDashboard } from "app/dashboard/db";
import { isStrayKey } from "app/dashboard/keys";
import { currentPlace, spaceOfPlace, spaceOfRoute } from "app/dashboard/places";
import { templatePickerRoutes } from "app/frame/routes";
import { startMeasure } from "app/services/performance";
import type { AppState } from "app/state";
import { withTemplates } from "app/templates/db";
import { type Route, routeParam } from "lib/router";
import type { FolderId } from "model/types";
import { regFx } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

const isInPicker = ({ route }: AppState) => templatePickerRoutes.has(route?.name);

/** What the folder picker offers first: the place that the page shows, else one that nobody else sees. */
function shownPlace(db: AppState): FolderId | SpaceRoot {
  const place = currentPlace(db);
  return place?.folderId ?? (place && spaceOfPlace(db, place) === "workspace" ? "home" : "private-space");
}

regEventFx("templates/new-presentation", ({ db, read }, place, tracking) => {
  const workspace = read("workspace/current");
  // Inside the picker nothing may happen: the route remembered below would be the picker itself,
  // and going back would lead nowhere.
  if (!workspace || isInPicker(db) || isStrayKey(db, tracking)) return undefined;
  if (workspace.guest) return { dispatch: ["modal/open", "dashboard/guest-create-workspace-modal"] };
  // Keeps just the name and params, which is what "template-picker/back" needs to navigate there
  // again. Without a route it stays undefined, and back then goes to the dashboard.
  const before = db.route && ({ name: db.route.name, params: db.route.params } as Route);
  return {
    db: withTemplates(withDashboard(db, { picked: place ?? shownPlace(db) }), { before }),
    "templates/measure-gallery": true,
    "router/navigate": { name: "template-picker", params: { workspaceId: workspace.workspaceId } },
    "analytics/track": ["template-picker/opened", { ...tracking }],
  };
});

/**
 * The order decides: a route with both a document and a folder counts as "document". Only then
 * come the folder, the home page and the special pages, with "other-page" as the rest.
 */
function origin({ route }: AppState) {
  const folderId = routeParam(route, "folderId");
  if (routeParam(route, "documentId")) return { from: "document", slideCount: readSub("document/slide-ids").length };
  if (folderId) return { from: "folder", itemCount: readSub("dashboard/folder-item-count", folderId) };
  if (route?.name === "home") return { from: "workspace-home" };
  return { from: route?.name === "dashboard" || spaceOfRoute(route) ? "special-page" : "other-page" };
}

regFx("templates/measure-gallery", () => {
  // Read at once and not inside contextFn, because the route will have changed to the picker when
  // the measure ends. The tab, in contrast, is read late, as it belongs to the picker.
  const opened = origin(getState());
  startMeasure("measure/open-template-gallery", "template-gallery-shown", {
    contextFn: () => ({ ...opened, kind: readSub("template-picker/tab") }),
  });
});

regEventDb("template-picker/show-tab", (db, pickerTab) => withTemplates(db, { pickerTab }));

regEventFx("template-picker/back", ({ db }, tracking) => {
  const before = db.templates?.before;
  // The remembered page counts only in the workspace it belongs to. Opened in workspace A and left
  // after a switch to B, the picker leads to the dashboard. The memory is cleared in both cases.
  const isHere = before && routeParam(before, "workspaceId") === db.workspaces.currentId;
  return {
    db: withTemplates(db, { before: undefined }),
    dispatch: isHere ? ["router/navigate", before] : ["tabs/go-to-dashboard"],
    "analytics/track": ["template-picker/left", { ...tracking }],
  };
});

regEventFx("template-details/open", ({ db, read }, templateId, tracking) => {
  const templateName = read("templates/template", templateId)?.name;
  const viewed = { "analytics/track": ["template/viewed", { ...tracking, templateId, templateName }] } as const;
  // In the picker the details are a route of their own, so the page below can be derived from it.
  // Elsewhere they are a dialog over the page, and the folder picker is set to the place that this
  // page shows.
  if (isInPicker(db)) {
    const params = { workspaceId: db.workspaces.currentId ?? "", templateId };
    return { ...viewed, "router/navigate": { name: "template-details", params } };
  }
  return {
    ...viewed,
    db: withDashboard(db, { picked: shownPlace(db) }),
    dispatch: ["modal/open", "template-details", { templateId }],
  };
});

/**
 * Undefined for a route that isn't a details page: the dialog was then opened over a page that is
 * still there.
 */
function pageBelow({ route }: AppState): Route | undefined {
  if (route?.name === "template-details") {
    return { name: "template-picker", params: { workspaceId: route.params.workspaceId } };
  }
  if (route?.name !== "library-details") return undefined;
  return { name: "library", params: { workspaceId: route.params.workspaceId, libraryFolderKey: "templates" } };
}

regEventFx("template-details/close", ({ db }) => ({
  dispatch: ["modal/close", "template-details"],
  "router/navigate-replace": pageBelow(db),
}));
