/*
 * Draws a scrolling sheet in which only the cells near the visible part exist as elements, with
 * the selection's box and the cursor's field laid over them by pixel arithmetic. `DataGrid` clamps
 * the given selection to the size and passes that one on. `useSelecting` turns presses and drags
 * into ranges for `onSelect`; the new selection comes back as a prop and moves the box, the field
 * and, through `useRevealed`, the scroll position. Rows and selection stay with the caller; kept
 * here are the scroll position, the measured size and the drag.
 */
import "./styles.css";
import { type CellRange, columnName, isInRange, upright } from "app/data/chart/ranges";
import { t } from "app/data/chart/texts";
import { Cursor, type CursorHandle } from "components/data/grid/cursor";
import { menuItems } from "components/data/grid/editing";
import { ROW_HEIGHT, Rows } from "components/data/grid/rows";
import type { GridProps } from "components/data/grid/types";
import { showContextMenu } from "components/frame/context-menu/views";
import { useResizeObserver } from "components/kit/hooks";
import { classes } from "headless/attributes";
import { useEventCallback, useMergedRefs } from "headless/refs";
import { between, clamp } from "lib/number";
import { type MouseEvent, type PointerEvent, type RefObject, useLayoutEffect, useRef, useState } from "react";
import type { Style, View } from "views";

/** Px; the style sheet is told it. */
const NUMBERS_WIDTH = 44;

/** The end of the selection that moves stays in sight. */
function useRevealed(scroller: RefObject<HTMLElement | null>, [row, column]: readonly [number, number], width: number) {
  // Appearing does not scroll; only later changes do.
  const isFirst = useRef(true);
  useLayoutEffect(() => {
    const box = scroller.current;
    if (box && !isFirst.current) {
      const [top, left] = [row * ROW_HEIGHT, column * width];
      // A cell already in sight changes nothing. Row 20 starts at 640; in a box 320 high, scrolled
      // to 0, the lower bound is 640 + 64 - 320 = 384, which brings its bottom edge into sight.
      // The upper bound leaves one row's height above the cell for the header.
      box.scrollTop = Math.min(top, Math.max(box.scrollTop, top + 2 * ROW_HEIGHT - box.clientHeight));
      box.scrollLeft = Math.min(left, Math.max(box.scrollLeft, left + width + NUMBERS_WIDTH - box.clientWidth));
    }
    isFirst.current = false;
  }, [scroller, row, column, width]);
}

/**
 * Both are true for the corner, which therefore selects the whole sheet.
 */
interface Lines {
  readonly wholeRows: boolean;
  readonly wholeColumns: boolean;
}

function linesAt({ target }: MouseEvent): Lines {
  const pressed = target as Element;
  return { wholeRows: pressed.closest("th:first-child") !== null, wholeColumns: pressed.closest("thead") !== null };
}

type Cell = readonly [row: number, column: number];

/**
 * The corners keep the order of the drag, so the second is the end that moves; whoever needs them
 * sorted calls `upright`. In a sheet of 5 rows, the letter of column 1 gives [0, 1, 4, 1].
 */
function spanned({ wholeRows, wholeColumns }: Lines, from: Cell, to: Cell, [rows, columns]: Cell): CellRange {
  const [r1, r2] = wholeColumns ? [0, rows - 1] : [from[0], to[0]];
  const [c1, c2] = wholeRows ? [0, columns - 1] : [from[1], to[1]];
  return [r1, c1, r2, c2];
}

