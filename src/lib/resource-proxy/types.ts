import type { SnapshotRequest } from "api/endpoints";
import type { Keyspace } from "api/objects";
import type { DocumentManager, DocumentView } from "app/document/manager/types";
import type { DocumentId, EditorId, Transaction, UserId, WorkspaceId } from "app/entities/types";
import type { ObjectManager } from "app/object/manager/types";
import type { PresenceScope } from "app/presence/core";
import type { PresenceManager } from "app/presence-manager";
import type { Persister } from "lib/crate";
import type { RemoteDataManager } from "lib/remote-data";
import type { Supervisor } from "sync/supervisor";

/** Type of resource: the rest of its id, its options, and what opens. */
export interface ResourceTypes {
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
export type ResourceType = keyof ResourceTypes;

/** Compared by value. */
export type ResourceId<Type extends ResourceType = ResourceType> = {
  [T in Type]: readonly [type: T, ...id: ResourceTypes[T]["id"]];
}[Type];

/** The options of whoever opens first count. */
export type ResourceSpec<Type extends ResourceType = ResourceType> = {
  [T in Type]: { readonly id: ResourceId<T>; readonly opts?: ResourceTypes[T]["opts"] };
}[Type];

export type ResourceOf<Id extends ResourceId> = ResourceTypes[Id[0]]["resource"];

export interface Resource {
  /** Left to the proxy. */
  close(): Promise<void>;
}

export type Opener<Type extends ResourceType> = (
  id: ResourceId<Type>,
  opts: ResourceTypes[Type]["opts"],
) => Promise<ResourceTypes[Type]["resource"]>;
export type Openers = { readonly [Type in ResourceType]: Opener<Type> };

export type ResourceState = "closed" | "opening" | "open" | "closing" | "error";

export interface ResourceEntry {
  readonly id: ResourceId;
  readonly state: ResourceState;
  /** While open. */
  readonly resource?: Resource;
  readonly owners: readonly string[];
}

export interface HeldResources {
  get<const Id extends ResourceId>(id: Id): ResourceOf<Id>;
}
