// What is done to blocks by keys, menus and the clipboard, where only a real browser can tell.
import type { Block } from "model/types";
import { image, shape, text } from "playground/stories/slides/samples";
import { tableOf } from "tests/data/support";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { demoPeople } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { setOp, Writer } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
const withClipboard = { permissions: ["clipboard-read", "clipboard-write"] };

const order = async (editor: Editor) => (await editor.children()).map(({ id }) => id);
/**
 * The cast hides that an empty slide gives undefined, so read a property of the result only when a
 * block is sure to be there.
 */
const newest = async (editor: Editor) => (await editor.children()).at(-1) as Block;
const clipboardText = ({ page }: Editor) => page.evaluate(() => navigator.clipboard.readText());
/**
 * Matches the start of the name, as a row's name may go on after its label. The name goes into the
 * pattern unescaped. `last` picks the latest row in the page when several menus have one that
 * fits.
 */
const menuRow = ({ page }: Editor, name: string) => page.getByRole("menuitem", { name: new RegExp(`^${name}`) }).last();
/**
 * The child selectors keep to the rows of the first menu itself, so labels nested deeper, as in a
 * submenu, are not listed.
 */
const menuLabels = ({ page }: Editor) =>
  page
    .getByRole("menu")
    .first()
    .locator("> .context-menu-item > .context-menu-label-container > span.truncate")
    .allTextContents();

async function press({ page }: Editor, ...keys: readonly string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key);
}

/**
 * An init script only takes effect when a page loads, hence the reload. The slide has to be back
 * before any key is pressed.
 */
async function putOnMac({ page }: Editor): Promise<void> {
  await page.addInitScript(() => Object.defineProperty(navigator, "platform", { value: "MacIntel" }));
  await page.reload();
  await page.locator("#read-layer .slide").waitFor();
}

/** As another program would. */
async function pasteForeign(editor: Editor, content: Readonly<Record<string, string>>): Promise<void> {
  // The function runs in the page and sees nothing of this scope, so the content is handed over as
  // an argument. Writing needs the permissions in `withClipboard`.
  await editor.page.evaluate((texts) => {
    const blobs = Object.entries(texts).map(([type, text]) => [type, new Blob([text], { type })]);
    return navigator.clipboard.write([new ClipboardItem(Object.fromEntries(blobs))]);
  }, content);
  await press(editor, "Control+v");
}

test.each([
  ["Control", "Meta"],
  ["Meta", "Control"],
] as const)("the keys order, group, align and nudge with %s, and not with %s", async (mod, other) => {
  const [a, b, c] = [
    shape("rectangle", [200, 200, 200, 200]),
    shape("ellipse", [600, 300, 200, 200]),
    shape("star", [1200, 700, 200, 200]),
  ];
  const editor = await openEditor(ostrel, await createDeck(ostrel, [a, b, c]));
  if (mod === "Meta") await putOnMac(editor);
  await editor.click([300, 300]);
  await press(editor, "]");
  expect(await order(editor)).toEqual([b.id, a.id, c.id]);
  // The first key must do nothing. The next sends the star's neighbour `a` to the back, giving a,
  // b, c, and the last brings it to the front, giving b, c, a. With the plain key before them that
  // makes 3 undo steps; a fourth would mean that the wrong modifier had worked.
  await press(editor, `${other}+]`, `${mod}+[`, `${mod}+]`);
  expect([await order(editor), await editor.undoSteps()]).toEqual([[b.id, c.id, a.id], 3]);

  // Shift adds the ellipse to the rectangle that is still selected, so that aligning and grouping
  // take both.
  await editor.click([700, 400], { keys: ["Shift"] });
  // On a Mac, Option makes another character of the key.
  await editor.page.dispatchEvent("body", "keydown", { key: mod === "Meta" ? "∑" : "w", code: "KeyW", altKey: true });
  await press(editor, `${mod}+g`);
  // One run, which a busy machine would break up if each key waited for the one before it.
  await Promise.all(["ArrowRight", "ArrowRight", "ArrowDown"].map((key) => press(editor, key)));
  // Aligning lifts the ellipse from 300 to 200, level with the rectangle. Two steps right and one
  // down then move both by 2 and 1.
  expect([await editor.box(a.id), await editor.box(b.id)]).toEqual([
    [202, 201, 200, 200],
    [602, 201, 200, 200],
  ]);

  // The whole run goes, and nothing else.
  await press(editor, `${mod}+z`);
  await eventually(() => editor.box(b.id)).toEqual([600, 200, 200, 200]);
  // The group and the star: the undo has left the grouping in place. Ungrouping makes three blocks
  // again, and duplicating the two selected ones makes five.
  expect(await order(editor)).toHaveLength(2);
  await press(editor, `${mod}+Shift+g`, `${mod}+d`);
  await eventually(() => order(editor)).toHaveLength(5);
  expect(editor.app.errors).toEqual([]);
});

