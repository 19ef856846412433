/*
 * Checks the design panel and the bar above the canvas in a real browser: what their controls
 * show, what they store and when, and how they share keys and room with the slide. Each test makes
 * its own deck, works the controls by their accessible names or test ids, and then asks the app
 * for the stored block or slide, or measures what is drawn. `type` enters a value with Enter,
 * while tests that care about leaving a field fill it directly. The count of undo steps tells a
 * change that was stored from one that was only shown or refused.
 */
import type { ResolvedBlock } from "model/types";
import { image, shape, text } from "playground/stories/slides/samples";
import sharp from "sharp";
import { everyKind } from "tests/editor/panel-blocks";
import { createDeck, type Editor, meet, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { workspace } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

const panelOf = ({ page }: Editor) => page.getByTestId("design-panel");
/**
 * Exact, so that a short name such as "X" or "Link" can't match a longer one that contains it.
 */
const field = (editor: Editor, name: string) => panelOf(editor).getByRole("textbox", { name, exact: true });
/**
 * Reads from the window it is given, so the same question can be put to the colleague's copy.
 */
const blockOf = (editor: Editor, { id }: ResolvedBlock) => editor.app.sub("editor/block", id);

async function type(editor: Editor, name: string, value: string): Promise<void> {
  await field(editor, name).fill(value);
  await field(editor, name).press("Enter");
}

it("shows a held slider to the others, stores it on release, and gives it up on Escape", async () => {
  const box = shape("rectangle", [600, 400, 300, 200]);
  const deck = await createDeck(ostrel, [box]);
  const [mira, tomas] = await Promise.all([openEditor(ostrel, deck), openEditor(ostrel, deck, "tomas")]);
  // Takes the opacity as it is drawn in the other window, which can change before anything is
  // stored.
  const seenByTomas = () => tomas.block(box.id).evaluate((block) => getComputedStyle(block).opacity);
  const untouched = await seenByTomas();
  await mira.click(mira.block(box.id));
  await meet(mira, tomas);
  const slider = panelOf(mira).getByRole("slider", { name: "Opacity", exact: true });
  // Presses at 120 and moves to 40 without letting go, then waits until the other window has the
  // new opacity. No undo step may exist yet; the caller decides how the hold ends.
  async function hold(): Promise<void> {
    await slider.hover({ position: { x: 120, y: 10 } });
    await mira.page.mouse.down();
    await slider.hover({ position: { x: 40, y: 10 } });
    await eventually(seenByTomas).not.toBe(untouched);
    expect(await mira.undoSteps()).toBe(0);
  }

  await hold();
  // Escape comes while the button is still down, so the release after it has nothing to store. The
  // Escape must not clear the selection either.
  await mira.page.keyboard.press("Escape");
  await mira.page.mouse.up();
  await eventually(seenByTomas).toBe(untouched);
  expect([await mira.undoSteps(), await mira.selected()]).toEqual([0, [box.id]]);

  await hold();
  await mira.page.mouse.up();
  await eventually(() => mira.undoSteps()).toBe(1);
  // One decimal allows less than 0.05 to either side, since the exact value depends on the pixel
  // under the pointer.
  await eventually(() => blockOf(tomas, box)).toMatchObject({ opacity: expect.closeTo(0.22, 1) });
});

it("keeps a button of the bar under the pointer when the press makes the bar longer", async () => {
  const words = text("headline-medium", [500, 500, 900, 130], "Words");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [words], []));
  await editor.click(editor.block(words.id));
  const bold = editor.page.locator(".inline-editor").getByRole("button", { name: "Bold" });
  const { x = 0, y = 0 } = (await bold.boundingBox()) ?? {};
  // A click by coordinates leaves the pointer on the button. The press adds a further button to
  // the bar, yet Bold must stay where it is until the pointer has left; then it may move.
  await editor.page.mouse.click(x + 5, y + 5);
  await editor.page.locator(".inline-editor").getByTestId("style-changed-button").waitFor();
  expect(await bold.boundingBox()).toMatchObject({ x, y });
  await editor.page.mouse.move(0, 0);
  await eventually(() => bold.boundingBox()).not.toMatchObject({ x });
});

