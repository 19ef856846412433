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
import type { IndexDefinition } from "lib/collections/object-index";
import type { DocumentId, EditorId, FolderId } from "model/types";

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

const NO_OBJECTS: ObjectMap = {};

/** With deleted ones. */
export function keyspaceObjects(state: Pick<AppState, "objects">, [scope, id]: Keyspace): ObjectMap {
  return state.objects[scope]?.[id] ?? NO_OBJECTS;
}

/** Without deleted ones. */
export function objectsOfKind<Kind extends ObjectKind>(
  objects: ObjectMap,
  kind: Kind,
): readonly WithId<ObjectKinds[Kind]>[] {
  const found: WithId<ObjectKinds[Kind]>[] = [];
  // Of thousands mostly few: making entries of them all would take as long as everything else in a subscription.
  for (const id in objects) {
    const object = objects[id];
    if (object && isLive(object, kind)) found.push({ ...object.data, id });
  }
  return found;
}

/** As they are stored: the id stands beside the data, not in them. */
export function entriesToObjects(entries: readonly ObjectEntry[]): ObjectMap {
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

type Definition = IndexDefinition<KeyspaceObject>;

function liveObjectsBy<Kind extends ObjectKind>(
  kind: Kind,
  keyOf: (data: ObjectKinds[Kind]) => string | undefined,
): Definition {
  return {
    map(id, object) {
      const key = isLive(object, kind) ? keyOf(object.data) : undefined;
      return key === undefined ? [] : [[key, { ...object.data, id }]];
    },
  };
}

const shares: IndexDefinition<KeyspaceObject, LiveQueries["shares"]> = {
  map(id, object) {
    if (!isLive(object, "share-info")) return [];
    const share = object.data;
    return [[id, { ["itemId" in share ? share.itemId : share.documentId]: [{ ...share, id }] }]];
  },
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

export const liveQueryDefinitions: {
  readonly [Scope in KeyspaceScope]?: { readonly [Name in keyof LiveQueries]?: Definition };
} = {
  workspace: { ...listings, editors: liveObjectsBy("editor-record", ({ editorId }) => editorId) },
  "private-space": listings,
  "user-vspace": listings,
};
