/*
 * Drives the quick-insert menu with real key presses in a browser, in the editor and on the
 * dashboard, and checks what the app stored or showed. Commands go through `run`, which opens the
 * menu, types a query and takes a row with Enter. Where the list itself has to be looked at first,
 * a test opens the menu by hand and fills its field. The app answers after the key press, so
 * results are polled with `eventually`; a plain `expect` follows once some wait has shown that the
 * page is settled.
 */
import { shape } from "playground/stories/slides/samples";
import { createDeck, openEditor } from "tests/editor/support";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Matches the input only while it has the focus, so waiting for it also makes sure that the next
 * keys land in the menu and not on the page.
 */
const field = ({ page }: AppWindow) => page.getByTestId("quick-insert-menu").locator("input:focus");
const firstRow = ({ page }: AppWindow) => page.getByTestId("quick-insert-menu-item").first().textContent();

/**
 * The menu must be shut when this is called, because Control+k shuts an open one. Nothing here
 * checks that the query found a row; the caller sees that from what follows.
 */
async function run(app: AppWindow, query: string, presses = 1): Promise<void> {
  await app.page.keyboard.press("Control+k");
  await field(app).waitFor();
  await app.page.keyboard.type(query);
  // All but the first are what the keyboard makes of a key that is held down.
  for (let press = 0; press < presses; press++) await app.page.keyboard.down("Enter");
  // One release ends the whole hold: with `presses` at 3 the page gets three keydown events, the
  // last two marked as repeats, and one keyup.
  await app.page.keyboard.up("Enter");
}

test("in the editor it acts on the selection, inserts, goes to slides, and climbs back by Escape", async () => {
  const [back, front] = [shape("rectangle", [100, 100, 400, 300]), shape("ellipse", [900, 100, 400, 300])];
  const editor = await openEditor(ostrel, await createDeck(ostrel, [back, front], [], []));
  const { app, page, deck } = editor;

  await editor.click(editor.block(back.id));
  await run(app, "btf");
  // Children are listed from the back to the front, so bringing `back` forward turns [back, front]
  // into [front, back].
  await eventually(async () => (await editor.children()).map(({ id }) => id)).toEqual([front.id, back.id]);
  await run(app, "right half");
  // The slide is 1920 by 1080, so its right half starts at x 960 and is 960 wide.
  await eventually(() => editor.box(back.id)).toEqual([960, 0, 960, 1080]);
  // What is locked keeps its place, so nothing offers it another.
  await run(app, "lock position");
  await page.keyboard.press("Control+k");
  await field(app).fill("bring to front");
  await eventually(() => page.getByTestId("quick-insert-menu-item").count()).toBe(0);
  await page.keyboard.press("Escape");

  // The number counts from one, the ids from zero: #3 is `slideIds[2]`, the last of the three
  // slides made above.
  await run(app, "#3");
  await eventually(() => app.sub("editor/current-slide-id")).toBe(deck.slideIds[2]);
  await run(app, "add image");
  await eventually(() => editor.selected()).toHaveLength(1);
  // Enter begins with what a new block lacks: here its picture.
  await page.keyboard.press("Enter");
  await page.locator(".media-popover-search input:focus").waitFor();
  await page.keyboard.press("Escape");
  await run(app, "add checklist");
  // The caret has to be in the new list before the word is typed, or the keys would go elsewhere.
  await page.getByTestId("current-slide").locator("[contenteditable]:focus ul[data-checked]").waitFor();
  await page.keyboard.type("Tickets");
  await page.keyboard.press("Escape");

  // The first Enter opens the list of statuses. The two repeats must not take a status from it, so
  // the path has to stay at the sub-command.
  await run(app, "set status…", 3);
  await eventually(() => app.sub("quick-menu/path")).toEqual(["document", "sub-command/slide-status"]);
  await field(app).fill("done");
  // With a sub-command open, Escape goes up one level and empties the query; only the next one
  // closes the menu.
  await page.keyboard.press("Escape");
  await eventually(async () => [await app.sub("quick-menu/path"), await field(app).inputValue()]).toEqual([
    ["document"],
    "",
  ]);
  await page.keyboard.press("Escape");
  await page.getByTestId("quick-insert-menu").waitFor({ state: "detached" });
  // Neither Escape reached the canvas.
  expect(await editor.selected()).toHaveLength(1);

  // People follow what they have made, and are offered the way out only.
  await run(app, "follow");
  // Opened by hand, because the rows have to be counted before Enter takes one.
  await page.keyboard.press("Control+k");
  await field(app).fill("follow");
  await page.getByText("Follow presentation", { exact: true }).waitFor();
  expect(await page.getByTestId("quick-insert-menu-item").count()).toBe(1);
  await page.keyboard.press("Enter");

  await run(app, "rename");
  await page.locator(".editable-label-input:focus").waitFor();
  expect([...app.errors, ...app.warnings]).toEqual([]);
});

