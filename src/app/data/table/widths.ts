// A table that is made wider or narrower: rows that had grown with their words give back what those no longer need.
import { measureRows } from "app/data/table/dom";
import { refitRows } from "app/data/table/own-sizes";
import { dragBorder, fitColumnsToMinimums, type Resize, resizedFrame, sizesOf } from "app/data/table/resize";
import { type Point, rectHeight, rectWidth } from "lib/geometry";
import { minColumnWidths, type TableBorder } from "model/table/core";
import type { ResolvedTheme, TableBlock } from "model/types";

/** Nobody has asked for a height. */
export function resizeWidth(table: TableBlock, resize: Resize, theme: ResolvedTheme): TableBlock {
  const wide = refitRows(table, fitColumnsToMinimums({ ...table, frame: resize.frame }, theme), { theme });
  return { ...wide, frame: resizedFrame(table.frame, resize, rectWidth(wide.frame), rectHeight(wide.frame)) };
}

/** A step of the gesture "table-border". */
export function borderStep(table: TableBlock, border: TableBorder, way: Point, theme: ResolvedTheme): TableBlock {
  if (border.axis === "row")
    return dragBorder(table, border, way[1], measureRows(table, theme, [Math.max(0, border.index)]));
  const minimums = minColumnWidths({ ...table, sizes: sizesOf(table) }, theme);
  return refitRows(table, dragBorder(table, border, way[0], minimums), { theme, grows: true });
}