test("the keys rest in fields and under dialogs, and a held Backspace stops at the block", async () => {
  const block = shape("rectangle", [200, 200, 200, 200]);
  // The second, empty slide is there so that a slide deleted or added by mistake shows in the list
  // of ids.
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block], []));
  await editor.click([300, 300]);
  await editor.app.dispatch(["dialog/show", "error", "too-many-files"]);
  // The dialog must be on screen first, or the keys would reach the slide before it is covered.
  await editor.page.getByText("Those are too many files").waitFor();
  await press(editor, "Backspace", "Control+d", "Control+x", "n", "Escape");
  await editor.click([300, 300], { count: 2 });
  await editor.page.locator("#read-layer .ProseMirror").waitFor();
  // Outside a text, `]` would reorder the block. Here it is typed, and the Backspace after it
  // takes away that one character and not the block.
  await editor.page.keyboard.type("n]");
  await press(editor, "Backspace");
  // The application menu's Delete, too, is the text's while it is written in.
  await editor.app.dispatch(["editor/delete-selection", { source: "application-menu" }]);
  await press(editor, "Escape");
  expect([await order(editor), await editor.app.sub("document/slide-ids")]).toEqual([[block.id], editor.deck.slideIds]);

  await press(editor, "Escape", "Control+a");
  // Pressing down again without letting go sends repeats, as a held key does. The first deletes
  // the block; the repeats then find nothing selected and must not go on to delete the slide.
  for (let repeat = 0; repeat < 3; repeat++) await editor.page.keyboard.down("Backspace");
  await editor.page.keyboard.up("Backspace");
  expect([await order(editor), await editor.app.sub("document/slide-ids")]).toEqual([[], editor.deck.slideIds]);
  await press(editor, "!", "d");
  await eventually(async () => (await editor.app.sub("editor/current-slide"))?.status).toBe("done");
});

test("Tab goes through the slide as it is read, wherever things are stacked, and then leaves it", async () => {
  // Listed from the bottom of the slide upwards, so that the stacking order differs from the
  // reading order. `beside` starts 10 higher than `first` but is read after it: blocks at about
  // the same height count as one row, read from left to right.
  const [last, middle, first, beside] = [
    shape("rectangle", [200, 800, 200, 200]),
    shape("ellipse", [300, 500, 200, 200]),
    shape("star", [200, 100, 200, 200]),
    shape("rectangle", [900, 90, 200, 200]),
  ];
  const editor = await openEditor(ostrel, await createDeck(ostrel, [last, middle, first, beside]));
  // Asks where the browser's focus is, which is a different thing from which blocks the editor has
  // selected.
  const isOnSlide = () => editor.page.evaluate(() => document.activeElement?.closest("#read-layer") !== null);
  await editor.page.getByRole("listbox", { name: "Slides" }).focus();
  for (const next of [first, beside, middle, last]) {
    await press(editor, "Tab");
    await eventually(() => editor.selected()).toEqual([next.id]);
  }
  await press(editor, "Tab");
  expect(await isOnSlide()).toBe(false);
  // Through the toolbar, if that has come only now.
  while (!(await isOnSlide())) await press(editor, "Shift+Tab");
  // The loop stops at the last block, where focus enters from behind, so one more step back is the
  // middle one.
  await press(editor, "Shift+Tab");
  await eventually(() => editor.selected()).toEqual([middle.id]);

  // In the list the arrows and Delete are for the slides again.
  await press(editor, "Shift+Tab", "Shift+Tab", "Shift+Tab");
  await eventually(() => editor.selected()).toEqual([]);
});

