import { type FilledRows, widthOf } from "app/data/chart/data-import";
import type { CellRange } from "app/data/chart/ranges";
import { isEqual } from "lib/equal";
import { followPlaces, type Places } from "model/table/follow";
import { type RefObject, useRef, useState } from "react";

/** Nothing: the line is gone. Behind the data it keeps its distance to them. */
const movedLine = (places: Places, count: number, index: number) =>
  index < places.length ? places[index] : index + count - places.length;

/** The cursor stays on its cell while a colleague adds and removes rows and columns: what is being typed belongs there. */
export function useFollowingSelection(rows: FilledRows, field: RefObject<HTMLTextAreaElement | null>) {
  const [selection, select] = useState<CellRange>([0, 0, 0, 0]);
  const [seen, setSeen] = useState(rows);
  const own = useRef<FilledRows>(undefined);
  if (seen !== rows) {
    setSeen(rows);
    if (!isEqual(own.current, rows)) {
      // Words whose cell is gone go below the data, where they replace nobody's.
      const lost = (end: number, index: number) => (field.current?.value ? end : index);
      const places = followPlaces(seen, rows);
      const row = (index: number) => movedLine(places.rows, rows.length, index) ?? lost(rows.length, index);
      const column = (index: number) => movedLine(places.columns, widthOf(rows), index) ?? index;
      const [r1, c1, r2, c2] = selection;
      select([row(r1), column(c1), row(r2), column(c2)]);
    }
  }
  return { selection, select, /** What this person has just made of the rows. */ own };
}
