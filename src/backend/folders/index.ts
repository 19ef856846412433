/*
 * Ends the shares of a member who leaves a folder or the workspace, and keeps the workspace's
 * copies of shares in step with membership. A share is found by its copy, but what gets deleted is
 * the owner's original.
 */
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { folderSharesIn, refreshFolderShares } from "backend/folders/shares";
import { emptyTrash } from "backend/folders/trash";
import { endpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import { deleteObject } from "backend/objects/store";
import { type Member, requireMember } from "backend/workspaces/members";
import type { FolderId } from "model/types";
import { z } from "zod";

/** Of one folder, or of all that are shared with the member. */
function endShares(backend: Backend, { workspaceId, editorId }: Member, folderId?: FolderId): void {
  for (const [id, { memberId, itemId, ownerId }] of folderSharesIn(backend, ["workspace", workspaceId])) {
    // Without a `folderId`, `itemId` is compared with itself, so every share of this member
    // passes.
    if (memberId !== editorId || itemId !== (folderId ?? itemId)) continue;
    deleteObject(backend, ["private-space", ownerId], id);
    // Removes the copy, which has lost its original, and tells the member's user.
    refreshFolderShares(backend, ownerId);
  }
}

const leaveSharedFolder = endpoint({
  path: "/leave-shared-folder",
  params: z.object({ editorId: uuid, folderId: uuid }),
  handle: (backend, { folderId }, { editor }) => endShares(backend, requireMember(editor), folderId),
});

export const folders: Feature = {
  endpoints: [leaveSharedFolder],
  jobs: [emptyTrash],
  on: {
    "member-joined": (backend, { member }) => refreshFolderShares(backend, member.editorId),
    "member-left"(backend, { member }) {
      endShares(backend, member);
      // Now the shares they gave: the copies go, but originals for top-level folders stay, and
      // "member-joined" repeats them again.
      refreshFolderShares(backend, member.editorId);
    },
  },
};
