/*
 * Runs the accessibility check over the component catalogue, in the light and the dark theme. One
 * test walks through the stories that the side bar links to, another opens things that float above
 * the page, and the last plants two faults to show that the check finds them. Failures of the
 * stories are gathered by path and compared at the end, so one run names them together.
 */
import { setUpCatalogue, violations } from "tests/kit/support";
import { describe, expect, test } from "vitest";

const openStory = setUpCatalogue();

describe.each(["light", "dark"] as const)("in the %s theme", (colorScheme) => {
  test("every story meets WCAG AA, and fits a narrow window", async () => {
    const window = await openStory("introduction", { colorScheme });
    const { page } = window;
    expect(await page.locator("html").getAttribute("data-theme")).toBe(colorScheme);
    // The side bar gets a check of its own, since the one for each story looks inside
    // `[data-story]`.
    const found: Record<string, readonly string[]> = { "side bar": await violations(page, [".playbook-sidebar"]) };
    // The addresses are collected before the window is narrowed, while the side bar still lists
    // them.
    const paths = await page
      .locator(".playbook-entry")
      .evaluateAll((links) => links.map((link) => link.getAttribute("href") ?? ""));
    // With an empty list the loop would check nothing and the test would pass.
    expect(paths.length).toBeGreaterThan(30);
    await page.setViewportSize({ width: 390, height: 2400 });
    for (const path of paths) {
      await window.dispatch(["router/navigate-to-path", path]);
      // Waiting for the story by its own name keeps the check from running on the one before.
      const story = page.locator(`[data-story="${path.replace("/app/playbook/", "")}"]`);
      await story.locator(".story-page").waitFor();
      // Content wider than its box would have to be scrolled sideways at a width of 390.
      const tooWide = await story.evaluate((main) => main.scrollWidth > main.clientWidth);
      found[path] = [...(await violations(page, ["[data-story]"])), ...(tooWide ? ["too wide"] : [])];
    }
    expect(Object.entries(found).filter(([, failures]) => failures.length > 0)).toEqual([]);
  });

  test("so does what floats", async () => {
    const window = await openStory("menus", { colorScheme });
    const { page } = window;
    // Locators look for their element when they are used, so these can be listed before their
    // stories are open.
    const openers = [
      ["menus", window.button("Slide")],
      ["selects", page.locator('[data-test-id="chart"]')],
      ["selects", page.locator('[data-test-id="assignee"]')],
      ["selects", page.getByRole("combobox", { name: "Invite" })],
      ["numbers", page.getByRole("textbox", { name: "Size" })],
      ["color-picker", window.button("Fill: #EE4B26")],
      ["dialogs", window.button("With a way back")],
      ["dialogs", window.button("Leave with unsaved changes")],
      ["dialogs", window.button("Menu for phones")],
      ["dialog-transitions", window.button("With a backdrop")],
    ] as const;
    for (const [story, opener] of openers) {
      await window.dispatch(["router/navigate-to-path", `/app/playbook/${story}`]);
      await opener.click();
      await page.locator("#modals [role=dialog]:not(:has(.story-faded))").waitFor();
      expect(await violations(page, ["#modals", ".popover-target"]), String(opener)).toEqual([]);
      await window.press("Escape");
      // The old dialog must be gone, or the next round's wait could be met by it.
      await page.locator("#modals [role=dialog]").waitFor({ state: "detached" });
    }
  });
});

test("the check notices poor contrast and a button without a name", async () => {
  const { page } = await openStory("getting-started");
  await page.locator(".story-page").evaluate((story) => {
    story.insertAdjacentHTML(
      "afterbegin",
      '<p style="color: var(--mark)">Faint</p><button class="icon-button"></button>',
    );
  });
  // The part of each line before the colon is the name of the broken rule.
  expect((await violations(page, ["[data-story]"])).map((line) => line.split(":")[0])).toEqual([
    "button-name",
    "color-contrast",
  ]);
});
