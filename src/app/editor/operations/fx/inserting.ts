// New blocks, and pictures for blocks that are there.
import { isLive } from "api/objects";
import { entityById, withTransaction } from "app/documents/entities/core";
import { updateEditor } from "app/editor/db";
import { canBeBackground, deleteEntities, insertEntities, isPicture } from "app/editor/operations/blocks";
import { fitToContent } from "app/editor/operations/dom";
import {
  changedSlide,
  currentTheme,
  findPlaced,
  placeMeta,
  type SlideChild,
  slideHolding,
  storedSlide,
} from "app/editor/operations/edit";
import { regSelectionEvent } from "app/editor/operations/fx/selected";
import { insertBlocks, mediaFrame, placeAt } from "app/editor/operations/media";
import { centeredAt } from "app/editor/operations/placing";
import type { AppState } from "app/state";
import { center, rectHeight, rectWidth } from "lib/geometry";
import { isEndpointLine } from "model/block/core";
import { normalizeLine } from "model/block/line";
import { type BlockDraft, makeBlock } from "model/block/make";
import { standingOut } from "model/block/standing-out";
import { newTable } from "model/table/core";
import type { Block, Color, EdgeRect, ImageBlock, ResolvedSlide, SlideId } from "model/types";
import type { EffectMap } from "store/effects";
import { type EventArgs, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

const onSlide = (slideId: SlideId | undefined) => (slideId ? new Set([slideId]) : undefined);

/** In the middle of the slide. A straight line lies level, as a bar line, so that its ends can be dragged. */
function centred(block: Block, db: AppState): Block {
  const { frame } = block;
  const level = normalizeLine({ ...block, frame: { ...frame, yEnd: frame.yStart } });
  const isStraight = isEndpointLine(level) && !isEndpointLine(block);
  return centeredAt(isStraight ? { ...level, frame } : fitToContent(block, currentTheme(db)), center(frame));
}

function entering(child: SlideChild, options?: EventArgs<"editor/edit-block">[1]): AppEvent {
  const type = child.kind === "block" ? child.type : undefined;
  if (type === "table") return ["table/select-cells", child.id, [[0, 0]]];
  return type === "chart" ? ["data-workbench/set-open", true] : ["editor/edit-block", child.id, options];
}

/** What somebody writes before they have put the new text where it belongs pushes nothing. */
function leavingOthers(effects: EffectMap, { id }: Block): EffectMap {
  const written = effects.db && entityById(effects.db, id);
  if (!effects.db || written?.kind !== "block" || written.type !== "text") return effects;
  return { ...effects, db: updateEditor(effects.db, { addedText: written }) };
}

regEventFx("editor/insert-block", ({ db }, draft, tracking) => {
  const plain: Block = makeBlock(db.sources.newId(), draft as BlockDraft);
  const made = standingOut(plain, storedSlide(db) ?? { theme: currentTheme(db) });
  const block = draft.frame ? made : centred(made, db);
  // Whoever goes on typing means the new text or table: to the editor the letters would be commands.
  const eventsAfter = block.type === "text" || block.type === "table" ? [entering(block, tracking)] : [];
  const place = draft.frame ? undefined : "free-room";
  return leavingOthers(insertBlocks(db, [block], { ...tracking, place, eventsAfter }), block);
});

regSelectionEvent("editor/edit-selection", ({ selected: [only, ...others] }, tracking, text) => {
  return only && others.length === 0 ? { "dispatch-after": [entering(only, { ...tracking, text })] } : undefined;
});

regEventFx("editor/insert-table", (_, size) => ({ "dispatch-after": [["editor/insert-block", newTable(size)]] }));

regEventFx("editor/bring-back", ({ db }, blocks) => {
  const slide = storedSlide(db);
  if (!slide) return undefined;
  const missing = blocks.filter(({ id }) => findPlaced(slide, [id]).length === 0);
  const asWritten = missing.map((child) => {
    const stored = entityById(db, child.id);
    return stored?.kind === "block" ? { ...stored, frame: child.frame, rotation: child.rotation } : child;
  });
  return missing.length > 0 ? insertEntities(db, asWritten, slide) : undefined;
});

/** The frame asked for if it has the picture's shape, else one that has, around the same centre. */
function frameFor(aspectRatio: number, asked: EdgeRect | undefined, isCropped: boolean): EdgeRect {
  const ratio = asked ? (rectWidth(asked) / rectHeight(asked)) * (16 / 9) : 0;
  if (asked && ratio > 0 && (isCropped || Math.abs(ratio / aspectRatio - 1) < 0.001)) return asked;
  return mediaFrame({ width: 10_000 * aspectRatio, height: 10_000 }, asked);
}

/** An icon of one colour takes that of the text, so that it can be seen in every style. */
function inkFor(db: AppState, sourceMeta: ImageBlock["sourceMeta"]): Color | undefined {
  const isPlainIcon = sourceMeta?.mediaSource === "icons8" && !sourceMeta.id?.startsWith("color/");
  return isPlainIcon ? currentTheme(db).textColor : undefined;
}

/** What makes the words on a slide's background readable is kept for the next one. */
function backgroundOverlay(db: AppState): Partial<ImageBlock> {
  const slide = storedSlide(db);
  const [old] = slide?.backgroundImage ? findPlaced(slide, [slide.backgroundImage]) : [];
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
  if (video?.mediaKind !== "video") return { dispatch: ["alerts/show", { type: "blocks/video-gone", timeout: 5000 }] };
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
  const { borderRadius, blur, filter, overlayColor, overlayOpacity } = block.type === "video" ? block : ({} as never);
  const looks = { borderRadius, blur, filter, overlayColor, overlayOpacity };
  return makeBlock(id, { type: "image", frame, rotation, lock, opacity, link, shadow, ...looks });
}

regEventFx("editor/set-image", ({ db }, ids, { url, imageRatio, focalPoint, sourceAssetId, sourceMeta }) => {
  const fresh = { url, imageRatio, focalPoint, sourceAssetId, sourceMeta, createdAt: db.sources.now() };
  const slide = slideHolding(db, ids);
  const putEntities = (slide ? findPlaced(slide, ids) : []).flatMap(({ id }) => {
    const block = db.document?.entities[id];
    if (block?.kind !== "block" || !isPicture(block)) return [];
    const image = asImage(block);
    const ink = inkFor(db, sourceMeta);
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

function withBackground(
  db: AppState,
  slide: ResolvedSlide,
  id: string | undefined,
  children: readonly string[],
): AppState {
  const putEntities = [changedSlide(db, slide.id, { backgroundImage: id, children })];
  return withTransaction(db, { putEntities, meta: { backgroundImageSet: true } });
}

regEventFx("editor/set-background-image", ({ db }, id, tracking) => {
  const slide = storedSlide(db);
  if (!slide || !canBeBackground(slide, id)) return undefined;
  const children = slide.children.flatMap((child) => (child.id === slide.backgroundImage ? [] : child.id));
  return {
    db: withBackground(db, slide, id, children),
    "analytics/track": ["background-image/set", { ...tracking }],
    "dispatch-after": [["editor/clear-selection"]],
  };
});

regEventFx("editor/unset-background-image", ({ db }, tracking) => {
  const slide = storedSlide(db);
  const id = slide?.backgroundImage;
  if (!slide || !id || findPlaced(slide, [id]).length === 0) return undefined;
  const others = slide.children.flatMap((child) => (child.id === id ? [] : child.id));
  return {
    db: withBackground(db, slide, undefined, [...others, id]),
    "analytics/track": ["background-image/unset", { ...tracking }],
    "dispatch-after": [["editor/select", { blocks: [id] }]],
  };
});

regEventFx("editor/delete-background-image", ({ db }, tracking) => {
  const id = storedSlide(db)?.backgroundImage;
  return id ? deleteEntities(db, [id], tracking) : undefined;
});
