import { cellElement } from "app/data/table/dom";
import { refitRows } from "app/data/table/own-sizes";
import { sizesOf, withSizes } from "app/data/table/resize";
import { element, offScreen } from "app/slides/block/dom";
import { REFERENCE_WIDTH } from "lib/geometry";
import { sum } from "lib/number";
import { withDefaults } from "model/block/core";
import { soundTable } from "model/table/core";
import { fitSizes } from "model/table/widths";
import { textStyleToCss } from "model/theme/core";
import type { ResolvedTheme, TableBlock } from "model/types";

/** What the longest word of each column needs, in fractions of the slide; measures in the page. */
function measureWords(stored: TableBlock, theme: ResolvedTheme): readonly number[] {
  const table = withDefaults(soundTable(stored));
  const columns = sizesOf(table).columns.map((_, column) =>
    table.cells.map((_cells, row) => {
      const cell = cellElement(table, [row, column]);
      Object.assign(cell.style, { width: "min-content", overflowWrap: "normal", wordBreak: "normal" });
      // Telephone numbers and dates stay whole, too.
      cell.innerHTML = cell.innerHTML.replace(/-(?=[^<>]*(<|$))/g, "-\u2060");
      return cell;
    }),
  );
  const content = element("div", "table block", textStyleToCss(table), ...columns.flat());
  return offScreen(theme, content, () =>
    columns.map((cells) => Math.max(...cells.map((cell) => cell.getBoundingClientRect().width)) / REFERENCE_WIDTH),
  );
}

/** Columns with room to spare give some to those in which a word would come apart. */
export function withWholeWords(table: TableBlock, theme: ResolvedTheme): TableBlock {
  const { columns } = sizesOf(table);
  const [needs, total] = [measureWords(table, theme), sum(columns)];
  const isBroken = columns.some((width, column) => width < (needs[column] ?? 0));
  if (!isBroken || sum(needs) > total) return table;
  const whole = refitRows(table, withSizes(table, { columns: fitSizes(columns, needs, total) }), { theme });
  // In narrower columns the others may need more lines than the slide has room for.
  return whole.frame.yEnd > table.frame.yEnd ? table : whole;
}
