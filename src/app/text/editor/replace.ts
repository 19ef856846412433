// Taking over a text that was changed elsewhere, so that the caret and unsaved keys survive it.
import { linesOf } from "app/text/editor/lines";
import { changedStretch, changesOf } from "model/rich-html/changes";
import { followLetters, type LastBegun } from "model/rich-html/letters";
import { isWord, splitWords } from "model/rich-html/tokens";
import type { Node } from "prosemirror-model";
import { type EditorState, Selection, TextSelection, type Transaction } from "prosemirror-state";
import { ReplaceStep, type Transform } from "prosemirror-transform";

/** The one stretch outside which two documents are alike. */
export interface Difference {
  readonly start: number;
  readonly endOld: number;
  readonly endNew: number;
}

export function difference(before: Node, after: Node): Difference | undefined {
  const start = before.content.findDiffStart(after.content);
  const end = before.content.findDiffEnd(after.content);
  if (start === null || !end) return undefined;
  // Beside a repeated letter the two searches pass each other.
  const overlap = Math.max(0, start - Math.min(end.a, end.b));
  return { start, endOld: end.a + overlap, endNew: end.b + overlap };
}

/** Replaces no more than differs. */
export function replaceDoc(transform: Transform, doc: Node, changed = difference(transform.doc, doc)): void {
  if (!changed) return;
  const step = new ReplaceStep(changed.start, changed.endOld, doc.slice(changed.start, changed.endNew));
  if (step.apply(transform.doc).doc?.eq(doc)) transform.step(step);
  else transform.replaceWith(0, transform.doc.content.size, doc.content);
}

function mapSelection(
  from: number,
  to: number,
  { start, endOld, endNew }: Difference,
): readonly [from: number, to: number] {
  const shift = endNew - endOld;
  if (start >= to) return [from, to];
  if (endOld <= from) return [from + shift, to + shift];
  if (endOld < to) return [start > from ? from : endNew, to + shift];
  return start > from ? [from, start] : [endNew, endNew];
}

const LINE_BREAK = "\v";

/** How many characters come before a position, with one for each end of a paragraph. */
function placeOf(doc: Node, position: number): number {
  return doc.textBetween(0, position, "\n", LINE_BREAK).length;
}

function positionOf(doc: Node, place: number): number {
  let [left, found] = [place, undefined as number | undefined];
  doc.descendants((node, position) => {
    if (!node.isTextblock) return true;
    if (found === undefined && left <= node.content.size) found = position + 1 + left;
    left -= node.content.size + 1;
    return false;
  });
  return found ?? doc.content.size;
}

const wordsOf = (doc: Node) => doc.textBetween(0, doc.content.size, "\n", LINE_BREAK);

/** Replaces the text by one with the same words, in other marks or lists; the selection stays at its words. */
export function restructure(transaction: Transaction, doc: Node): Transaction {
  const { anchor, head } = transaction.selection;
  const [newAnchor, newHead] = [anchor, head].map((position) => positionOf(doc, placeOf(transaction.doc, position)));
  replaceDoc(transaction, doc);
  return select(transaction, newAnchor ?? 0, newHead ?? 0);
}

/** As far as the text reaches. */
export function select(transaction: Transaction, anchor: number, head: number): Transaction {
  const resolve = (position: number) => transaction.doc.resolve(Math.min(position, transaction.doc.content.size));
  return transaction.setSelection(TextSelection.between(resolve(anchor), resolve(head)));
}

/** With one for each paragraph. */
const lettersOf = (doc: Node, end = doc.content.size): readonly string[] =>
  Array.from(`\n${doc.textBetween(0, end, "\n", LINE_BREAK)}`);

export const lettersBefore = (doc: Node, position: number): number => lettersOf(doc, position).length;

export const positionBehind = (doc: Node, letters: number): number =>
  positionOf(doc, lettersOf(doc).slice(1, letters).join("").length);

/** Behind the letter that it has been behind. Nothing when that has gone. */
function placeByLetters(before: Node, position: number, after: Node, lastBegun?: LastBegun): number | undefined {
  const places = followLetters(lettersOf(before), lettersOf(after), lastBegun);
  const found = places?.[lettersBefore(before, position) - 1];
  return found === undefined ? undefined : positionBehind(after, found + 1);
}

type Row = readonly string[];

/** Where a part of one row stands in the other. */
function follow(old: Row, now: Row, index: number): number | undefined {
  const changes = changesOf(old, now);
  const last = changes.findLast(({ start }) => start <= index);
  if (!last || last.end <= index) return last ? index - last.end + last.newEnd : index;
  // People who write at once may have changed places. Of two like it, the other one is still there.
  const part = old[index] ?? "";
  const isSingle = [old, now].every((row) => row.includes(part) && row.indexOf(part) === row.lastIndexOf(part));
  return isSingle ? now.indexOf(part) : undefined;
}

