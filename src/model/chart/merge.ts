// Two people who type in a chart's data at once.
import { isEqual } from "lib/equal";
import {
  addsOnlyBelow,
  type BothPlaces,
  followPlaces,
  isCells,
  mergeCells,
  staysSame,
  widthOf,
} from "model/table/follow";
import type { ChartBlock, TableBlock } from "model/types";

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

/** Of two people who both add, delete or move rows. Nothing when only one does, or when columns have changed too. */
function mergeRows(base: unknown, earlier: unknown, later: unknown, places?: BothPlaces): Rows | undefined {
  if (!isCells(base) || !isCells(earlier) || !isCells(later)) return undefined;
  const [inEarlier, inLater] = places ?? [followPlaces(base, earlier), followPlaces(base, later)];
  const bothKeepColumns = staysSame(inEarlier.columns, widthOf(earlier)) && staysSame(inLater.columns, widthOf(later));
  const isDoneByOne = staysSame(inEarlier.rows, earlier.length) || staysSame(inLater.rows, later.length);
  if (!bothKeepColumns || isDoneByOne) return undefined;
  // `place`: among the earlier one's rows.
  const merged = later.flatMap(
    (row, index): { readonly row: TableBlock["cells"][number]; readonly place: number }[] => {
      const old = inLater.rows.indexOf(index);
      if (old < 0) return [{ row, place: -1 }];
      const place = inEarlier.rows[old];
      const other = place === undefined ? undefined : earlier[place];
      if (place === undefined || !other) return [];
      return [{ row: row.map((text, at) => (text === base[old]?.[at] ? (other[at] ?? "") : text)), place }];
    },
  );
  for (const [place, row] of earlier.entries()) {
    if (inEarlier.rows.includes(place)) continue;
    const above = merged.findLastIndex((one) => one.place >= 0 && one.place < place);
    merged.splice(above + 1, 0, { row, place });
  }
  return merged.map(({ row }) => row) as Rows;
}

/** `places`: as for `mergeCells`. */
export function mergeChartData(base: unknown, earlier: unknown, later: unknown, places?: BothPlaces): unknown {
  if (isEqual(base, earlier)) return later;
  if (!addsOnlyBelow(base, earlier, places?.[0]) || !addsOnlyBelow(base, later, places?.[1]))
    return mergeRows(base, earlier, later, places) ?? mergeCells(base, earlier, later, laterHolds, false, places);
  const [{ length }, one, other] = [base, earlier, later] as readonly [Rows, Rows, Rows];
  const above = mergeCells(base, one.slice(0, length), other.slice(0, length), laterHolds) as Rows;
  return [...above, ...joinRows(one.slice(length), other.slice(length))];
}

export function mergeSeriesNames(base: unknown, earlier: unknown, later: unknown): unknown {
  const merged = mergeCells([base], [earlier], [later], laterHolds);
  return (merged as readonly unknown[])[0];
}

/** In any order. */
export function hasSameRows(one: unknown, other: unknown): boolean {
  const [rows, others] = [one, other].map((data) =>
    isCells(data) ? data.map((row) => JSON.stringify(row)).sort() : data,
  );
  return isEqual(rows, others);
}
