// A row that was deleted, and another that was put in its place, look like one row with new words. Rows and columns that
// keep a name from one version to the next can be told apart.
import { type BothPlaces, columnsOf, followPlaces, invert, type Places } from "model/table/follow";
import type { TableBlock } from "model/types";

type Cells = TableBlock["cells"];
type Axis = "rows" | "columns";
type Names = readonly (symbol | undefined)[];

export interface NamedCells extends Readonly<Record<Axis, Names>> {
  readonly cells: Cells;
}

const linesOf = { rows: (cells: Cells) => cells, columns: columnsOf };

const textsOf = (cells: Cells, axis: Axis): readonly string[] =>
  linesOf[axis](cells).map((line) => JSON.stringify(line));

function withNames(cells: Cells, nameOf: (axis: Axis, index: number) => symbol | undefined): NamedCells {
  const names = (axis: Axis) => linesOf[axis](cells).map((_, index) => nameOf(axis, index));
  return { cells, rows: names("rows"), columns: names("columns") };
}

export const nameLines = (cells: Cells): NamedCells => withNames(cells, () => Symbol());

/** For each line of `cells` the name that it had in `before`. */
function namesFrom(before: NamedCells, cells: Cells): (axis: Axis, index: number) => symbol | undefined {
  const places = followPlaces(before.cells, cells);
  const origins = { rows: invert(places.rows), columns: invert(places.columns) };
  return (axis, index) => before[axis][origins[axis].get(index) ?? -1];
}

/** The next version. What is new in it gets new names. */
export function followNames(before: NamedCells, cells: Cells): NamedCells {
  const known = namesFrom(before, cells);
  return withNames(cells, (axis, index) => known(axis, index) ?? Symbol());
}

function placesIn(version: NamedCells, base: NamedCells, axis: Axis): Places {
  const places = new Map(version[axis].map((name, index) => [name, index]));
  const known = new Set(base[axis]);
  const [lines, old] = [textsOf(version.cells, axis), textsOf(base.cells, axis)];
  // A line that has gone and is back, as after undo, has another name.
  const back = new Map(lines.flatMap((line, index) => (known.has(version[axis][index]) ? [] : [[line, index]])));
  return base[axis].map((name, index) => {
    const line = old[index] ?? "";
    const place = name && (places.get(name) ?? back.get(line));
    if (place === back.get(line)) back.delete(line);
    return place;
  });
}

/** Where the lines of `base` are in both versions. */
export function placesInBoth(base: NamedCells, ...versions: readonly [NamedCells, NamedCells]): BothPlaces {
  const [earlier, later] = versions.map((version) => ({
    rows: placesIn(version, base, "rows"),
    columns: placesIn(version, base, "columns"),
  }));
  return [earlier, later] as BothPlaces;
}

/** The names of merged lines: those of `now`, then those that only `changed` has. */
function mergedNames(changed: NamedCells, now: NamedCells, cells: Cells, axis: Axis): Names {
  const [fromNow, fromChanged] = [namesFrom(now, cells), namesFrom(changed, cells)];
  const texts = textsOf(cells, axis);
  const names = texts.map((_, index) => fromNow(axis, index));
  const free = texts.map((text, index) => (names[index] ? undefined : text));
  const taken = new Set(now[axis]);
  let next = 0;
  for (const [index, text] of textsOf(changed.cells, axis).entries()) {
    const name = changed[axis][index];
    const place = taken.has(name) ? -1 : free.indexOf(text, next);
    if (place < 0) continue;
    names[place] = name;
    next = place + 1;
  }
  const known = new Set(names);
  return names.map((name, index) => {
    const other = fromChanged(axis, index);
    return name ?? (known.has(other) ? undefined : other) ?? Symbol();
  });
}

/** `cells`: what came of `changed` and `now`, which both follow `base`. */
export function joinNames(base: NamedCells, changed: NamedCells, now: NamedCells, cells: Cells) {
  const merged: NamedCells = {
    cells,
    rows: mergedNames(changed, now, cells, "rows"),
    columns: mergedNames(changed, now, cells, "columns"),
  };
  const known = new Set([base, merged].flatMap(({ rows, columns }) => [...rows, ...columns]));
  // A new line that nobody else has is new in the next change as well, and not one that others have deleted.
  const own = withNames(changed.cells, (axis, index) => {
    const name = changed[axis][index];
    return known.has(name) ? name : undefined;
  });
  return { own, merged };
}
