import type { ObjectId } from "api/ids";
import type { Dirent, DocumentDirent, FolderDirent } from "api/objects";
import type { Backend } from "backend/context";
import {
  type DocumentRow,
  findDocument,
  getDocument,
  isSpace,
  type Space,
  updateDocument,
  workspaceOfSpace,
} from "backend/documents/documents";
import { createDocument, folderInUse, noteReparented } from "backend/documents/lifecycle";
import { standInDirentId } from "backend/documents/push-endpoint";
import { canManageTemplate, may } from "backend/documents/rights";
import { canEditPlace, refreshFolderShares } from "backend/folders/shares";
import { deleteEntry, isInOthersTrash, noteTrashed } from "backend/folders/trash";
import { folderContents, folderPath, isFolder } from "backend/folders/tree";
import { tell } from "backend/happenings";
import { store, type Write } from "backend/keyspaces/write";
import { deleteObject, findObject, findObjectEverywhere, renewCheckpoint } from "backend/objects/store";
import { findMember, type Member } from "backend/workspaces/members";
import { isUuid } from "lib/id";

/** Every check of a right walks up the folders. */
const maxDepth = 100;

interface DirentWrite extends Write<"dirent"> {
  readonly space: Space;
  readonly member: Member;
}

export function writeDirent(backend: Backend, pushed: Write<"dirent">): void {
  const { keyspace: space, id, by } = pushed;
  const stored = pushed.stored?.data;
  if (!isSpace(space) || !isUuid(id)) return;
  const member = findMember(backend, workspaceOfSpace(backend, space) ?? "", by.person.userId);
  if (!member) return;
  const write = { ...pushed, space, member };
  const data = withPlaceInUse(backend, write);
  if (stored && !canEditPlace(backend, member.userId, space, stored.parent)) {
    // Of a folder shared with them for editing, people may change the name; its place stays its owner's.
    if (data && stored.entryType === "folder" && canEditPlace(backend, member.userId, space, id))
      store(backend, write, { ...stored, name: data.name });
    return;
  }
  if (!data) {
    if (!stored || !canDelete(backend, write, stored)) return;
    noteCopyElsewhere(backend, write, stored);
    deleteEntry(backend, space, id, stored, by);
    return;
  }
  if (!isAllowedPlace(backend, write, data) || (stored && stored.entryType !== data.entryType)) return;
  if (stored && data.trashedAt !== stored.trashedAt && !canDelete(backend, write, stored)) return;
  if (data.entryType === "folder") writeFolder(backend, write, data);
  else if (stored) changeDocument(backend, write, data, stored as DocumentDirent);
  else listDocument(backend, write, data);
}

/**
 * What a person did offline may come after the end of a folder. A presentation that was to go there then stays where it
 * was, a new one comes to the top of its space, and either keeps its name and its readers.
 */
function withPlaceInUse(backend: Backend, { space, member, stored, data }: DirentWrite): Dirent | undefined {
  const before = stored?.data.parent;
  if (data?.entryType !== "document" || data.parent === undefined || data.parent === before) return data;
  const hasContent = (findDocument(backend, data.documentId)?.seqId ?? 0) > 0;
  const isInUse = hasContent
    ? isFolder(backend, space, data.parent) && !isInOthersTrash(backend, space, data.parent, member.editorId)
    : folderInUse(backend, space, data.parent) !== undefined;
  return isInUse ? data : { ...data, parent: before };
}

/** A folder of the same keyspace, never the dirent itself or one below it, and none that the writer may only view. */
function isAllowedPlace(backend: Backend, { space, id, member, stored }: DirentWrite, { parent }: Dirent): boolean {
  if (parent !== undefined && !isFolder(backend, space, parent)) return false;
  if (parent !== stored?.data.parent && isInOthersTrash(backend, space, parent, member.editorId)) return false;
  const path = folderPath(backend, space, parent);
  return path.length < maxDepth && !path.includes(id) && canEditPlace(backend, member.userId, space, parent);
}

/** Not by way of a folder either may a member remove other people's templates. */
function canDelete(backend: Backend, { space, id, member }: DirentWrite, dirent: Dirent): boolean {
  const entries =
    dirent.entryType === "folder" ? folderContents(backend, space, id).map(([, entry]) => entry) : [dirent];
  return entries.every(
    (entry) =>
      entry.entryType === "folder" ||
      may(backend, getDocument(backend, entry.documentId), member.userId, "document:delete"),
  );
}

