/*
 * Tests the catalogue's dialogs: modals, the bottom sheet, headless dialogs and transitions. The
 * tests follow the focus into a dialog and back to its opener, and try the ways of closing it by
 * key, button, backdrop and dispatch. Where a state lasts for the length of an animation, the wait
 * for it starts before the action that causes it. Stories that report what happened are checked
 * against the whole sequence, so a repeated answer shows.
 */
import { countOf, setUpCatalogue } from "tests/kit/support";
import { eventually } from "tests/support/browser";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();

test("a modal is named by its title, holds the focus, and Escape closes one thing at a time", async () => {
  const { page, button, menu, press, focusIsOn } = await openStory("dialogs");
  const modal = page.getByRole("dialog", { name: "Move to another workspace" });
  await button("Standard").click();
  await focusIsOn(modal);
  // From the dialog itself, Shift+Tab wraps round to its last button, and Tab from there to its
  // first.
  await press("Shift+Tab");
  await focusIsOn(button("Move"));
  await press("Tab");
  await focusIsOn(button("Close"));
  // Focus that is put on the page behind has to come back to the modal.
  await button("Animated").focus();
  await focusIsOn(modal);

  await button("Vesper Line").click();
  await focusIsOn(menu);
  // The menu was opened from inside the modal, so this Escape closes the menu alone, and the next
  // one the modal.
  await press("Escape");
  await focusIsOn(button("Vesper Line"));
  expect(await modal.count()).toBe(1);
  await press("Escape");
  await countOf(modal).toBe(0);
  await focusIsOn(button("Standard"));
});

test("only a press that begins on the backdrop dismisses, and an insistent modal stays", async () => {
  const { page, button, press } = await openStory("dialogs");
  const modal = page.locator("#modals .modal");
  await button("Standard").click();
  // Pressed on the modal's text and released on the backdrop, as happens when selecting text; this
  // must not dismiss it.
  await modal.locator("p").hover();
  await page.mouse.down();
  await page.mouse.move(20, 400);
  await page.mouse.up();
  expect(await modal.count()).toBe(1);
  await page.mouse.click(20, 400);
  await countOf(modal).toBe(0);

  await button("Insistent").click();
  await page.mouse.click(20, 400);
  await press("Escape");
  // Neither the backdrop nor Escape closes this one, and it offers no Close button.
  expect([await modal.count(), await button("Close").count()]).toEqual([1, 0]);
});

test("a double click opens a modal for good, and one that closes it doesn't reach what lies beneath", async () => {
  const { page, button } = await openStory("dialogs");
  // The second click comes when the modal may already be open and must not dismiss it.
  await button("Standard").dblclick();
  // Leaves a mark on the body when a press or click lands outside a modal.
  await page.evaluate(() => {
    const note = ({ target }: Event) => {
      if (!(target as Element).closest(".modal")) document.body.dataset.reached = "yes";
    };
    document.addEventListener("pointerdown", note);
    document.addEventListener("click", note);
  });
  // The first click closes the modal, so the second falls where the button was; the mark must
  // still be missing.
  await button("Cancel").dblclick();
  await countOf(page.locator("#modals .modal")).toBe(0);
  expect(await page.locator("body").getAttribute("data-reached")).toBeNull();
  // Whoever closes it by a key and presses at once means it.
  await button("Standard").click();
  await button("Cancel").waitFor();
  await page.keyboard.press("Escape");
  // What holds back a stray second click must not hold back this press, which follows a close by
  // key.
  await button("Standard").click({ clickCount: 2 });
  await button("Cancel").waitFor();
});

test("the second half of a double tap on a row of the bottom sheet reaches nothing beneath", async () => {
  const { page, button, reports } = await openStory("dialogs", { hasTouch: true });
  await button("Menu for phones").click();
  // Measured beforehand, because the first tap closes the sheet and the second has to hit the same
  // spot.
  const row = await button("Delete").boundingBox();
  await page.evaluate(() =>
    document.addEventListener("click", ({ detail }) => {
      // `detail` counts the clicks in a row, so this notes the second of a pair.
      if (detail > 1) document.body.dataset.reached = "yes";
    }),
  );
  for (let taps = 0; taps < 2; taps++) await page.touchscreen.tap((row?.x ?? 0) + 20, (row?.y ?? 0) + 10);
  // A single "delete" shows that the second tap didn't choose the row again.
  await reports().toBe("delete");
  expect(await page.locator("body").getAttribute("data-reached")).toBeNull();
});

