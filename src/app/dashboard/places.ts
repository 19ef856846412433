/*
 * Translates between the ways of saying where something lies: a route, a space with a folder, and
 * a keyspace with a parent. Places are what moves and new documents are aimed at, and they exist
 * only where the person may add something. Locations are for display and carry a name and a route.
 * Everything is computed from the state or catalogue passed in; nothing is stored.
 */
import { type Catalogue, catalogueOf, findEntry } from "app/dashboard/catalogue";
import type { DashboardEntry, DocumentLocation, FolderNode, Place, SpaceKind, SpaceRoot } from "app/dashboard/core";
import { t } from "app/dashboard/texts";
import { currentKeyspace, privateKeyspace } from "app/documents/keyspaces/core";
import type { AppState } from "app/state";
import { type Route, type RouteState, routeParam } from "lib/router";
import type { DocumentId, FolderId, WorkspaceId } from "model/types";

/**
 * The values serve both as route names and as kinds of location, so a change here has to fit both.
 */
export const ROOT_KINDS = { workspace: "home", private: "private-space", shared: "shared-space" } as const;
export const FOLDER_KINDS = { workspace: "folder", private: "private-folder", shared: "shared-folder" } as const;

/**
 * "shared-space" is left out on purpose of the type: it has no keyspace of its own, as each shared
 * folder lies in the space of its owner.
 */
export const isSpaceRoot = (place: unknown): place is SpaceRoot => place === "home" || place === "private-space";

export const spaceName = (space: SpaceKind): string => t(`space/${space}`);

export function spaceRoute(workspaceId: WorkspaceId, space: SpaceKind, folderId?: FolderId): Route {
  return folderId
    ? { name: FOLDER_KINDS[space], params: { workspaceId, folderId } }
    : { name: ROOT_KINDS[space], params: { workspaceId } };
}

/** The space that a page shows a part of. */
export function spaceOfRoute(route: Pick<RouteState, "name"> | undefined): SpaceKind | undefined {
  if (route?.name === "guest-workspace") return "shared";
  const spaces = ["workspace", "private", "shared"] as const;
  // Both the root and the folder page of a space match; on other pages the result is undefined.
  return spaces.find((space) => route?.name === ROOT_KINDS[space] || route?.name === FOLDER_KINDS[space]);
}

export function locationIn(
  catalogue: Catalogue,
  workspaceId: WorkspaceId,
  { space, parent, documentType }: Pick<DashboardEntry, "space" | "parent" | "documentType">,
): DocumentLocation {
  // Templates come first, because they are shown in the library whatever folder or space they
  // have.
  if (documentType === "template") {
    const route = { name: "library", params: { workspaceId, libraryFolderKey: "templates" } } as const;
    return { kind: "library", name: t("library/templates"), route };
  }
  // A parent that isn't in the catalogue is treated like none: the document then appears at the
  // root of its space, with a route that works.
  const folder = catalogue.folders.get(parent ?? "");
  return {
    kind: (folder ? FOLDER_KINDS : ROOT_KINDS)[space],
    folderId: folder?.id,
    name: folder?.name.trim() ?? spaceName(space),
    route: spaceRoute(workspaceId, space, folder?.id),
  };
}

export function documentLocation(
  catalogue: Catalogue,
  { workspaceId, guest }: { readonly workspaceId: WorkspaceId; readonly guest: boolean },
  documentId: DocumentId,
): DocumentLocation | undefined {
  const entry = findEntry(catalogue, documentId);
  if (!entry) return undefined;
  const params = { workspaceId };
  // Guests are answered before the trash is considered, so for them whatever is found lies in the
  // shared space.
  if (guest) return { kind: "shared-space", name: spaceName("shared"), route: { name: "guest-workspace", params } };
  // An entry that is found but is neither among the listed ones nor shared can only be in the
  // trash.
  if (!catalogue.entries.has(documentId) && !entry.shared)
    return { kind: "trash", name: t("trash/title"), route: { name: "trash", params } };
  return locationIn(catalogue, workspaceId, entry);
}

/** Nothing where this person may add nothing, and for a folder that is gone. */
export function placeOf(state: AppState, where: FolderId | SpaceRoot | undefined): Place | undefined {
  const own = privateKeyspace(state);
  if (!own || !where) return undefined;
  // Without a current workspace keyspace, "home" falls back to the private space.
  if (isSpaceRoot(where)) return { keyspace: (where === "home" && currentKeyspace(state)) || own };
  const folder = catalogueOf(state).folders.get(where);
  return folder?.access === "edit" ? { keyspace: folder.keyspace, folderId: where } : undefined;
}

export function spaceOfPlace(state: AppState, { keyspace: [scope, id] }: Place): SpaceKind {
  if (scope === "workspace") return "workspace";
  // Private spaces differ only by the id of their owner: the person's own is "private", that of
  // anybody else "shared".
  return id === privateKeyspace(state)?.[1] ? "private" : "shared";
}

export function locationOfPlace(state: AppState, place: Place): DocumentLocation {
  const lying = { space: spaceOfPlace(state, place), parent: place.folderId };
  return locationIn(catalogueOf(state), state.workspaces.currentId ?? "", lying);
}

/** The folder or root that it lies in; nothing for what is only shared by a link. */
export function holderOf({ space, parent }: DashboardEntry | FolderNode): FolderId | SpaceRoot | undefined {
  // A document in a folder gives the folder's id; one at the root of the workspace gives "home".
  return parent ?? (space === "shared" ? undefined : ROOT_KINDS[space]);
}

/** Where the page shown would put a new presentation; nothing where this person may add none. */
export function currentPlace(state: AppState): Place | undefined {
  const { route } = state;
  // Beside the open one, so that nothing shows to more people than that does.
  const documentId = routeParam(route, "documentId");
  const open = documentId && catalogueOf(state).entries.get(documentId);
  // An open document that isn't in the catalogue, or is only shared by a link, has no holder, and
  // so there is no place either.
  if (documentId) return placeOf(state, open ? holderOf(open) : undefined);
  // The folder shown wins over the root of its space. Pages outside the spaces count as the
  // workspace, while the root of the shared space gives nothing, since placeOf knows no such root.
  return placeOf(state, routeParam(route, "folderId") ?? ROOT_KINDS[spaceOfRoute(route) ?? "workspace"]);
}
