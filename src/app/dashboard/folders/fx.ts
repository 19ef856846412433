/*
 * Answers a person's wishes about dashboard folders by returning effects: dialogs, writes of
 * directory entries, navigation, tracking and alerts. Creating, renaming and deleting each run
 * over two events. The first checks what it can and opens a dialog, whose answer dispatches the
 * second; an empty folder is deleted without a dialog. The second event looks the place or folder
 * up again in the state of that moment, since somebody may have removed it while the dialog stood
 * open. The `details` travel from event to event only to reach the tracking.
 */
import { typeCodes } from "api/objects";
import { catalogueOf, folderIdsIn, folderPath } from "app/dashboard/catalogue";
import { tellFailure } from "app/dashboard/failures";
import { joinFolderName } from "app/dashboard/folder-name";
import { canTakeFolder } from "app/dashboard/folders/core";
import { isStrayKey } from "app/dashboard/keys";
import { isSpaceRoot, locationOfPlace, placeOf, spaceOfPlace, spaceRoute } from "app/dashboard/places";
import { t } from "app/dashboard/texts";
import { discard } from "app/dashboard/trash/core";
import { ALERT_TIMEOUT, changeDirent, notice, storeDirent } from "app/dashboard/writes";
import { currentKeyspace, keyspaceKindLabel } from "app/documents/keyspaces/core";
import { keyspaceObjects } from "app/documents/objects/core";
import { typedUuid } from "lib/id";
import { appendPath } from "lib/net/url";
import { buildPath } from "lib/router";
import { dispatch, regEventFx } from "store/events";

regEventFx("dashboard/create-folder", ({ db }, parent = "home", details) => {
  if (!placeOf(db, parent) || isStrayKey(db, details)) return undefined;
  const onSubmit = (words: string, emoji?: string) =>
    dispatch(["dashboard/save-new-folder", parent, joinFolderName(words, emoji), details]);
  return { dispatch: ["modal/open", "dashboard/name-modal", { create: true, name: t("folder/new-name"), onSubmit }] };
});

regEventFx("dashboard/save-new-folder", ({ db }, parent, name, details) => {
  const place = placeOf(db, parent);
  // The parent can vanish while the name is being typed. The message repeats the typed name, so
  // that the person knows which folder was not made.
  if (!place) return tellFailure(t("folder/parent-gone", { name: name.trim() }));
  const { keyspace, folderId } = place;
  // Made here rather than by the write, because the navigation below must lead to the same id that
  // is stored.
  const id = typedUuid(typeCodes.dirent);
  // Levels above the new folder's parent: a parent path of three folders gives 2. An empty path
  // would give -1, which Math.max turns into 0.
  const depth = Math.max(0, folderPath(catalogueOf(db), folderId).length - 1);
  const tracked = {
    depth,
    source: details?.source,
    inputMethod: details?.via,
    keyspaceKind: keyspaceKindLabel(keyspace),
  };
  return {
    fx: [storeDirent({ keyspace, id }, { entryType: "folder", name, parent: folderId })],
    "analytics/track": ["dashboard/folder-created", tracked],
    "router/navigate": spaceRoute(db.workspaces.currentId ?? "", spaceOfPlace(db, place), id),
  };
});

regEventFx("dashboard/rename-folder", ({ db }, folderId, details) => {
  const folder = catalogueOf(db).folders.get(folderId);
  // Also covers a folder that is not in the catalogue: its access is then undefined, which is not
  // "edit".
  if (folder?.access !== "edit") return undefined;
  // The dialog handles words and emoji apart; they are joined into the one stored name before the
  // save event sees them.
  const onSubmit = (words: string, emoji?: string) =>
    dispatch(["dashboard/save-folder-name", folderId, joinFolderName(words, emoji), details]);
  const { displayName: name, emoji } = folder;
  return { dispatch: ["modal/open", "dashboard/name-modal", { create: false, name, emoji, onSubmit }] };
});

regEventFx("dashboard/save-folder-name", ({ db }, folderId, name, details) => {
  const folder = catalogueOf(db).folders.get(folderId);
  if (!folder) return tellFailure(t("change/refused-gone", { name: name.trim() }));
  // The right to edit is checked again, as it may have been withdrawn since the dialog opened.
  // Here the refusal is told, naming the parent's place, because the person has already typed a
  // name.
  if (folder.access !== "edit") {
    const place = locationOfPlace(db, { keyspace: folder.keyspace, folderId: folder.parent }).name;
    return tellFailure(t("change/refused", { name: name.trim(), place }));
  }
  return {
    fx: [changeDirent(db, folder, { name })],
    "analytics/track": ["dashboard/folder-renamed", { source: details?.source, inputMethod: details?.via }],
  };
});

