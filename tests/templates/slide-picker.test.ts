/*
 * Drives the slide picker in a real browser window: adding slides from templates and layouts by
 * double click, keys and dragging, and adding an empty one offline. A test opens a deck, acts on
 * the picker, and then compares the deck's slides with the expected order, in which old slides
 * keep their number and new ones are 0. Adding takes a moment, so orders are polled, and the
 * picker has to be gone from the page before keys or clicks are meant for the editor again.
 */
import type { StyleEntity, TextStyleName } from "model/types";
import { press } from "tests/dashboard/support";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { galleryTemplate, slidePicker } from "tests/templates/support";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Three slides without blocks, so the order starts as [1, 2, 3].
 */
const threeSlides = async () => openEditor(ostrel, await createDeck(ostrel, [], [], []));

/** The deck's first slides by their number, new ones as 0. */
const order = async ({ app, deck }: Editor) =>
  (await app.sub("document/slide-ids")).map((id) => deck.slideIds.indexOf(id) + 1);

/**
 * Expects a closed picker and leaves it open at the template's slides, where a slide is found by
 * its id.
 */
async function openTemplate({ app, page }: Editor, name: string): Promise<void> {
  await page.getByTestId("add-slide-btn").click();
  await page.getByRole("tab", { name: "Templates" }).click();
  await press(app, name);
}

test("a template's slide comes after the current one with its style, and one undo takes both away", async () => {
  const editor = await threeSlides();
  const { app, page } = editor;
  const { slides } = await galleryTemplate(ostrel.backend, editor.deck.writer, "Seed round");
  const picked = slides[2];
  // Looks among the document's own entities, which shows whether the style was copied into the
  // deck and not merely displayed.
  const hasStyle = async () =>
    (await app.state((db) => Object.values(db.document?.entities ?? {}))).some(({ id }) => id === picked?.theme.id);
  await openTemplate(editor, "Seed round");
  await page.getByTestId(picked?.id ?? "").dblclick();

  await eventually(() => order(editor)).toEqual([1, 0, 2, 3]);
  const added = await app.sub("editor/current-slide");
  expect(added?.theme).toMatchObject({ name: picked?.theme.name, styles: picked?.theme.styles });
  expect(added?.children.map(({ frame }) => frame)).toEqual(picked?.children.map(({ frame }) => frame));
  // Slide and style arrive together as one step; two steps would leave the style behind after the
  // undo below.
  expect([await editor.undoSteps(), await hasStyle()]).toEqual([1, true]);
  await app.dispatch(["history/undo"]);
  await eventually(() => order(editor)).toEqual([1, 2, 3]);
  expect(await hasStyle()).toBe(false);

  // It comes back where it was left.
  await page.getByTestId("add-slide-btn").click();
  await press(app, "Add all slides");
  // The picker opens at the same template without going through the tabs. Its slides land behind
  // slide 1, in the place the undone one had.
  await eventually(() => order(editor)).toEqual([1, ...slides.map(() => 0), 2, 3]);
  expect(await editor.undoSteps()).toBe(1);
  await slidePicker(app).waitFor({ state: "detached" });
  await page.keyboard.press("Delete");
  // One zero less than the template has slides: Delete reached the deck once the picker was gone.
  // The zeros don't tell which of the new slides went.
  await eventually(() => order(editor)).toEqual([1, ...slides.slice(1).map(() => 0), 2, 3]);
  expect(app.errors).toEqual([]);
});

