/*
 * Checks in real browser windows how slides are laid out and coloured when their style changes,
 * and how styles and outlines are edited, shared and undone. The layout tests follow one path:
 * build a deck from sample blocks, open it for one or two people, change the style or the words,
 * wait until the slide has resolved to the new style, then read the blocks' boxes as left, top,
 * width and height. Many go back to the first style at the end and expect the very boxes they
 * started with. Changes travel between windows, so whatever a colleague causes is polled.
 */
import { newChartBlock } from "model/chart/core";
import { sanitizeRichHtml } from "model/rich-html";
import type { BlockId, StyleId, TextBlock } from "model/types";
import { block, image, shape, text } from "playground/stories/slides/samples";
import { cell, tableOf } from "tests/data/support";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { setOp } from "tests/support/documents";
import { press, rewrite, writeIn } from "tests/text/support";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/**
 * Exact, since a loose match for "Outline" would also find "New outline".
 */
const button = ({ page }: Editor, name: string) => page.getByRole("button", { name, exact: true });
/**
 * Returns a polling assertion, not the theme: callers add a matcher and await it. The index counts
 * the deck's slides as created, and the first is the default.
 */
const themeOf = (editor: Editor, index = 0) =>
  eventually(async () => (await editor.app.sub("slide/resolved", editor.deck.slideIds[index] ?? ""))?.theme);

/**
 * Handed to evaluateAll, so it runs inside the page and can't use anything defined out here.
 */
const labelsOf = (elements: readonly Element[]) => elements.map(({ ariaLabel }) => ariaLabel);

/**
 * Leaves an open switcher alone, so callers needn't know what an earlier step did. The count is
 * taken once, without waiting for a switcher that is about to appear.
 */
async function openSwitcher(editor: Editor): Promise<void> {
  if (await editor.page.locator(".style-switcher").count()) return;
  await editor.page
    .locator(".inline-editor")
    .getByRole("button", { name: /^Style/ })
    .click();
}

async function manage(editor: Editor, style: string, action: string): Promise<void> {
  await openSwitcher(editor);
  await button(editor, `Options of ${style}`).first().click();
  await editor.page.getByTestId("edit-styles-popover").getByRole("button", { name: action }).click();
}

/**
 * Takes pixels, while styles store units of 40 of them: "50" is stored as 1.25, "60" as 1.5. The
 * style editor has to be open already.
 */
async function setParagraphSize(editor: Editor, pixels: string): Promise<void> {
  await editor.page.locator(".style-previews").getByRole("button", { name: "Paragraph" }).click();
  await editor.page.getByRole("textbox", { name: "Font size" }).fill(pixels);
  await press(editor, "Enter");
}

it("creates a style, fits the texts to it, and shares it with the workspace", async () => {
  const block = text("paragraph", [200, 200, 900, 51], "Words");
  // The second, empty slide is there to show that a new style goes to the current slide alone.
  const deck = await createDeck(ostrel, [block], []);
  const editor = await openEditor(ostrel, deck);
  await openSwitcher(editor);
  await button(editor, "Create a style").click();
  await editor.page.getByRole("textbox", { name: "Name" }).fill("Night");
  await setParagraphSize(editor, "50");
  // Sending the event returns false when a listener has cancelled it, which is how a page asks the
  // browser to warn before leaving. The negation makes that true: there is something unsaved.
  const browserAsks = () => editor.page.evaluate(() => !dispatchEvent(new Event("beforeunload", { cancelable: true })));
  expect(await browserAsks()).toBe(true);
  await editor.page.getByTestId("titlebar-save-style-btn").click();
  await eventually(browserAsks).toBe(false);
  await themeOf(editor).toMatchObject({ name: "Night", styles: { paragraph: { fontSize: 1.25 } } });
  await themeOf(editor, 1).toMatchObject({ id: "light" });
  // The frame grows from 51 to 80 with the larger letters while its other three numbers stay.
  // Creating the style, applying it and fitting the text count as a single step.
  expect([await editor.box(block.id), await editor.undoSteps()]).toEqual([[200, 200, 900, 80], 1]);

  await manage(editor, "Night", "Edit");
  await setParagraphSize(editor, "20");
  // The size of 20 is thrown away. If it had leaked into the style, the check for 1.25 further
  // down would find 0.5.
  await editor.page.getByTestId("titlebar-cancel-style-btn").click();
  await manage(editor, "Night", "Edit");
  await setParagraphSize(editor, "60");
  const id = (await editor.app.sub("styles/current")) ?? "";
  // A new name arrives from outside while the editor holds an unsaved size. The name shows at
  // once, next to the stored 1.25. Saving then has to write the size without putting the old name
  // back.
  await deck.writer.push(deck.documentId, [setOp(id, "name", "Dusk")]);
  await themeOf(editor).toMatchObject({ name: "Dusk", styles: { paragraph: { fontSize: 1.25 } } });
  await editor.page.getByTestId("titlebar-save-style-btn").click();
  await themeOf(editor).toMatchObject({ name: "Dusk", styles: { paragraph: { fontSize: 1.5 } } });
  // Nobody has turned to the slides yet, so none goes.
  await press(editor, "Backspace");
  expect(await editor.app.sub("document/slide-ids")).toEqual(deck.slideIds);

  // Sharing changes the workspace and not the presentation, so the number of steps must be the
  // same after it.
  const steps = await editor.undoSteps();
  await manage(editor, "Dusk", "Share with the workspace");
  await eventually(() => editor.app.sub("styles/has-updates", id)).toBe(false);
  expect(await editor.undoSteps()).toBe(steps);
  // Another person with another deck: the style can reach this window only by way of the
  // workspace.
  const other = await openEditor(ostrel, await createDeck(ostrel, []), "jonas");
  await openSwitcher(other);
  await other.page.getByTestId("style-switcher-style-item").filter({ hasText: "Dusk" }).dblclick();
  await themeOf(other).toMatchObject({ name: "Dusk", styles: { paragraph: { fontSize: 1.5 } } });
  // Exactly one style in the other deck: applying the shared one has made a single copy. The
  // windows' errors are listed here too, so that a failure shows them.
  expect([(await other.app.sub("styles/all")).length, editor.app.errors, other.app.errors]).toEqual([1, [], []]);

  // No slide has a ready-made style any more; all of them can still be chosen.
  await openSwitcher(other);
  await other.page.getByTestId("style-switcher-style-item").filter({ hasText: "Ocean" }).click();
  await themeOf(other).toMatchObject({ id: "ocean" });
});

it("tries one colour of a style after another, and leaves the slides alone meanwhile", async () => {
  const block = text("paragraph", [200, 200, 900, 51], "Words");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block]));
  const { app, page } = editor;
  // Puts one real step into the history. It is the 1 expected at the end, which shows that the
  // undo pressed inside the style editor didn't reach the slides.
  await app.dispatch(["editor/set-layout", [block.id], { x: 300 }]);
  await app.dispatch(["styles/edit", "light", "test"]);
  await page.getByText("Edit style").waitFor();
  // Unchanged, it needs no copy of the presentation's own.
  await page.getByTestId("titlebar-save-style-btn").click();
  await app.dispatch(["styles/edit", "dark", "test"]);
  await page.locator(".theme-colors .color-swatch").nth(1).click();
  const colors = async () => (await app.sub("style-editor/state"))?.colors;
  const before = await colors();
  const swatches = page.getByTestId("Colours of the style").locator("[aria-pressed]");
  // Waits for the first swatch, because evaluateAll doesn't wait and would return an empty list
  // from a popover that is still opening.
  const offered = async () => {
    await swatches.first().waitFor();
    return swatches.evaluateAll(labelsOf);
  };
  const ofStyle = await offered();
  // Three colours in a row, out of order, within one opening of the popover. The single undo after
  // it has to take back the whole trial and not just the last colour.
  for (const index of [0, 2, 1]) await page.locator(".color-swatches [aria-pressed]").nth(index).click();
  await press(editor, "Escape", "Control+z");
  expect(await colors()).toEqual(before);
  // Not those of the slide's own style.
  await page.getByTestId("color-picker:style-background-color").click();
  expect(await offered()).toEqual(ofStyle);
  await press(editor, "Escape");
  await page.getByTestId("titlebar-cancel-style-btn").click();
  // No styles in the deck: neither saving the light one unchanged nor cancelling the dark one has
  // left a copy.
  expect([await editor.undoSteps(), await app.sub("styles/all")]).toEqual([1, []]);
});

