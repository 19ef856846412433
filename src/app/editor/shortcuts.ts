/*
 * Maps key combinations to the events they send, and derives from that one map what the editor
 * needs. editorKeys first drops the combinations whose event isn't available, then makes a second
 * map for the time of writing and a list of lines for the help panel. The help rows name a
 * combination and are looked up in the filtered map, so a row disappears together with its
 * shortcut. Rows for arranging and aligning come from the menu items, whose accelerators are
 * rewritten into the same notation.
 */
import { alignMenuItems, arrangeMenuItems } from "app/editor/commands/menus";
import { t } from "app/editor/operations/texts";
import { slideStatusLabel } from "app/editor/subs";
import { isAvailable } from "app/frame/available";
import type { Shortcut, ShortcutMap } from "app/frame/shortcuts";
import type { SlideStatus } from "model/types";
import type { AppEvent } from "store/registry";

/**
 * Added to an event as its last argument, telling that it came from the keyboard.
 */
const via = { via: "keyboard" } as const;

/** After "!". */
export const slideStatusKeys: Readonly<Record<SlideStatus, string>> = {
  none: "n",
  todo: "t",
  "in-progress": "p",
  done: "d",
};

/**
 * The order of slideStatusKeys is also the order of the status rows in the help panel.
 */
const statuses = Object.keys(slideStatusKeys) as SlideStatus[];
const addEmptySlide: AppEvent = ["editor/add-slide", via];

const statusKeys = statuses.map((status): readonly [string, AppEvent] => [
  `! ${slideStatusKeys[status]}`,
  ["slides/set-status", status],
]);

/**
 * Three entries for each of four directions, twelve in all. The last argument of editor/nudge is
 * true with shift, which the help lists as the far nudge; alt swaps with a neighbour instead.
 */
const arrowKeys = (["up", "down", "left", "right"] as const).flatMap((direction): (readonly [string, AppEvent])[] => [
  [direction, ["editor/nudge", direction, false]],
  [`shift+${direction}`, ["editor/nudge", direction, true]],
  [`alt+${direction}`, ["swap/with-neighbour", direction]],
]);

/**
 * Combinations are matched as exact strings by the help rows below, so renaming a key here without
 * its row makes the row vanish silently. The generated entries are spread first, so a literal
 * entry with the same combination would win.
 */
export const editorShortcuts: Readonly<Record<string, AppEvent>> = {
  ...Object.fromEntries([...arrowKeys, ...statusKeys]),
  "mod+a": ["editor/select-all"],
  "mod+c": ["editor/copy-selection", via],
  "mod+x": ["editor/cut-selection", via],
  "mod+d": ["editor/duplicate-selection", via],
  backspace: ["editor/delete-selection", via],
  delete: ["editor/delete-selection", via],
  "]": ["arrange/bring-forward", via],
  "[": ["arrange/send-backward", via],
  "mod+]": ["arrange/bring-to-front", via],
  "mod+[": ["arrange/send-to-back", via],
  "alt+a": ["arrange/align", "left", via],
  "alt+h": ["arrange/align", "center", via],
  "alt+d": ["arrange/align", "right", via],
  "alt+w": ["arrange/align", "top", via],
  "alt+v": ["arrange/align", "middle", via],
  "alt+s": ["arrange/align", "bottom", via],
  "mod+g": ["editor/group", via],
  "mod+shift+g": ["editor/ungroup", via],
  space: ["editor/tidy", via],
  "mod+b": ["editor/toggle-text-format", "bold", via],
  "mod+i": ["editor/toggle-text-format", "italic", via],
  "mod+u": ["editor/toggle-text-format", "underline", via],
  "mod+shift+s": ["editor/toggle-text-format", "line-through", via],
  enter: ["editor/edit-selection", via],
  t: ["popover/toggle", "title-bar/text-popover"],
  i: ["media-picker/open", "insert", via],
  s: ["popover/toggle", "title-bar/shape-popover"],
  n: ["slide-picker/open", via],
  "shift+n": addEmptySlide,
  a: ["quick-menu/open", ["document", "sub-command/assign"], via],
  "alt+c": ["option-panels/toggle", "comments"],
  m: ["live-collab/toggle-microphone"],
  "mod+.": ["option-panels/open"],
  "mod+k": ["quick-menu/toggle", ["document"]],
  "mod+e": ["quick-menu/toggle", ["document"]],
  escape: ["editor/escape"],
};

/**
 * The combo is what the row is looked up by. The keys are what the reader sees, and are needed
 * where the two differ, as when one row stands for four arrow keys.
 */
