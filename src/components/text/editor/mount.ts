import { normalizeLists } from "app/text/editor/commands";
import { registerEditor, type TextEditorId, type TextEditorKind, type TextSelection } from "app/text/editor/core";
import { textEditors } from "app/text/editor/db";
import { Echoes } from "app/text/editor/echoes";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { editorPlugins } from "app/text/editor/plugins";
import type { Keys } from "app/text/editor/plugins/keys";
import { isReplay } from "app/text/editor/plugins/shared-undo";
import { keepApart, takeOverForeign } from "app/text/editor/replace";
import { reportOf } from "app/text/editor/report";
import { t } from "app/text/texts";
import { takeStrayKeys } from "components/frame/shortcuts/stray-keys";
import { listen } from "headless/listen";
import { debounce } from "lib/async/debounce";
import type { LastBegun } from "model/rich-html/letters";
import type { RichTextHtml } from "model/types";
import type { Node } from "prosemirror-model";
import { EditorState, type Transaction } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { dispatch } from "store/events";
import { getState } from "store/state";

const TYPING_PAUSE_MS = 1000;

export interface EditorOptions {
  readonly id: TextEditorId;
  readonly kind: TextEditorKind;
  /** Lives for as long as one stay in the text. An editor that is mounted anew for it goes on with the words and the caret. */
  readonly stay?: object;
  /** A later value replaces the text and keeps the selection. The editor's own, however late, is passed by. */
  readonly content?: RichTextHtml;
  /** After each change. */
  readonly onChange?: (html: RichTextHtml) => void;
  /** With the last text; also when the editor goes away. */
  readonly onBlur?: (html: RichTextHtml) => void;
  readonly onSelection?: (selection: TextSelection) => void;
  readonly onTyping?: (typing: boolean) => void;
  readonly onKeyDown?: (event: KeyboardEvent) => void;
  /** Before the editor's own keys. */
  readonly keys?: Keys;
  readonly placeholder?: string;
  /** It shows as open as long as it is there, wherever the focus is. */
  readonly takesStrayKeys?: boolean;
}

export interface MountedEditor {
  readonly view: EditorView;
  /** It has taken the place of one that was drawn elsewhere. */
  readonly goesOn: boolean;
  /** The text as it is stored now. */
  readonly receive: (content: RichTextHtml | undefined) => void;
  /** Tells of the selection anew, as when the text has been laid out in another way. */
  readonly report: () => void;
  readonly destroy: () => void;
}

function typingReporter(options: () => EditorOptions) {
  let isTyping = false;
  function set(typing: boolean): void {
    if (typing !== isTyping) options().onTyping?.(typing);
    isTyping = typing;
  }
  const stop = debounce(() => set(false), TYPING_PAUSE_MS);
  function typed(): void {
    set(true);
    stop();
  }
  return { typed, end: stop.flush, isTyping: () => isTyping };
}

/**
 * For 200 ms after the focus has come, the library takes a caret that jumps to the start for the browser's doing and puts
 * it back. After a key it was the person, who pressed Home.
 */
function trustCaret(view: EditorView): void {
  const { input } = view as unknown as { readonly input: { lastFocus: number } };
  input.lastFocus = 0;
}

/**
 * The browser tells of a caret that a key has moved with its next frame only. Whoever is in a field by then would format other
 * words than those that are selected.
 */
function readCaret({ dom: { ownerDocument } }: EditorView): void {
  ownerDocument.dispatchEvent(new Event("selectionchange"));
}

interface OpenText {
  readonly view: EditorView;
  readonly echoes: Echoes;
}

/** By the stay. A block that somebody groups or ungroups is drawn anew while its newest words aren't stored yet. */
const openTexts = new WeakMap<object, OpenText>();

