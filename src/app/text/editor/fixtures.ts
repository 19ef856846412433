/*
 * Lets tests write editor states as short HTML strings with bars for the selection, run a command
 * on them and read the result back in the same form.
 */
import { normalizeLists } from "app/text/editor/commands";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { type Command, EditorState, TextSelection } from "prosemirror-state";

/** "|" stands for the caret, two of them for the ends of a selection. */
export function stateOf(html: string): EditorState {
  const { tr } = EditorState.create({ doc: htmlToDoc(html) });
  const places: number[] = [];
  tr.doc.descendants(({ text = "" }, position) => {
    // Bars found earlier will be gone by then, so their number is subtracted: in "one |two| three"
    // the bars at 5 and 9 give 5 and 8, the ends of "two".
    for (const { index } of text.matchAll(/\|/g)) places.push(position + index - places.length);
  });
  for (const place of places) tr.delete(place, place + 1);
  const [anchor = 1, head = anchor] = places;
  return EditorState.create({ doc: tr.doc, selection: TextSelection.create(tr.doc, anchor, head) });
}

/** Without what every link and every item has. */
export function brief(html: string): string {
  return html.replace(/ target="[^>]*?\(\);"/g, "").replace(/<li><p>(.*?)<\/p>/g, "<li>$1");
}

export function shown({ tr, selection: { from, to } }: EditorState): string {
  // The later end goes first, since a bar at `from` would shift `to`. For a caret the set leaves
  // one place.
  for (const place of new Set([to, from])) tr.insertText("|", place);
  return brief(docToHtml(tr.doc));
}

export function after(command: Command, html: string): EditorState | undefined {
  const state = stateOf(html);
  let next = state;
  const applies = command(state, (transaction) => {
    next = state.apply(normalizeLists(transaction));
  });
  // Throws if the command has left content that the schema forbids.
  next.doc.check();
  return applies ? next : undefined;
}
