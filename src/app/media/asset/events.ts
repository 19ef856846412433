// From a file or a tile of the picker to a picture on the slide.
import { findPlaced, storedSlide } from "app/editor/operations/edit";
import { insertFiles, mediaFrame, placeAt } from "app/editor/operations/media";
import { pictureCells } from "app/editor/operations/picture-cells";
import { checkSize, reportFailure } from "app/media/asset/failures";
import { uploadImage } from "app/media/asset/fx";
import { readFiles, readImage } from "app/media/asset/read";
import type { Placing, ReadyImage } from "app/media/registry";
import { detectFocalPoint } from "app/media/smartcrop/dom";
import { imageUrl } from "app/slides/media/images";
import { localAssetUrl } from "app/slides/media/uploads";
import { entry } from "lib/config";
import { AppError } from "lib/error";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { wholeSlide } from "model/slide-size";
import type { FocalPoint } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { readSub } from "store/subs";

// Refuses by size and connection before the file is read, so an upload that can't succeed costs no
// decoding and places nothing.
regFx("asset/upload", async ({ event, ...upload }) => {
  try {
    checkSize(upload.file);
    if (!entry("desktop-app") && readSub("app/offline")) throw new AppError("No connection", { reason: "offline" });
    const { width, height, previewUrl } = await readImage(upload.file);
    // Only the size is wanted here, and readImage leaves revoking to its caller; otherwise the
    // object URL would hold the file until the page closes.
    URL.revokeObjectURL(previewUrl);
    const { assetId, url } = await uploadImage(upload);
    // `sent` isn't awaited: the event goes out while the bytes still travel, and uploadImage
    // reports a later failure itself unless the upload is silent.
    dispatch(event({ assetId, url, width, height }));
  } catch (error) {
    if (!upload.silent) reportFailure(upload.file, error);
  }
});

// The slide is noted before the files are read, since another may be open by the time that ends. A
// `slideId` in target wins, being spread last.
regEventFx("media/upload-files", ({ db }, files, target) => ({
  "dispatch-n": [["popover/close"], ["modal/close", "media-picker"]],
  "media/read-files": [files, { slideId: storedSlide(db)?.id, ...target }],
}));

regFx("media/read-files", async ([files, placing]) => dispatch(["media/files-read", await readFiles(files), placing]));

regEventFx("media/files-read", ({ db }, files, placing) => {
  const [first] = files;
  const { blockIds, background } = placing;
  if (!first) return undefined;
  // Filling existing blocks takes only the first file; the others are dropped, as they are for a
  // background.
  if (blockIds?.length && !background) return { dispatch: ["editor/replace-image", blockIds, first] };
  const chosen = background ? [first] : files;
  const slide = storedSlide(db, placing.slideId);
  // One cell per chosen file, matched by index: of three files the second gets cells[1]. A single
  // file keeps the frame it came with.
  const cells = slide ? pictureCells(chosen.length, slide) : [];
  // The point that several were dropped at can't be meant for each.
  const placingOf = (file: File) => (chosen.length > 1 ? { ...placing, frame: cells[files.indexOf(file)] } : placing);
  return insertFiles(
    db,
    chosen,
    (file) => ["media/upload-image", file, placingOf(file)],
    undefined,
    (file) => ["video/upload-file", file, placingOf(file)],
  );
});

regEventFx("media/upload-image", ({ db }, file, placing) => {
  if (!db.document) return undefined;
  return {
    "asset/upload": {
      file,
      scope: db.document.id,
      // Runs once the address and size are known. `late` is spread last, so it overrides the
      // placing's own value.
      event: (image) => ["media/place-image", image, { ...placing, late: true }],
    },
    "analytics/track": ["media/uploaded", { kind: "image", action: "insert", background: !!placing.background }],
  };
});

function insertion(
  image: ReadyImage,
  { id, slideId, frame, background, late }: Placing,
  focalPoint?: FocalPoint,
): AppEvent {
  const { url, width, height, sourceMeta } = image;
  const lockProportions = sourceMeta?.mediaSource === "icons8" || sourceMeta?.mediaSource === "brandfetch";
  const placed = { id, slideId, background, late, focalPoint, frame: mediaFrame(image, frame), place: placeAt(frame) };
  return ["editor/insert-image", { url, aspectRatio: width / height, sourceMeta, lockProportions, ...placed }];
}

// Three ways on: a background gets its focal point first and is then inserted; without blocks the
// picture is inserted at once, with no focal point; with blocks the focal point comes first and
// "editor/set-image" then changes them.
regEventFx("media/place-image", ({ db }, image, placing) => {
  const { url, width, height, assetId, sourceMeta } = image;
  const { blockIds = [], background } = placing;
  if (background) {
    const event = (focalPoint: FocalPoint) => insertion(image, placing, focalPoint);
    return { "image/detect-focal-point": { url, frame: wholeSlide, event } };
  }
  if (blockIds.length === 0) return { dispatch: insertion(image, placing) };
  const slide = storedSlide(db, placing.slideId);
  // The first block found stands for all, so they share one focal point. If the slide or its
  // blocks are gone by now, the whole slide serves as the frame.
  const frame = (slide && findPlaced(slide, blockIds)[0]?.frame) ?? wholeSlide;
  const fresh = { url, imageRatio: width / height, sourceAssetId: assetId, sourceMeta };
  const event = (focalPoint: FocalPoint): AppEvent => ["editor/set-image", blockIds, { ...fresh, focalPoint }];
  return { "image/detect-focal-point": { url, frame, event } };
});

// Continues with the event it was given, so the same detection serves inserting a background and
// filling blocks.
regFx("image/detect-focal-point", async ({ url, frame, event }) => {
  // The frame's measures are scaled by the reference size, giving the target the proportions seen
  // on the slide: 0.5 by 0.5 becomes half of each reference measure.
  const target = { width: rectWidth(frame) * REFERENCE_WIDTH, height: rectHeight(frame) * REFERENCE_HEIGHT };
  // The local copy comes first because the upload may still be under way; the small served picture
  // is used when there is none.
  dispatch(event(await detectFocalPoint(localAssetUrl(url) ?? imageUrl(url, "S", {}), target)));
});
