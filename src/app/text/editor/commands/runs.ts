import type { Mark } from "prosemirror-model";
import type { Command, EditorState } from "prosemirror-state";

/** Characters with the same marks. */
export interface Run {
  readonly marks: readonly Mark[];
  readonly from: number;
  readonly to: number;
}

/** The runs of the selection; for a caret an empty one, with the marks that the next key gets. */
export function selectedRuns({ doc, selection, storedMarks }: EditorState): readonly Run[] {
  const { from, to, $from } = selection;
  const runs: Run[] = [];
  if (from < to) {
    doc.nodesBetween(from, to, ({ isInline, marks, nodeSize }, position) => {
      if (isInline) runs.push({ marks, from: Math.max(from, position), to: Math.min(to, position + nodeSize) });
    });
  }
  return runs.length > 0 ? runs : [{ marks: storedMarks ?? $from.marks(), from, to: from }];
}

/** Gives each run the marks that `change` makes of its own. */
export function changeMarks(
  change: (marks: readonly Mark[]) => readonly Mark[],
  runsOf: (state: EditorState) => readonly Run[] = selectedRuns,
): Command {
  return (state, dispatch) => {
    const transaction = state.tr;
    for (const { marks, from, to } of runsOf(state)) {
      const next = change(marks);
      if (from === to) {
        transaction.setStoredMarks(next);
        continue;
      }
      for (const mark of marks) if (!mark.isInSet(next)) transaction.removeMark(from, to, mark);
      for (const mark of next) if (!mark.isInSet(marks)) transaction.addMark(from, to, mark);
    }
    dispatch?.(transaction);
    return true;
  };
}
