/*
 * Draws a table as rows of cells with rich text in them, styled by the functions of the
 * neighbouring styles module. The block goes through soundTable once at the top, and rows, cells
 * and styles all work on that result. Rows are compared by the data they are drawn from, since the
 * table hands them a new props object at each rendering.
 */
import { contentId } from "components/slides/block/common";
import { RichText } from "components/slides/block/rich-text";
import {
  cellBoxStyle,
  cellContentStyle,
  isAccentless,
  tableStyle,
} from "components/slides/block/table/read-only/styles";
import type { BlockViewProps } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { toCss } from "lib/color";
import { isEqual } from "lib/equal";
import { isAlternateRow, isHeaderCell, soundTable } from "model/table/core";
import type { CellAddress, RichTextHtml } from "model/types";
import { memo } from "react";
import type { View } from "views";
import "./styles.css";

type TableProps = BlockViewProps<"table">;

/** Keeps the height of one line. */
const EMPTY_CELL = "<p><br></p>" as RichTextHtml;

/**
 * A row gets the whole table, because its cells' styles also depend on neighbouring rows; `row`
 * counts from 0.
 */
interface RowProps {
  readonly table: TableProps;
  readonly row: number;
}

const Cells: View<RowProps> = ({ table, row }) => {
  const { block } = table;
  const alternate = isAlternateRow(block, row);
  return (
    <tr
      className={alternate ? "table-alternate-row" : undefined}
      style={{ color: alternate ? toCss(block.alternateTextColor) : undefined }}
    >
      {block.cells[row]?.map((html, column) => {
        // The address leads to the cell's tag, accent and styles, so it must match the position in
        // `block.cells`.
        const address: CellAddress = [row, column];
        const Box = isHeaderCell(block, address) ? "th" : "td";
        return (
          <Box
            key={column}
            className={isAccentless(table, address) ? "without-accent" : undefined}
            style={cellBoxStyle(table, address)}
          >
            <RichText
              className="ql-editor table-cell-content"
              html={html || EMPTY_CELL}
              style={cellContentStyle(table, address)}
              context={table}
            />
          </Box>
        );
      })}
    </tr>
  );
};

/** All that a row is drawn from, so that words typed into one cell draw one row anew. */
function drawnFrom({ table: { block, width: _width, height: _height, ...context }, row }: RowProps) {
  // What is taken out here doesn't cause a new drawing: the frame, width and height concern only
  // the table element. Whatever a cell's style newly reads must stay in `look` or `context`, or be
  // added to the list below.
  const { cells, sizes, frame: _frame, ...look } = block;
  // The number of rows counts because the last row's seam differs: a row added below must redraw
  // the one that was last.
  return [cells[row], cells.length, sizes?.rows[row], look, context];
}

/**
 * True means the row is left as it is. The lists are built anew for each comparison, so they have
 * to be compared by content.
 */
const Row = memo(Cells, (before, after) => isEqual(drawnFrom(before), drawnFrom(after)));

export const ReadOnlyTable: View<TableProps> = (given) => {
  const block = soundTable(given.block);
  const props = { ...given, block };
  return (
    <table
      id={contentId(props)}
      className={classes("table block", block.borders && "with-borders", !block.sizes && "table-auto-layout")}
      style={tableStyle(props)}
    >
      <tbody>
        {block.cells.map((_, row) => (
          <Row key={row} table={props} row={row} />
        ))}
      </tbody>
    </table>
  );
};
