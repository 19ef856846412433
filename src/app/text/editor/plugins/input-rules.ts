import { changeLines, recognizeLink } from "app/text/editor/commands";
import { type ListType, markType } from "app/text/editor/schema";
import { InputRule, inputRules } from "prosemirror-inputrules";

/** A sign and a blank at the start of a paragraph begin a list. */
function listRule(sign: RegExp, list: ListType): InputRule {
  return new InputRule(sign, (state, [, number], start, end) => {
    if (state.selection.$from.depth > 1) return null;
    const marks = state.storedMarks ?? state.selection.$from.marks();
    const transaction = state.tr.delete(start, end).setStoredMarks(marks);
    const item = { depth: 1, list, start: number === undefined ? undefined : Number(number) };
    return changeLines(transaction, transaction.selection, ({ paragraph }) => ({ paragraph, ...item }));
  });
}

/** An address becomes a link when a blank ends it. Names like "Node.js" stay words. */
const linkRule = new InputRule(
  /(?<=^|[\s(])((?:https?:\/\/|www\.)\S+?|[^\s(]+@\S+?)[.,;:!?)]*(\s)$/,
  (state, [, address = "", blank = " "], start, end) => {
    const href = recognizeLink(address);
    if (!href || state.doc.rangeHasMark(start, end, markType("link"))) return null;
    return state.tr.insertText(blank).addMark(start, start + address.length, markType("link").create({ href }));
  },
);

export const typingRules = () =>
  inputRules({
    rules: [
      listRule(/^[-*•]\s$/, "bullet_list"),
      // Longer numbers are years and amounts that begin a sentence.
      listRule(/^(\d{1,2})[.)]\s$/, "ordered_list"),
      listRule(/^\[ ?\]\s$/, "unchecked_list"),
      listRule(/^\[x\]\s$/i, "checked_list"),
      linkRule,
    ],
  });
