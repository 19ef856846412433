import { matchesCombo } from "app/frame/shortcuts/core";
import { isMac } from "app/frame/shortcuts/keyboard";
import { dispatch, dispatchSync } from "store/events";
import type { AppEvent } from "store/registry";

/** `keepDefault`: the browser acts on the key too. "*" takes every character, which goes to the event's end. */
export type ShortcutMap = Readonly<Record<string, Binding>>;
type Binding = AppEvent | Keeping;
interface Keeping {
  readonly event: AppEvent;
  readonly keepDefault: true;
}

function eventOf(binding: Binding): AppEvent {
  if ("keepDefault" in binding) return binding.event;
  return binding;
}

/** No field has a use for these. */
const ALWAYS_ALLOWED = /^(?:(?:shift\+)?ctrl\+tab|mod\+[\dk]|meta\+shift\+ctrl\+\w)$/;
/** The clipboard is only open while the key's event runs. */
const IN_GESTURE = new Set(["mod+c", "mod+x"]);
const FIELDS = "input, textarea, select, [contenteditable]:not([contenteditable=false])";

export function isTyping(): boolean {
  return Boolean(document.activeElement?.closest(FIELDS));
}

function lists(element: Element, attribute: string, combo: string): boolean {
  return (
    element
      .getAttribute(attribute)
      ?.split(" ")
      .some((word) => word === "*" || word === combo) ?? false
  );
}

/** The focused element leaves these keys to the application. */
export function isShortcutAllowed(combo: string): boolean {
  if (ALWAYS_ALLOWED.test(combo)) return true;
  if (isTyping()) return false;
  const owner = document.activeElement?.closest("[data-override-shortcuts]");
  if (!owner || !lists(owner, "data-override-shortcuts", combo)) return true;
  return lists(owner, "data-override-shortcuts-exceptions", combo);
}

let bound: ShortcutMap = {};

function onKeyDown(press: KeyboardEvent): void {
  // Filling a form in sends key events without a key.
  if (press.defaultPrevented || press.isComposing || !press.key) return;
  const character = press.key.length === 1 && !press.ctrlKey && !press.metaKey;
  const combo =
    Object.keys(bound).find((one) => one !== "*" && matchesCombo(one, press, isMac())) ?? (character && "*");
  if (!combo) return;
  const binding = bound[combo];
  if (binding === undefined || !isShortcutAllowed(combo)) return;
  const event = eventOf(binding);
  if (event === binding) {
    press.preventDefault();
    press.stopPropagation();
  }
  if (combo === "*") dispatch([...event, press.key] as unknown as AppEvent);
  else if (IN_GESTURE.has(combo)) dispatchSync(event);
  else dispatch(event);
}

/** Replaces every binding of the window. */
export function bindShortcuts(shortcuts: ShortcutMap): void {
  bound = shortcuts;
  document.addEventListener("keydown", onKeyDown);
}