it("keeps words readable and apart in another style, also those of a group", async () => {
  // One dark colour serves the text, the icon and the arrow, so that what becomes of it depends on
  // where a block stands and what kind it is.
  const ink = { textColor: { r: 30, g: 20, b: 60, a: 1 } };
  const onSlide = text("paragraph", [200, 100, 600, 51], "On the slide", ink);
  const card = shape("rectangle", [1000, 80, 700, 100], { fillColor: { r: 250, g: 240, b: 220, a: 1 } });
  const onCard = text("paragraph", [1020, 100, 600, 51], "On a card", ink);
  const icon = image([200, 700, 200, 200], { fillColor: ink.textColor });
  const arrow = shape("arrow-line2", [1000, 900, 600, 4], { borderColor: ink.textColor });
  const heading = text("headline-medium", [200, 300, 600, 62], "Open on Tuesdays");
  const below = text("paragraph", [200, 372, 600, 51], "Three have offered an evening");
  const editor = await openEditor(
    ostrel,
    await createDeck(ostrel, [onSlide, card, onCard, icon, arrow, heading, below]),
  );
  await editor.app.dispatch(["editor/select", { blocks: [heading.id, below.id] }]);
  // Heading and paragraph become a group, which is then left again, so that the style is chosen
  // with nothing selected.
  await press(editor, "Control+g", "Escape", "Escape");
  const choose = async (style: "Light" | "Dark") => {
    await openSwitcher(editor);
    await editor.page.getByTestId("style-switcher-style-item").filter({ hasText: style }).click();
    await themeOf(editor).toMatchObject({ name: style });
  };
  const stored = (id: string) => editor.app.sub("editor/block", id);
  const atFirst = await editor.box(below.id);
  // The blocks take different ways to stay visible. Text on the bare slide and the arrow drop
  // their own colour and so follow the style; the icon is given the style's text colour; text on
  // the pale card keeps its ink, as the card is still pale behind it.
  await choose("Dark");
  expect(await stored(onSlide.id)).not.toHaveProperty("textColor");
  expect(await stored(arrow.id)).not.toHaveProperty("borderColor");
  expect(await stored(onCard.id)).toMatchObject(ink);
  expect(await stored(icon.id)).toMatchObject({
    fillColor: (await editor.app.sub("editor/current-slide"))?.theme.textColor,
  });
  // Box positions 1 and 3 are top and height. The fallbacks of 0 stand in for a block that has no
  // box yet.
  const [, top = 0, , height = 0] = (await editor.box(heading.id)) ?? [];
  expect((await editor.box(below.id))?.[1]).toBeGreaterThanOrEqual(top + height);
  await choose("Light");
  // The paragraph inside the group has to return to the exact place it had before the dark style
  // moved or resized anything.
  expect(await editor.box(below.id)).toEqual(atFirst);
  expect(await stored(icon.id)).toMatchObject({ fillColor: ink.textColor });
  // Two steps back, one for each style chosen, and the text has the colour again that it was
  // created with.
  await press(editor, "Control+z", "Control+z");
  await eventually(() => stored(onSlide.id)).toMatchObject(ink);
});

it("keeps a title at the slide's foot on it in a style with larger letters, and brings it back", async () => {
  const title = text("headline-big", [100, 740, 1720, 95], "A second shed for the tools of our town");
  const below = text("headline-small", [100, 855, 1720, 40], "Town meeting, 12 January");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, below]));
  const boxes = () => Promise.all([title, below].map(({ id }) => editor.box(id)));
  // Workspace styles are applied by id but known here by name. If there is none of that name, the
  // id is empty and the wait for the theme's name fails.
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  const toLarge = async () => {
    await editor.app.dispatch(["styles/apply-workspace-style", large]);
    await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  };
  const toLight = async () => {
    await editor.app.dispatch(["styles/apply", "light"]);
    await themeOf(editor).toMatchObject({ name: "Light" });
  };
  // There and back once before the reference is taken. The frames above were written by hand, and
  // what the light style makes of them is what later rounds have to reproduce.
  await toLarge();
  await toLight();
  const atFirst = await boxes();
  await toLarge();
  const [[, top = 0, , height = 0] = [], [, lower = 0, , lowerHeight = 0] = []] = await boxes();
  // From 95 to more than 200 high: the title has really wrapped onto further lines. Without that,
  // the two checks below would prove little.
  expect(height).toBeGreaterThan(200);
  expect(lower).toBeGreaterThanOrEqual(top + height);
  expect(lower + lowerHeight).toBeLessThan(1060);
  await toLight();
  expect(await boxes()).toEqual(atFirst);
});

it("makes way for a headline that a colleague has written anew when a style is undone and chosen again", async () => {
  const title = text(
    "headline-medium",
    [200, 60, 1500, 62],
    "What you get at any hour and whatever the weather is like outside",
  );
  const card = shape("rectangle", [200, 220, 1500, 300]);
  const words = text("paragraph", [230, 270, 600, 51], "Some words");
  const deck = await createDeck(ostrel, [title, card, words]);
  const [tomas, mira] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "mira")];
  const large = (await tomas.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  // The words start 50 below the card's top (270 - 220). Between 40 and 60 still counts as on the
  // card, so the two have to move together. The headline is clear if it ends above the card.
  const places = async () => {
    const [[, top = 0, , height = 0] = [], [, cardTop = 0] = [], [, wordsTop = 0] = []] = await Promise.all(
      [title, card, words].map(({ id }) => tomas.box(id)),
    );
    return { isClear: top + height < cardTop, cardTop, isOnCard: wordsTop - cardTop > 40 && wordsTop - cardTop < 60 };
  };
  const toLarge = async () => {
    await tomas.app.dispatch(["styles/apply-workspace-style", large]);
    await themeOf(tomas).toMatchObject({ name: "Vesper by day" });
    await eventually(places).toMatchObject({ isClear: true, isOnCard: true });
  };
  await toLarge();
  await themeOf(mira).toMatchObject({ name: "Vesper by day" });
  const { cardTop } = await places();
  // The taller headline has pushed the card down from 220. That distance is what the shorter
  // wording must win back in part.
  expect(cardTop).toBeGreaterThan(220);
  await writeIn(mira, title.id);
  // A string spread into the call becomes one key press per character, typed over the selected
  // text. The two Escapes leave the text and then the block.
  await press(mira, "Control+a", ..."What you get at any hour", "Escape", "Escape");
  await eventually(async () => (await places()).cardTop).toBeLessThan(cardTop);
  // Undoes the style in one window while the other person's new words stay. The card must be back
  // at exactly 220, not at a place worked out for the old headline.
  await press(tomas, "Control+z");
  await themeOf(tomas).toMatchObject({ name: "Light" });
  await eventually(places).toEqual({ isClear: true, cardTop: 220, isOnCard: true });
  // The long headline comes back into the light style, where it fits one line of 62, so the card
  // has no reason to move.
  await press(mira, "Control+z");
  await eventually(async () => (await mira.box(title.id))?.[3]).toBe(62);
  await eventually(places).toEqual({ isClear: true, cardTop: 220, isOnCard: true });
  // With the short headline written again, the style is chosen a second time; the helper repeats
  // its checks on a slide that has been through both undos.
  await press(mira, "Control+Shift+z");
  await toLarge();
});

