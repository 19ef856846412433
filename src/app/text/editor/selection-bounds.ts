/*
 * Measures where a selection is drawn, relative to the corner of a given element.
 */
import type { Edges } from "model/types";
import type { EditorView } from "prosemirror-view";

/** Screen pixels from the top-left corner of `origin`. */
export function selectionBounds(view: EditorView, origin: Element): Edges {
  const { from, to } = view.state.selection;
  // The sides look into the selection: at a line wrap, the end is measured on the line it closes,
  // not on the next.
  const [start, end] = [view.coordsAtPos(from, 1), view.coordsAtPos(to, -1)];
  const { left, top } = origin.getBoundingClientRect();
  return { xStart: start.left - left, xEnd: end.right - left, yStart: start.top - top, yEnd: end.bottom - top };
}
