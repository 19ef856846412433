/*
 * Maps keys to commands. Some change the text directly through the given apply function, while
 * others only send an event to the application's store, which leaves the change to whoever listens
 * there. A command that returns false lets the key go on to later handlers and the browser.
 */
import {
  deleteBackward,
  deleteForward,
  indentItems,
  outdentItems,
  splitLine,
  toggleChecked,
} from "app/text/editor/commands";
import { redo, undo } from "app/text/editor/plugins/shared-undo";
import { schema } from "app/text/editor/schema";
import { chainCommands } from "prosemirror-commands";
import { undoInputRule } from "prosemirror-inputrules";
import { type Command, Selection, TextSelection } from "prosemirror-state";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";

export type Keys = Readonly<Record<string, Command>>;

/** A key that the application acts on. */
export function sending(event: AppEvent): Command {
  // The state and apply are ignored: even a trial call without apply sends the event, and the key
  // always counts as handled.
  return () => {
    dispatch(event);
    return true;
  };
}

const insertBreak: Command = (state, apply) => {
  apply?.(state.tr.replaceSelectionWith(schema.nodes.hard_break.create()).scrollIntoView());
  return true;
};

/** As a selection of text, which keeps its paragraph and marks when it is typed over. */
export const selectAll: Command = ({ doc, tr }, apply) => {
  // The ends are looked up inside the first and last places that can be selected, since the
  // document's own edges hold no text.
  apply?.(tr.setSelection(TextSelection.between(Selection.atStart(doc).$from, Selection.atEnd(doc).$to)));
  return true;
};

/** Tab belongs to a list even where it can't nest further; elsewhere it moves the focus. */
const inList: Command = ({ selection }) => selection.$from.depth > 1;

const via = { via: "keyboard" } as const;
/**
 * Directly after an input rule, Backspace takes back what the rule did, such as a list made from
 * "- "; otherwise it deletes. The variants with Mod and Alt delete at once.
 */
const backward = chainCommands(undoInputRule, deleteBackward);

export const editingKeys: Keys = {
  Enter: splitLine,
  "Shift-Enter": insertBreak,
  "Mod-Enter": toggleChecked(),
  Backspace: backward,
  "Shift-Backspace": backward,
  "Mod-Backspace": deleteBackward,
  "Alt-Backspace": deleteBackward,
  Delete: deleteForward,
  "Mod-Delete": deleteForward,
  Tab: chainCommands(indentItems, inList),
  "Shift-Tab": outdentItems,
  "Mod-a": selectAll,
  "Mod-z": undo,
  "Mod-y": redo,
  "Mod-Shift-z": redo,
  "Mod-b": sending(["text-editor/toggle-bold", via]),
  "Mod-i": sending(["text-editor/toggle-italic", via]),
  "Mod-u": sending(["text-editor/toggle-underline", via]),
  "Mod-Shift-s": sending(["text-editor/toggle-strikethrough", via]),
  "Mod-Shift-7": sending(["text-editor/set-list-type", "ordered_list"]),
  "Mod-Shift-8": sending(["text-editor/set-list-type", "bullet_list"]),
  "Mod-Shift-9": sending(["text-editor/set-list-type", "unchecked_list"]),
  "Mod-.": sending(["option-panels/open"]),
  "Mod-k": (state) => !state.selection.empty && sending(["popover/toggle", "text-toolbar/link"])(state),
};
