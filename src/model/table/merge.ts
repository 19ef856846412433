// Two people who add rows to one table at once, or columns. Those of the later one hold, and of the other's those that
// something has been written in: a colleague who was offline would else take them away.
import { isEqual } from "lib/equal";
import { columnsOf, followPlaces, isCells, mergeCells, staysSame, widthOf } from "model/table/follow";
import type { TableBlock } from "model/types";

type Cells = TableBlock["cells"];

function withWrittenRows(base: Cells, earlier: Cells, later: Cells): Cells {
  const [inEarlier, inLater] = [followPlaces(base, earlier), followPlaces(base, later)];
  if (staysSame(inLater.rows, later.length)) return later;
  const columns = Array.from({ length: widthOf(later) }, (_, column) => inLater.columns.indexOf(column));
  // `place`: among the earlier one's rows.
  const rows = later.map((row, index) => ({ row, place: inEarlier.rows[inLater.rows.indexOf(index)] ?? -1 }));
  for (const [place, written] of earlier.entries()) {
    if (inEarlier.rows.includes(place) || !written.some(Boolean)) continue;
    const row = columns.map((old) => written[inEarlier.columns[old] ?? -1] ?? "");
    if (later.some((one) => isEqual(one, row))) continue;
    const above = rows.findLastIndex((one) => one.place >= 0 && one.place < place);
    rows.splice(above + 1, 0, { row, place });
  }
  return rows.map(({ row }) => row);
}

export function mergeTable(base: unknown, earlier: unknown, later: unknown): unknown {
  if (!isCells(base) || !isCells(earlier) || !isCells(later) || isEqual(base, earlier)) return later;
  const withRows = withWrittenRows(base, earlier, later);
  const [before, one, other] = [base, earlier, withRows].map(columnsOf) as [Cells, Cells, Cells];
  const withColumns = withWrittenRows(before, one, other);
  return mergeCells(base, earlier, withColumns === other ? withRows : columnsOf(withColumns));
}
