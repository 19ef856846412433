import { earlyWords, editorState } from "app/editor/db";
import { isBesideOthers } from "app/editor/operations/text-ends";
import { useKeystrokeTiming } from "app/services/performance";
import { indentItems, outdentItems } from "app/text/editor/commands";
import { editorView } from "app/text/editor/core";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { selectAll, sending } from "app/text/editor/plugins/keys";
import { t } from "app/text/texts";
import { useTextSaver } from "components/slides/block/text/editable/saving";
import { textLook } from "components/slides/block/text/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { historyKeys } from "components/text/editor/history-keys";
import { type Press, useMousePosition } from "components/text/editor/mouse-position";
import { TextEditor } from "components/text/editor/views";
import { classes } from "headless/attributes";
import { useEventCallback } from "headless/refs";
import type { BlockId } from "model/types";
import { chainCommands } from "prosemirror-commands";
import { type Command, EditorState, Selection } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { useLayoutEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";
import type { View } from "views";

/** Where a key led or the person clicked; without either all is selected, to be typed over. */
function placeCaret(view: EditorView, id: BlockId, press: Press | undefined): void {
  const { text, at } = earlyWords(getState(), id);
  const { doc, tr } = view.state;
  if (at) view.dispatch(tr.setSelection(at === "start" ? Selection.atStart(doc) : Selection.atEnd(doc)));
  else if (press?.block?.contains(view.dom)) {
    const position = view.posAtCoords(press)?.pos;
    view.dispatch(
      tr.setSelection(position === undefined ? Selection.atEnd(doc) : Selection.near(doc.resolve(position))),
    );
  } else selectAll(view.state, view.dispatch);
  if (text) view.dispatch(view.state.tr.insertText(text));
  dispatch(["editor/early-words-taken", id]);
}

/** The menus of the toolbar leave the focus in the text; an open one goes first. */
const escapeKey: Command = (state, _, view) => {
  const closing = readSub("popover/nested") ? "popover/close-nested" : readSub("popover/open-name") && "popover/close";
  // The focus would be lost with the editor, and Tab lead past the other blocks.
  if (!closing) view?.dom.closest<HTMLElement>(".slide-share > *")?.focus({ preventScroll: true });
  return sending(closing ? [closing] : ["editor/escape"])(state);
};

/** Whoever presses Tab to indent would go on to the next text, and delete it by the Backspace that is to take the Tab back. */
const staying = (command: Command): Command => chainCommands(command, () => true);

/** Differs when the room may. Every letter changes the width of a text that doesn’t wrap, or may run into something. */
function roomTaken(editor: HTMLElement | undefined, wraps: boolean): string {
  return wraps ? String(editor?.offsetHeight) : `${editor?.offsetHeight} ${editor?.textContent}`;
}

/** Takes the words that were typed in a text which was left again before this script had come. */
export const LeftText: View<BlockViewProps<"text" | "shape"> & { opening: { readonly current?: Press } }> = (props) => {
  const { block, opening } = props;
  const host = useRef<HTMLDivElement>(null);
  const takeWords = useEventCallback(() => {
    const view = new EditorView(host.current, { state: EditorState.create({ doc: htmlToDoc(block.body) }) });
    placeCaret(view, block.id, opening.current);
    dispatch(["editor/set-attributes", [block.id], { body: docToHtml(view.state.doc) }]);
    view.destroy();
  });
  useLayoutEffect(takeWords, [takeWords]);
  const { className, style } = textLook(props);
  return <div ref={host} className={classes("rich-text-editor", className)} style={style} />;
};

export const WritingText: View<BlockViewProps<"text" | "shape">> = (props) => {
  const { id, body, type } = props.block;
  const { className, style } = textLook(props);
  const shrinks = type === "shape" && props.block.textFit !== undefined;
  const [wasBare] = useState(body === undefined);
  // They stay the same object for as long as one block is written in.
  const [stay] = useState(() => editorState(getState())?.activities);
  const saver = useTextSaver((html, keepsRoom) => {
    // As it was before the first letter, else an undo that leads there would leave a step with nothing to see.
    const words = wasBare && html === "<p></p>" ? undefined : html;
    dispatch(["text-editor/save-text", id, words, keepsRoom && !shrinks]);
  });
  const press = useMousePosition();
  const wraps = style.whiteSpace !== "pre";
  return (
    <TextEditor
      id={id}
      kind="text-block"
      stay={stay}
      takesStrayKeys
      content={body}
      className={[className, "text-v2"]}
      style={{ ...style, whiteSpace: wraps ? "pre-wrap" : "pre" }}
      testId="text-editor-v2"
      placeholder={type === "text" ? t("text/placeholder") : undefined}
      keys={{
        Escape: escapeKey,
        Tab: staying(indentItems),
        "Shift-Tab": staying(outdentItems),
        ...historyKeys(saver.flush),
      }}
      onReady={(view) => placeCaret(view, id, press.current)}
      onKeyDown={useKeystrokeTiming(body, "text-block")}
      onChange={(html) =>
        saver.change(html, roomTaken(editorView(id)?.dom, wraps && !isBesideOthers(getState(), id)), body)
      }
      // What is selected is about to be formatted, perhaps by an event that reads the stored text.
      onSelection={({ kind }) => kind === "range" && saver.flush()}
      onTyping={(typing) => dispatch(["text-editor/set-typing", id, typing])}
      onBlur={saver.flush}
    />
  );
};
