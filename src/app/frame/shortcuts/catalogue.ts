/*
 * Builds the rows of the help panel's shortcut list. section expands compact rows into Shortcut
 * objects, and the catalogue joins the results in display order. Nothing here binds a key: the
 * keys are text to draw, so a changed binding needs its row changed as well. Labels, titles and
 * the platform's modifiers are worked out once, when the module loads.
 */
import { isMac } from "app/frame/shortcuts/keyboard";
import { type TextKey, t } from "app/services/l10n";
import type { EventId } from "store/events";

/** The desktop application, a workspace's pages, a presentation's, or a workspace that one is a member of. */
type Place = "desktop" | "workspace" | "presentation" | "own-workspace";

/**
 * withPageCatalogue drops a row when a page's own row has exactly the same keys string, so "mod k
 * | mod e" is not replaced by a row for "mod k" alone.
 */
export interface Shortcut {
  readonly label: string;
  /** Tokens with blanks between them, as ShortcutKeys draws them. */
  readonly keys: string;
  /**
   * The translated title, repeated on each row. Several section calls share one title because the
   * places apply to a whole call.
   */
  readonly section: string;
  /** It does nothing outside any of them. */
  readonly only?: readonly Place[];
  /** The panel lists a shortcut only once this is built. */
  readonly event: EventId;
}

type Row = readonly [label: TextKey, keys: string, event: EventId];

/**
 * Without places, only becomes an empty array, not undefined, and means no restriction. With
 * several, all must hold: the new-folder row needs a workspace's page and membership.
 */
function section(title: TextKey, rows: readonly Row[], ...only: readonly Place[]): readonly Shortcut[] {
  return rows.map(([label, keys, event]) => ({ label: t(label), keys, event, section: t(title), only }));
}

/**
 * The next-tab row thus reads "ctrl tab \ mod alt right" on macOS and "ctrl tab \ ctrl alt right"
 * elsewhere; the doubled backslash in the template is a single character.
 */
const tabModifiers = isMac() ? "mod alt" : "ctrl alt";

/** For the help panel. */
export const shortcutCatalogue: readonly Shortcut[] = [
  ...section("shortcuts/general", [["shortcuts/palette", "mod k | mod e", "quick-menu/toggle"]]),
  ...section(
    "shortcuts/general",
    [
      ["menu/undo", "mod z", "history/undo"],
      ["menu/redo", "mod shift z | mod y", "history/redo"],
    ],
    "presentation",
  ),
  ...section("shortcuts/general", [
    ["shortcuts/help", "?", "help-menu/open"],
    ["shortcuts/close", "esc", "modal/close"],
  ]),
  ...section(
    "shortcuts/creating",
    [
      ["menu/new-presentation", "n", "dashboard/create-presentation"],
      ["shortcuts/from-template", "shift n", "templates/new-presentation"],
    ],
    "workspace",
  ),
  ...section(
    "shortcuts/creating",
    [
      ["shortcuts/new-template", "t", "templates/create-template"],
      ["shortcuts/new-folder", "f", "dashboard/create-folder"],
    ],
    "workspace",
    "own-workspace",
  ),
  ...section("shortcuts/getting-around", [["shortcuts/go-to-folder", "g", "quick-menu/open"]], "own-workspace"),
  ...section("shortcuts/getting-around", [["shortcuts/open-presentation", "o", "quick-menu/open"]]),
  ...section(
    "shortcuts/getting-around",
    [["shortcuts/switch-workspace", "1 '…' 9", "workspace/switch-to-index"]],
    "workspace",
  ),
  ...section(
    "shortcuts/getting-around",
    [
      ["shortcuts/present", "mod shift f", "presenting/start"],
      ["shortcuts/next-slide", "down | right", "router/navigate-replace"],
      ["shortcuts/previous-slide", "up | left", "router/navigate-replace"],
    ],
    "presentation",
  ),
  ...section(
    "shortcuts/tabs",
    [
      ["shortcuts/next-tab", `ctrl tab \\ ${tabModifiers} right`, "app-bar/next-tab"],
      ["shortcuts/previous-tab", `ctrl shift tab \\ ${tabModifiers} left`, "app-bar/previous-tab"],
      ["shortcuts/go-to-tab", "mod 1 '…' 9", "app-bar/go-to-tab"],
    ],
    "desktop",
  ),
];
