import type { FilledRows } from "app/data/chart/data-import";

/** From 0, the last ones included. A selection begins where it was started, which may be its lower or right end. */
export type CellRange = readonly [firstRow: number, firstColumn: number, lastRow: number, lastColumn: number];

export function upright([r1, c1, r2, c2]: CellRange): CellRange {
  return [Math.min(r1, r2), Math.min(c1, c2), Math.max(r1, r2), Math.max(c1, c2)];
}

export function isInRange(range: CellRange | undefined, row: number, column: number): boolean {
  return range !== undefined && row >= range[0] && row <= range[2] && column >= range[1] && column <= range[3];
}

/** Empty texts where the range reaches beyond the rows. */
export function valuesIn(rows: FilledRows, [r1, c1, r2, c2]: CellRange): FilledRows {
  return Array.from({ length: r2 - r1 + 1 }, (_, row) =>
    Array.from({ length: c2 - c1 + 1 }, (_, column) => rows[r1 + row]?.[c1 + column] ?? ""),
  );
}

export function columnName(column: number): string {
  return (column >= 26 ? columnName(Math.floor(column / 26) - 1) : "") + String.fromCharCode(65 + (column % 26));
}

export const cellName = (row: number, column: number): string => columnName(column) + (row + 1);

/** Such as "B12". What is missing counts as the first. */
export function cellReference(text: string): readonly [row: number, column: number] {
  const letters = /[A-Z]+/.exec(text.toUpperCase())?.[0] ?? "";
  const column = [...letters].reduce((number, letter) => number * 26 + letter.charCodeAt(0) - 64, 0);
  return [Math.max(0, Number(/\d+/.exec(text)?.[0] ?? 0) - 1), Math.max(0, column - 1)];
}
