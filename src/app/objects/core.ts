import type { ObjectId } from "api/ids";
import type {
  DocumentDirent,
  DocumentRecord,
  DocumentShare,
  Excerpt,
  FolderShare,
  ObjectKind,
  ObjectKinds,
  ObjectMeta,
  WorkspaceEditor,
} from "api/objects";
import type { DocumentId, EditorId, FolderId } from "app/entities/types";

/** An object's data as subscriptions give it. */
export type WithId<Data> = Data & { readonly id: ObjectId };

export type ObjectEntry = {
  readonly [Kind in ObjectKind]: readonly [
    kind: Kind,
    id: ObjectId,
    data: ObjectKinds[Kind],
    meta?: Omit<ObjectMeta, "type">,
  ];
}[ObjectKind];

export type ObjectKey = readonly [kind: ObjectKind, id: ObjectId];

/** Lists kept up to date from a keyspace's live objects: name and result. */
export interface LiveQueries {
  readonly documents: Readonly<Record<DocumentId, WithId<DocumentDirent>>>;
  readonly excerpts: Readonly<Record<DocumentId, WithId<Excerpt>>>;
  readonly records: Readonly<Record<DocumentId, WithId<DocumentRecord>>>;
  /** A folder has one for each person. */
  readonly shares: Readonly<Record<DocumentId | FolderId, readonly WithId<DocumentShare | FolderShare>[]>>;
  readonly editors: Readonly<Record<EditorId, WithId<WorkspaceEditor>>>;
}
