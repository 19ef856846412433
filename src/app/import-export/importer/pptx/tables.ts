/*
 * Converts a graphic frame into a table block, or into a note when it holds something else or a
 * table that doesn't fit the model. `graphicFrameToBlocks` picks the path by the kind of data, and
 * `tableToBlocks` puts the block together from the grid, the cells and the named table style. The
 * model has one padding, one border colour and one font size for a whole table, so single cells
 * stand in for all of them where the file is more detailed. Attributes are layered by spread
 * order: fixed values, then the table style, then the border found on a cell.
 */
import { readColor, type ThemeColors, TRANSPARENT } from "app/import-export/importer/pptx/colors";
import { typefaceToFont } from "app/import-export/importer/pptx/fonts";
import { boxOf, emuToPixels, pointsToBaseSize, shapeGeometry } from "app/import-export/importer/pptx/geometry";
import { readOptionalPart, relatedPath } from "app/import-export/importer/pptx/package";
import { parseFill } from "app/import-export/importer/pptx/paint";
import { textToHtml } from "app/import-export/importer/pptx/rich-text";
import { textAlignOf, verticalAlignOf } from "app/import-export/importer/pptx/text";
import { parseTextBody } from "app/import-export/importer/pptx/text-body";
import type { ImportContext, ImportedBlock } from "app/import-export/importer/pptx/types";
import { unsupportedElement } from "app/import-export/importer/pptx/unsupported";
import {
  attribute,
  child,
  children,
  firstOf,
  flag,
  integer,
  type MaybeElement,
} from "app/import-export/importer/pptx/xml";
import { normalize } from "lib/geometry";
import { clamp } from "lib/number";
import { makeBlock } from "model/block/make";
import { BASE_FONT_SIZE } from "model/slide-size";
import { maxTableSize } from "model/table/core";
import type { CellStyle, Color, TableBlock } from "model/types";

/** Base sizes; the runs have theirs in em of it. */
const FONT_SIZE = 0.5;
/**
 * In multiples of the table's font size, like the result of `paddingOf`.
 */
const NARROW_PADDING = 0.5;
/**
 * Which section of a table style colours the header. With a header on both sides the first row
 * decides.
 */
const HEADER_SECTIONS = { top: "firstRow", both: "firstRow", left: "firstCol", bottom: "lastRow" };

function headerPositionOf(properties: MaybeElement): TableBlock["headerPosition"] {
  // The model can't hold every combination: first and last row together give "top", first column
  // and last row give "left". The last row counts when it stands alone.
  const [top, left, bottom] = ["firstRow", "firstCol", "lastRow"].map((name) => flag(properties, name));
  if (top) return left ? "both" : "top";
  return left ? "left" : bottom ? "bottom" : undefined;
}

function styleBorderColor(style: MaybeElement, colors: ThemeColors): Color | undefined {
  const borders = child(style, "wholeTbl", "tcStyle", "tcBdr");
  // One colour has to do for all borders, so the first side that has one decides. Within a side, a
  // line's own fill goes before its reference to the theme.
  return firstOf(["bottom", "top", "left", "right"], (side) =>
    readColor(child(borders, side, "ln", "solidFill") ?? child(borders, side, "lnRef"), colors),
  );
}

/** A style that the file names and doesn't hold leaves the colours to the presentation's own style. */
function styleAttributes(properties: MaybeElement, context: ImportContext): Partial<TableBlock> {
  const { pptx, colors, presentationPath } = context;
  const styleId = child(properties, "tableStyleId")?.textContent;
  // Without a style the table is plain, and this is said outright so that no header, stripes or
  // ground are left to defaults.
  if (!styleId) return { header: false, alternateRows: false, background: TRANSPARENT };
  const headerPosition = headerPositionOf(properties);
  const alternateRows = flag(properties, "bandRow") ?? false;
  const layout = { header: headerPosition !== undefined, headerPosition, alternateRows };
  // Table styles belong to the whole file, so the relationship is looked up from the
  // presentation's part and not from the slide's.
  const styles = readOptionalPart(pptx, relatedPath(pptx, presentationPath, "tableStyles"));
  const style = children(styles, "tblStyle").find((held) => attribute(held, "styleId") === styleId);
  if (!style) return layout;
  const fillOf = (section: string) => parseFill(child(style, section, "tcStyle", "fill"), colors)?.color;
  const ground = readColor(child(style, "tblBg", "fillRef"), colors) ?? fillOf("wholeTbl") ?? TRANSPARENT;
  const band = fillOf("band1H") ?? ground;
  // Without a header the first row's colours are still read, while `header` stays false.
  const header = HEADER_SECTIONS[headerPosition ?? "top"];
  const headerText = child(style, header, "tcTxStyle");
  const textColor = readColor(child(style, "wholeTbl", "tcTxStyle"), colors) ?? colors.get("tx1");
  // With stripes on, the band is the background and the ground the alternate: a grey `band1H` on
  // white gives grey, then white. With stripes off the two change places, so that the ground is
  // the background. A style without a band uses the ground for both.
  return {
    ...layout,
    background: alternateRows ? band : ground,
    alternateBackground: alternateRows ? ground : band,
    headerBackground: fillOf(header) ?? ground,
    headerTextColor: readColor(headerText, colors) ?? textColor,
    headerFontWeight: attribute(headerText, "b") === "on" ? 700 : undefined,
    textColor,
    alternateTextColor: textColor,
    borderColor: styleBorderColor(style, colors),
  };
}

