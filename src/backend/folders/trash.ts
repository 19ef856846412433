/*
 * Deletes trashed entries of a space for good once their grace period is over. noteTrashed
 * schedules the job emptyTrash, which looks the dirent up again when it runs and hands it to
 * deleteEntry; that removes documents through their own lifecycle and folders through the object
 * store. isInOthersTrash stands apart from this path and only reads the folder tree.
 */
import type { ObjectId } from "api/ids";
import type { Dirent } from "api/objects";
import type { Backend } from "backend/context";
import { type Actor, getDocument, now, type Space } from "backend/documents/documents";
import { afterGracePeriod, deleteDocument } from "backend/documents/lifecycle";
import { refreshFolderShares } from "backend/folders/shares";
import { folderContents, folderPath } from "backend/folders/tree";
import { type Job, scheduleJob } from "backend/jobs";
import { deleteObject, liveData } from "backend/objects/store";
import { getPerson } from "backend/people/people";
import { findEditor } from "backend/workspaces/members";
import type { EditorId, FolderId } from "model/types";

/** What went there would be deleted with it, by somebody who never saw it. */
export function isInOthersTrash(
  backend: Backend,
  space: Space,
  folderId: FolderId | undefined,
  editorId: EditorId,
): boolean {
  // The path starts with the folder itself, so it counts as well as those above it. Without a
  // folder the path is empty and the answer is false. A trashed folder that names nobody in
  // trashedBy counts as somebody else's.
  return folderPath(backend, space, folderId).some((id) => {
    const folder = liveData(backend, space, "dirent", id);
    return folder?.trashedAt !== undefined && folder.trashedBy !== editorId;
  });
}

/** A document, or a folder with all that is in it. */
export function deleteEntry(backend: Backend, space: Space, id: ObjectId, dirent: Dirent, by?: Actor): void {
  // Collected before anything is deleted, because the contents are found through the parent links
  // of live dirents.
  const contents = dirent.entryType === "folder" ? folderContents(backend, space, id) : [];
  // The entry itself comes last, after all that lies in it.
  for (const [entryId, entry] of [...contents, [id, dirent] as const]) {
    if (entry.entryType === "document") deleteDocument(backend, getDocument(backend, entry.documentId), by);
    else deleteObject(backend, space, entryId);
  }
  if (dirent.entryType === "folder" && space[0] === "private-space") refreshFolderShares(backend, space[1]);
}

export const emptyTrash: Job<{ readonly space: Space; readonly id: ObjectId }> = {
  kind: "empty-trash",
  run(backend, { space, id }) {
    const dirent = liveData(backend, space, "dirent", id);
    // The entry may have been restored or deleted since the job was scheduled; then there is
    // nothing to do.
    if (dirent?.trashedAt === undefined) return;
    // Without a known editor the deletion still goes ahead, but with no actor.
    const editor = dirent.trashedBy === undefined ? undefined : findEditor(backend, dirent.trashedBy);
    deleteEntry(backend, space, id, dirent, editor && now(getPerson(backend, editor.userId)));
  },
};

/** The days count by the backend's clock, whatever time the dirent names. */
export function noteTrashed(backend: Backend, space: Space, id: ObjectId, since = Date.now()): void {
  scheduleJob(backend, emptyTrash, { space, id }, afterGracePeriod(`${space[1]} ${id}`, since));
}
