/*
 * Tests the list of slides beside the canvas: adding, sorting, deleting, its menu, presence,
 * presenting and the title. `numbered` stores a deck, `openEditor` shows it in one window or two,
 * and `row` finds a slide by its present place. Orders are compared as the numbers the slides had
 * at first, so [2, 0, 1] reads as the second slide, a new one, then the first. Since changes reach
 * the list and other windows with a delay, most checks poll through `eventually`.
 */
import { demoPeople } from "backend/seed/cast";
import type { Route } from "lib/router";
import { shape, text } from "playground/stories/slides/samples";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Each inner list becomes a slide with one headline, so a count of 3 gives slides that read "No
 * 1", "No 2" and "No 3".
 */
const numbered = (count: number) =>
  createDeck(
    ostrel,
    ...Array.from({ length: count }, (_, at) => [text("headline-big", [200, 200, 900, 200], `No ${at + 1}`)]),
  );

/**
 * The number is the place in the list now, counted from 1, not the number the slide had at first.
 * After sorting, the two differ.
 */
const row = ({ page }: Editor, number: number) => page.locator(`.slides-droppable [aria-posinset="${number}"]`);
/**
 * The prefix also matches the roles menuitemradio and menuitemcheckbox.
 */
const menuItem = ({ page }: Editor, name: string) => page.locator("[role^=menuitem]", { hasText: name });

/** Slides by the number they had at first, new ones as 0. */
const asNumbers = ({ deck }: Editor, ids: readonly (string | undefined)[]) =>
  ids.map((id) => deck.slideIds.indexOf(id ?? "") + 1);
/**
 * An id that the deck didn't have at first gives −1 from `indexOf`, and so 0. Two new slides can't
 * be told apart this way.
 */
const order = async (editor: Editor) => asNumbers(editor, await editor.app.sub("document/slide-ids"));
/**
 * 0 means a new slide, but also that there is no current slide.
 */
const shown = async (editor: Editor) => asNumbers(editor, [await editor.app.sub("editor/current-slide-id")])[0];

/**
 * Leaves the button down, so the caller can look at the drag, cancel it or drop with `mouse.up`. A
 * row counts as 90 px; `rows` may be negative, to go up, or a fraction.
 */
async function dragRow(editor: Editor, number: number, rows: number): Promise<void> {
  // It waits until the row has come back from an earlier drag.
  await row(editor, number).hover({ position: { x: 80, y: 45 } });
  // Measured after the hover, which may have scrolled the row into sight.
  const box = await row(editor, number).boundingBox();
  // The same offset as in the hover, so the press below falls where the move begins.
  const [x, y] = [(box?.x ?? 0) + 80, (box?.y ?? 0) + 45];
  await editor.page.mouse.down();
  await editor.page.mouse.move(x, y + rows * 90, { steps: 5 });
}

