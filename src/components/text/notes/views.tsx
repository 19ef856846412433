/*
 * Edits the speaker notes of one slide, with a toolbar that appears at the selection. The inner
 * editor wraps the shared text editor and tracks the focus; the outer one adds delayed saving, the
 * history keys and the hand-over of focus from the option bar. Text flows up through the change
 * callback into the debounced save, and leaving the editor flushes what is still waiting.
 */
import type { Keys } from "app/text/editor/plugins/keys";
import { t } from "app/text/texts";
import { useDebouncedCallback } from "components/kit/hooks";
import { historyKeys } from "components/text/editor/history-keys";
import { TextEditor } from "components/text/editor/views";
import { NotesToolbar } from "components/text/notes/toolbar";
import { classes } from "headless/attributes";
import type { RichTextHtml, SlideId } from "model/types";
import { type Command, Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { useEffect, useRef, useState } from "react";
import { dispatch, isHandled } from "store/events";
import { useSub } from "store/views";
import type { ClassName, View } from "views";
import "./colours.css";
import "./styles.css";

const SAVE_DELAY_MS = 500;

interface Notes {
  readonly slideId: SlideId;
  readonly content?: RichTextHtml;
}

interface NotesEditorProps extends Notes {
  readonly onChange: (notes: RichTextHtml) => void;
  /** Also when the editor goes away. */
  readonly onBlur?: () => void;
  /**
   * Left out, the text editor still takes the focus by its own default, but the caret is moved to
   * the end only when this is set.
   */
  readonly autoFocus?: boolean;
  readonly placeholder?: string;
  readonly className?: ClassName;
  /**
   * Merged after the built-in Escape, so an Escape given here replaces it.
   */
  readonly keys?: Keys;
  readonly takesStrayKeys?: boolean;
}

/**
 * Returning true marks the key as handled, so no later binding gets it.
 */
const leave: Command = (_state, _dispatch, view) => {
  view?.dom.blur();
  return true;
};

/** Who opens notes that are there goes on writing them. */
function placeCaret(view: EditorView): void {
  const { doc, tr } = view.state;
  view.dispatch(tr.setSelection(Selection.atEnd(doc)));
}

export const SpeakerNotesEditor: View<NotesEditorProps> = ({ slideId, className, placeholder, keys, ...editor }) => {
  // React's focus and blur events bubble, so going from the text to a toolbar button inside the
  // wrapper keeps this true. Leaving the wrapper, or losing focus to nothing, makes it false.
  const [hasFocus, setHasFocus] = useState(false);
  const bounds = useSub("text-editor/selection-bounds", slideId);
  // Keeps the toolbar up while the link popover is open, even if the focus has left the wrapper
  // for it.
  const isLinking = useSub("popover/named", "text-toolbar/link") !== undefined;
  const isActive = useSub("text-editor/active-id") === slideId;
  function focus(): void {
    setHasFocus(true);
    // Sent only where something handles the event, as the editor can also stand where no handler
    // is registered.
    if (isHandled("editor/clear-selection")) dispatch(["editor/clear-selection"]);
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears of the editor and the toolbar inside
    <div
      id="speaker-notes-text-v2"
      className={classes("speaker-notes-editor", className)}
      onFocus={focus}
      onBlur={({ currentTarget, relatedTarget }) => setHasFocus(currentTarget.contains(relatedTarget))}
    >
      <TextEditor
        key={slideId}
        {...editor}
        id={slideId}
        kind="speaker-notes"
        keys={{ Escape: leave, ...keys }}
        placeholder={placeholder ?? t("notes/placeholder")}
        onReady={editor.autoFocus ? placeCaret : undefined}
        testId="speaker-notes-editor"
      />
      {bounds && isActive && (hasFocus || isLinking) && <NotesToolbar slideId={slideId} bounds={bounds} />}
    </div>
  );
};

interface SpeakerNotesProps extends Notes {
  readonly onSave: (slideId: SlideId, notes: RichTextHtml) => void;
}

/** The notes panel of the editor; saves 500 ms after the last key, and at once when it goes away. */
export const SpeakerNotes: View<SpeakerNotesProps> = ({ slideId, content, onSave }) => {
  // The slide id travels as an argument beside the notes, so a save still waiting when the slide
  // changes goes to the slide it was written for.
  const save = useDebouncedCallback(onSave, SAVE_DELAY_MS);
  const container = useRef<HTMLDivElement>(null);
  // Its button leads on into it; the notes of the next slide leave the focus where it is.
  useEffect(() => {
    // The text editor mounts in a layout effect, which has run by now, so its element can be
    // found.
    const panel = container.current;
    const notes = panel?.querySelector<HTMLElement>("[contenteditable]");
    if (!notes?.ownerDocument.activeElement?.closest(".option-bar")) return;
    // Focus comes first, then the selection: everything is selected and collapsed to its end,
    // which leaves the caret behind the last word.
    notes.focus();
    const selection = notes.ownerDocument.getSelection();
    selection?.selectAllChildren(notes);
    selection?.collapseToEnd();
  }, []);
  return (
    <div ref={container} id="speaker-notes-container">
      <SpeakerNotesEditor
        key={slideId}
        slideId={slideId}
        content={content}
        className="option-panel-notes-area"
        autoFocus={false}
        onChange={(notes) => save(slideId, notes)}
        onBlur={save.flush}
        keys={historyKeys(save.flush)}
      />
    </div>
  );
};
