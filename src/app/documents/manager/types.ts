import type { DocumentMeta, DocumentSnapshot } from "api/endpoints";
import type { SeqId } from "api/ids";
import type { SyncAction, SyncFailure } from "app/documents/sync/core";
import type { Listen } from "lib/async/emitter";
import type { Resource, ResourceTypes } from "lib/resource-proxy";
import type { Crate, Persister } from "lib/storage/crate";
import type { DocumentId, DocumentValue, EditorId, EntityId, Op, Transaction } from "model/types";
import type { DocumentConnector, SyncStrategy } from "sync/protocols";

export type StartOptions = ResourceTypes["document-manager"]["opts"];

export interface DocumentManager extends Resource {
  readonly listen: Listen<DocumentManagerEvents>;
  /** With the unsent changes. */
  document(): DocumentValue;
  meta(): DocumentMeta | undefined;
  seqId(): SeqId;
  /** Nothing left to push. */
  isSynced(): boolean;
  /** Applies at once, pushes later. */
  transact(transaction: Transaction): DocumentValue;
  /** Opens the store and loads the document; the opener has done it. */
  start(options?: StartOptions): Promise<void>;
  startSync(): void;
  stop(): Promise<void>;
  /** Drops the local copy; unsent changes are set aside first. After `stop`. */
  clear(): Promise<void>;
  /** Until everything is pushed. Rejects at the first failure, though the manager goes on trying where that may help. */
  flush(): Promise<void>;
  resync(): Promise<void>;
  /** For the developer panel, and to look for a local copy without loading the document. */
  readonly crate: Pick<Crate, "data" | "accessMode" | "open">;
}

export interface DocumentManagerEvents {
  "local-change": [];
  /**
   * From others, with what this device has changed since it last heard of them. `merged`: where both have written.
   * `overtaken`: the changes that the backend has put behind one of theirs. Without these it is this device's own copy
   * that was mended.
   */
  update: [
    document: DocumentValue,
    merged?: readonly EntityId[],
    changes?: readonly Op[],
    overtaken?: readonly Op[],
    others?: readonly Transaction[],
  ];
  /** All that was sent has come back, with what the backend has mended of it. */
  settled: [];
  "meta-changed": [meta: DocumentMeta];
  succeeded: [{ readonly action: SyncAction; readonly at: number }];
  interrupted: [SyncInterruption];
  "write-queue-error": [{ readonly reason: SyncFailure; readonly error?: unknown }];
  /** `persistent`: changes survive a reload. */
  "storage-initialized": [{ readonly persistent: boolean }];
  /** Changes that will never be sent have left the manager: the listener holds their only copy. */
  "set-aside": [changes: SetAside, transactions: readonly Transaction[]];
  closed: [];
  switchover: [{ readonly from: ManagerMode; readonly to: ManagerMode }];
  "switchover-interrupted": [SyncInterruption & { readonly manager: ManagerMode }];
}

export interface SyncInterruption {
  readonly action: SyncAction;
  readonly at: number;
  readonly reason: SyncFailure;
  readonly error: unknown;
}

export interface SetAside {
  /** The backend refused them; the local copy was dropped; this device can't store them. */
  readonly cause: "refused" | "cleared" | "not-stored";
  /** With the changes in it. */
  readonly document: DocumentValue;
  readonly title?: string;
}

/** Transactions, or snapshots for those who may not see the history. */
export type ManagerMode = "document-manager" | "snapshot-manager";

export interface ManagerOptions {
  readonly documentId: DocumentId;
  readonly editorId?: EditorId;
  /** Absent: in memory only. */
  readonly persister?: Persister;
  readonly connector: DocumentConnector;
  readonly strategy: SyncStrategy;
  /** A document without a local copy is loaded as a snapshot, not from its first transaction on; true. */
  readonly snapshotLoad?: boolean;
  /** What the first push of a new document waits for. */
  readonly beforeFirstPush?: () => Promise<void>;
}

export interface DocumentView extends Resource {
  readonly documentId: DocumentId;
  readonly snapshot: DocumentSnapshot;
}
