import type { ObjectId, SeqId, Time } from "api/ids";
import type { DocumentDirent, Keyspace } from "api/objects";
import type { Backend } from "backend/context";
import type { SqlValue } from "backend/database/connection";
import { findObject } from "backend/objects/store";
import type { Person } from "backend/people/people";
import { findEditor, findMember } from "backend/workspaces/members";
import type { DocumentId, EditorId, UserId, WorkspaceId } from "model/types";

/** A keyspace in which documents and folders lie. */
export type Space = Extract<Keyspace, readonly ["workspace" | "private-space", string]>;

export interface DocumentRow {
  readonly documentId: DocumentId;
  readonly workspaceId: WorkspaceId;
  /** Its one place: the dirent `direntId` of this keyspace. */
  readonly scope: Space[0];
  readonly spaceId: string;
  readonly direntId: ObjectId;
  readonly createdBy: EditorId;
  readonly createdAt: Time;
  readonly updatedAt: Time;
  /** 0 between the arrival of its dirent and that of its first transaction. */
  readonly seqId: SeqId;
  /** It is no larger than this. */
  readonly maxBytes: number;
  readonly publishedAt?: Time;
  readonly unsafeAt?: Time;
  readonly reviewRequestedAt?: Time;
  /** The row stays for good, so that the id is never given away again. */
  readonly deletedAt?: Time;
  /** The copy that has taken its place in another workspace. */
  readonly movedTo?: DocumentId;
}

/** Who does something, and when. */
export interface Actor {
  readonly person: Person;
  readonly at: Time;
}

export const now = (person: Person): Actor => ({ person, at: Date.now() });

export function isSpace(keyspace: Keyspace): keyspace is Space {
  return keyspace[0] === "workspace" || keyspace[0] === "private-space";
}

export function spaceOf({ scope, spaceId }: DocumentRow): Space {
  return [scope, spaceId];
}

export function workspaceOfSpace(backend: Backend, [scope, id]: Space): WorkspaceId | undefined {
  return scope === "workspace" ? id : findEditor(backend, id)?.workspaceId;
}

/** Deleted ones too. */
export function findDocument({ db }: Backend, documentId: DocumentId): DocumentRow | undefined {
  return db.get<DocumentRow>("SELECT * FROM documents WHERE documentId = ?", documentId);
}

/** For ids that come from our own tables. */
export function getDocument(backend: Backend, documentId: DocumentId): DocumentRow {
  const document = findDocument(backend, documentId);
  if (!document) throw new Error(`There is no document ${documentId}.`);
  return document;
}

/** Without deleted ones. */
export function documentsOfWorkspace({ db }: Backend, workspaceId: WorkspaceId): readonly DocumentRow[] {
  return db.all<DocumentRow>("SELECT * FROM documents WHERE workspaceId = ? AND deletedAt IS NULL", workspaceId);
}

/** A key that holds `undefined` takes the value away. */
export function updateDocument({ db }: Backend, document: DocumentRow, changes: Partial<DocumentRow>): DocumentRow {
  const columns = Object.keys(changes).map((column) => `${column} = ?`);
  const values: SqlValue[] = Object.values(changes);
  db.run(`UPDATE documents SET ${columns.join(", ")} WHERE documentId = ?`, ...values, document.documentId);
  return { ...document, ...changes };
}

/** That of a deleted document too, as long as it can be restored. */
export function direntOf(backend: Backend, document: DocumentRow): DocumentDirent {
  const stored = findObject(backend, spaceOf(document), document.direntId);
  if (!stored) throw new Error(`The document ${document.documentId} has no dirent.`);
  return stored.object.data as DocumentDirent;
}

export function makerOf(backend: Backend, document: DocumentRow): UserId | undefined {
  return findEditor(backend, document.createdBy)?.userId;
}

/** As whom a person acts in a workspace: their membership, or as a guest their personal editor. */
export function actingEditor(backend: Backend, workspaceId: WorkspaceId, person: Person): EditorId {
  return findMember(backend, workspaceId, person.userId)?.editorId ?? person.editorId;
}
