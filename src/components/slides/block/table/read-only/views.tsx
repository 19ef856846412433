import { contentId } from "components/slides/block/common";
import type { LinkContext } from "components/slides/block/links";
import { RichText } from "components/slides/block/rich-text";
import { cellBoxStyle, cellContentStyle, tableStyle } from "components/slides/block/table/read-only/styles";
import type { BlockViewProps } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { toCss } from "lib/color";
import { isAlternateRow, isHeaderCell, maxTableSize } from "model/table/core";
import type { CellAddress, RichTextHtml } from "model/types";
import type { Attributes, Children, Ref, Style, View } from "views";
import "./styles.css";

export interface TableCell {
  readonly address: CellAddress;
  readonly html: RichTextHtml;
  readonly header: boolean;
  /** Of the cell's content. */
  readonly style: Style;
}

type TableProps = BlockViewProps<"table"> & {
  readonly cell: (cell: TableCell) => Children;
  readonly className?: string;
  readonly ref?: Ref<HTMLTableElement>;
};

/** Keeps the height of one line. */
const EMPTY_CELL = "<p><br></p>" as RichTextHtml;

const upTo = (count: number) => Array.from({ length: Math.min(count, maxTableSize) }, (_, index) => index);

const Row: View<{ table: TableProps; row: number }> = ({ table, row }) => {
  const { block, cell } = table;
  const alternate = isAlternateRow(block, row);
  // The grid places the cells one after another, so every row has as many as there are tracks.
  const count = block.sizes?.columns.length ?? block.cells[row]?.length ?? 0;
  return (
    <tr
      className={alternate ? "table-alternate-row" : undefined}
      style={{ color: alternate ? toCss(block.alternateTextColor) : undefined }}
    >
      {upTo(count).map((column) => {
        const address: CellAddress = [row, column];
        const header = isHeaderCell(block, address);
        const Box = header ? "th" : "td";
        return (
          <Box key={`${column + 1}/${count}`} style={cellBoxStyle(table, address)}>
            {cell({
              address,
              header,
              html: block.cells[row]?.[column] || EMPTY_CELL,
              style: cellContentStyle(table, address),
            })}
          </Box>
        );
      })}
    </tr>
  );
};

/** The table, with whatever the caller puts into its cells. */
export const Table: View<TableProps> = (props) => {
  const { block, className, ref } = props;
  const count = block.cells.length;
  return (
    <table
      ref={ref}
      id={contentId(props)}
      className={classes(
        "table block",
        className,
        block.borders && "with-borders",
        !block.sizes && "table-auto-layout",
      )}
      style={tableStyle(props)}
    >
      <tbody>
        {upTo(count).map((row) => (
          <Row key={`${row + 1}/${count}`} table={props} row={row} />
        ))}
      </tbody>
    </table>
  );
};

export const CellContent: View<
  Omit<Attributes<HTMLDivElement>, "children"> & { html: RichTextHtml; context?: LinkContext }
> = ({ className, ...rest }) => <RichText {...rest} className={classes("ql-editor table-cell-content", className)} />;

/** A table block where nobody edits. */
export const ReadOnlyTable: View<BlockViewProps<"table">> = (props) => (
  <Table {...props} cell={({ html, style }) => <CellContent html={html} style={style} context={props} />} />
);