/** As much of the word at the caret as stands before it. */
export const wordBefore = ({ $from: { parent, parentOffset } }: Selection) =>
  splitWords(parent.textBetween(0, parentOffset, "", LINE_BREAK)).at(-1) ?? "";

/** Changes on both sides of the caret look like one that covers it. The word before it tells, if it has stayed. */
function placeByWords(before: Node, position: number, after: Node): number | undefined {
  const text = wordsOf(before);
  const [begun, now] = [splitWords(text.slice(0, placeOf(before, position))), splitWords(wordsOf(after))];
  const last = begun.length - 1;
  const found = follow(splitWords(text), now, last);
  if (found === undefined) return undefined;
  return positionOf(after, now.slice(0, found).join("").length + (begun[last]?.length ?? 0));
}

/** At the end of the line above, when all lines that the selection was in have gone. */
function placeByLines(before: Node, { from, to }: Selection, after: Node): number | undefined {
  const [old, now] = [linesOf(before), linesOf(after)];
  const wordsIn = (lines: typeof old) => lines.map(({ paragraph }) => paragraph.textContent);
  const change = changedStretch(wordsIn(old), wordsIn(now));
  if (!change || change.newStart < change.newEnd) return undefined;
  const [first, last] = [old[change.start], old[change.end - 1]];
  const isGone = first && last && first.from <= from && to <= last.to;
  return isGone ? now[Math.max(0, change.start - 1)]?.to : undefined;
}

/** In front of a word's letters what is being written is one with them. Nothing when the caret has only moved along. */
function placeOfCaret(
  selection: Selection,
  { start, endOld }: Difference,
  [before, after]: readonly [Node, Node],
  lastBegun: LastBegun | undefined,
): number | undefined {
  const { from } = selection;
  if (wordsBeside(selection)[1]) return placeByLetters(before, from, after, lastBegun);
  const isCovered = start < from && from - wordBefore(selection).length <= endOld;
  return isCovered ? placeByWords(before, from, after) : undefined;
}

/** Not for this editor's undo to take back. */
export function takeOver(state: EditorState, doc: Node, lastBegun?: LastBegun): Transaction {
  const transaction = state.tr.setMeta("addToHistory", false);
  const changed = difference(state.doc, doc);
  if (!changed) return transaction;
  if (wordsOf(state.doc) === wordsOf(doc)) return restructure(transaction, doc);
  const { selection } = state;
  const caret =
    placeByLines(state.doc, selection, doc) ??
    (selection.empty ? placeOfCaret(selection, changed, [state.doc, doc], lastBegun) : undefined);
  const [from, to] = caret === undefined ? mapSelection(selection.from, selection.to, changed) : [caret, caret];
  replaceDoc(transaction, doc, changed);
  if (selection.anchor <= selection.head) select(transaction, from, to);
  else select(transaction, to, from);
  return transaction.setStoredMarks(state.storedMarks);
}

/**
 * What colleagues have written. Two people who press Enter at the same place have two empty lines, and both their carets
 * in the first: once one writes there, the other's line is the next.
 */
export function takeOverForeign(state: EditorState, doc: Node, lastBegun?: LastBegun): Transaction {
  const transaction = takeOver(state, doc, lastBegun);
  const [before, { $head }] = [state.selection, transaction.selection];
  const isTaken = before.empty && before.$head.parent.childCount === 0 && $head.parent.childCount > 0;
  const next = isTaken && Selection.findFrom(transaction.doc.resolve($head.after()), 1, true);
  if (!next || next.$head.parent.childCount > 0) return transaction;
  return transaction.setSelection(next).setStoredMarks(state.storedMarks);
}

/** Whether a word ends before the caret, and one begins behind it. */
function wordsBeside({ $head: { parent, parentOffset } }: Selection): readonly [boolean, boolean] {
  const sides = [parentOffset - 1, parentOffset].map((start) =>
    isWord({ text: start < 0 ? "" : parent.textBetween(start, Math.min(start + 1, parent.content.size)), look: "" }),
  );
  return [sides[0] ?? false, sides[1] ?? false];
}

/**
 * Blanks around the caret of somebody who is writing, where taking over has led it to colleagues' words: the next key
 * would go into one of them.
 */
export function keepApart({ selection }: EditorState, now: EditorState): Transaction | undefined {
  if (!selection.empty || !now.selection.empty) return undefined;
  const [before, after] = [wordsBeside(selection), wordsBeside(now.selection)];
  const [left, right] = after.map((isBeside, side) => (isBeside && !before[side] ? " " : ""));
  if (!left && !right) return undefined;
  const { from } = now.selection;
  const transaction = now.tr.insertText(`${left}${right}`, from).setMeta("addToHistory", false);
  return transaction.setSelection(TextSelection.create(transaction.doc, from + (left ?? "").length));
}
