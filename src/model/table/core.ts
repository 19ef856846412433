import { isEqual } from "lib/equal";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { between, clamp, sum } from "lib/number";
import { withDefaults } from "model/block/core";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { CellAddress, CellStyle, ResolvedTheme, TableBlock } from "model/types";

export interface TableSize {
  readonly rows: number;
  readonly columns: number;
}

/** After that column or row; -1: the left or top edge. */
export interface TableBorder {
  readonly axis: "row" | "column";
  readonly index: number;
}

/** Of a drawn table, px of the 1920 px slide. Each line holds the border after it, the first also the one before. */
export interface TableMeasures {
  readonly columns: readonly number[];
  readonly rows: readonly number[];
}

export type Axis = TableBorder["axis"];

export const maxTableSize = 25;

export const NEW_ROW_HEIGHT = 0.085;
const WIDEST_NEW_COLUMN = 0.15;
const WIDEST_NEW_TABLE = 0.8;

const repeated = <Item>(length: number, item: Item): Item[] => Array.from({ length }, () => item);

/** Without a frame: the sizes give it. */
export function newTable({
  columns = 4,
  rows = 3,
}: Partial<TableSize> = {}): Pick<
  TableBlock,
  "type" | "sizes" | "cells" | "borders" | "header" | "headerFontWeight" | "alternateRows"
> {
  const [columnCount, rowCount] = [Math.min(columns, maxTableSize), Math.min(rows, maxTableSize)];
  return {
    type: "table",
    sizes: {
      columns: repeated(columnCount, Math.min(WIDEST_NEW_COLUMN, WIDEST_NEW_TABLE / columns)),
      rows: repeated(rowCount, NEW_ROW_HEIGHT),
    },
    cells: repeated(rowCount, repeated(columnCount, "")),
    borders: true,
    header: true,
    headerFontWeight: 700,
    alternateRows: true,
  };
}

/** Px that the borders of so many rows or columns take together: there is one more of them. */
export function bordersExtent({ borderWidth = 2 }: Pick<TableBlock, "borderWidth">, lines: number): number {
  return (lines + 1) * borderWidth;
}

/** Px of its columns and rows with their borders. */
export function tableExtent(
  table: Pick<TableBlock, "sizes" | "borderWidth">,
): readonly [width: number, height: number] {
  const { columns = [], rows = [] } = table.sizes ?? {};
  return [
    sum(columns) * REFERENCE_WIDTH + bordersExtent(table, columns.length),
    sum(rows) * REFERENCE_HEIGHT + bordersExtent(table, rows.length),
  ];
}

export function dimensions(cells: TableBlock["cells"]): TableSize {
  return { rows: cells.length, columns: cells[0]?.length ?? 0 };
}

/** Of the rectangle between the two, row by row. */
export function cellsInRange(a: CellAddress, b: CellAddress): readonly CellAddress[] {
  return between(a[0], b[0]).flatMap((row) => between(a[1], b[1]).map((column) => [row, column] as const));
}

export function cellStyle(table: Pick<TableBlock, "cellStyles">, [row, column]: CellAddress): CellStyle | undefined {
  return table.cellStyles?.[`${row},${column}`];
}

/** What a damaged file holds in their place counts as none. */
export function readableSizes({ sizes }: Pick<TableBlock, "sizes">): TableBlock["sizes"] {
  return Array.isArray(sizes?.columns) && Array.isArray(sizes.rows) ? sizes : undefined;
}

const sounded = new WeakMap<TableBlock, TableBlock>();

/**
 * Two people's changes at one moment can leave cells, sizes and styles at odds. The cells say how many lines there are.
 * A table that is in order is given back itself.
 */
export function soundTable<Table extends TableBlock>(table: Table): Table {
  const known = sounded.get(table) ?? repaired(table);
  sounded.set(table, known);
  return known as Table;
}

function repaired(table: TableBlock): TableBlock {
  const given = table.cells.slice(0, maxTableSize);
  const rows = Math.max(1, given.length);
  const columns = clamp(Math.max(0, ...given.map((row) => row.length)), 1, maxTableSize);
  const lengths = (sizes: readonly number[], length: number, usual: number) =>
    Array.from({ length }, (_, index) => [sizes[index], sizes.at(-1)].find(Number.isFinite) ?? usual);
  const sizes = readableSizes(table);
  const styles = Object.entries(table.cellStyles ?? {}).filter(([key]) => {
    const [row = rows, column = columns] = key.split(",").map(Number);
    return row < rows && column < columns;
  });
  const sound = {
    ...table,
    cells: repeated(rows, 0).map((_, row) => repeated(columns, 0).map((_, column) => given[row]?.[column] ?? "")),
    sizes: sizes && {
      columns: lengths(sizes.columns, columns, WIDEST_NEW_COLUMN),
      rows: lengths(sizes.rows, rows, NEW_ROW_HEIGHT),
    },
    cellStyles: table.cellStyles && Object.fromEntries(styles),
  };
  return isEqual(sound, table) ? table : sound;
}

/** A line of a new table: which of the old table's it takes size and styles from, and whether its content too. */
interface Line {
  readonly from: number;
  readonly empty?: boolean;
}

const linesOf = (count: number): Line[] => Array.from({ length: count }, (_, from) => ({ from }));