/** Presses select: a cell, or on its number or letter a whole row or column. */
function useSelecting(grid: GridProps, cursor: RefObject<CursorHandle | null>, field: RefObject<HTMLElement | null>) {
  const { size, selection, columnWidth, onSelect } = grid;
  const now = useEventCallback(() => grid);
  // Set from the press until the capture is lost; `range` is the one last reported. Whether whole
  // lines are meant is settled at the press.
  const drag = useRef<Lines & { range: CellRange }>(undefined);
  /** As it was last chosen by numbers or letters. Cells that were pasted may reach as far, and are no whole rows. */
  const chosenLines = useRef("");

  function placeOf({ currentTarget: sheet, clientX, clientY }: MouseEvent) {
    // The rectangle moves with the scrolling, so no scroll offset has to be added.
    const { left, top } = sheet.getBoundingClientRect();
    // The header takes the first row's height: 70 px down is floor(70 / 32) - 1 = row 1. The
    // header itself gives -1, clamped to 0, and a pointer dragged outside gives the nearest edge.
    const row = clamp(Math.floor((clientY - top) / ROW_HEIGHT) - 1, 0, size[0] - 1);
    return [row, clamp(Math.floor((clientX - left - NUMBERS_WIDTH) / columnWidth), 0, size[1] - 1)] as const;
  }

  function follow(event: PointerEvent, [fromRow, fromColumn]: readonly [number, number, ...number[]]): void {
    if (!drag.current) return;
    const before = drag.current.range;
    drag.current.range = spanned(drag.current, [fromRow, fromColumn], placeOf(event), size);
    // The pointer moves many times within one cell; only a new range is reported.
    if (String(before) !== String(drag.current.range)) onSelect(drag.current.range, false);
  }

  // React also passes on events from portals, whose elements lie outside the sheet. Inputs and
  // buttons in the header, and the field while it is written in, keep their own presses.
  const isOnSheet = ({ target, currentTarget }: MouseEvent) =>
    currentTarget.contains(target as Node) && !(target as Element).closest("input, button, .writing");

  return {
    // The field on the current cell keeps the keyboard.
    onMouseDown: (event: MouseEvent) => isOnSheet(event) && event.preventDefault(),
    onPointerDown(event: PointerEvent) {
      if (!isOnSheet(event)) return;
      // Before the selection moves, while the draft still belongs to the cell under the field.
      cursor.current?.commit();
      field.current?.focus({ preventScroll: true });
      // Other buttons only store the draft and take the focus; `onContextMenu` decides about the
      // selection.
      if (event.button !== 0) return;
      drag.current = { ...linesAt(event), range: selection };
      // Moves outside the sheet now arrive here too, and the loss of the capture marks the end of
      // the drag, by release or by cancelling.
      event.currentTarget.setPointerCapture(event.pointerId);
      // With shift the selection's first corner stays and its other end comes to the pointer.
      follow(event, event.shiftKey ? selection : placeOf(event));
    },
    onPointerMove: (event: PointerEvent) => drag.current && follow(event, drag.current.range),
    onLostPointerCapture() {
      if (drag.current) {
        const { wholeRows, wholeColumns, range } = drag.current;
        chosenLines.current = wholeRows || wholeColumns ? String(range) : "";
        // Reported even if the range is the same, since the caller waits for `finished`.
        onSelect(range, true);
      }
      drag.current = undefined;
    },
    onDoubleClick: (event: MouseEvent) => isOnSheet(event) && cursor.current?.open(),
    onContextMenu(event: MouseEvent) {
      if (!isOnSheet(event)) return;
      const cell = placeOf(event);
      const { wholeRows, wholeColumns } = linesAt(event);
      // What the press would select on its own: the cell, or the whole row or column.
      const meant = spanned({ wholeRows, wholeColumns }, cell, cell, size);
      const [top, left, bottom, right] = meant;
      const chosen = upright(selection);
      const isOfItsKind = !(wholeRows || wholeColumns) || chosenLines.current === String(selection);
      const isHeld = isInRange(chosen, top, left) && isInRange(chosen, bottom, right);
      // The field lies over the current cell, so it counts as inside without a look at the
      // pointer's place. With rows 2 to 4 chosen by their numbers, a press on the number of one of
      // them keeps all three for the menu.
      const isInside = event.target === field.current || (isOfItsKind && isHeld);
      if (!isInside) onSelect(meant, true);
      showContextMenu(event, menuItems(grid, isInside ? selection : meant, now));
    },
  };
}

