// A table's frame is as large as its columns and rows with their borders, and none of those smaller than its content.

import type { Handle } from "app/editor/canvas/interaction";
import { isEqual } from "lib/equal";
import { center, move, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth, roundTo } from "lib/geometry";
import { sum } from "lib/number";
import {
  type Axis,
  bordersExtent,
  dimensions,
  insertLines,
  minColumnWidths,
  soundTable,
  type TableBorder,
  tableExtent,
} from "model/table/core";
import { FAR_EDGE, farthestRight, fitSizes } from "model/table/widths";
import type { EdgeRect, ResolvedTheme, TableBlock } from "model/types";

export interface Resize {
  /** Asked for; it becomes larger when the content needs it. */
  readonly frame: EdgeRect;
  /** {}: nothing was dragged, the top left corner stays. */
  readonly handle: Handle;
  readonly fromCenter?: boolean;
}

/** A frame of this size, held where the handle isn't. */
export function resizedFrame(previous: EdgeRect, resize: Resize, width: number, height: number): EdgeRect {
  const { frame, handle, fromCenter } = resize;
  const [x, y] = center(previous);
  const left = handle.x === "xStart" ? frame.xEnd - width : frame.xStart;
  const top = handle.y === "yStart" ? frame.yEnd - height : frame.yStart;
  const [xStart, yStart] = fromCenter ? [x - width / 2, y - height / 2] : [left, top];
  return { xStart, xEnd: xStart + width, yStart, yEnd: yStart + height };
}

/** A table that was laid out by its frame alone has even lines. */
export function sizesOf(table: TableBlock): NonNullable<TableBlock["sizes"]> {
  const { sizes, cells, frame } = soundTable(table);
  const even = (length: number, total: number) => Array.from({ length }, () => total / length);
  const { rows, columns } = dimensions(cells);
  return sizes ?? { columns: even(columns, rectWidth(frame)), rows: even(rows, rectHeight(frame)) };
}

/** Same frame; no column narrower than its text. */
export function fitColumnsToMinimums(table: TableBlock, theme: ResolvedTheme): TableBlock {
  const sizes = sizesOf(table);
  const room = table.frame.xEnd - table.frame.xStart - bordersExtent(table, sizes.columns.length) / REFERENCE_WIDTH;
  const columns = fitSizes(sizes.columns, minColumnWidths({ ...table, sizes }, theme), room);
  return { ...soundTable(table), sizes: { ...sizes, columns } };
}

export function resizeTable(
  table: TableBlock,
  resize: Resize & { readonly theme: ResolvedTheme; readonly minRowHeights: readonly number[] },
): TableBlock {
  const { frame, theme, minRowHeights } = resize;
  const sizes = sizesOf(fitColumnsToMinimums({ ...table, sizes: sizesOf(table), frame }, theme));
  const rowBorders = bordersExtent(table, sizes.rows.length) / REFERENCE_HEIGHT;
  const rows = fitSizes(sizes.rows, minRowHeights, frame.yEnd - frame.yStart - rowBorders);
  const width = sum(sizes.columns) + bordersExtent(table, sizes.columns.length) / REFERENCE_WIDTH;
  return {
    ...soundTable(table),
    sizes: { ...sizes, rows },
    frame: resizedFrame(table.frame, resize, width, sum(rows) + rowBorders),
  };
}

/** With these sizes and the frame that they take; the top left corner stays. */
export function withSizes(table: TableBlock, changes: Partial<TableBlock["sizes"]>): TableBlock {
  const sized = { ...soundTable(table), sizes: { ...sizesOf(table), ...changes } };
  const [width, height] = tableExtent(sized);
  const { frame } = table;
  const fitted = resizedFrame(frame, { frame, handle: {} }, width / REFERENCE_WIDTH, height / REFERENCE_HEIGHT);
  return { ...sized, frame: isEqual(roundTo(fitted, 7), roundTo(frame, 7)) ? frame : fitted };
}

/**
 * `way` is a fraction of the slide. A first line takes up the move of its outer edge, which stops inside the slide.
 * Two columns trade their room; behind a row or the last column the table's edge follows.
 */
export function dragBorder(
  table: TableBlock,
  { axis, index }: TableBorder,
  way: number,
  minimums: readonly number[],
): TableBlock {
  const sizes = [...sizesOf(table)[`${axis}s`]];
  const slack = (at: number) => (sizes[at] ?? 0) - (minimums[at] ?? 0);
  const grow = (at: number, by: number) => sizes.splice(at, 1, (sizes[at] ?? 0) + by);
  const isColumn = axis === "column";
  if (index < 0) {
    const start = isColumn ? table.frame.xStart : table.frame.yStart;
    const margin = bordersExtent(table, 0) / (isColumn ? REFERENCE_WIDTH : REFERENCE_HEIGHT);
    const moved = Math.min(Math.max(way, Math.min(0, margin - start)), slack(0));
    grow(0, -moved);
    const frame = move(table.frame, isColumn ? [moved, 0] : [0, moved]);
    return withSizes({ ...table, frame }, { [`${axis}s`]: sizes });
  }
  if (index >= sizes.length) return table;
  const trades = isColumn && index + 1 < sizes.length;
  const moved = Math.max(-slack(index), trades ? Math.min(way, slack(index + 1)) : way);
  grow(index, moved);
  if (trades) grow(index + 1, -moved);
  return withSizes(table, { [`${axis}s`]: sizes });
}

/**
 * Each as large as most are, and no larger than the one before. `ownHeights`: of the rows. One that has grown with its
 * words is no measure for an empty one.
 */
export function withNewLines(
  table: TableBlock,
  axis: Axis,
  at: number,
  count = 1,
  ownHeights = sizesOf(table).rows,
): TableBlock {
  const added = insertLines(table, axis, at, count);
  const sizes = (axis === "row" ? ownHeights : sizesOf(table).columns).toSorted((one, other) => one - other);
  const usual = sizes[Math.floor((sizes.length - 1) / 2)] ?? 0;
  const isNew = (line: number) => line >= at && line < at + count;
  const lines = sizesOf(added)[`${axis}s`].map((size, line) => (isNew(line) ? Math.min(size, usual) : size));
  return withSizes(added, { [`${axis}s`]: lines });
}

/** It grows with its lines while the slide has room, and then they share what there is. */
export function keptOnSlide(before: EdgeRect, table: TableBlock, lowest = FAR_EDGE): TableBlock {
  const end = (edge: "xEnd" | "yEnd", far: number) => Math.min(table.frame[edge], Math.max(before[edge], far));
  const frame = { ...table.frame, xEnd: end("xEnd", farthestRight(before.xStart)), yEnd: end("yEnd", lowest) };
  return isEqual(frame, table.frame) ? table : { ...table, frame };
}
