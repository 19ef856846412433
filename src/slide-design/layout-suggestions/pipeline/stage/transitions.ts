// The shortest way from the blocks that one slide has to those of another. No step takes a block away.
import { without } from "lib/collections";
import type { BlockType } from "model/types";
import type { TypeCounts } from "slide-design/blocks";
import type { TransitionStep } from "slide-design/layout-suggestions/types";

/** A template's chart or table would bring its sample figures along. */
const ADDABLE: readonly BlockType[] = ["text", "image", "shape"];

/**
 * Text takes part in no edit, so a missing text can only be added and a surplus one can't be
 * turned into something else.
 */
const EDITS: readonly (readonly [from: BlockType, to: BlockType])[] = [
  ["sticker", "image"],
  ["image", "sticker"],
  ["shape", "image"],
  ["chart", "image"],
  ["table", "image"],
  ["embed", "image"],
  ["video", "image"],
  ["clip", "image"],
  ["image", "clip"],
];

const TRANSITIONS: readonly TransitionStep[] = [
  ...ADDABLE.map((type) => ({ transition: "block-addition", type }) as const),
  ...EDITS.map(([from, to]) => ({ transition: "block-type-edit", from, to }) as const),
];

/**
 * A count that reaches zero loses its key, so that equal states have equal entries and are
 * recognised as visited.
 */
export function changeCount(counts: TypeCounts, type: BlockType, by: number): TypeCounts {
  const count = (counts[type] ?? 0) + by;
  return count === 0 ? without(counts, type) : { ...counts, [type]: count };
}

/**
 * An addition raises the total by one; an edit leaves it unchanged.
 */
function applyTransition(step: TransitionStep, counts: TypeCounts): TypeCounts {
  if (step.transition === "block-addition") return changeCount(counts, step.type, 1);
  return changeCount(changeCount(counts, step.from, -1), step.to, 1);
}

export const totalCount = (counts: TypeCounts) => Object.values(counts).reduce((sum, count) => sum + count, 0);

/**
 * Sums the differences over the types of both sides: two texts against one text and one image give
 * 1 + 1 = 2.
 */
function gap(a: TypeCounts, b: TypeCounts): number {
  const types = Object.keys({ ...a, ...b }) as BlockType[];
  return types.reduce((sum, type) => sum + Math.abs((a[type] ?? 0) - (b[type] ?? 0)), 0);
}

/** Nothing when there is no way within the bounds. */
export function transitionSteps(
  start: TypeCounts,
  goal: TypeCounts,
  { maxDepth = 7, maxExpansions = 100 }: { readonly maxDepth?: number; readonly maxExpansions?: number } = {},
): readonly TransitionStep[] | undefined {
  // The loop also reaches entries pushed while it runs, which makes this a breadth-first search:
  // the first state without a gap has the fewest steps of those explored.
  const queue: (readonly [TypeCounts, readonly TransitionStep[]])[] = [[start, []]];
  const visited = new Set<string>();
  for (const [state, steps] of queue) {
    // Entries come in order of length, so once one is too long, all that follow are at least as
    // long and the search can end.
    if (visited.size > maxExpansions || steps.length > maxDepth) return undefined;
    const left = gap(state, goal);
    if (left === 0) return steps;
    // Sorted, so that the order in which types were added doesn't matter.
    const key = Object.entries(state).sort().join();
    // No step lowers the total, so a state with more blocks than the goal is a dead end.
    if (totalCount(state) > totalCount(goal) || visited.has(key)) continue;
    visited.add(key);
    for (const step of TRANSITIONS) {
      // Without this check an edit could take a count below zero.
      if (step.transition === "block-type-edit" && !state[step.from]) continue;
      const next = applyTransition(step, state);
      // Only steps that narrow the gap are followed. From one shape to an image and a text the gap
      // is 3; the edit to an image leaves 1, and adding a text leaves 0.
      if (gap(next, goal) < left) queue.push([next, [...steps, step]]);
    }
  }
  return undefined;
}
