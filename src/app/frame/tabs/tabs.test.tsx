// @vitest-environment happy-dom
import type { Workspace } from "api/objects";
import type { DocumentTab } from "app/frame/page/core";
import { AppBar } from "components/frame/app-bar/views";
import { WindowOverlays } from "components/frame/root/views";
import type { Config } from "lib/config";
import type { RouteState } from "lib/router";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { regSub } from "store/subs";
import { click, find, recordEffects, send, settle, show, startStore } from "tests/support/frame";
import { expect, test } from "vitest";

/**
 * An editor tab without a slide, unless the test says otherwise.
 */
const tab = (documentId: string, more?: Partial<DocumentTab>): DocumentTab => ({
  documentId,
  workspaceId: "w",
  editorId: "e",
  mode: "editor",
  ...more,
});
/**
 * Serves as the route when no document is shown and as the dashboard's last place. Going to the
 * dashboard therefore leads to this folder and not to the workspace's start.
 */
const folder = { name: "folder", params: { workspaceId: "w", folderId: "f" } } as const;

/** Three tabs, with that document's or the dashboard showing. Gives where the window is sent. */
async function start(shown?: string, config: Partial<Config> = {}, name = "document") {
  // An id for a document leads to its page under the given name; without one the folder is shown.
  const route = (shown ? { name, params: { workspaceId: "w", documentId: shown } } : folder) as RouteState;
  const byId = { w: { workspaceId: "w", editorId: "e", name: "Vesper Line" } as Workspace };
  startStore({ route, workspaces: { byId, loaded: true, invitations: {} } }, { platform: "linux", ...config });
  await send(
    ["tabs/set-document", tab("a")],
    ["tabs/set-document", tab("b", { mode: "player", slideId: "s" })],
    ["tabs/set-document", tab("c", { mode: "reader" })],
    ["dashboard/set-last-route", folder],
  );
  // Recording begins after the tabs are set up, so the tests compare only what they send
  // themselves.
  return recordEffects("router/navigate", "router/navigate-replace", "shell/send");
}

/**
 * Compares the name and the document; the other parameters of the route are left open.
 */
const to = (name: string, documentId: string) =>
  expect.objectContaining({ name, params: expect.objectContaining({ documentId }) });

// The positions are dashboard 0, a 1, b 2 and c 3. One step back from the dashboard goes round to
// c, one forward from c back to the dashboard, and position 4 leads nowhere. The route's name
// follows the mode of the tab: c is read, and b is played from its slide.
test.each<[string | undefined, AppEvent, unknown]>([
  [undefined, ["app-bar/next-tab"], to("document", "a")],
  [undefined, ["app-bar/previous-tab"], to("reader-document", "c")],
  ["a", ["app-bar/next-tab"], to("player-slide", "b")],
  ["c", ["app-bar/next-tab"], folder],
  ["a", ["app-bar/go-to-tab", 0], folder],
  ["a", ["app-bar/go-to-tab", 3], to("reader-document", "c")],
  ["a", ["app-bar/go-to-tab", 4], undefined],
  ["a", ["tabs/switch-to", { documentId: "a" }], undefined],
])("from %s, %j leads to its tab", async (shown, event, target) => {
  const effects = await start(shown);
  await send(event);
  expect(effects).toEqual(target ? [["router/navigate", target]] : []);
});

test("closing the tab shown leads to its neighbour in its place, closing the last to the dashboard", async () => {
  const effects = await start("b");
  // Neither may navigate: a isn't the tab shown, and x has no tab, although it is said to be
  // active.
  await send(
    ["tabs/close-document", { documentId: "a", active: false }],
    ["tabs/close-document", { documentId: "x", active: true }],
  );
  expect(effects).toEqual([]);
  await send(["tabs/close-document", { documentId: "b", active: true }]);
  await send(["tabs/close-document", { documentId: "c", active: true }]);
  // The page of the closed tab is replaced by its neighbour's. With c alone there is no neighbour
  // left, and the way to the dashboard is a plain navigation.
  expect(effects).toEqual([
    ["router/navigate-replace", to("reader-document", "c")],
    ["router/navigate", folder],
  ]);
  expect(getState().tabs).toEqual({ documents: {}, order: [] });
});

// The tab c is still in the state, so only the platform keeps it from being shown next.
test("in a browser, which shows no tabs, closing a presentation leads to the dashboard", async () => {
  const effects = await start("b", { platform: "web" });
  await send(["tabs/close-document", { documentId: "b", active: true }]);
  expect(effects).toEqual([["router/navigate", folder]]);
});

test("a tab is back in its place when the person stays on its page after all", async () => {
  await start("b");
  // The first event comes before anything is closed, when there is nothing to put back, and must
  // not spoil what follows.
  await send(["page/stayed"], ["tabs/close-document", { documentId: "b", active: true }]);
  expect(getState().tabs.order).toEqual(["a", "c"]);
  // Sent twice, because the second finds b among the tabs and must not add it again.
  await send(["page/stayed"], ["page/stayed"]);
  expect(getState().tabs.order).toEqual(["a", "b", "c"]);
  // The whole tab comes back, not just its id: the slide was set before it was closed.
  expect(getState().tabs.documents.b).toMatchObject({ slideId: "s" });
});

