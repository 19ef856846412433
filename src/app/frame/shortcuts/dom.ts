import type { Shortcut } from "app/frame/shortcuts/catalogue";
import { matchesCombo } from "app/frame/shortcuts/core";
import { isMac } from "app/frame/shortcuts/keyboard";
import { startTypingAhead, typeAhead } from "app/frame/shortcuts/typed-ahead";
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
/** These keep the focus after use, and undo is what people press next. */
const WITHOUT_TEXT = "input[type=range], input[type=checkbox]";
const SLIDER_KEYS = /^(?:shift\+)?(?:up|down|left|right|home|end|pageup|pagedown|space|enter)$/;
const CHECKBOX_KEYS = /^(?:shift\+)?(?:space|enter)$/;
const HISTORY_KEYS = /^mod\+(?:(?:shift\+)?z|y)$/;

export function isTyping({ activeElement }: Document = document): boolean {
  return Boolean(activeElement?.closest(FIELDS));
}

export const isInTextField = (within: Document = document): boolean =>
  isTyping(within) && !within.activeElement?.matches(WITHOUT_TEXT);

function lists(element: Element, attribute: string, combo: string): boolean {
  return (
    element
      .getAttribute(attribute)
      ?.split(" ")
      .some((word) => word === "*" || word === combo) ?? false
  );
}

export const isLayerOpen = (): boolean => document.documentElement.hasAttribute("data-layer-open");

/** Nobody sees what a key does beneath a dialog, and what it leads to may take a half-filled form away. */
const isUnderDialog = (combo: string) =>
  isLayerOpen() && combo !== "escape" && document.querySelector("[aria-modal=true]") !== null;

/** A key without a command modifier belongs to the open menu, wherever the focus is. */
const isUnderLayer = (combo: string) => isLayerOpen() && !/(?:mod|ctrl|meta|alt)\+|^esc/.test(combo);

/** A field that came by Tab has nothing to undo: what people want back is what they typed in the one before. */
function isForControl(combo: string): boolean {
  const focused = document.activeElement;
  if (focused?.matches("[type=range]")) return SLIDER_KEYS.test(combo);
  if (focused?.matches("[type=checkbox]")) return CHECKBOX_KEYS.test(combo);
  return isTyping() && !(HISTORY_KEYS.test(combo) && focused?.matches("[data-untouched]"));
}

/** The focused element leaves these keys to the application. */
export function isShortcutAllowed(combo: string): boolean {
  if (isUnderDialog(combo)) return false;
  if (ALWAYS_ALLOWED.test(combo)) return true;
  if (isForControl(combo)) return false;
  const owner = document.activeElement?.closest("[data-override-shortcuts]");
  if (!owner || !lists(owner, "data-override-shortcuts", combo)) return !isUnderLayer(combo);
  return lists(owner, "data-override-shortcuts-exceptions", combo);
}

/** A page's own keys, which come before the window's. "! t" is one key and then another. */
export interface PageKeys {
  /** Those of the moment. */
  readonly shortcuts: () => ShortcutMap;
  /** For the help panel. */
  readonly catalogue: readonly Shortcut[];
  /** Its key isn't meant for the page just now. */
  readonly rests: (combo: string, press: KeyboardEvent) => boolean;
}

const SEQUENCE_MS = 1500;

let bound: ShortcutMap = {};
let page: PageKeys | undefined;
let previous: { readonly key: string; readonly time: number } | undefined;

function comboIn(shortcuts: ShortcutMap, press: KeyboardEvent): string | undefined {
  const combos = Object.keys(shortcuts);
  const lead = previous && press.timeStamp - previous.time < SEQUENCE_MS ? `${previous.key} ` : undefined;
  const matches = (combo: string) => matchesCombo(combo, press, isMac());
  const isCharacter = press.key.length === 1 && !press.ctrlKey && !press.metaKey;
  return (
    combos.find((one) => lead && one.startsWith(lead) && matches(one.slice(lead.length))) ??
    combos.find((one) => one !== "*" && matches(one)) ??
    (isCharacter && "*" in shortcuts ? "*" : undefined)
  );
}

function bindingFor(press: KeyboardEvent): readonly [combo: string, binding?: Binding] | undefined {
  const shortcuts = page?.shortcuts() ?? {};
  const own = comboIn(shortcuts, press);
  if (own && !page?.rests(own, press)) return [own, shortcuts[own]];
  // What the key means on other pages isn't meant here, but Escape closes what is open everywhere.
  const combo = own && own !== "escape" ? undefined : comboIn(bound, press);
  return combo === undefined ? undefined : [combo, bound[combo]];
}

/** The most frequent press of all, and never a shortcut. */
function writesCharacter({ key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  return key.length === 1 && !ctrlKey && !metaKey && isInTextField();
}

function onKeyDown(press: KeyboardEvent): void {
  // Filling a form in sends key events without a key.
  if (press.defaultPrevented || press.isComposing || !press.key) return;
  if (writesCharacter(press)) {
    previous = undefined;
    return;
  }
  if (!isTyping() && typeAhead(press)) {
    press.preventDefault();
    return;
  }
  const [combo, binding] = bindingFor(press) ?? [];
  previous = isTyping() ? undefined : { key: press.key, time: press.timeStamp };
  if (!combo || binding === undefined || !isShortcutAllowed(combo)) return;
  const event = eventOf(binding);
  if (event === binding) {
    press.preventDefault();
    press.stopPropagation();
  }
  startTypingAhead(event[0]);
  if (combo === "*") dispatch([...event, press.key] as unknown as AppEvent);
  else if (IN_GESTURE.has(combo)) dispatchSync(event);
  else dispatch(event);
}

/** Replaces every binding of the window. */
export function bindShortcuts(shortcuts: ShortcutMap): void {
  bound = shortcuts;
  document.addEventListener("keydown", onKeyDown);
}

/** Gives the way to take them away again. */
export function bindPageKeys(keys: PageKeys): () => void {
  page = keys;
  return () => {
    if (page === keys) page = undefined;
  };
}

/** The page's own lines, then those of the window whose keys the page hasn't taken. */
export function withPageCatalogue(catalogue: readonly Shortcut[]): readonly Shortcut[] {
  const own = page?.catalogue ?? [];
  return [...own, ...catalogue.filter(({ keys }) => !own.some((one) => one.keys === keys))];
}
