// A colleague who deletes a text, or takes a right away, takes the field from under somebody who writes. The rest of the
// sentence is no list of shortcuts, however long they think in the middle of it.
import { isInTextField, isTyping } from "app/frame/shortcuts/dom";

const DELETING = ["Backspace", "Delete"];
/** They also turn pages and press buttons: to whoever writes on without looking up, who doesn't pause for longer, they don't. */
const PRESSING = ["Enter", " "];
const PAUSE_MS = 1500;
/** Parts of a character to come. */
const SILENT = ["Shift", "CapsLock", "AltGraph", "Dead"];
/** The caret, in a field. */
const MOVING = /^(?:Arrow|Page|Home|End)/;

/** In which the person is, as far as they know, whether or not they have written in it. */
let held: { readonly field?: Element | null; readonly time: number } | undefined;

function writes({ key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  return !ctrlKey && !metaKey && (key?.length === 1 || DELETING.includes(key));
}

/** Enter ends a field of one line, and begins a new one in others. */
const staysIn = (field: Element, press: KeyboardEvent) =>
  writes(press) || MOVING.test(press.key) || (press.key === "Enter" && !field.matches("input"));

function onKeyDown(press: KeyboardEvent): void {
  const { key, timeStamp: time } = press;
  if (SILENT.includes(key)) return;
  const { activeElement } = document;
  if (activeElement && isTyping()) {
    held = staysIn(activeElement, press) ? { field: activeElement, time } : undefined;
    return;
  }
  if (!held || held.field?.isConnected || !(writes(press) || PRESSING.includes(key))) {
    held = undefined;
    return;
  }
  if (PRESSING.includes(key) && time - held.time > PAUSE_MS) return;
  held = { ...held, time };
  press.preventDefault();
  press.stopImmediatePropagation();
}

/** For a field that lets go of the focus with what was written in it: who goes on typing means no shortcuts either. */
export function loseField(): void {
  held = { time: performance.now() };
}

/** Where the focus goes by itself shows nothing: only another field has the person. */
function holdField({ timeStamp: time }: Event): void {
  if (isInTextField()) held = { field: document.activeElement, time };
}

function onPointerDown(press: PointerEvent): void {
  held = undefined;
  if (document.activeElement?.contains(press.target as Node)) holdField(press);
}

/** Any other key, and a press of the pointer elsewhere, shows that the person knows where they are. */
export function dropKeysOfLostField(): void {
  document.addEventListener("keydown", onKeyDown, { capture: true });
  document.addEventListener("focusin", holdField);
  document.addEventListener("pointerdown", onPointerDown, { capture: true });
}
