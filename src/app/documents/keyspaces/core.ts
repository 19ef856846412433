import { type Dirent, type DocumentDirent, type FolderShare, isLive, type Keyspace, type ObjectMap } from "api/objects";
import { keyspaceObjects, liveQuery, objectsOfKind, type WithId } from "app/documents/objects/core";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import type { DocumentId, EditorId, FolderId, WorkspaceId } from "model/types";

/** The parts of the state that say what lies where. */
export type Listings = Pick<AppState, "objects" | "workspaces">;

function memberIdIn(state: Listings, workspaceId = state.workspaces.currentId): EditorId | undefined {
  return workspaceId && state.workspaces.byId[workspaceId]?.editorId;
}

/** Of the current workspace. */
export function currentKeyspace(state: Listings): Keyspace | undefined {
  const { currentId } = state.workspaces;
  return currentId ? ["workspace", currentId] : undefined;
}

/** The person's own in the current workspace. */
export function privateKeyspace(state: Listings): Keyspace | undefined {
  const editorId = memberIdIn(state);
  return editorId ? ["private-space", editorId] : undefined;
}

/** In whichever of the person's workspaces. */
export function isOwnPrivateSpace(state: Listings, [scope, id]: Keyspace): boolean {
  return scope === "private-space" && Object.values(state.workspaces.byId).some(({ editorId }) => editorId === id);
}

function folderShares(state: Listings, keyspace: Keyspace): readonly FolderShare[] {
  return objectsOfKind(keyspaceObjects(state, keyspace), "share-info").filter((share) => "itemId" in share);
}

function sharesWithPerson(state: Listings, workspaceId: WorkspaceId): readonly FolderShare[] {
  const editorId = memberIdIn(state, workspaceId);
  return folderShares(state, ["workspace", workspaceId]).filter(({ memberId }) => memberId === editorId);
}

/** Private spaces of others who share a folder with the person. */
export function sharedFolderKeyspaces(state: Listings, workspaceId: WorkspaceId): readonly Keyspace[] {
  const owners = new Set(sharesWithPerson(state, workspaceId).map(({ ownerId }) => ownerId));
  return [...owners].map((ownerId) => ["private-space", ownerId]);
}

/** By which the person reaches the folder: its own, or that of the folder at its top. */
function shareOfFolder(state: Listings, workspaceId: WorkspaceId, folderId: FolderId): FolderShare | undefined {
  return sharesWithPerson(state, workspaceId).find(
    ({ ownerId, itemId }) => itemId === topLevelFolderId(keyspaceObjects(state, ["private-space", ownerId]), folderId),
  );
}

export function sharedFolderKeyspace(
  state: Listings,
  workspaceId: WorkspaceId,
  folderId: FolderId,
): Keyspace | undefined {
  const share = shareOfFolder(state, workspaceId, folderId);
  return share && ["private-space", share.ownerId];
}

export function direntAt(objects: ObjectMap, id: string | undefined): Dirent | undefined {
  const object = id === undefined ? undefined : objects[id];
  return object && isLive(object, "dirent") ? object.data : undefined;
}

/** Shared with the person for viewing only, by itself or by a folder above. */
export function isViewOnlyFolder(state: Listings, folderId: FolderId): boolean {
  const { currentId } = state.workspaces;
  return currentId !== undefined && shareOfFolder(state, currentId, folderId)?.privilege === "view";
}

/** Nearest first. Two people's moves can close a circle until the backend has refused one of them. */
export function foldersAbove(objects: ObjectMap, id: string): readonly FolderId[] {
  const path = [id];
  for (let at = direntAt(objects, id)?.parent; at && !path.includes(at); at = direntAt(objects, at)?.parent)
    path.push(at);
  return path.slice(1);
}

export function topLevelFolderId(objects: ObjectMap, folderId: FolderId): FolderId {
  return foldersAbove(objects, folderId).at(-1) ?? folderId;
}

/** For usage tracking. */
export function keyspaceKindLabel([scope]: Keyspace): string {
  return scope === "user-vspace" ? "shared-space" : scope;
}

/** This and what follows: without deleted and trashed ones, and without what lies in a trashed folder. */
export function direntsById(
  state: Listings,
  keyspace: Keyspace,
  entryType?: Dirent["entryType"],
): Readonly<Record<string, WithId<Dirent>>> {
  const objects = keyspaceObjects(state, keyspace);
  const wanted = objectsOfKind(objects, "dirent").filter((dirent) => !entryType || dirent.entryType === entryType);
  return indexBy(
    wanted.filter(({ id }) => !isInTrash(objects, id)),
    ({ id }) => id,
  );
}

function isInTrash(objects: ObjectMap, id: string): boolean {
  return [id, ...foldersAbove(objects, id)].some((at) => direntAt(objects, at)?.trashedAt !== undefined);
}

export function direntOfDocument(
  state: AppState,
  keyspace: Keyspace,
  documentId: DocumentId,
): WithId<DocumentDirent> | undefined {
  const dirent = liveQuery(state, keyspace, "documents")?.[documentId];
  return dirent && !isInTrash(keyspaceObjects(state, keyspace), dirent.id) ? dirent : undefined;
}