/**
 * `cell` is undefined where a row has fewer cells than the grid has columns; that gives empty
 * text.
 */
function readCell(
  cell: MaybeElement,
  context: ImportContext,
): { readonly html: TableBlock["cells"][0][0]; readonly style: CellStyle } {
  const { colors, typefaces, slideSize } = context;
  const properties = child(cell, "tcPr");
  const text = cell && parseTextBody(cell, context);
  // Turns the table's font size back into hundredths of a point, the unit of the runs' sizes. If
  // one such unit were 0.00025 base sizes, 0.5 / 0.00025 = 2000, or 20 points, and a run of 4000
  // would be twice the table's size.
  const around = {
    size: FONT_SIZE / pointsToBaseSize(1, slideSize),
    color: colors.get("tx1"),
    typeface: typefaces.minor,
  };
  const [textAlign, verticalAlign] = [text && textAlignOf(text), verticalAlignOf(attribute(properties, "anchor"))];
  const background = parseFill(properties, colors)?.color;
  // Left and top are left out as the usual case, and justified text is treated like left. A cell
  // with nothing special thus has an empty style, which `tableToBlocks` drops.
  return {
    html: text ? textToHtml(text, context, around) : "",
    style: {
      ...(background && { background }),
      ...((textAlign === "center" || textAlign === "right") && { textAlign }),
      ...(verticalAlign !== "top" && { verticalAlign }),
    },
  };
}

/** One for all sides of all cells; never less than a new table's, which suits the narrow margins that most files leave unsaid. */
function paddingOf(cell: MaybeElement, { slideSize }: ImportContext): number {
  // An unsaid margin counts as 0 and so becomes the least: the result can exceed `NARROW_PADDING`
  // only when all four are given.
  const margins = ["marL", "marR", "marT", "marB"].map((side) => integer(child(cell, "tcPr"), side) ?? 0);
  // With a font of 20 pixels, a least margin of 30 gives 1.5, while one of 5 gives 0.25 and is
  // raised to 0.5.
  return Math.max(NARROW_PADDING, emuToPixels(Math.min(...margins), slideSize) / (FONT_SIZE * BASE_FONT_SIZE));
}

/** Merged cells come apart: the first keeps the text. */
function tableToBlocks(element: Element, table: MaybeElement, context: ImportContext): readonly ImportedBlock[] {
  const { colors, slideSize, typefaces, fonts } = context;
  const [columns, rows] = [children(child(table, "tblGrid"), "gridCol"), children(table, "tr")];
  const box = boxOf(element, context);
  // A table without rows or columns, or with more than the model allows, becomes a note as a whole
  // and isn't cut down.
  const fits = [columns, rows].every(({ length }) => length > 0 && length <= maxTableSize);
  if (!box || !fits) return unsupportedElement(element, context, "other");
  // The grid sets the width of each row: missing cells are filled in as empty, surplus ones
  // dropped. Cells covered by a merge still have their own `tc` in the file, so positions match
  // the columns.
  const cells = rows.map((row) => columns.map((_, column) => readCell(children(row, "tc")[column], context)));
  // Keys count from zero, row first: "1,2" is the third cell of the second row.
  const styles = cells.flatMap((line, row) => line.map(({ style }, column) => [`${row},${column}`, style] as const));
  const lastCell = child(children(rows.at(-1), "tc").at(-1), "tcPr");
  // The last cell of the last row speaks for the table. Without a solid edge there, `borders` is
  // off, even if the table style has a border colour.
  const borderColor = firstOf(["lnL", "lnR", "lnT", "lnB"], (edge) =>
    readColor(child(lastCell, edge, "solidFill"), colors),
  );
  const { frame, rotation } = shapeGeometry(box, slideSize);
  // Sizes are shares of the slide: a column of 2286000 on a slide 9144000 wide gives 0.25, and a
  // missing width gives 0. The cell's border colour must come after the spread of
  // `styleAttributes` to win over the style's, and is spread in only when found, so as not to
  // erase that one.
  const block = makeBlock(context.newId(), {
    type: "table",
    sizes: {
      columns: columns.map((column) => clamp((integer(column, "w") ?? 0) / slideSize.cx, 0, 1)),
      rows: rows.map((row) => clamp((integer(row, "h") ?? 0) / slideSize.cy, 0, 1)),
    },
    cells: cells.map((line) => line.map(({ html }) => html)),
    cellStyles: Object.fromEntries(styles.filter(([, style]) => Object.keys(style).length > 0)),
    fontSize: FONT_SIZE,
    padding: paddingOf(children(rows[0], "tc")[0], context),
    fontFamily: typefaceToFont(typefaces.minor ?? "", fonts),
    ...styleAttributes(child(table, "tblPr"), context),
    borders: borderColor !== undefined,
    ...(borderColor && { borderColor }),
    frame: normalize(frame),
    rotation,
  });
  return [{ block }];
}

/** A table, or the note for a chart and the like. */
export function graphicFrameToBlocks(element: Element, context: ImportContext): readonly ImportedBlock[] {
  const data = child(element, "graphic", "graphicData");
  // The last segment of the URI names the kind. If the data or its URI is missing, the kind is
  // undefined and the frame becomes a note of kind "other".
  const kind = attribute(data, "uri")?.split("/").at(-1);
  if (kind === "table") return tableToBlocks(element, child(data, "tbl"), context);
  if (kind === "chart" || kind === "chartex") return unsupportedElement(element, context, "chart");
  return unsupportedElement(element, context, kind === "diagram" ? "diagram" : "other");
}
