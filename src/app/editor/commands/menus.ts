// Submenus of the block and group menus. Their icons are named, since this layer draws nothing.
import { t } from "app/editor/operations/texts";
import { type MenuItem, separator } from "app/frame/menu/core";
import type { IconName } from "components/kit/icon/types";

/**
 * Entries of a submenu have this same type, so icons can be given at any depth.
 */
export interface CommandItem extends MenuItem {
  readonly iconName?: IconName;
  readonly submenu?: readonly CommandItem[];
}

/**
 * Last element of the events built here, so one change reaches every item of the three menus.
 */
const tracking = { via: "context-menu", source: "block-context-menu" } as const;

export function alignMenuItems(): readonly CommandItem[] {
  // `side` goes unchanged into the text key, the icon name and the event: "left" gives
  // `operations/align-left`, `block-align-left` and ["arrange/align", "left", tracking]. A new
  // side needs a text and an icon of that pattern.
  const item = (side: "left" | "center" | "right" | "top" | "middle" | "bottom", key: string): CommandItem => ({
    label: t(`operations/align-${side}`),
    accelerator: `Alt+${key}`,
    iconName: `block-align-${side}`,
    dispatchEvent: ["arrange/align", side, tracking],
  });
  return [
    item("left", "A"),
    item("center", "H"),
    item("right", "D"),
    separator,
    item("top", "W"),
    item("middle", "V"),
    item("bottom", "S"),
  ];
}

export function arrangeMenuItems(): readonly CommandItem[] {
  // The first column names both the text and the event, so "send-backward" dispatches
  // "arrange/send-backward". Each direction shares one icon between its two commands.
  const rows = [
    ["bring-forward", "]", "command-bring-to-front"],
    ["bring-to-front", "CmdOrCtrl+]", "command-bring-to-front"],
    ["send-to-back", "CmdOrCtrl+[", "command-send-to-back"],
    ["send-backward", "[", "command-send-to-back"],
  ] as const;
  return rows.map(([change, accelerator, iconName]) => ({
    label: t(`operations/${change}`),
    accelerator,
    iconName,
    dispatchEvent: [`arrange/${change}`, tracking],
  }));
}

export function distributeMenuItems(): readonly CommandItem[] {
  // Only the icon name takes the added "ly"; text and event keep the bare axis.
  return (["horizontal", "vertical"] as const).map((axis) => ({
    label: t(`operations/distribute-${axis}`),
    iconName: `block-distribute-${axis}ly`,
    dispatchEvent: ["arrange/distribute", axis, tracking],
  }));
}
