import { clamp, sum } from "lib/number";

const NEGLIGIBLE = 1e-9;

/** What is too much or too little is shared equally, but no size goes below its minimum. */
export function fitSizes(sizes: readonly number[], minimums: readonly number[], total: number): readonly number[] {
  const least = (index: number) => minimums[index] ?? 0;
  let fitted = sizes.map((size, index) => Math.max(size, least(index)));
  // Each pass that doesn't settle it brings one more down to its minimum.
  for (let pass = 0; pass < sizes.length; pass++) {
    const spare = total - sum(fitted);
    if (spare > -NEGLIGIBLE) return spare < NEGLIGIBLE ? fitted : fitted.map((size) => size + spare / sizes.length);
    const yielding = fitted.filter((size, index) => size > least(index)).length;
    fitted = fitted.map((size, index) => Math.max(least(index), size + spare / Math.max(1, yielding)));
  }
  return fitted;
}

/** Of the slide; a table that gets more lines stops growing here. */
export const FAR_EDGE = 0.97;

/** Of the slide: the widest that it has by design. */
const MARGIN = 0.0625;

/** Where a table that begins there stops growing to the right. */
export const farthestRight = (xStart: number): number => 1 - clamp(xStart, 1 - FAR_EDGE, MARGIN);