it("lets labels and what they stand at come back together when a colleague who was elsewhere shortens the headline", async () => {
  const title = text(
    "headline-medium",
    [200, 60, 1500, 62],
    "What you get at any hour and whatever the weather is like outside",
  );
  const date = text("paragraph", [200, 260, 400, 51], "15 December");
  const dot = shape("ellipse", [200, 330, 60, 60]);
  const below = text("paragraph", [200, 420, 400, 51], "Opening");
  const deck = await createDeck(ostrel, [title, date, dot, below], []);
  const [tomas, mira] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "mira")];
  const tops = async () =>
    (await Promise.all([date, dot, below].map(({ id }) => tomas.box(id)))).map((box) => box?.[1]);
  const atFirst = await tops();
  // Sends the colleague to the empty slide, so her window isn't showing the labels when the style
  // moves them.
  await mira.app.dispatch(["editor/go-to-slide", deck.slideIds[1] ?? ""]);
  const large = (await tomas.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  await tomas.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(mira).toMatchObject({ name: "Vesper by day" });
  // Index 1 is the dot, which began at 330. It has to have moved, or coming back would mean
  // nothing.
  expect((await tops())[1]).toBeGreaterThan(350);
  await mira.app.dispatch(["editor/go-to-slide", deck.slideIds[0] ?? ""]);
  await writeIn(mira, title.id);
  await press(mira, "Control+a", ..."What you get", "Escape", "Escape");
  // The large style is still on. The short headline alone has to bring date, dot and label back to
  // their first tops, although the window in which it is typed didn't show the push.
  await eventually(tops).toEqual(atFirst);
});

it("brings rows back whole once a style and longer words of two people are gone again", async () => {
  const title = text("headline-big", [200, 60, 1500, 115], "Monday");
  // A row is a card 120 high with its time 6 below the top and its text 64 below. The cards are 20
  // apart, so growing text soon pushes the next row.
  const rows = [260, 400, 540].map((top) => [
    shape("rectangle", [200, top, 1500, 120]),
    text("headline-small", [230, top + 6, 400, 51], "9:00"),
    text("paragraph", [230, top + 64, 900, 51], "Coffee and keys"),
  ]);
  const deck = await createDeck(ostrel, [title, ...rows.flat()]);
  const [tomas, mira] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "mira")];
  const large = (await tomas.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  // Tops of all ten blocks, title first, as one window has them. It takes the editor as a
  // parameter because both windows are compared at the end.
  const tops = async (editor: Editor) =>
    (await Promise.all([title, ...rows.flat()].map(({ id }) => editor.box(id)))).map((box) => box?.[1]);
  const atFirst = await tops(mira);
  await tomas.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(mira).toMatchObject({ name: "Vesper by day" });
  await writeIn(mira, title.id);
  await mira.page.keyboard.type(", hour by hour, and what we all do when a day goes wrong");
  await press(mira, "Escape", "Escape");
  // Index 1 is the first card, at 260 to begin with. Passing 300 in the other window shows that
  // the long title has arrived there and pushed the rows.
  await eventually(async () => (await tops(tomas))[1]).toBeGreaterThan(300);
  await press(tomas, "Control+z");
  await themeOf(mira).toMatchObject({ name: "Light" });
  await writeIn(mira, title.id);
  await press(mira, "Control+a", ..."Monday", "Escape", "Escape");
  // Two causes pushed the rows, the style and the words, and they went away in different windows.
  // Neither may leave a remainder, and both windows have to agree.
  for (const editor of [tomas, mira]) await eventually(() => tops(editor)).toEqual(atFirst);
});

it.each([
  ["chosen again", "tomas"],
  ["undone", "mira"],
] as const)(
  "lays rows as if words of another style had been written in the first one when that is %s",
  async (way, author) => {
    // Called once for each slide, so that both hold the same rows in blocks of their own. The
    // first slide is written on in the light style and serves as the model for the second.
    const rows = () =>
      [139, 412, 686].flatMap((top, row) => [
        shape("rectangle", [820, top, 980, 2]),
        text("headline-small", [930, top + 47, 870, 51], "Shade matters more than any species does"),
        text("paragraph", [930, top + 119, 870, 51], `What is said in row ${row}`),
      ]);
    const [typed, restyled] = [rows(), rows()];
    const deck = await createDeck(ostrel, typed, restyled);
    const tomas = await openEditor(ostrel, deck);
    // For the undo the words must be someone else's: had the same person typed them after choosing
    // the style, Control+z would take back the words instead.
    const writer = author === "tomas" ? tomas : await openEditor(ostrel, deck, author);
    const boxes = (blocks: typeof typed) => Promise.all(blocks.map(({ id }) => tomas.box(id)));
    const words = "We watched everybody on the street for a whole hour, and counted one who stood in the sun. ".repeat(
      2,
    );
    // Index 5 is the paragraph of the middle row (three blocks to a row, 1 × 3 + 2), so there is a
    // row above it that should stay and one below that has to give way.
    await rewrite(tomas, typed[5]?.id as BlockId, words);
    const asTyped = await boxes(typed);

    // Both move to the second slide before the style changes, so it is that slide which is
    // restyled and written on. The model on the first slide is already measured.
    for (const editor of [tomas, writer]) await editor.app.dispatch(["editor/go-to-slide", deck.slideIds[1] ?? ""]);
    const large = (await tomas.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
    await tomas.app.dispatch(["styles/apply-workspace-style", large]);
    await themeOf(writer, 1).toMatchObject({ name: "Vesper by day" });
    await rewrite(writer, restyled[5]?.id as BlockId, words);
    // The paragraph was 51 high. Over 100 means that the words have arrived and wrapped in this
    // window; leaving the style sooner would skip the case in question.
    await eventually(async () => (await boxes(restyled))[5]?.[3]).toBeGreaterThan(100);
    if (way === "undone") await press(tomas, "Control+z");
    else await tomas.app.dispatch(["styles/apply", "light"]);
    await themeOf(writer, 1).toMatchObject({ name: "Light" });
    // Compared with the other slide, not with an earlier state of this one: the way through the
    // large style must leave no trace in the layout.
    await eventually(() => boxes(restyled)).toEqual(asTyped);
  },
);

it("sets a headline smaller in a style with larger letters rather than hide a label behind its bar", async () => {
  const headline = text(
    "headline-big",
    [120, 110, 1680, 192],
    "How we will know in June whether it was worth the trouble",
  );
  // A label ends 20 above its bar (top + 56 against top + 76), and 68 lie between a bar and the
  // next label. Larger letters use up the 20 first.
  const rows = [350, 570, 790].flatMap((top) => [
    text("headline-small", [120, top, 1200, 56], "Tickets bought by phone"),
    shape("rectangle", [120, top + 76, 1680, 76]),
  ]);
  const footer = text("small-text", [120, 1000, 800, 31], "Ferry tickets");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [headline, ...rows, footer]));
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  await editor.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  const boxes = (await Promise.all(rows.map(({ id }) => editor.box(id)))).map((box) => box ?? [0, 0, 0, 0]);
  // The space between each block and the one before it, in the order label, bar, label, bar.
  // Because of the slice, boxes[row] is the block before. At first the values are 20 and 68 in
  // turn; below zero means overlap, and up to 12 of it is accepted.
  const ways = boxes.slice(1).map(([, top], row) => top - (boxes[row]?.[1] ?? 0) - (boxes[row]?.[3] ?? 0));
  expect(Math.min(...ways)).toBeGreaterThan(-12);
});

