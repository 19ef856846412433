// A style's larger letters would push a table's last rows off the slide, or over its footer. They are set smaller instead.
import { footBelow } from "app/data/table/foot";
import { refitTable } from "app/data/table/own-sizes";
import { inOwnLetters, inSmallerLetters } from "app/editor/operations/letter-sizes";
import { TINY } from "app/editor/operations/making-way";
import { FAR_EDGE } from "model/table/widths";
import type { ResolvedSlide, ResolvedTheme, TableBlock } from "model/types";

export function withAllRows(table: TableBlock, before: ResolvedSlide, after: ResolvedTheme): TableBlock {
  const endsAbove = (foot: number) => (sized: TableBlock) =>
    refitTable(table, sized, { theme: after, themeBefore: before.theme }).frame.yEnd <
    Math.max(foot, table.frame.yEnd) + TINY;
  const sizes = inSmallerLetters(table, after);
  return (
    sizes.find(endsAbove(footBelow(table.frame, before))) ?? sizes.find(endsAbove(FAR_EDGE)) ?? inOwnLetters(table)
  );
}
