// A person may write in the same outline in two windows, and each stores it whole.
import type { KeyspaceObject, Preference } from "api/objects";
import type { JoinWrites } from "app/documents/objects/manager";
import { replaceDoc } from "app/text/editor/replace";
import { type Outline, outlineOf } from "app/text/outline/core";
import { outlineFromText, outlineState, outlineText } from "app/text/outline/editor";
import { isEqual } from "lib/equal";
import { mergeTexts } from "model/rich-html/merge";
import type { Node } from "prosemirror-model";

/** `kept` and `written` both come from `base`. */
export function joinDocs(base: Node, kept: Node, written: Node): Node {
  // Where only one side has moved away from `base`, its document is returned as it stands, without
  // the way through HTML.
  if (written.eq(base)) return kept;
  if (kept.eq(base)) return written;
  return outlineFromText(mergeTexts(outlineText(base), outlineText(kept), outlineText(written)));
}

/**
 * A title changed in `written` wins: from base A, kept B and written C comes C, but if `written`
 * still has A, B stays. Without a base, the documents are joined as if both had begun from an
 * empty outline.
 */
function join(base: Outline | undefined, kept: Outline, written: Outline): Outline {
  const state = outlineState(kept.editorState);
  const doc = joinDocs(outlineState(base?.editorState).doc, state.doc, outlineState(written.editorState).doc);
  const transaction = state.tr;
  replaceDoc(transaction, doc);
  return {
    ...kept,
    title: written.title === base?.title ? kept.title : written.title,
    editorState: state.apply(transaction).toJSON(),
    updatedAt: Math.max(kept.updatedAt, written.updatedAt),
  };
}

/**
 * A deleted object counts as no outline, like one that can't be read.
 */
const read = (object: KeyspaceObject | undefined) =>
  object && object.meta.deletedAt === undefined ? outlineOf(object.data as Preference) : undefined;

/** Words that were written elsewhere outlive the outline's deletion. */
export const joinOutlines: JoinWrites = ({ written, base }, kept) => {
  const [ours, theirs] = [written, kept].map(read);
  // Nothing is joined when the own write is a deletion or no readable outline, or when either side
  // still equals the base.
  if (!ours || isEqual(written, base) || isEqual(kept, base)) return undefined;
  if (!theirs) return written;
  return { ...written, data: { value: JSON.stringify(join(read(base), theirs, ours)) } };
};