it("keeps a title clear of the picture below it in styles with larger letters, one after the other", async () => {
  const title = text(
    "headline-big",
    [100, 110, 1720, 240],
    "Fewer lorries, quieter nights, and what it means for the harbour",
  );
  const picture = image([480, 370, 960, 540]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, picture]));
  // Goes through the workspace's styles without returning to the light one, so each starts from
  // what the one before has left of title and picture.
  for (const style of (await editor.app.sub("styles/workspace")) ?? []) {
    await editor.app.dispatch(["styles/apply-workspace-style", style.id]);
    await themeOf(editor).toMatchObject({ name: style.name });
    const [[, top = 0, , height = 0] = [], [, pictureTop = 0] = []] = await Promise.all(
      [title, picture].map(({ id }) => editor.box(id)),
    );
    // The title starts out ending at 350, 20 above the picture. An overlap of less than 12 is
    // still let through.
    expect(top + height).toBeLessThan(pictureTop + 12);
  }
});

/**
 * The chart's own frame is taken off, so that the rest can be given to a block with the frame the
 * test needs.
 */
const { frame: _, ...bars } = newChartBlock("bar");

it.each([
  ["picture", image([480, 370, 960, 540])],
  ["chart", block("chart", [480, 370, 960, 540], bars)],
])(
  "sets a title smaller that is written above a %s in a style with larger letters, and brings its size back",
  async (_, thing) => {
    const title = text("headline-big", [100, 110, 1720, 120], "Fewer lorries");
    const editor = await openEditor(ostrel, await createDeck(ostrel, [title, thing]));
    const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Menu card")?.id ?? "";
    await editor.app.dispatch(["styles/apply-workspace-style", large]);
    await themeOf(editor).toMatchObject({ name: "Menu card" });
    const boxes = () => Promise.all([title, thing].map(({ id }) => editor.box(id)));
    // Taken in the large style, as the short title stands there. This is what the title must
    // return to, not its light layout.
    const before = await boxes();
    await rewrite(editor, title.id, "Fewer lorries, quieter nights, and what it means for the harbour");
    const overlap = async () => {
      const [[, top = 0, , height = 0] = [], [, thingTop = 0] = []] = await boxes();
      // NaN fails the comparison and keeps the poll going until the title has grown past 200.
      // Without it the short title would pass at once: in the frames given here it ends at 230,
      // which is 140 clear.
      return height > 200 ? top + height - thingTop : NaN;
    };
    await eventually(overlap).toBeLessThan(12);
    await rewrite(editor, title.id, "Fewer lorries");
    await eventually(boxes).toEqual(before);
  },
);

it("sets a title smaller rather than write it across the plan below it, or push that onto the slide's footer", async () => {
  const title = text("headline-big", [120, 110, 1680, 115], "Six months on one page");
  // Three tall columns form the plan, from 330 down to 960. The footer is at 1000, so they can
  // move by no more than 40 before they reach it.
  const months = [480, 920, 1360].map((left) => shape("rectangle", [left, 330, 430, 630]));
  const crew = text("headline-small", [120, 850, 340, 56], "Crew");
  const footer = text("small-text", [120, 1000, 800, 31], "Ferry tickets");
  const blocks = [title, ...months, crew, footer];
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  const boxes = () => Promise.all([title, months[0] ?? title, crew, footer].map(({ id }) => editor.box(id)));
  const before = await boxes();
  await rewrite(
    editor,
    title.id,
    "Six months on one page, with all that has to be ready before anybody boards without paper",
  );
  const overlap = async () => {
    const [[, top = 0, , height = 0] = [], [, month = 0] = [], [, label = 0] = [], [, foot = 0] = []] = await boxes();
    // The worse of two overlaps: title over plan, and the crew label, 56 high, over the footer. At
    // first they are -105 (110 + 115 - 330) and -94 (850 + 56 - 1000). NaN holds the poll until
    // the longer title has been laid out.
    return height > 200 ? Math.max(top + height - month, label + 56 - foot) : NaN;
  };
  await eventually(overlap).toBeLessThan(12);
  await rewrite(editor, title.id, "Six months on one page");
  await eventually(boxes).toEqual(before);
});

it("breaks no word of a headline beside a picture in a style with wider letters", async () => {
  // The frame reaches to 1067 and so under the picture that begins at 900, which leaves the word
  // less width than its frame has.
  const title = text("headline-big", [104, 277, 963, 204], "Breakfast", { fontSize: 4.25 });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, image([900, 100, 900, 800])]));
  const wide = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  await editor.app.dispatch(["styles/apply-workspace-style", wide]);
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  // One line of letters sized 4.25 at 40 pixels a unit is 170. A broken word would need a second
  // line and a much taller frame.
  expect((await editor.box(title.id))?.[3]).toBe(170);
});

it("sets a single word smaller than a style has it rather than break it, and brings its size back, also after undo", async () => {
  const word = text("headline-big", [100, 300, 500, 115], "Breakfast");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [word]));
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  await editor.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  const [, , width = 0, height = 0] = (await editor.box(word.id)) ?? [];
  // The width must stay at 500, so the word can't be fitted by widening its frame. A height below
  // 250 leaves no place for a second line of such large letters.
  expect([width, height < 250]).toEqual([500, true]);
  // Checks the height on the way: 115 is what the word had when it was created. Any smaller size
  // left over from the large style would show here.
  const toLight = async () => {
    await editor.app.dispatch(["styles/apply", "light"]);
    await themeOf(editor).toMatchObject({ name: "Light" });
    expect((await editor.box(word.id))?.[3]).toBe(115);
  };
  await toLight();
  // Undo leads back into the large style with its smaller word, and leaving that state has to
  // restore the size just as it did the first time.
  await press(editor, "Control+z");
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  await toLight();
});

it("keeps all rows of a table above the slide's footer in a style with larger letters", async () => {
  const rows = Array.from({ length: 10 }, (_, row) => [`Row ${row}`, "Some words"]);
  const table = tableOf(rows, { sizes: { columns: [0.3, 0.3], rows: rows.map(() => 0.05) } });
  // Replaces the frame that the helper gave the table; block and row sizes are otherwise kept.
  const frame = { ...table.frame, yStart: 0.28, yEnd: 0.8 };
  const footer = text("paragraph", [200, 1000, 600, 52], "A footer");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [{ ...table, frame }, footer]));
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  await editor.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  const [, top = 0, , height = 0] = (await editor.box(table.id)) ?? [];
  // The table has to have grown with its letters, or ending above the footer at 1000 would be no
  // achievement.
  expect(height).toBeGreaterThan(600);
  expect(top + height).toBeLessThan(1000);
});

