// The catalogue's check, over the pages that people see.
import { deckId } from "backend/seed/compose";
import type { Route } from "lib/router";
import type { Page } from "playwright-core";
import { everyKind } from "tests/editor/panel-blocks";
import { createDeck, openEditor } from "tests/editor/support";
import { violations } from "tests/kit/support";
import { openSpeakerView, phone } from "tests/presenting/support";
import { demoWorkspaces } from "tests/support/backend";
import { type AppWindow, setUpOstrel } from "tests/support/browser";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
const { workspaceId } = demoWorkspaces.vesper;
const documentId = deckId("season-two");

/** An id that two elements have leads a label or a description to the wrong one. */
function doubledIds(page: Page): Promise<readonly string[]> {
  return page.evaluate(() => {
    const ids = [...document.querySelectorAll("[id]")].map(({ id }) => id);
    // Keeps each occurrence after the first: of the ids a, b, a, a it gives a, a, so an id used
    // three times is told twice.
    return ids.filter((id, index) => ids.indexOf(id) < index);
  });
}

/** Notes what fails in either theme, so that one run tells of everything. */
function inspector(app: AppWindow) {
  // One list for all the looks of a test, to which some tests add findings of their own. It is
  // compared with an empty list only at the end, so a failure there shows all that was gathered.
  const found: string[] = [];
  return {
    found,
    async look(name: string, page = app.page): Promise<void> {
      // Passes at once if no loading view is there, and otherwise keeps the checks from judging a
      // page that is still loading.
      await page.locator(".loading-view").waitFor({ state: "detached" });
      // The rest is the same in both themes.
      for (const [colorScheme, rules] of [["dark", ["color-contrast"]], ["light"]] as const) {
        // Light comes second and stays on when the look is over, so the test goes on in light. Its
        // entry has no second item, which leaves `rules` undefined: only the dark round is
        // narrowed, to contrast.
        await page.emulateMedia({ colorScheme });
        const failures = await violations(page, ["body"], rules);
        found.push(...failures.map((failure) => `${name}, ${colorScheme}: ${failure}`));
      }
      // Ids don't depend on the theme, so they are counted once, after both rounds.
      found.push(...(await doubledIds(page)).map((id) => `${name}: two elements are called ${id}`));
    },
  };
}

test("the pages of somebody new", async () => {
  const app = await ostrel.open({ at: "/" });
  const { page } = app;
  const { found, look } = inspector(app);
  // A string matches as part of a name too, so "Work" can fit several buttons; `first` takes the
  // earliest in the page, where Playwright would otherwise refuse an ambiguous click.
  const next = (name: string | RegExp) => page.getByRole("button", { name }).first().click();
  await page.locator("[data-email]").first().waitFor();
  await look("log in");
  await page.getByRole("link", { name: "Create an account" }).click();
  await page.getByRole("heading", { name: "Create an account" }).waitFor();
  await look("create an account");
  // These are visited while nobody is signed in, so they have to come before `signIn`.
  for (const path of ["/help", "/help/terms", "/outbox"]) {
    await app.goto(path);
    await look(path);
  }

  await app.goto("/app");
  await app.signIn("noor");
  // From here on each page is reached by answering the one before it, so every look has to come
  // before the click that leads on.
  await look("welcome");
  await next("Get started");
  await page.getByLabel("Your name").fill("Noor");
  await look("name");
  await next("Continue");
  await page.getByRole("button", { name: "open a room of your own" }).waitFor();
  await look("workspaces to join");
  await next("open a room of your own");
  await next("Work");
  await look("new workspace");
  await next("Create workspace");
  await page.getByLabel("E-mail addresses").waitFor();
  await look("invite");
  await next(/skip/i);
  await next(/^Design/);
  await look("role");
  await next("Continue");
  await page.getByLabel("2 to 10").check();
  await look("company's size");
  await next("Continue");
  await page.getByLabel("No, thank you").check();
  await look("news");
  expect(found).toEqual([]);
});

test("the pages of a workspace, of whoever presents and of whoever watches", async () => {
  const app = await ostrel.open({ as: "mara" });
  const { found, look } = inspector(app);
  const inWorkspace = { workspaceId };
  const inDocument = { workspaceId, documentId };
  const routes: readonly Route[] = [
    { name: "dashboard", params: inWorkspace },
    { name: "private-space", params: inWorkspace },
    { name: "shared-space", params: inWorkspace },
    { name: "trash", params: inWorkspace },
    { name: "library", params: { workspaceId, libraryFolderKey: "images" } },
    { name: "workspace-editors", params: inWorkspace },
    { name: "workspace-settings", params: inWorkspace },
    { name: "template-picker", params: inWorkspace },
    { name: "generate", params: inWorkspace },
    { name: "invite-members", params: inWorkspace },
    { name: "new-workspace", params: {} },
    { name: "join-workspace", params: {} },
    { name: "subscribe", params: {} },
    { name: "player", params: inDocument },
    { name: "reader-document", params: inDocument },
    { name: "public-document", params: { documentId } },
    { name: "public-player", params: { documentId } },
    { name: "document-analytics", params: inDocument },
  ];
  // The name of the route labels what is found there, since the expectation comes only after the
  // last route.
  for (const route of routes) {
    await app.navigate(route);
    await look(route.name);
  }
  expect(found).toEqual([]);
});

