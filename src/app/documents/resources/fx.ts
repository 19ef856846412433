/*
 * Maps each kind of resource to the function that opens it, for the resource proxy to call with an
 * id and options. The kind is the first element of a resource id.
 */
import { openPresenceManager } from "app/collaboration/presence/manager";
import { supervisorPersister } from "app/documents/idb/databases";
import { openObjectManager } from "app/documents/objects/fx";
import { openDocumentManager, openDocumentSnapshot } from "app/documents/opening";
import { openSharedKeyspaces } from "app/documents/resources/shared-keyspaces";
import { openRemoteDataManager } from "lib/remote-data";
import type { Openers } from "lib/resource-proxy";
import { getState } from "store/state";
import { openSupervisor } from "sync/supervisor";

/**
 * The supervisor's user is read from the session when it opens, not when this module loads, and
 * only if the options name none.
 */
export const resourceFactory: Openers = {
  "document-manager": openDocumentManager,
  "document-snapshot": openDocumentSnapshot,
  "object-manager": openObjectManager,
  "presence-manager": openPresenceManager,
  "remote-data-manager": openRemoteDataManager,
  "shared-keyspaces": openSharedKeyspaces,
  "sync-supervisor": (id, { userId = getState().session.user?.userId }) =>
    openSupervisor(id, { userId, persister: supervisorPersister() }),
};
