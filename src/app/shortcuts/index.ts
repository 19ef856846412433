export { type Shortcut, shortcutCatalogue } from "app/shortcuts/catalogue";
export { bindShortcuts, isShortcutAllowed, type ShortcutMap } from "app/shortcuts/dom";
