import { sizesOf, withSizes } from "app/data/table/resize";
import { element, offScreen } from "app/slides/block/dom";
import { cssValue, px } from "lib/css";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH, rectWidth } from "lib/geometry";
import { withDefaults } from "model/block/core";
import { sanitizeRichHtml } from "model/rich-html";
import { BASE_FONT_SIZE } from "model/slide-size";
import { cellStyle, dimensions, isHeaderCell, soundTable } from "model/table/core";
import { textStyleToCss } from "model/theme/core";
import type { CellAddress, ResolvedTheme, TableBlock } from "model/types";

export function cellElement(table: TableBlock, address: CellAddress): HTMLElement {
  const [row, column] = address;
  const own = cellStyle(table, address) ?? {};
  const header = isHeaderCell(table, address) ? table : undefined;
  const width = table.sizes?.columns[column] ?? rectWidth(table.frame) / dimensions(table.cells).columns;
  const cell = element("div", "rich-text ql-editor table-cell-content", {
    height: "auto",
    // As it is drawn, so that a word may be wider than its line.
    alignItems: "flex-start",
    width: px(width * REFERENCE_WIDTH),
    padding: cssValue("padding", table.padding),
    fontSize: own.fontSize && px(own.fontSize * BASE_FONT_SIZE),
    fontWeight: own.fontWeight ?? header?.headerFontWeight,
    fontStyle: own.cellFontStyle ?? header?.headerFontStyle,
  });
  cell.innerHTML = sanitizeRichHtml(table.cells[row]?.[column] || "<p><br></p>");
  return cell;
}

/** What the content of rows needs at the present column widths, in fractions of the slide; measures in the page. */
export function measureRows(stored: TableBlock, theme: ResolvedTheme, only?: readonly number[]): readonly number[] {
  const table = withDefaults(soundTable(stored));
  const rows = table.cells.map((cells, row) =>
    only?.includes(row) === false ? [] : cells.map((_, column) => cellElement(table, [row, column])),
  );
  const content = element("div", "table block", textStyleToCss(table), ...rows.flat());
  return offScreen(theme, content, () =>
    rows.map((cells) => Math.max(0, ...cells.map((cell) => cell.getBoundingClientRect().height)) / REFERENCE_HEIGHT),
  );
}

/** Rows grow to what their content needs, and the table with them. */
export function withRoomForText(table: TableBlock, theme: ResolvedTheme, only?: readonly number[]): TableBlock {
  const needs = measureRows(table, theme, only);
  return withSizes(table, { rows: sizesOf(table).rows.map((height, row) => Math.max(height, needs[row] ?? 0)) });
}