test("a tab that is opened again keeps its place, and its slide until another is known", async () => {
  await start();
  // This tab is in the editor and names no slide, while the one there is played at "s". The new
  // mode is taken and the old slide stays.
  await send(["tabs/set-document", tab("b")]);
  expect(getState().tabs.order).toEqual(["a", "b", "c"]);
  expect(getState().tabs.documents.b).toMatchObject({ mode: "editor", slideId: "s" });
});

test("a tab keeps its title when its presentation is no longer at hand", async () => {
  await start("a");
  await show(<AppBar />);
  await send(
    ["document/set-current", "a"],
    ["document/set-meta", "a", { title: "Fares", public: false, permissions: new Set() }],
  );
  // With b as the current document, the tab of a has to rely on the title remembered from before;
  // without it the bar would show the one for untitled presentations.
  await send(["document/set-current", "b"]);
  expect(find(".app-bar-tab[title=Fares]").textContent).toContain("Fares");
});

// A browser gives a click made by the keyboard the detail 0, and one by the pointer the number of
// presses. That is the only difference between the rows here.
test.each([
  [".dashboard-tab", "pointer", 1],
  [".app-bar-tab-open", "pointer", 1],
  [".dashboard-tab", "keyboard", 0],
])("%s has the focus only after it was opened by keyboard: %s", async (selector, _, detail) => {
  await start("a");
  await show(<AppBar />);
  const button = find(selector);
  // A real press would bring the focus along, which a dispatched click doesn't. It is set first,
  // so the test sees whether the button lets go of it.
  button.focus();
  await settle(() => button.dispatchEvent(new MouseEvent("click", { bubbles: true, detail })));
  expect(document.activeElement === button).toBe(detail === 0);
});

test.each([true, false])("the window has a tab bar as configured: %s", async (tabs) => {
  await start(undefined, { "desktop-tabs": tabs });
  // The answer is fixed, so that nothing but the configuration decides whether the bar is there.
  regSub("app-bar/suppressed", () => false);
  await show(<WindowOverlays />);
  expect(document.querySelector(".app-bar") !== null).toBe(tabs);
});

test("a double click that closes a tab doesn't resize the window; a later one on the bar does", async () => {
  const effects = await start();
  await show(<AppBar />);
  // The spacer is the empty part of the bar, where the second click lands once the closed tab has
  // made room.
  const onBar = (type: string, detail: number) =>
    settle(() => find(".app-bar-spacer").dispatchEvent(new MouseEvent(type, { bubbles: true, detail })));
  await click("[data-test-id=tab-close-btn]");
  // No press has begun on the bar itself: the first click belonged to the close button. The double
  // click must therefore not reach the shell.
  await onBar("dblclick", 2);
  expect(getState().tabs.order).toEqual(["a", "b"]);
  expect(effects).toEqual([]);
  // Now the press starts on the bar, and the same double click counts.
  await onBar("mousedown", 1);
  await onBar("dblclick", 2);
  expect(effects).toEqual([["shell/send", ["app-bar/title-bar-double-click"]]]);
});

// A frame of the system's own, or a Mac, needs no buttons drawn. Elsewhere the middle one changes
// its label when the window is maximised, and is left out in full screen.
test.each<[Partial<Config>, AppEvent[], string[]]>([
  [{ "native-window-frame": true }, [], []],
  [{ "native-window-frame": false, platform: "mac" }, [], []],
  [{ "native-window-frame": false }, [], ["Minimise", "Maximise", "Close window"]],
  [{ "native-window-frame": false }, [["app/window-maximized", true]], ["Minimise", "Restore", "Close window"]],
  [{ "native-window-frame": false }, [["app/full-screen-entered"]], ["Minimise", "Close window"]],
])("window buttons with %j after %j", async (config, events, labels) => {
  await start(undefined, config);
  await show(<AppBar />);
  // Sent after the bar is drawn, so the buttons have to follow a change and not just start out
  // right.
  await send(...events);
  expect(
    [...document.querySelectorAll(".window-control-button")].map((button) => button.getAttribute("aria-label")),
  ).toEqual(labels);
});

// The window starts on the player's page, where the bar may hide once the pointer has left the
// top.
test("the bar gives way to a talk, and is back on the next page", async () => {
  await start("b", {}, "player");
  await show(<AppBar />);
  await send(["presenting/pointer-left-top"]);
  expect(find(".app-bar").className).toMatch(/hide can-hide/);
  await send(["router/route-changed", folder]);
  // The pattern also matches "can-hide", so the next page must have lost both classes.
  expect(find(".app-bar").className).not.toMatch(/hide/);
});
