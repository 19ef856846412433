// @vitest-environment happy-dom
import { shown, stateOf } from "app/text/editor/fixtures";
import { clipboard } from "app/text/editor/plugins/clipboard";
import { EditorState } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, it } from "vitest";

// The bar stands for the caret. Bullets typed as text go only when pasted into a list, and "-5" is
// no bullet. A pasted list goes under the item before it. The row with data-pm-slice passes the
// parser unchanged and gets its items in transformPasted.
it.each([
  ["pasteText", "b\nc", "<ul><li>a|</li><li>d</li></ul>", "<ul><li>ab</li><li>c|</li><li>d</li></ul>"],
  ["pasteText", "- b\n\t• c\n-5", "<ul><li>|</li></ul>", "<ul><li>b</li><li>c</li><li>-5|</li></ul>"],
  ["pasteText", "- b\n- c", "<p>|</p>", "<p>- b</p><p>- c|</p>"],
  [
    "pasteHTML",
    "<p>b</p><ul><li>c</li></ul><p>d</p>",
    "<ol><li>|</li></ol>",
    "<ol><li>b<ul><li>c</li></ul></li><li>d|</li></ol>",
  ],
  ["pasteHTML", '<p data-pm-slice="1 1 []">b</p><p>c</p>', "<ul><li>a|</li></ul>", "<ul><li>ab</li><li>c|</li></ul>"],
] as const)("makes items of lines in a list: %s %j", (paste, content, before, after) => {
  const { doc, selection } = stateOf(before);
  const view = new EditorView(null, { state: EditorState.create({ doc, selection, plugins: [clipboard()] }) });
  view[paste](content);
  expect(shown(view.state)).toBe(after);
});
