// What each outcome of a pull or a push leads to.
import type { Keyspace } from "api/objects";
import { isOwnPrivateSpace } from "app/documents/keyspaces/core";
import {
  type ManagerId,
  managerIdOf,
  type SyncFailure,
  type SyncStatus,
  syncIndicator,
  withStatus,
} from "app/documents/sync/core";
import type { ErrorPage } from "app/frame/error-page/core";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import type { EffectMap } from "store/effects";

type Failure = Extract<SyncStatus, { status: "error" }>;

/**
 * Showing and closing must use the same id, or the alert would stay after the recovery.
 */
const ALERT_ID = "sync-interrupted";
const FOLLOW_UP_DELAY = 15_000;
/**
 * Errors with other reasons are still tracked when they last, but bring no prompt to reload.
 */
const MENDED_BY_RELOAD: readonly (SyncFailure | undefined)[] = ["invalid-session", "unknown"];

const reloadPage = (code: ErrorPage["code"]): ErrorPage => ({ code, action: "reload" });
const record = (status: SyncStatus): EffectMap => ({ dispatch: ["sync/status-changed", status] });

/** No page takes the place of what the person is doing for the sake of something they have left. */
function clearAndTell({ key, background }: Failure, page?: ErrorPage): EffectMap {
  // Without a page, "sync/clear-manager" also skips the wait for news about memberships and for
  // renewed access.
  return { "sync/clear-manager": { key, page: background ? undefined : page } };
}

/** Everything refuses the person then, and the sign-out follows. */
const deletesAccount = ({ accountSettings }: AppState) =>
  ["progress", "ok"].includes(accountSettings?.["account-deletion"] ?? "");

/**
 * The order of the checks matters. With the person's own id "me", ["private-space", "other"] ends
 * at the first one, while ["private-space", "me"] passes them all and gets the page at the end.
 */
function forbiddenKeyspaceEffects(db: AppState, failure: Failure, keyspace: Keyspace): EffectMap {
  const [scope] = keyspace;
  if (scope === "private-space" && !isOwnPrivateSpace(db, keyspace))
    return { "sync/forbidden-private-space": failure.key };
  // For a document on the page a refusal of its keyspace is recorded and the manager stays. In the
  // background it is cleared.
  if (scope === "document") return failure.background ? clearAndTell(failure) : record(failure);
  if (scope === "user-vspace" || scope === "editor") return { dispatch: ["auth/logout"] };
  // A workspace that has left the person's list has been told of already.
  if (scope === "workspace" && !db.workspaces.byId[keyspace[1]]) return clearAndTell(failure);
  return clearAndTell(failure, { code: "keyspace-access-lost", action: "home" });
}

/**
 * Chooses the first response to a status. Severe failures stop or clear the manager, and the rest
 * is handed on to statusChangeEffects through `record`. Undefined means that nothing is to be
 * done.
 */
export function syncErrorEffects(db: AppState, status: SyncStatus): EffectMap | undefined {
  const { key, reason } = status;
  // Comes before the check of the key, so failed storage stops a "remote-data-manager" too, whose
  // other outcomes are ignored.
  if (reason === "storage-failed")
    return { "sync/stop-manager": { key, page: reloadPage("storage-failed"), rescue: true } };
  if (key[0] === "remote-data-manager") return undefined;
  // "ok" and "closed" must be recorded as well: they are what takes an error off the list.
  if (status.status !== "error") return record(status);
  switch (status.reason) {
    case "bad-request":
      return { "sync/stop-manager": { key, page: reloadPage("sync-bad-request") } };
    case "unsupported-schema-version":
      return { "sync/stop-manager": { key, page: reloadPage("unsupported-schema-version") } };
    case "write-delayed":
      // The page alone: the manager is neither stopped nor cleared and can still finish its write.
      return { dispatch: ["error-page/show", reloadPage("sync-write-delayed")] };
    case "storage-invalid":
      // `invalid` makes the clearing try to push everything unsent first, and delete the databases
      // only if that worked.
      return { "sync/clear-manager": { key, page: reloadPage("sync-storage-invalid"), invalid: true } };
    case "forbidden": {
      // Treated like a background failure, so that clearAndTell leaves out the page. The status
      // itself isn't changed.
      const failure = deletesAccount(db) ? { ...status, background: true } : status;
      if (key[0] === "object-manager") return forbiddenKeyspaceEffects(db, failure, key[1]);
      return clearAndTell(failure, { code: "document-access-lost", action: "dashboard" });
    }
    default:
      return record(status);
  }
}

