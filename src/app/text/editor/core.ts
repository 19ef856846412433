import type { ListType } from "app/text/editor/schema";
import type { InlineAttribute } from "model/rich-html";
import type { BlockId, Edges, SlideId, TextAttributes } from "model/types";
import type { EditorView } from "prosemirror-view";

/** The block being written in (a table for its cell), or the slide whose notes are. */
export type TextEditorId = BlockId | SlideId;

export type TextEditorKind = "text-block" | "table-cell" | "speaker-notes";

export interface TextSelection {
  readonly kind: "cursor" | "range";
  readonly index: number;
  readonly length: number;
  readonly listTypes: readonly ListType[];
  /** Of a range: px, from the editor element's top-left corner. */
  readonly bounds?: Edges;
  /** The whole text is selected. */
  readonly all: boolean;
}

/** What a run of the selection has of its own; the size in em of the block's. */
export type RunFormats = Pick<TextAttributes, InlineAttribute> & { readonly href?: string };

const views = new Map<TextEditorId, EditorView>();

/** The mounted editor of that id. Look it up anew each time: it may be gone. */
export function editorView(id: TextEditorId): EditorView | undefined {
  return views.get(id);
}

/** Gives the way to take it out again. */
export function registerEditor(id: TextEditorId, view: EditorView): () => void {
  views.set(id, view);
  return () => {
    if (views.get(id) === view) views.delete(id);
  };
}

/** Screen pixels from the top-left corner of `origin`. */
export function selectionBounds(view: EditorView, origin: Element): Edges {
  const { from, to } = view.state.selection;
  const [start, end] = [view.coordsAtPos(from, 1), view.coordsAtPos(to, -1)];
  const { left, top } = origin.getBoundingClientRect();
  return { xStart: start.left - left, xEnd: end.right - left, yStart: start.top - top, yEnd: end.bottom - top };
}
