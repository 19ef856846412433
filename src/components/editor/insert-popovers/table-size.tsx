/*
 * Lets the user pick a table's size on a grid of buttons. Pointer and focus both report a cell to
 * the store; the size that comes back marks the cells up to it, sets how large the grid is drawn,
 * and fills the line of text below. A click inserts a table of that cell's size.
 */
import { t } from "app/editor/pickers/texts";
import { walkTiles } from "components/kit/layout/picker/views";
import { classes } from "headless/attributes";
import { clamp } from "lib/number";
import type { TableSize } from "model/table/core";
import { type FocusEvent, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Counts from 1, as sizes do: `upTo(3)` is 1, 2, 3.
 */
const upTo = (count: number) => Array.from({ length: count }, (_, index) => index + 1);

const Cell: View<{ size: TableSize; selected: boolean }> = ({ size, selected }) => {
  // Shared by pointer and focus, so that the keyboard marks and grows the grid just as the pointer
  // does.
  const hover = () => dispatch(["table-size-picker/hover", size]);
  return (
    <button
      type="button"
      className={classes("table-size-cell", selected && "selected")}
      data-test-id="add-table-button"
      aria-label={t("table-size/size", size)}
      onPointerEnter={hover}
      onFocus={hover}
      onClick={() => dispatch(["editor/insert-table", size])}
    />
  );
};

/** Grows ahead of the pointer or the focus. */
export const TableSizePicker: View = () => {
  const hovered = useSub("table-size-picker/size");
  // Zero while nothing is hovered; since cells count from 1, none is then marked.
  const { rows = 0, columns = 0 } = hovered ?? {};
  const grid = useRef<HTMLDivElement>(null);

  // Who came by keyboard starts at the first cell.
  useEffect(() => {
    // Looks at the whole document, because the focus may still be on the button that opened the
    // picker.
    if (grid.current?.ownerDocument.querySelector(":focus-visible")) grid.current.querySelector("button")?.focus();
  }, []);

  // Focus that moves from cell to cell stays inside and keeps the size. Focus that goes elsewhere,
  // or nowhere (`null`), resets it.
  function blur({ currentTarget, relatedTarget }: FocusEvent): void {
    if (!currentTarget.contains(relatedTarget)) dispatch(["table-size-picker/reset"]);
  }

  // One row and column more than hovered, within 4 to 10 rows and 7 to 10 columns. Nothing hovered
  // draws 4 by 7; 4 rows by 7 columns draws 5 by 8; at 10 it stops growing.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the events come from the cells
    <div ref={grid} className="table-size-picker" data-tiles onKeyDown={walkTiles} onBlur={blur}>
      {upTo(clamp(rows + 1, 4, 10)).map((row) => (
        <div key={row}>
          {upTo(clamp(columns + 1, 7, 10)).map((column) => (
            <Cell key={column} size={{ rows: row, columns: column }} selected={row <= rows && column <= columns} />
          ))}
        </div>
      ))}
      <p aria-hidden="true">{hovered ? t("table-size/size", hovered) : t("table-size/none")}</p>
    </div>
  );
};
