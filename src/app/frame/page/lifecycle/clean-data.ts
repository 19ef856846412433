import { removeOwnCookies, storePreAuthRoute } from "app/account/auth/dom";
import { askToDiscardUnsent } from "app/account/auth/fx";
import { announceSignOut, deleteLocalData } from "app/documents/idb/handlers";
import { hasStoredUnsent, pushUnsent } from "app/documents/sync/managers";
import { isRefusal } from "app/frame/error-page/core";
import { endEditing } from "app/frame/page/lifecycle/visit";
import { shutdown } from "app/services/shutdown";
import { entry } from "lib/config";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { findResource } from "lib/resource-proxy";
import { runEffects } from "store/effects";
import { getState } from "store/state";

const log = logger("app/frame/page/lifecycle/clean-data");

/** Sends what is unsent, or asks; then deletes all local data. Reason "cancelled" when the person would rather keep them. */
export async function cleanData(options: { readonly skipPreAuthRoute?: boolean } = {}): Promise<void> {
  if (getState().document) endEditing();
  const isAllSent = findResource(["sync-supervisor"]) ? await pushUnsent() : !(await hasStoredUnsent());
  if (!isAllSent && !(await askToDiscardUnsent("own"))) {
    throw new AppError("The person keeps their unsent changes", { reason: "cancelled" });
  }
  log.info("Cleaning data...");
  runEffects({ "analytics/reset": true });
  try {
    await shutdown();
    await announceSignOut();
    await deleteLocalData();
    await deleteCaches();
  } finally {
    // Last, so that nothing that still ran has written there again.
    localStorage.clear();
    sessionStorage.clear();
    removeOwnCookies();
    if (entry("web") && !options.skipPreAuthRoute) storePreAuthRoute(whoReturns());
  }
}

/** Nobody in particular to a presentation that refuses this account: it may open for another. */
function whoReturns(): string | undefined {
  const { documentOpenError, session } = getState();
  return isRefusal(documentOpenError) ? undefined : session.user?.userId;
}

async function deleteCaches(): Promise<void> {
  const names = (await globalThis.caches?.keys()) ?? [];
  await Promise.all(names.map((name) => caches.delete(name)));
}
