/*
 * Checks the menu code with tables of input and expected outcome: what each platform's menus hold,
 * what the shell receives, where menus are placed and how shortcuts are written. The cases on
 * contents change a few fields of one resting state and compare a whole submenu as one line of
 * words, so order and separators count too.
 */
import { acceleratorKeys, type MenuItem } from "app/frame/menu/core";
import { shellMenuTemplate } from "app/frame/menu/native";
import { type MenuState, menuTemplate } from "app/frame/menu/template";
import { menuPlace, submenuPlace } from "components/frame/context-menu/placement";
import { expect, test } from "vitest";

const state: MenuState = {
  appName: "Ostrel",
  platform: "linux",
  autoUpdating: false,
  documentOpen: false,
  editorDeletes: false,
  onDashboard: true,
  helpUrls: { centre: "c", basics: "b", whatsNew: "w" },
};

/**
 * The event goes before the role: undo has both and reads "history/undo", while cut has only its
 * role and reads "cut".
 */
const word = (item: MenuItem) =>
  item.type === "separator" ? "|" : (item.dispatchEvent?.[0] ?? item.role ?? item.label);
const FILE = "dashboard/create-presentation documents/recover-backup |";
const HELP = "app/open-url app/open-url app/open-url";

test.each<[Partial<MenuState>, string, string]>([
  [{}, "File", `${FILE} quit`],
  [{ documentOpen: true }, "File", `${FILE} pdf/export pptx/export | quit`],
  [{ platform: "mac" }, "File", `${FILE} close`],
  [{ platform: "mac", documentOpen: true }, "File", `${FILE} close | pdf/export pptx/export`],
  [{}, "Edit", "history/undo history/redo | cut copy paste pasteandmatchstyle delete selectall"],
  [
    { platform: "mac", editorDeletes: true },
    "Edit",
    "history/undo history/redo | cut copy paste pasteandmatchstyle editor/delete-selection selectall | Speech",
  ],
  [{}, "help", HELP],
  [{ autoUpdating: true }, "help", `${HELP} update-dialog/check`],
  [
    { platform: "mac", autoUpdating: true },
    "Ostrel",
    "about update-dialog/check | services | hide hideothers unhide | quit",
  ],
  [{ platform: "mac", onDashboard: false }, "window", "window/minimize zoom | front | tabs/go-to-dashboard"],
])("with %j the menu %s holds its items", (changes, title, words) => {
  // Top menus are found by the same word: "File" is a label, "window" and "help" are roles. A
  // title that no menu has gives undefined, which fails.
  const menu = menuTemplate({ ...state, ...changes }).find((top) => word(top) === title);
  expect(menu?.submenu?.map(word).join(" ")).toBe(words);
});

test("the shell gets only what it reads, at every level, and pictures only of statuses", () => {
  const inPage = { icon: "a.png", iconView: "view", itemClass: ["action-delete"], onChoose: () => undefined };
  const status: MenuItem = {
    ...inPage,
    type: "checkbox",
    checked: false,
    dispatchEvent: ["slides/set-status", "done"],
  };
  const undo: MenuItem = { ...inPage, role: "undo", accelerator: "CmdOrCtrl+Z", dispatchEvent: ["history/undo"] };
  // toStrictEqual tells a missing key from one that holds undefined, so the fields left out have
  // to be gone altogether.
  expect(
    shellMenuTemplate([{ ...inPage, label: "A", submenu: [{ type: "separator" }, { submenu: [status, undo] }] }]),
  ).toStrictEqual([
    {
      label: "A",
      submenu: [
        { type: "separator" },
        {
          submenu: [
            { type: "checkbox", checked: false, icon: "a.png", dispatchEvent: ["slides/set-status", "done"] },
            { role: "undo", accelerator: "CmdOrCtrl+Z", dispatchEvent: ["history/undo"] },
          ],
        },
      ],
    },
  ]);
});

const window = { width: 800, height: 300 };
const menu = { width: 200, height: 250 };

// At y 295 the menu would end at 545, below the window's 300, so it goes up by its height: 295 -
// 250 = 45. At 60 it fits neither below (310) nor above (-190), and still has to lie inside.
test.each([
  [100, 20, { left: 100, top: 20 }],
  [100, 295, { left: 100, top: 45 }],
  [700, 60, { left: 500, top: 10 }],
])("a menu asked for at %i, %i stays in the window", (x, y, place) => {
  expect(menuPlace(x, y, menu, window)).toEqual(place);
});

// The first place fits exactly, 50 + 250 = 300 and 600 + 200 = 800, so nothing moves; one pixel
// more on both axes turns it.
test("a submenu opens upward and to the left only where it has to", () => {
  expect(submenuPlace({ top: 50, right: 600 }, menu, window)).toEqual({});
  expect(submenuPlace({ top: 51, right: 601 }, menu, window)).toEqual({ left: -202, top: -223 });
});

// Ctrl+Cmd+F is checked for the mac alone: without a third value the second check is skipped.
test.each([
  ["CmdOrCtrl+Shift+Z", "⇧⌘Z", "Ctrl Shift Z"],
  ["Ctrl+Cmd+F", "⌃⌘F", undefined],
  ["CmdOrCtrl+]", "⌘]", "Ctrl ]"],
])("%s stands in the menu as on the person's keyboard", (accelerator, mac, others) => {
  expect(acceleratorKeys(accelerator, true).join("")).toBe(mac);
  if (others) expect(acceleratorKeys(accelerator, false).join(" ")).toBe(others);
});
