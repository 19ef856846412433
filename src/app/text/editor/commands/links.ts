import { withMark } from "app/text/editor/commands/formats";
import { changeMarks, type Run, selectedRuns } from "app/text/editor/commands/runs";
import { markType } from "app/text/editor/schema";
import { linkifyit } from "linkify-it";
import { readLink } from "model/links";
import type { Mark } from "prosemirror-model";
import { type Command, type EditorState, TextSelection } from "prosemirror-state";

const link = markType("link");
const LINK_STYLES = ["color", "text-decoration"] as const;
const recogniser = linkifyit({ fuzzyLink: true });

/** The address that the text is, all of it; "file.txt" is none. */
export function recognizeLink(text: string): string | undefined {
  // Without a scheme the recogniser knows only the oldest endings.
  const address = text.replace(/^www\./i, "https://$&");
  return recogniser.match(address)?.[0]?.raw === address ? readLink(text)?.href : undefined;
}

/** Stretches of linked text; touching runs with one address are one. */
function linkStretches({ doc }: EditorState): readonly (readonly Run[])[] {
  const stretches: Run[][] = [];
  doc.descendants(({ marks, nodeSize }, from) => {
    const href = link.isInSet(marks)?.attrs.href;
    if (!href) return;
    const last = stretches.at(-1)?.at(-1);
    if (last?.to !== from || link.isInSet(last.marks)?.attrs.href !== href) stretches.push([]);
    stretches.at(-1)?.push({ marks, from, to: from + nodeSize });
  });
  return stretches;
}

/** The runs of the whole link that the selection is, or lies strictly inside; else those of the selection. */
function linkRuns(state: EditorState): readonly Run[] {
  const { from, to } = state.selection;
  const whole = linkStretches(state).find((runs) => {
    const [start = 0, end = 0] = [runs[0]?.from, runs.at(-1)?.to];
    return (start === from && end === to) || (start < from && to < end);
  });
  return whole ?? selectedRuns(state);
}

/** Colour and decoration go along, into the link or out of it. */
function withLink(marks: readonly Mark[], href: string | undefined): readonly Mark[] {
  const own = (name: (typeof LINK_STYLES)[number]) =>
    markType(name).isInSet(marks)?.attrs[name] || link.isInSet(marks)?.attrs[name];
  const relinked = href ? link.create({ href }).addToSet(marks) : link.removeFromSet(marks);
  return LINK_STYLES.reduce(
    (next, name) => withMark(next, name, (href || own(name) !== "none") && own(name) ? own(name) : undefined),
    relinked,
  );
}

export const removeLink: Command = changeMarks((marks) => withLink(marks, undefined), linkRuns);

/** Links the selection, or the link around it anew; where nothing is selected the address becomes the text. */
export function setLink(address: string): Command {
  return (state, dispatch) => {
    const href = readLink(address)?.href;
    if (!href) return false;
    const { from, to } = state.selection;
    const runs = linkRuns(state);
    if (state.doc.textBetween(runs[0]?.from ?? from, runs.at(-1)?.to ?? to).trim()) {
      return changeMarks((marks) => withLink(marks, href), linkRuns)(state, dispatch);
    }
    const at = Math.max(from, 1);
    const transaction = state.tr.insert(at, state.schema.text(address, withLink(runs[0]?.marks ?? [], href)));
    dispatch?.(transaction.setSelection(TextSelection.create(transaction.doc, at + address.length)));
    return true;
  };
}

/** For typed or pasted text: applies only when it is an address. */
export function insertLink(text: string): Command {
  return (state, dispatch) => recognizeLink(text) !== undefined && setLink(text)(state, dispatch);
}
