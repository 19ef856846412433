// A key or a click may open what has yet to be fetched. What is typed meanwhile belongs into its field, and is no list of
// shortcuts.
import { isWaitedFor, onAreaFailed } from "store/areas";
import type { EventId } from "store/events";
import { getState } from "store/state";

const WITHOUT_CHARACTER = ["Backspace", "Enter"];

/** The event of the last shortcut. */
let asked: EventId | undefined;
let typed = "";
/** Nothing comes of what was asked for, until it is asked for again. */
let hasFailed = false;

export function startTypingAhead(event?: EventId): void {
  asked = event;
  typed = "";
  hasFailed = false;
}

/** Right after the click on its button, or open and empty: its picker or dialog has yet to be fetched. */
function isMenuOnItsWay(): boolean {
  const [menu] = document.querySelectorAll(".popover");
  if (menu) return menu.matches(":empty");
  return getState().popover.open !== undefined && document.activeElement?.matches("[aria-haspopup]") === true;
}

const isOnItsWay = () =>
  !hasFailed &&
  ((asked !== undefined && isWaitedFor(asked)) ||
    getState().modals.some(({ id }) => isWaitedFor(id)) ||
    isMenuOnItsWay());

/** Whether it has taken the key, which was pressed outside any field. */
export function typeAhead({ key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  const isText = key.length === 1 && !ctrlKey && !metaKey;
  if (!isText && !WITHOUT_CHARACTER.includes(key)) return false;
  if (!isOnItsWay()) {
    typed = "";
    return false;
  }
  if (isText) typed += key;
  if (key === "Backspace") typed = typed.slice(0, -1);
  return true;
}

function writeInto(field: EventTarget | null, text: string): void {
  const isField = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
  if (!isField || field.selectionStart === null) return;
  field.setRangeText(text, field.selectionStart, field.selectionEnd ?? field.selectionStart, "end");
  field.dispatchEvent(new InputEvent("input", { bubbles: true }));
}

function onFocusIn({ target }: FocusEvent): void {
  if (!typed || !(target instanceof Element && target.matches("input, textarea"))) return;
  const text = typed;
  startTypingAhead();
  // Whoever gives it the focus may select what it holds, and does so next.
  queueMicrotask(() => writeInto(target, text));
}

export function bringTypedAhead(): void {
  document.addEventListener("focusin", onFocusIn);
  document.addEventListener("pointerdown", () => startTypingAhead(), { capture: true });
  onAreaFailed(() => {
    typed = "";
    hasFailed = true;
  });
}
