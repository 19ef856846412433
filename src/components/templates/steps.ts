import { clamp } from "lib/number";

/** As the grid is laid out now; 0 for what is no grid. */
export function columnCount(grid: Element | null): number {
  const columns = grid?.ownerDocument.defaultView?.getComputedStyle(grid).gridTemplateColumns;
  return columns && columns !== "none" ? columns.split(" ").length : 0;
}

/** Where an arrow, Home or End leads in a grid; nothing for other keys. */
export function steppedIndex(
  key: string,
  { index, count, columns }: { readonly index: number; readonly count: number; readonly columns: number },
): number | undefined {
  const steps = { ArrowRight: 1, ArrowLeft: -1, ArrowDown: columns, ArrowUp: -columns, Home: -count, End: count };
  return Object.hasOwn(steps, key)
    ? clamp(index + steps[key as keyof typeof steps], 0, Math.max(count - 1, 0))
    : undefined;
}
