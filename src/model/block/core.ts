import { over } from "lib/collections";
import { move, REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { defaultOverlay } from "model/presets";
import { centeredPixels } from "model/slide-size";
import type {
  BarLineKind,
  Block,
  BlockType,
  DiagonalLineKind,
  EdgeRect,
  LineBlock,
  Placed,
  ShapeBlock,
  TextAlign,
  VerticalAlign,
} from "model/types";

const media = { opacity: 1, borderRadius: 0, overlayOpacity: defaultOverlay.overlayOpacity };

const ABSENT_MEANS: { readonly [Type in BlockType]?: Partial<Extract<Block, { type: Type }>> } = {
  text: { textAlign: "left", verticalAlign: "top", whiteSpace: "pre-wrap" },
  shape: {
    opacity: 1,
    borderWidth: 1,
    cornerRadius: 0,
    textAlign: "center",
    verticalAlign: "center",
    arrowHead: "triangle",
    markerStart: "none",
    markerEnd: "none",
    strokeStyle: "none",
  },
  image: { ...media, focalPoint: { x: 50, y: 50 }, scale: 1 },
  video: media,
  clip: { ...media, videoKey: "camera" },
  table: { padding: 0.5, borderWidth: 2, headerPosition: "top", textAlign: "left", verticalAlign: "top" },
  embed: { opacity: 1, zoom: 1 },
};

/** For drawing and measuring: the values that absent keys stand for, the theme's left out. Charts fill in their own. */
export function withDefaults<Some extends Block>(block: Some): Some {
  return over({ rotation: 0, ...ABSENT_MEANS[block.type] }, block);
}

export const diagonalLines: readonly DiagonalLineKind[] = [
  "plain-line",
  "arrow-line",
  "double-arrow-line",
  "curved-line",
  "angled-line",
  "comment-line",
];
const barLines: readonly BarLineKind[] = ["plain-line2", "arrow-line2", "double-arrow-line2", "marker-line"];

export function isLine(
  block: Pick<Block, "type"> & { readonly shapeType?: ShapeBlock["shapeType"] },
): block is LineBlock {
  return block.type === "shape" && [...diagonalLines, ...barLines].some((kind) => kind === block.shapeType);
}

/** A line whose ends are dragged: the bar lines. */
export function isEndpointLine(block: Block): boolean {
  return block.type === "shape" && barLines.some((kind) => kind === block.shapeType);
}

/** Shapes but lines hold text. */
export function canHoldText(shapeType: ShapeBlock["shapeType"]): boolean {
  return !isLine({ type: "shape", shapeType });
}

export function isLocked(entity: Placed): boolean {
  return entity.lock?.type === "position";
}

/** Tables and charts are edited in place, and bar lines are turned by their ends. */
export function canRotate(block: Block): boolean {
  return block.type !== "table" && block.type !== "chart" && !isEndpointLine(block);
}

export function canFlip(block: Block): boolean {
  return ["image", "video", "clip", "sticker", "shape"].includes(block.type);
}

/** In the middle of the slide; fractions, one size makes a square on screen. */
export function centeredFrame(width: number, height?: number): EdgeRect {
  const pixels = width * REFERENCE_WIDTH;
  return centeredPixels(pixels, height === undefined ? pixels : height * REFERENCE_HEIGHT);
}

const GROWTH_BEFORE = { top: 0, left: 0, justify: 0, center: 0.5, bottom: 1, right: 1 };

/** Moves a resized frame so that the aligned edge, or the centre, stays where it was. */
export function alignResizedRect(
  rect: EdgeRect,
  previous: EdgeRect,
  alignment: TextAlign | VerticalAlign,
  axis: "x" | "y",
): EdgeRect {
  const share = GROWTH_BEFORE[alignment];
  if (share === undefined) throw new Error(`No matching clause: ${alignment}`);
  return move(rect, axis === "x" ? [(previous.xEnd - rect.xEnd) * share, 0] : [0, (previous.yEnd - rect.yEnd) * share]);
}
