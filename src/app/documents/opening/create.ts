/*
 * Creates a document locally and sends it to the backend while it can already be edited.
 * `createDocument` holds the managers the document needs, none of them syncing yet, enters it in
 * its listing and starts the push. The caller gets the document at once, with a promise for the
 * push. The other managers start after the push has succeeded; the listing's starts earlier, as
 * its entry has to go ahead.
 */
import { typeCodes } from "api/objects";
import { presenceResources } from "app/collaboration/presence/manager";
import { documentDirent } from "app/dashboard/core";
import { rememberEntities } from "app/documents/entities/previews";
import { entriesToObjects } from "app/documents/objects/core";
import type { CreatedDocument, NewDocument } from "app/documents/opening/types";
import { isTransient } from "app/services/api-client/errors";
import { errorData } from "lib/error";
import { typedUuid } from "lib/id";
import { type HeldResources, holdResources, type ResourceSpec } from "lib/resource-proxy";
import { slideIdsOf } from "model/entities/read";
import { buildTransaction, entityToOps } from "model/entities/transactions";
import { dispatchSync } from "store/events";
import { getState } from "store/state";
import { createRetries, inBackground } from "sync/runs";

function presenceOf({ documentId, entities }: NewDocument): readonly ResourceSpec<"presence-manager">[] {
  return presenceResources({ documentId, slideId: slideIdsOf(entities, documentId)[0], opts: { autoStart: false } });
}

/** None of them may sync before the backend knows the document. */
function resourcesOf(document: NewDocument): readonly ResourceSpec[] {
  const { documentId, editorId, keyspace, entities } = document;
  // The whole content becomes the operations of one initial transaction, which the document's
  // manager is opened with.
  const ops = Object.values(entities).flatMap((entity) => entityToOps(entity));
  const transaction = buildTransaction(getState().sources, {
    documentId,
    ops,
    meta: { initial: true, ...document.meta },
  });
  const opts = { editorId, autoStart: false };
  return [
    { id: ["object-manager", ...keyspace], opts },
    { id: ["document-manager", documentId], opts: { ...opts, transaction } },
    { id: ["object-manager", "document", documentId], opts },
    ...presenceOf(document),
  ];
}

function list(document: NewDocument, held: HeldResources): string {
  const { keyspace, documentId } = document;
  const listing = held.get(["object-manager", ...keyspace]);
  const direntId = typedUuid(typeCodes.dirent);
  listing.start();
  listing.write(entriesToObjects([["dirent", direntId, documentDirent(document)]]));
  dispatchSync(["document/created", { keyspace, documentId, direntId, userId: getState().session.user?.userId }]);
  rememberEntities(documentId, document.entities);
  return direntId;
}

/**
 * Undoes what `list` did, the previews and the entry, then drops the local document. The managers
 * are still held at this point, because `createDocument` releases them after the push has settled.
 */
async function takeBack({ keyspace, documentId }: NewDocument, direntId: string, held: HeldResources): Promise<void> {
  const manager = held.get(["document-manager", documentId]);
  rememberEntities(documentId, {});
  dispatchSync(["objects/delete-many", keyspace, ["dirent", direntId]]);
  await manager.stop();
  await manager.clear();
  dispatchSync(["documents/forget-local", documentId]);
}

/** The manager sends the entry in the listing ahead of its first push. */
async function push(document: NewDocument, direntId: string, held: HeldResources): Promise<void> {
  const { keyspace, documentId } = document;
  const manager = held.get(["document-manager", documentId]);
  try {
    // Goes on while failures are transient; any other one ends it and is handled below.
    await createRetries(isTransient).run(manager.flush);
  } catch (error) {
    // Status 413 means the content is too large, which sending it again can't change, so the
    // document is withdrawn. After other failures it stays and its manager goes on syncing, unless
    // that was stopped. The error is passed on in each case, so `pushed` rejects.
    if (errorData(error).status === 413) await takeBack(document, direntId, held);
    else if (errorData(error).reason !== "stopped") manager.startSync();
    throw error;
  }
  manager.startSync();
  held.get(["object-manager", "document", documentId]).start();
  inBackground(held.get(["object-manager", ...keyspace]).sync());
  for (const { id } of presenceOf(document)) held.get(id).start();
}

/** Lists and opens the document; resolves when it can be edited. Whoever goes on to edit it holds its manager. */
export async function createDocument(document: NewDocument): Promise<CreatedDocument> {
  // Contains the document's id, so documents created at the same time don't release each other's
  // managers. Holding an empty list under the name lets go of them.
  const owner = `create-document/${document.documentId}`;
  const release = () => holdResources(owner, []);
  try {
    const held = await holdResources(owner, resourcesOf(document));
    // `list` runs first, as an argument, so the entry is written before the push begins. The
    // managers are released when the push settles, whether it succeeded or not.
    const pushed = push(document, list(document, held), held).finally(release);
    inBackground(pushed);
    return { document: held.get(["document-manager", document.documentId]).document(), pushed };
  } catch (error) {
    // Reached when opening or listing failed; from the push on, `finally` above sees to the
    // release.
    await release();
    throw error;
  }
}
