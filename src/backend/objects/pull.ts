import type { Answer } from "api/endpoints";
import type { Keyspace, KeyspaceObject, KeyspaceQuery } from "api/objects";
import type { Backend } from "backend/context";
import { fact } from "backend/database/facts";
import { changedObjects, keyspaceVersion, type StoredObject } from "backend/objects/store";

export interface PullRequest {
  readonly keyspace: Keyspace;
  readonly sinceVersion: number;
  readonly checkpoint?: string;
  readonly query?: KeyspaceQuery;
}

/** For a caller who sees only part of a keyspace. */
export interface KeyspaceView {
  /** Goes into the checkpoint: when it changes, the caller gets the whole set. */
  readonly name: string;
  sees(stored: StoredObject): boolean;
}

/** What has changed since the caller's version, or everything when their checkpoint is not the present one. Checks no right. */
export function pullObjects(backend: Backend, request: PullRequest, view?: KeyspaceView): Answer<"/pull-objects"> {
  const { keyspace, query } = request;
  const version = keyspaceVersion(backend, keyspace);
  const checkpoint = checkpointOf(backend, keyspace, view);
  const isInStep = (request.checkpoint ?? checkpoint) === checkpoint && request.sinceVersion <= version;
  const entries = changedObjects(backend, keyspace, isInStep ? request.sinceVersion : -1)
    .filter((stored) => view?.sees(stored) ?? true)
    .flatMap(({ id, object }) => {
      const told = withoutDeletedContent(object);
      const asked = query ? asAsked(told, query) : told;
      return asked ? [[id, asked] as const] : [];
    });
  return { version, objects: Object.fromEntries(entries), full: false, checkpoint };
}

function checkpointOf({ db }: Backend, keyspace: Keyspace, view: KeyspaceView | undefined): string {
  const row = db.get<{ purges: number }>("SELECT purges FROM keyspaces WHERE scope = ? AND spaceId = ?", ...keyspace);
  return [fact(db, "id"), row?.purges ?? 0, view?.name ?? "all"].join(".");
}

const PLACE_KEYS = ["entryType", "documentId", "parent", "slideId", "parentId", "itemId", "workspaceId"];

/**
 * A tombstone reaches people who never could or no longer may read the object: it tells only where that stood. Members
 * who have left stay known to their workspace, as the authors of what they wrote.
 */
function withoutDeletedContent(object: KeyspaceObject): KeyspaceObject {
  if (object.meta.deletedAt === undefined || object.meta.type === "editor-record") return object;
  const data = Object.fromEntries(Object.entries(object.data).filter(([key]) => PLACE_KEYS.includes(key)));
  return { ...object, data } as KeyspaceObject;
}

function asAsked(object: KeyspaceObject, query: KeyspaceQuery): KeyspaceObject | undefined {
  const { type } = object.meta;
  if (query.includes(type)) return object;
  if (!query.some((entry) => typeof entry === "object" && entry.join === type)) return undefined;
  if (!("firstSlide" in object.data)) return object;
  const { firstSlide: _, ...data } = object.data;
  return { ...object, data };
}
