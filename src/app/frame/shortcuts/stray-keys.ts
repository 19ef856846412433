// A press in a panel, or a menu that closes, can leave the focus elsewhere while a text or a cell still shows as the one
// that is being written in. What is typed then is meant for it: Backspace would delete the whole block.
import { isInTextField, isLayerOpen, isShortcutAllowed } from "app/frame/shortcuts/dom";
import { listen } from "headless/listen";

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
/** On what is selected in the field. */
const COMMANDS = ["a", "c", "x", "v"];

function comboOf({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): string | undefined {
  if (ctrlKey || metaKey) return COMMANDS.includes(key.toLowerCase()) ? `mod+${key.toLowerCase()}` : undefined;
  if (altKey) return undefined;
  return WRITING_KEYS[key] ?? (key.length === 1 ? key : undefined);
}

interface Field {
  readonly dom: HTMLElement;
  readonly focus: () => void;
}

/** The field gets the focus and the key, which the browser then lets write. Gives the way to stop. */
export function takeStrayKeys(field: Field, isMeant: () => boolean = () => true): () => void {
  const { ownerDocument } = field.dom;
  // A blank or Enter presses the control again for whoever came to it by Tab. After a click it is written.
  let hasClicked = false;
  const pointerdown = () => {
    hasClicked = true;
  };
  const isWritten = (combo: string) => hasClicked && ["space", "enter"].includes(combo) && !isLayerOpen();
  function keydown(press: KeyboardEvent): void {
    if (press.key === "Tab") hasClicked = false;
    const combo = press.defaultPrevented || !press.key || isInTextField() ? undefined : comboOf(press);
    if (!combo || !isMeant() || !(isShortcutAllowed(combo) || isWritten(combo))) return;
    press.stopPropagation();
    field.focus();
    if (!field.dom.dispatchEvent(new KeyboardEvent(press.type, press))) press.preventDefault();
  }
  const stops = [listen(ownerDocument, { pointerdown }, { capture: true }), listen(ownerDocument.body, { keydown })];
  return () => {
    for (const stop of stops) stop();
  };
}
