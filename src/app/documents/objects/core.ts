/*
 * Sorts a keyspace's stored objects into the shapes that subscriptions and live queries read, and
 * builds the maps that writes are made of. Readers take a keyspace's map from the state and pick a
 * kind from it; the sorting by kind is remembered under the identity of the map. For writing,
 * entries and deletions become maps of the same stored form. The definitions at the end tell an
 * index under which key an object is listed and how lists are joined. An object map must be
 * replaced, not changed in place, or the remembered sorting goes stale.
 */
import type { ObjectId } from "api/ids";
import type {
  DocumentDirent,
  DocumentRecord,
  DocumentShare,
  Excerpt,
  FolderShare,
  Keyspace,
  KeyspaceObject,
  KeyspaceScope,
  ObjectKind,
  ObjectKinds,
  ObjectMap,
  ObjectMeta,
  WorkspaceEditor,
} from "api/objects";
import { isLive } from "api/objects";
import type { AppState } from "app/state";
import type { MapDefinition } from "lib/collections/object-index/types";
import type { DocumentId, EditorId, FolderId } from "model/types";

/** An object's data as subscriptions give it. */
export type WithId<Data> = Data & { readonly id: ObjectId };

/**
 * A union of tuples, one for each kind, so that the data must fit the kind beside them: a "dirent"
 * entry can't carry an excerpt.
 */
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

/**
 * One shared value, so that an absent keyspace gives the same reference at each call and its
 * sorting is found again.
 */
const NO_OBJECTS: ObjectMap = {};

/** With deleted ones. */
export function keyspaceObjects(state: Pick<AppState, "objects">, [scope, id]: Keyspace): ObjectMap {
  return state.objects[scope]?.[id] ?? NO_OBJECTS;
}

type ObjectsByKind = ReadonlyMap<ObjectKind, ObjectMap>;

/** A workspace has thousands, and dozens of subscriptions look for a few of them: they are sorted once. */
const sortedObjects = new WeakMap<ObjectMap, ObjectsByKind>();

function sortByKind(objects: ObjectMap): ObjectsByKind {
  const byKind = new Map<ObjectKind, Record<ObjectId, KeyspaceObject>>();
  for (const id in objects) {
    const object = objects[id];
    // The object's own type is passed, so the kind can't be what rules it out here.
    if (!object || !isLive(object, object.meta.type)) continue;
    const alike = byKind.get(object.meta.type) ?? {};
    alike[id] = object;
    byKind.set(object.meta.type, alike);
  }
  return byKind;
}

/** Without deleted ones. */
export function liveObjects<Kind extends ObjectKind>(
  objects: ObjectMap,
  kind: Kind,
): Readonly<Record<ObjectId, KeyspaceObject<Kind>>> {
  // Looked up by reference: the same map gives the same lists again, a new one is sorted anew.
  // Being held weakly, the lists can go once their map is no longer in use.
  const byKind = sortedObjects.get(objects) ?? sortByKind(objects);
  sortedObjects.set(objects, byKind);
  // The cast holds because `sortByKind` files an object under its own `meta.type`.
  return (byKind.get(kind) ?? NO_OBJECTS) as Readonly<Record<ObjectId, KeyspaceObject<Kind>>>;
}

/** Without deleted ones. */
export function objectsOfKind<Kind extends ObjectKind>(
  objects: ObjectMap,
  kind: Kind,
): readonly WithId<ObjectKinds[Kind]>[] {
  // The id is spread last, so it wins over an `id` within the data.
  return Object.entries(liveObjects(objects, kind)).map(([id, { data }]) => ({ ...data, id }));
}

/** As they are stored: the id stands beside the data, not in them. */
export function entriesToObjects(entries: readonly ObjectEntry[]): ObjectMap {
  // `["dirent", "x", { id: "x", name: "A" }]` becomes `{ data: { name: "A" }, meta: { type:
  // "dirent" } }` under the key "x". The type is set last, so nothing in `meta` can replace it. Of
  // two entries with the same id the later one stays.
  function toObject([type, , value, meta]: ObjectEntry): KeyspaceObject {
    const { id: _id, ...data } = value as WithId<typeof value>;
    return { data, meta: { ...meta, type } } as KeyspaceObject;
  }
  return Object.fromEntries(entries.map((entry) => [entry[1], toObject(entry)]));
}

/** Those of the objects that are still there, marked as deleted. */
export function tombstones(objects: ObjectMap, keys: readonly ObjectKey[], deletedAt: number): ObjectMap {
  const marked = keys.flatMap(([kind, id]) => {
    const object = objects[id];
    // A key without an object, or with one of another kind, is passed over in silence. The data
    // stay in the tombstone; just `deletedAt` is added.
    return object && isLive(object, kind) ? [[id, { ...object, meta: { ...object.meta, deletedAt } }] as const] : [];
  });
  return Object.fromEntries(marked);
}

export function liveQuery<Name extends keyof LiveQueries>(
  state: AppState,
  [scope, id]: Keyspace,
  name: Name,
): LiveQueries[Name] | undefined {
  return state.liveQueries[scope]?.[id]?.[name];
}

interface Definition<Value = unknown> extends MapDefinition<KeyspaceObject, Value> {
  /** Of the objects that it lists. */
  readonly kind: ObjectKind;
}

/**
 * An object for which `keyOf` gives undefined stays out of the list, as a folder does among the
 * documents.
 */
function liveObjectsBy<Kind extends ObjectKind>(
  kind: Kind,
  keyOf: (data: ObjectKinds[Kind]) => string | undefined,
): Definition {
  return {
    kind,
    map(id, object) {
      const key = isLive(object, kind) ? keyOf(object.data) : undefined;
      return key === undefined ? [] : [[key, { ...object.data, id }]];
    },
  };
}

const shares: Definition<LiveQueries["shares"]> = {
  kind: "share-info",
  map(id, object) {
    if (!isLive(object, "share-info")) return [];
    const share = object.data;
    return [[id, { ["itemId" in share ? share.itemId : share.documentId]: [{ ...share, id }] }]];
  },
  // Joins per item: `{ f: [s1] }` and `{ f: [s2], g: [s3] }` give `{ f: [s1, s2], g: [s3] }`.
  // Items known to the first alone come through the spread. New lists are made, so the partial
  // results given in stay as they were.
  reduce([first, second = {}]) {
    const joined = Object.entries(second).map(([item, list]) => [item, [...(first?.[item] ?? []), ...list]]);
    return { ...first, ...Object.fromEntries(joined) };
  },
};

const listings = {
  documents: liveObjectsBy("dirent", (dirent) => (dirent.entryType === "document" ? dirent.documentId : undefined)),
  excerpts: liveObjectsBy("excerpt", ({ documentId }) => documentId),
  records: liveObjectsBy("document-record", ({ documentId }) => documentId),
  shares,
};

/**
 * A scope that is missing here has no live queries, and subscribing to one throws.
 */
export const liveQueryDefinitions: {
  readonly [Scope in KeyspaceScope]?: { readonly [Name in keyof LiveQueries]?: Definition };
} = {
  workspace: { ...listings, editors: liveObjectsBy("editor-record", ({ editorId }) => editorId) },
  "private-space": listings,
  "user-vspace": listings,
};
