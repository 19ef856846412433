/** The next of the ascending values above or below; nothing at the end. */
export function nextValue(
  values: readonly number[],
  from: number | undefined,
  direction: "up" | "down",
): number | undefined {
  if (from === undefined) return values[0];
  return direction === "up" ? values.find((value) => value > from) : values.findLast((value) => value < from);
}
