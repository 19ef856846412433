/*
 * Endpoints that change where a document is and who may see it, without touching its content. Each
 * looks up the document and checks the caller's rights first, then leaves the change to functions
 * that check none, such as moveDocument and setPublic. Refusals are thrown, so what follows a
 * check can count on it. Joining by document differs in that it can itself give the caller access,
 * so there the rights are checked late.
 */
import type { Backend } from "backend/context";
import {
  type DocumentRow,
  direntOf,
  findDocument,
  isSpace,
  spaceOf,
  updateDocument,
  workspaceOfSpace,
} from "backend/documents/documents";
import { moveDocument } from "backend/documents/lifecycle";
import { writeRecord } from "backend/documents/listing";
import { accessTo, openDocument } from "backend/documents/rights";
import { canEditPlace } from "backend/folders/shares";
import { isInOthersTrash, noteTrashed } from "backend/folders/trash";
import { isFolder } from "backend/folders/tree";
import { tell } from "backend/happenings";
import { endpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import { keyspaceParam } from "backend/keyspaces/access";
import { findObject } from "backend/objects/store";
import { conflict, forbidden, notFound } from "backend/refusal";
import { joinIfOpen } from "backend/workspaces/joining";
import { findMember } from "backend/workspaces/members";
import { workspaceRecord } from "backend/workspaces/records";
import { logger } from "lib/logging";
import { z } from "zod";

const log = logger("backend/documents");

const documentParams = z.object({ editorId: uuid, documentId: uuid });

const move = endpoint({
  path: "/move-document",
  params: documentParams.extend({ folderId: uuid.optional(), targetKeyspace: keyspaceParam }),
  handle(backend, { editorId, documentId, folderId, targetKeyspace: target }, { person: { userId } }) {
    // Moving takes the document away from where it was, so it needs the right to delete it.
    const { document } = openDocument(backend, documentId, userId, "document:delete");
    // A keyspace need not be a space: a document has one too, and nothing can be put there.
    if (!isSpace(target) || workspaceOfSpace(backend, target) !== document.workspaceId) {
      throw forbidden("A presentation can only be moved within its workspace.");
    }
    if (!canEditPlace(backend, userId, target, folderId)) throw forbidden("You may not put presentations there.");
    if (folderId !== undefined && !isFolder(backend, target, folderId)) throw notFound("There is no such folder.");
    if (isInOthersTrash(backend, target, folderId, editorId)) throw notFound("That folder is in the trash.");
    const inTheWay = findObject(backend, target, document.direntId)?.object;
    // The dirent keeps its id in the new space, so a live object there would be overwritten. A
    // deleted one may well be this document's own, left from an earlier stay, and doesn't stand in
    // the way. Within the same space the object found is the dirent itself.
    if (target[1] !== spaceOf(document)[1] && inTheWay && inTheWay.meta.deletedAt === undefined) {
      throw conflict("Something else has this presentation's id there.");
    }
    const { trashedAt } = direntOf(backend, document);
    moveDocument(backend, document, target, folderId);
    // moveDocument carries trashedAt over with the rest of the dirent, so a trashed document is
    // still trashed in its new space.
    if (trashedAt !== undefined) noteTrashed(backend, target, document.direntId);
  },
});

/**
 * Checks no right; that is the caller's part. Asking for what is already so changes nothing, so
 * publishing twice keeps the first publishedAt, while unpublishing clears it and publishing again
 * sets a new time.
 */
export function setPublic(backend: Backend, current: DocumentRow, isPublic: boolean): void {
  if (isPublic === (current.publishedAt !== undefined)) return;
  const document = updateDocument(backend, current, { publishedAt: isPublic ? Date.now() : undefined });
  // The record in the listing carries the public flag, so it has to follow the row.
  writeRecord(backend, document);
  tell(backend, "document-changed", { document });
}

const publication = (path: "/publish-document" | "/unpublish-document", isPublic: boolean) =>
  endpoint({
    path,
    params: documentParams,
    handle(backend, { documentId }, { person }) {
      setPublic(backend, openDocument(backend, documentId, person.userId, "document:publish").document, isPublic);
      return { documentId, public: isPublic };
    },
  });

const requestReview = endpoint({
  path: "/request-document-review",
  params: z.object({ documentId: uuid }),
  handle(backend, { documentId }, { person }) {
    const { document } = openDocument(backend, documentId, person.userId);
    // Asking again, or for a document that isn't marked unsafe, is answered like any other request
    // but does nothing, so the log gets one warning per review.
    if (document.unsafeAt === undefined || document.reviewRequestedAt !== undefined) return;
    updateDocument(backend, document, { reviewRequestedAt: Date.now() });
    log.warn(`A review of the presentation ${documentId}, which is marked unsafe, was asked for.`);
  },
});

const joinByDocument = endpoint({
  path: "/join-workspace-by-document",
  params: z.object({ documentId: uuid }),
  handle(backend, { documentId }, { person: { userId } }) {
    // Not openDocument, because the caller may have no access until they have joined.
    const document = findDocument(backend, documentId);
    if (!document || document.deletedAt !== undefined) throw notFound("There is no such presentation.");
    const { workspaceId } = document;
    // Joining is no way into a private space.
    const member = (document.scope === "workspace" ? joinIfOpen : findMember)(backend, workspaceId, userId);
    // Must come after joining, since membership can be what gives access. Seeing the document only
    // because it is public doesn't count.
    const access = accessTo(backend, document, userId);
    if (!access || access.isPublicOnly)
      throw forbidden("You have no access to this presentation.", { code: "no-access" });
    // A guest with access but no membership gets an undefined workspace and only the privilege.
    return { workspace: member && workspaceRecord(backend, member), viewer: access.privilege };
  },
});

export const manageEndpoints = [
  move,
  publication("/publish-document", true),
  publication("/unpublish-document", false),
  requestReview,
  joinByDocument,
];
