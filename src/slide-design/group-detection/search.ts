// Divides all blocks into equal items: guesses how many there are, then what one of them is, then looks for its twins.
import { normalizedArea, overlaps } from "lib/geometry";
import { logger } from "lib/logging";
import { sum } from "lib/number";
import type { Block } from "model/types";
import { blockKind } from "slide-design/blocks";
import { matchArchetype } from "slide-design/group-detection/archetype";
import {
  boundsOf,
  type Composition,
  compositionOf,
  fitsWithin,
  gapBetween,
  type Item,
  isCoherent,
  itemBounds,
  itemKey,
} from "slide-design/group-detection/items";

const MAX_STEPS = 15;
const MAX_ITERATIONS = 1000;

const log = logger("slide-design/group-detection/search");

interface Partition {
  readonly count: number;
  /** Of each item. */
  readonly composition: Composition;
}

/** The numbers of items among which every kind can be shared out evenly, fewest first. */
function partitions(blocks: Item): readonly Partition[] {
  const kinds = [...compositionOf(blocks)];
  return Array.from({ length: Math.max(0, blocks.length - 1) }, (_, index) => index + 2)
    .filter((count) => kinds.every(([, total]) => total % count === 0))
    .map((count) => ({ count, composition: new Map(kinds.map(([kind, total]) => [kind, total / count])) }));
}

/** What lies within an item's bounds can't belong to another. */
function grown(item: Item, blocks: Item): Item {
  const bounds = itemBounds(item);
  const larger = blocks.filter((block) => item.includes(block) || overlaps(boundsOf(block), bounds));
  return larger.length === item.length ? item : grown(larger, blocks);
}

/** The nearest comes last, and so is tried first. */
function extensions(item: Item, blocks: Item, composition: Composition): readonly Item[] {
  const [present, bounds] = [compositionOf(item), itemBounds(item)];
  const isMissing = (block: Block) => (present.get(blockKind(block)) ?? 0) < (composition.get(blockKind(block)) ?? 0);
  const away = (block: Block) => gapBetween(boundsOf(block), bounds);
  return blocks
    .filter((block) => !item.includes(block) && isMissing(block))
    .sort((a, b) => away(b) - away(a))
    .map((block) => [...item, block]);
}

/** Sets of blocks with just this composition, the most compact first. */
function findArchetypes(blocks: Item, composition: Composition): readonly Item[] {
  const size = sum([...composition.values()]);
  const stack: Item[] = blocks.map((block) => [block]);
  const seen = new Set<string>();
  const found: Item[] = [];
  for (let iteration = 0; iteration <= MAX_ITERATIONS; iteration++) {
    const begun = stack.pop();
    if (!begun) break;
    const item = grown(begun, blocks);
    const key = itemKey(item);
    if (seen.has(key) || !fitsWithin(compositionOf(item), composition)) continue;
    seen.add(key);
    if (item.length === size) found.push(item);
    else stack.push(...extensions(item, blocks, composition));
  }
  log.debug("The search for archetypes has ended", { found: found.length, open: stack.length });
  return found.filter(isCoherent).sort((a, b) => normalizedArea(itemBounds(a)) - normalizedArea(itemBounds(b)));
}

/** The division into the most items, of two or more blocks each. `step`: how many archetypes were tried. */
export function searchItems(blocks: Item): { readonly step: number; readonly items: readonly Item[] } | undefined {
  let step = 0;
  for (const { count, composition } of partitions(blocks).toReversed()) {
    if (count === blocks.length) continue;
    for (const archetype of findArchetypes(blocks, composition)) {
      if (++step > MAX_STEPS) {
        log.debug("The search for groups was given up", { step });
        return undefined;
      }
      const items = matchArchetype(archetype, blocks);
      if (items.length === count) return { step, items };
    }
  }
  log.debug("No groups were found", { step });
  return undefined;
}
