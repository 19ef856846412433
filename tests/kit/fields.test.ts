/*
 * Works the catalogue's fields, sliders and file button in a real browser and reads what their
 * stories report. A test opens a story, acts through the mouse and keyboard, then waits for the
 * text of the story's report line. That line grows during a test, so later checks match its end,
 * and a full match also proves that nothing was reported twice. The tests share a window unless
 * options are passed, and a window that is reused goes back to the introduction between tests.
 */
import { countOf, drag, OWN_WINDOW, restingBox, setUpCatalogue } from "tests/kit/support";
import { eventually } from "tests/support/browser";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();

test("a number field takes what can be read, and falls back from the rest", async () => {
  const { page, press, reports } = await openStory("numbers");
  const field = page.getByRole("textbox", { name: "Opacity" });
  // The order of the rows matters. The unreadable entries after "12" must fall back to 12, the
  // last value accepted, so moving them changes what is expected. The last two rows show the
  // limits: the long number ends at 100 and "-3" at 0.
  const cases = [
    ["12", 12],
    ["abc", 12],
    ["-", 12],
    ["", 12],
    [" 50% ", 50],
    ["99999999999999999999", 100],
    ["-3", 0],
  ] as const;
  for (const [typed, shown] of cases) {
    await field.fill(typed);
    await press("Enter");
    await eventually(() => field.inputValue()).toBe(`${shown} %`);
  }
  // Entering and leaving without typing must add no report, which the full match below would
  // reveal.
  await field.focus();
  await field.blur();
  // Seven entries give four reports, since the three that fell back to 12 changed nothing.
  await reports("#number").toBe("change 12 · change 50 · change 100 · change 0");
});

test("arrow keys preview each step and report the last, even when nonsense follows or the field goes away", async () => {
  // OWN_WINDOW is an empty object, but being truthy it still makes openStory open a separate
  // window and close it afterwards. The stopped clock would otherwise stay behind in the shared
  // one.
  const { page, button, press, reports } = await openStory("numbers", OWN_WINDOW);
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(60_000);
  await page.getByRole("textbox", { name: "Spacing" }).focus();
  await press("ArrowUp", "ArrowUp", "Shift+ArrowUp");
  // The wait is cut at its edge: 499 ms after the last key there are still previews alone, and 1
  // ms more brings the change. The previews add 0.1 for a plain arrow and 0.5 with Shift, so 34.2
  // goes to 34.7.
  await page.clock.runFor(499);
  await reports("#number").toBe("preview 34.1 · preview 34.2 · preview 34.7");
  await page.clock.runFor(1);
  await reports("#number").toMatch(/preview 34.7 · change 34.7$/);

  // The clock stands still here, so the change to 34.6 comes from leaving the field and not from
  // the 500 ms running out. The "x" that replaced the number can't be read and must not cost the
  // step before it.
  await press("ArrowDown", "Control+a", "x", "Tab");
  await reports("#number").toMatch(/change 34.7 · preview 34.6 · change 34.6$/);

  await page.getByRole("textbox", { name: "Opacity" }).fill("7");
  // A dispatched click leaves the focus where it is. A real one would blur the field first and
  // report the 7 that way, so its removal would go untested.
  await button("Take the first field away").dispatchEvent("click");
  await reports("#number").toMatch(/change 34.6 · change 7$/);
});

test("a slider previews while it is dragged or a key is held, and reports once", async () => {
  const { page, reports } = await openStory("numbers");
  const slider = page.getByRole("slider", { name: "Volume" });
  // The last move ends beyond the slider, at 1.2 of its width, and the value has to stop at 100.
  await drag(page, slider, [0.4, 0.7, 1.2]);
  await reports("#sliders").toMatch(/^(preview \d+ · )+change 100$/);
  // Repeated downs without an up act as a held key: three steps from 100 preview 99, 98 and 97,
  // and the release reports 97.
  for (let repeat = 0; repeat < 3; repeat++) await page.keyboard.down("ArrowLeft");
  await page.keyboard.up("ArrowLeft");
  await reports("#sliders").toMatch(/change 100 · preview 99 · preview 98 · preview 97 · change 97$/);

  // Back where it began, the browser sends no "change".
  await page.keyboard.press("End");
  await drag(page, slider, [0.98, 0.5, 1.2]);
  await reports("#sliders").toMatch(/preview 50 · preview 100 · change 100$/);

  // The button goes from 100 to 50 in one step and reports the change without a preview.
  await page.locator("#sliders").getByRole("button", { name: "Decrease" }).click();
  await reports("#sliders").toMatch(/change 100 · change 50$/);
});

