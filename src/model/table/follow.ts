// Rows and columns have no ids. Where one has gone in a changed table is told by what stands in it.
import { isEqual } from "lib/equal";
import type { CellAddress, TableBlock } from "model/types";

/** Of a table, or the values of a chart. */
type Cells = readonly (readonly (string | null)[])[];
/** For each line its new index; nothing: it is gone. */
export type Places = readonly (number | undefined)[];
export interface CellPlaces {
  readonly rows: Places;
  readonly columns: Places;
}

/** More than any chart draws, and few enough to be gone through at each change. */
const MOST_CELLS = 200_000;
/** Of lines that have changed each is compared with each. Beyond that they count as other lines. */
const MOST_COMPARED = 50;

/** Lines came or went, and the others kept their order. */
function align(before: Cells, after: Cells): Places {
  if (Math.max(before.length, after.length) > MOST_COMPARED) return before.map(() => undefined);
  const best = before.map((): number[] => []);
  const held = after.map((line) => new Set(line));
  const from = (i: number, j: number) => best[i]?.[j] ?? 0;
  const likeness = (i: number, j: number) =>
    1 +
    (isEqual(before[i], after[j]) ? 10 : 0) +
    100 * (before[i] ?? []).filter((text) => text && held[j]?.has(text)).length;
  const paired = (i: number, j: number) => likeness(i, j) + from(i + 1, j + 1);
  for (const [i, row] of [...best.entries()].reverse()) {
    for (let j = after.length - 1; j >= 0; j--) row[j] = Math.max(paired(i, j), from(i + 1, j), from(i, j + 1));
  }
  let j = 0;
  return before.map((_, i) => {
    while (j < after.length && from(i, j) > paired(i, j) && from(i, j) === from(i, j + 1)) j++;
    return j < after.length && from(i, j) === paired(i, j) ? j++ : undefined;
  });
}

/** What is alike above and below the changed lines needn't be compared. */
function alignChanged(before: Cells, after: Cells): Places {
  const shorter = Math.min(before.length, after.length);
  let [start, rest] = [0, 0];
  while (start < shorter && isEqual(before[start], after[start])) start++;
  while (rest < shorter - start && isEqual(before.at(-1 - rest), after.at(-1 - rest))) rest++;
  const end = before.length - rest;
  const changed = align(before.slice(start, end), after.slice(start, after.length - rest));
  return before.map((_, index) => {
    if (index < start) return index;
    if (index >= end) return index + after.length - before.length;
    const place = changed[index - start];
    return place === undefined ? undefined : start + place;
  });
}

function followLines(before: Cells, after: Cells): Places {
  if (before.length !== after.length) return alignChanged(before, after);
  const differing = before.flatMap((line, index) => (isEqual(line, after[index]) ? [] : [index]));
  const found = new Map(differing.toReversed().map((index) => [JSON.stringify(after[index]), index]));
  const moved = new Map(differing.map((index) => [index, found.get(JSON.stringify(before[index]))]));
  const places = before.map((_, index) => moved.get(index) ?? index);
  if (new Set(places).size === places.length) return places;
  // Two lines in one place: as many came as went, unless one was written in that had changed places.
  const taken = new Set(moved.values());
  const free = differing.filter((index) => !taken.has(index));
  const written = new Map(
    differing.filter((index) => moved.get(index) === undefined).map((index, at) => [index, free[at]]),
  );
  const isAlike = ([old, now]: readonly [number, number | undefined]) =>
    before[old]?.some((text) => text && after[now ?? -1]?.includes(text));
  return [...written].every(isAlike)
    ? places.map((place, index) => written.get(index) ?? place)
    : alignChanged(before, after);
}

/** Of the longest row: others may lack their last cells. */
export const widthOf = (cells: Cells): number => cells.reduce((most, row) => Math.max(most, row.length), 0);

export const columnsOf = (cells: Cells): Cells =>
  Array.from({ length: widthOf(cells) }, (_, column) => cells.map((row) => row[column] ?? ""));

export const linesOf = { rows: (cells: Cells) => cells, columns: columnsOf };

export function followPlaces(before: Cells, after: Cells): CellPlaces {
  return { rows: followLines(before, after), columns: followLines(columnsOf(before), columnsOf(after)) };
}

/** Gives the address that a cell of `before` has in `after`; nothing when its row or column is gone. */
export function cellFollower(before: Cells, after: Cells): (cell: CellAddress) => CellAddress | undefined {
  if (before === after) return (cell) => cell;
  const { rows, columns } = followPlaces(before, after);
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
