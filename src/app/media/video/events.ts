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
import { logger } from "lib/logging";
import { holdResources } from "lib/resource-proxy";
import { makeBlock } from "model/block/make";
import { type EffectMap, regFx } from "store/effects";
import { dispatch, dispatchSync, regEventFx } from "store/events";
import { regSub } from "store/subs";

const log = logger("app/media/video");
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
  const ids = { id, documentId, slideId, editorId };
  const video: SlideVideo = { ...ids, fileName: file.name, status: "uploading", frame, background };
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

regEventFx("video-upload/succeeded", ({ db }, id, record) => {
  const video = db.videoUploads?.find((one) => one.id === id);
  return {
    db: withChange(db, id, { record }),
    ...(video?.documentId === db.document?.id
      ? { dispatch: ["video-upload/place"] }
      : { "video/open-presentation": video }),
  };
});

/** On the slide of the state's document. */
function place(db: AppState, video: SlideVideo | undefined): EffectMap | undefined {
  // Its own slide may have been deleted meanwhile.
  const slideId = (storedSlide(db, video?.slideId) ?? storedSlide(db))?.id;
  if (!slideId || !video?.record) return undefined;
  const { playbackId, assetId, aspectRatio, duration } = video.record;
  const block = makeBlock(db.sources.newId(), {
    type: "video",
    sources: [{ type: "mux", playbackId, assetId }],
    aspectRatio,
    duration,
    frame: mediaFrame({ width: 10_000 * aspectRatio, height: 10_000 }, video.frame),
  });
  const placed = withChange(db, video.id, { record: undefined, status: "ready", slideId });
  const options = { slideIds: new Set([slideId]), background: video.background, place: placeAt(video.frame) };
  return insertBlocks(placed, [block], options);
}

regEventFx("video-upload/place", ({ db }) => {
  const video = db.videoUploads?.find(({ record, documentId }) => record && documentId === db.document?.id);
  const placed = place(db, video);
  // It comes in its own time, and leaves the selection and the open menus as they are.
  return placed && { ...placed, "dispatch-after": [["video-upload/place"]] };
});

regFx("video/open-presentation", async ({ id, documentId, editorId }) => {
  const owner = `video-${id}`;
  const resource = ["document-manager", documentId] as const;
  try {
    const manager = (await holdResources(owner, [{ id: resource, opts: { editorId } }])).get(resource);
    dispatchSync(["video-upload/place-in", id, { id: documentId, entities: manager.document().entities }]);
  } catch (error) {
    log.warn("The video waits until its presentation is opened", documentId, error);
  } finally {
    await holdResources(owner, []);
  }
});

regEventFx("video-upload/place-in", ({ db }, id, document) => {
  if (db.document?.id === document.id) return { dispatch: ["video-upload/place"] };
  const video = db.videoUploads?.find((one) => one.id === id);
  const placed = place({ ...db, document }, video)?.db;
  return placed && { db: { ...db, videoUploads: placed.videoUploads }, "entities/transact": [placed.transaction] };
});

regEventFx("upload-indicator/cancel", ({ db }, id) => ({ db: without(db, id), "video/abort": id }));

regEventFx("upload-indicator/dismiss", ({ db }, id) => ({ db: without(db, id) }));

regSub("upload-indicator/uploads", ({ select }, slideId) =>
  (select((db) => db.videoUploads) ?? []).filter((video) => video.slideId === slideId),
);

regSub("video-upload/waiting", ({ select }) => select((db) => db.videoUploads)?.some(({ record }) => record) ?? false);