test("a template's slide comes as one that was there when its style got larger letters, and one that was deleted finds room", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { app, page } = editor;
  const { slides } = await galleryTemplate(ostrel.backend, editor.deck.writer, "Quarter in numbers");
  const shown = async () => (await app.sub("editor/current-slide"))?.children ?? [];
  // Takes the number of slides the deck should have afterwards, since the template's slide looks
  // the same in the order whichever copy it is.
  const add = async (count: number) => {
    await page.getByTestId(slides[6]?.id ?? "").dblclick();
    await eventually(() => order(editor)).toHaveLength(count);
    await slidePicker(app).waitFor({ state: "detached" });
  };
  await openTemplate(editor, "Quarter in numbers");
  await add(2);
  const deleted = (await app.sub("editor/current-slide-id")) ?? "";
  await page.getByTestId("add-slide-btn").click();
  await add(3);
  // The first copy goes before the letters change, so it misses the restyling; the second stays
  // and lives through it.
  await app.dispatch(["slides/delete-confirmed", [deleted]]);
  await eventually(() => order(editor)).toHaveLength(2);
  const atFirst = await shown();
  const theme = (await app.sub("editor/current-slide"))?.theme.id;
  const style = (await app.sub("styles/all")).find(({ id }) => id === theme) as StyleEntity;
  const letters = (name: TextStyleName, fontSize: number) => ({ [name]: { ...style.styles?.[name], fontSize } });
  const styles = { ...style.styles, ...letters("headline-medium", 3.3), ...letters("paragraph", 1.5) };
  await app.dispatch(["styles/restyle", { put: [{ ...style, styles }], documentId: editor.deck.documentId, meta: {} }]);
  await eventually(shown).not.toEqual(atFirst);
  // Frames together with font sizes, as a text can find its room by either. Children without a
  // size count as false.
  const room = async () => (await shown()).map((child) => [child.frame, "fontSize" in child && child.fontSize]);
  const wasThere = await room();
  await page.getByTestId("add-slide-btn").click();
  await add(3);
  // The reference is the copy that was restyled in place; a fresh one must come out equal, though
  // it is laid out on arrival.
  await eventually(room).toEqual(wasThere);
  await app.dispatch(["history/undo"]);
  await eventually(() => order(editor)).toHaveLength(2);

  // Undo took back the added slide alone, so the deck still has the larger letters when the
  // deleted slide returns to it.
  await app.dispatch(["version-history/restore-deleted-slide", deleted]);
  await eventually(() => app.sub("editor/current-slide-id")).toBe(deleted);
  await eventually(async () => {
    const [, words, , footer] = await shown();
    return words && footer && words.frame.yEnd <= footer.frame.yStart;
  }).toBe(true);
});

test("the keys walk through the layouts without touching the deck, and Enter adds one in the deck's style", async () => {
  const editor = await threeSlides();
  const { app, page } = editor;
  const focused = () => page.locator(":focus").getAttribute("data-idx");
  await page.keyboard.press("n");
  await eventually(focused).toBe("0");
  // The layouts stand three to a row: down goes from 0 to 3, right to 4, Backspace stays, and up
  // goes from 4 to 1. Had Backspace reached the deck, the order checked below would lack a slide.
  for (const [key, index] of [
    ["ArrowDown", "3"],
    ["ArrowRight", "4"],
    ["Backspace", "4"],
    ["ArrowUp", "1"],
  ] as const) {
    await page.keyboard.press(key);
    await eventually(focused).toBe(index);
  }
  await page.keyboard.press("Enter");
  await eventually(() => order(editor)).toEqual([1, 0, 2, 3]);
  const added = await app.sub("editor/current-slide");
  expect([added?.theme.id, added?.layout]).toEqual(["light", undefined]);
  expect(added?.children.length).toBeGreaterThan(0);

  await slidePicker(app).waitFor({ state: "detached" });
  // Moves the focus to the list of slides, to show that the keys work from there as well.
  await page.keyboard.press("Tab");
  await page.locator(".slides-drag-region:focus").waitFor();
  await page.keyboard.press("n");
  await eventually(focused).toBe("0");
  await page.keyboard.press("Shift+N");
  await slidePicker(app).waitFor({ state: "detached" });
  // Two zeros: Shift+N has added a slide of its own and closed the picker.
  expect(await order(editor)).toEqual([1, 0, 0, 2, 3]);
});

test.each([
  ["between two slides of the list", [100, 290], [1, 2, 0, 3]],
  ["below the last", [100, 700], [1, 2, 3, 0]],
  ["on the canvas", [950, 400], [1, 0, 2, 3]],
  ["on the picker itself", [700, 500], [1, 2, 3]],
] as const)("a layout dropped %s", async (_, [x, y], expected) => {
  const editor = await threeSlides();
  const { page } = editor;
  await page.getByTestId("add-slide-btn").click();
  await page.locator("[data-idx='1']").hover();
  await page.mouse.down();
  // Several small moves instead of one jump, so that the page sees a drag under way.
  await page.mouse.move(x, y, { steps: 4 });
  await page.locator(".slide-picker-ghost").waitFor();
  await page.mouse.up();
  // The last case expects the order unchanged, which would hold even before the drop is handled.
  // Waiting for the ghost to go rules that out.
  await page.locator(".slide-picker-ghost").waitFor({ state: "detached" });
  await eventually(() => order(editor)).toEqual(expected);
});

test("offline it says so, and still adds an empty slide", async () => {
  const editor = await threeSlides();
  const { app, page } = editor;
  // Has to be ready while there is still a network; cut off sooner, the window might be caught in
  // the middle of loading.
  await eventually(() => app.state((db) => db.keyLayouts?.state)).toBe("ready");
  await app.context.setOffline(true);
  await page.getByTestId("add-slide-btn").click();
  await slidePicker(app).getByText("You are offline").waitFor();
  await press(app, "Add an empty slide");
  await eventually(() => order(editor)).toEqual([1, 0, 2, 3]);
  await slidePicker(app).waitFor({ state: "detached" });
});
