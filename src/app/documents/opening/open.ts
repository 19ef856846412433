import { documentPersister, snapshotPersister } from "app/documents/idb/databases";
import type { DocumentManager, ManagerOptions } from "app/documents/manager";
import { readSnapshot } from "app/documents/manager/impl/common";
import { createDocumentManager } from "app/documents/manager/impl/crate";
import { createSnapshotManager } from "app/documents/manager/impl/snapshot";
import { createSwitchover } from "app/documents/manager/impl/switchover";
import { objectsOfKind } from "app/documents/objects/core";
import { wireEvents, wireStorageEvents } from "app/documents/opening/events";
import { classifyFailure } from "app/documents/sync/failures";
import { supervise } from "app/documents/sync/managers";
import { requestFor, windowRealtime } from "app/documents/sync/realtime";
import { fetchDocumentSnapshot, request } from "app/services/api-client";
import { classifyError } from "app/services/api-client/errors";
import { isEnabled } from "app/services/feature-flags/fx";
import { isSafari } from "lib/navigator";
import { awaitResource, heldIds, type Opener, type ResourceId } from "lib/resource-proxy";
import type { DocumentId, EditorId, EntityMap } from "model/types";
import { getState } from "store/state";
import { documentConnector } from "sync/connector/remote";
import { realtimeStrategy } from "sync/realtime";
import { rationSyncs } from "sync/strategies/ration";

const POLLING_INTERVAL = 5000;
const SNAPSHOT_POLLING_INTERVAL = 10_000;

/** The backend gives a new document the place that its entry names, so the entry has to be there first. */
async function pushListing(documentId: DocumentId): Promise<void> {
  for (const id of heldIds("object-manager")) {
    const manager = await awaitResource(id);
    if (!manager || manager.isSynced()) continue;
    const isListing = objectsOfKind(manager.objects(), "dirent").some(
      (dirent) => "documentId" in dirent && dirent.documentId === documentId,
    );
    // Out of a folder that is no longer shared with the person, the entry comes into their own space by itself.
    if (isListing)
      await manager.sync().catch(({ cause }: Error) => classifyError(cause) === "forbidden" || Promise.reject(cause));
  }
}

function isAlone(documentId: DocumentId): boolean {
  const presence = getState().presence.documents[documentId];
  return presence !== undefined && !presence.offline && Object.keys(presence.members).length === 0;
}

function createManager(resourceId: ResourceId<"document-manager">, editorId: EditorId | undefined): DocumentManager {
  const [, documentId] = resourceId;
  const isPersisted = !isSafari() || isEnabled("force-document-manager-persistence");
  const connector = documentConnector(requestFor(resourceId));
  const shared = { documentId, editorId, connector } satisfies Partial<ManagerOptions>;
  const byTransactions = createDocumentManager({
    ...shared,
    persister: isPersisted ? documentPersister(documentId) : undefined,
    strategy: realtimeStrategy(windowRealtime(), {
      resourceId,
      pollingInterval: POLLING_INTERVAL,
      // What is written here comes back as news, too, and with nobody else there that is nearly all there is.
      wrap: rationSyncs({ applies: () => isAlone(documentId), syncs: 1, per: 2000 }),
    }),
    beforeFirstPush: () => pushListing(documentId),
  });
  if (!isEnabled("document-manager-switchover")) return byTransactions;
  // Each sync fetches the whole document: single changes show at once, a stream of them twice a minute.
  const wrap = rationSyncs({ syncs: 15, per: 30_000 });
  const bySnapshots = createSnapshotManager({
    ...shared,
    persister: isPersisted ? snapshotPersister() : undefined,
    strategy: realtimeStrategy(windowRealtime(), { resourceId, pollingInterval: SNAPSHOT_POLLING_INTERVAL, wrap }),
  });
  return createSwitchover({ "document-manager": byTransactions, "snapshot-manager": bySnapshots });
}

export const openDocumentManager: Opener<"document-manager"> = async (id, { autoStart = true, ...options }) => {
  const [, documentId] = id;
  const spec = { id, opts: { editorId: options.editorId } };
  const manager = createManager(id, options.editorId);
  wireStorageEvents(documentId, manager);
  try {
    await manager.start({ ...options, autoStart: false });
  } catch (error) {
    if (classifyFailure(error) === "forbidden") await manager.clear();
    supervise(spec, manager).end();
    await manager.close();
    throw error;
  }
  wireEvents(documentId, manager);
  const supervision = supervise(spec, manager);
  for (const event of ["local-change", "succeeded", "switchover"] as const) manager.listen(event, supervision.check);
  // The changes leave the manager right after it has told of them.
  manager.listen("set-aside", () => queueMicrotask(supervision.check));
  manager.listen("closed", supervision.end);
  if (autoStart) manager.startSync();
  return manager;
};

export const openDocumentSnapshot: Opener<"document-snapshot"> = async ([, documentId], options) => {
  const snapshot = await fetchDocumentSnapshot({ ...options, documentId });
  readSnapshot(documentId, snapshot);
  return { documentId, snapshot, close: async () => {} };
};

/** As the backend has them; the document need not be open. */
export async function fetchDocumentEntities(document: {
  readonly documentId: DocumentId;
  readonly editorId: EditorId;
}): Promise<EntityMap> {
  return readSnapshot(document.documentId, await documentConnector(request).pullSnapshot(document)).entities;
}