it("leaves the fields of blocks that differ empty, and stores what was typed for those it was typed for", async () => {
  const [one, two] = [
    shape("star", [100, 300, 200, 200], { opacity: 0.5 }),
    shape("star", [500, 300, 200, 200], { border: true }),
  ];
  const editor = await openEditor(ostrel, await createDeck(ostrel, [one, two]));
  await editor.click(editor.block(one.id));
  await editor.click(editor.block(two.id), { keys: ["Shift"] });
  // The two stars share only their Y of 300. X is 100 and 500, and the opacity is set on one
  // alone, so both of those fields are empty.
  await eventually(() => Promise.all(["X", "Y", "Opacity"].map((name) => field(editor, name).inputValue()))).toEqual([
    "",
    "300",
    "",
  ]);
  // Enter in a field left empty by differing values must store nothing, or both stars would land
  // on the same X. What isn't a number is dropped too, and the field shows 300 again.
  await field(editor, "X").press("Enter");
  await type(editor, "Y", "far");
  expect([await editor.undoSteps(), await field(editor, "Y").inputValue()]).toEqual([0, "300"]);

  // `uncheck` does nothing to a switch that is off, so this relies on the switch being on when
  // only one of the two has a border.
  await panelOf(editor).getByRole("switch", { name: "Border" }).uncheck();
  await eventually(() => blockOf(editor, two)).not.toHaveProperty("border");

  // Clicks an empty place to clear the selection, so that the next click selects the first star
  // alone.
  await editor.click([1500, 900]);
  await editor.click(editor.block(one.id));
  // There is no Enter here. The click on the other star ends the typing while the selection
  // changes, and 333 must go to the star it was typed for, leaving the other at 200.
  await field(editor, "Width").fill("333");
  await editor.click(editor.block(two.id));
  await eventually(async () => [(await editor.box(one.id))?.[2], (await editor.box(two.id))?.[2]]).toEqual([333, 200]);
});

it("links to a slide by its number, and says what is wrong with an address that leads nowhere", async () => {
  const box = shape("rectangle", [600, 400, 300, 200]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [box], []));
  await editor.click(editor.block(box.id));
  await type(editor, "Link", "2");
  await eventually(() => field(editor, "Link").inputValue()).toBe("# 2");
  // The field must understand what it shows itself. "# 2" names the same slide as before, so it
  // adds no undo step.
  await type(editor, "Link", "# 2");
  // A refused address brings up an alert and leaves the stored link alone, which is why the
  // slide's id and the single undo step are checked after it.
  await type(editor, "Link", "javascript:alert(1)");
  await panelOf(editor).getByRole("alert").waitFor();
  expect(await blockOf(editor, box)).toMatchObject({ link: { slideId: editor.deck.slideIds[1] } });
  expect(await editor.undoSteps()).toBe(1);
  await panelOf(editor).getByRole("button", { name: "Remove the link" }).click();
  await eventually(() => blockOf(editor, box)).not.toHaveProperty("link");
});

it("keeps the keys that work its controls from the slide, and gives written text its own size", async () => {
  const words = text("paragraph", [400, 400, 600, 52], "Night trains");
  const editor = await openEditor(ostrel, await createDeck(ostrel, [words]));
  const { keyboard } = editor.page;
  await editor.click(editor.block(words.id));
  await panelOf(editor).getByRole("radio", { name: "Left" }).focus();
  // On the slide an arrow would move the block; in the radio group it goes from Left to the
  // centre. The x of 400 and the missing editing block show that neither this key nor Enter or
  // Space got through.
  await keyboard.press("ArrowRight");
  await panelOf(editor).getByRole("button", { name: "More text options" }).press("Enter");
  await panelOf(editor).getByRole("switch", { name: "Upper case" }).press("Space");
  await eventually(() => blockOf(editor, words)).toMatchObject({ textAlign: "center", textTransform: "uppercase" });
  expect([(await editor.box(words.id))?.[0], await editor.app.sub("editor/editing-block")]).toEqual([400, undefined]);

  await editor.click(editor.block(words.id), { count: 2 });
  await editor.page.getByTestId("text-toolbar").waitFor();
  await keyboard.press("End");
  // Selects the last letter of "trains", so the size should go round that "s" in the body and not
  // onto the whole block.
  await keyboard.press("Shift+ArrowLeft");
  await type(editor, "Font size", "64");
  await eventually(() => blockOf(editor, words)).toMatchObject({ body: expect.stringMatching(/font-size[^>]*>s</) });
  expect(await blockOf(editor, words)).not.toHaveProperty("fontSize");

  // A click opens the list of sizes too, which then closes with the field.
  await field(editor, "Font size").click();
  await keyboard.type("72");
  await keyboard.press("Enter");
  await editor.page.locator(".popover").waitFor({ state: "detached" });
  // The keys go back to the text once the size is entered, with the "s" still selected. What is
  // typed replaces it and takes over its size.
  await keyboard.type("s at dawn");
  await eventually(() => blockOf(editor, words)).toMatchObject({
    body: expect.stringMatching(/font-size[^>]*>s at dawn</),
  });
});

