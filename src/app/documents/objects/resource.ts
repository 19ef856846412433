// Object managers as resources of the window, mirrored into the state.
import { type Keyspace, type KeyspaceScope, type ObjectMap, workspaceQuery } from "api/objects";
import { takeCrate } from "app/documents/objects/ahead";
import { keyspaceObjects, type LiveQueries, liveQueryDefinitions, objectsOfKind } from "app/documents/objects/core";
import { subscribeLiveQuery } from "app/documents/objects/live-queries";
import type { ObjectManager, OverruledWrite } from "app/documents/objects/manager";
import { createObjectManager, type ObjectFailure } from "app/documents/objects/manager/impl/crate";
import { classifyObjectFailure } from "app/documents/sync/failures";
import { reportSyncStatus, supervise } from "app/documents/sync/managers";
import { requestFor, windowRealtime } from "app/documents/sync/realtime";
import { reportError } from "app/services/error-reporting";
import { OUTLINE_KEY } from "app/text/outline/core";
import { idle } from "lib/async/idle";
import { findResource, type Opener, openResources, type ResourceId } from "lib/resource-proxy";
import type { EditorId } from "model/types";
import { dispatch, dispatchSync } from "store/events";
import { batch, getState } from "store/state";
import { keyspaceConnector } from "sync/connector/remote";
import { NOTHING_PULLED } from "sync/protocols";
import { realtimeStrategy } from "sync/realtime";
import { inBackground } from "sync/runs";
import { rationSyncs } from "sync/strategies/ration";

const POLLING_INTERVAL = 10_000;
const LISTS_PATIENCE = 2000;
/** They change with every edit of every presentation in them, so a hidden window follows them only now and then. */
const BUSY_SCOPES: readonly KeyspaceScope[] = ["workspace", "private-space"];

const isHidden = () => document.visibilityState === "hidden";

/**
 * Covers the scopes that are rationed in a hidden window and so may have fallen behind.
 */
export function syncAll(): void {
  for (const manager of openResources("object-manager")) {
    if (BUSY_SCOPES.includes(manager.keyspace[0])) inBackground(manager.sync());
  }
}

function catchUpWhenShown(): void {
  if (!isHidden()) syncAll();
}

/**
 * Each failure sets the status, but just those of unknown reason are reported as errors. The key
 * holds the step, so the next success of the same step replaces the status. Failures of the crate
 * carry the step `push` and appear there.
 */
function reportSyncError(keyspace: Keyspace, failure: ObjectFailure): void {
  const reason = classifyObjectFailure(failure);
  if (reason === "unknown") {
    const message = isHidden() ? "Objects failed to sync in a hidden window" : "Objects failed to sync";
    reportError(message, { keyspace, visibilityState: document.visibilityState, hidden: isHidden() }, failure);
  }
  reportSyncStatus({ key: ["object-manager", keyspace, failure.data.step], status: "error", reason });
}

/**
 * With w1 and w2 before and w2 now, it announces the removal of w1. Workspaces that are new are
 * not its concern.
 */
function announceLostWorkspaces(before: ObjectMap, now: ObjectMap): void {
  const workspaceIds = (objects: ObjectMap) =>
    objectsOfKind(objects, "workspace-record").map(({ workspaceId }) => workspaceId);
  const kept = new Set(workspaceIds(now));
  for (const workspaceId of workspaceIds(before)) {
    if (!kept.has(workspaceId)) dispatchSync(["workspace/removed", { workspaceId, self: false }]);
  }
}

function mirror(keyspace: Keyspace, objects: ObjectMap): void {
  // An account always has its user-info: no objects at all mean a dropped local copy, not lost memberships.
  if (keyspace[0] === "user-vspace" && Object.keys(objects).length > 0) {
    // Has to run before the dispatch below: the state still holds the earlier objects, which are
    // the ones to compare with.
    announceLostWorkspaces(keyspaceObjects(getState(), keyspace), objects);
  }
  dispatchSync(["objects/keyspace-changed", keyspace, objects]);
}

/**
 * Any stored version other than `NOTHING_PULLED` will do, so a copy from an earlier window counts
 * too. Once the state has the keyspace, nothing more is dispatched.
 */
function noteKnown({ keyspace, version }: ObjectManager): void {
  if (version() !== NOTHING_PULLED && !getState().knownKeyspaces?.[keyspace.join()])
    dispatch(["objects/keyspace-known", keyspace]);
}

/** Of other objects several people write parts, so what the backend keeps of them often differs. */
const isListed = ({ written }: OverruledWrite) => written.meta.type === "dirent";

const isOutlineWrite = ({ id }: OverruledWrite) => id.startsWith(OUTLINE_KEY);

/**
 * Called between `init` and `start`, so the listeners are in place before the first sync of a
 * manager that starts here.
 */
