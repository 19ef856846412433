// Two people who type in a chart's data at once.
import { isEqual } from "lib/equal";
import { addsOnlyBelow, isCells } from "model/table/follow";
import {
  type BothPlaces,
  fillLines,
  type MergedLine,
  type MergedLines,
  mergeCells,
  mergeLines,
} from "model/table/merge";
import type { TableBlock } from "model/types";

type Rows = TableBlock["cells"];

/**
 * Settles a cell that both changed: the later text wins.
 */
export const laterHolds = (_before: string, _earlier: string, later: string) => later;
const isBlank = (row: Rows[number] | undefined) => !row?.some(Boolean);

/** Both begin in the first free row. */
function joinRows(earlier: Rows, later: Rows, first: number): readonly MergedLine[] {
  const longer = earlier.length > later.length ? earlier : later;
  return [...longer.keys()].slice(first).flatMap((at): readonly MergedLine[] => {
    const [one, other] = [earlier[at], later[at]];
    // Unlike rows at the same index both survive, the earlier one first: after 3 base rows, two
    // different rows at index 3 become two lines. A blank, missing or equal counterpart shares one
    // line instead.
    const isShared = isBlank(one) || isBlank(other) || isEqual(one, other);
    const [inEarlier, inLater] = [one && at, other && at];
    if (isShared) return [[undefined, inEarlier, inLater]];
    return [
      [undefined, inEarlier, undefined],
      [undefined, undefined, inLater],
    ];
  });
}

/** `places`: as for `mergeLines`. */
export function mergeChartLines(base: Rows, earlier: Rows, later: Rows, places?: BothPlaces): MergedLines {
  const lines = mergeLines(base, earlier, later, places);
  if (!addsOnlyBelow(base, earlier, places?.[0]) || !addsOnlyBelow(base, later, places?.[1])) return lines;
  // Here both sides added rows only below, so a base row has the same index in all three versions
  // and just the added rows need joining.
  const kept = base.map((_, row): MergedLine => [row, row, row]);
  return { ...lines, rows: [...kept, ...joinRows(earlier, later, base.length)] };
}

export function mergeChartData(base: unknown, earlier: unknown, later: unknown): unknown {
  // Without three proper sets of cells there is nothing to merge by, and an unchanged earlier
  // version adds nothing, so the later one stands whole.
  if (!isCells(base) || !isCells(earlier) || !isCells(later) || isEqual(base, earlier)) return later;
  return fillLines(mergeChartLines(base, earlier, later), [base, earlier, later], laterHolds);
}

export function mergeSeriesNames(base: unknown, earlier: unknown, later: unknown): unknown {
  // Each value is wrapped as a list of one to pass through the cell merge, then taken out again.
  const merged = mergeCells([base], [earlier], [later], laterHolds);
  return (merged as readonly unknown[])[0];
}