/** Whoever moves a document to another workspace makes a copy there before they delete it here. */
function noteCopyElsewhere(backend: Backend, { member, meta: { movedTo } }: DirentWrite, dirent: Dirent): void {
  const copy = typeof movedTo === "string" ? findDocument(backend, movedTo) : undefined;
  if (dirent.entryType !== "document" || !copy || copy.workspaceId === member.workspaceId) return;
  // So that no two can lead to each other.
  if (copy.deletedAt !== undefined) return;
  if (!may(backend, copy, member.userId, "document:delete")) return;
  updateDocument(backend, getDocument(backend, dirent.documentId), { movedTo: copy.documentId });
}

function storeDirent(backend: Backend, write: DirentWrite, data: Dirent): void {
  const before = write.stored?.data;
  const isNewlyTrashed = data.trashedAt !== undefined && before?.trashedAt === undefined;
  const trashedBy = isNewlyTrashed ? write.member.editorId : before?.trashedBy;
  store(backend, write, { ...data, trashedBy: data.trashedAt === undefined ? undefined : trashedBy });
  if (isNewlyTrashed) noteTrashed(backend, write.space, write.id);
}

function writeFolder(backend: Backend, write: DirentWrite, data: FolderDirent): void {
  const { space, id, stored } = write;
  // The tombstone of a document's dirent is what the document is restored from.
  if (!stored && "documentId" in (findObject(backend, space, id)?.object.data ?? {})) return;
  const topFolder = () => folderPath(backend, space, id).at(-1);
  const topBefore = topFolder();
  storeDirent(backend, write, data);
  if (stored && stored.data.trashedAt !== data.trashedAt) {
    for (const [, entry] of folderContents(backend, space, id))
      if (entry.entryType === "document")
        tell(backend, "listing-changed", { document: getDocument(backend, entry.documentId) });
  }
  if (stored && space[0] === "private-space" && topFolder() !== topBefore) {
    renewCheckpoint(backend, space);
    refreshFolderShares(backend, space[1]);
  }
}

function changeDocument(backend: Backend, write: DirentWrite, data: DocumentDirent, stored: DocumentDirent): void {
  const { userId } = write.member;
  const document = getDocument(backend, stored.documentId);
  if (data.documentId !== stored.documentId || !may(backend, document, userId, "document:write")) return;
  const changesType = (data.documentType === "template") !== (stored.documentType === "template");
  if (changesType && !canManageTemplate(backend, document, userId)) return;
  noteReparented(backend, write.space, stored.parent, data.parent);
  storeDirent(backend, write, data);
  tell(backend, "document-changed", { document });
}

/** A document has one place: only a new one can be listed, under an id that names nothing else anywhere. */
function listDocument(backend: Backend, write: DirentWrite, data: DocumentDirent): void {
  const { space, id: direntId, member, by } = write;
  const known = findDocument(backend, data.documentId);
  if (isTaken(backend, direntId) || (known && !hasStandInDirent(known, write))) return;
  storeDirent(backend, write, data);
  if (!known) {
    createDocument(backend, { documentId: data.documentId, space, direntId }, member, by.at);
    return;
  }
  for (const { keyspace } of findObjectEverywhere(backend, known.direntId))
    deleteObject(backend, keyspace, known.direntId);
  renewCheckpoint(backend, space);
  tell(backend, "document-changed", { document: updateDocument(backend, known, { direntId }) });
}

/** A refused write leaves a tombstone without data, which takes nothing. */
function isTaken(backend: Backend, id: ObjectId): boolean {
  return findObjectEverywhere(backend, id).some(({ object }) => Object.keys(object.data).length > 0);
}

/** The maker's own dirent came after the first transaction. */
function hasStandInDirent(document: DocumentRow, { space, member }: DirentWrite): boolean {
  const { documentId, direntId, spaceId, deletedAt } = document;
  return (
    direntId === standInDirentId(documentId) &&
    deletedAt === undefined &&
    spaceId === space[1] &&
    spaceId === member.editorId
  );
}
