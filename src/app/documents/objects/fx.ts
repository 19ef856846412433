/*
 * Connects events, effects and subscriptions to the object managers. A write event computes a map
 * of objects and passes it to the "objects/write" effect, which finds the keyspace's manager and
 * writes there; the event itself leaves `db.objects` alone. What subscriptions show is put into
 * the state by the events for changed keyspaces and live query results, and taken out when a
 * keyspace closes.
 */
import type { ObjectId } from "api/ids";
import type { Keyspace, KeyspaceObject, ObjectMap } from "api/objects";
import { entriesToObjects, keyspaceObjects, objectsOfKind, tombstones } from "app/documents/objects/core";
import { request } from "app/services/api-client";
import { t } from "app/services/l10n";
import { startMeasure } from "app/services/performance";
import type { AppState } from "app/state";
import { without } from "lib/collections";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { findResource } from "lib/resource-proxy";
import type { EditorId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";
import { inBackground } from "sync/runs";

export { openObjectManager, syncAll } from "app/documents/objects/resource";

const log = logger("app/documents/objects", "sync");
/** For whoever develops a new kind of object. */
const VALIDATE_WRITES = false;

/**
 * The rules are imported on demand, so they are loaded just when validation is on. A finding is
 * logged and doesn't hold up the write.
 */
async function warnOfInvalid([scope]: Keyspace, objects: ObjectMap): Promise<void> {
  const { schemaForScope } = await import("api/rules/objects");
  const explanation = schemaForScope(scope).explain(objects);
  if (explanation) log.warn(explanation);
}

/** For code outside events, which use "objects/set". Settles with the sync that follows; rejects when the keyspace is not open. */
export async function writeObjects(keyspace: Keyspace, objects: ObjectMap): Promise<void> {
  // Looks for an open manager and doesn't open one: a write that comes too early is rejected, not
  // queued.
  const manager = findResource(["object-manager", ...keyspace]);
  if (!manager) {
    const message = `Skipping write to keyspace ${keyspace.join(" ")} because object manager is not ready yet:`;
    log.warn(message, Object.keys(objects));
    throw new AppError("The keyspace is not open", { reason: "not-open", keyspace });
  }
  if (VALIDATE_WRITES) void warnOfInvalid(keyspace, objects);
  // Written before the sync is asked for, so that this sync can take it along.
  manager.write(objects);
  await manager.sync();
}

/** Whole: an excerpt comes with its slide. */
export function fetchObject(
  keyspace: Keyspace,
  editorId: EditorId,
  id: ObjectId,
  signal?: AbortSignal,
): Promise<KeyspaceObject> {
  return request({ path: "/fetch-object", params: { keyspace, editorId, objectId: id }, signal });
}

regFx("objects/write", ({ keyspace, objects, count }) => {
  // A write that is kept but not sent yet is the sync alert's to tell of.
  if (findResource(["object-manager", ...keyspace]))
    startMeasure("measure/objects-write", "objects/keyspace-changed", { data: { count } });
  else dispatch(["alerts/show", { type: "error", message: t("sync/write-failed"), timeout: 10_000 }]);
  // Runs without a manager too: nothing is written then, but `writeObjects` logs the ids of what
  // was skipped.
  inBackground(writeObjects(keyspace, objects));
});

regEventFx("objects/set", (_, keyspace, ...entries) => ({
  "objects/write": { keyspace, objects: entriesToObjects(entries), count: entries.length },
}));

// Reads the objects from the state, since a tombstone is a copy of the object. `count` is that of
// the keys asked for, including those for which `tombstones` finds nothing to mark.
regEventFx("objects/delete-many", ({ db }, keyspace, ...keys) => ({
  "objects/write": {
    keyspace,
    objects: tombstones(keyspaceObjects(db, keyspace), keys, db.sources.now()),
    count: keys.length,
  },
}));

// Takes the keyspace's whole map, not a difference: whatever is missing from `objects` is gone
// from the state. Other keyspaces keep their references.
regEventDb("objects/keyspace-changed", (db, [scope, id], objects) => ({
  ...db,
  objects: { ...db.objects, [scope]: { ...db.objects[scope], [id]: objects } },
}));

regEventDb("objects/keyspace-known", (db, keyspace) => ({
  ...db,
  knownKeyspaces: { ...db.knownKeyspaces, [keyspace.join()]: true },
}));

// Replaces one named result and keeps the keyspace's others.
regEventDb("objects/live-query-result", (db, { keyspace: [scope, id], name, result }) => {
  const queries = { ...db.liveQueries[scope]?.[id], [name]: result };
  return { ...db, liveQueries: { ...db.liveQueries, [scope]: { ...db.liveQueries[scope], [id]: queries } } };
});

// `knownKeyspaces` is left as it is, so a closed keyspace still counts as known.
regEventDb(
  "objects/keyspace-closed",
  (db, [scope, id]): AppState => ({
    ...db,
    objects: { ...db.objects, [scope]: without(db.objects[scope] ?? {}, id) },
    liveQueries: { ...db.liveQueries, [scope]: without(db.liveQueries[scope] ?? {}, id) },
  }),
);

// Includes deleted objects, unlike "objects/object".
regSub("objects/keyspace", ({ select }, keyspace) => select((db) => keyspaceObjects(db, keyspace)));

regSub("objects/object", ({ select }, keyspace, id) => {
  const object = select((db) => keyspaceObjects(db, keyspace)[id]);
  // The object is put into a map of its own, so that just this one is sorted and not the whole
  // keyspace. A deleted one is filtered out there, which leaves an empty list and so undefined.
  return object && objectsOfKind({ [id]: object }, object.meta.type)[0];
});