/** `options` gives the latest ones; id, kind and stay are those of the start. */
export function mountEditor(host: HTMLElement, options: () => EditorOptions): MountedEditor {
  const { id, kind, content, stay } = options();
  const before = stay && openTexts.get(stay);
  const echoes = before?.echoes ?? new Echoes(content);
  const typing = typingReporter(options);
  const plugins = editorPlugins({ keys: () => options().keys ?? {}, placeholder: () => options().placeholder });

  let stopSelecting: (() => void) | undefined;

  /** A toolbar would follow the pointer and cover the next line, so the selection has no bounds until it stands. */
  function startSelecting(): void {
    stopSelecting?.();
    function end(): void {
      stopSelecting?.();
      stopSelecting = undefined;
      report();
    }
    stopSelecting = listen(host.ownerDocument, { mouseup: end, drop: end, dragend: end }, { capture: true });
  }

  function report(): void {
    const state = reportOf(view, kind, !stopSelecting);
    dispatch(["text-editor/state-changed", id, state]);
    options().onSelection?.(state.selection);
  }

  const save = () => options().onChange?.(docToHtml(view.state.doc));

  function dispatchTransaction(transaction: Transaction): void {
    const { doc } = view.state;
    view.updateState(view.state.apply(normalizeLists(transaction)));
    if (view.state.doc !== doc) {
      // What the presentation's history undoes next is nobody else's, to be kept apart from what is being typed.
      if (isReplay(transaction)) typing.end();
      else typing.typed();
      echoes.send(view.state.doc);
      save();
    }
    report();
  }

  let latestForeign = textEditors(getState()).foreign;

  /** Gives what has to part the words of somebody who is writing from a colleague's. */
  function show(doc: Node, lastBegun?: LastBegun): Transaction | undefined {
    const before = view.state;
    view.updateState(before.apply(takeOverForeign(before, doc, lastBegun)));
    report();
    return typing.isTyping() ? keepApart(before, view.state) : undefined;
  }

  function receive(html: RichTextHtml | undefined): void {
    const { foreign } = textEditors(getState());
    // Later one may write the very same oneself.
    const isNew = foreign !== latestForeign && foreign?.id === id && foreign.after === html;
    const theirs = isNew ? foreign : undefined;
    latestForeign = foreign;
    const { shown, unsaved } = echoes.receive(html, view.state, theirs);
    const blanks = shown === view.state.doc ? undefined : show(shown, theirs?.lastBegun);
    // The blanks are saved with all the rest. A second save would wait, and take away what comes meanwhile.
    if (blanks) view.dispatch(blanks);
    else if (unsaved) save();
  }

  const finish = () => options().onBlur?.(docToHtml(view.state.doc));
  const label = t(kind === "speaker-notes" ? "notes/name" : "text/name");
  const view = new EditorView(host, {
    state: before?.view.state.reconfigure({ plugins }) ?? EditorState.create({ doc: htmlToDoc(content), plugins }),
    attributes: { class: "rich-text", role: "textbox", "aria-multiline": "true", "aria-label": label },
    dispatchTransaction,
    // A slide always shows whole. Looking for what could be scrolled takes a fifth of a key's time.
    handleScrollToSelection: () => kind !== "speaker-notes",
    handleDOMEvents: {
      focus: () => dispatch(["text-editor/set-focused", id, true]),
      blur() {
        dispatch(["text-editor/set-focused", id, false]);
        finish();
      },
      mousedown: (_view, { button }) => void (button === 0 && startSelecting()),
      keydown(_view, event) {
        trustCaret(view);
        options().onKeyDown?.(event);
      },
      keyup: readCaret,
    },
  });
  if (stay) openTexts.set(stay, { view, echoes });
  const unregister = registerEditor(id, view);
  const stopTaking = options().takesStrayKeys ? takeStrayKeys(view) : undefined;
  report();

  function destroy(): void {
    finish();
    stopSelecting?.();
    typing.end();
    stopTaking?.();
    unregister();
    view.destroy();
    dispatch(["text-editor/closed", id]);
  }
  return { view, goesOn: before !== undefined, receive, report, destroy };
}
