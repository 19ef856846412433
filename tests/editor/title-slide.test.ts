/*
 * Builds a finished cover slide in a browser, starting from a slide without blocks, and compares
 * the editor's state with the wanted slide at the end. Three helpers nested in the test drive the
 * page: one fills number fields, one picks a colour, and one adds a text and calls the other two.
 * They name no block, so a shape or text has to be finished while it is still selected, before the
 * next one is added.
 */
import { toRgb } from "lib/color";
import { createDeck, openEditor } from "tests/editor/support";
import { restingBox } from "tests/kit/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

it("makes the cover of Platform nine from an empty slide, by the controls alone", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { page } = editor;
  const panel = page.getByTestId("design-panel");

  // Fields are filled in the order the object lists them, with Enter after each value, before the
  // next field is touched.
  async function type(values: Readonly<Record<string, number>>): Promise<void> {
    for (const [name, value] of Object.entries(values)) {
      const field = panel.getByRole("textbox", { name, exact: true });
      await field.fill(String(value));
      await field.press("Enter");
    }
  }
  // The click on the panel's header, after Tab has left the hex field, closes the popover. Waiting
  // until it is detached keeps it from covering the control that the next step clicks.
  async function paint(picker: string, hex: string): Promise<void> {
    await panel.getByTestId(`color-picker:${picker}`).click();
    await page.locator(".color-swatch.add").click();
    await page.locator(".color-selector input").first().fill(hex);
    await page.keyboard.press("Tab");
    await page.getByTestId("inspector-panel-header").click({ position: { x: 120, y: 4 } });
    await page.locator(".popover").first().waitFor({ state: "detached" });
  }
  async function write(words: string, hex: string, weight: RegExp, values: Record<string, number>): Promise<void> {
    await page.getByTestId("title-bar-add-text-btn").click();
    await page.getByTestId("title-bar-popover-text-item").getByText("Normal text").click();
    await page.getByTestId("text-toolbar").waitFor();
    // Selects the words a new text comes with, so that typing replaces them.
    await page.keyboard.press("ControlOrMeta+a");
    await page.keyboard.type(words);
    await page.keyboard.press("Escape");
    await page.getByTestId("inline-editor-text-type").waitFor();
    await panel.getByTestId("inspector-text-family-btn").click();
    const search = page.locator(".font-picker-search-input");
    const top = async () => (await restingBox(search)).top;
    const before = await top();
    await search.fill("Manrope");
    await page.getByRole("option", { name: "Manrope" }).first().waitFor();
    // A precision of -1 allows a difference below 5 px, so the search field may shift slightly but
    // not jump when the list of fonts shrinks beneath it.
    expect(await top(), "the field stays under one's hands").toBeCloseTo(before, -1);
    await page.getByRole("option", { name: "Manrope" }).first().click();
    await eventually(() => panel.getByTestId("inspector-text-family-btn").innerText()).toBe("Manrope");
    await panel.getByTestId("inspector-font-style-picker").click();
    await page.getByRole("option", { name: weight }).click();
    await paint("font-color", hex);
    await type(values);
  }

  // Painted before any block exists, while the panel still shows the slide's own background.
  await paint("slide-background-color", "0A4A5C");
  await page.getByTestId("title-bar-add-shape-btn").click();
  await page.getByTestId("ellipse-menu").first().click();
  await type({ Width: 800, Height: 800, X: 1040, Y: 140 });
  await paint("fill-color", "FF6B35");
  await panel.getByRole("switch", { name: "Border" }).check();
  await paint("border-color", "EAF5F3");
  await type({ Thickness: 44 });
  await editor.app.dispatch(["design-panel/set-open", "more-text-options", true]);
  const heavy = /^extra.?bold$/i;
  await write("9", "EAF5F3", heavy, { "Font size": 400, "Line height": 1, Width: 500, X: 1190, Y: 340 });
  // Has to come before the next text is added: it centres the 9, which is still selected.
  await panel.getByRole("radio", { name: "Centre" }).click();
  const title = { "Font size": 190, "Line height": 1, "Letter spacing": -0.035, Width: 900, X: 104, Y: 320 };
  await write("Platform\nnine", "EAF5F3", heavy, title);
  const under = { "Font size": 50, "Line height": 1.3, Width: 800, X: 112, Y: 750 };
  await write("From the bed to the ferry\nin two minutes", "9FD6D2", /^regular$/i, under);

  // The list of children must match in length and order, while each child may have more attributes
  // than are named here. Font sizes are stored as a fortieth of what was typed: 400 becomes 10 and
  // 50 becomes 1.25. The line break typed in the title has become a second paragraph.
  await eventually(() => editor.app.sub("editor/current-slide")).toMatchObject({
    backgroundColor: toRgb("#0a4a5c"),
    children: [
      { shapeType: "ellipse", fillColor: toRgb("#ff6b35"), border: true, borderWidth: 44 },
      { fontSize: 10, textAlign: "center", fontWeight: 800 },
      { fontFamily: "Manrope", letterSpacing: -0.035, body: "<p>Platform</p><p>nine</p>" },
      { textColor: toRgb("#9fd6d2"), fontSize: 1.25 },
    ],
  });
  expect(editor.app.errors).toEqual([]);
});
