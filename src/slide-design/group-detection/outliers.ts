// Titles, footers and ornaments keep the blocks of a slide from dividing evenly. Each pass leaves out more of them.
import { groupBy } from "lib/collections";
import { normalizedArea, rectHeight, rectWidth } from "lib/geometry";
import { isLine } from "model/block/core";
import { isBlankHtml } from "model/rich-html";
import type { Block, BlockId, BlockType } from "model/types";
import { blockKind, blockKindVector } from "slide-design/blocks";
import { type ClusterOptions, dbscan } from "slide-design/group-detection/dbscan";
import { boundsOf, gapBetween } from "slide-design/group-detection/items";

export interface OutlierParams {
  /** For blocks unlike the others of their kind. */
  readonly outliers?: ClusterOptions;
  /** For those whose neighbour is unlike the others' neighbours. */
  readonly contextOutliers?: ClusterOptions;
  /** Fractions of the slide. */
  readonly filters: {
    /** Strips along the left and right edge; what lies wholly inside one is left out. */
    readonly sideStrip: number;
    /** The same along the top and the bottom. */
    readonly headerStrip: number;
    /** What comes this near to all four edges is a background. */
    readonly backgroundLimit: number;
    /** How far a block may reach out of the slide. */
    readonly overhangLimit: number;
    readonly style: { readonly minOpacity: number; readonly maxBlur: number; readonly types: readonly BlockType[] };
  };
}

const byKind = { radius: 0.35, minPoints: 2 };
const byContext = { radius: 0.15, minPoints: 2 };
const style = (minOpacity: number) =>
  ({ minOpacity, maxBlur: 10, types: ["sticker", "shape", "image", "text"] }) as const;

export const detectionPasses: readonly {
  readonly type: "strict" | "medium" | "loose";
  readonly params: OutlierParams;
}[] = [
  {
    type: "strict",
    params: {
      outliers: byKind,
      filters: { sideStrip: 0.01, headerStrip: 0.075, backgroundLimit: 0.01, overhangLimit: 0, style: style(0.1) },
    },
  },
  {
    type: "medium",
    params: {
      outliers: byKind,
      contextOutliers: byContext,
      filters: { sideStrip: 0.05, headerStrip: 0.08, backgroundLimit: 0.01, overhangLimit: 0.03, style: style(0.2) },
    },
  },
  {
    type: "loose",
    params: {
      outliers: byKind,
      contextOutliers: byContext,
      filters: { sideStrip: 0.15, headerStrip: 0.23, backgroundLimit: 0.01, overhangLimit: 0.03, style: style(0.2) },
    },
  },
];

function isUnseen(block: Block): boolean {
  if (block.type !== "shape" || isLine(block)) return false;
  return block.fillColor?.a === 0 && !block.fillGradient && !block.border && isBlankHtml(block.body);
}

function isOrnament(block: Block, { minOpacity, maxBlur, types }: OutlierParams["filters"]["style"]): boolean {
  const { opacity = 1, rotation = 0 } = block;
  const blur = ("blur" in block && block.blur) || 0;
  return (
    types.includes(block.type) && (isUnseen(block) || opacity < minOpacity || blur > maxBlur || rotation % 90 !== 0)
  );
}

function isFilteredOut(block: Block, filters: OutlierParams["filters"]): boolean {
  const { xStart, xEnd, yStart, yEnd } = boundsOf(block);
  const insets = [xStart, 1 - xEnd, yStart, 1 - yEnd];
  return (
    isOrnament(block, filters.style) ||
    Math.min(...insets) < -filters.overhangLimit - 1e-9 ||
    Math.max(...insets) <= filters.backgroundLimit ||
    Math.min(yEnd, 1 - yStart) <= filters.headerStrip ||
    Math.min(xEnd, 1 - xStart) <= filters.sideStrip
  );
}

function featureVector(block: Block): readonly number[] {
  const { frame, rotation = 0 } = block;
  const radians = (rotation * Math.PI) / 180;
  const measures = [rectWidth(frame), rectHeight(frame), normalizedArea(frame), Math.sin(radians), Math.cos(radians)];
  return [...blockKindVector(blockKind(block)), ...measures];
}

/** With a share of its nearest neighbour's, the smaller the further that is away. */
function featuresInContext(block: Block, blocks: readonly Block[]): readonly number[] {
  const gapTo = (other: Block) => gapBetween(boundsOf(block), boundsOf(other));
  const [nearest] = blocks.filter((other) => other !== block).sort((a, b) => gapTo(a) - gapTo(b));
  if (!nearest) return featureVector(block);
  const [context, share] = [featureVector(nearest), 0.5 * Math.exp(-Math.min(Math.max(gapTo(nearest), 0), 1))];
  return featureVector(block).map((value, index) => value + share * (context[index] ?? 0));
}

/** Those that fall into a cluster with others of their kind. */
function clustered(blocks: readonly Block[], features: (block: Block) => readonly number[], options?: ClusterOptions) {
  if (!options) return blocks;
  return [...groupBy(blocks, blockKind).values()].flatMap((some) => {
    const { noise } = dbscan(some.map(features), options);
    return some.filter((_, index) => !noise.includes(index));
  });
}

/** The blocks to leave out. */
export function outliers(blocks: readonly Block[], params: OutlierParams): ReadonlySet<BlockId> {
  const passed = blocks.filter((block) => !isFilteredOut(block, params.filters));
  const repeated = [...groupBy(passed, blockKind).values()].filter((some) => some.length > 1).flat();
  const alike = clustered(repeated, featureVector, params.outliers);
  const kept = new Set(clustered(alike, (block) => featuresInContext(block, alike), params.contextOutliers));
  return new Set(blocks.filter((block) => !kept.has(block)).map(({ id }) => id));
}