test("slides are added, sorted and deleted while a colleague watches, and undo walks back to each", async () => {
  const deck = await numbered(5);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const { page } = mira;

  await row(mira, 2).click();
  // Mira's dot on the second row of Tomás's list shows that the windows know of each other.
  await eventually(() => row(tomas, 2).locator(".user-dot").count()).toBe(1);
  await page.getByTestId("add-slide-btn").click();
  await page.getByRole("button", { name: "Empty", exact: true }).click();
  // A new slide goes behind the current one, here the second.
  await eventually(() => order(mira)).toEqual([1, 2, 0, 3, 4, 5]);
  expect(await shown(mira)).toBe(0);

  await row(mira, 1).click();
  // The fourth row is now the slide numbered 3, because the new one has moved it down. Numbers 1
  // and 3 are dragged together.
  await row(mira, 4).click({ modifiers: ["Control"] });
  await dragRow(mira, 1, 2);
  await eventually(() => page.locator(".slide-count").textContent()).toBe("2");
  // Escape comes before the button is let go, so the drop must change nothing. The undo count
  // stays at 1, for the added slide.
  await page.keyboard.press("Escape");
  await page.mouse.up();
  expect(await mira.undoSteps()).toBe(1);
  await dragRow(mira, 1, 3);
  await page.mouse.up();
  // The two slides leave [2, 0, 4, 5] and come back side by side behind 4, in their old order.
  // Asking Tomás's window shows that the move has reached him.
  await eventually(() => order(tomas)).toEqual([2, 0, 4, 1, 3, 5]);
  // As a screen reader goes through them.
  for (const { page } of [mira, tomas]) {
    // `evaluateAll` goes through the rows in document order, so this fails if they are merely
    // drawn in the right places.
    const read = () =>
      page.locator(".slides-droppable [aria-posinset]").evaluateAll((rows) => rows.map((row) => row.ariaPosInSet));
    await eventually(read).toEqual(["1", "2", "3", "4", "5", "6"]);
  }

  // The slide that Tomás is on goes.
  await row(mira, 4).click();
  // Rows 4 and 5 hold numbers 1 and 3 by now, and Tomás has been on number 1 since his window
  // opened.
  await row(mira, 5).click({ modifiers: ["Shift"] });
  await page.keyboard.press("Delete");
  await eventually(() => order(tomas)).toEqual([2, 0, 4, 5]);
  // Both windows move on to number 5, the slide that followed the deleted ones.
  await eventually(() => Promise.all([shown(mira), shown(tomas)])).toEqual([5, 5]);
  await eventually(() => tomas.app.address).toContain(deck.slideIds[4]);

  // Three steps are undone, the last first: the deletion, the move, the added slide. The third
  // number is the slide shown afterwards. The redo brings the new slide back and shows it.
  for (const [key, slides, current] of [
    ["Control+z", [2, 0, 4, 1, 3, 5], 1],
    ["Control+z", [1, 2, 0, 3, 4, 5], 1],
    ["Control+z", [1, 2, 3, 4, 5], 2],
    ["Control+Shift+z", [1, 2, 0, 3, 4, 5], 0],
  ] as const) {
    await page.keyboard.press(key);
    await eventually(async () => [await order(mira), await shown(mira)]).toEqual([slides, current]);
  }
  expect([mira, tomas].flatMap(({ app }) => [...app.errors, ...app.warnings])).toEqual([]);
});

test("the list draws what is written on a slide", async () => {
  const editor = await openEditor(ostrel, await numbered(1));
  await editor.page.getByTestId("title-bar-add-text-btn").click();
  await editor.page.getByText("Headline", { exact: true }).click();
  // Typed without a click into the block, so the inserted headline must already be taking text.
  await editor.page.keyboard.type("Platform nine");
  await eventually(() => row(editor, 1).textContent()).toContain("Platform nine");
});

test("undo and redo lead to the slide of a change and select what was changed", async () => {
  const box = shape("rectangle", [200, 200, 400, 300]);
  // The second slide is empty and serves as a place to be away from the change.
  const editor = await openEditor(ostrel, await createDeck(ostrel, [box], []));
  await editor.drag(editor.block(box.id), [300, 0]);
  for (const key of ["Control+z", "Control+Shift+z"]) {
    // Leaving the slide also drops the selection. Without this, the check below would pass even if
    // undo led nowhere.
    await row(editor, 2).click();
    await eventually(() => editor.selected()).toEqual([]);
    await editor.page.keyboard.press(key);
    await eventually(async () => [await shown(editor), await editor.selected()]).toEqual([1, [box.id]]);
  }
});

/**
 * Opens the menu with a right click on the row, which need not be the current or a selected one.
 */
async function chooseInMenu(editor: Editor, number: number, name: string): Promise<void> {
  await row(editor, number).click({ button: "right" });
  await menuItem(editor, name).click();
}

test("what the menu of another slide leads to is for that slide, and the selected ones stay so", async () => {
  const editor = await openEditor(ostrel, await numbered(4));
  const { page, app, deck } = editor;
  await app.dispatch(["styles/duplicate", "dark"]);
  await row(editor, 1).click();
  // Slides 1 and 2 are selected and stay so, while the menu is opened on slide 4.
  await row(editor, 2).click({ modifiers: ["Shift"] });
  for (const [list, wanted] of [
    ["Assign to", "tom"],
    ["Change style", "dark"],
  ] as const) {
    await chooseInMenu(editor, 4, list);
    await page.getByRole("combobox").fill(wanted);
    await page.keyboard.press("Enter");
    // The next right click has to wait until this list is gone.
    await page.getByRole("combobox").waitFor({ state: "detached" });
  }
  // The status panel works on the selection. That slides 1 and 2 become "done", and 4 doesn't,
  // shows that the menu has left the selection alone.
  await page.getByTestId("status-panel-toggle").click();
  await page.getByRole("option", { name: "Done" }).click();

  const slides = () => Promise.all(deck.slideIds.map((id) => app.sub("slide/resolved", id)));
  // The fourth slide is expected to have the id of this style from the deck's list, and the other
  // three to keep "light".
  const [style] = await app.sub("styles/all");
  await eventually(async () => (await slides()).map((slide) => slide?.theme.id)).toEqual([
    ...Array(3).fill("light"),
    style?.id,
  ]);
  await eventually(async () => (await slides()).map((slide) => [slide?.status, Boolean(slide?.assignee)])).toEqual([
    ["done", false],
    ["done", false],
    [undefined, false],
    [undefined, true],
  ]);
});

