import type { SnapshotRequest } from "api/endpoints";
import type { Keyspace } from "api/objects";
import type { PresenceScope } from "app/collaboration/presence/core";
import type { PresenceManager } from "app/collaboration/presence/manager";
import type { DocumentManager, DocumentView } from "app/documents/manager/types";
import type { ObjectManager } from "app/documents/objects/manager/types";
import type { RemoteDataManager } from "lib/remote-data";
import type { Persister } from "lib/storage/crate";
import type { DocumentId, EditorId, Transaction, UserId, WorkspaceId } from "model/types";
import type { Supervisor } from "sync/supervisor";

declare module "lib/resource-proxy/types" {
  interface ResourceTypes {
    /** `transaction`: of a new document; `localFirst`: a local copy opens without a pull; `autoStart`: syncs at once, true. */
    "document-manager": {
      id: readonly [DocumentId];
      opts: {
        readonly editorId?: EditorId;
        readonly transaction?: Transaction;
        readonly localFirst?: boolean;
        readonly autoStart?: boolean;
      };
      resource: DocumentManager;
    };
    /** For pages that only show the document. */
    "document-snapshot": {
      id: readonly [DocumentId];
      opts: Pick<SnapshotRequest, "editorId" | "fetchFlag" | "visitorId" | "userId" | "visit">;
      resource: DocumentView;
    };
    "object-manager": {
      id: Keyspace;
      opts: { readonly editorId?: EditorId; readonly autoStart?: boolean };
      resource: ObjectManager;
    };
    "presence-manager": { id: PresenceScope; opts: { readonly autoStart?: boolean }; resource: PresenceManager };
    "remote-data-manager": { id: readonly [name: string]; opts: {}; resource: RemoteDataManager };
    /** Holds the keyspaces of all folders that others share with the person in the workspace. */
    "shared-keyspaces": { id: readonly [WorkspaceId]; opts: { readonly editorId?: EditorId }; resource: Resource };
    /** The resource factory gives it these options. */
    "sync-supervisor": {
      id: readonly [];
      opts: { readonly persister?: Persister; readonly userId?: UserId };
      resource: Supervisor;
    };
  }
}
