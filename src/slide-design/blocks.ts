import type { Block, BlockType, LineKind, ShapeKind, TextStyleName } from "model/types";

/** Never 0. */
export type TypeCounts = { readonly [Type in BlockType]?: number };

/** What a block is, as far as layouts care. */
export type BlockKind =
  Exclude<BlockType, "text" | "shape"> | `text/${TextStyleName}` | `shape/${ShapeKind | LineKind}`;

/** All others share the place after these. */
const NUMBERED_KINDS: readonly BlockKind[] = [
  "sticker",
  "image",
  "text/small-text",
  "text/paragraph",
  "text/headline-small",
  "text/headline-medium",
  "text/headline-big",
  "shape/ellipse",
  "shape/rectangle",
  "shape/triangle",
  "shape/basic-polygon",
  "shape/star",
  "shape/plain-line",
  "shape/arrow-line",
  "shape/double-arrow-line",
];

export function blockKind(block: Block): BlockKind {
  if (block.type === "text") return `text/${block.textStyle}`;
  return block.type === "shape" ? `shape/${block.shapeType}` : block.type;
}

/** 16 numbers, one of them 1. */
export function blockKindVector(kind: BlockKind): readonly number[] {
  return [...NUMBERED_KINDS.map((one) => Number(one === kind)), Number(!NUMBERED_KINDS.includes(kind))];
}
