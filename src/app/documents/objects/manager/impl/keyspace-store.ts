// What this device keeps of one keyspace, and the changes to it.
import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceObject, KeyspaceQuery, ObjectMap } from "api/objects";
import type { JoinWrites, OverruledWrite } from "app/documents/objects/manager";
import { isEqual } from "lib/equal";
import { type Crate, type CrateOp, createCrate, type Persister } from "lib/storage/crate";
import { NOTHING_PULLED, type PulledObjects } from "sync/protocols";

export type KeyspaceData = {
  /** The backend's, as last pulled. */
  readonly objects: ReadonlyMap<ObjectId, KeyspaceObject>;
  /** Written here, and not yet brought back by a pull. */
  readonly pending: ReadonlyMap<ObjectId, KeyspaceObject>;
  /** The version that the push of a pending write was answered with. */
  readonly pushed: ReadonlyMap<ObjectId, number>;
  readonly "keyspace-meta": ReadonlyMap<keyof KeyspaceMeta, KeyspaceMeta[keyof KeyspaceMeta]>;
};

interface KeyspaceMeta {
  /** These two: of the last pull. */
  readonly version: number;
  readonly checkpoint?: string;
  /** What the copy was pulled with, as JSON text. */
  readonly query?: string;
  /**
   * The backend lets a writer overwrite its own writes, so a copy of a push that arrives late could bring an older value
   * back. Hence each id is used for one push only: `sending`, which is repeated unchanged, after a crash too, until a
   * pull has followed it.
   */
  readonly writerId?: string;
  readonly sending?: { readonly objects: ObjectMap };
  /** Nobody else had written anything before it, so the backend has taken it. */
  readonly isKept?: boolean;
}
type Op = CrateOp<KeyspaceData>;

const kinds = { objects: "map", pending: "map", pushed: "map", "keyspace-meta": "map" } as const;

export type KeyspaceCrate = Crate<KeyspaceData>;

/** What an object manager stores; not yet opened. */
export function createKeyspaceCrate(options: {
  readonly keyspace: Keyspace;
  readonly persister?: Persister;
}): KeyspaceCrate {
  return createCrate<KeyspaceData>({
    path: ["object-manager", ...options.keyspace],
    kinds,
    journaled: ["pending", "pushed"],
    persister: options.persister,
  });
}

export function keyspaceMeta(data: KeyspaceData): KeyspaceMeta {
  return { version: NOTHING_PULLED, ...Object.fromEntries(data["keyspace-meta"]) };
}

export function currentObjects({ objects, pending }: KeyspaceData): ObjectMap {
  const current: Record<ObjectId, KeyspaceObject> = Object.fromEntries(objects);
  for (const [id, object] of pending) current[id] = object;
  return current;
}

export function unsentObjects({ pending, pushed }: KeyspaceData): ObjectMap {
  return Object.fromEntries([...pending].filter(([id]) => !pushed.has(id)));
}

function metaOps(changes: Partial<KeyspaceMeta>): readonly Op[] {
  return Object.entries(changes).map(([key, v]) => {
    const k = key as keyof KeyspaceMeta;
    return v === undefined
      ? { id: "keyspace-meta", opType: "dissoc", k }
      : { id: "keyspace-meta", opType: "assoc", k, v };
  });
}

const NO_PUSH = { writerId: undefined, sending: undefined, isKept: undefined };

/** A copy that was pulled with another query may lack whole kinds: without its checkpoint it is pulled anew. */
export function openingOps(data: KeyspaceData, asked: KeyspaceQuery | undefined): readonly Op[] {
  const query = JSON.stringify(asked ?? []);
  return keyspaceMeta(data).query === query ? [] : metaOps({ query, checkpoint: undefined });
}

/** In a window that only reads the store: its unsent writes are the writing window's to send. They show until a pull. */
export function onlookerOps({ pending }: KeyspaceData): readonly Op[] {
  const inherited = [...pending.keys()].map((k): Op => ({ id: "pushed", opType: "assoc", k, v: NOTHING_PULLED }));
  return [...metaOps(NO_PUSH), ...inherited];
}

/** Makes the unsent writes the next push, unless one is still open. */
export function nextPushOps(data: KeyspaceData): readonly Op[] {
  const objects = unsentObjects(data);
  if (keyspaceMeta(data).sending || Object.keys(objects).length === 0) return [];
  return metaOps({ writerId: crypto.randomUUID(), sending: { objects } });
}

export function writeOps(objects: ObjectMap): readonly Op[] {
  return Object.entries(objects).flatMap(([k, v]): Op[] => [
    { id: "pending", opType: "assoc", k, v },
    { id: "pushed", opType: "dissoc", k },
  ]);
}

/** What was written again while the push was under way stays unsent. */
export function pushedOps(data: KeyspaceData, sent: ObjectMap, version: number): readonly Op[] {
  const unchanged = Object.keys(sent).filter((id) => isEqual(data.pending.get(id), sent[id]));
  const isKept = version === keyspaceMeta(data).version + 1;
  return [
    ...unchanged.map((k): Op => ({ id: "pushed", opType: "assoc", k, v: version })),
    ...(isKept ? metaOps({ isKept }) : []),
  ];
}

