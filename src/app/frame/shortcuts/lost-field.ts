// A colleague who deletes a text, or takes a right away, takes the field from under somebody who writes. The rest of the
// sentence is no list of shortcuts.
import { isTyping } from "app/frame/shortcuts/dom";

/** Whoever writes on without looking up doesn't pause for longer. */
const PAUSE_MS = 1500;
const DELETING = ["Backspace", "Delete"];

let written: { readonly field: Element; readonly time: number } | undefined;

function writes({ key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  return !ctrlKey && !metaKey && (key?.length === 1 || DELETING.includes(key));
}

function onKeyDown(press: KeyboardEvent): void {
  const { activeElement } = document;
  const isMeant = written && !written.field.isConnected && press.timeStamp - written.time < PAUSE_MS;
  if (!writes(press)) written = undefined;
  else if (activeElement && isTyping()) written = { field: activeElement, time: press.timeStamp };
  else if (written && isMeant) {
    written = { ...written, time: press.timeStamp };
    press.preventDefault();
    press.stopImmediatePropagation();
  } else written = undefined;
}

/** Any other key, and a press of the pointer, shows that the person knows where they are. */
export function dropKeysOfLostField(): void {
  document.addEventListener("keydown", onKeyDown, { capture: true });
  document.addEventListener("pointerdown", onPointerDown, { capture: true });
}

function onPointerDown(): void {
  written = undefined;
}
