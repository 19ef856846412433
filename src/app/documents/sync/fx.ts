/*
 * Connects the reported outcomes of syncing with what is done about them. The events hand a status
 * to the functions of the status module, whose effects come back to the handlers below, where a
 * manager is stopped or cleared. The subscriptions read two lists in the state: the errors that
 * last, and the managers whose storage isn't persistent. Both ways of ending a manager withdraw
 * its errors afterwards, and an error page comes only at the end, so that a reload from it doesn't
 * interrupt the work.
 */
import { setAside } from "app/documents/backups/write";
import { databasesOf } from "app/documents/idb/databases";
import { currentKeyspace } from "app/documents/keyspaces/core";
import { syncAll } from "app/documents/objects/fx";
import {
  type ManagerId,
  managerIdOf,
  managerIdsOf,
  type SyncKey,
  syncIndicator,
  syncKey,
} from "app/documents/sync/core";
import { pushUnsent, reportSyncStatus, tryToPush } from "app/documents/sync/managers";
import { arePersistent, followUpEffects, statusChangeEffects, syncErrorEffects } from "app/documents/sync/status";
import type { ErrorPage } from "app/frame/error-page/core";
import { endEditing } from "app/frame/page/lifecycle/visit";
import { timeout } from "lib/async/promise";
import { isEqual } from "lib/equal";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { awaitResource, findResource } from "lib/resource-proxy";
import { deleteDb } from "lib/storage/idb";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";
import { regSub } from "store/subs";
import { inBackground } from "sync/runs";

export { openForFeedback } from "app/documents/sync/feedback";

const log = logger("app/documents/sync", "sync");

// The stages of one status: it is reported first, then recorded as changed where nothing stronger
// is called for, and followed up later.
regEventFx("sync/status-reported", ({ db }, status) => syncErrorEffects(db, status));
regEventFx("sync/status-changed", ({ db }, status) => statusChangeEffects(db, status));
regEventFx("sync/follow-up", ({ db }, status) => followUpEffects(db, status));

const CATCH_UP_MS = 3000;

/**
 * Ids are arrays, so they are compared by content: `!==` would keep an equal id that was built
 * anew.
 */
const others = (ids: readonly ManagerId[] = [], id: ManagerId) => ids.filter((other) => !isEqual(other, id));

// The id is taken out before it may be added again, so a second report makes no duplicate, and one
// with `persistent` true removes the manager from the list.
regEventDb("sync/storage-initialized", (db, id, { persistent }) => ({
  ...db,
  unstoredManagers: [...others(db.unstoredManagers, id), ...(persistent ? [] : [id])],
}));

regEventDb("sync/manager-closed", (db, id) => ({ ...db, unstoredManagers: others(db.unstoredManagers, id) }));

regSub("sync/failure", ({ select }) => select((db) => db.syncErrors[0]?.reason));

regSub("sync/indicator", ({ select }, subject) => {
  const ids = managerIdsOf(subject);
  // Errors are kept by action too, so a manager can count here with a failed pull as well as a
  // failed push.
  const errors = select((db) => db.syncErrors).filter(({ key }) => ids.some((id) => isEqual(id, managerIdOf(key))));
  return syncIndicator(
    errors,
    select((db) => db.online),
  );
});

regSub("sync/persistent", ({ select }, subject) =>
  arePersistent(
    select((db) => db.unstoredManagers),
    managerIdsOf(subject),
  ),
);

/** A manager that has stopped reports no success any more that would take its errors away. */
function withdrawErrors(id: ManagerId): void {
  // The errors of pull and push have keys of their own, so both have to be withdrawn.
  for (const action of ["pull", "push"] as const) reportSyncStatus({ key: syncKey(id, action), status: "closed" });
}

function show(page: ErrorPage | undefined): void {
  if (page) dispatch(["error-page/show", page]);
}

