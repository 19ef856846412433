import { schema } from "app/collaboration/comments/editor/schema";
import { nameOf, type Person } from "app/collaboration/users/core";
import { recognizeLink } from "app/text/editor/commands/links";
import { readLink } from "model/links";
import type { Command, EditorState, Transaction } from "prosemirror-state";

/** What follows an "@" before the caret. */
export interface MentionQuery {
  /** Of the "@". */
  readonly from: number;
  readonly text: string;
}

/** Stands for a mention or a break in a paragraph's text. */
const LEAF = "\n";

function textBeforeCaret({ selection: { $from } }: EditorState): string {
  return $from.parent.textBetween(0, $from.parentOffset, undefined, LEAF);
}

/** A name may have two words; the "@" of an address asks for nobody. */
export function mentionQuery(state: EditorState): MentionQuery | undefined {
  const text = /(?:^|[\s(])@((?:[^\s@]{1,40}(?: [^\s@]{0,40})?)?)$/.exec(textBeforeCaret(state))?.[1];
  return text === undefined || !state.selection.empty
    ? undefined
    : { from: state.selection.from - text.length - 1, text };
}

const plain = (text: string) => text.normalize("NFD").replace(/\p{M}/gu, "").toLowerCase();

/** Those in whose name, or address, a word begins so; first whose first name does. */
export function matchPeople(people: readonly Person[], search: string): readonly Person[] {
  const begins = ({ name = "" }: Person) => Number(plain(name).startsWith(plain(search)));
  return people
    .filter(({ name = "", email = "" }) => ` ${plain(name)} ${email}`.includes(` ${plain(search)}`))
    .sort((a, b) => begins(b) - begins(a));
}

export function insertMention(person: Person): Command {
  return (state, dispatch) => {
    const query = mentionQuery(state);
    if (!query) return false;
    const mention = schema.nodes.mention.create({ editorId: person.editorId, name: nameOf(person) });
    dispatch?.(state.tr.replaceWith(query.from, state.selection.from, [mention, schema.text(" ")]));
    return true;
  };
}

export const startMention: Command = (state, dispatch) => {
  const before = textBeforeCaret(state);
  if (before.endsWith("@")) return false;
  dispatch?.(state.tr.insertText(/\S$/.test(before) ? " @" : "@"));
  return true;
};

export const insertTab: Command = (state, dispatch) => {
  dispatch?.(state.tr.insertText("\t"));
  return true;
};

export const insertBreak: Command = (state, dispatch) => {
  dispatch?.(state.tr.replaceSelectionWith(schema.nodes.hard_break.create()).scrollIntoView());
  return true;
};

/** A blank address takes the link away; one that leads nowhere is refused. */
export function linkSelection(address: string): Command {
  return ({ tr, selection: { from, to } }, dispatch) => {
    const href = readLink(address)?.href;
    if (!href && address.trim()) return false;
    tr.removeMark(from, to, schema.marks.link);
    dispatch?.(href ? tr.addMark(from, to, schema.marks.link.create({ href })) : tr);
    return true;
  };
}

/** Makes links of the addresses in the text before `end`, which leaves out one that is still being typed. */
export function linkAddresses(tr: Transaction, end = tr.doc.content.size): Transaction {
  tr.doc.descendants(({ text = "", marks }, start) => {
    if (schema.marks.link.isInSet(marks)) return;
    for (const { 0: word, index } of text.matchAll(/(?:https?:\/\/|www\.)\S*[^\s.,;:!?)]/gi)) {
      const [from, to, href] = [start + index, start + index + word.length, recognizeLink(word)];
      if (href && to <= end) tr.addMark(from, to, schema.marks.link.create({ href }));
    }
  });
  return tr;
}
