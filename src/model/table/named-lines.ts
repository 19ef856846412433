// A row that was deleted, and another that was put in its place, look like one row with new words. Rows and columns that
// keep a name from one version to the next can be told apart.
import { followPlaces, invert, linesOf } from "model/table/follow";
import type { BothPlaces, MergedLines } from "model/table/merge";
import type { Places } from "model/table/pairing";
import type { TableBlock } from "model/types";

type Cells = TableBlock["cells"];
type Axis = "rows" | "columns";

export interface NamedCells extends Readonly<Record<Axis, readonly symbol[]>> {
  readonly cells: Cells;
}

function withNames(cells: Cells, nameOf: (axis: Axis, index: number) => symbol | undefined): NamedCells {
  const names = (axis: Axis) => linesOf[axis](cells).map((_, index) => nameOf(axis, index) ?? Symbol());
  return { cells, rows: names("rows"), columns: names("columns") };
}

export const nameLines = (cells: Cells): NamedCells => withNames(cells, () => undefined);

/** The next version. What is new in it gets new names. */
export function followNames(before: NamedCells, cells: Cells): NamedCells {
  const places = followPlaces(before.cells, cells);
  const origins = { rows: invert(places.rows), columns: invert(places.columns) };
  return withNames(cells, (axis, index) => before[axis][origins[axis].get(index) ?? -1]);
}

function placesIn(version: NamedCells, base: NamedCells, axis: Axis): Places {
  const places = new Map(version[axis].map((name, index) => [name, index]));
  const known = new Set(base[axis]);
  const [lines = [], old = []] = [version, base].map(({ cells }) =>
    linesOf[axis](cells).map((line) => JSON.stringify(line)),
  );
  // A line that has gone and is back, as after undo, has another name.
  const back = new Map(
    lines.flatMap((line, index) => (known.has(version[axis][index] as symbol) ? [] : [[line, index]])),
  );
  return base[axis].map((name, index) => {
    const line = old[index] ?? "";
    const place = places.get(name) ?? back.get(line);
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

/** `cells`: what came of both versions, in these lines. And the later one, with the names that its lines have there. */
export function joinNames(lines: MergedLines, earlier: NamedCells, later: NamedCells, cells: Cells) {
  const merged = withNames(cells, (axis, index) => {
    const [, one, other] = lines[axis][index] ?? [];
    return earlier[axis][one ?? -1] ?? later[axis][other ?? -1];
  });
  const own = withNames(later.cells, (axis, index) => {
    const place = lines[axis].findIndex(([, , other]) => other === index);
    return merged[axis][place] ?? later[axis][index];
  });
  return { own, merged };
}
