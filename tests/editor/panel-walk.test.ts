// Uses every control that a selection is offered, whatever they are: none may be dead, and each is one undo step.
import type { SlideChild } from "app/editor/operations/edit";
import { group, html, shape, text } from "playground/stories/slides/samples";
import type { Locator } from "playwright-core";
import { everyKind } from "tests/editor/panel-blocks";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { eventually, PATIENCE_MS, setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

const PATIENT = { timeout: PATIENCE_MS, interval: 20 };
/**
 * What is already checked is passed over, since choosing it again would change nothing and leave
 * no undo step to count.
 */
const CONTROLS = ":is(input, button, [role=slider]):enabled:not([aria-disabled=true], [aria-checked=true])";
/** These open, close or step something else. */
const NO_EDIT =
  ".accordion-item, .editable-drop-down-button, .clip-panel-action, [data-test-id=inline-editor-clip-record], [data-test-id=design-panel-toggle], [data-test-id*=replace], [data-test-id*=crop], [data-test-id*=presentation-styles], [aria-label^='Add a'], [data-test-id=inline-editor-background-image], [data-test-id$=edit-chart-data], [data-test-id=toggle-chart-edit-mode-button], [data-test-id^=expand-chart-section], [data-test-id=inline-editor-chart-options]";
/** What they store shows when the slide is presented, or when the block is next changed. */
const UNSEEN =
  /^(Keep proportions|Loop|Muted|Play automatically|Playback|Link|Shrink text|Zoom|Remove background|Width follows|Lock position|Unlock|Vertical alignment)/;

/**
 * Looked up by the name of the control; a text field that isn't listed gets "23". A value must
 * differ from what the block has, or nothing would be stored.
 */
const TYPED: Readonly<Record<string, string>> = {
  Link: "example.org",
  "Letter spacing": "0.3",
  "Line height": "2",
  "Paragraph spacing": "1",
  "Inner space": "1",
};

/**
 * Takes the first choice that isn't the present one, for the same reason: an unchanged value makes
 * no undo step. Swatches, options and radios go before plain items, which are used only when there
 * are none of those.
 */
async function chooseInPopover({ page }: Editor): Promise<void> {
  const popover = page.locator(".popover").last();
  const others = ".color-swatch[aria-pressed=false], [role=option]:not(.highlight), [role=radio]:not(.selected)";
  // Waits for either sort, because the count that decides between them is read at once and doesn't
  // wait.
  await popover.locator(`:is(${others}, .popover-item)`).first().waitFor();
  await ((await popover.locator(others).count())
    ? popover.locator(others)
    : popover.locator(".popover-item:not(.highlight)")
  )
    .first()
    .click();
  // Some popovers stay open after a choice. A click at the top edge of the window closes them, so
  // that they don't cover the next control.
  if (await page.locator(".popover").count()) await page.mouse.click(700, 2);
}

async function use(editor: Editor, control: Locator, name: string): Promise<void> {
  // Gives the type of an input, such as "range" or "text", "menu" for anything else that opens a
  // popup, and otherwise false, which leads to a plain click.
  const kind = await control.evaluate((element) =>
    element.matches("input") ? (element as HTMLInputElement).type : element.hasAttribute("aria-haspopup") && "menu",
  );
  if (kind === "range") {
    // End takes a slider to its maximum. One that is there already wouldn't move, so it goes a
    // step to the left instead.
    const atEnd = await control.evaluate((slider: HTMLInputElement) => slider.value === slider.max);
    await control.press(atEnd ? "ArrowLeft" : "End");
  } else if (kind === "text") {
    await control.fill(TYPED[name] ?? "23");
    await control.press("Enter");
  } else {
    await control.click();
    if (kind === "menu") await chooseInPopover(editor);
  }
}

/**
 * The label for screen readers comes first, then the text of the label around it, then its own
 * text. An empty result is kept, and `walk` fails on it.
 */
const nameOf = (control: Locator) =>
  control.evaluate((element) => (element.ariaLabel ?? (element.closest("label") ?? element).textContent ?? "").trim());

/** The names of the controls that were used. Some of those `offered` come once a picture's file is read. */
async function walk(editor: Editor, selected: readonly SlideChild[], offered: readonly string[]): Promise<string[]> {
  const { app, page } = editor;
  // The selection is set with blocks and groups in separate lists, so the children are sorted by
  // kind.
  const idsOf = (kind: string) => selected.filter((child) => child.kind === kind).map(({ id }) => id);
  const select = () => app.dispatch(["editor/select", { blocks: idsOf("block"), groups: idsOf("group") }]);
  const stored = () => app.sub("editor/current-slide");
  const drawn = () => page.locator("#read-layer").innerHTML();
  // A locator looks the page up anew at each use, so `nth(index)` always refers to the controls as
  // they are now, not as they were at the start.
  const controls = page.locator(`:is(.option-panel-body, .inline-editor) ${CONTROLS}:not(${NO_EDIT}):visible`);
  const before = await stored();
  const names: string[] = [];
  await select();
  // Order and further controls don't matter here, only that each offered name is there. Without
  // this wait the loop could end before late controls had come.
  await eventually(async () => Promise.all((await controls.all()).map(nameOf))).toEqual(
    expect.arrayContaining([...offered]),
  );
  // The index only works because each round ends with the slide and the selection as they began.
  // The count is read again every time, so controls that turn up during the walk are used too.
  for (let index = 0; index < (await controls.count()); index++) {
    const name = await nameOf(controls.nth(index));
    // Read before the control is used, for the comparison on the canvas below.
    const picture = await drawn();
    expect(name, `the name of control ${index}`).not.toBe("");
    await use(editor, controls.nth(index), name);
    // Each round starts with no undo steps. A control that stored its change in two would miss
    // this count, or one undo would not bring back `before`.
    await expect.poll(() => editor.undoSteps(), { message: name, ...PATIENT }).toBe(1);
    // An undo step alone proves little: the slide must really differ from what it was.
    expect(await stored(), name).not.toEqual(before);
    if (!UNSEEN.test(name))
      await expect.poll(drawn, { message: `${name}, on the canvas`, ...PATIENT }).not.toBe(picture);
    await page.mouse.move(700, 2);
    await page.keyboard.press("ControlOrMeta+z");
    await expect.poll(stored, { message: `${name}, undone`, ...PATIENT }).toEqual(before);
    // Using a control or undoing it may have changed the selection, for instance after Ungroup,
    // and the next index needs the same list of controls.
    await select();
    names.push(name);
  }
  return names;
}

/** Something lies under and over all that is walked, so that it can go to the back and to the front. */
async function openWith(children: readonly SlideChild[]): Promise<Editor> {
  const deck = await createDeck(ostrel, [
    shape("star", [0, 1000, 40, 40]),
    ...children,
    shape("star", [1880, 1000, 40, 40]),
  ]);
  const editor = await openEditor(ostrel, deck, "mira", { viewport: { width: 1400, height: 1000 } });
  // Answers the address typed into links within the browser, so that the walk doesn't depend on
  // the network.
  await editor.app.context.route("https://example.org/**", (route) => route.fulfill({ body: "" }));
  // Only visible controls are walked, so this section has to be open for its own to be included.
  await editor.app.dispatch(["design-panel/set-open", "more-text-options", true]);
  return editor;
}

/**
 * Made once, because the same objects, with the same ids, go into the deck and into the selection.
 */
const kinds = everyKind();
/**
 * Places are counted from the corner of the group: the text ends at 240 + 300 = 540, which is the
 * group's width, and the ellipse gives its height of 200.
 */
const members = [
  shape("ellipse", [0, 0, 200, 200], { body: html("Beds") }),
  text("paragraph", [240, 0, 300, 48], "Member"),
];
const grouped = group([600, 500, 540, 200], members);
const locked = { ...kinds.photo, lock: { type: "position" } } as const;

// Each row holds a title, what lies on the slide, what is selected of it, the names that must be
// offered and the names that must not turn up. Where the third is undefined, everything in the
// second is selected; for the slide that is nothing at all, which brings up the slide's own panel.
it.each<[string, readonly SlideChild[], readonly SlideChild[] | undefined, readonly string[], readonly string[]]>([
  ["the slide", [], undefined, ["Background colour", "Slide number"], ["Opacity"]],
  ["a text", [kinds.text], undefined, ["Font size", "Bold", "Upper case", "Opacity"], ["Height"]],
  ["a shape", [kinds.shape], undefined, ["Corners", "Border width", "Link", "Keep proportions"], []],
  ["a line", [kinds.line], undefined, ["Thickness", "Dotted", "End of the line: None"], ["Rotation"]],
  ["a photo", [kinds.photo], undefined, ["Noir", "Blur", "Colour overlay", "Use as background"], []],
  ["a vector image", [kinds.drawing], undefined, ["Image colour: Mixed"], ["Noir"]],
  ["a video", [kinds.video], undefined, ["Loop", "Playback", "Corners"], ["Keep proportions"]],
  ["a recording", [kinds.clip], undefined, ["Circle", "Corners"], []],
  ["a table", [kinds.table], undefined, ["Columns", "Stripes", "Inner space"], ["Rotation"]],
  ["a chart", [{ ...kinds.chart, colors: [{ r: 200, g: 0, b: 0, a: 1 }] }], undefined, ["Opacity"], []],
  ["an embed", [kinds.embed], undefined, ["Link", "Zoom"], []],
  ["a text and a shape", [kinds.text, kinds.shape], undefined, ["Font size", "Group"], ["Link", "Corners", "Tidy up"]],
  ["a locked photo", [locked], undefined, ["Unlock", "Noir"], ["X", "Width", "Use as background"]],
  ["a member of a group", [grouped], members.slice(0, 1), ["Border", "Opacity"], ["X", "To front"]],
  ["a group and a block", [grouped, kinds.line], undefined, ["X", "Ungroup", "To front"], ["Width", "Opacity"]],
])("changes %s with each of its controls, in one undo step", async (_, children, selected, offered, withheld) => {
  const editor = await openWith(children);
  const names = await walk(editor, selected ?? children, offered);
  // Comparing a list with an empty one, rather than counting, makes a failure show which withheld
  // controls were there.
  expect(names.filter((name) => withheld.includes(name))).toEqual([]);
  await eventually(() => editor.app.errors).toEqual([]);
});