export const clearOps: readonly Op[] = Object.keys(kinds).map((id) => ({ id, opType: "empty" }) as Op);

export interface PullOutcome {
  readonly ops: readonly Op[];
  /** Objects may have gone without a tombstone. */
  readonly isReset: boolean;
  /** Nothing when there is nothing to tell. */
  readonly changedIds?: readonly ObjectId[];
  readonly overruled: readonly OverruledWrite[];
  /** There is more to push. */
  readonly hasJoined: boolean;
}

/** What was written here and is not the backend's, which `kept` gives. */
export function overruledWrites(
  { objects, pending }: KeyspaceData,
  kept: (id: ObjectId) => KeyspaceObject | undefined,
  ids: Iterable<ObjectId> = pending.keys(),
): readonly OverruledWrite[] {
  return Array.from(ids).flatMap((id) => {
    const written = pending.get(id);
    return written && !isEqual(written, kept(id)) ? [{ id, written, base: objects.get(id) }] : [];
  });
}

function wholeSetOps(stored: KeyspaceData["objects"], pulled: ObjectMap): readonly Op[] {
  const gone = [...stored.keys()].filter((id) => !(id in pulled));
  const different = Object.entries(pulled).filter(([id, object]) => !isEqual(stored.get(id), object));
  return [...gone.map((k): Op => ({ id: "objects", opType: "dissoc", k })), ...different.map(storeOp)];
}

const storeOp = ([k, v]: readonly [ObjectId, KeyspaceObject]): Op => ({ id: "objects", opType: "assoc", k, v });

/** Entries of the lists, and what a person keeps with their account. Of the others several write parts at once. */
const WRITTEN_WHOLE = ["dirent", "preference"];

/**
 * What was written here and changed elsewhere before the write went out. Sent after this pull, it would pass for one that
 * knew of the change, and undo it.
 */
function overtakenIds(data: KeyspaceData, kept: (id: ObjectId) => KeyspaceObject | undefined): readonly ObjectId[] {
  const { sending } = keyspaceMeta(data);
  return Object.entries(unsentObjects(data)).flatMap(([id, { meta }]) => {
    const before = data.objects.get(id);
    const known = [before, sending?.objects[id]];
    return WRITTEN_WHOLE.includes(meta.type) && before && !known.some((one) => isEqual(one, kept(id))) ? [id] : [];
  });
}

/** What others have known before they wrote. */
function commonBase(data: KeyspaceData, id: ObjectId): KeyspaceObject | undefined {
  const { sending, isKept } = keyspaceMeta(data);
  return (isKept ? sending?.objects[id] : undefined) ?? data.objects.get(id);
}

export function pullOutcome(data: KeyspaceData, answer: PulledObjects, join?: JoinWrites): PullOutcome {
  const { version, checkpoint, sending } = keyspaceMeta(data);
  const isWholeSet = answer.checkpoint !== checkpoint || (answer.full && answer.version !== version);
  // A push that changed nothing left the version as it was, and is confirmed all the same.
  const confirmed = [...data.pushed].filter(([, pushedAt]) => pushedAt <= answer.version).map(([id]) => id);
  const isNews = isWholeSet || answer.version !== version || confirmed.length > 0;
  if (!isNews) return { ops: sending ? metaOps(NO_PUSH) : [], isReset: false, overruled: [], hasJoined: false };

  const kept = (id: ObjectId) => answer.objects[id] ?? (isWholeSet ? undefined : data.objects.get(id));
  const settled = [...confirmed, ...overtakenIds(data, kept)];
  // For what another window has yet to send, this pull was no answer.
  const answered = settled.filter((id) => data.pushed.get(id) !== NOTHING_PULLED);
  const overruled = overruledWrites(data, kept, answered);
  const joined = new Map(
    overruled.flatMap((write) => {
      const object = join?.({ ...write, base: commonBase(data, write.id) }, kept(write.id));
      return object ? [[write.id, object] as const] : [];
    }),
  );
  const ops = [
    ...(isWholeSet ? wholeSetOps(data.objects, answer.objects) : Object.entries(answer.objects).map(storeOp)),
    ...metaOps({ version: answer.version, checkpoint: answer.checkpoint, ...NO_PUSH }),
    ...settled.flatMap((k): Op[] => [
      { id: "pushed", opType: "dissoc", k },
      { id: "pending", opType: "dissoc", k },
    ]),
    ...writeOps(Object.fromEntries(joined)),
  ];
  const changedIds = [...Object.keys(answer.objects), ...settled];
  return {
    ops,
    isReset: isWholeSet || settled.some((id) => !data.objects.has(id) && !(id in answer.objects)),
    changedIds: changedIds.length > 0 || answer.version > version ? changedIds : undefined,
    overruled: overruled.filter(({ id }) => !joined.has(id)),
    hasJoined: joined.size > 0,
  };
}