it("keeps a table with added rows and long words above the slide's footer in one style after the other", async () => {
  const title = text("headline-medium", [200, 126, 1100, 86], "Who does what");
  const rows = Array.from({ length: 5 }, (_, row) => [`Row ${row}`, "Some words"]);
  const sizes = { columns: [0.2, 0.5], rows: rows.map(() => 0.11) };
  const table = { ...tableOf(rows, { sizes }), frame: { xStart: 0.1, xEnd: 0.8, yStart: 0.315, yEnd: 0.865 } };
  const footer = text("small-text", [200, 1000, 600, 40], "A footer");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, table, footer]));
  // The room lies between 212, where the title ends as created (126 + 86), and 1000, where the
  // footer begins.
  const isInItsRoom = async () => {
    const [, top = 0, , height = 0] = (await editor.box(table.id)) ?? [];
    return top > 212 && top + height < 1000;
  };
  // Double-clicks into a cell of the last row to write in it; Tab from there goes on into a new
  // row. The words are inserted in one go and are long enough to wrap.
  const addRow = async () => {
    await editor.click(cell(editor, -1, 1), { count: 2 });
    await press(editor, "Tab");
    await editor.page.keyboard.insertText("A bench at each stop on line 9, and a lamp");
    await press(editor, "Escape", "Escape");
  };
  const workspaceStyles = await editor.app.sub("styles/workspace");
  // An empty id means that the name isn't one of the workspace's. The loop then takes it for the
  // id of a built-in style, as with "ocean" and "forest".
  const idOf = (name: string) => workspaceStyles?.find((style) => style.name === name)?.id ?? "";
  await addRow();
  for (const style of ["ocean", "Menu card", "forest", "Vesper by day"]) {
    const id = idOf(style);
    await editor.app.dispatch(id ? ["styles/apply-workspace-style", id] : ["styles/apply", style as StyleId]);
    // The style's name is compared along with the result, so that a failure tells which style it
    // was.
    expect([style, await isInItsRoom()]).toEqual([style, true]);
    // A further row in the middle of the series: the last style meets a table that has been fitted
    // several times and has grown since.
    if (style === "forest") await addRow();
  }
});

it("sets a table smaller where a long headline leaves too little room for its rows, and in its own size after that", async () => {
  const title = text("headline-big", [200, 60, 1100, 115], "Short");
  const rows = Array.from({ length: 7 }, (_, row) => [`Row ${row}`, "Some words"]);
  const sizes = { columns: [0.3, 0.3], rows: rows.map(() => 0.085) };
  const table = { ...tableOf(rows, { sizes }), frame: { xStart: 0.1, xEnd: 0.7, yStart: 0.2, yEnd: 0.795 } };
  const footer = text("paragraph", [200, 1000, 600, 52], "A footer");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, table, footer]));
  const endOf = async (id: BlockId) => {
    const [, top = 0, , height = 0] = (await editor.box(id)) ?? [];
    return top + height;
  };
  // The table's box before anything is typed, and the state it must come back to.
  const own = await editor.box(table.id);
  await writeIn(editor, title.id);
  await editor.page.keyboard.insertText(" words that go on and on until they need three lines");
  await eventually(() => endOf(title.id)).toBeGreaterThan(300);
  // The title's end is measured once, before the polling starts, so the table is held against a
  // fixed number. That is sound here because the wait above has seen the title grow past 300
  // already.
  await eventually(async () => (await editor.box(table.id))?.[1]).toBeGreaterThanOrEqual(await endOf(title.id));
  await eventually(() => endOf(table.id)).toBeLessThanOrEqual(1000);
  await press(editor, "Control+a");
  await editor.page.keyboard.insertText("Short");
  await eventually(() => editor.box(table.id)).toEqual(own);
  // The box alone could match by chance of rounding. The stored table must have no size of its own
  // either, so that it follows its style again.
  expect(await editor.app.sub("editor/block", table.id)).not.toHaveProperty("fontSize");
});

it("keeps what stands on a card on it in a style with wider letters, and brings it back", async () => {
  // The card reaches from 300 to 900. The words end at 852, which leaves 48 for heading and words
  // to grow into before they run off the card.
  const card = shape("rectangle", [200, 300, 560, 600]);
  const heading = text("headline-medium", [230, 680, 500, 62], "Gardeners pay us");
  const words = text("paragraph", [230, 750, 500, 102], "What the mushrooms leave is good");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [card, heading, words]));
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  const boxes = () => Promise.all([heading, words].map(({ id }) => editor.box(id)));
  const atFirst = await boxes();
  await editor.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  const [above, below] = (await boxes()).map((box) => box ?? [0, 0, 0, 0]);
  // Once above 100, the heading no longer has its single line of 62, and the words below it have
  // had to move.
  expect(above?.[3]).toBeGreaterThan(100);
  expect((below?.[1] ?? 0) + (below?.[3] ?? 0)).toBeLessThan(900);
  await editor.app.dispatch(["styles/apply", "light"]);
  await eventually(boxes).toEqual(atFirst);
});

it("keeps a row of labels above the footer, all of one size, in a style with larger letters, and brings it back", async () => {
  // Three columns 500 apart with a label and a small line under it. The small line ends at 942,
  // and the footer begins at 1010.
  const labels = ["The bathing pier at dawn", "The high path", "The tide bridge"].map((words, column) => [
    text("headline-small", [200 + column * 500, 840, 460, 51], words),
    text("small-text", [200 + column * 500, 900, 460, 42], "Lake Orra"),
  ]);
  const footer = text("small-text", [200, 1010, 600, 42], "A footer");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [...labels.flat(), footer]));
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  const boxes = () => Promise.all([...labels.flat(), footer].map(({ id }) => editor.box(id)));
  const atFirst = await boxes();
  await editor.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  const [, [, top = 0, , height = 0] = []] = await boxes();
  // The second box is the small line of the first column. Larger letters in the label above push
  // it towards the footer.
  expect(top + height).toBeLessThanOrEqual(1010);
  const sizes = labels.map(async ([label]) => (await editor.app.sub("editor/block", label?.id ?? "")) as TextBlock);
  // A set keeps equal values once, so a size of 1 means that the three labels agree. Labels of
  // which just the longest had been set smaller would give 2.
  expect(new Set((await Promise.all(sizes)).map(({ fontSize }) => fontSize)).size).toBe(1);
  await editor.app.dispatch(["styles/apply", "light"]);
  await eventually(boxes).toEqual(atFirst);
});

const LONG_HEADLINE = "We have built both halves before, and we know the cellars of this city";

/** A second line more in the headline would push the names over the footer. */
const fullSlide = (headline: string) => [
  text("headline-medium", [200, 110, 1400, 125], headline),
  ...[0, 1, 2].flatMap((column) => [
    image([200 + column * 480, 300, 440, 500]),
    text("paragraph", [200 + column * 480, 820, 440, 102], "Ran the heat network of a whole city"),
  ]),
  text("small-text", [200, 990, 600, 42], "A footer"),
];

/**
 * Chooses a workspace style and returns once the first slide has resolved to it, so boxes read
 * afterwards belong to the new style.
 */
async function toLargeLetters(editor: Editor, style = "Vesper by day"): Promise<void> {
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === style)?.id ?? "";
  await editor.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(editor).toMatchObject({ name: style });
}

it("sets a headline smaller whose new line in another style would push names over the footer, and brings its size back", async () => {
  const blocks = fullSlide(LONG_HEADLINE);
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  const boxes = () => Promise.all(blocks.map(({ id }) => editor.box(id)));
  const atFirst = await boxes();
  await toLargeLetters(editor);
  // The first column is enough to judge by: headline, picture and the text under it are the first
  // three blocks. An empty list stands in for a missing box.
  const [above = [], picture = [], name = []] = (await boxes()).map((box): readonly number[] => box ?? []);
  expect((above[1] ?? 0) + (above[3] ?? 0)).toBeLessThan(picture[1] ?? 0);
  // The text under the picture ends at 922 to begin with, 68 above the footer at 990. A headline
  // that wrapped once more would use that up.
  expect((name[1] ?? 0) + (name[3] ?? 0)).toBeLessThanOrEqual(990);
  await editor.app.dispatch(["styles/apply", "light"]);
  await eventually(boxes).toEqual(atFirst);
});

