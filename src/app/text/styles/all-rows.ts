// A style's larger letters would push a table's last rows off the slide. They are set smaller instead.
import { refitTable } from "app/data/table/own-sizes";
import { FAR_EDGE } from "app/data/table/resize";
import { inOwnLetters, inSmallerLetters } from "app/editor/operations/letter-sizes";
import type { ResolvedTheme, TableBlock } from "model/types";

export function withAllRows(table: TableBlock, before: ResolvedTheme, after: ResolvedTheme): TableBlock {
  const lowest = Math.max(FAR_EDGE, table.frame.yEnd);
  const fits = (sized: TableBlock) =>
    refitTable(table, sized, { theme: after, themeBefore: before }).frame.yEnd < lowest + 1e-6;
  return inSmallerLetters(table, after).find(fits) ?? inOwnLetters(table);
}