test("Tab goes on from a text that was written in, and from a table", async () => {
  const [words, cells, last] = [
    text("headline-medium", [200, 50, 400, 100], "Words"),
    tableOf([["One", "Two"]]),
    shape("star", [200, 800, 200, 200]),
  ];
  // Stacked in the reverse of the reading order, so going on by stacking would lead the wrong way.
  const editor = await openEditor(ostrel, await createDeck(ostrel, [last, cells, words]));
  await editor.click([300, 100], { count: 2 });
  await editor.page.locator("#read-layer .ProseMirror").waitFor();
  // Escape ends the writing first. Tab must then continue from the text just left and not start
  // again at the top of the slide.
  await press(editor, "Escape", "Tab");
  await eventually(() => editor.selected()).toEqual([cells.id]);
  await press(editor, "Escape");
  await editor.click([300, 230]);
  await press(editor, "Tab");
  await eventually(() => editor.selected()).toEqual([last.id]);
});

test("what is typed before the text editor has arrived is text, and no shortcut", async () => {
  const block = shape("rectangle", [200, 200, 400, 200]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  let arrive = () => {};
  // The promise runs its function at once, so `arrive` is already the real resolver when it is
  // called below.
  const slowLine = new Promise<void>((resolve) => (arrive = resolve));
  // Holds back each script requested from here on. Those the page has already loaded keep working,
  // so the slide still answers the double click.
  await editor.page.route("**/*.js", (route) => slowLine.then(() => route.continue()));
  await editor.click([300, 300], { count: 2 });
  // "No" loses its o and goes on to "Nits". A Backspace taken as a shortcut would have deleted the
  // block instead.
  await press(editor, "N", "o", "Backspace", "i", "t", "s");
  // Proves that the keys really came too early. If the editor were there by now, the test would
  // say nothing about the wait.
  expect(await editor.page.locator("#read-layer .ProseMirror").count()).toBe(0);
  arrive();
  await eventually(() => newest(editor)).toMatchObject({ id: block.id, body: "<p>Nits</p>" });
});

test("the menus offer what can be done, and do it", async () => {
  const picture = image([200, 200, 600, 400]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [picture]), "mira", withClipboard);
  await editor.click([400, 400], { button: "right" });
  await eventually(() => menuLabels(editor)).toEqual([
    "Set as slide background",
    "Cut",
    "Copy",
    "Paste",
    "Duplicate",
    "Delete",
    "Align",
    "Order",
    "Lock position",
  ]);
  await menuRow(editor, "Cut").click();
  await eventually(() => order(editor)).toEqual([]);

  // A click on bare slide, with nothing selected: there is nothing to copy, but what was cut can
  // be pasted.
  await editor.click([1500, 900], { button: "right" });
  expect(await menuRow(editor, "Copy").getAttribute("aria-disabled")).toBe("true");
  await menuRow(editor, "Paste").click();
  // The picture returns to the place it was cut from, not to the pointer at 1500, 900. The empty
  // id lets the check repeat while the slide still has no block.
  await eventually(async () => editor.box((await order(editor))[0] ?? "")).toEqual([200, 200, 600, 400]);

  await editor.click([400, 400], { button: "right" });
  await menuRow(editor, "Set as slide background").click();
  // The picture is no longer a block by now, so the menu of the slide itself is where it can be
  // fetched back.
  await editor.click([1500, 900], { button: "right" });
  await menuRow(editor, "Background image").click();
  await menuRow(editor, "Bring to front").click();
  await eventually(async () => (await editor.app.sub("editor/current-slide"))?.backgroundImage).toBeUndefined();
  // The one block on the slide is the picture brought back, and it comes selected.
  expect([await editor.selected(), editor.app.errors]).toEqual([await order(editor), []]);
});

