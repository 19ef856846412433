import { type FilledRows, transpose } from "app/data/chart/data-import";
import type { CellRange } from "app/data/chart/ranges";
import { isEqual } from "lib/equal";
import { type RefObject, useRef, useState } from "react";

/** Where the line stands after others have come or gone at one place. Nothing: it is gone itself. */
function movedLine(before: FilledRows, after: FilledRows, index: number): number | undefined {
  const shift = after.length - before.length;
  const changed = before.findIndex((line, at) => !isEqual(line, after[at]));
  const place = changed < 0 ? before.length : changed;
  if (shift === 0 || index < place) return index;
  return index < place - shift && index < before.length ? undefined : index + shift;
}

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
      const row = (index: number) => movedLine(seen, rows, index) ?? lost(rows.length, index);
      const [columnsBefore, columns] = [transpose(seen), transpose(rows)];
      const column = (index: number) => movedLine(columnsBefore, columns, index) ?? index;
      const [r1, c1, r2, c2] = selection;
      select([row(r1), column(c1), row(r2), column(c2)]);
    }
  }
  return { selection, select, /** What this person has just made of the rows. */ own };
}