test("the speaker view, and the version history", async () => {
  const app = await ostrel.open({ as: "mara", at: { name: "player", params: { workspaceId, documentId } } });
  const { page } = app;
  const { found, look } = inspector(app);
  const speaker = await openSpeakerView(page);
  // The speaker view is a page of its own, so it is passed in; by default `look` inspects the
  // app's page.
  await look("speaker view", speaker);
  await speaker.close();

  await app.navigate({ name: "document", params: { workspaceId, documentId } });
  await page.getByTestId("version-history-toggle").click();
  // The history opens on that of one slide. This button leads on to that of all slides, and its
  // appearance tells that the first view is there.
  const toAll = page.getByRole("button", { name: "All slides" });
  await toAll.waitFor();
  await look("version history of a slide");
  await toAll.click();
  await look("version history");
  await page.getByTestId("deleted-slides-tab").click();
  await look("deleted slides");
  expect(found).toEqual([]);
});

test("the pages on a phone, with their menus", async () => {
  const app = await ostrel.open({ as: "mara", ...phone });
  const { page } = app;
  const { found, look } = inspector(app);
  const inWorkspace = { workspaceId };
  const inDocument = { workspaceId, documentId };
  const routes: readonly Route[] = [
    { name: "dashboard", params: inWorkspace },
    { name: "workspace-editors", params: inWorkspace },
    { name: "workspace-settings", params: inWorkspace },
    { name: "template-picker", params: inWorkspace },
    { name: "document", params: inDocument },
    { name: "player", params: inDocument },
    { name: "public-document", params: { documentId } },
  ];
  for (const route of routes) {
    await app.navigate(route);
    await look(`${route.name} on a phone`);
    // Compares the full width of the content with that of the window: content of 420 px in a
    // window of 390 px, for example, would be noted.
    const isWider = await page.evaluate(() => document.documentElement.scrollWidth > innerWidth);
    if (isWider) found.push(`${route.name} on a phone: wider than the screen`);
  }
  expect(found).toEqual([]);
});

test("the editor with each kind of block chosen, and written in", async () => {
  // Called once and kept, because the ids that the deck is made with are needed again to find the
  // blocks.
  const kinds = everyKind();
  const editor = await openEditor(ostrel, await createDeck(ostrel, Object.values(kinds), []));
  const { app, page } = editor;
  const { found, look } = inspector(app);
  for (const [kind, { id }] of Object.entries(kinds)) {
    await editor.click(editor.block(id));
    await look(`a selected ${kind}`);
    await page.keyboard.press("Escape");
  }
  for (const kind of ["text", "table", "chart"] as const) {
    // A double click goes into the block to write, where the single one above only selects it.
    await editor.click(editor.block(kinds[kind].id), { count: 2 });
    await look(`writing in a ${kind}`);
    // Writing is left with three presses instead of the one used after a mere selection, so that
    // the next double click starts outside the block.
    for (let time = 0; time < 3; time++) await page.keyboard.press("Escape");
  }
  expect(found).toEqual([]);
});

test("the editor with each panel, picker and dialog, to which the focus returns", async () => {
  const { app, page } = await openEditor(ostrel, await createDeck(ostrel, Object.values(everyKind()), []));
  const { found, look } = inspector(app);
  for (const panel of ["status-panel", "assignee-panel", "comment", "reactions", "notes"]) {
    await page.getByTestId(`${panel}-toggle`).click();
    await look(panel);
  }

  // "text", for example, becomes the test id "title-bar-add-text-btn".
  const adding = ["text", "image", "shape", "sticker", "chart"].map((kind) => `title-bar-add-${kind}-btn`);
  const openers = [
    ...adding,
    "add-slide-btn",
    "inbox-bell",
    "titlebar-quick-menu-btn",
    "title-bar-presentation-menu-btn",
    "title-bar-share-btn",
    "presentation-views-open-modal-btn",
    // Clicks leave the focus where it is.
    "inline-editor-background-image",
    // Opens what hangs on another button.
    "add-people-btn",
  ];
  for (const opener of openers) {
    await page.getByTestId(opener).click();
    await page.locator("#modals [role=dialog]").first().waitFor();
    await look(opener);
    await page.keyboard.press("Escape");
    // The dialog has to be gone first: where the focus returns to can only be judged after the
    // closing.
    await page.locator("#modals [role=dialog]").waitFor({ state: "detached" });
    // `contains` is true for the button itself as well as for anything inside it, so either may
    // hold the focus.
    const isBack = await page.getByTestId(opener).evaluate((button) => button.contains(document.activeElement));
    if (!isBack) found.push(`${opener}: the focus doesn't return`);
  }
  expect(found).toEqual([]);
});
