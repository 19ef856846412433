export { type Shortcut, shortcutCatalogue } from "app/frame/shortcuts/catalogue";
export { bindShortcuts, type ShortcutMap } from "app/frame/shortcuts/dom";
