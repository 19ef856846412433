// One of the source's blocks in the place of one of the target's.
import { isSameAspect, minY, normalizedArea, overlaps, rectHeight, rectWidth } from "lib/geometry";
import { canHoldText } from "model/block/core";
import { isFixedAspectSource, isRecolorable } from "model/block/image";
import type { Block, EdgeRect, ImageBlock, ResolvedBlock, TableBlock } from "model/types";
import { isText, wordsOf } from "slide-design/blocks";
import { fitFrameCentered, inset } from "slide-design/frames";
import type { TransferPair } from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

/** Around a chart or table in a picture's place, which may reach the slide's edge. */
const DATA_MARGIN = 0.05;
/** A table that is made narrower than this would wrap its cells and grow. */
const LEAST_TABLE_SHARE = 0.9;

/** It may be cropped, unlike a logo, an icon or a cut-out. */
export function isPhoto(block: Block): block is ImageBlock {
  return block.type === "image" && !block.removeBackground && !isRecolorable(block) && !isFixedAspectSource(block.url);
}

/** Whole, and in its own proportions. Only a photo's place may reach the slide's edge. */
function placeImage(block: ResolvedBlock, place: Block): ResolvedBlock | undefined {
  const margin = isPhoto(place) && normalizedArea(place.frame) >= 0.1 ? undefined : 0;
  if (normalizedArea(block.frame) === 0) return undefined;
  return { ...block, id: place.id, frame: fitFrameCentered(block.frame, place.frame, margin) };
}

/** Its rows keep their height; `share`: of the room that is left, how much lies above it. */
function placeTable(table: TableBlock, room: EdgeRect, share: number): TableBlock | undefined {
  const [width, height] = [rectWidth(table.frame), rectHeight(table.frame)];
  if (rectWidth(room) < width * LEAST_TABLE_SHARE || rectHeight(room) < height) return undefined;
  const { sizes } = table;
  const total = sizes?.columns.reduce((sum, column) => sum + column, 0) || 1;
  const stretch = (total + rectWidth(room) - width) / total;
  const yStart = minY(room) + share * (rectHeight(room) - height);
  return {
    ...table,
    frame: { ...room, yStart, yEnd: yStart + height },
    sizes: sizes && { ...sizes, columns: sizes.columns.map((column) => column * stretch) },
  };
}

function placed(block: ResolvedBlock, place: ResolvedBlock, slide: FlatSlide): ResolvedBlock | undefined {
  const { id, frame, rotation } = place;
  const { link, focus } = block;
  if (isText(block) && isText(place)) return { ...place, body: block.body, autoResize: false, link, focus };
  if (block.type === "shape" && place.type === "shape") {
    if (!wordsOf(block)) return placeImage(block, place);
    // A shape doesn't grow with its text.
    const hasRoom = canHoldText(place.shapeType) && wordsOf(block).length <= 1.3 * wordsOf(place).length;
    return hasRoom ? { ...place, body: block.body, link, focus } : undefined;
  }
  if (isPhoto(block) && place.type === "image") {
    const turned = block.frame.xStart > block.frame.xEnd ? { ...frame, xStart: frame.xEnd, xEnd: frame.xStart } : frame;
    return { ...block, id, frame: turned, rotation, borderRadius: place.borderRadius };
  }
  // Only a photo bears words on it.
  if (slide.children.some((other) => isText(other) && overlaps(other.frame, frame))) return undefined;
  const room = place.type === block.type ? frame : inset(frame, DATA_MARGIN);
  if (block.type === "table") return placeTable({ ...block, id }, room, place.type === "table" ? 0 : 0.5);
  if (block.type === "chart") return { ...block, id, frame: room, svgString: undefined };
  const fitted = placeImage(block, place);
  return fitted && wordsOf(block) && rectWidth(fitted.frame) < rectWidth(block.frame) ? undefined : fitted;
}

export function transferPair(source: ResolvedBlock, target: ResolvedBlock, slide: FlatSlide): TransferPair {
  const panImage = isPhoto(source) && target.type === "image" && !isSameAspect(source.frame, target.frame);
  return { source, target, placed: placed(source, target, slide), panImage };
}
