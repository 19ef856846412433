// A workspace's templates. Others get the version that was last published, whatever has been edited since.
import type { Template } from "api/endpoints";
import type { Time } from "api/ids";
import type { Keyspace } from "api/objects";
import type { Backend } from "backend/context";
import { actingEditor, type DocumentRow, direntOf } from "backend/documents/documents";
import { contentOf } from "backend/documents/log";
import { canManageTemplate, openDocument } from "backend/documents/rights";
import type { Feature } from "backend/feature";
import { galleryTemplate } from "backend/gallery";
import { endpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import { derivedId } from "backend/objects/ids";
import { liveData, setObject } from "backend/objects/store";
import { conflict, forbidden, notFound } from "backend/refusal";
import { findMember } from "backend/workspaces/members";
import { travellingSlides } from "model/entities/travelling";
import type { DocumentId, EditorId, UserId } from "model/types";
import { z } from "zod";

/**
 * The id follows from the document, so publishing again replaces the one record and never adds a
 * second.
 */
const recordId = (documentId: DocumentId) => derivedId("template", documentId);
const keyspaceOf = ({ workspaceId }: DocumentRow): Keyspace => ["workspace", workspaceId];

/**
 * Needs all three: the document lies in the workspace's scope, is marked as a template, and isn't
 * itself in the trash. Both reading and publishing ask this, so a published template that is
 * trashed can't be fetched, although its record remains.
 */
function isInLibrary(backend: Backend, document: DocumentRow): boolean {
  const { documentType, trashedAt } = direntOf(backend, document);
  return document.scope === "workspace" && documentType === "template" && trashedAt === undefined;
}

/** Checks no right. */
export function publishTemplate(
  backend: Backend,
  document: DocumentRow,
  publishedBy: EditorId,
  publishedAt: Time = Date.now(),
): void {
  const { documentId, seqId } = document;
  // Only the position in the document's log is kept, not the slides. If seqId is 12 at publishing
  // and later edits bring the document to 15, the record still says 12 until somebody publishes
  // again.
  const record = { documentId, seqId, publishedAt, publishedBy };
  setObject(backend, keyspaceOf(document), "template", recordId(documentId), record);
}

function workspaceTemplate(backend: Backend, documentId: DocumentId, userId: UserId): Template {
  // Opening comes first, so somebody without access to the document is turned away before anything
  // is said about templates.
  const { document } = openDocument(backend, documentId, userId);
  // A link to the document shows it as it is now, and tells nothing of an earlier version.
  if (!findMember(backend, document.workspaceId, userId)) throw forbidden("This template is another workspace's.");
  const record = liveData(backend, keyspaceOf(document), "template", recordId(documentId));
  // A missing record means that the template was never published, and it gets the same answer as
  // one that has left the library.
  if (!record || !isInLibrary(backend, document)) throw notFound("There is no such template, or it isn't published.");
  // The content is taken as of the published seqId, so later edits stay out of it. The name below
  // is read from the present dirent, so a renaming shows at once without publishing.
  const slides = travellingSlides(contentOf(backend, document, record.seqId).entities, documentId);
  return {
    id: documentId,
    documentId,
    name: direntOf(backend, document).name,
    slides,
    slideCount: slides.length,
    updatedAt: record.publishedAt,
    order: 0,
    categoryKeys: [],
  };
}

const fetchTemplate = endpoint({
  path: "/fetch-template",
  params: z.object({ templateId: uuid }),
  // The gallery is asked first. The workspace's templates are looked through only if it has
  // nothing under this id, and that is when membership is checked.
  handle: (backend, { templateId }, { person }) =>
    galleryTemplate(backend, templateId, person.userId) ?? workspaceTemplate(backend, templateId, person.userId),
});

const publish = endpoint({
  path: "/publish-template",
  params: z.object({ editorId: uuid, documentId: uuid }),
  handle(backend, { documentId }, { person }) {
    const { document } = openDocument(backend, documentId, person.userId);
    // This check has to stand here because publishTemplate makes none of its own.
    if (!canManageTemplate(backend, document, person.userId)) {
      throw forbidden("Only its maker and the workspace's admins may publish a template.");
    }
    // A document still at seqId 0 is refused along with those outside the library.
    if (!isInLibrary(backend, document) || document.seqId === 0) throw conflict("This is no template of the library.");
    publishTemplate(backend, document, actingEditor(backend, document.workspaceId, person));
    // Tells the caller which version is now the published one.
    return { seqId: document.seqId };
  },
});

export const templates: Feature = { endpoints: [fetchTemplate, publish] };