test("Enter takes nothing when the marked command has gone with what somebody else has deleted", async () => {
  const shown = shape("rectangle", [100, 100, 400, 300]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [shown], []));
  const { app, page } = editor;
  await editor.click(editor.block(shown.id));
  await page.keyboard.press("Control+k");
  await field(app).fill("delete");
  await eventually(() => firstRow(app)).toContain("Delete selection");
  // The menu is still open here; emptying the selection takes away the command that was marked.
  await app.dispatch(["editor/select", { blocks: [] }]);
  await eventually(() => firstRow(app)).not.toContain("Delete selection");
  await page.keyboard.press("Enter");
  // Rows are still listed, so Enter did not close the menu, and no other row was marked in place
  // of the one that went. ArrowDown then marks one again.
  expect(await page.getByTestId("quick-insert-menu-item").count()).toBeGreaterThan(0);
  expect(await page.locator(".popover-item.current").count()).toBe(0);
  await page.keyboard.press("ArrowDown");
  await page.locator(".popover-item.current").waitFor();
});

test("it closes when a colleague deletes the slide for which it was opened, and Enter deletes no other", async () => {
  const deck = await createDeck(ostrel, [], [], []);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  await mira.page.keyboard.press("Control+k");
  await field(mira.app).fill("delete slide");
  await eventually(() => firstRow(mira.app)).toContain("Delete slide");
  await tomas.app.dispatch(["slides/delete", [deck.slideIds[0] ?? ""], { via: "keyboard" }]);
  await mira.page.getByTestId("quick-insert-menu").waitFor({ state: "detached" });
  // The menu is gone by now, so this Enter must do nothing to the slides: of three ids the last
  // two are left.
  await mira.page.keyboard.press("Enter");
  expect(await mira.app.sub("document/slide-ids")).toEqual(deck.slideIds.slice(1));
});

test("on the dashboard it finds presentations, and the help menu leads to the flags", async () => {
  const app = await ostrel.open({ as: "mira" });
  const { page } = app;
  await app.dispatch(["config/set", "expose_feature_flags", true]);
  await page.keyboard.press("?");
  await page.getByRole("button", { name: "Feature flags" }).click();
  await field(app).fill("trash");
  // The row's text tells the state of the flag, so a changed text shows that Enter switched it.
  // The menu stays open after that, and Control+k has to shut it.
  const before = await firstRow(app);
  await page.keyboard.press("Enter");
  await eventually(() => firstRow(app)).not.toBe(before);
  await page.keyboard.press("Control+k");
  await page.getByTestId("quick-insert-menu").waitFor({ state: "detached" });

  // Part of a title in lower case is enough to find the presentation.
  await run(app, "line, season two");
  await page.getByTestId("current-slide").waitFor();
  expect(await app.sub("document/title")).toBe("Vesper Line, season two");
  expect([...app.errors, ...app.warnings]).toEqual([]);
});
