// Pointer and keys on the cells of a table. The handlers read the state when they run.
import { openTable } from "app/data/table/db";
import { cellKeyEvent, isCharacter } from "app/data/table/keys";
import { holds } from "app/data/table/selection";
import { modifiers } from "app/editor/canvas/interaction";
import { groupInFront, isAlone } from "app/editor/canvas/presses";
import { tableInUse } from "app/editor/db";
import { isInTextField, isShortcutAllowed } from "app/frame/shortcuts/dom";
import { openCellMenu } from "components/data/table-editor/menus";
import { followClicks } from "components/frame/shortcuts/stray-keys";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { isLocked } from "model/block/core";
import type { BlockId, CellAddress } from "model/types";
import { type HTMLAttributes, type RefObject, type SyntheticEvent, useEffect } from "react";
import { dispatch } from "store/events";
import { getState } from "store/state";

/**
 * Gives the address as row and column, counted from 0 by the DOM's own indices. A target that lies
 * in no cell, such as a strip beside the table, gives undefined, which the handlers take as "no
 * cell".
 */
function cellAt({ target, currentTarget }: SyntheticEvent): CellAddress | undefined {
  const cell = (target as Element).closest<HTMLTableCellElement>("td, th");
  // The climb from the target doesn't stop at the element with the handler, so a cell found
  // further out is turned down here.
  if (!cell || !currentTarget.contains(cell)) return undefined;
  return [(cell.parentElement as HTMLTableRowElement).rowIndex, cell.cellIndex];
}

const isInEditor = ({ target }: SyntheticEvent) => (target as Element).closest(".editable-cell-wrapper") !== null;

/**
 * EditableTable calls this once and keeps the result, so the handlers share one `pressed` from
 * pointer-down to click.
 */
export function pointerProps(id: BlockId): HTMLAttributes<HTMLElement> {
  const isInUse = () => tableInUse(getState()) === id;
  /** Of a press on a table that was selected already: the first press is only for the table as a whole. */
  let pressed: string | undefined;
  return {
    onPointerDown(event) {
      const [cell, keys] = [cellAt(event), modifiers(event)];
      // With the table not in use yet, a plain press counts only if the block was alone in the
      // selection beforehand; with shift or mod it doesn't count.
      const counts = isInUse() || (isAlone(getState(), id) && !keys.shift && !keys.mod);
      // Kept as text, for instance "2,1", because each event builds a new address array and two
      // arrays would never be equal.
      pressed = counts && !isInEditor(event) ? cell && String(cell) : undefined;
      if (!cell || !isInUse()) return;
      // Else the table would be dragged away.
      event.stopPropagation();
      // A press with shift is left to the click, which passes shift on; one inside the cell's
      // editor is left to the editor.
      if (!keys.shift && !isInEditor(event)) dispatch(["table/cell-pointer-down", id, cell, keys]);
    },
    onPointerOver(event) {
      const cell = getState().tableEdit?.dragging ? cellAt(event) : undefined;
      // When the button was let go outside the table, no pointer-up came here; the next move over
      // a cell without the primary button held ends the drag instead.
      if (cell) dispatch(event.buttons === 1 ? ["table/drag-select-cell", id, cell] : ["table/end-drag-select", id]);
    },
    onPointerUp: () => isInUse() && dispatch(["table/end-drag-select", id]),
    onClick(event) {
      const [cell, { mod, shift }] = [cellAt(event), modifiers(event)];
      // Acts only if the press that counted began in this same cell, so the click that first
      // selects the table does nothing to its cells.
      if (cell && String(cell) === pressed) dispatch(["table/cell-click", id, cell, mod, shift]);
    },
    onDoubleClick(event) {
      const [cell, { mod, shift }] = [cellAt(event), modifiers(event)];
      const group = groupInFront(getState(), id);
      // A table in an opened group depends on the group's lock; any other must be the only thing
      // selected.
      const opens = group ? !isLocked(group) : isAlone(getState(), id);
      if (cell && !mod && !shift && opens) dispatch(["table/edit-cell", id, cell]);
    },
    onContextMenu(event) {
      const open = isInUse() ? openTable(getState(), id) : undefined;
      if (!open) return;
      // The keyboard's menu key comes without a cell.
      const cell = cellAt(event);
      // A cell outside the selection replaces it; inside, or without a cell, the selected array
      // itself is kept, so the comparison by identity below skips a needless event.
      const cells = cell && !holds(open.edit.selected)(cell) ? [cell] : open.edit.selected;
      if (cells !== open.edit.selected) dispatch(["table/select-cells", id, cells]);
      openCellMenu(event, open.table, cells);
    },
  };
}

/** Selected cells take their keys before the editor does, also when a button of the bar has kept the focus. */
export function useCellKeys(id: BlockId, container: RefObject<HTMLElement | null>, isInCells: boolean): void {
  const window = useWindow();
  useEffect(() => {
    // Nothing listens while no cell is selected or one is being edited, so the cell's editor gets
    // its keys untouched.
    if (!isInCells) return;
    const clicks = followClicks(window.document);
    function isMeant(event: KeyboardEvent): boolean {
      const focused = window.document.activeElement;
      // True when the focus is on the container or around it, as on the body; a button elsewhere
      // in the page makes it false.
      const isOwn = !focused || focused.contains(container.current);
      if (isInTextField() || (!isOwn && focused.closest("[role=dialog]"))) return false;
      // These keys work the control that has the focus, and a radio button may use others too, so
      // with the focus elsewhere the recent clicks decide.
      const isControls = ["Tab", "Enter", " "].includes(event.key) || focused?.closest("[role=radio]");
      if (isControls && !isOwn) return clicks.isWritten(event);
      // "ArrowLeft" is asked about as "left".
      return isShortcutAllowed(event.key.replace("Arrow", "").toLowerCase());
    }
    function keydown(event: KeyboardEvent): void {
      if (!isMeant(event)) return;
      const press = { key: event.key, ...modifiers(event) };
      const open = getState().contextMenu ? undefined : openTable(getState(), id);
      // Words meant for a range of cells must not add a slide or even out its columns.
      const isTyped = isCharacter(press) || press.key === " ";
      // Keys without a meaning for the cells pass on untouched, as do all while a context menu is
      // open.
      if (!open || (!isTyped && !cellKeyEvent(open.table, open.edit, press))) return;
      event.preventDefault();
      event.stopPropagation();
      dispatch(["table/cell-key-down", id, press]);
    }
    // Capturing at the window comes before any listener on the elements below, which
    // stopPropagation then keeps from seeing the key.
    const stopListening = listen(window, { keydown }, { capture: true });
    return () => {
      stopListening();
      clicks.stop();
    };
  }, [window, id, container, isInCells]);
}
