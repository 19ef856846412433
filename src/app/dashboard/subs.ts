/*
 * Derives what the dashboard shows from the catalogue of folders and documents: lists, trees,
 * counts, titles, load status and the members of shared folders. The subscriptions keep no state
 * of their own; they select from the db or read one another. The sorted list builds on the entries
 * of a location and the chosen sort key, and the folder tree asks for the load status to tell an
 * empty space from one that is still loading. That status in turn depends on which keyspaces the
 * person's workspace consists of.
 */
import type { Keyspace } from "api/objects";
import { catalogueOf, compareNames, findEntry, folderPath, listingOf } from "app/dashboard/catalogue";
import type { DashboardEntry, FolderMember, SortKey } from "app/dashboard/core";
import { currentPlace, documentLocation, spaceName, spaceOfRoute } from "app/dashboard/places";
import { t } from "app/dashboard/texts";
import { managerIdOf } from "app/documents/sync/core";
import { isEqual } from "lib/equal";
import { routeParam } from "lib/router";
import type { FolderId } from "model/types";
import { type Inputs, regSub } from "store/subs";

regSub("dashboard/document-entry", ({ select }, documentId) => findEntry(select(catalogueOf), documentId));

regSub("dashboard/document-location", ({ select, read }, documentId) => {
  const workspace = read("workspace/current");
  return workspace && documentLocation(select(catalogueOf), workspace, documentId);
});

regSub("document/template", ({ read }) => {
  const documentId = read("document/current-id");
  return documentId !== undefined && read("dashboard/document-entry", documentId)?.documentType === "template";
});

regSub("dashboard/folder", ({ select }, folderId) => select(catalogueOf).folders.get(folderId));

regSub("dashboard/folder-path", ({ select }, folderId) => folderPath(select(catalogueOf), folderId).slice(0, -1));

regSub("dashboard/folder-tree", ({ select, read }, space) => {
  const tree = select(catalogueOf).trees[space];
  // An empty tree is an answer only once the space has loaded; until then undefined stands for
  // "not known yet". A tree with folders is given at once, even if some keyspaces are still
  // missing.
  return tree.length > 0 || read("dashboard/list-status", space) === "loaded" ? tree : undefined;
});

const isTemplate = ({ documentType }: DashboardEntry) => documentType === "template";

regSub("dashboard/location-entries", ({ select }, kind, folderId) => {
  const all = [...select(catalogueOf).entries.values()];
  // Templates come from every space, whatever the folder. The other kinds leave templates out:
  // without a space they give all presentations, with one only the direct children of folderId,
  // where undefined matches entries without a parent.
  if (kind === "library") return all.filter(isTemplate);
  const space = spaceOfRoute({ name: kind });
  return all.filter((entry) => !isTemplate(entry) && (!space || (entry.space === space && entry.parent === folderId)));
});

regSub("dashboard/folder-item-count", ({ select }, folderId) => {
  const catalogue = select(catalogueOf);
  const folder = catalogue.folders.get(folderId);
  if (!folder) return 0;
  const { children } = select((db) => listingOf(db, folder.keyspace));
  // Counts presentations at any depth. A folder with 2 presentations, 1 template and a subfolder
  // holding 3 presentations gives 2 + 0 + 3 = 5; the subfolder itself adds nothing. A trashed
  // subfolder is skipped with all its contents.
  const countIn = (id: FolderId): number =>
    (children.get(id) ?? []).reduce((count, [childId, child]) => {
      if (child.trashedAt !== undefined) return count;
      return count + (child.entryType === "folder" ? countIn(childId) : Number(child.documentType !== "template"));
    }, 0);
  return countIn(folderId);
});

regSub("dashboard/sort-key", ({ select }, list) => {
  return select((db) => db.dashboard?.sortKeys?.[list]) ?? (list === "fonts" ? "created-at" : "updated-at");
});

/** Newest first, and without a time last; `isNew`: made here, and the backend has yet to give it its times. */
export function sortPresentations(
  key: SortKey,
  entries: readonly DashboardEntry[],
  isNew: (entry: DashboardEntry) => boolean = () => false,
): readonly DashboardEntry[] {
  if (key === "name") return entries.toSorted((a, b) => compareNames(a.name, b.name));
  const timeOf = (entry: DashboardEntry) =>
    (key === "created-at" ? entry.createdAt : entry.updatedAt) ?? (isNew(entry) ? Number.MAX_SAFE_INTEGER : 0);
  // The sort is stable, so entries with equal times, such as several new ones, keep their order.
  // The input array isn't changed.
  return entries.toSorted((a, b) => timeOf(b) - timeOf(a));
}

