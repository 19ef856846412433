/*
 * Writes a table block as a `p:graphicFrame` around `a:tbl`. `exportTable` sizes the columns and
 * rows, and `cellXml` writes each cell with its look fully spelled out, so the result doesn't lean
 * on a table style in the file. A look is built in layers, from the theme through the table and
 * the cell's band to the cell's own style, with later layers on top.
 */
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import {
  EMU_PER_POINT,
  emu,
  fill,
  graphicFrame,
  NO_FILL,
  outline,
  pixelSize,
  pixelsToPoints,
  solidFill,
} from "app/import-export/pptx-exporter/drawing";
import {
  accentsOf,
  anchorOf,
  fontPoints,
  paragraphsXml,
  type TextLook,
  textBody,
} from "app/import-export/pptx-exporter/text";
import { el, wrap } from "app/import-export/pptx-exporter/xml";
import { losesAccentInCell } from "app/text/styles/accents";
import { over } from "lib/collections";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { clamp } from "lib/number";
import { withDefaults } from "model/block/core";
import { cellStyle, isAlternateRow, isHeaderCell, soundTable } from "model/table/core";
import type { CellAddress, Color, ResolvedTheme, TableBlock } from "model/types";

type CellLook = TextLook & { readonly background: Color };

/** What a cell has by its place in the table. */
function bandLook(table: TableBlock, address: CellAddress, { styles: { table: style } }: ResolvedTheme): CellLook {
  // Header comes before alternation: a header cell in an alternate row looks like a header.
  if (isHeaderCell(table, address)) {
    return {
      background: table.headerBackground ?? style.headerBackgroundColor,
      textColor: table.headerTextColor ?? style.headerTextColor,
      fontWeight: table.headerFontWeight,
      fontStyle: table.headerFontStyle,
    };
  }
  return isAlternateRow(table, address[0])
    ? {
        background: table.alternateBackground ?? style.alternateRowBackgroundColor,
        textColor: table.alternateTextColor ?? style.alternateRowTextColor,
      }
    : { background: table.background ?? style.backgroundColor, textColor: table.textColor ?? style.color };
}

function cellLook(table: TableBlock, address: CellAddress, theme: ResolvedTheme): CellLook {
  const { fontFamily, fontSize } = theme.styles.table;
  const { cellFontStyle, ...own } = cellStyle(table, address) ?? {};
  // Lowest first: the theme's font, then the table's values, then those of the cell's band. The
  // cell's own style is laid over this last.
  const byPlace = over(over({ fontFamily, fontSize }, table), bandLook(table, address, theme));
  return over(byPlace, { ...own, fontStyle: cellFontStyle });
}

/** Some programs draw a table's translucent border at full strength. */
function laidOver(top: Color, ground: Color | undefined): Color {
  // Mixing needs an opaque ground that is known; otherwise the colour keeps its alpha. Black at
  // 0.25 over white gives 255 * 0.75 = 191.25, so 191 in each channel, now opaque.
  if (ground?.a !== 1) return top;
  const mixed = (channel: "r" | "g" | "b") => Math.round(top[channel] * top.a + ground[channel] * (1 - top.a));
  return { r: mixed("r"), g: mixed("g"), b: mixed("b"), a: 1 };
}

function cellXml(table: TableBlock, address: CellAddress, context: ExportContext): string {
  const { borders, borderWidth = 0, borderColor, padding = 0, opacity } = table;
  const own = cellLook(table, address, context.theme);
  // Where the accents would be lost on this background they are left off, and links and markers
  // take the colour of the cell's text.
  const isLost = losesAccentInCell(own.background, context.theme, context.accentless.includes(table.id));
  const look = isLost ? own : { ...own, ...accentsOf(context.theme) };
  // Padding is measured in font sizes: 0.5 at 12 points is 6 points on each side.
  const margin = clamp(padding, 0, 10) * fontPoints(look.fontSize) * EMU_PER_POINT;
  const cell = laidOver(look.background, context.ground);
  // The border lies on the cell and the cell on the slide, so the colours are mixed in that order.
  // The cell's fill below keeps its own alpha.
  const line = laidOver(borderColor ?? context.theme.styles.table.borderColor, cell);
  // Without borders the four sides are still written, with no paint, rather than left to a
  // default.
  const paint = borders && borderWidth ? solidFill(line, opacity) : NO_FILL;
  return wrap(
    "a:tc",
    textBody(el("a:bodyPr"), paragraphsXml(table.cells[address[0]]?.[address[1]], look, context), "a:txBody"),
    el(
      "a:tcPr",
      { marL: margin, marR: margin, marT: margin, marB: margin, anchor: anchorOf(look.verticalAlign) },
      ["a:lnL", "a:lnR", "a:lnT", "a:lnB"].map((side) => outline(pixelsToPoints(borderWidth), paint, side)),
      fill(look.background, undefined, opacity),
    ),
  );
}

export function exportTable(stored: TableBlock, context: ExportContext): string {
  const table = withDefaults(soundTable(stored));
  const { cells, sizes, frame, borderWidth = 0 } = table;
  const { width, height } = pixelSize(frame);
  // Stored sizes leave the borders out.
  const length = (share: number | undefined, side: number, even: number) =>
    Math.max(emu(share === undefined ? even : share * side + borderWidth), 0);
  // The first row decides the number of columns. Without a stored size a column gets an even part,
  // so three in a frame of 600 px are 200 px each; `length` keeps a negative result at 0.
  const columns = (cells[0] ?? []).map((_, column, all) =>
    el("a:gridCol", { w: length(sizes?.columns[column], REFERENCE_WIDTH, width / all.length) }),
  );
  const rows = cells.map((texts, row) =>
    el(
      "a:tr",
      { h: length(sizes?.rows[row], REFERENCE_HEIGHT, height / cells.length) },
      texts.map((_, column) => cellXml(table, [row, column], context)),
    ),
  );
  // Headers switched off count as no position, whatever `headerPosition` still holds.
  const position = table.header ? table.headerPosition : undefined;
  // These flags mark which cells are headers; their colours are already on the cells. "both" means
  // top and left, so it sets two flags.
  const headers = el("a:tblPr", {
    firstRow: position === "top" || position === "both" || undefined,
    firstCol: position === "left" || position === "both" || undefined,
    lastRow: position === "bottom" || undefined,
  });
  return graphicFrame("Table", frame, context, wrap("a:tbl", headers, wrap("a:tblGrid", columns), rows));
}
