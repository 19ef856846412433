// An item is a set of blocks that may repeat as a unit, such as the picture, headline and text of a card.
import { groupBy } from "lib/collections";
import {
  center,
  distance,
  REFERENCE_HEIGHT,
  REFERENCE_WIDTH,
  rectHeight,
  rectsBounds,
  rectWidth,
  rotatedBounds,
} from "lib/geometry";
import { sum } from "lib/number";
import { wholeSlide } from "model/slide-size";
import type { Block, EdgeRect } from "model/types";
import { type BlockKind, blockKind } from "slide-design/blocks";

export type Item = readonly Block[];

/** How many blocks of each kind. */
export type Composition = ReadonlyMap<BlockKind, number>;

/** A fraction of the height in fractions of the width. */
const Y_SCALE = REFERENCE_HEIGHT / REFERENCE_WIDTH;
/** Blocks further apart than this aren't seen as belonging together. */
const WIDEST_GAP = 0.15;

const knownBounds = new WeakMap<Block, EdgeRect>();

/** Upright, around a turned block. */
export function boundsOf(block: Block): EdgeRect {
  const bounds = knownBounds.get(block) ?? rotatedBounds(block);
  knownBounds.set(block, bounds);
  return bounds;
}

export const itemBounds = (item: Item): EdgeRect => rectsBounds(item.map(boundsOf)) ?? wholeSlide;

export const itemKey = (item: Item): string =>
  item
    .map(({ id }) => id)
    .sort()
    .join();

export function compositionOf(blocks: Item): Composition {
  return new Map([...groupBy(blocks, blockKind)].map(([kind, some]) => [kind, some.length]));
}

export function fitsWithin(part: Composition, whole: Composition): boolean {
  return [...part].every(([kind, count]) => count <= (whole.get(kind) ?? 0));
}

/** Below 0 where they overlap. */
export function gapBetween(a: EdgeRect, b: EdgeRect): number {
  const [[ax, ay], [bx, by]] = [center(a), center(b)];
  return Math.max(
    Math.abs(ax - bx) - (rectWidth(a) + rectWidth(b)) / 2,
    Math.abs(ay - by) - (rectHeight(a) + rectHeight(b)) / 2,
  );
}

/** By their distance from the top left corner of them all. */
export function cornerOrder(item: Item): Item {
  const { xStart, yStart } = itemBounds(item);
  const away = ({ frame }: Block) => distance([xStart, yStart], [frame.xStart, frame.yStart]);
  return item.toSorted((a, b) => away(a) - away(b));
}

/** Two or more blocks, none of them far from the rest. */
export function isCoherent(item: Item): boolean {
  const isNearTheRest = (block: Block) =>
    gapBetween(boundsOf(block), itemBounds(item.filter((other) => other !== block))) <= WIDEST_GAP;
  return item.length > 1 && item.every(isNearTheRest);
}

/** Where each block lies in the item, and how large it is. Texts differ in length, so their size doesn't count. */
function descriptor(item: Item): readonly (readonly number[])[] {
  const bounds = itemBounds(item);
  return cornerOrder(item).map((block) => {
    const own = boundsOf(block);
    const size = block.type === "text" ? [] : [rectWidth(own), rectHeight(own) * Y_SCALE];
    return [own.xStart - bounds.xStart, (own.yStart - bounds.yStart) * Y_SCALE, ...size];
  });
}

/** 0 for twins; measured by the size of the model. */
export function difference(item: Item, model: Item): number {
  const [own, expected, bounds] = [descriptor(item), descriptor(model), itemBounds(model)];
  const size = Math.hypot(rectWidth(bounds), rectHeight(bounds) * Y_SCALE) || 1;
  return sum(expected.map((numbers, index) => distance(numbers, own[index] ?? []))) / expected.length / size;
}