regEventFx("dashboard/delete-folder", ({ db, read }, folderId, details) => {
  const { folders, entries } = catalogueOf(db);
  const folder = folders.get(folderId);
  if (!folder) return undefined;
  const event = ["dashboard/delete-folder-and-contents", folderId, details] as const;
  // Looking one level down is enough: anything deeper would have to lie in a child folder, and
  // then `children` is not empty.
  const isEmpty = folder.children.length === 0 && ![...entries.values()].some(({ parent }) => parent === folderId);
  if (isEmpty) return { dispatch: event };
  const trash = read("feature-flags/enabled", "trash");
  const props = {
    message: t("delete/question", { name: folder.displayName }),
    comment: t(trash ? "delete/folder-to-trash" : "delete/folder-for-good"),
    confirmLabel: t(trash ? "delete/to-trash" : "delete/for-good"),
    confirmClassName: "error dashboard-confirm-folder-delete-button",
    confirmTestId: "dashboard-confirm-folder-delete-button",
  };
  return { dispatch: ["confirmation-dialog/open", { props, event }] };
});

regEventFx("dashboard/delete-folder-and-contents", ({ db, read }, folderId, details) => {
  const catalogue = catalogueOf(db);
  const folder = catalogue.folders.get(folderId);
  // The right to take the folder is checked at the deletion itself, so it holds for the direct way
  // and for the confirmed one alike.
  if (!folder || !canTakeFolder(folder)) return undefined;
  const inside = new Set(folderIdsIn(folder));
  // Documents at any depth below the folder, not just those directly in it. Entries without a
  // parent are left out.
  const entries = [...catalogue.entries.values()].filter(({ parent }) => parent && inside.has(parent));
  // The slice counts on folderIdsIn naming the folder itself first: [f, g, h] leaves g and h. The
  // folder is handed to `discard` separately, so it must not be among its own contents.
  const contents = [...[...inside].slice(1), ...entries.map(({ id }) => id)];
  const tracked = {
    keyspaceKind: keyspaceKindLabel(folder.keyspace),
    depth: folderPath(catalogue, folderId).length - 1,
    source: details?.source,
    inputMethod: details?.via,
  };
  // The alert's type is also what "dashboard/folder-gone" searches the queue for, so the two
  // strings must stay equal. Every document inside gets its tab closed, wherever in the folder it
  // lay.
  return {
    "dispatch-n": [
      [
        "alerts/show",
        {
          type: "dashboard/folder-deleted-alert",
          name: folder.name.trim(),
          trashedId: folderId,
          timeout: ALERT_TIMEOUT,
        },
      ],
      ...entries.map(({ documentId }) => ["tabs/close-document", { documentId }] as const),
    ],
    fx: [discard(db, folder, read("feature-flags/enabled", "trash"), contents)],
    "analytics/track": ["dashboard/folder-deleted", tracked],
  };
});

regEventFx("dashboard/folder-gone", ({ db }, name, instead) => {
  const workspace = currentKeyspace(db);
  // A workspace that is lost takes all folders along, and says so itself.
  if (!workspace || Object.keys(keyspaceObjects(db, workspace)).length === 0) return undefined;
  // While the alert of the person's own deletion is still queued, a second notice about the same
  // folder would only repeat it. The navigation happens in both cases.
  const isOwnDeed = db.alerts.queue.some(({ type }) => type === "dashboard/folder-deleted-alert");
  return {
    "router/navigate-replace": instead,
    ...(!isOwnDeed && { dispatch: notice({ icon: "folder", message: t("folder/gone", { name }) }) }),
  };
});

regEventFx("dashboard/open-folder", ({ db }, folderId, details) => {
  const path = folderPath(catalogueOf(db), folderId);
  // Counts from 1, unlike the `depth` tracked above: a path of three folders gives level 3 here
  // but depth 2 there.
  const opts = { source: details?.source, folderLevel: path.length };
  // The outermost folder of the path decides the space. With an empty path there is no route to
  // give, and the value is undefined.
  return {
    "router/navigate": path[0] && { ...spaceRoute(db.workspaces.currentId ?? "", path[0].space, folderId), opts },
  };
});

regEventFx("dashboard/copy-folder-link", ({ db }, which) => {
  const folder = catalogueOf(db).folders.get(which);
  if (!folder && !isSpaceRoot(which)) return undefined;
  // `which` is a folder's id or the name of a space root. Without a folder, "home" stands for the
  // workspace and the other root for the private space.
  const space = folder?.space ?? (which === "home" ? "workspace" : "private");
  const url = appendPath(
    db.config.base_web_url,
    buildPath(spaceRoute(db.workspaces.currentId ?? "", space, folder?.id)),
  );
  const types = {
    workspace: "dashboard/folder-link-copied",
    private: "dashboard/private-folder-link-copied",
    shared: "dashboard/shared-folder-link-copied",
  } as const;
  // Sharing goes before space, but only for the wording: a shared folder in the private space gets
  // the "shared" alert, while its link still names the private space.
  return { "dashboard/copy-link": { url, alert: { type: types[folder?.sharedWithOthers ? "shared" : space] } } };
});
