import { type FilledRows, widthOf } from "app/data/chart/data-import";
import type { CellRange } from "app/data/chart/ranges";
import { isEqual } from "lib/equal";
import { addsOnlyBelow, type CellPlaces, followPlaces, invert, isAnother } from "model/table/follow";
import { followOvertaken } from "model/table/overtaken";
import type { Places } from "model/table/pairing";
import { type RefObject, useRef, useState } from "react";

interface Seen {
  readonly rows: FilledRows;
  readonly names: readonly string[];
}

/** It was deleted while somebody was typing in it. */
interface LostCell {
  readonly rows: FilledRows;
  readonly range: CellRange;
  /** Nothing: only the column has gone. */
  readonly row: FilledRows[number] | undefined;
}

/** Nothing: the line is gone. Behind the data it keeps its distance to them. */
const movedLine = (places: Places, count: number, index: number) =>
  index < places.length ? places[index] : index + count - places.length;

/** Columns without figures are told apart by their names. */
const withNames = ({ rows, names }: Seen): FilledRows => [["", ...names], ...rows];

/** Where all data are replaced, another row can stand in the place of one, with another name. */
function withoutReplaced({ rows, columns }: CellPlaces, before: FilledRows, after: FilledRows): Places {
  return rows.map((place, index) => {
    const [line = [], other = []] = [before[index], after[place ?? -1]];
    return line[0] !== other[0] && isAnother(line, other, columns) ? undefined : place;
  });
}

/** What is typed when the cell is gone goes below the data, where it replaces nobody's. */
function followRange([r1, c1, r2, c2]: CellRange, { rows, columns }: CellPlaces, now: FilledRows): CellRange {
  const rowNow = (index: number) => movedLine(rows, now.length, index);
  const columnNow = (index: number) => movedLine(columns, widthOf(now), index);
  const [top, left, bottom, right] = [rowNow(r1), columnNow(c1), rowNow(r2), columnNow(c2)];
  if (top === undefined || left === undefined) return [now.length, left ?? c1, now.length, left ?? c1];
  return [top, left, bottom ?? top, right ?? left];
}

function followKeys(keys: readonly number[], places: Places, count: number): readonly number[] {
  const origins = invert(places);
  const free = Math.max(...keys) + 1;
  return Array.from({ length: count }, (_, column) => keys[origins.get(column) ?? -1] ?? free + column);
}

/**
 * The cursor stays on its cell, and a header with its column, while a colleague adds and removes rows and columns: what
 * is being typed belongs there.
 */
export function useFollowingSelection(
  rows: FilledRows,
  names: readonly string[],
  field: RefObject<HTMLTextAreaElement | null>,
  isOvertaken: boolean,
) {
  const [selection, select] = useState<CellRange>([0, 0, 0, 0]);
  const [seen, setSeen] = useState<Seen>({ rows, names });
  const [headerKeys, setHeaderKeys] = useState<readonly number[]>(() => [...Array(widthOf(rows)).keys()]);
  const own = useRef<FilledRows>(undefined);
  const lost = useRef<LostCell>(undefined);
  if (seen.rows !== rows || !isEqual(seen.names, names)) setSeen({ rows, names });
  if (seen.rows !== rows) {
    // By its name a new column would be taken for the colleague's, which got the same next number.
    const overtaken = isOvertaken ? followOvertaken(seen.rows, rows) : undefined;
    const { columns } = overtaken ?? followPlaces(withNames(seen), withNames({ rows, names }));
    setHeaderKeys(followKeys(headerKeys, columns, widthOf(rows)));
    if (!isEqual(own.current, rows)) {
      const isWriting = Boolean(field.current?.value);
      const followed = overtaken ?? followPlaces(seen.rows, rows);
      const places = isWriting ? withoutReplaced(followed, seen.rows, rows) : followed.rows;
      const [r1, c1] = selection;
      // Somebody else has begun the empty row that the cursor is in: one gives its name, the other its figure.
      const isShared = r1 >= seen.rows.length && rows[r1]?.[c1] === "" && addsOnlyBelow(seen.rows, rows, followed);
      const isRowGone = movedLine(places, rows.length, r1) === undefined;
      const isColumnGone = movedLine(columns, widthOf(rows), c1) === undefined;
      const isBack = isWriting && isEqual(lost.current?.rows, rows);
      select(
        (isBack && lost.current?.range) ||
          (isShared ? selection : followRange(selection, { rows: places, columns }, rows)),
      );
      if (isWriting && (isRowGone || isColumnGone))
        lost.current = { rows: seen.rows, range: selection, row: isRowGone ? seen.rows[r1] : undefined };
    }
    // A colleague's undo and redo can bring the very same rows once more.
    own.current = undefined;
  }

  /** A number alone, without its name, would say nothing: the row that was deleted meanwhile comes back with it. */
  function withDeleted(next: FilledRows): FilledRows {
    const [at] = selection;
    const before = at < rows.length ? [] : (lost.current?.row ?? []);
    return next.map((line, index) => (index === at ? line.map((text, column) => text || before[column] || "") : line));
  }

  return {
    selection,
    select(range: CellRange) {
      lost.current = undefined;
      select(range);
    },
    headerKeys,
    withDeleted,
    /** What this person has just made of the rows. */
    own,
  };
}