it("keeps a title smaller that one style has set smaller when another one has no room for it either", async () => {
  const title = text("headline-medium", [120, 110, 1680, 62], "Now, next, later");
  // Four cards 15 apart, the last ending at 965. That leaves 35 above the footer, less than
  // another line of the title needs.
  const cards = [460, 590, 720, 850].map((top) => shape("rectangle", [120, top, 540, 115]));
  const footer = text("small-text", [120, 1000, 800, 31], "Ferry tickets");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [title, ...cards, footer]));
  const words = "with all that has to be ready before the first commuter boards without paper and who looks";
  await rewrite(editor, title.id, `Now, next, later ${words}`);
  const boxes = () => Promise.all([title, ...cards].map(({ id }) => editor.box(id)));
  // Measured after the long words are in, so the reference is the layout that these words have in
  // the light style.
  const written = await boxes();
  // The second style follows the first directly. It meets a title that is already smaller than its
  // own style has it and must not take that for a reason to enlarge it.
  for (const style of ["Menu card", "Vesper by day"]) {
    await toLargeLetters(editor, style);
    const [, top = 0, , height = 0] = (await boxes()).at(-1) ?? [];
    expect(top + height).toBeLessThan(1000);
  }
  await editor.app.dispatch(["styles/apply", "light"]);
  await eventually(boxes).toEqual(written);
});

it("keeps amounts in their rows when a style is undone over a colleague's long words, and when these are, too", async () => {
  const title = text("headline-medium", [120, 110, 1680, 62], "Where each pound went");
  // Words and amount are centred on nearly the same line: 45 + 51 / 2 is 70.5 below the rule, 40 +
  // 62 / 2 is 71. The tolerance of 4 below builds on that.
  const rows = [340, 490, 640, 790].map((top) => [
    shape("rectangle", [920, top, 880, 2]),
    text("paragraph", [1000, top + 45, 400, 51], "Buying land", { verticalAlign: "center" }),
    text("headline-medium", [1410, top + 40, 390, 62], "46p", { verticalAlign: "center", textAlign: "right" }),
  ]);
  const blocks = [title, ...rows.flat()];
  const deck = await createDeck(ostrel, blocks);
  const [tomas, mira] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "mira")];
  const boxes = () => Promise.all(blocks.map(({ id }) => tomas.box(id)));
  const isInRows = async () => {
    // The title and the first row, in which the colleague writes, are left out by slice(4). From
    // there on, remainder 0 is a rule, 1 the words and 2 the amount, and it is the amounts that
    // are compared with the words before them.
    const middles = (await boxes()).slice(4).map(([, top = 0, , height = 0] = [0, 0, 0, 0]) => top + height / 2);
    return middles.every((middle, index) => index % 3 < 2 || Math.abs(middle - (middles[index - 1] ?? 0)) < 4);
  };
  const atFirst = await boxes();
  const large = (await tomas.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  await tomas.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(mira).toMatchObject({ name: "Vesper by day" });
  await mira.click(mira.block(title.id));
  // Duplicating the title gives the colleague a step of her own ahead of the typing, so there are
  // two steps to take back later.
  await press(mira, "Control+d", "Escape");
  await writeIn(mira, rows[0]?.[2]?.id ?? "");
  await mira.page.keyboard.type(" of each pound, which is more than we have spent in any year before", { delay: 20 });
  await press(mira, "Escape", "Escape");
  // Index 3 is the amount of the first row. In its narrow frame the added words wrap to more than
  // 200, and they have to have arrived here before the style is undone.
  await eventually(async () => (await boxes())[3]?.[3]).toBeGreaterThan(200);
  await press(tomas, "Control+z");
  await themeOf(mira).toMatchObject({ name: "Light" });
  await eventually(isInRows).toBe(true);
  // The first undo takes back the words, the second the duplicate. With the style gone as well,
  // the boxes must be those of the start.
  await press(mira, "Control+z", "Control+z");
  await eventually(boxes).toEqual(atFirst);
  await press(mira, "Control+Shift+z", "Control+Shift+z");
  await eventually(isInRows).toBe(true);
});

it("lays all as before when a style is undone and redone over a colleague's words", async () => {
  const blocks = fullSlide("We have built both halves before");
  const [headline] = blocks;
  const deck = await createDeck(ostrel, blocks);
  const [editor, other] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "jonas")];
  const boxes = () => Promise.all(blocks.map(({ id }) => editor.box(id)));
  await writeIn(other, headline?.id ?? "");
  await press(other, "Control+a", ...LONG_HEADLINE, "Escape", "Escape");
  // Waits for the end of the sentence. Keys arrive one after the other, and a box measured in
  // between would belong to half a headline.
  await eventually(() => editor.app.sub("editor/block", headline?.id ?? "")).toMatchObject({
    body: expect.stringContaining("this city"),
  });
  const atFirst = await boxes();
  await toLargeLetters(editor);
  const inLarge = await boxes();
  // The style must make a difference; otherwise the comparisons after undo and redo would pass
  // without anything having been moved.
  expect(inLarge).not.toEqual(atFirst);
  await press(editor, "Control+z");
  await eventually(boxes).toEqual(atFirst);
  await press(editor, "Control+Shift+z");
  // Redo has to give the same large layout to the number, not just one that is tidy too.
  await eventually(boxes).toEqual(inLarge);
});

it("keeps full rows apart in a style with larger letters, all of one size, and brings that back with short words", async () => {
  const rows = [120, 400, 680].map((top, row) => [
    shape("rectangle", [820, top, 980, 2]),
    text("headline-small", [930, top + 46, 870, 51], `Row ${row}`),
    text("paragraph", [930, top + 112, 870, 51], "Some words"),
  ]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, rows.flat()));
  // Writes without the keyboard, by row and by child: 1 is the row's name, 2 the words below it.
  // Child 0 is the rule and has no text.
  const write = (row: number, child: number, words: string) =>
    editor.app.dispatch([
      "editor/set-attributes",
      [rows[row]?.[child]?.id ?? ""],
      { body: sanitizeRichHtml(`<p>${words}</p>`) },
    ]);
  const isInOrder = async () => {
    const boxes = await Promise.all(rows.flat().map(({ id }) => editor.box(id)));
    const edges = boxes.flatMap(([, top = 0, , height = 0] = [0, 0, 0, 0]) => [top, top + height]);
    // Tops and bottoms in reading order, each at or below the one before, with 1 allowed for
    // rounding. The first row as created gives 120, 122, 166, 217, 232, 283, and then 400 for the
    // next rule. The 1065 at the end is the limit for the last bottom.
    return [...edges, 1065].every((edge, index) => edge >= (edges[index - 1] ?? 0) - 1);
  };
  // The different sizes found among the names. [undefined] means that the style decides for them
  // all, a single number that they were set smaller alike.
  const sizes = async () => {
    const names = await Promise.all(rows.map(([, name]) => editor.app.sub("editor/block", name?.id ?? "")));
    return [...new Set(names.map((name) => (name as TextBlock).fontSize))];
  };
  await write(
    0,
    1,
    "A large first line matters more than a clever one, and far more than the colour of the wall behind it",
  );
  await write(
    0,
    2,
    "Three of four visitors stopped when they could read it from two metres away, and most of them stayed.",
  );
  await write(1, 1, "Nobody turns back for a second panel in the same room");
  await write(1, 2, "We watched 212 people for a whole hour and counted one.");
  await eventually(isInOrder).toBe(true);
  expect(await sizes()).toEqual([undefined]);
  const large = (await editor.app.sub("styles/workspace"))?.find(({ name }) => name === "Vesper by day")?.id ?? "";
  await editor.app.dispatch(["styles/apply-workspace-style", large]);
  await themeOf(editor).toMatchObject({ name: "Vesper by day" });
  // Still in order, and one number for three names: the third is short and would have fitted, but
  // is set like its neighbours.
  expect([await isInOrder(), await sizes()]).toEqual([true, [expect.any(Number)]]);
  // One more word in a slide that is already fitted: the sizes have to be found anew without the
  // names drifting apart.
  await write(1, 1, "Nobody turns back for a second panel in the same room, ever");
  await eventually(isInOrder).toBe(true);
  expect(await sizes()).toEqual([expect.any(Number)]);
  await write(0, 1, "A large line");
  await write(0, 2, "Three of four stopped.");
  await write(1, 1, "Nobody turns back");
  // The large style is still on. Short words are enough to give the names the style's own size
  // again.
  await eventually(sizes).toEqual([undefined]);
  expect(await isInOrder()).toBe(true);
});

