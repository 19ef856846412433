/*
 * Derives from a block the plain facts by which blocks are compared: its kind, its words, its role
 * and a row of numbers. blockKind refines the type by text style or shape, and blockKindVector
 * turns that into the first part of blockFeatures. The checks for figures and quotes work on
 * wordsOf, so markup doesn't affect them. Nothing here changes a block.
 */
import { groupBy } from "lib/collections";
import { rectHeight, rectWidth } from "lib/geometry";
import type {
  Block,
  BlockType,
  Color,
  LineKind,
  ResolvedTheme,
  ShapeKind,
  TextBlock,
  TextStyleName,
} from "model/types";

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
  // The last number stands for every kind not listed, such as `shape/custom-shape`. Positions
  // follow the list, so reordering it changes the meaning of the numbers.
  return [...NUMBERED_KINDS.map((one) => Number(one === kind)), Number(!NUMBERED_KINDS.includes(kind))];
}

export const isText = (block: Block): block is TextBlock => block.type === "text";

export const bodyOf = (block: Block): string => ("body" in block && block.body) || "";

/** What a block says, good enough to count and compare: of the entities only the quote is read. */
export function wordsOf(block: Block): string {
  // Paragraph ends and breaks become spaces before the other tags go, or words would run together:
  // `<p>One</p><p>Two</p>` gives “One Two”.
  return bodyOf(block)
    .replace(/<\/p>|<br\b[^<>]*>|&nbsp;/g, " ")
    .replace(/<[^<>]*>/g, "")
    .replaceAll("&quot;", '"')
    .trim();
}

export function isBulletList(block: Block): boolean {
  // Numbered lists count too, as `ol` matches as well as `ul`.
  return isText(block) && /<[uo]l\b/.test(bodyOf(block));
}

export function isParagraph(block: Block): boolean {
  return isText(block) && (block.textStyle === "paragraph" || block.textStyle === "small-text");
}

/** It may leave much of its frame open. */
export const isFreeOutline = (block: Block): boolean => block.type === "shape" && block.shapeType === "custom-shape";

/**
 * “42 %” is one; “In 2024 we grew” has 15 characters and is not.
 */
export const isFigure = (block: Block): boolean => wordsOf(block).length <= 12 && /\d/.test(wordsOf(block));

export const isQuote = (block: Block): boolean => /^["“]/.test(wordsOf(block));

/** Base sizes. */
export function fontSizeOf(block: TextBlock, theme: ResolvedTheme): number {
  // The block's own size wins over that of the theme; 1 is left when neither has one.
  return block.fontSize ?? theme.styles[block.textStyle]?.fontSize ?? 1;
}

/**
 * A missing colour has alpha -1, which keeps it apart from a fully transparent black with alpha 0.
 */
const colorFeatures = (color?: Color) =>
  color ? [color.r / 255, color.g / 255, color.b / 255, color.a] : [0, 0, 0, -1];

/** Always as many numbers. */
export function blockFeatures(block: Block): readonly number[] {
  // The result has 29 numbers: 16 for the kind, 4 for the border colour, 2 for the border, 4 for
  // the fill, 1 for the quote and 2 for the size. Missing values are filled in, so that each keeps
  // its position.
  const shape = block.type === "shape" ? block : undefined;
  return [
    ...blockKindVector(blockKind(block)),
    ...colorFeatures(shape?.borderColor),
    Number(shape?.border === true),
    (shape?.borderWidth ?? 0) / 50,
    ...colorFeatures("fillColor" in block ? block.fillColor : undefined),
    Number(isQuote(block)),
    rectWidth(block.frame),
    rectHeight(block.frame),
  ];
}

export function typeCounts(blocks: readonly Pick<Block, "type">[]): TypeCounts {
  return Object.fromEntries([...groupBy(blocks, ({ type }) => type)].map(([type, same]) => [type, same.length]));
}
