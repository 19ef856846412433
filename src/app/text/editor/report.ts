/*
 * Turns the state of an editor view into a plain record of its selection and of the formats found
 * in it. Positions are ProseMirror's, so `index` counts node boundaries as well as letters.
 */
import { formatsOf, selectedListTypes } from "app/text/editor/commands";
import { selectedRuns } from "app/text/editor/commands/runs";
import { selectionBounds, type TextEditorKind } from "app/text/editor/core";
import type { EditorReport } from "app/text/editor/db";
import { Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";

export function reportOf(view: EditorView, kind: TextEditorKind, withBounds: boolean): EditorReport {
  const { state } = view;
  const { from, to, empty } = state.selection;
  const formats = selectedRuns(state).map((run) => formatsOf(run.marks));
  // `all` compares with the first and last places a selection can have, since the document's own
  // ends lie outside its paragraphs. Formats are keyed by their JSON, so runs that look alike give
  // one entry.
  return {
    kind,
    selection: {
      kind: empty ? "cursor" : "range",
      index: from,
      length: to - from,
      listTypes: selectedListTypes(state),
      all: !empty && from <= Selection.atStart(state.doc).from && to >= Selection.atEnd(state.doc).to,
      ...(!empty && withBounds && { bounds: selectionBounds(view, view.dom.parentElement as HTMLElement) }),
    },
    formats: [...new Map(formats.map((one) => [JSON.stringify(one), one])).values()],
  };
}
