/*
 * Keeps one textarea over the current cell and turns its key, clipboard and blur events into
 * changes of the data or the selection. At rest the field is empty and keys are commands; the
 * first input begins a draft, and from then on keys belong to the text. Enter, Tab, a blur and the
 * handle all store the draft through `commit`, while Escape drops it. Rows and selection belong to
 * the caller and change only through the callbacks in `grid`.
 */
import { widthOf } from "app/data/chart/data-import";
import { cellName } from "app/data/chart/ranges";
import { t } from "app/data/chart/texts";
import { printRows } from "app/data/csv";
import { modifiers } from "app/editor/canvas/interaction";
import {
  clearSelection,
  movedSelection,
  paste,
  pastedRows,
  selectedValues,
  tabbedSelection,
  written,
} from "components/data/grid/editing";
import type { GridProps } from "components/data/grid/types";
import { hasLeftSlides } from "components/editor/canvas/whereabouts";
import { takeStrayKeys } from "components/frame/shortcuts/stray-keys";
import { classes } from "headless/attributes";
import { useBeforeLeaving } from "headless/leaving";
import { useEventCallback } from "headless/refs";
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import type { Style, View } from "views";

export interface CursorHandle {
  /** Stores what is being typed. */
  readonly commit: () => void;
  /**
   * Begins with the stored text and not over it, so the arrows move within the text.
   */
  readonly open: () => void;
}

interface Draft {
  readonly text: string;
  /** Begun by typing over the cell: the arrows lead on to the next one, as in a spreadsheet. */
  readonly overwrites: boolean;
}

/** A field on the current cell that always has the keyboard, and shows once somebody writes. */
export const Cursor: View<{
  grid: GridProps;
  style: Style;
  handle: Ref<CursorHandle>;
  ref: Ref<HTMLTextAreaElement>;
}> = ({ grid, style, handle, ref }) => {
  const { rows, selection, onSelect } = grid;
  const [row, column] = selection;
  const stored = rows[row]?.[column] ?? "";
  // Undefined while nobody writes; an empty text is a draft too, and empties the cell when stored.
  const [draft, show] = useState<Draft>();
  // A key and the blur that follows it must not both store it.
  const unsaved = useRef<string>(undefined);
  /** Where the row was begun that Tab leads through. */
  const begun = useRef<{ readonly cell: string; readonly column: number }>(undefined);

  function setDraft(next: Draft | undefined): void {
    // The ref changes at once, the state only with the next render, so a blur in between already
    // finds nothing to store.
    unsaved.current = next?.text;
    show(next);
  }

  function commit(): void {
    const text = unsaved.current;
    setDraft(undefined);
    // Beyond the data `stored` is "", so leaving a cell there without text does not make the data
    // grow.
    if (text !== undefined && text !== stored) grid.onChange(written(rows, [[text]], row, column));
  }

  const open = () => setDraft({ text: stored, overwrites: false });
  useImperativeHandle(handle, () => ({ commit, open }));
  useBeforeLeaving(useEventCallback(commit));
  const field = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => field.current as HTMLTextAreaElement);
  useEffect(() => {
    const dom = field.current;
    return dom ? takeStrayKeys({ dom, focus: () => dom.focus() }, hasLeftSlides) : undefined;
  }, []);

  function goTo(range: ReturnType<typeof movedSelection>): boolean {
    // Also when there is nowhere to go: Tab in the last cell stores the draft, then false lets the
    // browser move on.
    commit();
    if (range) onSelect(range, true);
    return range !== undefined;
  }

  const cell = cellName(row, column);
  // Whoever goes on without Tab has left that row.
  useLayoutEffect(() => {
    // Tab notes its target before the selection gets there, so the names agree after a Tab and
    // differ after another move.
    if (begun.current?.cell !== cell) begun.current = undefined;
  }, [cell]);
  const firstColumn = () => begun.current?.column ?? column;

  function tab(back: boolean): boolean {
    if (grid.tabLeaves && !draft) return false;
    const next = tabbedSelection(grid, back);
    if (next) {
      const [nextRow, nextColumn] = next;
      // Going back past the beginning moves it along: begun at column 2, Shift+Tab to column 1
      // makes it 1. In another row it begins anew.
      const first = nextRow === row ? Math.min(firstColumn(), nextColumn) : nextColumn;
      begun.current = { cell: cellName(nextRow, nextColumn), column: first };
    }
    return goTo(next);
  }

  function whileWriting({ key, ...event }: KeyboardEvent, { overwrites }: Draft): boolean {
    // Without shift, or the arrow would stretch the selection from the cell just written.
    const keys = { ...modifiers(event), shift: false };
    if (key === "Escape") setDraft(undefined);
    else if (key === "Enter") {
      commit();
      // After Tab from column 1 to 3, Enter goes to column 1 of the next row. A row past the last
      // is clamped by the grid around this field.
      const [nextRow, nextColumn] = [Math.max(0, row + (event.shiftKey ? -1 : 1)), firstColumn()];
      onSelect([nextRow, nextColumn, nextRow, nextColumn], true);
    } else return overwrites && key.startsWith("Arrow") && goTo(movedSelection(grid, key, keys));
    return true;
  }

  function command(letter: string, shift: boolean): boolean {
    if (letter === "a") onSelect([0, 0, Math.max(0, rows.length - 1), Math.max(0, widthOf(rows) - 1)], true);
    else if (letter === "z" || letter === "y") grid.onHistory(letter === "y" || shift ? "redo" : "undo");
    else return false;
    return true;
  }

  // False for a plain letter, so that the browser types it into the empty field and `onChange`
  // begins an overwriting draft.
  function atRest(event: KeyboardEvent): boolean {
    const [{ key }, keys] = [event, modifiers(event)];
    if (key === "Enter" || key === "F2") open();
    else if (key === "Backspace" || key === "Delete") clearSelection(grid);
    else if (key === "Escape" && grid.onEscape) grid.onEscape();
    else return goTo(movedSelection(grid, key, keys)) || (keys.mod && command(key.toLowerCase(), keys.shift));
    return true;
  }

  function keyDown(event: KeyboardEvent): void {
    // Enter and arrows still belong to the input method here; taking them would store a
    // half-composed word.
    if (event.nativeEvent.isComposing) return;
    const isTab = event.key === "Tab" && !event.ctrlKey;
    if (isTab ? tab(event.shiftKey) : draft ? whileWriting(event, draft) : atRest(event)) event.preventDefault();
  }

  function copy(event: ClipboardEvent): void {
    // Within a draft the browser copies the marked text itself.
    if (draft) return;
    event.preventDefault();
    event.clipboardData.setData("text/plain", printRows(selectedValues(grid)));
    if (event.type === "cut") clearSelection(grid);
  }

  return (
    <textarea
      ref={field}
      className={classes("data-grid-cursor", draft && "writing")}
      style={style}
      rows={1}
      wrap="off"
      spellCheck={false}
      aria-label={t("grid/cell", { cell, text: stored })}
      data-test-id="data-grid-cursor"
      value={draft?.text ?? ""}
      onChange={({ target }) => setDraft({ text: target.value, overwrites: draft?.overwrites ?? true })}
      onKeyDown={keyDown}
      onBlur={commit}
      onCopy={copy}
      onCut={copy}
      onPaste={(event) => {
        if (draft) return;
        event.preventDefault();
        paste(grid, pastedRows(event.clipboardData.getData("text/plain")));
      }}
    />
  );
};
