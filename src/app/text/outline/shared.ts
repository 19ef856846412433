import { replaceDoc } from "app/text/editor/replace";
import { outlineFromText, outlineState, outlineText } from "app/text/outline/editor";
import { findResource } from "lib/resource-proxy";
import { mergeTexts } from "model/rich-html/merge";
import type { Uuid } from "model/types";
import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { getState } from "store/state";
import { watchSub } from "store/subs";

export interface SharedOutline {
  /** Before the editor stores it. */
  readonly storing: (doc: Node) => void;
  readonly stop: () => void;
}

/**
 * A person may have an outline open in several windows, and each stores it whole. Of two that do so at once the backend
 * keeps one, and the other window adds its own words to that.
 */
export function shareOutline(id: Uuid, view: EditorView, save: () => void): SharedOutline {
  const manager = findResource(["object-manager", "user-vspace", getState().session.user?.userId ?? ""]);
  let stored = view.state.doc;
  /** What the other windows have begun with. */
  let common = stored;

  function toShow(): Node {
    const { doc } = view.state;
    if (doc.eq(common)) return stored;
    return outlineFromText(mergeTexts(outlineText(common), outlineText(stored), outlineText(doc)));
  }

  function receive(doc: Node): void {
    if (doc.eq(stored)) return;
    stored = doc;
    const transaction = view.state.tr.setMeta("addToHistory", false);
    replaceDoc(transaction, toShow());
    view.updateState(view.state.apply(transaction));
    common = stored;
    if (!view.state.doc.eq(stored)) save();
  }

  const stops = [
    watchSub("outline/current", [], (now) => now?.id === id && receive(outlineState(now.editorState).doc)),
    manager?.listen("pull-succeeded", () => {
      if (manager.isSynced()) common = stored;
    }),
  ];
  return {
    storing(doc) {
      stored = doc;
    },
    stop() {
      for (const stop of stops) stop?.();
    },
  };
}