test("blocks and slides go from one presentation into another, measured anew in its style", async () => {
  // A height of 10 is far too little for this sentence at a width of 500, so a box pasted
  // unchanged would give itself away.
  const words = text(
    "paragraph",
    [200, 200, 500, 10],
    "The night train waits an hour in the hills, so that nobody arrives before breakfast.",
  );
  const [from, to] = [
    await createDeck(ostrel, [words, shape("star", [900, 200, 300, 300])]),
    await createDeck(ostrel, []),
  ];
  const editor = await openEditor(ostrel, from, "mira", withClipboard);
  // The frame runs round both blocks: the text spans 200 to 700 and the star 900 to 1200 across.
  await editor.drag([100, 100], [1300, 600]);
  await press(editor, "Control+c");
  // Copying finishes some time after the key press. Leaving the presentation earlier could lose
  // what was copied.
  await eventually(() => clipboardText(editor)).toContain(":kind :block");
  await editor.app.navigate(to.route);
  // Until the other presentation has loaded, a paste could still land in the one being left.
  await eventually(() => editor.app.sub("document/loaded-id")).toBe(to.documentId);
  await editor.click([1800, 1000]);
  await press(editor, "Control+v");
  await eventually(() => order(editor)).toHaveLength(2);
  const [pasted = ""] = await order(editor);
  const [, , , drawnHeight] = await editor.drawnBox(editor.block(pasted).locator(".rich-text"));
  // The width is kept, and the height is now the one the browser draws in the new presentation,
  // rounded to a whole number.
  expect(await editor.box(pasted)).toEqual([200, 200, 500, Math.round(drawnHeight)]);

  // With no block selected, the same keys copy the whole slide.
  await press(editor, "Escape", "Control+c");
  await eventually(() => clipboardText(editor)).toContain(":kind :slide");
  await editor.app.navigate(from.route);
  await eventually(() => editor.app.sub("document/loaded-id")).toBe(from.documentId);
  await editor.click([1800, 1000]);
  await press(editor, "Control+v");
  // The pasted slide goes in behind the open one and is opened itself. The index counts from 0, so
  // 1 is the second slide.
  await eventually(async () => (await editor.app.sub("editor/current-slide"))?.index).toBe(1);
  expect([(await order(editor)).length, editor.app.errors]).toEqual([2, []]);
});

