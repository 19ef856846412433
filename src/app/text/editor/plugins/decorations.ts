/*
 * Builds ProseMirror plugins that change how text is drawn while the document stays as it is. The
 * highlight passes its state along as transaction metadata: previewStyle marks a transaction,
 * focus and blur send marks of their own, and the plugin merges these into the state that its
 * decorations are drawn from. A preview therefore shows only once the marked transaction is
 * dispatched to an editor that has this plugin.
 */
import { fontFamilyCss } from "model/theme/core";
import type { Mark } from "prosemirror-model";
import { type EditorState, Plugin, PluginKey, type Transaction } from "prosemirror-state";
import { Decoration, DecorationSet, type EditorView } from "prosemirror-view";

/** Emoji among words in a font of their own need the others. */
export function fontFallbacks(): Plugin {
  function fontView({ attrs }: Mark, { dom: { ownerDocument } }: EditorView) {
    const dom = ownerDocument.createElement("span");
    dom.style.fontFamily = fontFamilyCss(attrs["font-family"]) ?? "";
    return { dom };
  }
  return new Plugin({ props: { markViews: { "font-family": fontView } } });
}

export function placeholder(text: () => string | undefined): Plugin {
  function decorations({ doc }: EditorState): DecorationSet | undefined {
    // An empty paragraph takes two places, one for its start and one for its end, so 0 to 2 below
    // spans exactly that node.
    const isEmpty = doc.childCount === 1 && doc.firstChild?.isTextblock && doc.content.size === 2;
    if (!isEmpty || !text()) return undefined;
    return DecorationSet.create(doc, [
      Decoration.node(0, 2, { class: "with-placeholder", "data-placeholder": text() }),
    ]);
  }
  return new Plugin({ props: { decorations } });
}

interface Highlight {
  /** Declarations that the selection is shown with; they are no part of the text. */
  readonly preview?: string;
  readonly blurred?: boolean;
}

const highlightKey = new PluginKey<Highlight>("highlight");

export function previewStyle(transaction: Transaction, preview: string | undefined): Transaction {
  return transaction.setMeta(highlightKey, { preview });
}

/** Shows previews, and keeps the selection visible while a field of a toolbar has the focus. */
export function selectionHighlight(): Plugin<Highlight> {
  const setBlurred = (blurred: boolean) => (view: EditorView) => {
    // Focus is always reported, so that the mark goes away; blur only with a selection, as a caret
    // has nothing to highlight.
    if (!view.state.selection.empty || !blurred) view.dispatch(view.state.tr.setMeta(highlightKey, { blurred }));
  };
  return new Plugin<Highlight>({
    key: highlightKey,
    state: {
      init: () => ({}),
      // The order matters: a new text or selection drops the old preview, but metadata comes last,
      // so a transaction that moves the selection and brings a preview keeps it. A mark with only
      // one field leaves the other alone.
      apply: (transaction, highlight) => ({
        ...highlight,
        ...((transaction.docChanged || transaction.selectionSet) && { preview: undefined }),
        ...transaction.getMeta(highlightKey),
      }),
    },
    props: {
      handleDOMEvents: { focus: setBlurred(false), blur: setBlurred(true) },
      decorations(state) {
        const { preview, blurred } = highlightKey.getState(state) ?? {};
        const { from, to, empty } = state.selection;
        if (empty || !(preview || blurred)) return undefined;
        const attributes = { style: preview, class: blurred ? "blurred-selection" : undefined };
        return DecorationSet.create(state.doc, [Decoration.inline(from, to, attributes)]);
      },
    },
  });
}