it("crops by the bar, turns a gradient, and takes the background image out again", async () => {
  const photo = image([600, 400, 400, 300], { url: everyKind().photo.url, imageRatio: 1 });
  const editor = await openEditor(ostrel, await createDeck(ostrel, [photo]));
  const { page } = editor;
  const slide = () => editor.app.sub("editor/current-slide");
  await page.getByTestId("inspector-background-option-btn").click();
  await page.getByRole("option", { name: "Gradient" }).click();
  await page.getByRole("slider", { name: "Angle" }).click({ position: { x: 12, y: 22 } });
  // A precision of -1.5 allows about 16 degrees to either side, as a click on the dial can't hit
  // the angle exactly.
  await eventually(async () => (await slide())?.backgroundGradient?.angle).toBeCloseTo(180, -1.5);
  await page.getByTestId("inspector-reset-background-btn").click();
  await eventually(slide).not.toHaveProperty("backgroundGradient");

  await editor.click(editor.block(photo.id));
  await page.getByTestId("inline-editor-crop-image-btn").click();
  await page.getByRole("slider", { name: "Zoom" }).click();
  // A click on a slider lands in its middle, which gives a scale near 3; a precision of 0 accepts
  // anything less than 0.5 away.
  await eventually(() => blockOf(editor, photo)).toMatchObject({ scale: expect.closeTo(3, 0) });
  await page.getByTestId("crop-inline-editor-done-button").click();
  // Four edits so far: the gradient, its angle, the reset and the crop. The zoom and the closing
  // button together count as one.
  expect([await editor.undoSteps(), await editor.app.sub("canvas/mode")]).toEqual([4, "idle"]);

  await page.getByRole("switch", { name: "Use as background" }).click();
  await eventually(async () => (await slide())?.backgroundImage).toBe(photo.id);
  // The slide's own bar, where the background image is found, needs an empty selection.
  await editor.app.dispatch(["editor/clear-selection"]);
  await page.getByTestId("inline-editor-background-image").click();
  await page.getByTestId("inline-editor-background-image-edit").click();
  await page.getByRole("button", { name: "Back to the slide" }).click();
  await panelOf(editor).getByRole("button", { name: "Remove" }).click();
  // The background is a block of the slide that the slide refers to by id, so removing it must
  // leave no child behind.
  await eventually(() => editor.children()).toEqual([]);
  expect(editor.app.errors).toEqual([]);
});

it("sets status and assignee from the side bar, and opens a presentation with the panel it was left with", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { page, app } = editor;
  // The word under the two buttons lies behind what the first one takes.
  await page.getByText("Workflow", { exact: true }).click({ force: true });
  await page.getByRole("option", { name: "Done" }).click();
  await page.getByRole("button", { name: "Status: Done" }).waitFor();
  await page.getByTestId("assignee-panel-toggle").click();
  await page.getByPlaceholder("Search people").fill("tom");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: /^Assigned to Tom/ }).waitFor();

  // Closes the panel in this presentation. It has to stay closed after a reload, while another
  // presentation opens with its panel showing.
  await page.keyboard.press("ControlOrMeta+.");
  await panelOf(editor).waitFor({ state: "detached" });
  await page.reload();
  await app.ready();
  expect(await app.sub("option-panels/open-panel")).toBeUndefined();
  await app.navigate((await createDeck(ostrel, [])).route);
  await panelOf(editor).waitFor();

  // Too low a window folds the bar of options up, and giving the height back must unfold it.
  await page.setViewportSize({ width: 1400, height: 270 });
  await page.locator(".option-bar .collapsed").waitFor();
  await page.setViewportSize({ width: 1400, height: 840 });
  await page.locator(".option-bar .collapsed").waitFor({ state: "detached" });

  // The panel leaves less room than the slide's bar would take in one row.
  await page.setViewportSize({ width: 760, height: 840 });
  // A click only succeeds on a button that can be seen and isn't covered, so this also shows that
  // the last one is within reach in a narrow window. It closes the panel.
  await page.getByTestId("slide-inline-editor").getByRole("button").last().click();
  await panelOf(editor).waitFor({ state: "detached" });
});

