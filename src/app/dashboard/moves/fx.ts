/*
 * Carries out moves of documents and folders, whether dragged or chosen from a menu. A drag keeps
 * its item and target in the dashboard state; dropping clears both and dispatches what dropEvent
 * decides. The move events check the rules again, since they can also arrive later, from a
 * confirmation. Within one keyspace a move changes the parent of a dirent, while a document that
 * changes keyspace goes through "workspace/move-document" and is reported by
 * "dashboard/move-finished".
 */
import type { Workspace } from "api/objects";
import { catalogueOf, folderPath } from "app/dashboard/catalogue";
import type { DashboardEntry, Place } from "app/dashboard/core";
import { withDashboard } from "app/dashboard/db";
import { tellFailure } from "app/dashboard/failures";
import { allowedPlace, dropEvent, moveEvent } from "app/dashboard/moves/core";
import { locationOfPlace, ROOT_KINDS, spaceOfPlace } from "app/dashboard/places";
import { t } from "app/dashboard/texts";
import { canTakeEntry } from "app/dashboard/trash/core";
import { ALERT_TIMEOUT, changeDirent } from "app/dashboard/writes";
import type { Alert } from "app/frame/alerts/core";
import { dashboardRoute } from "app/frame/tabs/core";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { routeParam } from "lib/router";
import type { FolderId } from "model/types";
import type { EffectMap } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

// Dragging

const NO_DRAG = { dragItem: undefined, dropTarget: undefined };

// Spreading NO_DRAG first drops a target left over from an earlier drag.
regEventDb("dashboard/drag-start", (db, dragItem) => withDashboard(db, { ...NO_DRAG, dragItem }));
regEventDb("dashboard/drag-end", (db) => withDashboard(db, NO_DRAG));

regEventDb("dashboard/set-drop-target", (db, target) => {
  const item = db.dashboard?.dragItem;
  // The target is kept only if a drop on it would do something. A refused one stores undefined,
  // which also takes away the target before it.
  return item ? withDashboard(db, { dropTarget: dropEvent(db, item, target) && target }) : db;
});

// Entering the next target may be handled before leaving the last. Comparing them keeps a late
// leave from clearing the newer target.
regEventDb("dashboard/clear-drop-target", (db, target) =>
  isEqual(db.dashboard?.dropTarget, target) ? withDashboard(db, { dropTarget: undefined }) : db,
);

regEventFx("dashboard/drop", ({ db }, target) => {
  const item = db.dashboard?.dragItem;
  // The item is taken from the old state, before NO_DRAG clears it. A refused drop still ends the
  // drag and dispatches nothing.
  return { db: withDashboard(db, NO_DRAG), dispatch: item && dropEvent(db, item, target) };
});

regSub("dashboard/drag-item", ({ select }) => select((db) => db.dashboard?.dragItem));
regSub("dashboard/drop-target", ({ select }) => select((db) => db.dashboard?.dropTarget));

// Choosing

regEventDb("folder-picker/select", (db, picked) => withDashboard(db, { picked }));
regSub("folder-picker/selection", ({ select }) => select((db) => db.dashboard?.picked));

// The answer may be the move itself, a question or the offline dialog; without one, the person is
// told that the move can't be made.
regEventFx("dashboard/request-move", ({ db }, item, where) => {
  const event = moveEvent(db, item, where, "menu");
  return event ? { dispatch: event } : tellFailure(t("move/no-longer-possible"));
});

// Moving

function destination(db: AppState, folderId: FolderId | undefined) {
  // The depth counts the folders above the destination: a path of three folders gives 2. An empty
  // path would give -1, hence the lower bound of 0.
  return { destinationType: "folder", destinationDepth: Math.max(0, folderPath(catalogueOf(db), folderId).length - 1) };
}

regEventFx("dashboard/move-folder", ({ db }, folderId, target, { source = "", via } = {}) => {
  const folder = catalogueOf(db).folders.get(folderId);
  // Without a target the folder goes to the root of its own space. For a shared folder that is
  // "shared-space", which placeOf takes for a folder id and not for a root.
  const where = target ?? (folder && ROOT_KINDS[folder.space]);
  if (!folder || !where || !allowedPlace(db, { type: "folder", id: folderId, source }, where))
    return tellFailure(t("move/no-longer-possible"));
  return {
    fx: [changeDirent(db, folder, { parent: target })],
    "analytics/track": ["dashboard/folder-moved", { inputMethod: via, source, folderId, ...destination(db, target) }],
  };
});