test("of two modals the later lies on top and goes first; an animated one plays its exit", async () => {
  const window = await openStory("dialogs");
  const { page, button, press, focusIsOn } = window;
  await button("Standard").click();
  // Gives the lower modal a focus of its own, to which it must return when the upper one goes.
  await button("Cancel").focus();
  await window.dispatch(["modal/open", "story/animated"]);
  await focusIsOn(page.locator("#modals .modal").last());
  // Watches from before the Escape, since the exit lasts briefly. The leaving modal sits in an
  // inert container and can't be used any more.
  const leaving = page.waitForFunction(() => document.querySelector("[inert] > .modal-exit .modal") !== null);
  await press("Escape");
  await leaving;
  await countOf(page.locator("#modals .modal")).toBe(1);
  await focusIsOn(button("Cancel"));
});

test("the question before leaving gets exactly one answer, however it ends", async () => {
  const window = await openStory("dialogs");
  const { page, button, press, reports } = window;
  // Five ways to end the question, of which the first alone confirms. They are functions, so each
  // runs after the dialog was opened anew.
  const endings = [
    () => button("Leave anyway").click(),
    () => press("Escape"),
    () => button("Close").click(),
    () => page.mouse.click(20, 400),
    () => window.dispatch(["modal/close", "all"]),
  ];
  for (const end of endings) {
    await button("Leave with unsaved changes").click();
    await page.locator("#modals .modal").waitFor();
    await end();
    await countOf(page.locator("#modals .modal")).toBe(0);
  }
  // Five rounds, five answers, in the order of the endings.
  await reports().toBe("confirm · cancel · cancel · cancel · cancel");
});

test("the bottom sheet shows the rows that have labels, and closes for the one chosen", async () => {
  const { page, button, focusIsOn, reports } = await openStory("dialogs");
  await button("Menu for phones").click();
  // Trimmed, because the text of a row may carry white space around its label.
  await eventually(() =>
    page
      .locator(".bottom-sheet-item")
      .allTextContents()
      .then((rows) => rows.map((row) => row.trim())),
  ).toEqual(["Rename", "Delete"]);
  await button("Delete").click();
  await reports().toBe("delete");
  await focusIsOn(button("Menu for phones"));
});

test.each(["no-preference", "reduce"] as const)(
  "a headless dialog enters, asks to close and leaves (motion: %s)",
  async (reducedMotion) => {
    const { page, button, press, focusIsOn, reports } = await openStory("dialog-transitions", { reducedMotion });
    const dialog = page.getByRole("dialog", { name: "Discard the recording?" });
    await button("With a backdrop").click();
    await focusIsOn(button("Keep it"));
    // The description is made of two elements, each referred to by its id.
    expect((await dialog.getAttribute("aria-describedby"))?.split(" ")).toHaveLength(2);
    // Logs an error for a key that bubbles up to the document, so the dialog has to keep its keys
    // to itself.
    await page.evaluate(() => document.addEventListener("keydown", () => console.error("A key reached the page")));
    // Two steps lead back to the start, so the focus goes round within the dialog.
    await press("Tab", "Tab");
    await focusIsOn(button("Keep it"));
    await press("Escape");
    // The dialog first asks to close, with the reason, and reports "closed" after that.
    await reports().toBe("opened · close esc · closed");
    expect(await dialog.count()).toBe(0);
    await focusIsOn(button("With a backdrop"));

    await button("Without one").click();
    // Without a backdrop the dialog doesn't claim to be modal.
    expect(await dialog.getAttribute("aria-modal")).toBeNull();
    await button("Hide").click();
    await eventually(() => page.locator(".story-box").evaluate((box) => box.style.visibility)).toBe("hidden");
  },
);

test("a transition shows both children while they change places, then only the new one", async () => {
  const { page, button } = await openStory("animations");
  // Both classes are there together just during the change, so the watch begins before the click.
  const both = page.waitForFunction(
    () => document.querySelector(".scale-up-exit-active") && document.querySelector(".scale-up-enter-active"),
  );
  await button("Show the next").click();
  await both;
  // Once the old child has left, a single image remains.
  await countOf(page.locator(".transition-group-fade img")).toBe(1);
  await eventually(() => page.locator(".story-box").allTextContents()).toEqual(["Slide 2", "Slide 3", "Slide 4"]);
});
