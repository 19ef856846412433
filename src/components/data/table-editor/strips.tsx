// The strips above and beside a table: to select, insert and delete whole columns and rows.
import { openTable } from "app/data/table/db";
import { axisCells, holds, selectAxis } from "app/data/table/selection";
import { t } from "app/data/table/texts";
import { modifiers } from "app/editor/canvas/interaction";
import { editorView } from "app/text/editor/core";
import { lineMenuItems } from "components/data/table-editor/menus";
import { showContextMenu } from "components/frame/context-menu/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { type Axis, dimensions, maxTableSize } from "model/table/core";
import type { BlockId, CellAddress } from "model/types";
import { type MouseEvent, memo } from "react";
import { dispatch } from "store/events";
import { getState } from "store/state";
import type { View } from "views";

/**
 * One row or column of a table, with a zero-based index. It carries no table: the handlers look
 * that up by id when an event comes.
 */
interface Line {
  readonly id: BlockId;
  readonly axis: Axis;
  readonly index: number;
}

/**
 * The table is read from the store at the moment of the press, so the items needn't be given it,
 * and a table that isn't found there is left alone. A context click changes nothing here, as
 * openLineMenu decides about the selection for it.
 */
function selectLine({ id, axis, index }: Line, event: MouseEvent): void {
  const [open, keys] = [openTable(getState(), id), modifiers(event)];
  if (!open || keys.contextClick) return;
  const line = axisCells(axis, index, index, dimensions(open.table.cells));
  // The range runs from the first to the last cell of the pressed line, whatever cells the keys
  // add to the selection.
  const range = { anchor: line[0], focus: line.at(-1) };
  dispatch(["table/select-cells", id, selectAxis(open.table, open.edit, axis, index, keys), range]);
}

function openLineMenu({ id, axis, index }: Line, event: MouseEvent): void {
  const open = openTable(getState(), id);
  if (!open) return;
  const line = axisCells(axis, index, index, dimensions(open.table.cells));
  // A line that lies wholly in the selection keeps it: with columns 1 to 3 selected, a right click
  // on column 2 opens the menu for all three. Otherwise the line alone becomes the selection.
  const cells = line.every(holds(open.edit.selected)) ? open.edit.selected : line;
  dispatch(["table/select-cells", id, cells]);
  showContextMenu(event, lineMenuItems(axis, open.table, cells));
}

/** The menu of the cells offers the same to the keyboard. */
const Handle: View<Line & { action: "insert" | "delete"; disabled?: boolean }> = ({
  id,
  axis,
  index,
  action,
  disabled,
}) => (
  <button
    type="button"
    className="handle"
    tabIndex={-1}
    disabled={disabled}
    aria-label={t(`table/${action}-line`, { axis, number: index + 1 })}
    onPointerDown={(event) => event.stopPropagation()}
    onClick={() => {
      // What is being written is stored first, or it would bring back the row that it goes with.
      editorView(id)?.dom.blur();
      // For an insertion the index is the place that the new line takes, for a deletion the line
      // itself.
      dispatch([`table/${action}`, axis, index]);
    }}
  >
    <SvgIcon name={action === "insert" ? "plus" : "trash"} />
  </button>
);

/**
 * Each item has one of these after it, and the first has another before it, so 3 columns give 4
 * places, with the indexes 0 to 3.
 */
const InsertHandle: View<Line & { count: number; before?: boolean }> = ({ count, before, ...line }) => (
  <div className={classes("add-ui", line.axis, before && "before")}>
    <Handle {...line} action="insert" disabled={count >= maxTableSize} />
    <div className="line" />
  </div>
);

/**
 * All props are plain strings and numbers, so memo can compare them: when the selection changes,
 * the items whose state stays the same aren't drawn again. An object among the props, made anew
 * each time, would undo that.
 */
const StripItem = memo((props: Line & { readonly count: number; readonly size: number; readonly state: string }) => {
  const { count, size, state, ...line } = props;
  const { axis, index } = line;
  const short = axis === "row" ? "row" : "col";
  return (
    <li
      className={classes(axis === "row" ? "num" : "alpha", state)}
      style={{ flexBasis: size }}
      data-test-id={`table-edit-ui-${short}-edit-${index}`}
      onPointerDown={(event) => selectLine(line, event)}
      onContextMenu={(event) => openLineMenu(line, event)}
    >
      {index === 0 && <InsertHandle {...line} count={count} before />}
      {count > 1 && (
        <div className={`del-ui ${axis}`} data-test-id={`table-edit-ui-${short}-del-${index}`}>
          <Handle {...line} action="delete" />
          <div className="highlight" />
        </div>
      )}
      <InsertHandle {...line} index={index + 1} count={count} />
    </li>
  );
});

export const Strip: View<{
  id: BlockId;
  axis: Axis;
  /** Px on the screen. */
  sizes: readonly number[];
  /** Cells in each line. */
  across: number;
  selected: readonly CellAddress[];
}> = ({ id, axis, sizes, across, selected }) => {
  // Counts the selected cells of a line against its length. In a table of 3 columns, the cells [1,
  // 0] and [1, 1] make row 1 partially selected, as 2 is less than 3. A cell listed twice would
  // spoil the count.
  function stateOf(index: number): string {
    const count = selected.filter((cell) => cell[axis === "row" ? 0 : 1] === index).length;
    return count === across ? "selected" : count > 0 ? "partially-selected" : "";
  }
  return (
    // The keys stay with the cells.
    // biome-ignore lint/a11y/noStaticElementInteractions: takes nothing
    <div className={`edit-ui-wrapper ${axis}s`} onMouseDown={(event) => event.preventDefault()}>
      <ol className="edit-ui-content">
        {sizes.map((size, index) => (
          <StripItem key={index} {...{ id, axis, index, size }} count={sizes.length} state={stateOf(index)} />
        ))}
      </ol>
    </div>
  );
};