it("sets rows smaller alike when a longer text leaves no room for the last one", async () => {
  const rows = [400, 620, 840].map((top) => [
    text("headline-small", [960, top, 700, 51], "Two more vans"),
    text("paragraph", [960, top + 66, 700, 102], "They take us from eleven factories to forty, all within an hour"),
  ]);
  const headline = text("headline-medium", [104, 200, 1700, 95], "What it is for");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [headline, ...rows.flat()]));
  // Child 0 is a row's heading, child 1 its paragraph. Equal sizes fall together, so one entry
  // stands for three rows that agree.
  const sizesOf = async (child: number) => {
    const texts = await Promise.all(rows.map((row) => editor.app.sub("editor/block", row[child]?.id ?? "")));
    return [...new Set(texts.map((block) => (block as TextBlock).fontSize))];
  };
  // Eight times the sentence in the first row pushes the two below it. The last one ends at 1008
  // as it is, so little can be won by moving.
  await rewrite(editor, rows[0]?.[1]?.id as BlockId, "They take us from eleven factories to forty. ".repeat(8));
  await eventually(async () => (await sizesOf(1))[0]).toEqual(expect.any(Number));
  // The other rows' texts haven't changed, yet they get the same new size, and the headings do
  // too.
  expect([await sizesOf(0), await sizesOf(1)]).toEqual([[expect.any(Number)], [expect.any(Number)]]);
  await rewrite(editor, rows[0]?.[1]?.id as BlockId, "They take us to forty factories");
  await eventually(async () => [await sizesOf(0), await sizesOf(1)]).toEqual([[undefined], [undefined]]);
});

it("sets the words below a team's names in one size when a longer name leaves one of them less room", async () => {
  const team = [120, 550, 980].map((left) => [
    text("headline-small", [left, 740, 390, 56], "Finn Halloran"),
    text("paragraph", [left, 812, 390, 153], "Used to cool data centres in the far north of Norway"),
  ]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, team.flat()));
  // Row 1 is the words and row 0 the names. The sizes come back as a list by person, so that a
  // test can wait for a certain one.
  const sizes = async (row = 1) => {
    const words = await Promise.all(team.map((one) => editor.app.sub("editor/block", one[row]?.id ?? "")));
    return words.map((block) => (block as TextBlock).fontSize);
  };
  const name = "Alexandra Vandenberghe of Antwerp";
  await rewrite(editor, team[1]?.[0]?.id as BlockId, name);
  // Index 1 is the person with the longer name, whose words have less height left below it. They
  // are the first to need a smaller size; the others have to follow.
  await eventually(async () => (await sizes())[1]).toEqual(expect.any(Number));
  expect(new Set(await sizes()).size).toBe(1);
  // Rather all names get smaller, too, than the words below them so small that nobody can read them.
  await rewrite(editor, team[1]?.[0]?.id as BlockId, `${name}, who cools houses full of machines with the sea`);
  await eventually(async () => (await sizes(0))[0]).toEqual(expect.any(Number));
  for (const row of [0, 1]) expect(new Set(await sizes(row)).size).toBe(1);
  // Without a size of their own the words have the style's, which counts as 1 here and passes.
  expect((await sizes())[0] ?? 1).toBeGreaterThan(0.6);
  await rewrite(editor, team[1]?.[0]?.id as BlockId, "Yuna Park");
  for (const row of [0, 1]) await eventually(() => sizes(row)).toEqual([undefined, undefined, undefined]);
});

it("keeps texts apart that are pasted together into another style", async () => {
  const heading = text("headline-medium", [200, 300, 600, 62], "Open on Tuesdays");
  const below = text("paragraph", [200, 372, 600, 51], "Three have offered an evening");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [heading, below]));
  await editor.app.dispatch(["editor/select-all"]);
  await press(editor, "Control+c", "Delete");
  // The slide has to be empty before the style changes. Otherwise the texts would be restyled in
  // place and the paste would have nothing to fit.
  await eventually(() => editor.children()).toEqual([]);
  await openSwitcher(editor);
  await editor.page.getByTestId("style-switcher-style-item").filter({ hasText: "Dark" }).click();
  await themeOf(editor).toMatchObject({ name: "Dark" });
  await press(editor, "Escape");
  // A click on a bare spot of the slide, so that the paste goes to the slide and not into the
  // switcher.
  await editor.click([1000, 900]);
  await press(editor, "Control+v");
  await eventually(() => editor.children()).toHaveLength(2);
  const [upper, lower] = (await editor.children()).map(({ frame }) => frame);
  // A missing upper text gives Infinity, which no position reaches, so the check can't pass for
  // want of a block.
  expect(lower?.yStart).toBeGreaterThanOrEqual(upper?.yEnd ?? Infinity);
});

it("makes room on a slide that was away, or out of sight, when its style's letters have changed", async () => {
  const [first, title] = ["Three votes", "Where the money goes"].map((words) =>
    text("headline-medium", [200, 100, 900, 58], words),
  ) as [TextBlock, TextBlock];
  const below = text("paragraph", [200, 178, 900, 51], "Below");
  const deck = await createDeck(ostrel, [first], [title, below]);
  const [mira, tomas] = [await openEditor(ostrel, deck), await openEditor(ostrel, deck, "tomas")];
  const second = deck.slideIds[1] ?? "";
  // Changes the size in the deck's style for headlines of this kind, and so on both slides, though
  // the block named is on the first.
  const setLetters = (fontSize: number) =>
    mira.app.dispatch(["text-style/update-from-block", "headline-medium", { fontSize }, first, "test"]);
  const lettersAre = (fontSize: number) =>
    eventually(
      async () => (await tomas.app.sub("slide/resolved", second))?.theme.styles["headline-medium"].fontSize,
    ).toBe(fontSize);
  // Two conditions: the title is higher than the 58 it was created with, and the text below starts
  // where it ends or later. The first keeps an untouched slide from passing.
  const gap = async (editor: Editor) => {
    const boxes = await Promise.all([title, below].map((block) => editor.box(block.id)));
    const [[, top = 0, , height = 0] = [], [, next = 0] = []] = boxes;
    return height > 58 && next >= top + height;
  };
  await setLetters(1.2);
  await lettersAre(1.2);
  await tomas.app.dispatch(["editor/go-to-slide", second]);
  // The slide is deleted before the letters grow to 3, so it isn't there to be laid out. The undo
  // brings it back into a deck with larger letters, and it needs its room then.
  await tomas.app.dispatch(["slides/delete", [second]]);
  await eventually(() => mira.app.sub("document/slide-ids")).toHaveLength(1);
  await setLetters(3);
  // The first slide's headline, once taller than 100, shows that the larger letters have reached
  // this window. Undoing sooner would restore the slide into the old style.
  await eventually(async () => (await tomas.box(first.id))?.[3]).toBeGreaterThan(100);
  await press(tomas, "Control+z");
  await eventually(() => gap(tomas)).toBe(true);

  await setLetters(0.8);
  await lettersAre(0.8);
  await rewrite(tomas, title.id, "Where the money of the city goes, and who has asked for it this year");
  // Takes back the change to 0.8, so the letters are at 3 again. It happens in a window whose own
  // slide is the first, while the title on the second has become much longer in the meantime.
  await press(mira, "Escape", "Control+z");
  await lettersAre(3);
  await eventually(() => gap(tomas)).toBe(true);
});

