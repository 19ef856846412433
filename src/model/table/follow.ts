// Where the rows, columns and cells of a table have gone in a changed one.
import { isEqual } from "lib/equal";
import { type Cells, countChanged, followLines, type Places } from "model/table/pairing";
import type { CellAddress, TableBlock } from "model/types";

export interface CellPlaces {
  readonly rows: Places;
  readonly columns: Places;
}

/** More than any chart draws, and few enough to be gone through at each change. */
const MOST_CELLS = 200_000;

/** Of the longest row: others may lack their last cells. */
export const widthOf = (cells: Cells): number => cells.reduce((most, row) => Math.max(most, row.length), 0);

export const columnsOf = (cells: Cells): Cells =>
  Array.from({ length: widthOf(cells) }, (_, column) => cells.map((row) => row[column] ?? ""));

export const linesOf = { rows: (cells: Cells) => cells, columns: columnsOf };

type Versions = readonly [before: Cells, after: Cells];

/** Of both tables only the cells in these lines, in the order that they had. */
function onLines(places: Places, versions: Versions): Versions {
  const [before, after] = versions;
  if (staysSame(places, widthOf(after))) return versions;
  const kept = places.flatMap((place, index) => (place === undefined ? [] : [[index, place] as const]));
  return [
    before.map((line) => kept.map(([index]) => line[index] ?? "")),
    after.map((line) => kept.map(([, place]) => line[place] ?? "")),
  ];
}

/** Lines that are crossed by moved, new or deleted ones are compared by what has stayed of them. */
function followBoth(lines: Versions, crossing: Versions): readonly [Places, Places] {
  const across = followLines(...onLines(followLines(...lines), crossing));
  return [followLines(...onLines(across, lines)), across];
}

export function followPlaces(before: Cells, after: Cells): CellPlaces {
  const rows: Versions = [before, after];
  const columns: Versions = [columnsOf(before), columnsOf(after)];
  if (countChanged(...rows) <= countChanged(...columns)) {
    const [own, across] = followBoth(rows, columns);
    return { rows: own, columns: across };
  }
  const [own, across] = followBoth(columns, rows);
  return { rows: across, columns: own };
}

/** Gives the address that a cell of `before` has in `after`; nothing when its row or column is gone. */
export function cellFollower(
  before: Cells,
  after: Cells,
  follow = followPlaces,
): (cell: CellAddress) => CellAddress | undefined {
  if (before === after) return (cell) => cell;
  const { rows, columns } = follow(before, after);
  return (cell) => {
    const [row, column] = [rows[cell[0]], columns[cell[1]]];
    return row === undefined || column === undefined ? undefined : [row, column];
  };
}

export const isCells = (value: unknown): value is TableBlock["cells"] =>
  Array.isArray(value) &&
  value.every(Array.isArray) &&
  value.reduce((count: number, line: Cells[number]) => count + line.length, 0) <= MOST_CELLS;

/** Whether all lines are in their places, and no others have come. */
export const staysSame = (places: Places, count: number): boolean =>
  places.length === count && places.every((at, index) => at === index);

function keepsLines(before: Cells, after: Cells): boolean {
  const { rows, columns } = followPlaces(before, after);
  return staysSame(rows, after.length) && staysSame(columns, widthOf(after));
}

/** Whether rows or columns came, went or moved. */
export function changesLines(before: unknown, after: unknown): boolean {
  return isCells(before) && isCells(after) && !keepsLines(before, after);
}

/** Each line of `before` is still there, and in its place. */
export function addsOnlyBelow(before: unknown, after: unknown, places?: CellPlaces): boolean {
  if (!isCells(before) || !isCells(after) || after.length <= before.length) return false;
  if (places) return staysSame(places.rows, before.length) && staysSame(places.columns, widthOf(after));
  return (
    keepsLines(before, after.slice(0, before.length)) && followLines(before, after).every((at, index) => at === index)
  );
}

/** For each new index the one that its line had. */
export function invert(places: Places): ReadonlyMap<number | undefined, number> {
  return new Map(places.map((place, index) => [place, index]));
}

/** More words are others than the same: it was put in the place of that line, and isn't that line. */
export function isAnother(line: Cells[number], other: Cells[number] | undefined, places: Places): boolean {
  const pairs = line.map((text, at) => [text, other?.[places[at] ?? -1]]).filter(([one, two]) => one && two);
  const changed = pairs.filter(([one, two]) => one !== two).length;
  return changed > 1 && 2 * changed > pairs.length;
}

/**
 * Whether somebody has written in a row that the step from `old` to `next` replaces by another, as the undoing of a paste
 * does. What they wrote belongs to none of the rows that come back.
 */
export function replacesWritten(old: Cells, next: Cells, now: Cells): boolean {
  if (isEqual(old, now)) return false;
  const [toNext, toNow] = [followPlaces(old, next), followPlaces(old, now)];
  return old.some((line, row) => {
    const [place, target] = [toNow.rows[row], toNext.rows[row]];
    if (place === undefined || target === undefined) return false;
    const isWritten = line.some((text, column) => {
      const at = toNow.columns[column];
      return at !== undefined && now[place]?.[at] !== text;
    });
    return isWritten && isAnother(line, next[target], toNext.columns);
  });
}
