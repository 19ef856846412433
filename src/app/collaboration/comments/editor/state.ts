import type { Html } from "api/ids";
import { insertBreak, insertTab, linkAddresses } from "app/collaboration/comments/editor/commands";
import { messageToDoc, schema } from "app/collaboration/comments/editor/schema";
import { baseKeymap, toggleMark } from "prosemirror-commands";
import { history, redo, undo } from "prosemirror-history";
import { InputRule, inputRules } from "prosemirror-inputrules";
import { keymap } from "prosemirror-keymap";
import { EditorState, Selection } from "prosemirror-state";

const keys = keymap({
  ...baseKeymap,
  "Shift-Enter": insertBreak,
  "Ctrl-Alt-Tab": insertTab,
  "Mod-b": toggleMark(schema.marks.bold),
  "Mod-i": toggleMark(schema.marks.italic),
  "Mod-z": undo,
  "Mod-y": redo,
  "Mod-Shift-z": redo,
});

/** An address becomes a link when a blank ends it. */
const linkRule = new InputRule(/(?:https?:\/\/|www\.)\S+(\s)$/i, (state, [, blank = " "], _start, end) =>
  linkAddresses(state.tr.insertText(blank), end),
);

/** The blank that comes with a mention gives way to one that is typed, or to a mark that belongs right behind the name. */
const mentionBlankRule = new InputRule(/\ufffc ([ .,!?])$/, (state, [, mark = ""], start, end) =>
  state.doc.nodeAt(start)?.type === schema.nodes.mention ? state.tr.insertText(mark, start + 1, end) : null,
);

/** With the caret at the end. */
export function messageState(message: Html): EditorState {
  const doc = messageToDoc(message);
  const plugins = [history(), inputRules({ rules: [linkRule, mentionBlankRule] }), keys];
  return EditorState.create({ doc, selection: Selection.atEnd(doc), plugins });
}
