import { isEqual } from "lib/equal";
import { isWrittenOn } from "model/rich-html/changes";
import { followPlaces, isCells } from "model/table/follow";
import type { Cells } from "model/table/pairing";

/** In any order. */
export function hasSameRows(one: unknown, other: unknown): boolean {
  const [rows, others] = [one, other].map((data) =>
    isCells(data) ? data.map((row) => JSON.stringify(row)).sort() : data,
  );
  return isEqual(rows, others);
}

/** With something else written in it. Figures are often equal: of them only several together tell a row. */
function isSameRow([name = "", ...values]: Cells[number], [other = "", ...figures]: Cells[number]): boolean {
  if (!name || !other) return false;
  if (name === other) return true;
  return isEqual(values, figures) && (isWrittenOn(name, other) || new Set(values.filter(Boolean)).size > 1);
}

/** A deleted row that the step from `old` to `next` brings back has come with what somebody was writing in it. */
export function isRowThereAgain(old: Cells, next: Cells, now: Cells): boolean {
  const [missing = [], present = []] = [next, now].map((rows) => {
    const known = new Set(followPlaces(old, rows).rows);
    return rows.filter((_, place) => !known.has(place));
  });
  return missing.some((row) => present.some((other) => isSameRow(row, other)));
}
