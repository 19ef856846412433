import "app/text/editor/fx";
import "components/slides/block/rich-text.css";
import { type EditorOptions, type MountedEditor, mountEditor } from "components/text/editor/mount";
import { classes } from "headless/attributes";
import { useEventCallback } from "headless/refs";
import type { EditorView } from "prosemirror-view";
import { useLayoutEffect, useRef } from "react";
import type { ClassName, Style, View } from "views";
import "./styles.css";

interface TextEditorProps extends EditorOptions {
  /** true */
  readonly autoFocus?: boolean;
  /** The place to put the caret somewhere, once in a stay. It has the focus by then: what is written earlier is a step of undo by itself. */
  readonly onReady?: (view: EditorView) => void;
  readonly className?: ClassName;
  readonly style?: Style;
  readonly testId?: string;
}

/** The one editor of rich text. Another text needs another key. */
export const TextEditor: View<TextEditorProps> = (props) => {
  const { id, content, className, style, testId } = props;
  const host = useRef<HTMLDivElement>(null);
  const editor = useRef<MountedEditor>(undefined);
  const latest = useEventCallback(() => props);

  useLayoutEffect(() => {
    const mounted = mountEditor(host.current as HTMLElement, latest);
    editor.current = mounted;
    const { onReady, autoFocus = true } = latest();
    if (autoFocus) mounted.view.focus();
    if (!mounted.goesOn) onReady?.(mounted.view);
    return mounted.destroy;
  }, [latest]);

  useLayoutEffect(() => editor.current?.receive(content), [content]);

  // Size or alignment may have changed, and the selection lies elsewhere then.
  const look = JSON.stringify([className, style]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the look is what calls for it
  useLayoutEffect(() => editor.current?.report(), [look]);

  return (
    <div
      ref={host}
      id={`text-editor-${id}`}
      className={classes("rich-text-editor", className)}
      style={style}
      data-uuid={id}
      data-test-id={testId}
    />
  );
};