test("a number with a list says where each value came from, and a choice wins over half-typed text", async () => {
  const { page, menu, press, focusIsOn, reports } = await openStory("numbers");
  const section = page.locator("#drop-down");
  const field = section.getByRole("textbox", { name: "Size" });
  await field.click();
  await menu.waitFor();
  await focusIsOn(field);
  await field.fill("3");
  await menu.getByRole("button", { name: "48" }).click();
  // The half-typed "3" was dropped when 48 was chosen, so leaving the field now must not report it
  // as input.
  await field.blur();
  await section.getByRole("button", { name: "Increase" }).click();
  await field.fill("30");
  // Tab commits the 30 as input, and Enter is then pressed on whatever took the focus, after which
  // the list must be open. One ArrowDown there reaches 8.
  await press("Tab", "Enter");
  await menu.waitFor();
  await press("ArrowDown", "Enter");
  await reports("#drop-down").toBe("change 48 list · change 64 stepper · change 30 input · change 8 list");

  await field.click();
  await menu.waitFor();
  await press("Shift+Tab");
  await countOf(menu).toBe(0);
});

test("a label is renamed by Enter or by leaving, once, and Escape takes the old name back", async () => {
  const { page, button, press, focusIsOn, reports } = await openStory("fields");
  await button("Vesper Line").click();
  // Typing replaces the old name, so editing has to start with the whole text selected.
  await page.keyboard.type("Dawn");
  await press("Enter");
  await focusIsOn(button("Dawn"));
  // This Enter falls on the label itself, now a button again, and opens it for editing. The "x" is
  // then thrown away by Escape.
  await press("Enter", "x", "Escape");
  await focusIsOn(button("Dawn"));
  await press("Space");
  // The outer spaces are cut off and the inner run becomes one space, giving "Dawn Line".
  await page.keyboard.type("  Dawn   Line ");
  await page.locator("h1").click();
  await reports("#labels").toBe("accept Dawn · abort · accept Dawn Line");
});

test("the headless slider reports as it moves or at the end, and by keys", async () => {
  const { page, press, reports } = await openStory("slider");
  const slider = (name: string) => page.getByRole("slider", { name });
  const shown = (name: string) => eventually(() => slider(name).getAttribute("aria-valuenow"));
  // The callback runs after the moves but not after the press at 0.2. The value shown follows the
  // pointer, 50 and then 100, though the report below has no change for 50.
  await drag(page, slider("Slide").locator(".story-track"), [0.2, 0.5, 1.5], (at) =>
    shown("Slide").toBe(String(Math.min(100, at * 100))),
  );
  await reports().toBe("start 20 · change 100 · end 100");
  // This slider must report 70 while the button is still down, because the check runs before drag
  // lets go.
  await drag(page, slider("Volume").locator(".story-track"), [0.4, 0.7], () => reports().toMatch(/change 70$/));
  await reports().toMatch(/end 100 · start 40 · change 70 · end 70$/);
  // The key needs no focus call, as the drag has left the focus on the slider. One step takes 70
  // to 60.
  await press("ArrowLeft");
  await shown("Volume").toBe("60");

  const level = await restingBox(slider("Level"));
  // A press 1 px below the top gives 100, so this slider runs upwards.
  await page.mouse.click(level.left + level.width / 2, level.top + 1);
  await shown("Level").toBe("100");
});

test("the scrubber previews the time under the pointer, above it", async () => {
  const { page } = await openStory("slider");
  const scrubber = page.getByRole("slider", { name: "Time" });
  const preview = scrubber.locator(".hint:not([hidden])");
  const { left, top, width, height } = await restingBox(scrubber);
  await page.mouse.move(left + width / 2, top + height / 2);
  await eventually(() => preview.textContent()).toBe("60 s");
  const box = await restingBox(preview);
  expect(Math.abs(box.left + box.width / 2 - left - width / 2)).toBeLessThan(2);
  // With 0 digits, toBeCloseTo accepts a difference below half a pixel from the gap of 4 px.
  expect(top - box.bottom).toBeCloseTo(4, 0);
  await page.mouse.down();
  await page.mouse.up();
  // Leaving takes the preview away, but the 60 set by the press must remain as the value.
  await page.mouse.move(0, 0);
  await countOf(preview).toBe(0);
  expect(await scrubber.getAttribute("aria-valuenow")).toBe("60");
});

test("the file button takes the same file twice", async () => {
  const { page, button, reports } = await openStory("file-upload");
  for (const _ of [1, 2]) {
    // The wait is set up before the click, so the chooser can't open unnoticed. A browser sends no
    // change event when an input is given the file it already holds, hence the second round.
    const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button("Choose a presentation").click()]);
    await chooser.setFiles({ name: "spring.pptx", mimeType: "application/zip", buffer: Buffer.from("PK") });
  }
  await reports().toBe("files spring.pptx · files spring.pptx");
});
