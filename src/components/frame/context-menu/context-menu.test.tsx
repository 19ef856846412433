// @vitest-environment happy-dom
import "app/documents/undo/events";
import type { MenuItem } from "app/frame/menu/core";
import { send as toShell } from "app/services/shell-ipc";
import { ContextMenu, showContextMenu } from "components/frame/context-menu/views";
import { MenuBar } from "components/frame/menu/views";
import { EditableLabel } from "components/kit/controls/editable-label/views";
import { click, find, press, settle, show, startStore } from "tests/support/frame";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";

// Only `send` is replaced, the rest of the real module stays. Vitest hoists this call above the
// imports, so `toShell` is already the mock.
vi.mock("app/services/shell-ipc", async (original) => ({ ...(await original()), send: vi.fn() }));
// The tests share one mock; a message left from the system menu test would break the exact call
// list that the Undo test expects.
beforeEach(() => void vi.mocked(toShell).mockClear());

/**
 * Each choice dispatches the same event id with a payload of its own, so the payload alone tells
 * which item ran.
 */
const items: readonly MenuItem[] = [
  { label: "Rename", dispatchEvent: ["alerts/close", "rename"] },
  { label: "Status", submenu: [{ label: "Done", dispatchEvent: ["alerts/close", "done"] }] },
  { type: "separator" },
  { label: "Off", dispatchEvent: ["alerts/close", "off"], enabled: false },
];
/**
 * `defaultPrevented` stays false on an event that is not cancelable, and the system menu test
 * reads it.
 */
const pointer = () => new MouseEvent("contextmenu", { clientX: 10, clientY: 10, cancelable: true });
const isOpen = () => document.querySelector("[data-test-id=context-menu]") !== null;
const ITEM = ".context-menu-item";

/**
 * The field is focused before the menu opens, so there is a place for the focus to return to. The
 * returned function filters the recorded events anew at each call.
 */
async function open() {
  const events = startStore();
  await show(
    <>
      <input />
      <ContextMenu />
    </>,
  );
  find("input").focus();
  await settle(() => showContextMenu(pointer(), items));
  return () => events.filter(([id]) => id === "alerts/close").map((event) => event[1]);
}

test("a submenu's parent and an item that is off leave the menu open; a child closes all of it", async () => {
  const chosen = await open();
  await click(ITEM, "Off");
  await click(ITEM, "Status");
  expect(find(ITEM, "Off").getAttribute("aria-disabled")).toBe("true");
  expect([isOpen(), chosen()]).toEqual([true, []]);
  await click(ITEM, "Done");
  expect([isOpen(), chosen()]).toEqual([false, ["done"]]);
});

test("the keyboard walks in and out of submenus, and the focus goes back", async () => {
  const chosen = await open();
  // The focus starts on the list itself: the first ArrowDown reaches Rename, the second Status,
  // and ArrowRight opens the submenu with Done focused.
  for (const key of ["ArrowDown", "ArrowDown", "ArrowRight"]) await press(key);
  expect(document.activeElement?.textContent).toBe("Done");
  await press("Escape");
  expect(isOpen()).toBe(true);
  await press("Enter");
  await press("Enter", { repeat: true });
  expect(document.activeElement?.textContent).toBe("Done");
  // Escape returns to Status, "r" searches on from there and comes round to Rename, and Enter
  // chooses it.
  for (const key of ["Escape", "r", "Enter"]) await press(key);
  expect([isOpen(), chosen(), document.activeElement?.tagName]).toEqual([false, ["rename"], "INPUT"]);
});

test("passing over an item opens no submenu, and slipping off closes none", async () => {
  await open();
  // Just the two functions that the hover delay uses are faked; other scheduling keeps running for
  // real.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const row = find(ITEM, "Status");
  const opened: boolean[] = [];
  // Each pair is an event and the wait after it. Opening takes the full 150 ms, and the mouseover
  // at the fifth step cancels a closing that had 1 ms left.
  for (const [type, ms] of [
    ["mouseover", 149],
    ["mouseout", 200],
    ["mouseover", 150],
    ["mouseout", 149],
    ["mouseover", 10],
    ["mouseout", 150],
  ] as const) {
    // React derives its enter and leave handlers from the bubbling mouseover and mouseout.
    await settle(() => row.dispatchEvent(new MouseEvent(type, { bubbles: true })));
    await settle(() => vi.advanceTimersByTime(ms));
    opened.push(row.classList.contains("active"));
  }
  expect(opened).toEqual([false, false, true, true, true, false]);
});

test("where the system draws menus, it gets the items that can be chosen", async () => {
  startStore({}, { platform: "linux", "native-context-menus": true });
  const event = pointer();
  showContextMenu(event, items);
  expect(event.defaultPrevented).toBe(true);
  // Rename and Status remain: the item that is off is dropped, and so is the separator that would
  // end the list.
  expect(toShell).toHaveBeenCalledWith(["context-menu/show", items.slice(0, 2)]);
});

test("the drawn menu's Undo is the field's while one is typed in, and else the document's", async () => {
  const events = startStore({}, { platform: "linux" });
  await show(
    <>
      <input />
      <MenuBar />
    </>,
  );
  async function undo() {
    await click(".menu-bar-title", "Edit");
    await click(ITEM, "Undo");
  }
  // Nothing is typed in yet, so this one goes to the document; the second, with the input focused,
  // goes to the shell. Each list below must hold exactly one entry.
  await undo();
  find("input").focus();
  await undo();
  expect(events.filter(([id]) => id === "history/undo")).toHaveLength(1);
  expect(vi.mocked(toShell).mock.calls).toEqual([[["menu/perform-role", "undo"]]]);
});

test("a name that is being changed stays so while the drawn menu edits it", async () => {
  startStore({}, { platform: "linux" });
  // One mock serves accepting and aborting, so an empty call list proves that neither happened.
  const answer = vi.fn();
  await show(
    <>
      <EditableLabel editing text="Night" onAccept={answer} onAbort={answer} />
      <MenuBar />
    </>,
  );
  await click(".menu-bar-title", "Edit");
  expect(document.activeElement?.tagName).not.toBe("INPUT");
  await click(ITEM, "Paste");
  expect([answer.mock.calls, document.activeElement?.tagName]).toEqual([[], "INPUT"]);
  // With no menu involved, the same loss of focus does end the editing.
  find("input").blur();
  expect(answer).toHaveBeenCalledOnce();
});
