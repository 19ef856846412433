import type { Answer, Endpoints } from "api/endpoints";
import type { SeqId } from "api/ids";
import type { Keyspace, KeyspaceQuery, ObjectMap } from "api/objects";
import type { DocumentId, EditorId } from "model/types";

/** The version of a keyspace that was never pulled. */
export const NOTHING_PULLED = -1;
/** Below every version: a pull from here brings everything. */
export const NEVER_STORED = -2;

/** `full`: the connector always answers with the whole set. */
export type PulledObjects = Omit<Answer<"/pull-objects">, "full"> & { readonly full: boolean };

/** An object manager's way to its backend. */
export interface KeyspaceConnector {
  readonly keyspace: Keyspace;
  pull(
    sinceVersion: number,
    options?: { readonly checkpoint?: string; readonly query?: KeyspaceQuery },
  ): Promise<PulledObjects>;
  /** Without a `writerId`: under the connector's own. */
  push(write: {
    readonly objects: ObjectMap;
    readonly version: number;
    readonly writerId?: string;
  }): Promise<Answer<"/push-objects">>;
}

/** A document manager's. */
export interface DocumentConnector {
  pull(document: {
    readonly documentId: DocumentId;
    readonly editorId: EditorId;
    readonly since: SeqId;
  }): Promise<Answer<"/fetch-document-details">>;
  pullSnapshot(document: {
    readonly documentId: DocumentId;
    readonly editorId?: EditorId;
  }): Promise<Answer<"/fetch-document-snapshot">>;
  push(write: Endpoints["/push-transaction"]["params"]): Promise<Answer<"/push-transaction">>;
}

/** Says when to sync. */
export interface SyncStrategy {
  start(): void;
  stop(): void;
  /** Gives the way to stop. */
  onSync(sync: () => void): () => void;
}
