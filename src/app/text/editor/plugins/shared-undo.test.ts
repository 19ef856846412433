// @vitest-environment happy-dom
import { splitLine } from "app/text/editor/commands";
import { brief, stateOf } from "app/text/editor/fixtures";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { applyOwn, sharedUndo } from "app/text/editor/plugins/shared-undo";
import { takeOver } from "app/text/editor/replace";
import { history, redo, undo } from "prosemirror-history";
import type { Command } from "prosemirror-state";
import { expect, it } from "vitest";

it.each([
  // Written, a "/" by Enter; what stands there when a colleague has written, too; and what undo leaves
  ["<p>old|</p>", "/new", "<p>old</p><p>new x</p>", "<p>old</p><p> x</p>"],
  ["<p>old|</p><p>below</p>", "/new", "<p>old</p><p>new</p><p>x</p><p>below</p>", "<p>old</p><p>x</p><p>below</p>"],
  ["<ul><li>old|</li></ul>", "/new", "<ul><li>old</li><li>new x</li></ul>", "<ul><li>old</li><li> x</li></ul>"],
  ["<p>old| rest</p>", "/", "<p>old</p><p> rest x</p>", "<p>old rest x</p>"],
  ["<p>old|</p>", " new idea", "<p>old new great idea</p>", "<p>old great </p>"],
  ["<p>old|</p>", " new", "<p>x old new y</p>", "<p>x old y</p>"],
])(
  "undoes and redoes in %s what one has written, %s, and leaves a colleague's words",
  (before, typed, both, undone) => {
    let state = stateOf(before).reconfigure({ plugins: [history(), sharedUndo()] });
    const run = (command: Command) => {
      command(state, (transaction) => {
        state = applyOwn(state, transaction);
      });
      return brief(docToHtml(state.doc));
    };
    for (const key of typed) {
      if (key === "/") run(splitLine);
      else state = applyOwn(state, state.tr.insertText(key));
    }
    state = state.apply(takeOver(state, htmlToDoc(both)));
    expect(run(undo)).toBe(undone);
    expect(run(redo)).toBe(both);
  },
);
