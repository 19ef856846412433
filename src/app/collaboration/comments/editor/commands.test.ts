// @vitest-environment happy-dom
import { findMentions } from "api/rules/comments";
import { insertMention, matchPeople, mentionQuery, startMention } from "app/collaboration/comments/editor/commands";
import { docToMessage, messageToDoc } from "app/collaboration/comments/editor/schema";
import { messageState } from "app/collaboration/comments/editor/state";
import { EditorView } from "prosemirror-view";
import { expect, it } from "vitest";

const editorId = "11111111-1111-4111-8111-111111111111";
const person = (name: string) => ({ editorId, name, color: "#000000", retired: false });

it.each([
  ["@", ""],
  ["Ask @Jonas B", "Jonas B"],
  ["(@jo", "jo"],
  ["mira@vesper", undefined],
  ["@ home", undefined],
  ["@Jonas is not here", undefined],
])("after %j the list looks for %j", (typed, search) => {
  expect(mentionQuery(messageState(`<p>${typed}</p>`))?.text).toBe(search);
});

it("finds people by the beginning of any of their names, the first before the others, with or without accents", () => {
  // "Atomas" holds the letters, but no word of it begins with them. "Tomás Reyes" moves ahead of
  // "Mira Tomasson" because its first name matches.
  const people = ["Atomas", "Mira Tomasson", "Tomás Reyes"].map(person);
  expect(matchPeople(people, "tomas")).toEqual([people[2], people[1]]);
});

it("a name with markup in it stays a name, also when the text is opened again", () => {
  let state = messageState("<p>Hi</p>");
  const apply = (transaction: typeof state.tr) => {
    state = state.apply(transaction);
  };
  // The first call types " @" after "Hi" and apply replaces state, so the second call sees the "@"
  // and declines.
  expect([startMention(state, apply), startMention(state, apply)]).toEqual([true, false]);
  insertMention(person("<img src=x>"))(state, apply);
  const message = docToMessage(state.doc);
  expect(message).not.toContain("<img");
  expect(findMentions(message)).toEqual([editorId]);
  expect(messageToDoc(message).eq(state.doc)).toBe(true);
});

it.each([
  ["a mark typed after a mention stands right behind the name", "? It is due."],
  ["a blank typed after a mention is the one that came with it", " It is due."],
])("%s", (_, typed) => {
  const view = new EditorView(null, { state: messageState("<p>Ready, @</p>") });
  // Input rules run in handleTextInput, so each letter is offered there first and inserted
  // directly only when no rule took it.
  const type = (text: string) => {
    const { from, to } = view.state.selection;
    const isHandled = view.someProp("handleTextInput", (handle) => handle(view, from, to, text, () => view.state.tr));
    if (!isHandled) view.dispatch(view.state.tr.insertText(text));
  };
  insertMention(person("Mira"))(view.state, view.dispatch);
  for (const letter of typed) type(letter);
  // The mention brings a blank of its own. Typing "?" replaces it, and typing a blank leaves one,
  // not two.
  expect(view.dom.textContent).toBe(`Ready, @Mira${typed}`);
  view.destroy();
});