/** What these managers have not sent survives a reload. */
export function arePersistent(
  unstored: AppState["unstoredManagers"],
  ids: readonly (ManagerId | undefined)[],
): boolean {
  // One listed manager is enough for false: with "d" unstored, the ids "d" and "e" together aren't
  // persistent. No list at all counts as persistent.
  return !unstored?.some((id) => ids.some((other) => isEqual(id, other)));
}

function trackedProperties(db: AppState, { key, status, reason }: SyncStatus) {
  const persistent = arePersistent(db.unstoredManagers, [managerIdOf(key)]);
  return { resourceType: key[0], action: key[2], status, reason, persistent };
}

/**
 * Compares the list of errors before and after the status. The first error opens the alert and
 * plans the follow-up, the end of the last one closes it, and whatever lies between only updates
 * the list.
 */
export function statusChangeEffects(db: AppState, status: SyncStatus): EffectMap | undefined {
  const syncErrors = withStatus(db.syncErrors, status);
  const hadErrors = db.syncErrors.length > 0;
  const properties = trackedProperties(db, status);
  const { state } = syncIndicator([status], db.online);
  // Tracked only if there were no errors before, so further failures in the same interruption
  // aren't counted again.
  const indicated =
    !hadErrors && state !== "ok" && (["analytics/track", ["sync/indicator-shown", { ...properties, state }]] as const);
  // Compared by identity: this relies on withStatus giving back the same list when nothing
  // changes. A new but equal list would replace the state at each status.
  const changed = syncErrors === db.syncErrors ? undefined : { ...db, syncErrors };
  if (!hadErrors && status.status === "error") {
    return {
      db: changed,
      dispatch: [
        "alerts/show",
        { type: ALERT_ID, id: ALERT_ID, reason: status.reason, persistent: properties.persistent },
      ],
      "dispatch-later": [{ ms: FOLLOW_UP_DELAY, dispatch: ["sync/follow-up", status] }],
      fx: [["analytics/track", ["sync/failed", properties]], indicated || undefined],
    };
  }
  // A manager that closes can end the last error too, but says nothing about the server. Hence
  // "page/back-online" needs an "ok", and the follow-up does nothing for "closed".
  if (hadErrors && syncErrors.length === 0) {
    return {
      db: changed,
      "dispatch-n": [
        ["alerts/close", ALERT_ID],
        ["sync/follow-up", status],
        status.status === "ok" ? ["page/back-online"] : undefined,
      ],
      "analytics/track": ["sync/recovered", properties],
    };
  }
  // A short absence of the server may have failed the page alone.
  const isPageBehind = status.status === "ok" && db.page.failure === "unreachable";
  // Reached by a further error, by an "ok" while others still fail, and by an "ok" with no error
  // before.
  return { db: changed, dispatch: isPageBehind ? ["page/back-online"] : undefined, fx: [indicated || undefined] };
}

/** After a recovery the others catch up. An error that lasts gets the prompt, where a reload helps and loses nothing. */
export function followUpEffects(db: AppState, status: SyncStatus): EffectMap | undefined {
  if (status.status !== "error") return status.status === "ok" ? { "sync/sync-all": true } : undefined;
  // The planned follow-up brings the status of 15 seconds ago, so the error is looked up anew. If
  // it has gone, nothing happens, and if it lasts, its reason comes from the list.
  const lasting = db.syncErrors.find(({ key }) => isEqual(key, status.key));
  if (!lasting) return undefined;
  // Any unstored manager prevents the prompt, not just the failing one, since a reload affects the
  // whole window.
  const isReloadDue = MENDED_BY_RELOAD.includes(lasting.reason) && !db.unstoredManagers?.length;
  return {
    "analytics/track": ["sync/still-failing", trackedProperties(db, lasting)],
    dispatch: isReloadDue ? ["modal/open", "sync-failed"] : undefined,
  };
}
