/*
 * Builds the application menu as plain data from a MenuState, in one layout for "mac" and one for
 * every other platform. Both layouts are put together from shared pieces, and a part that depends
 * on the state is either there or false, which `flat` sorts out when it joins a submenu. Items act
 * through an event, a role or both. Nothing is kept between calls, so a changed state needs a new
 * template.
 */
import { type MenuItem, separator } from "app/frame/menu/core";
import { t } from "app/services/l10n";
import { checkProps } from "app/services/specs/check-props";
import type { Platform } from "lib/config";
import type { AppEvent } from "store/registry";

/** What the application menu is made from. */
export interface MenuState {
  readonly appName: string;
  readonly platform: Platform;
  /**
   * Adds the item that checks for updates: in the app's own menu on "mac", at the end of help
   * elsewhere.
   */
  readonly autoUpdating: boolean;
  readonly documentOpen: boolean;
  /** Slides, blocks or a chart's data take "Delete", not a text field. */
  readonly editorDeletes: boolean;
  /** The window shows the dashboard already. */
  readonly onDashboard: boolean;
  readonly helpUrls: { readonly centre: string; readonly basics: string; readonly whatsNew: string };
}

/**
 * False stands for a part that the present state leaves out.
 */
type Entry = MenuItem | readonly MenuItem[] | false;

const source = { source: "application-menu" };
/**
 * Lists are opened by one level and false vanishes: flat(a, false, [b, c]) gives a, b, c. A list
 * for an optional part brings its own separator, so leaving it out leaves no stray line.
 */
const flat = (...entries: readonly Entry[]): readonly MenuItem[] => entries.flatMap((entry) => entry || []);
const item = (label: string, dispatchEvent: AppEvent): MenuItem => ({ label, dispatchEvent });

function firstFileItems(): readonly MenuItem[] {
  return [
    { ...item(t("menu/new-presentation"), ["dashboard/create-presentation"]), accelerator: "CmdOrCtrl+N" },
    item(t("menu/recover-backup"), ["documents/recover-backup"]),
  ];
}

function exportItems(): readonly MenuItem[] {
  return [item(t("menu/export-pdf"), ["pdf/export", source]), item(t("menu/export-pptx"), ["pptx/export", source])];
}

const minimizeItem = () => item(t("menu/minimize"), ["window/minimize"]);

/**
 * The result may be false, so it has to go through `flat` and can't stand in a submenu directly.
 */
function updateItem({ autoUpdating }: MenuState): Entry {
  return autoUpdating && item(t("menu/check-for-updates"), ["update-dialog/check"]);
}

function helpItems({ helpUrls }: MenuState): readonly MenuItem[] {
  return [
    item(t("help/centre"), ["app/open-url", helpUrls.centre]),
    item(t("help/basics"), ["app/open-url", helpUrls.basics]),
    item(t("help/whats-new"), ["app/open-url", helpUrls.whatsNew]),
  ];
}

/**
 * What is passed as `more` comes after "selectall". Delete sends an event while the editor is the
 * one to delete, and is otherwise the plain role, which serves text fields.
 */
function editMenu({ editorDeletes }: MenuState, ...more: readonly MenuItem[]): MenuItem {
  return {
    label: t("menu/edit"),
    submenu: [
      { ...item(t("menu/undo"), ["history/undo", source]), role: "undo", accelerator: "CmdOrCtrl+Z" },
      { ...item(t("menu/redo"), ["history/redo", source]), role: "redo", accelerator: "CmdOrCtrl+Shift+Z" },
      separator,
      { role: "cut", accelerator: "CmdOrCtrl+X" },
      { role: "copy", accelerator: "CmdOrCtrl+C" },
      { role: "paste", accelerator: "CmdOrCtrl+V" },
      { role: "pasteandmatchstyle", accelerator: "CmdOrCtrl+Shift+V" },
      editorDeletes ? item(t("menu/delete"), ["editor/delete-selection", source]) : { role: "delete" },
      { role: "selectall", accelerator: "CmdOrCtrl+A" },
      ...more,
    ],
  };
}

function viewMenu({ platform }: MenuState): MenuItem {
  // The two shortcuts that depend on this differ in more than Cmd against Ctrl, so "CmdOrCtrl"
  // can't express them.
  const mac = platform === "mac";
  return {
    label: t("menu/view"),
    submenu: [
      { role: "reload", accelerator: "CmdOrCtrl+R" },
      { role: "forcereload", accelerator: "CmdOrCtrl+Shift+R" },
      { role: "toggledevtools", accelerator: mac ? "Cmd+Option+I" : "Ctrl+Shift+I" },
      separator,
      { role: "togglefullscreen", accelerator: mac ? "Ctrl+Cmd+F" : "F11" },
    ],
  };
}

/**
 * Quit and the update check sit in the app's own menu here, so the file menu ends with close, or
 * with the exports while a document is open.
 */
function macMenu(state: MenuState): readonly MenuItem[] {
  return [
    {
      label: state.appName,
      submenu: flat({ role: "about" }, updateItem(state), [
        separator,
        { role: "services", submenu: [] },
        separator,
        { role: "hide" },
        { role: "hideothers" },
        { role: "unhide" },
        separator,
        { role: "quit" },
      ]),
    },
    {
      label: t("menu/file"),
      submenu: flat(
        firstFileItems(),
        separator,
        { role: "close" },
        state.documentOpen && [separator, ...exportItems()],
      ),
    },
    editMenu(state, separator, {
      label: t("menu/speech"),
      submenu: [{ role: "startspeaking" }, { role: "stopspeaking" }],
    }),
    viewMenu(state),
    {
      role: "window",
      submenu: flat(
        [minimizeItem(), { role: "zoom" }, separator, { role: "front" }],
        !state.onDashboard && [separator, item(t("frame/all-presentations"), ["tabs/go-to-dashboard"])],
      ),
    },
    { role: "help", submenu: helpItems(state) },
  ];
}

/**
 * There is no menu named after the app here, so quit ends the file menu. The exports bring a
 * separator after them, as the one before them is there in either case.
 */
function otherMenu(state: MenuState): readonly MenuItem[] {
  return [
    {
      label: t("menu/file"),
      submenu: flat(firstFileItems(), separator, state.documentOpen && [...exportItems(), separator], { role: "quit" }),
    },
    editMenu(state),
    viewMenu(state),
    { role: "window", submenu: [minimizeItem()] },
    { role: "help", submenu: flat(helpItems(state), updateItem(state)) },
  ];
}

export function menuTemplate(state: MenuState): readonly MenuItem[] {
  void checkProps("menu", state);
  return state.platform === "mac" ? macMenu(state) : otherMenu(state);
}
