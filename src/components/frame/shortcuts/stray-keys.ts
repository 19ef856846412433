// A press in a panel, or a menu that closes, can leave the focus elsewhere while a text or a cell still shows as the one
// that is being written in. What is typed then is meant for it: Backspace would delete the whole block.
import { isInTextField, isLayerOpen, isShortcutAllowed } from "app/frame/shortcuts/dom";
import { listen } from "headless/listen";

/** They press the control again, or lead on from it, for whoever came to it by Tab. After a click they are written. */
const PRESSING_KEYS: Readonly<Record<string, string>> = { " ": "space", Enter: "enter", Tab: "tab" };
/** By the names that controls know them by. */
const WRITING_KEYS: Readonly<Record<string, string>> = {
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
  return PRESSING_KEYS[key] ?? WRITING_KEYS[key] ?? (key.length === 1 ? key : undefined);
}

/** Tells of a key that presses controls whether it is meant for what is open instead. */
export function followClicks(document: Document) {
  let hasClicked = false;
  const pointerdown = () => {
    hasClicked = true;
  };
  const keydown = ({ key }: KeyboardEvent) => {
    if (key === "Tab") hasClicked = false;
  };
  // The key comes here last, so that whoever asks about a Tab is told of the time before it.
  const stops = [listen(document, { pointerdown }, { capture: true }), listen(document, { keydown })];
  return {
    isWritten: ({ key }: { readonly key: string }) => hasClicked && key in PRESSING_KEYS && !isLayerOpen(),
    stop() {
      for (const stop of stops) stop();
    },
  };
}

interface Field {
  readonly dom: HTMLElement;
  readonly focus: () => void;
}

/** The field gets the focus and the key, which the browser then lets write. Gives the way to stop. */
export function takeStrayKeys(field: Field, isMeant: () => boolean = () => true): () => void {
  const { ownerDocument } = field.dom;
  const clicks = followClicks(ownerDocument);
  function keydown(press: KeyboardEvent): void {
    const combo = press.defaultPrevented || !press.key || isInTextField(ownerDocument) ? undefined : comboOf(press);
    if (!combo || !isMeant() || !(clicks.isWritten(press) || (combo !== "tab" && isShortcutAllowed(combo)))) return;
    press.stopPropagation();
    field.focus();
    if (!field.dom.dispatchEvent(new KeyboardEvent(press.type, press))) press.preventDefault();
  }
  const stopListening = listen(ownerDocument.body, { keydown });
  return () => {
    stopListening();
    clicks.stop();
  };
}