regSub("dashboard/sorted-entries", ({ select, read }, kind, folderId) => {
  // The "dashboard" kind ignores the sort key that the person chose.
  const key = kind === "dashboard" ? "updated-at" : read("dashboard/sort-key", "presentations");
  const local = select((db) => db.localDocuments);
  const entries = read("dashboard/location-entries", kind, folderId);
  return sortPresentations(key, entries, ({ documentId }) => local?.[documentId] !== undefined);
});

regSub("dashboard/location-title", ({ read }) => {
  const route = read("page/shown-route");
  const library = (["templates", "fonts", "images", "videos"] as const).find(
    (key) => key === routeParam(route, "libraryFolderKey"),
  );
  if (route?.name === "library" || route?.name === "library-details") return t(`library/${library ?? "title"}`);
  // With the flag off, the trash route falls through to the title of a folder, a space or all
  // presentations.
  if (route?.name === "trash" && read("feature-flags/enabled", "trash")) return t("trash/title");
  const folder = read("dashboard/folder", routeParam(route, "folderId") ?? "");
  const space = spaceOfRoute(route);
  return folder?.name.trim() ?? (space ? spaceName(space) : t("frame/all-presentations"));
});

/**
 * Without a workspace, and for guests, there are no keyspaces to wait for, so
 * dashboard/list-status says "loaded" at once. "shared" includes the workspace's own keyspace, and
 * "all" adds the private one in front.
 */
function keyspacesOf({ read }: Inputs, space: "workspace" | "private" | "shared" | "all"): readonly Keyspace[] {
  const workspace = read("workspace/current");
  if (!workspace || workspace.guest) return [];
  const everyone: Keyspace = ["workspace", workspace.workspaceId];
  const own: Keyspace = ["private-space", workspace.editorId];
  const shared = [everyone, ...read("keyspaces/shared", workspace.workspaceId)];
  return { workspace: [everyone], private: [own], shared, all: [own, ...shared] }[space];
}

regSub("dashboard/list-status", (inputs, space) => {
  const { select, read } = inputs;
  const known = select((db) => db.knownKeyspaces);
  // Known keyspaces are looked up by their joined parts: ["workspace", "w1"] becomes
  // "workspace,w1".
  const missing = keyspacesOf(inputs, space).filter((keyspace) => !known?.[keyspace.join()]);
  if (missing.length === 0) return "loaded";
  const failing = select((db) => db.syncErrors).map(({ key }) => managerIdOf(key));
  const hasFailed = (keyspace: Keyspace) => failing.some((id) => isEqual(id, ["object-manager", ...keyspace]));
  // One failing keyspace among the missing ones is enough for "failed". Sync errors of keyspaces
  // that are already known don't count.
  return read("app/offline") || missing.some(hasFailed) ? "failed" : "loading";
});

regSub("dashboard/current-place", ({ select }) => currentPlace(select((db) => db)));

regSub("shared-folder/members", ({ select, read }, folderId) => {
  const [top] = folderPath(select(catalogueOf), folderId);
  if (!top || top.space === "workspace") return [];
  const self = read("workspace/current-editor-id");
  // Shares are looked up on the top folder only, so a subfolder shows the same people as the
  // folder it lies in.
  const shares = select((db) => listingOf(db, top.keyspace)).folderShares.filter(({ itemId }) => itemId === top.id);
  const members = read("workspace/members");
  // The owner comes first and without a privilege: the second part of a private keyspace is its
  // owner's editorId, as in keyspacesOf. Anyone not found among the workspace's members is left
  // out.
  return [{ memberId: top.keyspace[1], privilege: undefined }, ...shares].flatMap(
    ({ memberId, privilege }): FolderMember[] => {
      const member = members.find(({ editorId }) => editorId === memberId);
      if (!member) return [];
      const { editorId, name, email, picture, color } = member;
      return [{ editorId, name, email, picture, color, privilege, self: editorId === self }];
    },
  );
});
