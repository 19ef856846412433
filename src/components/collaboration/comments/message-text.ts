/*
 * Mounts a ProseMirror view and mirrors its state into React. A transaction goes through `show`,
 * which updates the view and then the mirror, and is reported through `onChange` only if it
 * changed the document. Text put in by `show` directly, as with a newer kept text, is not
 * reported, so it isn't saved back as if somebody had typed it.
 */
import type { Html } from "api/ids";
import { docToMessage, messageToDoc } from "app/collaboration/comments/editor/schema";
import { messageState } from "app/collaboration/comments/editor/state";
import { useEventCallback } from "components/kit/hooks";
import { isBlankHtml } from "model/rich-html";
import type { EditorState } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { useEffect, useLayoutEffect, useRef, useState } from "react";

interface TextOptions {
  /** At first, and whenever another window has gone on with it, posted it or dropped it. */
  readonly kept: Html;
  readonly earlier?: Html;
  readonly onChange: (message: Html) => void;
  readonly onKeyDown: (event: KeyboardEvent) => boolean;
}

/** The engine keeps the text; what it holds is mirrored for the views around it. */
export function useMessageText(options: TextOptions) {
  const [first] = useState(() => messageState(options.kept));
  const [state, setState] = useState(first);
  const host = useRef<HTMLDivElement>(null);
  const view = useRef<EditorView>(undefined);
  // The effect that mounts the view depends on these: were they new at each render, the view would
  // be destroyed and rebuilt each time.
  const [onChange, onKeyDown] = [useEventCallback(options.onChange), useEventCallback(options.onKeyDown)];
  const show = useEventCallback((next: EditorState) => {
    view.current?.updateState(next);
    setState(next);
  });
  // A layout effect, so that the view exists by the time the editor's own layout effect sets
  // attributes on it.
  useLayoutEffect(() => {
    const mounted = new EditorView(host.current, {
      state: first,
      handleKeyDown: (_view, event) => onKeyDown(event),
      dispatchTransaction(transaction) {
        // Must come before the report, which reads the document from the updated view.
        show(mounted.state.apply(transaction));
        if (transaction.docChanged) onChange(docToMessage(mounted.state.doc));
      },
    });
    view.current = mounted;
    return () => mounted.destroy();
  }, [first, show, onChange, onKeyDown]);
  useEffect(() => {
    const mounted = view.current;
    // The field can keep the focus inside a window that has lost it, so both are asked. Text in
    // use is left alone; in a background window it follows the kept text.
    const isInUse = mounted?.hasFocus() && mounted.dom.ownerDocument.hasFocus();
    const next = messageState(options.kept);
    if (mounted && !isInUse && !next.doc.eq(mounted.state.doc)) show(next);
  }, [options.kept, show]);
  useEffect(() => {
    const mounted = view.current;
    if (!mounted || !options.earlier) return;
    const { tr, doc } = mounted.state;
    // An empty field simply takes the earlier text. Otherwise it is inserted after the last
    // paragraph: a document holding only the paragraph "ab" has size 4, and 4 is the position
    // behind it. That change is dispatched, and so reported and saved.
    if (isBlankHtml(docToMessage(doc))) show(messageState(options.earlier));
    else mounted.dispatch(tr.insert(doc.content.size, messageToDoc(options.earlier).content));
  }, [options.earlier, show]);
  return { host, view, state, show };
}
