// Two people have added a line at one place, each without knowing of the other's. Empty ones can't be told apart.
import { type CellPlaces, changesLines, columnsOf, followPlaces, widthOf } from "model/table/follow";
import type { Cells, Places } from "model/table/pairing";
import type { BlockId, Op } from "model/types";

/** Whether a table or chart has got or lost lines by them. */
export const changeLinesOf = (id: BlockId | undefined, ops: readonly Op[]): boolean =>
  ops.some(
    (op) =>
      op.op === "set" &&
      op.entity === id &&
      (op.attribute === "cells" || op.attribute === "data") &&
      changesLines(op.oldValue, op.value),
  );

const turned = (cells: Cells): Cells => columnsOf(columnsOf(cells).toReversed()).toReversed();

const turnedBack = (places: Places, count: number): Places =>
  places.toReversed().map((place) => (place === undefined ? undefined : count - 1 - place));

/** As `followPlaces`, for whoever's line was put behind the other's: of lines that are alike the last is meant. */
export function followOvertaken(before: Cells, after: Cells): CellPlaces {
  const { rows, columns } = followPlaces(turned(before), turned(after));
  return { rows: turnedBack(rows, after.length), columns: turnedBack(columns, widthOf(after)) };
}
