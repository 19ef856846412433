// Who holds a share link may not see the keyspace in which the document lies, so their own lists it too.
import type { Dirent, Keyspace } from "api/objects";
import type { Backend } from "backend/context";
import { type DocumentRow, direntOf, getDocument, spaceOf } from "backend/documents/documents";
import { listingIds } from "backend/documents/listing";
import { folderPath } from "backend/folders/tree";
import { derivedId } from "backend/objects/ids";
import { deleteObject, findObject, liveData, putObject, setObject } from "backend/objects/store";
import { displayName, getPerson } from "backend/people/people";
import {
  bestLink,
  documentPrivilege,
  isOpen,
  type LinkRow,
  linksOfDocument,
  linksOfPerson,
} from "backend/share-links/links";
import { setGuestShares } from "backend/workspaces/guests";
import { findEditor } from "backend/workspaces/members";
import { getWorkspace } from "backend/workspaces/workspaces";
import type { UserId, WorkspaceId } from "model/types";

/** The document, or the folder above it that took it into the trash: whoever sees only the copy can't tell. */
function inTrashWith(backend: Backend, document: DocumentRow): Dirent | undefined {
  // Trashing a folder marks that folder and not what lies in it, so the whole path is searched. An
  // entry without live data is passed over.
  const space = spaceOf(document);
  const path = folderPath(backend, space, document.direntId).map((id) => liveData(backend, space, "dirent", id));
  return path.find((dirent) => dirent?.trashedAt !== undefined);
}

function writeCopies(backend: Backend, vspace: Keyspace, document: DocumentRow, link: LinkRow): void {
  const { documentId, workspaceId, direntId } = document;
  // If the link's maker can't be found as an editor any more, the workspace's name stands in for
  // the sharer's.
  const sharer = findEditor(backend, link.createdBy);
  const { name, picture } = getWorkspace(backend, workspaceId);
  setObject(backend, vspace, "share-info", derivedId("share-info", documentId), {
    documentId,
    shareId: link.shareLinkId,
    sharedBy: sharer ? displayName(getPerson(backend, sharer.userId)) : name,
    privilege: documentPrivilege(link),
    workspace: { workspaceId, name, picture },
  });
  // The parent is left out because it names a folder in the document's own keyspace, which the
  // holder may not see.
  const { parent: _, ...dirent } = direntOf(backend, document);
  // Spread last, these two replace the document's own trash marks. If nothing on the path is in
  // the trash, both become undefined.
  const { trashedAt, trashedBy } = inTrashWith(backend, document) ?? {};
  setObject(backend, vspace, "dirent", direntId, { ...dirent, trashedAt, trashedBy });
  // The dirent is skipped because it was just written in its altered form, and a plain copy would
  // bring the parent back. The other listing objects are taken over unchanged.
  for (const id of listingIds(document).filter((id) => id !== direntId)) {
    const original = findObject(backend, spaceOf(document), id)?.object;
    if (original) putObject(backend, vspace, id, original);
  }
}

/**
 * Works out the result from the present state, so the same call adds, updates or removes copies
 * and may be repeated freely. A deleted document counts as one without a link.
 */
export function refreshCopies(backend: Backend, document: DocumentRow, userId: UserId): void {
  const vspace: Keyspace = ["user-vspace", userId];
  const link = document.deletedAt === undefined ? bestLink(backend, document.documentId, userId) : undefined;
  // The ids deleted in the other branch must cover all that writeCopies puts down, or a former
  // holder would keep stale objects in their listing.
  if (link) writeCopies(backend, vspace, document, link);
  else
    for (const id of [derivedId("share-info", document.documentId), ...listingIds(document)])
      deleteObject(backend, vspace, id);
}

/** Those whose links were revoked too. */
export function holdersOf(backend: Backend, { documentId }: DocumentRow): ReadonlySet<UserId> {
  // Links whose address nobody has verified have no userId and drop out. Revoked ones have to stay
  // in, since refreshCopies must still reach their holders to delete the copies. The set names a
  // person with two addresses once.
  return new Set(linksOfDocument(backend, documentId).flatMap(({ userId }) => userId ?? []));
}

export function refreshGuest(backend: Backend, workspaceId: WorkspaceId, userId: UserId): void {
  // The full list is worked out afresh and handed over each time, so a person whose last link was
  // revoked is passed on with an empty one.
  const shares = linksOfPerson(backend, userId)
    .filter((link) => {
      const document = getDocument(backend, link.documentId);
      return isOpen(link) && document.workspaceId === workspaceId && document.deletedAt === undefined;
    })
    .map(({ documentId, createdBy }) => ({ documentId, sharedBy: createdBy }));
  setGuestShares(backend, workspaceId, userId, shares);
}
