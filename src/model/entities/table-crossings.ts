// One person has deleted a row and another a column. When both have come back, neither of their steps knows the cell where
// these cross.
import { cellStyle } from "model/table/core";
import { cellFollower } from "model/table/follow";
import type { MergedLines } from "model/table/merge";
import type { CellAddress, TableBlock } from "model/types";

const textAt = ({ cells }: TableBlock, [row, column]: CellAddress) => cells[row]?.[column];

/** What the cell held in the latest table in which all that is beside it was as it is now. */
function formerCell(table: TableBlock, cell: CellAddress, beside: readonly CellAddress[], seen: readonly TableBlock[]) {
  for (const version of seen.toReversed()) {
    const follow = cellFollower(table.cells, version.cells);
    const isSame = (one: CellAddress) => textAt(version, follow(one) ?? [-1, -1]) === textAt(table, one);
    const address = follow(cell);
    if (address && beside.every(isSame)) return { text: textAt(version, address), style: cellStyle(version, address) };
  }
  return undefined;
}

/** `lines`: those of the table, as they were merged. `seen`: the same table earlier, the latest last. */
export function withCrossings(table: TableBlock, lines: MergedLines, seen: readonly TableBlock[]): TableBlock {
  const isKnown = ([row, column]: CellAddress) =>
    ([1, 2] as const).some(
      (side) => lines.rows[row]?.[side] !== undefined && lines.columns[column]?.[side] !== undefined,
    );
  const all = table.cells.flatMap((line, row) => line.map((_, column): CellAddress => [row, column]));
  const found = all.flatMap((cell) => {
    if (isKnown(cell)) return [];
    const beside = all.filter((one) => isKnown(one) && (one[0] === cell[0] || one[1] === cell[1]));
    const former = formerCell(table, cell, beside, seen);
    return former ? [[`${cell}`, former] as const] : [];
  });
  if (found.length === 0) return table;
  const texts = new Map(found.map(([key, { text }]) => [key, text]));
  const styles = found.flatMap(([key, { style }]) => (style ? [[key, style]] : []));
  return {
    ...table,
    cells: table.cells.map((line, row) => line.map((text, column) => texts.get(`${row},${column}`) ?? text)),
    cellStyles: { ...table.cellStyles, ...Object.fromEntries(styles) },
  };
}
