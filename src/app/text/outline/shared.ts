/*
 * Keeps an open editor in step with what other windows store for its outline, joining their text
 * with keys not stored yet. `stored` is the base of that join, so `storing` has to run before each
 * save, or the editor's own write would come back as a foreign one.
 */
import { takeOverForeign } from "app/text/editor/replace";
import { outlineState } from "app/text/outline/editor";
import { joinDocs } from "app/text/outline/join";
import type { Uuid } from "model/types";
import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { watchSub } from "store/subs";

export interface SharedOutline {
  /** Before the editor stores it. */
  readonly storing: (doc: Node) => void;
  readonly stop: () => void;
}

/** Shows what the person's other windows write, with the latest keys, which aren't stored yet. */
export function shareOutline(id: Uuid, view: EditorView, save: () => void): SharedOutline {
  let stored = view.state.doc;

  function receive(doc: Node): void {
    if (doc.eq(stored)) return;
    const shown = joinDocs(stored, doc, view.state.doc);
    stored = doc;
    view.updateState(view.state.apply(takeOverForeign(view.state, shown)));
    // The view still has words that the stored outline lacks.
    if (!view.state.doc.eq(stored)) save();
  }

  return {
    storing(doc) {
      stored = doc;
    },
    stop: watchSub("outline/current", [], (now) => now?.id === id && receive(outlineState(now.editorState).doc)),
  };
}