test("what other programs copy arrives as text or picture, and nothing of it runs", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []), "mira", withClipboard);
  await editor.click([1800, 1000]);
  // Looks like both data and markup, and has to appear letter for letter.
  await pasteForeign(editor, { "text/plain": "[1 2] <b>three</b>" });
  await editor.page.locator("#read-layer").getByText("[1 2] <b>three</b>").waitFor();

  const page = `<ul style="color:white;font-size:9px"><li>Oslo <b>07:10</b><img src="x" onerror="alert(1)"></li></ul>`;
  await pasteForeign(editor, { "text/plain": "Oslo", "text/html": page });
  // The list and the bold survive, the latter as a weight of 700. The colour, the size and the
  // picture with its handler are gone.
  await eventually(() => newest(editor)).toMatchObject({
    body: '<ul><li><p>Oslo <span style="font-weight:700">07:10</span></p></li></ul>',
  });

  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="100" onload="alert(2)"><rect width="300" height="100"/></svg>`;
  await pasteForeign(editor, { "text/plain": drawing });
  // Markup of a drawing that comes as plain text turns into a picture: 300 wide by 100 high gives
  // the ratio 3.
  await eventually(() => newest(editor)).toMatchObject({ type: "image", imageRatio: 3 });

  await pasteForeign(editor, { "text/html": '<img src="data:image/png;base64,AAAA">' });
  await editor.page.locator(".toast-alert, .alert, [role=alertdialog]").first().waitFor();
  // The first three pastes made a block and an undo step each. The fourth adds neither and only
  // brings up a message. The empty list of alerts means that neither handler in the pasted markup
  // ran.
  expect([(await order(editor)).length, await editor.undoSteps(), editor.app.alerts]).toEqual([3, 3, []]);
});

test("texts, shapes and tables get the room in which the browser then draws them", async () => {
  const long = "The night train waits an hour in the hills, so that nobody arrives before breakfast.";
  // The upper text ends at 148 and the lower begins at 160, a gap of 12 that has to survive when
  // the upper one grows.
  const [upper, lower] = [
    text("paragraph", [100, 100, 700, 48], "Night trains"),
    text("paragraph", [100, 160, 700, 48], "Under it"),
  ];
  // Only the body of this text is used, so its box has no meaning.
  const bubble = shape("rectangle", [1000, 100, 300, 200], { body: text("paragraph", [0, 0, 1, 1], long).body });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [upper, lower, bubble]));
  const heightOf = async (id: string, part: string) =>
    (await editor.drawnBox(editor.block(id).locator(part).first()))[3];

  await editor.app.dispatch(["editor/set-attributes", [upper.id], { fontFamily: "Pacifico", fontSize: 4 }]);
  await eventually(() => editor.undoSteps()).toBe(1);
  const [, top = 0, , height = 0] = (await editor.box(upper.id)) ?? [];
  // A precision of -0.5 allows a difference of about 1.6, and the -1 further down allows one of 5.
  expect(height).toBeCloseTo(await heightOf(upper.id, ".rich-text"), -0.5);
  expect((await editor.box(lower.id))?.[1]).toBe(top + height + 12);

  await editor.app.dispatch(["editor/set-text-fit", [bubble.id], true]);
  // The shape is 200 high, and the text has to shrink to at most 160 of it. The lower limit of 110
  // guards against shrinking it much further than needed.
  await eventually(() => heightOf(bubble.id, ".rich-text")).toBeLessThanOrEqual(160);
  expect(await heightOf(bubble.id, ".rich-text")).toBeGreaterThan(110);

  // The long text goes into one cell of a new table, so the stored height must follow the wrapped
  // lines the browser draws there.
  await editor.app.dispatch([
    "editor/insert-block",
    {
      type: "table",
      cells: [
        [bubble.body ?? "", ""],
        ["", ""],
      ],
    },
  ]);
  await eventually(async () => (await newest(editor)).type).toBe("table");
  const { id } = await newest(editor);
  expect((await editor.box(id))?.[3]).toBeCloseTo(await heightOf(id, "table"), -1);
});

test("somebody who may only view finds no way to edit, and a forged change is refused", async () => {
  const block = text("headline-big", [200, 200, 900, 200], "Hands off");
  const deck = await createDeck(ostrel, [block]);
  await deck.writer.share(deck.documentId, demoPeople.petra.email, "view");
  const app = await ostrel.open({ as: "petra", at: deck.route, ...withClipboard });
  const words = app.page.getByTestId("current-slide").getByText("Hands off");
  // `force` skips Playwright's wait for an element that can take the click, so the attempt is made
  // even where something lies over the words.
  await words.dblclick({ force: true });
  await words.click({ button: "right", force: true });
  // Gives Control+v something to paste, as an empty clipboard would prove nothing.
  await app.page.evaluate(() => navigator.clipboard.writeText("Pasted"));
  for (const key of ["Backspace", "Control+d", "Control+x", "Control+v", "Shift+n", "t"])
    await app.page.keyboard.press(key);
  const tools = "#edit-layer, .ProseMirror, [role=menu], [data-test-id^=title-bar-add]";
  // No editing tools are drawn, no slide has come or gone, and the undo count of 0 shows that none
  // of the keys made a change.
  expect([
    await app.page.locator(tools).count(),
    await app.sub("document/slide-ids"),
    await app.sub("undo/count", deck.documentId),
  ]).toEqual([0, deck.slideIds, 0]);

  const viewer = await Writer.signIn(ostrel.backend, "petra");
  // Goes round the page and sends the change straight to the backend, which has to refuse it by
  // itself, whatever the page shows or hides.
  await expect(viewer.push(deck.documentId, [setOp(block.id, "body", "<p>Mine</p>")])).rejects.toThrow();
  await words.waitFor();
});
