/*
 * Describes a document that is to be created: its content, its editor and its place, which is a
 * keyspace and, if given, a folder in it.
 */
import type { Keyspace } from "api/objects";
import type { DocumentId, EditorId, EntityMap, FolderId, TransactionMeta } from "app/entities/types";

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
