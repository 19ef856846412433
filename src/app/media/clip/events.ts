/*
 * Opens and closes the studio through the `studio` entry of the app state, and turns what is done
 * with clips into document transactions. Opening takes two steps: the first event just runs an
 * effect, which looks at the browser and at what is presented, and then dispatches the event that
 * sets `openFor`, a notice or an alert. Saving, showing, removing and deleting a clip end in
 * `withTransaction`, and leave the state as it is when the document, slide or clip they need is
 * absent. The take events pass their id on to `app/media/clip/takes`, which holds its takes
 * outside this state.
 */
import { withTransaction } from "app/documents/entities/core";
import { placeMeta, storedSlide } from "app/editor/operations/edit";
import { deletingClip, savingClip, showingClip, withoutRecording } from "app/media/clip/changes";
import { dropTake, heldTakes, resumeTake, retryTake } from "app/media/clip/takes";
import type { AppState } from "app/state";
import { SECOND } from "lib/time";
import type { ClipId, SlideId, TransactionMeta } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { readSub, regSub } from "store/subs";

regEventFx("clip/open-studio", (_, tracking) => ({ "clip/open-studio": tracking ?? {} }));

regFx("clip/open-studio", (tracking) => {
  // Both are missing in a page that isn't served securely.
  const canRecord = navigator.mediaDevices !== undefined && window.MediaRecorder !== undefined;
  if (!canRecord) dispatch(["clip/set-studio-notice", true]);
  else if (readSub("presenting/disabled")) dispatch(["alerts/show", { type: "take/no-slides", timeout: 6 * SECOND }]);
  else dispatch(["clip/studio-opened", tracking]);
});

// A fresh entry, so a notice or `unkept` from before is gone. Without a document `openFor` is
// undefined, and "clip/studio-open" stays false.
regEventFx("clip/studio-opened", ({ db }, tracking) => ({
  db: { ...db, studio: { openFor: db.document?.id } },
  dispatch: ["editor/clear-selection"],
  "analytics/track": ["studio/opened", { ...tracking }],
}));

regEventFx("clip/close-studio", ({ db }, tracking) => ({
  db: { ...db, studio: undefined },
  "analytics/track": ["studio/closed", { ...tracking }],
  "take/mention-uploads": true,
}));

// Replaces the whole entry: `openFor` goes too, so a studio with a notice doesn't count as open.
regEventDb("clip/set-studio-notice", (db, notice) => ({ ...db, studio: { notice } }));

// A report that comes after closing is dropped, or it would bring the removed entry back.
regEventDb("clip/set-unkept", (db, unkept) => (db.studio ? { ...db, studio: { ...db.studio, unkept } } : db));

regSub("clip/unkept", ({ select }) => select((db) => db.studio?.unkept === true));
regSub("clip/studio-open", ({ select }) => select((db) => db.studio?.openFor !== undefined));
regSub("clip/studio-notice", ({ select }) => select((db) => db.studio?.notice === true));

regEventDb("clip/save-take", (db, clip, slideIds) => {
  if (!db.document) return db;
  const { id: documentId, entities } = db.document;
  return withTransaction(db, savingClip({ documentId, entities }, clip, slideIds, db.sources.newId));
});

/** Without a clip the slide shows none, and no place for one either: the audience would see that. */
function withClip(db: AppState, slideId: SlideId, clip: ClipId | undefined, meta: TransactionMeta): AppState {
  const shown = storedSlide(db, slideId);
  const { entities = {} } = db.document ?? {};
  const slide = entities[slideId];
  if (!shown || slide?.kind !== "slide") return db;
  const putEntities = clip
    ? showingClip(entities, slideId, clip, db.sources.newId)
    : [withoutRecording(entities, slide)];
  return withTransaction(db, { putEntities, meta: { ...meta, ...placeMeta(db, shown) } });
}

regEventDb("clip/select-clip", (db, slideId, clip) => withClip(db, slideId, clip, { clipSelected: true }));
regEventDb("clip/remove-slide-clip", (db, slideId) => withClip(db, slideId, undefined, { clipRemoved: true }));

regEventDb("clip/delete-clip", (db, clip) =>
  db.document?.entities[clip] ? withTransaction(db, deletingClip(db.document.entities, clip)) : db,
);

regEventFx("take/resume", (_, id) => ({ "take/resume": id }));
regFx("take/resume", resumeTake);
regEventFx("take/retry", (_, id) => ({ "take/retry": id }));
regFx("take/retry", retryTake);
regEventFx("take/drop", (_, id) => ({ "take/drop": id }));
regFx("take/drop", dropTake);

// Counts takes that have been kept, which is when they get `slideIds`, and whose upload hasn't
// failed.
regFx("take/mention-uploads", () => {
  if (heldTakes.get().some(({ take, slideIds }) => slideIds && !take.upload.failed))
    dispatch(["alerts/show", { type: "take/uploading", id: "take/saved", timeout: 6 * SECOND }]);
});
