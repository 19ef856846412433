import { isAuthenticated } from "app/account/auth/manager";
import { logger } from "lib/logging";
import { closeAll, databaseNames, deleteDb } from "lib/storage/idb";
import { dispatch } from "store/events";

const log = logger("app/documents/idb/handlers");

/** Held by a window that signs out until it has gone: its data go before its session does. */
const SIGNING_OUT = "ostrel/signing-out";

/** Tells the other windows why their databases go away. */
export function announceSignOut(): Promise<void> {
  return new Promise((announced) => {
    void navigator.locks.request(SIGNING_OUT, { mode: "shared" }, () => {
      announced();
      return new Promise(() => undefined);
    });
  });
}

/** Every database of the application, whoever has it open. */
export async function deleteLocalData(): Promise<void> {
  await closeAll();
  const names = await databaseNames();
  await Promise.all(names.filter((name) => name.startsWith("ostrel-")).map(deleteDb));
}

export function reportIdbError(store: string): void {
  log.error("The local database failed", { store });
  dispatch(["error-page/show", { code: "storage-failed", action: "reload" }]);
}

/** A database went away under this window. */
export async function checkAvailability(store: string): Promise<void> {
  // Most often the person signs out in another window, and this one loads anew before the wait is over.
  await navigator.locks.request(SIGNING_OUT, () => undefined);
  const isSignedIn = await isAuthenticated().catch((error) => {
    log.error("Could not tell whether somebody is signed in", { store }, error);
    return true;
  });
  if (isSignedIn) dispatch(["error-page/show", { code: "storage-failed", action: "reload" }]);
  else dispatch(["router/navigate", { name: "invalid-session" }]);
  await closeAll();
}
