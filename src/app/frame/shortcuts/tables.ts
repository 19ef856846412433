/*
 * Puts together the table of key combinations for the window, each with the event it sends. Tables
 * for developers, tabs and the application are merged according to the configuration, then entries
 * whose event isn't available are dropped. What is left goes to the caller as a map to be bound;
 * nothing is bound here.
 */
import { isAvailable } from "app/frame/available";
import type { ShortcutMap } from "app/frame/shortcuts/dom";
import type { Config } from "lib/config";
import type { AppEvent } from "store/registry";

type Table = Readonly<Record<string, AppEvent>>;

/**
 * Passed along as the last argument of an event. Where an event takes another argument first,
 * undefined holds its place in the table.
 */
const via = { via: "keyboard" } as const;

/** "1" to "9" are the indexes 0 to 8, "0" is 9. */
function digits(prefix: string, event: (index: number) => AppEvent): Table {
  return Object.fromEntries([..."1234567890"].map((digit, index) => [prefix + digit, event(index)]));
}

function developerTable(config: Config): Table {
  return {
    ...(config.dev_panel_enabled && { "meta+shift+ctrl+b": ["app-update/simulate-available"] }),
    "meta+shift+ctrl+d": ["app-theme/toggle-dark-mode"],
    "meta+shift+ctrl+t": ["dev-panel/toggle"],
    "meta+shift+ctrl+m": ["dev-panel/toggle-minimized"],
  };
}

function tabTable(config: Config): Table {
  // Only the arrows differ by platform; Ctrl+Tab and the digits are the same for all.
  const modifiers = config["runtime-platform"] === "mac" ? "command+option" : "ctrl+alt";
  return {
    [`${modifiers}+right`]: ["app-bar/next-tab"],
    [`${modifiers}+left`]: ["app-bar/previous-tab"],
    "ctrl+tab": ["app-bar/next-tab"],
    "shift+ctrl+tab": ["app-bar/previous-tab"],
    ...digits("mod+", (index) => ["app-bar/go-to-tab", index]),
  };
}

/**
 * Digits alone switch workspaces, while the same digits with "mod" switch tabs, so the two sets
 * don't collide.
 */
const applicationTable: Table = {
  ...digits("", (index) => ["workspace/switch-to-index", index]),
  n: ["dashboard/create-presentation", undefined, via],
  "shift+n": ["templates/new-presentation", undefined, via],
  t: ["templates/ask-name", via],
  f: ["dashboard/create-folder", undefined, via],
  "mod+z": ["history/undo", via],
  "mod+shift+z": ["history/redo", via],
  "mod+y": ["history/redo", via],
  "mod+shift+f": ["presenting/start", via],
  "mod+k": ["quick-menu/toggle", ["dashboard"]],
  "mod+e": ["quick-menu/toggle", ["dashboard"]],
  g: ["quick-menu/open", ["dashboard", "sub-command/open-folder"], via],
  o: ["quick-menu/open", ["dashboard", "sub-command/open-document"], via],
  "?": ["help-menu/open"],
  escape: ["modal/close"],
  "mod+n": ["dashboard/create-presentation", undefined, { ...via, source: "shortcut" }],
};

/** What holds on every page. Keys of what isn't built yet stay the browser's. */
export function windowShortcuts(config: Config): ShortcutMap {
  // On equal combinations the later table wins, so the application's come last. Spreading false or
  // undefined adds nothing, which leaves out the tabs outside the desktop application.
  const all = { ...developerTable(config), ...(config["desktop-app"] && tabTable(config)), ...applicationTable };
  const shortcuts: Table = Object.fromEntries(Object.entries(all).filter(([, event]) => isAvailable(event[0])));
  // Looked up after the filter: without tabs, or when their event isn't available, there is no
  // entry to wrap.
  const tenthTab = shortcuts["mod+0"];
  // It is also the browser's key for the page's own size, and the only way back from a zoom begun by the wheel.
  return tenthTab ? { ...shortcuts, "mod+0": { event: tenthTab, keepDefault: true } } : shortcuts;
}