/**
 * The second part of a keyspace is compared with both ids, as it is a workspace id for a workspace
 * and an editor id for a private space. Nothing comes back for the current workspace, nor for the
 * private space of somebody else in it.
 */
function otherWorkspaceOf({ workspaces }: AppState, { keyspace: [, id] }: Place): Workspace | undefined {
  return Object.values(workspaces.byId).find(
    ({ workspaceId, editorId }) => workspaceId !== workspaces.currentId && (workspaceId === id || editorId === id),
  );
}

function movedAlert(db: AppState, entry: DashboardEntry, to: Place, other: Workspace | undefined): Alert {
  if (!other) {
    const { name, route } = locationOfPlace(db, to);
    return { type: "dashboard/document-moved-alert", name, target: route, timeout: ALERT_TIMEOUT };
  }
  const isPrivate = to.keyspace[0] === "private-space";
  return {
    type: isPrivate ? "dashboard/moved-to-workspace-private-alert" : "dashboard/moved-to-workspace-alert",
    documentTitle: entry.name,
    workspaceName: other.name,
    workspaceId: other.workspaceId,
    timeout: ALERT_TIMEOUT,
  };
}

function moveEffects(db: AppState, entry: DashboardEntry, to: Place, editorId: string): EffectMap {
  const { documentId, name: title, keyspace } = entry;
  const other = otherWorkspaceOf(db, to);
  const alert = movedAlert(db, entry, to, other);
  // The alert can be shown at once here, because the change is made locally. Between keyspaces it
  // travels in successEvent and waits for the request.
  if (isEqual(keyspace, to.keyspace))
    return { dispatch: ["alerts/show", alert], fx: [changeDirent(db, entry, { parent: to.folderId })] };
  return {
    "workspace/move-document": {
      documentId,
      title,
      template: entry.documentType === "template",
      source: { editorId, keyspace },
      target: { ...to, editorId: other?.editorId ?? editorId },
      successEvent: ["dashboard/move-finished", documentId, alert, other !== undefined],
    },
  };
}

regEventFx("dashboard/move-document", ({ db, read }, documentId, to, details) => {
  const { entries, folders } = catalogueOf(db);
  const entry = entries.get(documentId);
  const editorId = read("workspace/current-editor-id");
  // A root counts as open. A folder has to be in the catalogue with edit access, so one that
  // vanished while a question was open is refused.
  const isOpen = to.folderId === undefined || folders.get(to.folderId)?.access === "edit";
  if (!entry || !editorId || !isOpen || !canTakeEntry(db, entry)) return tellFailure(t("move/no-longer-possible"));
  if (!db.online && !isEqual(entry.keyspace, to.keyspace))
    return {
      "dispatch-n": [
        ["modal/close", "dashboard/change-workspace-modal"],
        ["modal/open", "dashboard/offline-move-modal"],
      ],
    };
  const tracked = {
    source: details?.source,
    inputMethod: details?.via,
    documentId,
    ...destination(db, to.folderId),
    fromSpaceKind: `${entry.space}-folder`,
    toSpaceKind: otherWorkspaceOf(db, to) ? "other-workspace" : `${spaceOfPlace(db, to)}-folder`,
  };
  // The effects of the move have no "analytics/track" of their own, so adding it here overwrites
  // nothing.
  return { ...moveEffects(db, entry, to, editorId), "analytics/track": ["dashboard/document-moved", tracked] };
});

// The page is left only if the moved document is the one open and went to another workspace;
// otherwise the route stays as it is.
regEventFx("dashboard/move-finished", ({ db }, documentId, alert, leftWorkspace) => ({
  "dispatch-n": [
    leftWorkspace ? ["modal/close", "dashboard/change-workspace-modal"] : undefined,
    ["alerts/show", alert],
  ],
  // In the other workspace it has another id.
  "router/navigate-replace":
    leftWorkspace && routeParam(db.route, "documentId") === documentId ? dashboardRoute(db) : undefined,
}));
