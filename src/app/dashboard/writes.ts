// Changes to what is listed show at once and are sent later. "overruled" tells of what the backend didn't keep.
import type { ObjectId } from "api/ids";
import { type Dirent, isLive, type Keyspace, type KeyspaceObject } from "api/objects";
import { t } from "app/dashboard/texts";
import { entriesToObjects, keyspaceObjects, tombstones } from "app/documents/objects/core";
import type { Alert } from "app/frame/alerts/core";
import type { AppState } from "app/state";
import { type EffectEntry, regFx } from "store/effects";
import { dispatch } from "store/events";
import type { Alerts } from "store/registry";

export const ALERT_TIMEOUT = 8000;
const COPIED_TIMEOUT = 4000;

interface Listed {
  readonly keyspace: Keyspace;
  readonly id: ObjectId;
}
type Changes = Partial<Pick<Dirent, "name" | "parent" | "trashedAt" | "trashedBy">>;

export const direntOf = (object: KeyspaceObject | undefined) =>
  object && isLive(object, "dirent") ? object.data : undefined;

export function storeDirent({ keyspace, id }: Listed, dirent: Dirent): EffectEntry {
  return ["objects/write", { keyspace, objects: entriesToObjects([["dirent", id, dirent]]), count: 1 }];
}

export function changeDirent(db: AppState, listed: Listed, changes: Changes): EffectEntry | undefined {
  const stored = direntOf(keyspaceObjects(db, listed.keyspace)[listed.id]);
  return stored && storeDirent(listed, { ...stored, ...changes });
}

/** For good; the backend deletes what is in a folder with it. */
export function deleteDirents(db: AppState, keyspace: Keyspace, ids: readonly ObjectId[]): EffectEntry {
  const keys = ids.map((id) => ["dirent", id] as const);
  const objects = tombstones(keyspaceObjects(db, keyspace), keys, db.sources.now());
  return ["objects/write", { keyspace, objects, count: ids.length }];
}

/** Takes the place of the last one, unless it has an id of its own. */
export function notice(alert: Alerts["dashboard/notice"] & Pick<Alert, "id">): readonly ["alerts/show", Alert] {
  return ["alerts/show", { type: "dashboard/notice", timeout: ALERT_TIMEOUT, ...alert }];
}

regFx("dashboard/copy-link", async ({ url, alert }) => {
  let outcome: Alert = { ...alert, timeout: COPIED_TIMEOUT };
  try {
    await navigator.clipboard.writeText(url);
  } catch {
    outcome = { type: "error", message: t("link/not-copied", { url }) };
  }
  dispatch(["alerts/show", outcome]);
});
