// What is done to the open managers, whichever kind they are.

import { supervisorPersister } from "app/documents/idb/databases";
import type { DocumentManager } from "app/documents/manager";
import type { ObjectManager } from "app/documents/objects/manager";
import { type ManagerId, managerIdOf, type SyncStatus } from "app/documents/sync/core";
import { keptTakeIds } from "app/media/clip/kept";
import { isEnabled as isDevFlagOn } from "app/services/dev-flags";
import { isEnabled } from "app/services/feature-flags/fx";
import { timeout } from "lib/async/promise";
import { awaitResource, entries, findResource, heldIds, ownersOf } from "lib/resource-proxy";
import { dispatch } from "store/events";
import { hasUnsentNotes, type ManagerSpec, SUPERVISOR_OWNER, type Supervisor } from "sync/supervisor";

export type Manager = DocumentManager | ObjectManager;

const TIME_TO_PUSH = 5000;

const hasKeptTakes = async () => (await keptTakeIds()).length > 0;

/** Also once the supervisor has let go of it: a refused push is followed by a refused pull. */
function isInBackground(id: ManagerId | undefined): boolean {
  const isForPage = !id || ownersOf(id).some((owner) => owner !== SUPERVISOR_OWNER);
  return !isForPage && isEnabled("background-sync-error-handling");
}

export function reportSyncStatus(status: SyncStatus): void {
  const isQuiet = status.status === "error" && isInBackground(managerIdOf(status.key));
  dispatch(["sync/status-reported", isQuiet ? { ...status, background: true } : status]);
}

export interface Supervision {
  /** What the manager has unsent may have changed. */
  readonly check: () => void;
  readonly end: () => void;
}

/** A supervisor that opens later than the manager hears of it then. */
export function supervise(spec: ManagerSpec, manager: Manager): Supervision {
  let known: Supervisor | undefined;
  function check(): void {
    known = findResource(["sync-supervisor"]);
    if (!isDevFlagOn("no-sync-supervisor")) known?.register(spec, manager);
  }
  check();
  return { check, end: entries.watch(() => findResource(["sync-supervisor"]) !== known && check()) };
}

/** Gives whether nothing is left. Failures have been reported by the manager. */
export async function tryToPush(manager: Manager, ms = TIME_TO_PUSH): Promise<boolean> {
  if (manager.isSynced()) return true;
  await Promise.allSettled([timeout("flush" in manager ? manager.flush() : manager.sync(), ms)]);
  return manager.isSynced();
}

/** Everything unsent in this window and, through the supervisor, from earlier ones. Gives whether nothing is left. */
export async function pushUnsent(): Promise<boolean> {
  const supervisor = await awaitResource(["sync-supervisor"]);
  const ids: readonly ManagerId[] = [...heldIds("object-manager"), ...heldIds("document-manager")];
  const outcomes = await Promise.all(
    ids.map((id) => awaitResource(id).then((manager) => !manager || tryToPush(manager))),
  );
  return outcomes.every(Boolean) && !(await supervisor?.hasUnsent()) && !(await hasKeptTakes());
}

/** What earlier windows have left on this device; it needs no session. */
export async function hasStoredUnsent(): Promise<boolean> {
  return (await hasUnsentNotes(supervisorPersister())) || hasKeptTakes();
}
