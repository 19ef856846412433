import type { Keyspace } from "api/objects";
import type { DocumentId, DocumentValue, EditorId, EntityMap, FolderId, TransactionMeta } from "model/types";

export interface NewDocument {
  readonly documentId: DocumentId;
  /** The document entity and all it reaches. */
  readonly entities: EntityMap;
  readonly editorId: EditorId;
  readonly keyspace: Keyspace;
  readonly folderId?: FolderId;
  readonly name: string;
  /** presentation */
  readonly documentType?: "presentation" | "template";
  readonly meta?: TransactionMeta;
}

export interface CreatedDocument {
  readonly document: DocumentValue;
  /** Until the backend has it. Rejects when it refuses; a document that is too large is gone again by then. */
  readonly pushed: Promise<void>;
}
