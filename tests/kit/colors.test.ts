/*
 * Tests the colour picker: its sliders, its text fields, and the range of colours made from a
 * palette. `openPicker` goes from the swatch through the menu to the editor, and waits for the
 * focus at each step. The tests then compare the whole trail of reports, where a preview is a
 * passing value and a change a final one, so a report too many fails as well as a missing one.
 */
import { countOf, drag, restingBox, setUpCatalogue } from "tests/kit/support";
import { eventually } from "tests/support/browser";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();

async function openPicker() {
  const window = await openStory("color-picker");
  const { page, menu } = window;
  const swatch = page.getByTestId("color-picker:story/fill");
  await swatch.click();
  await window.focusIsOn(menu);
  await window.button("Mix a colour").click();
  const editor = page.locator(".color-picker-editor-popover");
  await window.focusIsOn(editor);
  // The additions go onto the window object itself, so its own helpers remain at hand beside them.
  return Object.assign(window, {
    swatch,
    editor,
    area: (name: string) => editor.getByRole("slider", { name }),
    hex: editor.getByRole("textbox", { name: "Hex colour" }),
    opacity: editor.getByRole("textbox", { name: "Opacity" }),
  });
}

test("a drag or a held key previews, and reports once at its end", async () => {
  const { page, area, opacity, press, reports } = await openPicker();
  // After each step the field must show the position as a percentage: 0.9 gives 90. The last
  // position, -0.2, lies before the start of the slider and is held at 0.
  await drag(page, area("Alpha"), [0.9, 0.5, -0.2], (at) =>
    eventually(() => opacity.inputValue()).toBe(`${Math.max(0, at * 100)}`),
  );
  await reports().toBe("preview EE4B26 0.9 · preview EE4B26 0.5 · preview EE4B26 0 · change EE4B26 0");

  // Two presses without a release are what a held key sends. Each adds 0.05, and the release
  // reports 0.1 once.
  for (let repeat = 0; repeat < 2; repeat++) await page.keyboard.down("ArrowRight");
  await page.keyboard.up("ArrowRight");
  await reports().toMatch(/change EE4B26 0 · preview EE4B26 0.05 · preview EE4B26 0.1 · change EE4B26 0.1$/);
  // The first Escape closes the editor, the second the menu beneath.
  await press("Escape", "Escape");
});

test("a colour that is on its way is dropped by Escape, and reported when the picker closes under the pointer", async () => {
  const { page, editor, area, press, reports } = await openPicker();
  const { left, top, width, height } = await restingBox(area("Alpha"));
  await page.mouse.move(left + width / 2, top + height / 2);
  await page.mouse.down();
  // Escape while the button is down goes back to an opacity of 1. The release after it must not
  // report a change.
  await press("Escape");
  await page.mouse.up();
  await reports().toBe("preview EE4B26 0.5 · preview EE4B26 1");
  // The pointer hasn't moved from the middle, so pressing again previews 0.5.
  await page.mouse.down();
  // Closes the editor while the button is still held. Here the value is kept and reported as a
  // change.
  await page.evaluate(() => window.ostrel.dev?.dispatch(["popover/close"]));
  await countOf(editor).toBe(0);
  await page.mouse.up();
  await reports().toMatch(/preview EE4B26 1 · preview EE4B26 0.5 · change EE4B26 0.5$/);
  await press("Escape");
});

test("the fields take what can be read and fall back from the rest; Enter reports and closes", async () => {
  const { menu, swatch, hex, opacity, press, focusIsOn, reports } = await openPicker();
  // The rows build on each other, as a refused entry falls back to the value before it: four hex
  // digits and "half" leave things as they were, while 9000 is cut to 100.
  for (const [field, typed, shown] of [
    [hex, "0f3b", "EE4B26"],
    [opacity, "half", "100"],
    [opacity, "40", "40"],
    [hex, "rgb(15, 59, 53)", "0F3B35"],
    [opacity, "9000", "100"],
  ] as const) {
    await field.fill(typed);
    // Leaving the field is what makes it read the entry.
    await press("Tab");
    await eventually(() => field.inputValue()).toBe(shown);
  }
  await hex.fill("#fb2");
  await press("Enter");
  await countOf(menu).toBe(0);
  await focusIsOn(swatch);
  // Two of the five entries were refused and leave no report; the fourth change is `#fb2`, written
  // out in full and sent by Enter.
  await reports().toBe("change EE4B26 0.4 · change 0F3B35 0.4 · change 0F3B35 1 · change FFBB22 1");
  expect(await swatch.getAttribute("aria-label")).toBe("Fill: #FFBB22");
});

test("a drag starts from the colour that is typed", async () => {
  const { page, area, hex, press, reports } = await openPicker();
  await hex.fill("0f3b35");
  // The typed colour was never confirmed. Pressing on the slider reports it first, and the drag
  // goes on from it.
  await drag(page, area("Alpha"), [0.5]);
  await reports().toBe("change 0F3B35 1 · preview 0F3B35 0.5 · change 0F3B35 0.5");
  await press("Escape", "Escape");
});

test("a short range starts over, and one of its repeats can be changed alone", async () => {
  const { page, button, press } = await openStory("color-picker");
  // The last six characters of a swatch's label are its hex colour.
  const shown = () =>
    page.locator(".color-range-swatch button").evaluateAll((all) => all.map((one) => one.ariaLabel?.slice(-6)));
  // Three colours fill five places, so the fourth and fifth repeat the first two.
  expect(await shown()).toEqual(["000000", "227B6A", "E67E22", "000000", "227B6A"]);
  // Counted from 0, this is the fourth swatch, a repeat of the first. The first must keep 000000
  // when this one changes.
  await page.getByTestId("own-swatch-3").click();
  await button("Mix a colour").click();
  await page.locator(".color-picker-editor-popover").getByRole("textbox", { name: "Hex colour" }).fill("fb2");
  await press("Enter");
  await eventually(shown).toEqual(["000000", "227B6A", "E67E22", "FFBB22", "227B6A"]);
  await button("Other colours").click();
  await page.getByTestId("Sunburst").click();
  await eventually(async () => (await shown())[0]).toBe("CE2C27");
});
