// How uploads go from state to state. They belong to the window, and go on whatever page it shows.
import type { ObjectId } from "api/ids";
import { dueUploads, isRunning, type LibraryUpload, libraryAsset } from "app/dashboard/library/core";
import { uploadsOf, withLibrary } from "app/dashboard/library/db";
import type { AppState } from "app/state";
import type { EffectEntry, EffectMap } from "store/effects";
import { regEventFx } from "store/events";

/** Keeps the list, and starts those that have room now. */
function proceed(db: AppState, uploads: readonly LibraryUpload[], ...effects: readonly EffectEntry[]): EffectMap {
  // Those due are marked "uploading" in the same step that starts them, so the next event already
  // counts them and cannot start them twice. With three under way and two waiting, one starts.
  const due = dueUploads(uploads);
  return {
    db: withLibrary(db, { uploads: uploads.map((one) => (due.includes(one) ? { ...one, status: "uploading" } : one)) }),
    fx: [...effects, ...due.map((upload): EffectEntry => ["library/start-upload", upload])],
  };
}

/**
 * Undefined for an unknown id, so dropping twice does no harm. The release aborts a transfer that
 * still runs, and proceed hands its room to the next.
 */
function drop(db: AppState, id: ObjectId): EffectMap | undefined {
  const upload = uploadsOf(db).find((one) => one.id === id);
  const others = uploadsOf(db).filter((one) => one !== upload);
  return upload && proceed(db, others, ["library/release-upload", upload]);
}

regEventFx("library/choose-upload-files", (_, mediaKind, source) => ({
  "library/ask-for-files": { mediaKind, source },
}));

regEventFx("library/upload-files", ({ read }, choice) => {
  const workspace = read("workspace/current");
  // Guests and pages without a workspace add nothing.
  if (!workspace || workspace.guest) return undefined;
  const { workspaceId, editorId } = workspace;
  return { dispatch: ["modal/close", "library/upload"], "library/read-files": { ...choice, workspaceId, editorId } };
});

regEventFx("library/add-uploads", ({ db }, added) => {
  // If the last upload listed has order 3, new ones with orders 1 and 2 become 4 and 5.
  const last = uploadsOf(db).at(-1)?.order ?? 0;
  return proceed(db, [...uploadsOf(db), ...added.map((upload) => ({ ...upload, order: last + upload.order }))]);
});

regEventFx("library/upload-changed", ({ db }, id, change, result) => {
  // What was cancelled a moment ago may still report, even its success.
  const upload = uploadsOf(db).find((one) => one.id === id);
  // Uploads that failed or were unusable are final, too: a late report cannot revive them.
  if (!upload || !isRunning(upload)) return undefined;
  if (change.status === "aborted") return drop(db, id);
  const uploads = uploadsOf(db).map((one) => (one === upload ? { ...one, ...change } : one));
  // Even a mere change goes through proceed: "processing", "success" and "failed" no longer count
  // as transfers, so a waiting upload may start. The card of a successful one stays until
  // "library/store-asset" drops it.
  if (!result) return proceed(db, uploads);
  return proceed(db, uploads, [
    "library/store-asset",
    { upload, asset: libraryAsset(upload, result, db.sources.now()) },
  ]);
});

regEventFx("library/cancel-upload", ({ db }, id) => drop(db, id));
regEventFx("library/drop-upload", ({ db }, id) => drop(db, id));
