import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceObject, ObjectKind, ObjectKinds } from "api/objects";
import type { Backend } from "backend/context";
import type { OpenTransaction } from "backend/database/connection";
import { tell } from "backend/happenings";
import { read, write } from "lib/codec/transit";
import { isEqual } from "lib/equal";

export interface StoredObject {
  readonly keyspace: Keyspace;
  readonly id: ObjectId;
  readonly object: KeyspaceObject;
  /** The keyspace's version at its last change. */
  readonly version: number;
  /** The version at which a person last wrote it, and as which writer. The backend's own changes leave it alone. */
  readonly written?: { readonly version: number; readonly writerId: string };
}

interface ObjectRow {
  readonly scope: Keyspace[0];
  readonly spaceId: string;
  readonly id: ObjectId;
  readonly body: string;
  readonly version: number;
  readonly writtenVersion?: number;
  readonly writerId?: string;
}

export const maxObjectBytes = 1024 * 1024;

const inKeyspace = "SELECT * FROM objects WHERE scope = ? AND spaceId = ?";

/** 0 until something has been written. */
export function keyspaceVersion({ db }: Backend, keyspace: Keyspace): number {
  const row = db.get<{ version: number }>("SELECT version FROM keyspaces WHERE scope = ? AND spaceId = ?", ...keyspace);
  return row?.version ?? 0;
}

/** Deleted ones too. */
export function findObject({ db }: Backend, keyspace: Keyspace, id: ObjectId): StoredObject | undefined {
  const row = db.get<ObjectRow>(`${inKeyspace} AND id = ?`, ...keyspace, id);
  return row && fromRow(row);
}

/** The objects of this id in all keyspaces, deleted ones too. */
export function findObjectEverywhere({ db }: Backend, id: ObjectId): readonly StoredObject[] {
  return db.all<ObjectRow>("SELECT * FROM objects WHERE id = ?", id).map(fromRow);
}

/** Deleted ones too, in the order of their changes. */
export function changedObjects({ db }: Backend, keyspace: Keyspace, sinceVersion: number): readonly StoredObject[] {
  return db.all<ObjectRow>(`${inKeyspace} AND version > ? ORDER BY version`, ...keyspace, sinceVersion).map(fromRow);
}

export function liveData<Kind extends ObjectKind>(
  { db }: Backend,
  keyspace: Keyspace,
  kind: Kind,
  id: ObjectId,
): ObjectKinds[Kind] | undefined {
  const row = db.get<ObjectRow>(`${inKeyspace} AND id = ? AND kind = ? AND deletedAt IS NULL`, ...keyspace, id, kind);
  return row && readBody<Kind>(row).data;
}

export function allLiveData<Kind extends ObjectKind>(
  { db }: Backend,
  keyspace: Keyspace,
  kind: Kind,
): ReadonlyMap<ObjectId, ObjectKinds[Kind]> {
  const rows = db.all<ObjectRow>(`${inKeyspace} AND kind = ? AND deletedAt IS NULL`, ...keyspace, kind);
  return new Map(rows.map((row) => [row.id, readBody<Kind>(row).data]));
}

/** Those whose stored form holds a text, such as an id: the others aren't read at all. */
export function liveDataHolding<Kind extends ObjectKind>(
  { db }: Backend,
  keyspace: Keyspace,
  kind: Kind,
  text: string,
): readonly ObjectKinds[Kind][] {
  return db
    .all<ObjectRow>(`${inKeyspace} AND kind = ? AND deletedAt IS NULL AND instr(body, ?)`, ...keyspace, kind, text)
    .map((row) => readBody<Kind>(row).data);
}

/** Likewise in everybody's own keyspaces, deleted ones too. */
export function personalObjectsHolding({ db }: Backend, kind: ObjectKind, text: string): readonly StoredObject[] {
  const sql = "SELECT * FROM objects WHERE scope = 'user-vspace' AND kind = ? AND instr(body, ?)";
  return db.all<ObjectRow>(sql, kind, text).map(fromRow);
}

/** Stores an object, live or deleted; `writerId` marks a person's own write. Tells whether anything changed. */
export function putObject(
  backend: Backend,
  keyspace: Keyspace,
  id: ObjectId,
  object: KeyspaceObject,
  writerId?: string,
): boolean {
  if (isEqual(findObject(backend, keyspace, id)?.object, object)) return false;
  writeRow(backend, keyspace, id, object, writerId);
  return true;
}

