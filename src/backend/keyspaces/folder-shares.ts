import { folderShareSchema } from "api/rules/objects";
import type { Backend } from "backend/context";
import type { Space } from "backend/documents/documents";
import { isTopLevelFolder, refreshFolderShares } from "backend/folders/shares";
import { store, storeDeletion, type Write } from "backend/keyspaces/write";
import { findObject } from "backend/objects/store";
import { asMember, findEditor } from "backend/workspaces/members";

/** Only the owner shares, only a top-level folder of their own, and only with a member of the same workspace. */
export function writeFolderShare(backend: Backend, write: Write<"share-info">): void {
  const { keyspace, id, data, stored, by } = write;
  const owner = asMember(findEditor(backend, keyspace[1]));
  if (owner?.userId !== by.person.userId) return;
  const { editorId: ownerId, workspaceId } = owner;
  if (data) {
    if (!folderShareSchema.matches(data) || data.ownerId !== ownerId || data.workspaceId !== workspaceId) return;
    const space: Space = ["private-space", ownerId];
    const member = asMember(findEditor(backend, data.memberId));
    if (
      member?.workspaceId !== workspaceId ||
      member.editorId === ownerId ||
      !isTopLevelFolder(backend, space, data.itemId)
    )
      return;
    // Its twin in the workspace's keyspace has the same id, and must neither replace anything nor change hands.
    const twin = findObject(backend, ["workspace", workspaceId], id)?.object;
    const shared = twin?.meta.type === "share-info" && folderShareSchema.matches(twin.data) ? twin.data : undefined;
    const isOwnTwin = shared?.ownerId === ownerId && shared.memberId === data.memberId;
    if (twin && !isOwnTwin) return;
    store(backend, write, { ...data, sharedBy: ownerId });
  } else if (stored) {
    storeDeletion(backend, write);
  }
  refreshFolderShares(backend, ownerId);
}
