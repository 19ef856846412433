import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceObject, KeyspaceScope, ObjectKind } from "api/objects";
import { objectKindsByScope, objectSchemas } from "api/rules/objects";
import type { Backend } from "backend/context";
import type { Actor } from "backend/documents/documents";
import { pathFrom } from "backend/folders/tree";
import { writeComment } from "backend/keyspaces/comments";
import { writeDirent } from "backend/keyspaces/dirents";
import { writeFolderShare } from "backend/keyspaces/folder-shares";
import { writeLibraryAsset } from "backend/keyspaces/library";
import { renameCopy, writeNotification, writeSubscription, writeUserInfo } from "backend/keyspaces/personal";
import { writeReactions } from "backend/keyspaces/reactions";
import { overtaker, type Rule, type Write, writeFreely } from "backend/keyspaces/write";
import { isDerivedId } from "backend/objects/ids";
import { findObject, maxObjectBytes, type StoredObject, touchObject } from "backend/objects/store";
import { write as toTransit } from "lib/codec/transit";
import { isEqual, isPlainObject } from "lib/equal";

/** What has no rule is the backend's alone to write. */
const rules: Readonly<Record<KeyspaceScope, { readonly [Kind in ObjectKind]?: Rule<Kind> }>> = {
  "user-vspace": {
    preference: writeFreely,
    subscription: writeSubscription,
    notification: writeNotification,
    dirent: renameCopy,
  },
  editor: { "user-info": writeUserInfo },
  workspace: { dirent: writeDirent, "library-asset": writeLibraryAsset, font: writeFreely, style: writeFreely },
  "private-space": { dirent: writeDirent, "share-info": writeFolderShare },
  document: { comment: writeComment, reactions: writeReactions },
};

/** Several people have a part in these, so their rules see overtaken writes too. */
const mergedKinds: readonly ObjectKind[] = ["comment", "reactions"];

export interface ObjectPush {
  readonly keyspace: Keyspace;
  readonly objects: Readonly<Record<ObjectId, unknown>>;
  /** The version that the writer had pulled. */
  readonly version: number;
  readonly writerId: string;
}

/** Judges each entry by itself, in a keyspace that is open to the writer. */
export function pushObjects(backend: Backend, push: ObjectPush, by: Actor): void {
  const { keyspace } = push;
  // With the person in it, nobody can pass for another's window.
  const writer = { writerId: `${by.person.userId} ${push.writerId}`, base: push.version, by };
  for (const id of inOrder(push.objects)) {
    const pushed = push.objects[id];
    const before = findObject(backend, keyspace, id);
    const overtakenBy = overtaker(before, writer);
    const kind = kindOf(keyspace, pushed);
    if (kind && mayHold(id, before, kind) && (!overtakenBy || mergedKinds.includes(kind))) {
      const stored =
        before?.object.meta.type === kind && before.object.meta.deletedAt === undefined ? before.object : undefined;
      judge(backend, { ...writer, keyspace, id, stored, overtakenBy }, pushed as KeyspaceObject);
    }
    // A client shows its write until a pull brings a higher version, so one that changed nothing has to raise it too. An
    // overtaken one does so a second time, which tells its writer that it hasn't been kept.
    const after = findObject(backend, keyspace, id);
    if (after?.version === before?.version && !isEqual(after?.object, pushed)) {
      touchObject(backend, keyspace, id, kind ?? objectKindsByScope[keyspace[0]][0] ?? "dirent");
    }
  }
}

/** An id keeps its kind. A refused write leaves a tombstone without data, which holds nothing. */
function mayHold(id: ObjectId, stored: StoredObject | undefined, kind: ObjectKind): boolean {
  return stored && !isEqual(stored.object.data, {}) ? stored.object.meta.type === kind : !isDerivedId(id);
}

function kindOf([scope]: Keyspace, pushed: unknown): ObjectKind | undefined {
  const type = isPlainObject(pushed) && isPlainObject(pushed.meta) ? pushed.meta.type : undefined;
  return objectKindsByScope[scope].find((kind) => kind === type);
}

function judge(backend: Backend, write: Omit<Write, "meta" | "data">, { data, meta }: KeyspaceObject): void {
  const rule = rules[write.keyspace[0]][meta.type] as Rule<ObjectKind> | undefined;
  if (typeof meta.deletedAt === "number") {
    rule?.(backend, { ...write, meta });
  } else if (meta.deletedAt === undefined && objectSchemas[meta.type].matches(data)) {
    if (Buffer.byteLength(toTransit({ data, meta })) <= maxObjectBytes) rule?.(backend, { ...write, meta, data });
  }
}

/** What an entry builds on comes before it; deletions come last, so that what was moved out of a folder is safe by then. */
function inOrder(objects: ObjectPush["objects"]): readonly ObjectId[] {
  const field = (id: ObjectId, part: "data" | "meta") => {
    const object = objects[id];
    return isPlainObject(object) && isPlainObject(object[part]) ? object[part] : {};
  };
  const isWritten = (id: ObjectId) => Object.hasOwn(objects, id) && field(id, "meta").deletedAt === undefined;
  const ordered = new Set<ObjectId>();
  const waitingBaseOf = (id: ObjectId) => {
    const { parent, parentId, itemId } = field(id, "data");
    const base = parent ?? parentId ?? itemId;
    return typeof base === "string" && isWritten(base) && !ordered.has(base) ? base : undefined;
  };
  const ids = Object.keys(objects);
  for (const id of ids.filter(isWritten))
    for (const next of pathFrom(id, waitingBaseOf).toReversed()) ordered.add(next);
  return [...new Set([...ordered, ...ids])];
}