/** The backend's own write of a live object. */
export function setObject<Kind extends ObjectKind>(
  backend: Backend,
  keyspace: Keyspace,
  kind: Kind,
  id: ObjectId,
  data: ObjectKinds[Kind],
): boolean {
  const { deletedAt: _, ...meta } = findObject(backend, keyspace, id)?.object.meta ?? {};
  return putObject(backend, keyspace, id, { data, meta: { ...meta, type: kind } });
}

/** The backend's own deletion. The data stay in the tombstone. */
export function deleteObject(backend: Backend, keyspace: Keyspace, id: ObjectId): boolean {
  const object = findObject(backend, keyspace, id)?.object;
  if (!object || object.meta.deletedAt !== undefined) return false;
  return putObject(backend, keyspace, id, { ...object, meta: { ...object.meta, deletedAt: Date.now() } });
}

/** Lets the stored value count as changed now, so that every client pulls it again. Where there is none, a tombstone. */
export function touchObject(backend: Backend, keyspace: Keyspace, id: ObjectId, kind: ObjectKind): void {
  const tombstone = { data: {}, meta: { type: kind, deletedAt: Date.now() } };
  writeRow(backend, keyspace, id, findObject(backend, keyspace, id)?.object ?? tombstone);
}

/** For a keyspace that nobody can open any more. */
export function dropKeyspace(backend: Backend, keyspace: Keyspace): void {
  backend.db.run("DELETE FROM objects WHERE scope = ? AND spaceId = ?", ...keyspace);
  renewCheckpoint(backend, keyspace);
}

/** Every client's next pull brings the whole set, and they drop what is missing there. */
export function renewCheckpoint({ db }: Backend, keyspace: Keyspace): void {
  db.run("UPDATE keyspaces SET purges = purges + 1 WHERE scope = ? AND spaceId = ?", ...keyspace);
}

const versionsTaken = new WeakMap<OpenTransaction, Map<string, number>>();

/** The version that this transaction's changes to the keyspace get. The first call raises it and has it announced. */
export function nextVersion(backend: Backend, keyspace: Keyspace): number {
  return backend.db.transaction((transaction) => {
    const taken = versionsTaken.get(transaction) ?? new Map<string, number>();
    const name = keyspace.join(" ");
    const known = taken.get(name);
    if (known !== undefined) return known;
    const version = keyspaceVersion(backend, keyspace) + 1;
    backend.db.run(
      "INSERT INTO keyspaces (scope, spaceId, version) VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET version = excluded.version",
      ...keyspace,
      version,
    );
    versionsTaken.set(transaction, taken.set(name, version));
    backend.db.afterCommit(() => tell(backend, "keyspace-changed", { keyspace, version }));
    return version;
  });
}

function writeRow(backend: Backend, keyspace: Keyspace, id: ObjectId, object: KeyspaceObject, writerId?: string): void {
  backend.db.transaction(() => {
    const version = nextVersion(backend, keyspace);
    backend.db.run(
      `INSERT INTO objects (scope, spaceId, id, kind, body, deletedAt, version, writtenVersion, writerId)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET
         kind = excluded.kind, body = excluded.body, deletedAt = excluded.deletedAt, version = excluded.version,
         writtenVersion = coalesce(excluded.writtenVersion, writtenVersion), writerId = coalesce(excluded.writerId, writerId)`,
      ...keyspace,
      id,
      object.meta.type,
      write(object),
      // The backend's clock, not the writer's, says when a tombstone is old.
      object.meta.deletedAt === undefined ? undefined : Date.now(),
      version,
      writerId === undefined ? undefined : version,
      writerId,
    );
  });
}

function readBody<Kind extends ObjectKind>(row: ObjectRow): KeyspaceObject<Kind> {
  return read(row.body) as KeyspaceObject<Kind>;
}

function fromRow(row: ObjectRow): StoredObject {
  const { scope, spaceId, id, version, writtenVersion, writerId } = row;
  const isWritten = writtenVersion !== undefined && writerId !== undefined;
  const written = isWritten ? { version: writtenVersion, writerId } : undefined;
  return { keyspace: [scope, spaceId], id, object: readBody(row), version, written };
}
