// A slide is made as a person would make it, while a colleague watches; then all of it is taken back.
import type { SlideChild } from "app/editor/operations/edit";
import sharp from "sharp";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Keeps only ids of 36 hexadecimal digits and hyphens, and drops other test ids in the layer. They
 * come in document order, so comparing two lists compares the order of drawing in the page too.
 */
const drawnIds = ({ page }: Editor) =>
  page
    .locator("#read-layer [data-test-id]")
    .evaluateAll((all) =>
      all.map((one) => one.getAttribute("data-test-id")).filter((id) => /^[\da-f-]{36}$/.test(id ?? "")),
    );

test("a slide is built from nothing by pointer and keyboard, seen in a second window, and undone step by step", async () => {
  const deck = await createDeck(ostrel, []);
  const editor = await openEditor(ostrel, deck, "mira", { permissions: ["clipboard-read", "clipboard-write"] });
  const watcher = await openEditor(ostrel, deck, "tomas");
  const { page } = editor;
  const { keyboard } = page;
  // The slide after n steps stands at index n, beginning with the empty slide at 0. Before a
  // step's result is pushed, the length is therefore the number of undo steps expected: 1 for the
  // first.
  const states: (readonly SlideChild[])[] = [[]];
  // The last child of the last recorded state. It is the new element only right after a step that
  // added one at the end, so ids are kept at once.
  const newest = () => states.at(-1)?.at(-1)?.id ?? "";

  async function expectInBoth(state: readonly SlideChild[] | undefined): Promise<void> {
    await eventually(() => editor.children()).toEqual(state);
    await eventually(() => watcher.children()).toEqual(state);
    // The ids are compared as well as the data, since a window could have the right children and
    // not have drawn them yet.
    await eventually(() => drawnIds(watcher)).toEqual(await drawnIds(editor));
  }

  /** Exactly one step to undo, which changes the slide, and which the colleague sees. */
  async function step(act: () => Promise<unknown>): Promise<void> {
    await act();
    await eventually(() => editor.undoSteps()).toBe(states.length);
    const state = await editor.children();
    expect(state).not.toEqual(states.at(-1));
    states.push(state);
    await expectInBoth(state);
  }

  await step(async () => {
    await page.getByTestId("title-bar-add-text-btn").click();
    await page.getByTestId("title-bar-popover-text-item").first().click();
  });
  const headline = newest();
  await step(async () => {
    // Without the focus, letters would act as shortcuts, as "s" and "i" do further down. All the
    // typing up to Escape counts as one step.
    await page.locator("#read-layer .ProseMirror:focus").waitFor();
    await keyboard.type("Night trains");
    await keyboard.press("Escape");
  });
  await watcher.block(headline).getByText("Night trains", { exact: true }).waitFor();
  await step(() => keyboard.press("Alt+w"));
  await step(() => keyboard.press("Control+i"));

  await step(async () => {
    await keyboard.press("s");
    await page.getByTestId("ellipse-menu").click();
  });
  const first = newest();
  await step(() => editor.drag(editor.block(first), [100, 100]));
  await step(() => editor.drag(editor.handle("bottom-right"), [-140, -140], ["Shift"]));
  await step(() => keyboard.press("Control+d"));
  const second = newest();
  await step(() => editor.drag(editor.block(second), [400, -250]));
  await step(async () => {
    await keyboard.press("Control+c");
    // Pasting before the copy has reached the clipboard would insert something else or nothing, so
    // this waits for the copied element's id. Reading it is what the clipboard permission is for.
    await eventually(() => page.evaluate(() => navigator.clipboard.readText())).toContain(second);
    await keyboard.press("Control+v");
  });
  const third = newest();
  await step(() => editor.drag(editor.block(third), [330, -230]));
  await step(async () => {
    // Drags from a bare spot on the slide to select what lies in between. The headline must stay
    // out of it. Selecting adds no undo step of its own, or the count after Space would be one too
    // high.
    await editor.drag([60, 1040], [1300, -500]);
    expect(await editor.selected()).toEqual([first, second, third]);
    await keyboard.press("Space");
  });
  const tops = await Promise.all([first, second, third].map(async (id) => (await editor.box(id))?.[1]));
  // Three equal top edges leave one value in the set.
  expect(new Set(tops).size).toBe(1);
  await step(() => keyboard.press("Control+g"));
  await step(() => keyboard.press("Shift+ArrowDown"));

  const png = await sharp({ create: { width: 400, height: 300, channels: 3, background: "#ee4b26" } })
    .png()
    .toBuffer();
  await step(async () => {
    await keyboard.press("i");
    // Listening begins before the click, as the event could otherwise pass unnoticed. It is
    // awaited only after the click that causes it.
    const choosing = page.waitForEvent("filechooser");
    await page
      .getByRole("button", { name: /upload/i })
      .first()
      .click();
    await (await choosing).setFiles({ name: "sun.png", mimeType: "image/png", buffer: png });
  });
  // Taken now, while the picture is last among the children; sending it to the back changes that.
  const picture = newest();
  await step(() => editor.drag(editor.block(picture), [200, 0]));
  await step(() => editor.drag(page.locator(".rotation-handler"), [120, -30]));
  await step(async () => {
    await editor.click(editor.block(picture), { button: "right" });
    await page.getByRole("menuitem", { name: /^Order/ }).click();
    await page
      .getByRole("menuitem", { name: /^Send to back/ })
      .last()
      .click();
  });
  await step(async () => {
    await editor.click(editor.block(headline));
    await keyboard.press("Backspace");
  });

  const selectedAfterUndo: (readonly string[])[] = [];
  // The copy is reversed, so the states keep their order for redoing. The first is skipped because
  // the slide is already in it: 20 states make 19 undos, the last of which leads to the empty
  // slide.
  for (const state of states.toReversed().slice(1)) {
    await keyboard.press("Control+z");
    await expectInBoth(state);
    selectedAfterUndo.push(await editor.selected());
  }
  expect([await drawnIds(watcher), await editor.undoSteps()]).toEqual([[], 0]);
  // Undoing also brings back the selection: first the deleted headline, then the picture that was
  // sent to the back.
  expect(selectedAfterUndo.slice(0, 2)).toEqual([[headline], [picture]]);

  // Begins at index 1, since the empty slide at 0 is where undoing ended.
  for (const state of states.slice(1)) {
    await keyboard.press("Control+Shift+z");
    await expectInBoth(state);
  }
  // The colleague's window asks for the new picture until its upload has arrived.
  expect([...editor.app.errors, ...watcher.app.errors.filter((error) => !/404.*ostrel-assets/.test(error))]).toEqual(
    [],
  );
});
