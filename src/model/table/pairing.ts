// Rows and columns have no ids. Which of them was which is told by what stands in them.
import { isEqual } from "lib/equal";
import { sum } from "lib/number";

/** Of lines that have changed each is compared with each. Of more than that none counts as moved. */
const MOST_COMPARED = 50;

/** Of a table, or the values of a chart. */
export type Cells = readonly (readonly (string | null)[])[];
/** For each line its new index; nothing: it is gone. */
export type Places = readonly (number | undefined)[];

/** 0: they can't be the same. */
type Likeness = (old: number, now: number) => number;

/** Of these lines those that are most alike together, when none may cross another. */
function pairInOrder(
  olds: readonly number[],
  nows: readonly number[],
  likeness: Likeness,
): ReadonlyMap<number, number | undefined> {
  const alike = olds.map((old) => nows.map((now) => likeness(old, now)));
  const best = olds.map((): number[] => []);
  const from = (i: number, j: number) => best[i]?.[j] ?? 0;
  const paired = (i: number, j: number) => (alike[i]?.[j] ? alike[i][j] + from(i + 1, j + 1) : 0);
  for (const [i, row] of [...best.entries()].reverse()) {
    for (let j = nows.length - 1; j >= 0; j--) row[j] = Math.max(paired(i, j), from(i + 1, j), from(i, j + 1));
  }
  let j = 0;
  return new Map(
    olds.flatMap((old, i) => {
      while (from(i, j) > paired(i, j) && from(i, j) === from(i, j + 1)) j++;
      return from(i, j) > 0 && from(i, j) === paired(i, j) ? [[old, nows[j++]]] : [];
    }),
  );
}

/** Finds places for those that have none: first for those that kept their order, then for those that moved past them. */
function pairAll(places: Places, count: number, likeness: Likeness): Places {
  const taken = new Set(places);
  const olds = [...places.keys()].filter((old) => places[old] === undefined);
  const nows = [...Array(count).keys()].filter((now) => !taken.has(now));
  const found = pairInOrder(olds, nows, likeness);
  return found.size > 0
    ? pairAll(
        places.map((place, old) => place ?? found.get(old)),
        count,
        likeness,
      )
    : places;
}

const isBlank = (line: Cells[number] | undefined) => !line?.some(Boolean);

function pairLines(before: Cells, after: Cells): Places {
  if (Math.max(before.length, after.length) > MOST_COMPARED)
    return before.map((_, index) => (before.length === after.length ? index : undefined));
  const held = after.map((line) => new Set(line));
  /** Words may have changed their places, but a line that is still the same has them where they were. */
  function sharedWords(old: number, now: number): number {
    const [line = [], other = []] = [before[old], after[now]];
    const shared = line.filter((text) => text && held[now]?.has(text)).length;
    if (shared === 0) return 0;
    const inPlace = line.filter((text, at) => text && text === other[at]).length;
    // Among lines that are all alike none has moved.
    return (shared + inPlace) * (isEqual(line, other) ? 3 : 1) + (old === now ? 0.5 : 0);
  }
  const known = pairAll(
    before.map(() => undefined),
    after.length,
    sharedWords,
  );
  const countKnown = (isMeant: (place: number, old: number) => boolean) =>
    known.filter((place, old) => place !== undefined && isMeant(place, old)).length;
  /** Blank ones, and those in which all has been written anew: as many known ones stand before them. */
  function inSamePlace(old: number, now: number): number {
    const isBeside = countKnown((_, other) => other < old) === countKnown((place) => place < now);
    return (isBeside ? 2 : 0) + (isBlank(before[old]) && isBlank(after[now]) ? 1 : 0);
  }
  return pairAll(known, after.length, inSamePlace);
}

/** How many lines are alike above and below those that have changed. */
function alikeAround(before: Cells, after: Cells): readonly [above: number, below: number] {
  const shorter = Math.min(before.length, after.length);
  let [above, below] = [0, 0];
  while (above < shorter && isEqual(before[above], after[above])) above++;
  while (below < shorter - above && isEqual(before.at(-1 - below), after.at(-1 - below))) below++;
  return [above, below];
}

export function countChanged(before: Cells, after: Cells): number {
  return Math.max(before.length, after.length) - sum(alikeAround(before, after));
}

export function followLines(before: Cells, after: Cells): Places {
  const [above, below] = alikeAround(before, after);
  const growth = after.length - before.length;
  const end = before.length - below;
  const changed = pairLines(before.slice(above, end), after.slice(above, end + growth));
  return before.map((_, index) => {
    if (index < above) return index;
    if (index >= end) return index + growth;
    const place = changed[index - above];
    return place === undefined ? undefined : above + place;
  });
}
