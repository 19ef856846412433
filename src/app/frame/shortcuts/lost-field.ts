// A colleague who deletes a text, or takes a right away, takes the field from under somebody who writes. The rest of the
// sentence is no list of shortcuts, however long they think in the middle of it.
import { isTyping } from "app/frame/shortcuts/dom";

const DELETING = ["Backspace", "Delete"];
/** They also turn pages and press buttons: to whoever writes on without looking up, who doesn't pause for longer, they don't. */
const PRESSING = ["Enter", " "];
const PAUSE_MS = 1500;
/** Parts of a character to come. */
const SILENT = ["Shift", "CapsLock", "AltGraph", "Dead"];

let written: { readonly field?: Element; readonly time: number } | undefined;

function writes({ key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  return !ctrlKey && !metaKey && (key?.length === 1 || DELETING.includes(key));
}

function onKeyDown(press: KeyboardEvent): void {
  const { key, timeStamp: time } = press;
  if (SILENT.includes(key)) return;
  const { activeElement } = document;
  if (activeElement && isTyping()) {
    written = writes(press) ? { field: activeElement, time } : undefined;
    return;
  }
  if (!written || written.field?.isConnected || !(writes(press) || PRESSING.includes(key))) {
    written = undefined;
    return;
  }
  if (PRESSING.includes(key) && time - written.time > PAUSE_MS) return;
  written = { ...written, time };
  press.preventDefault();
  press.stopImmediatePropagation();
}

/** For a field that lets go of the focus with what was written in it: who goes on typing means no shortcuts either. */
export function loseField(): void {
  written = { time: performance.now() };
}

/** Any other key, and a press of the pointer, shows that the person knows where they are. */
export function dropKeysOfLostField(): void {
  document.addEventListener("keydown", onKeyDown, { capture: true });
  document.addEventListener("pointerdown", onPointerDown, { capture: true });
}

function onPointerDown(): void {
  written = undefined;
}
