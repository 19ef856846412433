// Two changes of the same cells, made without knowing of each other. Each keeps what it wrote.
import { isEqual } from "lib/equal";
import { type CellPlaces, followPlaces, invert, isCells, widthOf } from "model/table/follow";
import type { Places } from "model/table/pairing";
import type { TableBlock } from "model/types";

type Cells = TableBlock["cells"];

/** In the earlier and in the later of two versions. */
export type BothPlaces = readonly [CellPlaces, CellPlaces];

/** A row or column of merged cells: where it is in the base, the earlier and the later version. */
export type MergedLine = readonly [old: number | undefined, earlier: number | undefined, later: number | undefined];
export interface MergedLines {
  readonly rows: readonly MergedLine[];
  readonly columns: readonly MergedLine[];
}

export type MergeCell = (base: string, earlier: string, later: string) => string;

/** How many lines were above the one that they are below now. */
export function countMoved(places: Places): number {
  const kept = places.filter((place) => place !== undefined);
  return kept.filter((place, index) => place < (kept[index - 1] ?? 0)).length;
}

const isMoved = (places: Places) => countMoved(places) > 0;

/** What one has deleted is gone, and what one has added stays. When both have moved lines, the later order holds. */
function mergeAxis([first, firstCount]: readonly [Places, number], [last, count]: readonly [Places, number]) {
  const [inFirst, inLast] = [invert(first), invert(last)];
  const earlier = Array.from({ length: firstCount }, (_, at): MergedLine => {
    const old = inFirst.get(at);
    return [old, at, last[old ?? -1]];
  });
  const later = Array.from({ length: count }, (_, at): MergedLine => {
    const old = inLast.get(at);
    return [old, first[old ?? -1], at];
  });
  const [main, others, side] = isMoved(first) && !isMoved(last) ? [earlier, later, 2] : [later, earlier, 1];
  const lines = main.filter(([old, one, other]) => old === undefined || (one !== undefined && other !== undefined));
  for (const line of others) {
    if (line[0] !== undefined) continue;
    const placeOf = (index: number) => lines[index]?.[side] ?? -1;
    const isNearer = (at: number, best: number) => placeOf(at) < (line[side] ?? 0) && placeOf(at) > placeOf(best);
    const above = [...lines.keys()].reduce((best, at) => (isNearer(at, best) ? at : best), -1);
    lines.splice(above + 1, 0, line);
  }
  // A table without lines could never be written in again.
  return lines.length > 0 ? lines : main;
}

/** `places`: where the lines of the base are in both, if that is known better than by comparing them. */
export function mergeLines(base: Cells, earlier: Cells, later: Cells, places?: BothPlaces): MergedLines {
  const [first, last] = places ?? [followPlaces(base, earlier), followPlaces(base, later)];
  return {
    rows: mergeAxis([first.rows, earlier.length], [last.rows, later.length]),
    columns: mergeAxis([first.columns, widthOf(earlier)], [last.columns, widthOf(later)]),
  };
}

/** What stands in the merged lines. */
export function fillLines(
  { rows, columns }: MergedLines,
  versions: readonly [Cells, Cells, Cells],
  mergeCell: MergeCell,
): Cells {
  function merged(row: MergedLine, column: MergedLine): string {
    const [old, ...both] = versions.map((cells, version) => cells[row[version] ?? -1]?.[column[version] ?? -1]);
    const texts = both.filter((text) => text !== undefined);
    const [one, other] = texts.filter((text) => text !== (old ?? ""));
    if (one === undefined) return texts[0] ?? "";
    return other === undefined ? (one ?? "") : mergeCell(old ?? "", one ?? "", other ?? "");
  }
  return rows.map((row) => columns.map((column) => merged(row, column))) as Cells;
}

export function mergeCells(base: unknown, earlier: unknown, later: unknown, mergeCell: MergeCell): unknown {
  if (!isCells(base) || !isCells(earlier) || !isCells(later) || isEqual(base, earlier)) return later;
  if (isEqual(base, later)) return earlier;
  return fillLines(mergeLines(base, earlier, later), [base, earlier, later], mergeCell);
}
