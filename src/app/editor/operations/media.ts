import { withTransaction } from "app/documents/entities/core";
import { editingBlockId, editorState } from "app/editor/db";
import { blocksMeta, trackInserts } from "app/editor/operations/blocks";
import { nowIn } from "app/editor/operations/body-below";
import { fitToContent } from "app/editor/operations/dom";
import { changedSlide, idsOf, placeMeta, storedSlide, toStored } from "app/editor/operations/edit";
import { missingFonts } from "app/editor/operations/fonts";
import { inFreeRoom } from "app/editor/operations/new-places";
import { atFreePlace, centeredAt } from "app/editor/operations/placing";
import { roomBelowHeadline } from "app/editor/operations/room-below-headline";
import { withArrangement } from "app/editor/operations/text";
import { canUpload, dropTracking, splitFiles } from "app/media/asset/files";
import type { MediaDrag } from "app/media/drag/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";
import { center, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { mediaKind } from "lib/media";
import { clamp } from "lib/number";
import { blockDefaults } from "model/presets";
import { centeredPixels, wholeSlide } from "model/slide-size";
import type {
  Block,
  BlockId,
  EdgeRect,
  ImageBlock,
  MediaSource,
  ResolvedSlide,
  SlideEntity,
  SlideId,
} from "model/types";
import type { EffectMap } from "store/effects";
import type { AppEvent } from "store/registry";

/** What a picker, the library or a search hands over. */
export interface MediaItem {
  readonly id: string;
  readonly mediaSource: MediaSource;
  readonly url: string;
  readonly width: number;
  readonly height: number;
  /** For sources that want to know when their picture is used. */
  readonly reportValue?: string;
  readonly sourceMeta?: ImageBlock["sourceMeta"];
}

/** Where a medium goes; absent: into a new block. */
export interface MediaTarget {
  readonly blockIds?: readonly BlockId[];
  /** It becomes the current slide's background, in place of the one it has. */
  readonly background?: boolean;
}

export interface InsertOptions extends TrackingDetails {
  /** The current one. */
  readonly slideIds?: ReadonlySet<SlideId>;
  /** Where nobody has chosen a place, they go into free room; else they may have to move off their twins. */
  readonly place?: "free-room" | "off-twins";
  /** The first block becomes the background, in place of the one that the slide has. */
  readonly background?: boolean;
  /** They had to be fetched or stored first. Whoever drags or writes by now is not disturbed. */
  readonly late?: boolean;
  /** They were selected when they were asked for. */
  readonly keepSelection?: boolean;
  readonly adapt?: (block: Block, slideId: SlideId) => Block;
  /** Handled after the new blocks are selected. */
  readonly eventsAfter?: readonly AppEvent[];
}

/** Of a medium that was brought to this frame, or to none. */
export const placeAt = (frame?: EdgeRect): InsertOptions["place"] => (frame ? "off-twins" : "free-room");

function placed(blocks: readonly Block[], slide: ResolvedSlide, place: InsertOptions["place"]): readonly Block[] {
  if (place === "off-twins") return atFreePlace(blocks, slide);
  const inTheme = (block: Block) => fitToContent(block, slide.theme);
  return place ? blocks.map((block) => inFreeRoom(block, slide, inTheme)) : blocks;
}

function blocksFor(slide: ResolvedSlide, blocks: readonly Block[], options: InsertOptions): readonly Block[] {
  const fitted = blocks.map((block) => fitToContent(block, slide.theme));
  return placed(fitted, slide, options.background ? undefined : options.place).map(
    (block) => options.adapt?.(block, slide.id) ?? block,
  );
}

function slideWith(state: AppState, slide: ResolvedSlide, ids: readonly BlockId[], background?: boolean): SlideEntity {
  const stored = changedSlide(state, slide.id, {});
  const kept = (stored.children ?? []).filter((id) => !background || id !== slide.backgroundImage);
  return { ...stored, children: [...kept, ...ids], ...(background && { backgroundImage: ids[0] }) };
}

/** One transaction for all slides; those that are gone meanwhile are left out. */
export function insertBlocks(state: AppState, blocks: readonly Block[], options: InsertOptions = {}): EffectMap {
  const { slideIds, background, eventsAfter = [], via, source } = options;
  const currentId = editorState(state)?.currentSlideId;
  const slides = [...(slideIds?.size ? slideIds : [currentId])].flatMap((id) => storedSlide(state, id) ?? []);
  const inserts = slides.map((slide, index) => {
    // A block stands on one slide only.
    const own = index === 0 ? blocks : blocks.map((block) => ({ ...block, id: state.sources.newId() }));
    const placed = blocksFor(slide, own, options);
    const [text] = options.place === "free-room" ? placed : [];
    const room = text && roomBelowHeadline(state, slide, text);
    return { slide, room, blocks: room ? placed.map(nowIn(room.placed)) : placed };
  });
  const inserted = inserts.flatMap((insert) => insert.blocks);
  if (inserted.length === 0) return {};
  const makingWay = inserts.flatMap(({ slide, room }) => toStored(slide, room?.placed ?? []));
  const filled = inserts.map((insert) => slideWith(state, insert.slide, idsOf(insert.blocks), background));
  const isHere = slides.length === 1 && slides[0]?.id === currentId && !background && !options.keepSelection;
  const select: AppEvent = ["editor/select", { blocks: idsOf(inserted) }];
  const isBusy = options.late && (editorState(state)?.gesture || editingBlockId(state));
  const isSelected = isHere && !isBusy;
  const closing: readonly AppEvent[] = options.late ? [] : [["popover/close"]];
  const stored = withTransaction(state, {
    putEntities: [...missingFonts(state, inserted), ...inserted, ...makingWay, ...filled],
    meta: {
      ...blocksMeta("blocksAdded", inserted),
      ...(via && { via }),
      ...(source && { source }),
      ...placeMeta(state, slides.find(({ id }) => id === currentId) ?? slides[0]),
    },
  });
  return {
    db: inserts.reduce((db, { slide, room }) => withArrangement(db, slide.id, room?.resting), stored),
    fx: trackInserts(inserted, { via, source }),
    "dispatch-after": closing.concat(isSelected ? [select] : [], eventsAfter),
    ...(isSelected && { "editor/take-keys": "block" }),
  };
}

const MOST_FILES = 10;

/** Pictures by the event that the caller makes for each, videos by their upload; of all else the person is told. */
export function insertFiles(
  _state: AppState,
  files: readonly File[],
  imageEvent: (file: File) => AppEvent,
  tracking?: TrackingDetails,
  videoEvent = (file: File): AppEvent => ["video/upload-file", file],
): EffectMap {
  const empty = files.filter(({ size }) => size === 0);
  const { accepted, rejected } = splitFiles(files.filter(({ size }) => size > 0));
  const refusal = files.length > MOST_FILES ? "too-many-files" : canUpload() ? undefined : "upload-unavailable";
  const events = accepted.map((file) => (mediaKind(file.type) === "image" ? imageEvent : videoEvent)(file));
  if (rejected.length > 0) events.push(["dialog/show", "error", "unsupported-files"]);
  if (empty.length > 0)
    events.push(["modal/open", "dropped-files-notice", { fileNames: empty.map(({ name }) => name) }]);
  return {
    "dispatch-n": refusal ? [["dialog/show", "error", refusal]] : events,
    "analytics/track": [
      "files/dropped",
      { ...dropTracking(files, !refusal && accepted.length === files.length), ...tracking },
    ],
  };
}

/**
 * As large as it is, at most half the slide each way, or as `around` if that has a size; all on the slide, as near to the
 * centre of `around` as can be.
 */
export function mediaFrame(
  size: { readonly width: number; readonly height: number },
  around: EdgeRect = wholeSlide,
): EdgeRect {
  const isKnown = [size.width, size.height].every((length) => Number.isFinite(length) && length > 0);
  const [most, highest] =
    around === wholeSlide || rectWidth(around) === 0 ? [0.5, 0.5] : [rectWidth(around), rectHeight(around)];
  const scale = Math.min(1, (REFERENCE_WIDTH * most) / size.width, (REFERENCE_HEIGHT * highest) / size.height);
  const frame = isKnown ? centeredPixels(size.width * scale, size.height * scale) : blockDefaults.image.frame;
  const [[x, y], across, down] = [center(around), rectWidth(frame) / 2, rectHeight(frame) / 2];
  return centeredAt({ frame }, [clamp(x, across, 1 - across), clamp(y, down, 1 - down)]).frame;
}

/** A frame without size, for `mediaFrame` to build around. */
export function pointFrame({ x, y }: { readonly x: number; readonly y: number }): EdgeRect {
  return { xStart: x, xEnd: x, yStart: y, yEnd: y };
}

function dropEvent(drag: MediaDrag, point: { readonly x: number; readonly y: number }): AppEvent {
  if (drag.kind === "sticker") {
    const { frame } = centeredAt(blockDefaults.sticker, [point.x, point.y]);
    const sticker = { type: "sticker", stickerCategory: drag.category, stickerName: drag.name, frame } as const;
    return ["editor/insert-block", sticker, { via: "drag-and-drop" }];
  }
  const { id, url, width, height, mediaSource, sourceMeta } = drag.item;
  const frame = mediaFrame(drag.item, pointFrame(point));
  if (mediaSource === "library-videos") return ["editor/insert-library-video", { assetId: id, frame }];
  const lockProportions = mediaSource === "icons8" || mediaSource === "brandfetch";
  return ["editor/insert-image", { url, aspectRatio: width / height, frame, sourceMeta, lockProportions }];
}

/** Its centre comes to the point, in fractions of the slide. */
export function dropMediaItem(
  _state: AppState,
  drag: MediaDrag,
  point: { readonly x: number; readonly y: number },
): EffectMap {
  const { mediaSource, reportValue } = drag.kind === "media" ? drag.item : { mediaSource: undefined, reportValue: "" };
  return {
    dispatch: dropEvent(drag, point),
    "media/report-use": mediaSource && reportValue ? { mediaSource, reportValue } : undefined,
    "analytics/track": ["media/dropped", { via: "drag-and-drop", source: "media-picker", mediaSource }],
  };
}
