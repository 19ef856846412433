// The owner writes a folder's shares into their private space. Those that count are repeated in the workspace's
// keyspace, where the member finds them.
import type { ObjectId } from "api/ids";
import type { FolderShare, Keyspace } from "api/objects";
import type { Backend } from "backend/context";
import { type Space, workspaceOfSpace } from "backend/documents/documents";
import { folderPath } from "backend/folders/tree";
import { tell } from "backend/happenings";
import { allLiveData, deleteObject, liveData, setObject } from "backend/objects/store";
import { asMember, findEditor, findMember } from "backend/workspaces/members";
import type { EditorId, FolderId, UserId } from "model/types";

export function folderSharesIn(backend: Backend, keyspace: Keyspace): readonly (readonly [ObjectId, FolderShare])[] {
  return [...allLiveData(backend, keyspace, "share-info")].flatMap(([id, share]) =>
    "itemId" in share ? [[id, share] as const] : [],
  );
}

export function isTopLevelFolder(backend: Backend, space: Space, folderId: FolderId): boolean {
  const dirent = liveData(backend, space, "dirent", folderId);
  return dirent?.entryType === "folder" && dirent.parent === undefined;
}

/** The top-level folders of a private space that are shared with a member. None while their owner is away. */
export function sharedFolders(
  backend: Backend,
  ownerId: EditorId,
  memberId: EditorId,
): ReadonlyMap<FolderId, FolderShare["privilege"]> {
  const folders = new Map<FolderId, FolderShare["privilege"]>();
  if (!asMember(findEditor(backend, ownerId))) return folders;
  for (const [, share] of folderSharesIn(backend, ["private-space", ownerId])) {
    if (share.memberId === memberId && folders.get(share.itemId) !== "edit") folders.set(share.itemId, share.privilege);
  }
  return folders;
}

/** What a person may do in a folder of a space, or at its top. "all": it is their workspace, or their private space. */
export function placeAccess(
  backend: Backend,
  userId: UserId,
  space: Space,
  folderId: FolderId | undefined,
): "all" | FolderShare["privilege"] | undefined {
  const workspaceId = workspaceOfSpace(backend, space);
  const member = workspaceId === undefined ? undefined : findMember(backend, workspaceId, userId);
  if (!member) return undefined;
  if (space[0] === "workspace" || space[1] === member.editorId) return "all";
  const topFolder = folderPath(backend, space, folderId).at(-1);
  return topFolder === undefined ? undefined : sharedFolders(backend, space[1], member.editorId).get(topFolder);
}

/** Whether the person may put things there and take them out. */
export function canEditPlace(...place: Parameters<typeof placeAccess>): boolean {
  const access = placeAccess(...place);
  return access === "all" || access === "edit";
}

/** After a change of a private space's folders or shares, or of its owner's membership. */
export function refreshFolderShares(backend: Backend, ownerId: EditorId): void {
  const owner = findEditor(backend, ownerId);
  if (owner?.workspaceId === undefined) return;
  const space: Space = ["private-space", ownerId];
  const workspace: Space = ["workspace", owner.workspaceId];
  for (const [id, { itemId }] of folderSharesIn(backend, space)) {
    if (!isTopLevelFolder(backend, space, itemId)) deleteObject(backend, space, id);
  }
  const counting = new Map(asMember(owner) ? folderSharesIn(backend, space) : []);
  const repeated = folderSharesIn(backend, workspace).filter(([, share]) => share.ownerId === ownerId);
  for (const [id] of repeated) if (!counting.has(id)) deleteObject(backend, workspace, id);
  for (const [id, share] of counting) setObject(backend, workspace, "share-info", id, share);
  for (const memberId of new Set([...repeated, ...counting].map(([, share]) => share.memberId))) {
    const userId = findEditor(backend, memberId)?.userId;
    if (userId) tell(backend, "folder-access-changed", { userId });
  }
}
