/*
 * Drives the frame around the editor in real browsers: the dashboard, shortcuts, menus, dialogs,
 * error pages, the theme and the phone layout. Decks are made straight on the backend by a
 * signed-in writer, and then one or two accounts open the app at a route and work with it by mouse
 * and keyboard. The tests share one running setup and make their own decks, so none relies on what
 * another has left. Where something must not happen, a test first waits for a visible sign that
 * the page has caught up, and only then looks.
 */
import { deck } from "model/entities/fixtures";
import type { Page } from "playwright-core";
import { demoWorkspaces } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
const { workspaceId } = demoWorkspaces.vesper;
const dashboard = { name: "dashboard", params: { workspaceId } } as const;

/**
 * The locator is resolved anew at each use, so it may be made before its element exists and used
 * again after a reload.
 */
const part = (page: Page, testId: string) => page.locator(`[data-test-id="${testId}"]`);

/**
 * Without a place the second argument's space is undefined; with "private" the deck goes to Mara's
 * private space, which the test about another account's presentation needs. The route is returned
 * ready to be passed on as the place to open.
 */
async function newDeck(place?: "private") {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const { documentId } = await mara.createDeck(place && mara.privateSpace, { entities: (id) => deck(8, 1, id) });
  return { mara, documentId, route: { name: "document", params: { workspaceId, documentId } } as const };
}

test("from the dashboard into a presentation, through its slides and back, with no word to another host", async () => {
  const { documentId } = await newDeck();
  const app = await ostrel.open({ as: "mara" });
  const hosts = new Set<string>();
  // Listens before the first navigation to the dashboard, so the requests of that load are counted
  // too. Addresses such as data: and blob: don't start with http and are left out.
  app.context.on(
    "request",
    (request) => request.url().startsWith("http") && hosts.add(new URL(request.url()).hostname),
  );
  await app.goto(dashboard);

  const card = app.page.locator(`[id="${documentId}"]`);
  await card.locator(".scaled-canvas > *").first().waitFor({ state: "attached" });
  // Selecting all before the click gives the later check its point: the selection has to be empty
  // once the presentation is open.
  await app.page.keyboard.press("ControlOrMeta+a");
  await card.click();
  await part(app.page, "current-slide").waitFor();
  await eventually(() => app.page.title()).toBe("Plans");
  expect(await app.page.evaluate("String(getSelection())")).toBe("");
  const slideIds = await app.sub("document/slide-ids");
  // Five presses lead from the first slide to index 5, which the interface calls Slide 6. The
  // reload then shows that the address alone is enough to find that slide again.
  for (let presses = 0; presses < 5; presses++) await app.page.keyboard.press("ArrowDown");
  await eventually(() => app.address).toContain(slideIds[5]);
  await app.page.reload();
  await app.page.getByRole("option", { name: "Slide 6", selected: true }).waitFor();

  await part(app.page, "back-to-dashboard").click();
  await part(app.page, "presentation-card").first().waitFor();
  // The key 2 stands for the second workspace in the list, hence index 1.
  await app.page.keyboard.press("2");
  await eventually(() => part(app.page, "workspace-name").textContent()).toBe(
    (await app.sub("workspaces/list"))[1]?.name,
  );
  expect([...hosts]).toEqual(["localhost"]);
  expect(app.errors).toEqual([]);
});

test("two people on one presentation see each other, until one leaves", async () => {
  const { route } = await newDeck();
  const [mara, jonas] = await Promise.all([
    ostrel.open({ as: "mara", at: route }),
    ostrel.open({ as: "jonas", at: route }),
  ]);
  await eventually(() => part(mara.page, "connected-user").getAttribute("aria-label")).toContain("Jonas");
  // Jonas only goes back to his dashboard and keeps his page open, so leaving the presentation is
  // enough to vanish from Mara's view.
  await part(jonas.page, "back-to-dashboard").click();
  await eventually(() => part(mara.page, "connected-user").count()).toBe(0);
});

test("help opens by its key; Escape closes one thing; typing in the search is no shortcut", async () => {
  const { page } = await ostrel.open({ as: "mara", at: dashboard });
  await page.keyboard.press("?");
  await part(page, "help-menu-shortcuts").click();
  // Typed key by key, since fill would send no key presses and so could set off no shortcut.
  // Outside the field, 2 would switch the workspace and ? would open the help.
  await page.getByPlaceholder("Find shortcut").pressSequentially("2?");
  await page.getByRole("link", { name: "Tell us what you miss" }).waitFor();
  expect(page.url()).toContain(workspaceId);
  await page.getByPlaceholder("Find shortcut").fill("new folder");
  await eventually(() => page.locator(".shortcuts-panel-row > :first-child").allTextContents()).toEqual(["New folder"]);
  // The first Escape only empties the search, which brings the row "Switch workspace" back; the
  // second one closes the panel.
  await page.keyboard.press("Escape");
  await page.getByText("Switch workspace").waitFor();
  await page.keyboard.press("Escape");
  await part(page, "shortcuts-panel").waitFor({ state: "detached" });
});

