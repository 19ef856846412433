// Two people who type in a chart's data at once.
import { isEqual } from "lib/equal";
import { addsOnlyBelow, mergeCells } from "model/table/follow";
import type { ChartBlock } from "model/types";

type Rows = ChartBlock["data"];

const laterHolds = (_before: string, _earlier: string, later: string) => later;
const isBlank = (row: Rows[number] | undefined) => !row?.some(Boolean);

/** Both begin in the first free row. */
function joinRows(earlier: Rows, later: Rows): Rows {
  const longer = earlier.length > later.length ? earlier : later;
  return longer.flatMap((_, index) => {
    const [one = [], other = []] = [earlier[index], later[index]];
    if (isBlank(one) || isBlank(other) || isEqual(one, other)) return [isBlank(one) ? other : one];
    return [one, other];
  });
}

export function mergeChartData(base: unknown, earlier: unknown, later: unknown): unknown {
  if (isEqual(base, earlier)) return later;
  if (!addsOnlyBelow(base, earlier) || !addsOnlyBelow(base, later)) return mergeCells(base, earlier, later, laterHolds);
  const [{ length }, one, other] = [base, earlier, later] as readonly [Rows, Rows, Rows];
  const above = mergeCells(base, one.slice(0, length), other.slice(0, length), laterHolds) as Rows;
  return [...above, ...joinRows(one.slice(length), other.slice(length))];
}

export function mergeSeriesNames(base: unknown, earlier: unknown, later: unknown): unknown {
  const merged = mergeCells([base], [earlier], [later], laterHolds);
  return (merged as readonly unknown[])[0];
}