/** A spreadsheet to type in. Only the cells in sight are drawn. */
export const DataGrid: View<GridProps> = (given) => {
  const { rows, size, columnWidth, look, header = columnName, headerKeys } = given;
  const inside = (index: number, side: 0 | 1) => clamp(index, 0, size[side] - 1);
  const [r1, c1, r2, c2] = given.selection;
  // The caller's selection may reach outside, as after lines were removed or after Enter in the
  // last row.
  const selection: CellRange = [inside(r1, 0), inside(c1, 1), inside(r2, 0), inside(c2, 1)];
  const grid = { ...given, selection };
  const [top, left, bottom, right] = upright(selection);

  const [scroller, field, cursor] = [
    useRef<HTMLDivElement>(null),
    useRef<HTMLTextAreaElement>(null),
    useRef<CursorHandle>(null),
  ];
  const [measured, [width, height] = [0, 0]] = useResizeObserver();
  const [firstColumn, setFirstColumn] = useState(0);
  // `firstColumn` is rounded up, so the column before it may still show in part. With columns of
  // 120 px, a width of 500 and a scroll of 130, it is 2, and columns 1 to 8 are drawn.
  const [first, last] = [inside(firstColumn - 1, 1), inside(firstColumn + Math.ceil(width / columnWidth) + 1, 1)];
  // Of whole rows or columns the beginning is shown.
  const moving = (from: number, to: number, side: 0 | 1) => (from === 0 && to === size[side] - 1 ? from : to);
  // Row 3 of 20 columns is [3, 0, 3, 19]; without `moving`, choosing it would scroll to column 19.
  useRevealed(scroller, [moving(selection[0], selection[2], 0), moving(selection[1], selection[3], 1)], columnWidth);

  // Needs sorted corners, or width and height could turn negative. The box begins a pixel early
  // and is a pixel larger, so it ends flush with the last cell.
  const boxOf = ([fromRow, fromColumn, toRow, toColumn]: CellRange): Style => ({
    top: (fromRow + 1) * ROW_HEIGHT - 1,
    left: NUMBERS_WIDTH + fromColumn * columnWidth - 1,
    width: (toColumn - fromColumn + 1) * columnWidth + 1,
    height: (toRow - fromRow + 1) * ROW_HEIGHT + 1,
  });
  // Has the size of all cells, drawn or not, so the scrollbars fit the whole grid. `--skipped` is
  // the width of the columns left out before `first`.
  const sheet = {
    width: NUMBERS_WIDTH + size[1] * columnWidth,
    height: (size[0] + 1) * ROW_HEIGHT,
    "--row-height": `${ROW_HEIGHT}px`,
    "--numbers-width": `${NUMBERS_WIDTH}px`,
    "--column-width": `${columnWidth}px`,
    "--skipped": `${first * columnWidth}px`,
  };
  return (
    <div
      ref={useMergedRefs(scroller, measured)}
      className={classes("data-grid", firstColumn > 0 && "scrolled-across")}
      data-test-id="data-grid"
      onScroll={({ currentTarget }) => setFirstColumn(Math.ceil(currentTarget.scrollLeft / columnWidth))}
    >
      <div className="data-grid-sheet" style={sheet} {...useSelecting(grid, cursor, field)}>
        <table aria-label={t("grid/name")} aria-rowcount={size[0] + 1} aria-colcount={size[1] + 1}>
          <thead>
            <tr aria-rowindex={1}>
              <th aria-label={t("grid/name")} />
              {between(first, last).map((column) => (
                <th
                  key={headerKeys?.[column] ?? column}
                  scope="col"
                  className={column >= left && column <= right ? "active" : undefined}
                >
                  {header(column)}
                </th>
              ))}
            </tr>
          </thead>
          <Rows {...{ scroller, height, rows, look, first, last }} count={size[0]} selected={[top, bottom]} />
        </table>
        <div className="data-grid-range" style={boxOf([top, left, bottom, right])} />
        <Cursor
          ref={useMergedRefs(field, given.ref)}
          handle={cursor}
          grid={grid}
          style={boxOf([selection[0], selection[1], selection[0], selection[1]])}
        />
      </div>
    </div>
  );
};
