import { isAuthenticated } from "app/account/auth/manager";
import { logger } from "lib/logging";
import { closeAll, databaseNames, deleteDb } from "lib/storage/idb";
import { dispatch } from "store/events";

const log = logger("app/documents/idb/handlers");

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

/** A database went away under this window. Most often the person has signed out in another one. */
export async function checkAvailability(store: string): Promise<void> {
  const isSignedIn = await isAuthenticated().catch((error) => {
    log.error("Could not tell whether somebody is signed in", { store }, error);
    return true;
  });
  if (isSignedIn) dispatch(["error-page/show", { code: "storage-failed", action: "reload" }]);
  else dispatch(["router/navigate", { name: "invalid-session" }]);
  await closeAll();
}
