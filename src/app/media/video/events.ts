// A video on its way to a slide.
import type { AssetId } from "api/ids";
import { currentEditorId } from "app/account/auth";
import { storedSlide } from "app/editor/operations/edit";
import { insertBlocks, mediaFrame, placeAt } from "app/editor/operations/media";
import { checkSize, reportFailure } from "app/media/asset/failures";
import type { SlideVideo } from "app/media/video/db";
import { uploadVideo } from "app/media/video/fx";
import type { AppState } from "app/state";
import { askBeforeLeaving } from "lib/dom";
import { makeBlock } from "model/block/make";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import { regSub } from "store/subs";

const running = new Map<AssetId, AbortController>();

function withChange(db: AppState, id: AssetId, change: Partial<SlideVideo>): AppState {
  return { ...db, videoUploads: db.videoUploads?.map((video) => (video.id === id ? { ...video, ...change } : video)) };
}

function without(db: AppState, id: AssetId): AppState {
  return { ...db, videoUploads: db.videoUploads?.filter((video) => video.id !== id) };
}

regEventFx("video/upload-file", ({ db }, file, { slideId = storedSlide(db)?.id, frame, background } = {}) => {
  const editorId = currentEditorId(db);
  if (!db.document || !slideId || !editorId) return undefined;
  const [id, documentId] = [db.sources.newId(), db.document.id];
  const video: SlideVideo = { id, fileName: file.name, status: "uploading", documentId, slideId, frame, background };
  return {
    db: { ...db, videoUploads: [...(db.videoUploads ?? []), video] },
    "video/upload": { id, documentId, editorId, file },
    "analytics/track": ["media/uploaded", { kind: "video", action: "insert" }],
  };
});

regFx("video/upload", async ({ id, file, ...ids }) => {
  const controller = new AbortController();
  running.set(id, controller);
  try {
    checkSize(file);
    const onUploaded = () => dispatch(["video-upload/uploaded", id]);
    const upload = uploadVideo({ ...ids, file, assetId: id, signal: controller.signal, onUploaded });
    const record = await askBeforeLeaving(upload);
    dispatch(["video-upload/succeeded", id, record]);
  } catch (error) {
    if (!controller.signal.aborted) reportFailure(file, error);
    dispatch(["upload-indicator/dismiss", id]);
  } finally {
    running.delete(id);
  }
});

regFx("video/abort", (id) => running.get(id)?.abort());

regEventFx("video-upload/uploaded", ({ db }, id) => ({ db: withChange(db, id, { status: "transcoding" }) }));

regEventFx("video-upload/succeeded", ({ db }, id, record) => ({
  db: withChange(db, id, { record }),
  dispatch: ["video-upload/place"],
}));

regEventFx("video-upload/place", ({ db }) => {
  const current = storedSlide(db);
  const video = db.videoUploads?.find(({ record, documentId }) => record && documentId === db.document?.id);
  if (!current || !video?.record) return undefined;
  const { playbackId, assetId, aspectRatio, duration } = video.record;
  // Its own slide may have been deleted meanwhile.
  const slideId = storedSlide(db, video.slideId)?.id ?? current.id;
  const block = makeBlock(db.sources.newId(), {
    type: "video",
    sources: [{ type: "mux", playbackId, assetId }],
    aspectRatio,
    duration,
    frame: mediaFrame({ width: 10_000 * aspectRatio, height: 10_000 }, video.frame),
  });
  const placed = withChange(db, video.id, { record: undefined, status: "ready", slideId });
  const options = { slideIds: new Set([slideId]), background: video.background, place: placeAt(video.frame) };
  // It comes in its own time, and leaves the selection and the open menus as they are.
  return { ...insertBlocks(placed, [block], options), "dispatch-after": [["video-upload/place"]] };
});

regEventFx("upload-indicator/cancel", ({ db }, id) => ({ db: without(db, id), "video/abort": id }));

regEventFx("upload-indicator/dismiss", ({ db }, id) => ({ db: without(db, id) }));

regSub("upload-indicator/uploads", ({ select }, slideId) =>
  (select((db) => db.videoUploads) ?? []).filter((video) => video.slideId === slideId),
);

regSub("video-upload/waiting", ({ select }) => select((db) => db.videoUploads)?.some(({ record }) => record) ?? false);
