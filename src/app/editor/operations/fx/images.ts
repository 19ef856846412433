// New pictures, and others for blocks that are there.
import { isLive } from "api/objects";
import { withTransaction } from "app/documents/entities/core";
import { isPicture } from "app/editor/operations/blocks";
import { currentTheme, findPlaced, placeMeta, slideHolding, storedSlide } from "app/editor/operations/edit";
import { insertBlocks, mediaFrame, placeAt } from "app/editor/operations/media";
import type { AppState } from "app/state";
import { rectHeight, rectWidth } from "lib/geometry";
import { makeBlock } from "model/block/make";
import type { Block, Color, EdgeRect, ImageBlock, SlideId } from "model/types";
import { regEventFx } from "store/events";

/**
 * No id gives undefined and not an empty set, which would name no slide at all.
 */
const onSlide = (slideId: SlideId | undefined) => (slideId ? new Set([slideId]) : undefined);

/** The frame asked for if it has the picture's shape, else one that has, around the same centre. */
function frameFor(aspectRatio: number, asked: EdgeRect | undefined, isCropped: boolean): EdgeRect {
  // Frames are fractions of a 16:9 slide, so their sides must be scaled to get a true shape: 0.5
  // by 0.5 is 16/9, about 1.78, and not 1.
  const ratio = asked ? (rectWidth(asked) / rectHeight(asked)) * (16 / 9) : 0;
  // A cropped picture may fill a frame of any shape. Otherwise the two may differ by less than a
  // thousandth, which leaves room for rounding. A frame without width gives 0 and isn't taken.
  if (asked && ratio > 0 && (isCropped || Math.abs(ratio / aspectRatio - 1) < 0.001)) return asked;
  // Only the shape is known here, so a height of 10,000 stands for the size: a ratio of 1.5
  // becomes 15,000 by 10,000.
  return mediaFrame({ width: 10_000 * aspectRatio, height: 10_000 }, asked);
}

/** An icon of one colour takes that of the text, so that it can be seen in every style. */
function inkFor(db: AppState, sourceMeta: ImageBlock["sourceMeta"]): Color | undefined {
  // Icons whose id begins with "color/" keep their own colours. One without an id counts as plain.
  const isPlainIcon = sourceMeta?.mediaSource === "icons8" && !sourceMeta.id?.startsWith("color/");
  return isPlainIcon ? currentTheme(db).textColor : undefined;
}

/** What makes the words on a slide's background readable is kept for the next one. */
function backgroundOverlay(db: AppState): Partial<ImageBlock> {
  const slide = storedSlide(db);
  const [old] = slide?.backgroundImage ? findPlaced(slide, [slide.backgroundImage]) : [];
  // Only a picture hands its overlay on; a background of another kind, or none, adds nothing.
  return old?.kind === "block" && old.type === "image"
    ? { overlayColor: old.overlayColor, overlayOpacity: old.overlayOpacity }
    : {};
}

regEventFx(
  "editor/insert-image",
  (
    { db },
    { id, aspectRatio, frame, place = placeAt(frame), slideId, background, late, lockProportions, ...image },
  ) => {
    // The order of the spreads decides: an overlay given with the image beats the old
    // background's, and the fields written after the image beat both.
    const block = makeBlock(id ?? db.sources.newId(), {
      type: "image",
      ...(background && backgroundOverlay(db)),
      ...image,
      imageRatio: Number.isFinite(aspectRatio) && aspectRatio > 0 ? aspectRatio : undefined,
      frame: frameFor(aspectRatio, frame, image.focalPoint !== undefined),
      lockProportions: lockProportions || undefined,
      fillColor: inkFor(db, image.sourceMeta),
      createdAt: db.sources.now(),
    });
    return insertBlocks(db, [block], { slideIds: onSlide(slideId), background, late, place });
  },
);

regEventFx("editor/insert-library-video", ({ db }, { assetId, slideId, frame, background }) => {
  const object = db.objects.workspace?.[db.workspaces.currentId ?? ""]?.[assetId];
  const video = object && isLive(object, "library-asset") ? object.data : undefined;
  // The asset may be missing, no longer live, or not a video; all three end in the same alert, and
  // no block is made.
  if (video?.mediaKind !== "video") return { dispatch: ["alerts/show", { type: "blocks/video-gone", timeout: 5000 }] };
  // Two ids are kept apart here: the source carries the video's own id, while sourceIds points
  // back to the library asset.
  const block = makeBlock(db.sources.newId(), {
    type: "video",
    sources: [{ type: "mux", playbackId: video.playbackId, assetId: video.videoId }],
    aspectRatio: video.aspectRatio,
    duration: video.duration,
    frame: frameFor(video.aspectRatio, frame, false),
    sourceIds: new Set([assetId]),
  });
  return insertBlocks(db, [block], { slideIds: onSlide(slideId), background, place: placeAt(frame) });
});

/** What a video and a picture have in common stays when one takes the other's place. */
function asImage(block: Block): ImageBlock {
  if (block.type === "image") return block;
  const { id, frame, rotation, lock, opacity, link, shadow } = block;
  // Only a video has these looks to hand on. For other blocks they are read from an empty object
  // and come out undefined.
  const { borderRadius, blur, filter, overlayColor, overlayOpacity } = block.type === "video" ? block : ({} as never);
  const looks = { borderRadius, blur, filter, overlayColor, overlayOpacity };
  // The new picture keeps the block's id, so it takes the old block's place and doesn't stand
  // beside it.
  return makeBlock(id, { type: "image", frame, rotation, lock, opacity, link, shadow, ...looks });
}

regEventFx("editor/set-image", ({ db }, ids, { url, imageRatio, focalPoint, sourceAssetId, sourceMeta }) => {
  const fresh = { url, imageRatio, focalPoint, sourceAssetId, sourceMeta, createdAt: db.sources.now() };
  // The slide is looked up by the blocks, as it need not be the open one after an upload or a
  // load.
  const slide = slideHolding(db, ids);
  const putEntities = (slide ? findPlaced(slide, ids) : []).flatMap(({ id }) => {
    // The stored block is changed and not the placed one, which served only to find the id on the
    // slide.
    const block = db.document?.entities[id];
    if (block?.kind !== "block" || !isPicture(block)) return [];
    const image = asImage(block);
    const ink = inkFor(db, sourceMeta);
    // The fresh values come last and win even when undefined, so a replacement without a focal
    // point loses the old crop. Scale and background removal belonged to the old picture and are
    // cleared. A plain icon keeps a fill colour that the block had; other pictures lose it.
    return {
      ...image,
      scale: undefined,
      fillColor: ink && (image.fillColor ?? ink),
      removeBackground: undefined,
      ...fresh,
    };
  });
  return { db: withTransaction(db, { putEntities, meta: { imageReplaced: true, ...placeMeta(db, slide) } }) };
});
