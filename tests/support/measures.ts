export const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN;

/** Measured by turns with those, so that both have met the same load. One lucky turn counts for little. */
export const timesAsLong = (these: readonly number[], those: readonly number[]) =>
  median(these.map((took, turn) => took / (those[turn] ?? 0)));