regFx("sync/stop-manager", async ({ key, page, rescue }) => {
  const id = managerIdOf(key);
  try {
    if (!id)
      throw new AppError("Unsupported resource type in stop-manager+", { resourceType: key[0], resourceId: key[1] });
    const manager = await awaitResource(id);
    // False only when a rescue was asked for and the push left something unsent. A false value
    // thus also means that there is a manager, which the lines below rely on.
    const isSafe = !manager || !rescue || (await tryToPush(manager));
    await manager?.stop();
    // Only a document's content is set aside. A keyspace with unsent changes is just stopped, and
    // its local data isn't cleared here.
    if (!isSafe && key[0] === "document-manager" && "document" in manager) {
      setAside(key[1], { cause: "not-stored", document: manager.document(), title: manager.meta()?.title });
    }
    withdrawErrors(id);
  } finally {
    // The page is shown even if opening, pushing or stopping has thrown. The error still goes on
    // to the caller.
    show(page);
  }
});

async function clearManager(key: SyncKey, invalid = false): Promise<void> {
  const id = managerIdOf(key);
  if (!id) return log.warn("Unsupported resource type in clear-manager+", { resourceType: key[0], resourceId: key[1] });
  // What is being typed belongs into the backup.
  if (key[0] === "document-manager" && getState().document?.id === key[1]) endEditing();
  // Nothing to clear when the resource isn't there. The function then ends without withdrawing
  // errors.
  const manager = await awaitResource(id);
  if (!manager) return;
  // Others share its database, so what they have unsent counts too.
  const isAllSent = invalid && (await pushUnsent());
  await manager.stop();
  // A document's unsent changes go into a backup. For a keyspace's there is none: they stay for the next try.
  if (!invalid || manager.isSynced() || key[0] === "document-manager") await manager.clear();
  // Databases go only in the `invalid` case and only if everything was sent. If another keyspace
  // still has one unsent change, `isAllSent` is false and they stay.
  if (isAllSent) await Promise.all(databasesOf(id).map(deleteDb));
  withdrawErrors(id);
}

/** Their own keyspace tells people that they have left a workspace, maybe a moment after its channels have closed. */
async function catchUpOnMemberships(): Promise<void> {
  const manager = findResource(["object-manager", "user-vspace", getState().session.user?.userId ?? ""]);
  // The page waits for this, so the wait is limited to CATCH_UP_MS, and neither a timeout nor a
  // failed sync keeps the page from coming.
  if (manager) await Promise.allSettled([timeout(manager.sync(), CATCH_UP_MS)]);
}

regFx("sync/clear-manager", ({ key, page, invalid }) => {
  // Read before anything is cleared, to be compared with the list afterwards. If "w" was listed
  // then and isn't now, the person was removed meanwhile. If it was never listed, the page is
  // shown as usual.
  const { currentId = "", byId } = getState().workspaces;
  // Whoever is removed from the workspace meanwhile has been told so, and led away.
  const wasRemoved = () => currentId in byId && !(currentId in getState().workspaces.byId);
  // `finally` keeps both steps going after a failed clearing, and the second waits for the first.
  // Without a page there is nothing to catch up for.
  return clearManager(key, invalid)
    .finally(() => page && catchUpOnMemberships())
    .finally(() => {
      if (wasRemoved()) return;
      show(page);
      // Waiting for access makes sense after a refusal, not after the local storage has turned out
      // invalid.
      if (page && !invalid && key[0] === "document-manager") dispatch(["document-access/await", key[1]]);
    });
});

regFx("sync/forbidden-private-space", async (key) => {
  await clearManager(key);
  // The workspace's list of shared folders decides which private spaces are held.
  const workspace = currentKeyspace(getState());
  const manager = workspace && findResource(["object-manager", ...workspace]);
  // Left to the background, so the effect doesn't wait for the workspace's sync.
  if (manager) inBackground(manager.sync());
});

regFx("sync/sync-all", syncAll);