function watch(id: ResourceId<"object-manager">, manager: ObjectManager, editorId: EditorId | undefined): void {
  const { keyspace } = manager;
  const supervision = supervise({ id, opts: { editorId } }, manager);
  noteKnown(manager);
  manager.listen("pull-succeeded", () => noteKnown(manager));
  manager.listen("overruled", (overruled) => {
    const writes = overruled.filter(isListed);
    if (writes.length > 0) dispatch(["dashboard/overruled", { keyspace, editorId, writes }]);
  });
  // A write raises `change` and an answered push may leave nothing unsent, so what `isSynced`
  // gives can differ after these.
  for (const event of ["change", "reset", "push-succeeded"] as const) manager.listen(event, supervision.check);
  for (const action of ["pull", "push"] as const) {
    manager.listen(`${action}-succeeded`, () =>
      reportSyncStatus({ key: ["object-manager", keyspace, action], status: "ok" }),
    );
  }
  // The last event a manager raises; its listeners are dropped right after it. Both statuses are
  // closed here, or an old error would stay reported for a manager that is gone.
  manager.listen("close", () => {
    supervision.end();
    for (const action of ["push", "pull"] as const)
      reportSyncStatus({ key: ["object-manager", keyspace, action], status: "closed" });
    dispatch(["sync/manager-closed", id]);
    if (!BUSY_SCOPES.includes(keyspace[0])) dispatchSync(["objects/keyspace-closed", keyspace]);
  });
}

function followLists(manager: ObjectManager, names: readonly (keyof LiveQueries)[]): void {
  const { keyspace } = manager;
  batch(() => {
    for (const name of names)
      subscribeLiveQuery(manager, name, (result) =>
        dispatchSync(["objects/live-query-result", { keyspace, name, result }]),
      );
  });
}

/**
 * Opens in a fixed order: the local copy is read and mirrored into the state, listeners are
 * attached, and then syncing starts. If `init` throws, because the keyspace is taken for instance,
 * none of the later steps happen.
 */
export const openObjectManager: Opener<"object-manager"> = async (id, { editorId, autoStart = true }) => {
  // The id is the resource's kind followed by the keyspace: `["object-manager", "document",
  // documentId]` gives the keyspace `["document", documentId]` and the scope `document`.
  const [, ...keyspace] = id;
  const [scope] = keyspace;
  // Applies to the busy scopes and just while the window is hidden; `catchUpWhenShown` makes up
  // for what was held back.
  const wrap = BUSY_SCOPES.includes(scope) ? rationSyncs({ applies: isHidden, syncs: 1, per: 60_000 }) : undefined;
  const manager = createObjectManager({
    keyspace,
    connector: keyspaceConnector(requestFor(id), { keyspace, editorId }),
    query: scope === "workspace" ? workspaceQuery : undefined,
    strategy: realtimeStrategy(windowRealtime(), { resourceId: id, pollingInterval: POLLING_INTERVAL, wrap }),
    crate: takeCrate(keyspace),
    // The join is loaded when an outline write was overruled. In other cases the pull gets
    // `undefined` and finishes without waiting.
    loadJoin: (writes) =>
      writes.some(isOutlineWrite)
        ? import("app/text/outline/join").then(({ joinOutlines }) => joinOutlines)
        : undefined,
    // Runs before the manager's listeners hear of a change, so the state already has the objects
    // when they act.
    onChange: (objects) => mirror(keyspace, objects),
    onError: (failure) => reportSyncError(keyspace, failure),
  });
  const objects = await manager.init();
  // A scope without definitions gets an empty object, and so no lists.
  const { documents, ...others } = liveQueryDefinitions[scope] ?? {};
  // Thousands of objects are listed once, not for each of the lists made from them.
  batch(() => {
    // `init` doesn't call `onChange`, so the objects it read have to be mirrored by hand.
    mirror(keyspace, objects);
    if (documents) followLists(manager, ["documents"]);
  });
  // Names show at once, in tabs and titles. The other lists would hold the first view of a large workspace up.
  void idle(LISTS_PATIENCE).then(() => {
    // By now the manager may have been closed, or another opened under the same id; the lists must
    // not follow a stale one.
    if (findResource(id) === manager) followLists(manager, Object.keys(others) as (keyof LiveQueries)[]);
  });
  dispatch(["sync/storage-initialized", id, { persistent: manager.accessMode === "read-write" }]);
  watch(id, manager, editorId);
  // It is the same function each time, and the document keeps one listener for it however many
  // managers are opened.
  document.addEventListener("visibilitychange", catchUpWhenShown);
  // With `autoStart` off the caller has to start it, as `createDocument` does for a document that
  // the backend doesn't know yet.
  if (autoStart) manager.start();
  return manager;
};
