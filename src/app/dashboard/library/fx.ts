/*
 * Renames and deletes what the current workspace's library holds. A rename keeps its target in the
 * state from "library/start-rename" on, and "library/rename" brings only the typed name. A
 * deletion asks first, and the confirmed event looks the item up again, because it may be gone by
 * then.
 */
import type { ObjectId } from "api/ids";
import { isLive, type Keyspace } from "api/objects";
import { tellFailure } from "app/dashboard/failures";
import { withLibrary } from "app/dashboard/library/db";
import { keyspaceObjects } from "app/documents/objects/core";
import { translator } from "app/services/l10n";
import type { AppState } from "app/state";
import { normalizeTitle } from "lib/text/format";
import { regEventDb, regEventFx } from "store/events";

const t = translator({
  "library/delete-question": "Delete “{name}” from the library?",
  "library/delete-image": "Slides that show this image keep it. It can’t be brought back to the library.",
  "library/delete-video": "Slides that show this video keep it. It can’t be brought back to the library.",
  "library/delete-font": "It leaves everybody’s font picker for good. Presentations that use it keep it.",
  "library/delete": "Delete",
  "library/not-renamed": "There is nothing left to rename: somebody has deleted it from the library.",
});

const libraryOf = (db: AppState): Keyspace => ["workspace", db.workspaces.currentId ?? ""];

/**
 * Undefined for an object that is missing, no longer live or of another type. Only assets bring
 * their `object` along, which the rename needs to write a full copy. `type` is the stored type,
 * `kind` the finer one that chooses texts and tracking.
 */
function findItem(db: AppState, id: ObjectId) {
  const object = keyspaceObjects(db, libraryOf(db))[id];
  if (object && isLive(object, "font")) return { type: "font", kind: "font", name: object.data.fontFamily } as const;
  if (!object || !isLive(object, "library-asset")) return undefined;
  return { type: "library-asset", kind: object.data.mediaKind, name: object.data.name, object } as const;
}

regEventDb("library/start-rename", (db, renaming) => withLibrary(db, { renaming }));
regEventDb("library/cancel-rename", (db) => withLibrary(db, { renaming: undefined }));

regEventFx("library/rename", ({ db }, typed) => {
  const name = normalizeTitle(typed).trim();
  const id = db.library?.renaming?.id ?? "";
  const object = findItem(db, id)?.object;
  // Prepared up front because every way out below ends the renaming, failure included.
  const ended = withLibrary(db, { renaming: undefined });
  // An empty or unchanged name counts as giving up, so nothing is written and `updatedAt` stays as
  // it was. This comes before the check for a missing item, so an empty name raises no alert even
  // then.
  if (!name || name === object?.data.name) return { db: ended };
  if (!object) return { db: ended, ...tellFailure(t("library/not-renamed")) };
  const renamed = { ...object, data: { ...object.data, name, updatedAt: db.sources.now() } };
  return { db: ended, "objects/write": { keyspace: libraryOf(db), objects: { [id]: renamed }, count: 1 } };
});

regEventFx("library/delete-asset", ({ db }, id) => {
  const item = findItem(db, id);
  if (!item) return undefined;
  const props = {
    message: t("library/delete-question", item),
    comment: t(`library/delete-${item.kind}`),
    confirmLabel: t("library/delete"),
    confirmClassName: "error",
  };
  return { dispatch: ["confirmation-dialog/open", { props, event: ["library/delete-confirmed", id] }] };
});

// Only the entry goes. Slides hold the address of the file, and a document carries the fonts that it uses.
regEventFx("library/delete-confirmed", ({ db }, id) => {
  const item = findItem(db, id);
  if (!item) return undefined;
  return {
    dispatch: ["objects/delete-many", libraryOf(db), [item.type, id]],
    "analytics/track": ["library/asset-deleted", { assetType: item.kind }],
  };
});
