import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceObject, KeyspaceQuery, ObjectMap } from "api/objects";
import type { Listen } from "lib/async/emitter";
import type { Resource } from "lib/resource-proxy";
import type { AccessMode } from "lib/storage/crate";
import type { KeyspaceConnector } from "sync/protocols";

/** Keeps one keyspace. */
export interface ObjectManager extends Resource {
  readonly keyspace: Keyspace;
  readonly connector: KeyspaceConnector;
  readonly query?: KeyspaceQuery;
  readonly accessMode: AccessMode;
  readonly listen: Listen<ObjectManagerEvents>;
  /** Reserves the keyspace and reads the local copy; the opener has done it. */
  init(): Promise<ObjectMap>;
  /** With unsent writes and deleted objects. */
  objects(): ObjectMap;
  /** Of the last pull. */
  version(): number;
  /** Shows them at once; the next sync sends them. */
  write(objects: ObjectMap): ObjectMap;
  start(): void;
  stop(): Promise<void>;
  /** Drops the local copy with the unsent writes. After `stop`. */
  clear(): Promise<void>;
  /**
   * Pushes, then pulls. A waiting request that a newer one replaces settles with that one.
   * Rejects at the first failure, though the manager goes on trying where that may help.
   */
  sync(): Promise<void>;
  /** Until the next pull has succeeded. */
  waitForPull(): Promise<void>;
  /** At once if there has been a pull, else the same. */
  waitUntilReady(): Promise<void>;
  /** Nothing left to push. */
  isSynced(): boolean;
}

/** The backend keeps something else than what was written here, or can no longer be told. */
export interface OverruledWrite {
  readonly id: ObjectId;
  readonly written: KeyspaceObject;
  /** What the backend had when this was written; absent: nothing under the id. */
  readonly base?: KeyspaceObject;
}

/** Puts what was written here together with what the backend has from elsewhere. Nothing: the latter holds. */
export type JoinWrites = (write: OverruledWrite, kept: KeyspaceObject | undefined) => KeyspaceObject | undefined;

export interface ObjectManagerEvents {
  /** Only what changed. */
  change: [objects: ObjectMap];
  /** Everything, after a pull that replaced it. */
  reset: [objects: ObjectMap];
  "pull-succeeded": [];
  "push-succeeded": [];
  "pull-failed": [error: Error];
  "push-failed": [error: Error];
  /** After the change that it brings; also for what an earlier window had written. */
  overruled: [writes: readonly OverruledWrite[]];
  close: [];
}