it("makes a block's size that of its style, on all slides of a built-in theme", async () => {
  // The block's own size of 2 differs from its style, which is what the button clicked below
  // responds to.
  const block = text("paragraph", [200, 200, 900, 128], "Large", { fontSize: 2 });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block], []));
  await editor.click(editor.block(block.id));
  await editor.page.locator(".inline-editor").getByTestId("style-changed-button").click();
  await button(editor, "Update the style to match").click();
  await themeOf(editor, 1).toMatchObject({ styles: { paragraph: { fontSize: 2 } } });
  // The style now says 2 itself, so the block gives up its own value and will follow later changes
  // of the style.
  expect(await editor.app.sub("editor/block", block.id)).not.toHaveProperty("fontSize");
  await press(editor, "Control+z");
  // The built-in theme can't hold the change, so the deck got a style of its own. One undo must
  // return the second slide to "light" and remove that style again.
  await themeOf(editor, 1).toMatchObject({ id: "light" });
  expect(await editor.app.sub("styles/all")).toEqual([]);
});

it("an outline that is open in two windows keeps what is written in either, also without network", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const other = await openEditor(ostrel, editor.deck);
  // Locators, not contents: they are evaluated at each use and so show what either window has at
  // that moment.
  const [text, otherText] = [editor, other].map(({ page }) => page.locator("#outline-editor"));
  await button(editor, "Outline").click();
  await button(editor, "New outline").click();
  await editor.page.keyboard.type("Why the kettle\nIt whistles");
  await button(other, "Outline").click();
  await other.page.getByRole("button", { name: /^Why the kettle/ }).click();
  await press(other, "Control+End", "Enter");
  await other.page.keyboard.type("It boils");
  await eventually(() => text?.locator("h3").allTextContents()).toEqual(["Why the kettle", "It whistles", "It boils"]);

  // From here the second window writes a line and a title that it can't send, while the first goes
  // on writing in the same outline.
  await other.app.context.setOffline(true);
  await press(other, "Enter", "Tab");
  // So slowly that it is stored several times, and goes out in as many steps.
  await other.page.keyboard.type("At home", { delay: 150 });
  await other.page.getByLabel("Title of the outline").fill("Kettles");
  await button(other, "Back to all outlines").click();
  await press(editor, "Control+Home");
  await editor.page.keyboard.type("Or: ");
  // The words from the first window must be stored before the second comes back, so that the two
  // sets of changes really meet.
  await eventually(() => editor.app.state((db) => JSON.stringify(db.objects["user-vspace"]))).toContain("Or: ");
  await other.app.context.setOffline(false);
  // Both have to survive: "Or: " from the window that was online and "At home" from the one that
  // wasn't.
  await eventually(() => text?.locator("h3, p").allTextContents()).toEqual([
    "Or: Why the kettle",
    "It whistles",
    "It boils",
    "At home",
  ]);
  await other.page.getByRole("button", { name: "Options of Kettles" }).click();
  await other.page.getByText("Delete", { exact: true }).last().click();
  // Deleting and taking it back has to restore the text as well as the entry; the comparison with
  // the first window below shows it.
  await button(other, "Undo").last().click();
  await other.page.getByRole("button", { name: /^Kettles/ }).click();
  await eventually(() => otherText?.locator("h3, p").allTextContents()).toEqual(
    await text?.locator("h3, p").allTextContents(),
  );
});

it("keeps an outline, and turns it into a presentation", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { page, app } = editor;
  // Holds angle brackets, to see that they end up as text and not as markup, and is long enough to
  // make a headline of several lines.
  const why = "Why <now> is the time for trains that leave in the evening and are there in the morning";
  await button(editor, "Outline").click();
  await button(editor, "New outline").click();
  await page.locator("#outline-editor").waitFor();
  await page.getByLabel("Title of the outline").click();
  // The line break leaves the title field, and the typing continues in the outline itself.
  await page.keyboard.type("Talk\n");
  await press(editor, "Tab");
  await page.keyboard.type(`Night trains\n${why}\n`);
  await press(editor, "Tab");
  // Two points under the second headline; the empty line ends them, so "Thanks" becomes a headline
  // and with it a third slide.
  await page.keyboard.type("Sleep\nArrive\n\nThanks");
  await press(editor, "Escape");
  await page.reload();
  const elsewhere = await openEditor(ostrel, editor.deck);
  // Looks into a second window's store: the outline has to have got there by way of the backend,
  // though the first window was reloaded right after the typing.
  await eventually(() => elsewhere.app.state((db) => JSON.stringify(db.objects["user-vspace"]))).toContain("Thanks");
  await button(elsewhere, "Outline").click();
  await elsewhere.page.getByRole("button", { name: "Talk 3 slides" }).waitFor();
  await button(editor, "Outline").click();
  await page.getByRole("button", { name: /^Talk/ }).click();
  await page.locator("#outline-editor").waitFor();
  // Out of the text without pressing anything, and round to the last button.
  await press(editor, "Escape", "Space", "Shift+Tab", "Enter");
  await button(editor, "Dark").click();
  // A double click, as an impatient hand might give it. The title and exactly three slides have to
  // come out regardless.
  await button(editor, "Create presentation").dblclick();
  await eventually(() => app.sub("document/title")).toBe("Talk");
  await page.locator("#read-layer").getByText("Night trains").waitFor();
  const slides = (await app.sub("document/current"))?.slides;
  expect(slides).toMatchObject([
    { theme: { id: "dark" }, children: [{ body: "<p>Night trains</p>" }] },
    {
      children: [
        { body: `<p>${why.replace("<now>", "&lt;now&gt;")}</p>` },
        { body: "<ul><li><p>Sleep</p></li><li><p>Arrive</p></li></ul>" },
      ],
    },
    { children: [{ body: "<p>Thanks</p>" }] },
  ]);
  const [headline, points] = slides?.[1]?.children ?? [];
  // The points must begin below the end of the wrapped headline. If the headline were missing, 1,
  // the slide's lower edge, would be the bound.
  expect(points?.frame.yStart).toBeGreaterThan(headline?.frame.yEnd ?? 1);
  expect(app.errors).toEqual([]);
});

it("keeps words readable that lie on a card, though their frame reaches far beyond it", async () => {
  const card = shape("rectangle", [100, 300, 400, 400]);
  // The frame runs from 140 to 1340 and the card ends at 500, so less than a third of the frame is
  // over the card. The two short words themselves fit on it, and that has to decide.
  const words = text("paragraph", [140, 420, 1200, 52], "New boats");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [card, words]));
  // Reads the colour as the browser computes it, which covers both a colour of the block's own and
  // one taken from the style.
  const color = () =>
    editor
      .block(words.id)
      .locator("p")
      .evaluate((line) => getComputedStyle(line).color);
  const before = await color();
  await editor.app.dispatch(["styles/apply", "mono"]);
  await eventually(color).toBe("rgb(255, 255, 254)");
  await editor.app.dispatch(["styles/apply", "light"]);
  await eventually(color).toBe(before);
});
