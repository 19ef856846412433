// A press in a panel, or a menu that closes, can leave the focus elsewhere while the text still shows as the one that is
// being written in. What is typed then is meant for it: Backspace would delete the whole block.
import { isShortcutAllowed, isTyping } from "app/frame/shortcuts/dom";
import { listen } from "headless/listen";
import type { EditorView } from "prosemirror-view";

/** By the names that controls know them by. */
const WRITING_KEYS: Readonly<Record<string, string>> = {
  " ": "space",
  Enter: "enter",
  Backspace: "backspace",
  Delete: "delete",
  ArrowUp: "up",
  ArrowDown: "down",
  ArrowLeft: "left",
  ArrowRight: "right",
  Home: "home",
  End: "end",
};
/** On what is selected in the text. */
const COMMANDS = ["a", "c", "x", "v"];

function comboOf({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): string | undefined {
  if (ctrlKey || metaKey) return COMMANDS.includes(key.toLowerCase()) ? `mod+${key.toLowerCase()}` : undefined;
  if (altKey) return undefined;
  return WRITING_KEYS[key] ?? (key.length === 1 ? key : undefined);
}

/** Hands the focus back with the key, which the browser then lets write. Gives the way to stop. */
export function takeStrayKeys(view: EditorView): () => void {
  return listen(view.dom.ownerDocument.body, {
    keydown(press) {
      const combo = press.defaultPrevented || !press.key || isTyping() ? undefined : comboOf(press);
      if (combo && isShortcutAllowed(combo)) view.focus();
    },
  });
}
