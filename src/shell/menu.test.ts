/*
 * Checks both kinds of menu through a started shell. Templates sent by a page must come back as
 * host items whose clicks send the right notice or act on the text field, and right clicks must
 * offer the items that fit the target and the platform.
 */
import type { HostMenuItem, RightClickTarget } from "host/types";
import { soon, startShell } from "shell/testing";
import { expect, test, vi } from "vitest";

test("a menu's items send their events back; undo goes to a focused text field first", async () => {
  const { tell, desktop, window, notices } = await startShell();
  const event = ["history/undo", { source: "application-menu" }];
  // Two levels down, to show that submenus are converted at each depth.
  const deep = { submenu: [{ submenu: [{ label: "Deep", dispatchEvent: ["dialog/close"] }] }] };
  const undo = { role: "undo", accelerator: "CmdOrCtrl+Z", dispatchEvent: event };
  await tell("menu/set-template", [{ label: "Edit", submenu: [undo, { role: "copy" }, deep] }]);

  const [undoItem, copyItem, deepItem] = desktop.applicationMenu?.[0]?.submenu ?? [];
  // With an event, undo loses its role and gets a click instead; copy has no event and keeps its
  // role.
  expect([undoItem, copyItem]).toEqual([{ accelerator: "CmdOrCtrl+Z", click: expect.any(Function) }, { role: "copy" }]);
  deepItem?.submenu?.[0]?.submenu?.[0]?.click?.();
  undoItem?.click?.();
  await soon(() => expect(notices()).toEqual([["dialog/close"], event]));

  window().hasTextFocus = true;
  undoItem?.click?.();
  await soon(() => expect(window().performed).toEqual(["undo"]));
  // The count is still two: the focused field took the undo, so the page was told nothing.
  expect(notices()).toHaveLength(2);
});

const outline = (items: readonly HostMenuItem[] = []) =>
  items.map(({ label, role }) => label ?? role ?? "|").join(", ");

// Look Up needs a Mac, selected text and no link under the pointer; the edit items need an
// editable target.
test.each([
  [
    "win",
    { editable: true, selectedText: "teh", misspelledWord: "teh", suggestions: ["the", "ten"] },
    "the, ten, |, Add to Dictionary, Search with Google, |, cut, copy, paste, |, Inspect Element, |, services",
  ],
  ["mac", { selectedText: "a b&c" }, "|, Look Up “a b&c”, Search with Google, |, Inspect Element, |"],
  ["mac", { selectedText: "a b&c", linkUrl: "https://x.example" }, "|, Search with Google, |, Inspect Element, |"],
])("a right click on %s at %j", async (platform, target, items) => {
  vi.stubEnv("OSTREL_PLATFORM", platform);
  const { window, desktop } = await startShell();
  const menu = window().rightClickItems?.({
    editable: false,
    suggestions: [],
    ...target,
  } as unknown as RightClickTarget);
  expect(outline(menu)).toBe(items);
  menu?.find(({ label }) => label === "Search with Google")?.click?.();
  // The selection is encoded as one parameter, so "a b&c" becomes "a%20b%26c" and its ampersand
  // starts no second one.
  expect(desktop.openedExternally[0]).toMatch(/\?q=(teh|a%20b%26c)$/);
});