test("offers a slide only to those who can open its presentation", async () => {
  const mira = await Writer.signIn(ostrel.backend, "mira");
  // The deck lies in Mira's private space and is shared with Tomás alone, so exactly two people
  // can open it.
  const { documentId } = await mira.createDeck(mira.privateSpace);
  await mira.share(documentId, demoPeople.tomas.email, "edit");
  const at = { name: "document", params: { workspaceId: workspace[1], documentId } } as const;
  const { page } = await ostrel.open({ as: "mira", at });
  const people = [demoPeople.mira.name, demoPeople.tomas.name];

  await page.getByTestId("assignee-panel-toggle").click();
  // Compared as a whole list, so anybody else from the workspace would make it fail. The panel has
  // "Nobody" on top, while the menu further down lists just the people.
  await eventually(() => page.locator(".assignee-item .truncate").allInnerTexts()).toEqual(["Nobody", ...people]);
  await page.keyboard.press("Escape");
  await page.locator(".slides-droppable [aria-posinset]").last().click({ button: "right" });
  await page.getByRole("menuitem", { name: "Assign to" }).click();
  await eventually(() => page.locator(".quick-insert-item-action-label").allInnerTexts()).toEqual(people);
});

test("the menu acts on the slide under the pointer, and asks before links are broken", async () => {
  const editor = await openEditor(ostrel, await numbered(3));
  const { page, app, deck } = editor;
  const choose = (number: number, name: string) => chooseInMenu(editor, number, name);

  // A skipped slide has no number and isn't counted, so the third slide becomes 2.
  await choose(2, "Skip slide");
  await eventually(() =>
    Promise.all([1, 2, 3].map((at) => row(editor, at).locator(".slides-number").textContent())),
  ).toEqual(["1", "", "2"]);
  // So are they on the slides themselves, as in a talk.
  await app.dispatch(["slides/set-number-shown", true, deck.slideIds]);
  // On the slide itself a skipped one shows "##" in place of a number.
  await eventually(() => page.locator(".slides-droppable .slide-number").allTextContents()).toEqual(["1", "##", "2"]);
  await row(editor, 3).click();
  await eventually(() => page.locator("#read-layer .slide-number").textContent()).toBe("2");
  // Slide 1 stays the current one through the choices that follow, though they are made on slide
  // 3.
  await row(editor, 1).click();
  await choose(3, "Done");
  await choose(3, "Assign to");
  await page.getByRole("combobox").fill("tom");
  await page.keyboard.press("Enter");
  await eventually(() => row(editor, 3).locator(".status-badge").getAttribute("title")).toBe(
    `Status: Done - ${demoPeople.tomas.name}`,
  );
  await choose(3, "Duplicate");
  await eventually(() => order(editor)).toEqual([1, 2, 3, 0]);
  // Duplicating puts the copy behind slide 3 without going to it. The link below relies on this,
  // as `children` reads the current slide.
  expect(await shown(editor)).toBe(1);

  // The link names slide 2 by its id, and is written into the title of slide 1.
  const link = `<p><a href="#slide-${deck.slideIds[1]}">On</a></p>`;
  const [title] = await editor.children();
  await app.dispatch(["editor/set-attributes", [title?.id ?? ""], { body: link as never }]);
  await choose(2, "Delete");
  await page.getByText("A link on slide 1 leads to it").waitFor();
  await page.getByRole("button", { name: "Delete slide" }).click();
  await page.locator(".toast-alert").getByRole("button", { name: "Undo" }).click();
  // The toast has already undone the deletion, so the redo deletes slide 2 again, this time
  // without a question, and the undo restores it.
  for (const [key, slides] of [
    ["Control+Shift+z", [1, 3, 0]],
    ["Control+z", [1, 2, 3, 0]],
  ] as const) {
    await page.keyboard.press(key);
    await eventually(() => order(editor)).toEqual(slides);
  }

  await choose(3, "New slide");
  // "New slide" first goes to the slide whose menu it was chosen from, then opens the picker
  // there.
  await eventually(() => app.state((db) => db.page.shownRoute?.params)).toMatchObject({ slideId: deck.slideIds[2] });
  await page.locator(".slide-picker").waitFor();
});

