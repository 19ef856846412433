import type { NativeMenuItem } from "api/shell";
import type { Children } from "views";

/** Item of every menu: application menu, context menus, popovers. A separator has only its type. */
export interface MenuItem extends Omit<NativeMenuItem, "submenu"> {
  readonly submenu?: readonly MenuItem[];
  /** In place of `icon`, where the page draws the menu. */
  readonly iconView?: Children;
  /** The event runs inside the person's gesture, as the clipboard needs it. */
  readonly dispatchSync?: boolean;
  /** For items without event, where the page draws the menu. */
  readonly onChoose?: () => void;
  /** False: it shows, and can't be chosen. */
  readonly enabled?: boolean;
  /** "action-delete": it destroys something. */
  readonly itemClass?: readonly string[];
  readonly testId?: string;
}

/** x, y: its top left corner, px of the window. */
export interface OpenContextMenu {
  readonly items: readonly MenuItem[];
  /** The id of what it was opened on. */
  readonly subject?: string;
  readonly x: number;
  readonly y: number;
}

export const separator: MenuItem = { type: "separator" };

/** The items that pass the test, at every level; separators that separate nothing any more go too. */
export function filterMenu(items: readonly MenuItem[], keep: (item: MenuItem) => boolean): readonly MenuItem[] {
  const kept: MenuItem[] = [];
  for (const item of items) {
    if (item.type === "separator") {
      if (kept.length > 0 && kept.at(-1)?.type !== "separator") kept.push(item);
    } else if (keep(item)) {
      kept.push(item.submenu ? { ...item, submenu: filterMenu(item.submenu, keep) } : item);
    }
  }
  return kept.at(-1)?.type === "separator" ? kept.slice(0, -1) : kept;
}

const macKeys: Readonly<Record<string, string>> = {
  CmdOrCtrl: "⌘",
  Cmd: "⌘",
  Ctrl: "⌃",
  Option: "⌥",
  Alt: "⌥",
  Shift: "⇧",
  Backspace: "⌫",
  Delete: "⌦",
};
const otherKeys: Readonly<Record<string, string>> = { CmdOrCtrl: "Ctrl", Option: "Alt", Backspace: "⌫", Delete: "Del" };

const macOrder = ["⌃", "⌥", "⇧", "⌘"];

/** What stands on the keys of "CmdOrCtrl+Shift+Z", in the order of the system's own menus. */
export function acceleratorKeys(accelerator: string, mac: boolean): readonly string[] {
  const keys = accelerator.split(/\+(?=.)/).map((key) => (mac ? macKeys : otherKeys)[key] ?? key);
  return mac
    ? [...macOrder.filter((key) => keys.includes(key)), ...keys.filter((key) => !macOrder.includes(key))]
    : keys;
}
