import type { Keyspace } from "api/objects";
import { createDocument, fetchDocumentEntities } from "app/documents/opening";
import { request } from "app/services/api-client";
import { mapValues } from "lib/collections";
import { findResource, holdResources } from "lib/resource-proxy";
import { copyDocument, withoutAttributes } from "model/entities/copy";
import type { DocumentId, EntityMap } from "model/types";
import { dispatch, dispatchSync } from "store/events";
import type { Effects } from "store/registry";
import { getState } from "store/state";

type Move = Effects["workspace/move-document"];

export async function moveDocument(move: Move): Promise<void> {
  const { source, target } = move;
  const documentId = await (source.editorId === target.editorId ? moveInside(move) : replaceByCopy(move));
  dispatch(["workspace/document-moved", { documentId, keyspace: target.keyspace, folderId: target.folderId }]);
}

async function moveInside({ documentId, source, target }: Move): Promise<DocumentId> {
  const { editorId } = source;
  const syncListing = (keyspace: Keyspace) => findResource(["object-manager", ...keyspace])?.sync();
  // The backend may not have heard yet of the presentation, its new name or the folder.
  await Promise.all([syncListing(source.keyspace), syncListing(target.keyspace)]);
  const params = { editorId, documentId, folderId: target.folderId, targetKeyspace: target.keyspace };
  await request({ path: "/move-document", params });
  dispatch(["workspaces/reload"]);
  // It is moved, also when the lists can't be had.
  await Promise.allSettled([syncListing(target.keyspace), syncListing(source.keyspace)]);
  return documentId;
}

/** A document never changes its workspace: a copy goes there, and the original leaves once the backend has the copy. */
async function replaceByCopy(move: Move): Promise<DocumentId> {
  const { documentId, source, target } = move;
  const owner = `move-document/${documentId}`;
  const original = ["document-manager", documentId] as const;
  const listing = ["object-manager", ...source.keyspace] as const;
  try {
    const held = await holdResources(owner, [
      { id: original, opts: { editorId: source.editorId } },
      { id: listing, opts: { editorId: source.editorId } },
      { id: ["object-manager", ...target.keyspace], opts: { editorId: target.editorId } },
    ]);
    await Promise.all([held.get(original).flush(), held.get(listing).sync()]);
    const entities = await fetchDocumentEntities({ documentId, editorId: source.editorId });
    dispatchSync(["tabs/close-document", { documentId, active: false }]);
    const newDocumentId = await storeCopy(move, entities);
    dispatchSync(["workspace/document-copied", { documentId, newDocumentId, keyspace: source.keyspace }]);
    unlist(documentId, source.keyspace, newDocumentId);
    return newDocumentId;
  } finally {
    await holdResources(owner, []);
  }
}

async function storeCopy({ documentId, title, template, target }: Move, entities: EntityMap): Promise<DocumentId> {
  const copyId = getState().sources.newId();
  const { pushed } = await createDocument({
    ...target,
    documentId: copyId,
    entities: copyForWorkspace(entities, documentId, copyId),
    name: title,
    documentType: template ? "template" : "presentation",
  });
  try {
    await pushed;
  } catch (error) {
    unlist(copyId, target.keyspace);
    throw error;
  }
  return copyId;
}

function copyForWorkspace(entities: EntityMap, documentId: DocumentId, copyId: DocumentId): EntityMap {
  const copy = copyDocument(entities, documentId, copyId, getState().sources.newId);
  if (!copy[copyId]) throw new Error("The presentation has no document entity");
  // A slide that moves is as far as it was, but its assignee is a member of the old workspace.
  return mapValues(copy, (entity) => withoutAttributes(entity, ["assignee"]));
}

/** At once, while the keyspace is still held. */
function unlist(documentId: DocumentId, keyspace: Keyspace, movedTo?: DocumentId): void {
  dispatchSync(["workspace/document-removed", { documentId, keyspace, movedTo }]);
}