/** Content, sizes and styles of the table made of these lines. */
function rebuild(
  table: TableBlock,
  rows: readonly Line[],
  columns: readonly Line[],
): Pick<TableBlock, "cells" | "sizes" | "cellStyles"> {
  const styles = rows.flatMap((row, rowIndex) =>
    columns.flatMap((column, columnIndex) => {
      const style = cellStyle(table, [row.from, column.from]);
      return style ? [[`${rowIndex},${columnIndex}`, style] as const] : [];
    }),
  );
  const pick = (sizes: readonly number[], lines: readonly Line[]) => lines.map(({ from }) => sizes[from] ?? 0);
  return {
    cells: rows.map((row) =>
      columns.map((column) => (row.empty || column.empty ? "" : (table.cells[row.from]?.[column.from] ?? ""))),
    ),
    sizes: table.sizes && { rows: pick(table.sizes.rows, rows), columns: pick(table.sizes.columns, columns) },
    cellStyles: styles.length > 0 ? Object.fromEntries(styles) : undefined,
  };
}

/** The top left corner stays; the frame grows or shrinks by the lines that came or went. */
function changeLines(stored: TableBlock, axis: Axis, change: (lines: Line[]) => Line[]): TableBlock {
  const table = soundTable(stored);
  const { rows, columns } = dimensions(table.cells);
  const changed =
    axis === "row"
      ? rebuild(table, change(linesOf(rows)), linesOf(columns))
      : rebuild(table, linesOf(rows), change(linesOf(columns)));
  const growth = (lines: "rows" | "columns") => sum(changed.sizes?.[lines] ?? []) - sum(table.sizes?.[lines] ?? []);
  const { frame } = table;
  return {
    ...table,
    ...changed,
    frame: { ...frame, xEnd: frame.xEnd + growth("columns"), yEnd: frame.yEnd + growth("rows") },
  };
}

/** New lines take the styles and the size of the one before them; no more than fit into the largest table. */
export function insertLines(table: TableBlock, axis: Axis, index: number, count = 1): TableBlock {
  return changeLines(table, axis, (lines) => {
    const added = repeated(Math.min(count, maxTableSize - lines.length), {
      from: clamp(index - 1, 0, lines.length - 1),
      empty: true,
    });
    return lines.toSpliced(index, 0, ...added);
  });
}

/** One always stays. */
export function deleteLines(table: TableBlock, axis: Axis, indexes: readonly number[]): TableBlock {
  return changeLines(table, axis, (lines) => {
    const kept = lines.filter(({ from }) => !indexes.includes(from));
    return kept.length > 0 ? kept : lines.slice(0, 1);
  });
}

/** They go one place further, past their neighbour; nothing moves when one of them is at the edge. */
export function moveLines(table: TableBlock, axis: Axis, indexes: readonly number[], by: 1 | -1): TableBlock {
  return changeLines(table, axis, (lines) => {
    if (indexes.some((index) => !lines[index + by])) return lines;
    for (const index of indexes.toSorted((a, b) => (b - a) * by))
      lines.splice(index + by, 0, ...lines.splice(index, 1));
    return lines;
  });
}

/** The cut for the clipboard; cells between the selected ones are null. */
export function subTable(table: TableBlock, cells: readonly CellAddress[]): Omit<TableBlock, "id" | "frame"> {
  const { id, frame, header, headerPosition, headerFontWeight, headerFontStyle, ...rest } = table;
  const span = (axis: 0 | 1): Line[] => {
    const indexes = cells.map((cell) => cell[axis]);
    return indexes.length > 0 ? between(Math.min(...indexes), Math.max(...indexes)).map((from) => ({ from })) : [];
  };
  const [rows, columns] = [span(0), span(1)];
  const selected = new Set(cells.map(String));
  const cellStyles = Object.fromEntries(Object.entries(table.cellStyles ?? {}).filter(([key]) => selected.has(key)));
  const cut = rebuild({ ...table, cellStyles }, rows, columns);
  const onlySelected = cut.cells.map((row, r) =>
    row.map((html, c) => (selected.has(`${rows[r]?.from},${columns[c]?.from}`) ? html : null)),
  );
  return { ...rest, ...cut, cells: onlySelected };
}

/** Room for one character of each column's largest font, and the padding; fractions of the slide's width. */
export function minColumnWidths(table: TableBlock, theme: ResolvedTheme): readonly number[] {
  const fontSize = table.fontSize ?? theme.styles.table.fontSize;
  const { padding = 0 } = withDefaults(table);
  return (table.sizes?.columns ?? []).map((_, column) => {
    const largest = Math.max(
      fontSize,
      ...table.cells.map((_cells, row) => cellStyle(table, [row, column])?.fontSize ?? 0),
    );
    return (0.85 * largest * BASE_FONT_SIZE * (1 + 2 * padding)) / REFERENCE_WIDTH;
  });
}

export function isHeaderCell(table: TableBlock, [row, column]: CellAddress): boolean {
  if (!table.header) return false;
  const position = table.headerPosition ?? "top";
  if (position === "bottom") return row === table.cells.length - 1;
  return (row === 0 && position !== "left") || (column === 0 && position !== "top");
}

/** Every other row below the header, beginning with the second. */
export function isAlternateRow(table: TableBlock, row: number): boolean {
  const hasHeaderRow = table.header && (table.headerPosition ?? "top") !== "left" && table.headerPosition !== "bottom";
  return table.alternateRows === true && (row - (hasHeaderRow ? 1 : 0)) % 2 === 1;
}