test("a member who only reads sees how far each slide is and who is on it", async () => {
  const deck = await numbered(2);
  const mira = await openEditor(ostrel, deck);
  const { page } = await ostrel.open({ as: "tomas", at: { ...deck.route, name: "reader-slide" } as Route });
  // No slide is named, so this sets the status of the one Mira is on, the first.
  await mira.app.dispatch(["slides/set-status", "done"]);
  const first = page.getByRole("navigation", { name: "Slides" }).getByRole("button").first();
  await first.getByTitle("Status: Done").waitFor();
  await first.locator(".user-dot").waitFor();
});

test("a long list draws what is in sight, follows the keys, and scrolls under a dragged slide", async () => {
  const editor = await openEditor(ostrel, await numbered(40));
  const { page } = editor;
  await row(editor, 1).click();
  await page.keyboard.press("End");
  await eventually(() => row(editor, 40).isVisible()).toBe(true);
  // Of 40 slides fewer than 13 have a row in the page; the rest are drawn when scrolled to.
  expect(await page.getByTestId("slide-item").count()).toBeLessThan(13);

  // −7.6 rows are 684 px upwards, which takes the pointer from the last row towards the top of the
  // list. The button stays down, and the list has to scroll by itself until `scrollTop` is 0.
  await dragRow(editor, 40, -7.6);
  await eventually(() => row(editor, 1).isVisible()).toBe(true);
  await eventually(() => page.getByRole("listbox").evaluate((list) => list.scrollTop)).toBe(0);
  await page.mouse.up();
  // Dropped at the very top, the last slide now stands before number 1.
  await eventually(async () => (await order(editor)).slice(0, 2)).toEqual([40, 1]);

  // Back from presenting, at the slide where that ended.
  await page.keyboard.press("Control+Shift+f");
  await eventually(() => editor.app.address).toContain("/player/");
  await editor.app.ready();
  // From the first place, 15 presses lead to the sixteenth. With 40 in front, that place holds
  // number 15, which is expected next.
  for (let slide = 2; slide <= 16; slide++) await page.keyboard.press("ArrowRight");
  await eventually(() => shown(editor)).toBe(15);
  // Escape is pressed again on each poll until the address is the editor's, as a single press need
  // not be enough to leave.
  await eventually(async () => {
    await page.keyboard.press("Escape");
    return editor.app.address;
  }).toContain("/presentation/");
  // The sixteenth row must have been scrolled into sight on return.
  await eventually(() => row(editor, 16).isVisible()).toBe(true);
});

test("Enter writes in a shape just inserted from the bar, and the bar's key presents", async () => {
  const { page, app } = await openEditor(ostrel, await createDeck(ostrel, []));
  await page.getByTestId("title-bar-add-shape-btn").click();
  await page.locator(".popover .popover-content button").first().click();
  // Waits until the popover is gone and no button of the bar has the focus. Enter would otherwise
  // press that button instead of writing in the shape.
  await page.locator(".popover, .labeled-icon-button:focus").first().waitFor({ state: "detached" });
  await page.keyboard.press("Enter");
  await eventually(() => app.sub("editor/editing-block")).toBeDefined();
  await page.keyboard.press("Escape");
  await page.keyboard.press("Control+Shift+f");
  await eventually(() => app.address).toContain("/player/");
});

test("the title is changed in its place, and a copy opens beside the original", async () => {
  const editor = await openEditor(ostrel, await numbered(2));
  const { page, app } = editor;
  await page.getByTestId("title-bar-presentation-menu-btn").click();
  await page.getByTestId("menu-rename-presentation").click();
  await page.locator(".editable-label-input:focus").fill("Night trains");
  await page.keyboard.press("Enter");
  await eventually(() => page.title()).toContain("Night trains");

  await page.getByTestId("title-bar-presentation-menu-btn").click();
  await page.getByTestId("menu-duplicate-presentation").click();
  await page.getByRole("heading", { name: "Copy of Night trains" }).waitFor();
  // `editor` still has the ids of the original deck, so two zeros mean that the copy is open and
  // that its slides have ids of their own.
  await eventually(() => order(editor)).toEqual([0, 0]);
  // The ids are new, but what is written on the slides has come along.
  await page.getByTestId("current-slide").getByText("No 1").waitFor();
  expect([...app.errors, ...app.warnings]).toEqual([]);
});