test("a guest is told of no shortcut that does nothing for guests", async () => {
  const { page } = await ostrel.open({ as: "petra" });
  await page.keyboard.press("?");
  await part(page, "help-menu-shortcuts").click();
  const labels = page.locator(".shortcuts-panel-row > :first-child");
  // Waits for a row that guests do get, so that the list is filled before the absence of others is
  // checked.
  await labels.getByText("New presentation", { exact: true }).waitFor();
  // The inner matcher is met as soon as one label fits one of the three names, so its negation
  // demands that none does.
  expect(await labels.allTextContents()).not.toEqual(
    expect.arrayContaining([expect.stringMatching(/New template|New folder|Go to a folder/)]),
  );
});

test("a click on the workspace's name opens its menu, and single keys rest under any open menu", async () => {
  const app = await ostrel.open({ as: "mara", at: dashboard });
  const { page } = app;
  for (const [trigger, row] of [
    ["workspace-name", "sign-out"],
    ["help-menu-toggle", "help-menu-shortcuts"],
  ] as const) {
    await part(page, trigger).click();
    await part(page, row).waitFor();
    // Pressed while the menu is open. Had one of them worked, the route, the open modals or the
    // dashboard's state, read after the loop, would differ.
    for (const key of ["2", "n", "f"]) await page.keyboard.press(key);
    await page.keyboard.press("Escape");
    await part(page, row).waitFor({ state: "detached" });
  }
  expect(await app.state((db) => [db.route?.params, db.modals, db.dashboard?.created])).toEqual([
    { workspaceId },
    [],
    undefined,
  ]);
});

test("what opens beneath an error dialog leaves it the keys, and gets them when it closes", async () => {
  const app = await ostrel.open({ as: "mara", at: dashboard });
  const { page } = app;
  await app.dispatch(["dialog/show", "error", "role-required"]);
  // The dialog must have the focus before anything opens beneath it, or the test would not show
  // that it keeps it.
  await page.locator(".confirmation-dialog-mask:focus").waitFor();
  await app.dispatch(["quick-menu/open", ["dashboard"]]);
  await app.dispatch(["modal/open", "account-settings", { step: "name" }]);
  await page.locator(".modal.account-settings").waitFor();
  expect(await app.state((db) => db.modals.map(({ id }) => id))).toEqual(["account-settings"]);
  // The modal is on the page by now, yet the focus is still the dialog's, so the Escape that
  // follows closes the dialog and not the modal.
  await page.locator(".confirmation-dialog-mask:focus").waitFor();
  await page.keyboard.press("Escape");
  await page.locator(".modal.account-settings:focus").waitFor();
});

test("a presentation marked unsafe isn't played, and its review can be asked for", async () => {
  const { documentId } = await newDeck();
  // Marked before the player opens, so the very first load already meets the mark.
  await ostrel.backend.command("mark-unsafe", documentId);
  const { page } = await ostrel.open({ as: "mara", at: { name: "player", params: { workspaceId, documentId } } });
  await page.getByRole("button", { name: "Ask for a review" }).click();
  await page.getByText("We will look at it again").waitFor();
  // Looked at only after the answer to the request has appeared, when the page has long settled.
  expect(await part(page, "current-slide").count()).toBe(0);
});

test("somebody else's private presentation ends on a page with a way out, and one to it by another account", async () => {
  const { route } = await newDeck("private");
  const app = await ostrel.open({ as: "jonas", at: route });
  const { page } = app;
  const otherAccount = page.getByRole("button", { name: "Use another account" });
  await otherAccount.waitFor();
  await part(page, "error-action-btn").click();
  await part(page, "workspace-name").waitFor();
  // Back in the history lies the same error page, where the second way out is tried. After signing
  // in, Mara lands on the slide without another navigation.
  await page.goBack();
  await otherAccount.click();
  await app.signIn("mara");
  await part(page, "current-slide").waitFor();
});

test("the window follows the system's appearance until another is chosen, and its own width", async () => {
  const { page } = await ostrel.open({ as: "mara", at: dashboard, colorScheme: "dark" });
  const theme = () => page.locator("html").getAttribute("data-theme");
  expect(await theme()).toBe("dark");
  await part(page, "workspace-menu").click();
  // Reads the computed colour of a row in the open menu, which shows that the styles have changed
  // along with the attribute.
  const menuColor = () => part(page, "sign-out").evaluate((row) => getComputedStyle(row).color);
  const inTheDark = await menuColor();
  await page.emulateMedia({ colorScheme: "light" });
  await eventually(theme).toBe("light");
  await eventually(menuColor).not.toBe(inTheDark);
  await page.keyboard.press("Escape");

  // Chooses the opposite of the system's light appearance. The choice must outlive the reload and
  // still hold once the app has started, which the workspace menu's presence tells.
  await page.keyboard.press("Meta+Shift+Control+d");
  await eventually(theme).toBe("dark");
  await page.reload({ waitUntil: "commit" });
  await eventually(theme).toBe("dark");
  await part(page, "workspace-menu").waitFor();
  expect(await theme()).toBe("dark");
  // The second press gives the choice up rather than fixing light: when the system turns dark
  // right after, the window follows.
  await page.keyboard.press("Meta+Shift+Control+d");
  await eventually(theme).toBe("light");
  await page.emulateMedia({ colorScheme: "dark" });
  await eventually(theme).toBe("dark");

  await page.setViewportSize({ width: 390, height: 800 });
  await part(page, "workspace-settings-phone").click();
  await part(page, "phone-settings").waitFor();
  expect(await part(page, "help-menu-toggle").count()).toBe(0);
  // A scroll width equal to the window's 390 px means that nothing sticks out sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390);
});