it("draws a slide as before when other pages and dialogs have brought their styles", async () => {
  const { text, shape, line, table, chart } = everyKind();
  const deck = await createDeck(ostrel, [text, shape, line, table, chart]);
  const { app, page } = await openEditor(ostrel, deck);
  // Makes one line of text for each element, with its tag, classes, place, colours and font size,
  // so that a failure shows which element changed and how. Places are rounded, so differences of a
  // fraction of a pixel don't count.
  const drawn = () =>
    page.locator("#read-layer .slide *").evaluateAll((elements) =>
      elements.map((element) => {
        const { x, y, width, height } = element.getBoundingClientRect();
        const { color, fill, backgroundColor, fontSize } = getComputedStyle(element);
        const place = [x, y, width, height].map(Math.round);
        return [
          element.tagName,
          element.getAttribute("class"),
          ...place,
          color,
          fill,
          backgroundColor,
          fontSize,
        ].join();
      }),
    );
  await page.locator("#read-layer .chart-bar").first().waitFor();
  // The table in which one can write comes a moment after the plain one.
  await page.locator("#read-layer .editable-table").waitFor();
  const before = await drawn();

  await page.getByTestId("presentation-views-open-modal-btn").click();
  await page.getByTestId("presentation-analytics-modal-container").waitFor();
  await page.keyboard.press("Escape");
  const params = { workspaceId: workspace[1] };
  // The pages are visited in the same window, and the route of the deck then leads back to the
  // slide that was recorded.
  for (const name of ["template-picker", "workspace-editors", "workspace-settings", "generate"] as const) {
    await app.navigate({ name, params });
  }
  await app.navigate({ name: "library", params: { ...params, libraryFolderKey: "images" } });
  await app.navigate({ name: "player", params: { ...params, documentId: deck.documentId } });
  await app.navigate(deck.route);
  await page.locator("#read-layer .chart-bar").first().waitFor();
  // Polled, because the writable table again replaces the plain one a moment later.
  await eventually(drawn).toEqual(before);
});

it("shows no line of the slide's colour below what reaches its lower edge", async () => {
  // The black shape ends at 800 + 280 = 1080, the lower edge of the slide. With the dark scheme
  // around it, any light pixel there belongs to the slide.
  const deck = await createDeck(ostrel, [
    shape("rectangle", [0, 800, 1920, 280], { fillColor: { r: 0, g: 0, b: 0, a: 1 } }),
  ]);
  const { page } = await openEditor(ostrel, deck, "mira", {
    colorScheme: "dark",
    viewport: { width: 1440, height: 900 },
  });
  const { x = 0, y = 0, width = 0, height = 0 } = (await page.getByTestId("current-slide").boundingBox()) ?? {};
  // The fault could only appear where the slide ends within a pixel, so the test insists that this
  // window size gives such a height.
  expect(height % 1).toBeGreaterThan(0);
  // A strip one pixel wide and six high across the edge: if the slide ends at 700.4, it covers the
  // rows 697 to 702.
  const clip = { x: Math.round(x + width / 8), y: Math.floor(y + height) - 3, width: 1, height: 6 };
  // The largest red value in the strip, from 0 to 255. One light row is enough to raise it.
  const brightest = async () => (await sharp(await page.screenshot({ clip })).stats()).channels[0]?.max;
  await eventually(brightest).toBeLessThan(80);
});

it("opens the panel of blocks that name what doesn't exist, as other people's files do", async () => {
  // `never` fits a field of any type, so the compiler lets the unknown name through everywhere
  // below.
  const unknown = "unknown" as never;
  const words = text(unknown, [200, 200, 400, 48], "Night trains");
  // Each key is the title that the panel must show for the block. One with an unknown type is
  // simply called Block. The chart comes last on purpose: it is still selected after the loop,
  // when the message about unreadable content is awaited.
  const drawn: Record<string, ResolvedBlock> = {
    Text: words,
    Shape: shape("marker-line", [200, 400, 300, 8], { markerEnd: unknown, strokeStyle: unknown }),
    Table: { ...everyKind().table, headerPosition: unknown, sizes: unknown },
    Block: { ...everyKind().embed, type: unknown },
    Chart: { ...everyKind().chart, colors: unknown },
  };
  const editor = await openEditor(ostrel, await createDeck(ostrel, Object.values(drawn)));
  for (const [title, { id }] of Object.entries(drawn)) {
    await editor.app.dispatch(["editor/select", { blocks: [id], groups: [] }]);
    await editor.page.getByTestId("inspector-panel-header").getByText(title, { exact: true }).waitFor();
  }
  await panelOf(editor).getByText("This block holds something that can’t be read").waitFor();
  await editor.click(editor.block(words.id));
  await field(editor, "Font size").waitFor();
  // The unknown text style is read as a paragraph, so the font size has something to show.
  expect(await blockOf(editor, words)).toMatchObject({ textStyle: "paragraph" });
});
