/*
 * Works out the inline styles of a table that is only read: of the table, of each cell's box and
 * of the content inside it. All is computed from the props, with no state kept. A fill is looked
 * up in the block first and in the theme second, and the result also decides how far solid cells
 * overlap and whether accents would be lost on them. Sizes stored as fractions are multiplied by
 * the slide's size, border widths by its scale.
 */
import { losesAccentInCell } from "app/text/styles/accents";
import type { BlockViewProps } from "components/slides/block/types";
import { toCss } from "lib/color";
import { cssValue, px } from "lib/css";
import { slideHeight } from "model/slide-size";
import { cellStyle, isAlternateRow, isHeaderCell, minColumnWidths } from "model/table/core";
import { textStyleToCss } from "model/theme/core";
import type { CellAddress, Color, ResolvedTheme, TableBlock } from "model/types";
import type { Style } from "views";

type TableProps = BlockViewProps<"table">;

/**
 * Serves both directions: cellContentStyle looks up the horizontal alignment for alignItems and
 * the vertical one for justifyContent. A value not listed gives undefined and sets nothing.
 */
const FLEX_ALIGN: Readonly<Record<string, string>> = {
  left: "flex-start",
  top: "flex-start",
  center: "center",
  right: "flex-end",
  bottom: "flex-end",
};

/**
 * A missing or unreadable width counts as 0, so no NaN reaches the sums in gridTracks.
 */
const borderWidth = ({ block, scale }: TableProps) => (Number(block.borderWidth) || 0) * scale;

/** A table of n columns has n + 1 borders: the first column holds two. */
function gridTracks(props: TableProps, columns: readonly number[]): string {
  const minimums = minColumnWidths(props.block, props.theme);
  // Width and minimum are fractions of the slide's width. With 0.25, a minimum of 0.1, a slide of
  // 960 px and borders of 2 px, the first column gets 240 + 4 = 244 px and a later one 242 px.
  const track = (width: number, column: number) =>
    Math.max(Number(width) || 0, minimums[column] ?? 0) * props.slideWidth +
    borderWidth(props) * (column === 0 ? 2 : 1);
  return columns.map(track).map(px).join(" ");
}

export function tableStyle(props: TableProps): Style {
  const { block, width, height } = props;
  const text = { ...textStyleToCss({ ...block, color: block.textColor }), opacity: block.opacity };
  // Without stored sizes the table fills its frame; with them the columns set the width and the
  // frame's is ignored.
  if (!block.sizes) return { ...text, width, height };
  return {
    ...text,
    display: "grid",
    width: "max-content",
    gridTemplateColumns: gridTracks(props, block.sizes.columns),
  };
}

/**
 * A ratio to the table's size: 24 in a table of 16 gives 1.5. The 1 at the end avoids a division
 * by 0, and undefined leaves the cell at the inherited size.
 */
function relativeFontSize(own: number | undefined, table: TableBlock, theme: ResolvedTheme): string | undefined {
  return own === undefined
    ? undefined
    : cssValue("font-size", own / ((table.fontSize ?? theme.styles.table.fontSize) || 1));
}

function themeFill({ block, theme: { styles } }: TableProps, address: CellAddress): Color {
  if (isHeaderCell(block, address)) return styles.table.headerBackgroundColor;
  return isAlternateRow(block, address[0]) ? styles.table.alternateRowBackgroundColor : styles.table.backgroundColor;
}

/**
 * The cell's own fill wins, then the header's or the row's band. A header cell without one doesn't
 * fall back to the band but gives undefined, and themeFill answers for it.
 */
function ownFill({ block }: TableProps, address: CellAddress): Color | undefined {
  const band = isAlternateRow(block, address[0]) ? block.alternateBackground : block.background;
  return cellStyle(block, address)?.background ?? (isHeaderCell(block, address) ? block.headerBackground : band);
}

export function isAccentless(props: TableProps, address: CellAddress): boolean {
  const { block, theme, accentless = [] } = props;
  return losesAccentInCell(ownFill(props, address) ?? themeFill(props, address), theme, accentless.includes(block.id));
}

/** How far a solid cell lies under its borders, and under solid cells to its left and below: under others it would show. */
function seamOf(props: TableProps, [row, column]: CellAddress): string | undefined {
  const { block } = props;
  const isSolid = (address: CellAddress) => (ownFill(props, address) ?? themeFill(props, address)).a === 1;
  // Visible borders need no overlap, and a fill that is partly transparent would show darker where
  // two cells overlap.
  if (block.borders || !isSolid([row, column])) return undefined;
  const [isLastRow, isFirstColumn] = [row === block.cells.length - 1, column === 0];
  // Top, right, bottom, left, in border widths. The top left cell with a solid one below gives 1,
  // 1, 2, 1, which borders of 2 px turn into -2, -2, -4 and -2 px. The check for the last row
  // keeps isSolid from asking about a row that doesn't exist.
  const sides = [
    row === 0 ? 1 : 0,
    1,
    !isLastRow && isSolid([row + 1, column]) ? 2 : 1,
    isFirstColumn || isSolid([row, column - 1]) ? 1 : 0,
  ];
  return sides.map((side) => px(-side * borderWidth(props))).join(" ");
}

/** Of the "td" or "th". What is absent here comes from the theme's rules. */
export function cellBoxStyle(props: TableProps, address: CellAddress): Style {
  const { block, theme } = props;
  const own = cellStyle(block, address) ?? {};
  const header = isHeaderCell(block, address);
  const fill = ownFill(props, address);
  const seam = { "--seam": seamOf(props, address) } as Style;
  // Hidden borders turn transparent but keep their width, so switching them on or off doesn't move
  // the content.
  return {
    ...seam,
    backgroundColor: toCss(fill),
    borderColor: block.borders ? toCss(block.borderColor) : "transparent",
    borderWidth: px(borderWidth(props)),
    color: toCss(own.textColor),
    fontWeight: cssValue("font-weight", own.fontWeight ?? (header ? block.headerFontWeight : undefined)),
    fontStyle: cssValue("font-style", own.cellFontStyle ?? (header ? block.headerFontStyle : undefined)),
    fontSize: relativeFontSize(own.fontSize, block, theme),
  };
}

export function cellContentStyle({ block, slideWidth }: TableProps, address: CellAddress): Style {
  const own = cellStyle(block, address) ?? {};
  const textAlign = own.textAlign ?? block.textAlign ?? "left";
  // A fraction of the slide's height: 0.1 of 540 px gives 54. It is set as a minimum, so longer
  // content can still stretch the row.
  const rowHeight = block.sizes?.rows[address[0]];
  return {
    padding: cssValue("padding", block.padding),
    minHeight: rowHeight === undefined ? undefined : (Number(rowHeight) || 0) * slideHeight(slideWidth),
    color: toCss(own.textColor ?? (isHeaderCell(block, address) ? block.headerTextColor : undefined)),
    textAlign: cssValue("text-align", textAlign) as Style["textAlign"],
    alignItems: FLEX_ALIGN[textAlign],
    justifyContent: FLEX_ALIGN[own.verticalAlign ?? block.verticalAlign ?? "top"],
  };
}
