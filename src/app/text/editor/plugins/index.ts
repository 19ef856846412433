/*
 * Puts together the plugins of an editor, from the caller's keys to undo. The caller passes
 * functions, not values, and the handlers call them when a key is pressed or decorations are
 * drawn.
 */
import { clipboard } from "app/text/editor/plugins/clipboard";
import { fontFallbacks, placeholder, selectionHighlight } from "app/text/editor/plugins/decorations";
import { typingRules } from "app/text/editor/plugins/input-rules";
import { editingKeys, type Keys } from "app/text/editor/plugins/keys";
import { pointer } from "app/text/editor/plugins/pointer";
import { sharedUndo } from "app/text/editor/plugins/shared-undo";
import { dropCursor } from "prosemirror-dropcursor";
import { keydownHandler, keymap } from "prosemirror-keymap";
import { Plugin } from "prosemirror-state";

/** Keys and placeholder are asked for each time, so that they can change while the editor lives. */
export function editorPlugins(own: { keys: () => Keys; placeholder: () => string | undefined }): readonly Plugin[] {
  // ProseMirror asks plugins in this order and stops at the first that handles a key, so the
  // caller's keys win over editingKeys.
  return [
    new Plugin({ props: { handleKeyDown: (view, event) => keydownHandler(own.keys())(view, event) } }),
    typingRules(),
    keymap(editingKeys),
    clipboard(),
    pointer(),
    dropCursor({ color: "currentColor", width: 2 }),
    fontFallbacks(),
    selectionHighlight(),
    placeholder(own.placeholder),
    sharedUndo(),
  ];
}
