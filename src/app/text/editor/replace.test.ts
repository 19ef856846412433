// @vitest-environment happy-dom
import { Echoes } from "app/text/editor/echoes";
import { shown, stateOf } from "app/text/editor/fixtures";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { takeOverForeign } from "app/text/editor/replace";
import { EditorState } from "prosemirror-state";
import { expect, it } from "vitest";

// A bar stands for each end of the selection, and a lone bar for a caret. Text positions begin at
// 1, so in "one |two| three" the selection runs from 5 to 8. Going to "one twXo three", the
// difference is start 7, endOld 7, endNew 8: it lies inside, so the end moves to 9 and X is taken
// in. Going to "oXe", it is 2, 13 and 3, which covers the selection, and both ends fall to 3.
it.each([
  ["one |two| three", "and one two three", "<p>and one |two| three</p>"],
  ["one |two| three", "one two three four", "<p>one |two| three four</p>"],
  ["one |two| three", "one twXo three", "<p>one |twXo| three</p>"],
  ["one |two| three", "onXwo three", "<p>onX|wo| three</p>"],
  ["one |two| three", "one twXhree", "<p>one |tw|Xhree</p>"],
  ["one |two| three", "oXe", "<p>oX|e</p>"],
  ["aa| b", "aaa b", "<p>aa|a b</p>"],
  ["one t|wo", "<ul><li>one two</li></ul>", "<ul><li>one t|wo</li></ul>"],
  ["one t|wo", "<b>one two</b>", '<p><span style="font-weight:700">one t|wo</span></p>'],
  ["<p>one</p><p>|</p><p></p>", "<p>one</p><p>two</p><p></p>", "<p>one</p><p>two</p><p>|</p>"],
  ["<p>one</p><p>|</p><p>end</p>", "<p>one</p><p>two</p><p>end</p>", "<p>one</p><p>|two</p><p>end</p>"],
  ["one t|wo three", "and one two three four", "<p>and one t|wo three four</p>"],
  ["On the quay. With a towel.|", "On the quay. With a towel", "<p>On the quay. With a towel|</p>"],
  [
    "<ul><li>a</li><li>soup|</li><li>soda</li></ul>",
    "<ul><li>a</li><li>soda</li></ul>",
    "<ul><li>a|</li><li>soda</li></ul>",
  ],
  ["<p>a</p><p>|</p><p>b</p>", "<p>a</p><p>b</p>", "<p>a|</p><p>b</p>"],
  ["<p>a|</p><p>b</p>", "<p>b</p>", "<p>b|</p>"],
  ["<p>|a</p><p>b|</p>", "<p>b</p>", "<p>|b|</p>"],
])("keeps the selection of %s in %s", (before, theirs, expected) => {
  const state = stateOf(before);
  expect(shown(state.apply(takeOverForeign(state, htmlToDoc(theirs))))).toBe(expected);
});

/**
 * Plays one editor against its echoes. Each of `typed` is the whole text after a key, not the key
 * alone, and is sent at once. The returned function carries `doc` from one call to the next, so
 * the order of receipts counts.
 */
function editorWith(stored: string, ...typed: string[]) {
  const echoes = new Echoes(stored);
  let doc = htmlToDoc(stored);
  for (const text of typed) {
    doc = htmlToDoc(text);
    echoes.send(doc);
  }
  return (html: string) => {
    const { shown: next, unsaved } = echoes.receive(`<p>${html}</p>`, EditorState.create({ doc }));
    doc = next;
    return [docToHtml(doc), unsaved];
  };
}

// Three texts are sent and three echoes come back, each leaving "abc" on screen. The fourth
// receipt repeats the second, but no sent text is waiting for it by then, so it is taken over.
it("lets no late echo take later keys back, and takes the same text from somebody else", () => {
  const receive = editorWith("", "a", "ab", "abc");
  for (const echo of ["a", "ab", "abc"]) expect(receive(echo)).toEqual(["<p>abc</p>", false]);
  expect(receive("ab")).toEqual(["<p>ab</p>", false]);
});

// What was typed has been sent but not echoed, hence `true` for unsaved. Where both have replaced
// the same word, both replacements stay, this editor's first.
it.each([
  ["one two!", "and one two", "and one two!"],
  ["!one two", "one two three", "!one two three"],
  ["one 2", "one zwei", "one 2 zwei"],
])("keeps the unsaved %s beside a colleague's %s", (ours, theirs, expected) => {
  expect(editorWith("one two", ours)(theirs)).toEqual([`<p>${expected}</p>`, true]);
});
