// Making, moving, deleting and restoring. None of these checks a right.
import type { ObjectId, Time } from "api/ids";
import type { DocumentDirent } from "api/objects";
import type { Backend } from "backend/context";
import {
  type Actor,
  type DocumentRow,
  direntOf,
  getDocument,
  type Space,
  spaceOf,
  updateDocument,
} from "backend/documents/documents";
import { listingIds, writeExcerpt, writeRecord } from "backend/documents/listing";
import { dropLog } from "backend/documents/log";
import { folderSharesIn } from "backend/folders/shares";
import { folderPath, isFolder } from "backend/folders/tree";
import { tell } from "backend/happenings";
import { type Job, scheduleJob, type Timing } from "backend/jobs";
import { allLiveData, deleteObject, dropKeyspace, liveData, renewCheckpoint, setObject } from "backend/objects/store";
import type { Member } from "backend/workspaces/members";
import { DAY } from "lib/time";
import type { DocumentId, FolderId } from "model/types";

/**
 * How long deleted documents and spaces can still be brought back before their content is dropped.
 */
const gracePeriod = 30 * DAY;

/** For what ends 30 days after `since`; asking again under the same key starts the days anew. */
export function afterGracePeriod(key: string, since: Time): Timing {
  // Counted from `since`, not from now: for something deleted 10 days ago the delay is 20 days.
  // The huge atLatest keeps repeated requests from running into an upper limit.
  return { key, delay: since + gracePeriod - Date.now(), atLatest: Number.MAX_SAFE_INTEGER / 2 };
}

/** Gives the document its place; its content comes with its maker's first transaction. The dirent is the caller's to write. */
export function createDocument(
  backend: Backend,
  place: { readonly documentId: DocumentId; readonly space: Space; readonly direntId: ObjectId },
  maker: Member,
  at: Time,
): DocumentRow {
  const {
    documentId,
    direntId,
    space: [scope, spaceId],
  } = place;
  const { workspaceId, editorId: createdBy } = maker;
  // At seqId 0 the document has a place but no content yet, and the push endpoint takes only an
  // initial transaction for it.
  const document = {
    documentId,
    workspaceId,
    scope,
    spaceId,
    direntId,
    createdBy,
    createdAt: at,
    updatedAt: at,
    seqId: 0,
    maxBytes: 0,
  };
  backend.db.insert("documents", document);
  return document;
}

/** Those who see only a shared folder of a private space aren't told what happens outside it, so they start anew. */
export function noteReparented(
  backend: Backend,
  space: Space,
  from: FolderId | undefined,
  to: FolderId | undefined,
): void {
  if (space[0] !== "private-space" || folderSharesIn(backend, space).length === 0) return;
  // Only the last folders of the two paths are compared, so a move that leaves that one the same
  // renews nothing.
  if (folderPath(backend, space, from).at(-1) !== folderPath(backend, space, to).at(-1))
    renewCheckpoint(backend, space);
}

/**
 * Writes the dirent in the space that the row names, so the row must have been updated first.
 * Without content, at seqId 0, there is nothing to draw a record or excerpt from; they follow with
 * the first transaction.
 */
function list(backend: Backend, document: DocumentRow, dirent: DocumentDirent): void {
  setObject(backend, spaceOf(document), "dirent", document.direntId, dirent);
  if (document.seqId > 0) {
    writeRecord(backend, document);
    writeExcerpt(backend, document);
  }
  tell(backend, "document-changed", { document });
}

/**
 * Goes by the space in the row it is given, so it must get the row from before a move.
 */
function unlist(backend: Backend, document: DocumentRow): void {
  for (const id of listingIds(document)) deleteObject(backend, spaceOf(document), id);
}

export function moveDocument(
  backend: Backend,
  document: DocumentRow,
  target: Space,
  parent: FolderId | undefined,
): void {
  // Read before unlist, which deletes the dirent from the old space.
  const dirent = direntOf(backend, document);
  const [scope, spaceId] = target;
  // Within one space the ids stay the same and list overwrites the objects; deleting them first is
  // only needed when the space changes.
  if (spaceId === document.spaceId) noteReparented(backend, target, dirent.parent, parent);
  else unlist(backend, document);
  list(backend, updateDocument(backend, document, { scope, spaceId }), { ...dirent, parent });
}

/** Without `by` nobody is notified. */
export function deleteDocument(backend: Backend, document: DocumentRow, by?: Actor): void {
  const { documentId } = document;
  if (by) tell(backend, "document-deleting", { document, by });
  unlist(backend, document);
  // One instant serves both the row and the job, so the 30 days run from exactly what the row
  // says.
  const deletedAt = Date.now();
  tell(backend, "document-changed", { document: updateDocument(backend, document, { deletedAt }) });
  // Keyed by document: one that is restored and deleted again gets its full 30 days from the later
  // deletion.
  scheduleJob(backend, purgeDocument, documentId, afterGracePeriod(documentId, deletedAt));
}

/**
 * Drops the content but keeps the row, with deletedAt set, so the id stays taken and a new initial
 * transaction for it is refused.
 */
export const purgeDocument: Job<DocumentId> = {
  kind: "purge-document",
  run(backend, documentId) {
    const document = getDocument(backend, documentId);
    // Restoring doesn't call off the job, so a document that is in use again has to be spared
    // here.
    if (document.deletedAt === undefined) return;
    dropLog(backend, documentId);
    dropKeyspace(backend, ["document", documentId]);
    updateDocument(backend, document, { seqId: 0, maxBytes: 0 });
  },
};

/** With all its documents; nobody is notified of each. */
export function deleteSpace(backend: Backend, space: Space): void {
  // Documents deleted earlier have no live dirent any more, so their own 30 days aren't started
  // anew. Dirents of other types need no step of their own; they go with the keyspace.
  for (const dirent of allLiveData(backend, space, "dirent").values()) {
    if (dirent.entryType === "document") deleteDocument(backend, getDocument(backend, dirent.documentId));
  }
  scheduleJob(backend, purgeSpace, space, afterGracePeriod(space[1], Date.now()));
}

export const purgeSpace: Job<Space> = { kind: "purge-space", run: dropKeyspace };

/** The folder, or the top of its space when it is gone or in the trash. */
export function folderInUse(backend: Backend, space: Space, folderId: FolderId | undefined): FolderId | undefined {
  // Where no live dirent is found, trashedAt is undefined as well, so it is isFolder that must
  // rule out a folder that is gone.
  const isInUse = (id: FolderId) =>
    isFolder(backend, space, id) && liveData(backend, space, "dirent", id)?.trashedAt === undefined;
  // One trashed folder anywhere on the path is enough to answer undefined, even if the folder
  // itself isn't marked.
  return folderPath(backend, space, folderId).every(isInUse) ? folderId : undefined;
}

/**
 * Undoes deletion and trashing alike, and writes the listing again, since deleting took it away.
 */
export function restoreDocument(backend: Backend, document: DocumentRow): void {
  const space = spaceOf(document);
  // The trash marks are picked out only to leave them behind; the parent is taken apart because it
  // may have gone meanwhile.
  const { trashedAt: _at, trashedBy: _by, parent, ...dirent } = direntOf(backend, document);
  const restored = updateDocument(backend, document, { deletedAt: undefined, movedTo: undefined });
  list(backend, restored, { ...dirent, parent: folderInUse(backend, space, parent) });
}
