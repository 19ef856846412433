// Finds the items that repeat one given item, the archetype.
import { center, distance, move, offset, overlaps } from "lib/geometry";
import { logger } from "lib/logging";
import type { Block } from "model/types";
import { blockKind } from "slide-design/blocks";
import {
  boundsOf,
  compositionOf,
  cornerOrder,
  difference,
  fitsWithin,
  type Item,
  isCoherent,
  itemBounds,
  itemKey,
} from "slide-design/group-detection/items";

const MAX_DIFFERENCE = 0.2;
const MAX_STEPS = 50;

const log = logger("slide-design/group-detection/archetype");

interface Node {
  readonly found: readonly Item[];
  /** Of the item being put together, in the archetype's order. */
  readonly members: Item;
  /** Blocks near enough to join it. */
  readonly pool: Item;
}

const kindsOf = (item: Item) => item.map(blockKind).join();

/** Each free block of the first kind may begin an item, if enough of the others lie where the archetype has them. */
function beginnings(model: Item, free: Item, found: readonly Item[]): readonly Node[] {
  const [first] = model;
  if (!first) return [];
  const [x, y] = center(first.frame);
  return free.flatMap((block) => {
    if (blockKind(block) !== blockKind(first)) return [];
    const [ownX, ownY] = center(block.frame);
    const { xStart, xEnd, yStart, yEnd } = move(itemBounds(model), [ownX - x, ownY - y]);
    const area = { xStart: xStart * 0.9, xEnd: xEnd * 1.1, yStart: yStart * 0.9, yEnd: yEnd * 1.1 };
    const pool = free.filter((other) => overlaps(boundsOf(other), area));
    return fitsWithin(compositionOf(model), compositionOf(pool)) ? [{ found, members: [block], pool }] : [];
  });
}

/** The one that lies most as the archetype's does comes last, and so is tried first. */
function continuations(model: Item, node: Node): readonly Node[] {
  const { members, pool } = node;
  const [before, next, last] = [model[members.length - 1], model[members.length], members.at(-1)];
  if (!before || !next || !last) return [];
  const expected = offset(boundsOf(before), boundsOf(next));
  const miss = (block: Block) => distance(expected, offset(boundsOf(last), boundsOf(block)));
  return pool
    .filter((block) => blockKind(block) === blockKind(next) && !members.includes(block))
    .sort((a, b) => miss(b) - miss(a))
    .map((block) => ({ ...node, members: [...members, block] }));
}

function repeats(model: Item, { members, found }: Node): boolean {
  const bounds = itemBounds(members);
  return (
    kindsOf(cornerOrder(members)) === kindsOf(model) &&
    ![model, ...found].some((item) => overlaps(itemBounds(item), bounds)) &&
    isCoherent(members) &&
    difference(members, model) <= MAX_DIFFERENCE
  );
}

function childrenOf(node: Node, model: Item, blocks: Item): readonly Node[] {
  const { found, members } = node;
  if (members.length === 0) {
    const taken = new Set([model, ...found].flat());
    return beginnings(
      model,
      blocks.filter((block) => !taken.has(block)),
      found,
    );
  }
  if (members.length < model.length) return continuations(model, node);
  return repeats(model, node) ? [{ found: [...found, members], members: [], pool: [] }] : [];
}

/** The archetype and as many repetitions as are found in a bounded search; nothing for blocks that make no item. */
export function matchArchetype(archetype: Item, blocks: Item): readonly Item[] {
  if (!isCoherent(archetype)) return [];
  const model = cornerOrder(archetype);
  const stack: Node[] = [{ found: [], members: [], pool: [] }];
  const visited = new Set<string>();
  let best: readonly Item[] = [];
  for (let step = 0; step <= MAX_STEPS; step++) {
    const node = stack.pop();
    if (!node) break;
    if (node.found.length > best.length) best = node.found;
    const key = ({ found, members }: Node) => `${found.map(itemKey).sort()}|${members.map(({ id }) => id)}`;
    visited.add(key(node));
    stack.push(...childrenOf(node, model, blocks).filter((child) => !visited.has(key(child))));
  }
  log.debug("The search for repetitions has ended", { found: best.length, open: stack.length, visited: visited.size });
  return [model, ...best];
}