type Row = readonly [label: string, combo: string, keys?: string];

/**
 * Turns an accelerator such as "CmdOrCtrl+]" into "mod+]", the notation of editorShortcuts. The
 * replacement has to come before lowercasing, since it looks for the exact capitals. Items without
 * a label or an accelerator give no row.
 */
const menuRows = (): readonly Row[] =>
  [...arrangeMenuItems(), ...alignMenuItems()].flatMap(({ label, accelerator }) =>
    label && accelerator ? [[label, accelerator.replace("CmdOrCtrl", "mod").toLowerCase()] as const] : [],
  );

/**
 * A function, so that the texts are looked up when the help is built and not when the module
 * loads. The titles serve as object keys: two sections with the same translated title would leave
 * just the later one. Paste has no entry in editorShortcuts, so its row is tied to "mod+c" and
 * appears whenever copying is available, while showing "mod v".
 */
const helpSections = (): Readonly<Record<string, readonly Row[]>> => ({
  [t("operations/keys-blocks")]: [
    [t("operations/keys-text"), "t"],
    [t("operations/keys-image"), "i"],
    [t("operations/keys-shape"), "s"],
    [t("operations/keys-edit"), "enter"],
    [t("operations/keys-all"), "mod+a"],
    [t("operations/copy"), "mod+c"],
    [t("operations/cut"), "mod+x"],
    [t("operations/paste"), "mod+c", "mod v"],
    [t("operations/duplicate"), "mod+d"],
    [t("operations/delete"), "backspace"],
    [t("operations/keys-bold"), "mod+b"],
    [t("operations/keys-italic"), "mod+i"],
    [t("operations/keys-underline"), "mod+u"],
    [t("operations/keys-strike"), "mod+shift+s"],
  ],
  [t("operations/keys-arranging")]: [
    [t("operations/keys-nudge"), "left", "left up right down"],
    [t("operations/keys-nudge-far"), "shift+left", "shift left up right down"],
    [t("operations/keys-swap"), "alt+left", "alt left up right down"],
    [t("operations/group"), "mod+g"],
    [t("operations/ungroup"), "mod+shift+g"],
    [t("operations/keys-tidy"), "space"],
    ...menuRows(),
  ],
  [t("operations/keys-slides")]: [
    [t("operations/keys-slide"), "n"],
    [t("operations/keys-empty-slide"), "shift+n"],
    [t("operations/keys-assign"), "a"],
    ...statuses.map((status): Row => {
      const key = slideStatusKeys[status];
      // Looked up as "! t" but shown as "! > t".
      return [t("operations/keys-status", { status: slideStatusLabel(status) }), `! ${key}`, `! > ${key}`];
    }),
    [t("operations/keys-comments"), "alt+c"],
    [t("operations/keys-microphone"), "m"],
  ],
});

interface EditorKeys {
  readonly shortcuts: ShortcutMap;
  /** While a shape asks for words, which any letter begins. */
  readonly writing: ShortcutMap;
  readonly catalogue: readonly Shortcut[];
}

/** The keys of what is built, and their lines in the help panel. */
export function editorKeys(): EditorKeys {
  // Availability is asked by the event's name alone, so combinations that send the same event,
  // such as "t" and "s", stay or go together.
  const entries = Object.entries(editorShortcuts).filter(([, event]) => isAvailable(event[0]));
  const shortcuts = Object.fromEntries(entries);
  // Takes out the combinations that would type a letter: "t", "shift+n" and "! d" match the
  // pattern and go, while "mod+b", "alt+a", "enter" and "[" stay.
  const withoutLetters = entries.filter(([combo]) => !/^(?:! |shift\+)?[a-z]$/.test(combo));
  // The "*" entry sends editor/edit-selection, so that a letter begins the text in place of
  // running its shortcut.
  const writing = { ...Object.fromEntries(withoutLetters), "*": ["editor/edit-selection", via] } as const;
  // Without keys of its own, a row shows its combo with spaces for the plus signs: "mod+shift+g"
  // becomes "mod shift g".
  const catalogue = Object.entries(helpSections()).flatMap(([section, rows]) =>
    rows.flatMap(([label, combo, keys = combo.replaceAll("+", " ")]) => {
      // Undefined when the event was filtered out above or the combo isn't in the map at all; the
      // row is then left out of the help.
      const event = shortcuts[combo];
      return event ? [{ label, keys, section, event: event[0] }] : [];
    }),
  );
  return { shortcuts, writing, catalogue };
}
