import { formatsOf, selectedListTypes } from "app/text/editor/commands";
import { selectedRuns } from "app/text/editor/commands/runs";
import type { TextEditorKind } from "app/text/editor/core";
import type { EditorReport } from "app/text/editor/db";
import type { Edges } from "model/types";
import { Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";

/** Screen pixels from the top-left corner of the editor's box, in whose middle the text may stand. */
function selectionBounds(view: EditorView): Edges {
  const { from, to } = view.state.selection;
  const [start, end] = [view.coordsAtPos(from, 1), view.coordsAtPos(to, -1)];
  const { left, top } = (view.dom.parentElement as HTMLElement).getBoundingClientRect();
  return { xStart: start.left - left, xEnd: end.right - left, yStart: start.top - top, yEnd: end.bottom - top };
}

export function reportOf(view: EditorView, kind: TextEditorKind, withBounds: boolean): EditorReport {
  const { state } = view;
  const { from, to, empty } = state.selection;
  const formats = selectedRuns(state).map((run) => formatsOf(run.marks));
  return {
    kind,
    selection: {
      kind: empty ? "cursor" : "range",
      index: from,
      length: to - from,
      listTypes: selectedListTypes(state),
      all: !empty && from <= Selection.atStart(state.doc).from && to >= Selection.atEnd(state.doc).to,
      ...(!empty && withBounds && { bounds: selectionBounds(view) }),
    },
    formats: [...new Map(formats.map((one) => [JSON.stringify(one), one])).values()],
    blank: state.doc.content.size === 2,
  };
}
