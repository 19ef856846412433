// Changes to what is listed show at once and are sent later. When the backend keeps something else, the person hears it.
import type { ObjectId } from "api/ids";
import { type Dirent, isLive, type Keyspace, type KeyspaceObject, type ObjectMap } from "api/objects";
import { catalogueOf } from "app/dashboard/catalogue";
import { locationIn } from "app/dashboard/places";
import { t } from "app/dashboard/texts";
import { tellFailure } from "app/dashboard/workspace/outcomes";
import { entriesToObjects, keyspaceObjects, tombstones } from "app/documents/objects/core";
import type { Alert } from "app/frame/alerts/core";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { findResource } from "lib/resource-proxy";
import { type EffectEntry, regFx, runEffects } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import type { Alerts } from "store/registry";

export const ALERT_TIMEOUT = 8000;
const COPIED_TIMEOUT = 4000;

interface Listed {
  readonly keyspace: Keyspace;
  readonly id: ObjectId;
}
type Changes = Partial<Pick<Dirent, "name" | "parent" | "trashedAt" | "trashedBy">>;

const direntOf = (object: KeyspaceObject | undefined) => (object && isLive(object, "dirent") ? object.data : undefined);

export function storeDirent({ keyspace, id }: Listed, dirent: Dirent): EffectEntry {
  return ["dashboard/write-dirents", { keyspace, objects: entriesToObjects([["dirent", id, dirent]]) }];
}

export function changeDirent(db: AppState, listed: Listed, changes: Changes): EffectEntry | undefined {
  const stored = direntOf(keyspaceObjects(db, listed.keyspace)[listed.id]);
  return stored && storeDirent(listed, { ...stored, ...changes });
}

/** For good; the backend deletes what is in a folder with it. */
export function deleteDirents(db: AppState, keyspace: Keyspace, ids: readonly ObjectId[]): EffectEntry {
  const keys = ids.map((id) => ["dirent", id] as const);
  const objects = tombstones(keyspaceObjects(db, keyspace), keys, db.sources.now());
  return ["dashboard/write-dirents", { keyspace, objects }];
}

export function notice(alert: Alerts["dashboard/notice"]): readonly ["alerts/show", Alert] {
  return ["alerts/show", { type: "dashboard/notice", timeout: ALERT_TIMEOUT, ...alert }];
}

/** The last write to each dirent that the backend hasn't answered: only that one is checked. */
const awaited = new Map<ObjectId, KeyspaceObject>();

function gist(object: KeyspaceObject | undefined) {
  const dirent = direntOf(object);
  return dirent && [dirent.name.trim(), dirent.parent, dirent.trashedAt !== undefined];
}

/** Once the backend has answered all that the window has written. */
function whenAnswered(keyspace: Keyspace, check: (kept: ObjectMap) => void): void {
  const manager = findResource(["object-manager", ...keyspace]);
  const stop = manager?.listen("pull-succeeded", () => {
    if (!manager.isSynced()) return;
    stop?.();
    check(manager.objects());
  });
}

regFx("dashboard/write-dirents", ({ keyspace, objects }) => {
  const written = Object.entries(objects);
  runEffects({ "objects/write": { keyspace, objects, count: written.length } });
  for (const [id, object] of written) awaited.set(id, object);
  whenAnswered(keyspace, (kept) => {
    const own = written.filter(([id, object]) => awaited.get(id) === object && awaited.delete(id));
    const [id, refused] = own.find(([id, object]) => !isEqual(gist(object), gist(kept[id]))) ?? [];
    if (id) dispatch(["dashboard/change-refused", { id, name: (refused as KeyspaceObject<"dirent">).data.name }]);
  });
});

regFx("dashboard/watch-listing", ({ keyspace, id, dirent }) => {
  whenAnswered(keyspace, (kept) => {
    // Whoever has moved or deleted it since knows where it is.
    if (dirent.parent && !direntOf(kept[id])?.parent && !awaited.has(id))
      dispatch(["dashboard/listed-elsewhere", dirent]);
  });
});

regEventFx("dashboard/listed-elsewhere", ({ db }, { documentId, name }) => {
  const catalogue = catalogueOf(db);
  const entry = catalogue.entries.get(documentId);
  // Out of somebody else's space it comes into the person's own.
  const place = entry ? locationIn(catalogue, "", entry).name : t("space/private");
  const message = t("trash/restored-elsewhere", { name: name.trim() || t("frame/untitled"), place });
  return { dispatch: notice({ icon: "folder", message }) };
});

const successAlerts = ["dashboard/document-moved-alert", "dashboard/folder-deleted-alert", "dashboard/notice"];

regEventFx("dashboard/change-refused", ({ db }, { id, name }) => {
  const catalogue = catalogueOf(db);
  const kept = catalogue.folders.get(id) ?? [...catalogue.entries.values()].find((entry) => entry.id === id);
  const message = kept
    ? t("change/refused", { name: kept.name.trim(), place: locationIn(catalogue, "", kept).name })
    : t("change/refused-gone", { name: name.trim() });
  return { "dispatch-n": successAlerts.map((alertId) => ["alerts/close", alertId]), ...tellFailure(message) };
});

regFx("dashboard/copy-link", async ({ url, alert }) => {
  let outcome: Alert = { ...alert, timeout: COPIED_TIMEOUT };
  try {
    await navigator.clipboard.writeText(url);
  } catch {
    outcome = { type: "error", message: t("link/not-copied", { url }) };
  }
  dispatch(["alerts/show", outcome]);
});
