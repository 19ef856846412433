/*
 * Edits one table cell at a time in a text editor that lives in a detached element. React renders
 * the editor into that element through a portal, while `Seat` moves the element into the current
 * cell's box. Changes go through a saver, which is flushed on leaving, on moving to a neighbour
 * and on selecting a range. If the cell vanishes during editing, what was written is saved once
 * more or the cell is given up.
 */
import { t } from "app/data/table/texts";
import type { TableEditState } from "app/editor/subs";
import { useKeystrokeTiming } from "app/services/performance";
import { editorView } from "app/text/editor/core";
import { selectAll, sending } from "app/text/editor/plugins/keys";
import { select } from "app/text/editor/replace";
import { cellContentStyle } from "components/slides/block/table/read-only/styles";
import { useTextSaver } from "components/slides/block/text/editable/saving";
import type { BlockViewProps } from "components/slides/block/types";
import { historyKeys } from "components/text/editor/history-keys";
import { type Press, useMousePosition } from "components/text/editor/mouse-position";
import { TextEditor } from "components/text/editor/views";
import { useWindow } from "headless/window";
import { isBlankHtml } from "model/rich-html";
import { soundTable } from "model/table/core";
import type { BlockId, CellAddress, RichTextHtml } from "model/types";
import { type Command, Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import type { View } from "views";

type Writing = NonNullable<TableEditState["writing"]>;
type Container = RefObject<HTMLElement | null>;

/** Where the person clicked, else behind the text. A typed letter takes the text's place. */
function placeCaret(view: EditorView, press: Press | undefined, { typed, whole, caret }: Writing): void {
  const { doc, tr } = view.state;
  // A press counts only if it fell in the block that holds this editor. Otherwise, or where no
  // text position is found, the caret goes to the end.
  const position = press?.block?.contains(view.dom) ? view.posAtCoords(press)?.pos : undefined;
  const start = position === undefined ? Selection.atEnd(doc) : Selection.near(doc.resolve(position));
  // A given `caret` wins over the press. It is a range, so a length of 0 is a plain caret and a
  // greater one selects words.
  view.dispatch(caret ? select(tr, caret.index, caret.index + caret.length) : tr.setSelection(start));
  // The state is read from the view again, as the dispatch above has replaced it and `tr` belongs
  // to the old one.
  if (whole || typed !== undefined) selectAll(view.state, view.dispatch);
  // The whole text is selected by now, so the insertion replaces it. The test is for undefined
  // because an empty string counts as typed, too, and clears the cell.
  if (typed !== undefined) view.dispatch(view.state.tr.insertText(typed));
}

/** The editor is carried from box to box and never made anew, so its caret outlives a row that somebody adds above. */
const Seat: View<{ id: BlockId; host: HTMLElement; container: Container; cell: CellAddress }> = (props) => {
  const { id, host, container, cell } = props;
  function sit(): void {
    const box = container.current?.querySelector("table")?.rows[cell[0]]?.cells[cell[1]];
    // This runs after each render, so an editor that already sits in its box must be left alone,
    // or it would take the focus again and again.
    if (!box || host.parentElement === box) return;
    box.append(host);
    // Moving an element within the page costs it the focus, so it is given back. On the first run
    // there may be no editor yet.
    editorView(id)?.focus();
  }
  // Has no dependency list on purpose: the table may be redrawn with new boxes while `cell` stays
  // the same. As a layout effect it moves the editor before the browser paints.
  useLayoutEffect(sit);
  // A table that somebody groups is drawn anew, and its container isn't known before.
  useEffect(sit);
  // The element was put into the table by hand, so React won't take it out with the portal.
  useLayoutEffect(() => () => host.remove(), [host]);
  return null;
};

/**
 * The block is still being edited, but the table names no cell as edited. Both are read from the
 * store at the moment of the call, as the last render may be out of date.
 */
const isOrphaned = (id: BlockId) =>
  readSub("editor/block-state", id) === "editing" && !readSub("table/edit-state", id).editing;

interface CellEditorProps {
  readonly table: BlockViewProps<"table">;
  readonly container: Container;
  readonly cell: CellAddress;
  readonly writing: Writing;
}

export const CellEditor: View<CellEditorProps> = ({ table, container, cell, writing }) => {
  const seen = soundTable(table.block);
  const { id, cells } = seen;
  // A missing row, a missing cell and an empty one all become undefined.
  const content = cells[cell[0]]?.[cell[1]] || undefined;
  const { document } = useWindow();
  // Made once and kept, since a portal with another target would mount its editor anew. The
  // document is that of the window in use, which need not be the global one.
  const [host] = useState(() => Object.assign(document.createElement("div"), { className: "editable-cell-wrapper" }));
  const press = useMousePosition();
  // Refs, because a change needs no redraw and `leave` must see the latest value even as the
  // editor goes away.
  const [hasWritten, hasLeft] = [useRef(false), useRef(false)];
  // Row and column numbers mean something only for the table they were read from, so that table
  // goes along with the event.
  const save = (html: RichTextHtml) => dispatch(["table/save-cell", id, cell, html, seen]);
  const saver = useTextSaver(save);

  /** Called for the lost focus, and again when the editor goes away. */
  function leave(html: RichTextHtml): void {
    // While the cell exists, a second call merely flushes again. For an orphaned one, `hasLeft`
    // keeps the rescue from happening twice.
    if (!isOrphaned(id)) saver.flush();
    else if (!hasLeft.current) rescue(html);
  }

  /** Somebody has deleted the row or column. What was written in it brings it back. */
  function rescue(html: RichTextHtml): void {
    hasLeft.current = true;
    // Only words that were written here and aren't blank are worth bringing a row back for. A cell
    // that was just opened, or emptied, is reported as gone.
    if (hasWritten.current && !isBlankHtml(html)) saver.change(html, "rescued");
    else dispatch(["table/cell-gone", id]);
  }

  const goOn =
    (direction: "next" | "previous"): Command =>
    (...editor) => {
      // Flushed before the move, while the saver still writes to this cell's address.
      saver.flush();
      return sending(["table/edit-neighbour", direction])(...editor);
    };

  return (
    <>
      <Seat {...{ id, host, container, cell }} />
      {createPortal(
        <TextEditor
          id={id}
          kind="table-cell"
          stay={writing}
          takesStrayKeys
          content={content}
          className="table-cell-content text"
          style={cellContentStyle(table, cell)}
          testId="table-cell-editor"
          placeholder={t("table/placeholder")}
          keys={{
            Escape: sending(["editor/escape"]),
            Tab: goOn("next"),
            "Shift-Tab": goOn("previous"),
            ...historyKeys(saver.flush),
          }}
          onReady={(view) => placeCaret(view, press.current, writing)}
          onKeyDown={useKeystrokeTiming(content, "table-cell")}
          onChange={(html) => {
            // Tells `rescue` that there is something of the person's to keep.
            hasWritten.current = true;
            saver.change(html, String(editorView(id)?.dom.offsetHeight));
          }}
          onSelection={({ kind }) => kind === "range" && saver.flush()}
          onTyping={(typing) => dispatch(["text-editor/set-typing", id, typing])}
          onBlur={leave}
        />,
        host,
      )}
    </>
  );
};
