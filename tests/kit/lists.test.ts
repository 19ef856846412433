/*
 * Tests lists, selects, suggestions, tabs and the grid, mostly by keyboard. Two ways of marking
 * the current row occur: a search field can keep the focus and point at the row through an ARIA
 * attribute, or the row takes the focus itself. The checks therefore read either that attribute or
 * the active element, and then what the story reports or its trigger shows.
 */
import { countOf, restingBox, setUpCatalogue } from "tests/kit/support";
import { eventually } from "tests/support/browser";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();

test("a list of 10,000 rows draws those in view, and the keyboard reaches them all", async () => {
  const { page, press, reports } = await openStory("lists");
  const list = page.locator("#long");
  const rows = list.getByRole("option");
  const search = list.getByRole("combobox");
  // The focus stays in the search field, so the current row is found through the id in its
  // aria-activedescendant. Without one the lookup gives undefined and the wait goes on.
  const current = () =>
    eventually(() =>
      search.evaluate(
        (field) => document.getElementById(field.getAttribute("aria-activedescendant") ?? "")?.textContent,
      ),
    );
  await countOf(rows).toBe(12);
  await search.focus();
  // Enter with no current row must do nothing, as the full report further down confirms. ArrowUp
  // then wraps from the top to the last row.
  await press("Enter", "ArrowUp");
  await current().toMatch(/^Train 10000,/);
  await countOf(rows).toBe(12);
  await press("ArrowDown");
  await current().toMatch(/^Train 1,/);
  await rows.first().hover();
  // The pointer stays put while 3200 px pass beneath it, which is 100 rows of 32 px. Train 101
  // comes to lie under it and becomes current, and the arrow goes on from there.
  await page.mouse.wheel(0, 3200);
  await current().toMatch(/^Train 101,/);
  await press("ArrowDown");
  await current().toMatch(/^Train 102,/);

  await search.fill("9999 zurich");
  await countOf(rows).toBe(0);
  // The plain "zurich" has to find "Zürich", so accents and capitals don't count.
  await search.fill("train 9992, zurich");
  await countOf(rows).toBe(1);
  // The list shrinks to its single row of 32 px instead of keeping its full height.
  expect((await restingBox(list.getByRole("listbox"))).height).toBe(32);
  await press("Enter", "Escape");
  await reports("#long").toBe("click Train 9992, Zürich to Bergen");
  await countOf(rows).toBe(12);
});

test("the arrows follow the order of the sections, and the selectable list takes the focus along", async () => {
  const { page, press, focusIsOn, reports } = await openStory("lists");
  await page.getByRole("listbox", { name: "Teams" }).focus();
  await press("ArrowDown", "ArrowDown", "Enter");
  await reports("#short").toBe("click Jonas Lindqvist-Okafor");

  await page.getByRole("option", { name: "Harbour office" }).click();
  await press("ArrowUp", "ArrowDown");
  // Here the row itself must hold the focus and be marked as selected, unlike in the long list.
  await focusIsOn(page.getByRole("option", { name: "Vesper Line (Current)", selected: true }));
  await press("Enter");
  await reports("#short").toMatch(/accept Vesper Line$/);
});

test("selects are worked by the keyboard; Escape empties a search before it closes", async () => {
  const { page, menu, press, focusIsOn } = await openStory("selects");
  const chart = page.locator('[data-test-id="chart"]');
  await chart.click();
  await focusIsOn(menu);
  // The menu takes its width from the trigger, so both are measured at rest.
  expect(await restingBox(menu)).toMatchObject({ width: (await restingBox(chart)).width, height: 218 });
  await press("ArrowDown", "ArrowDown", "Enter");
  await eventually(() => chart.innerText()).toBe("Areas");
  await focusIsOn(chart);

  const assignee = page.locator('[data-test-id="assignee"]');
  await assignee.click();
  await focusIsOn(menu.getByRole("combobox"));
  // Escape clears the "x" and leaves the menu open, which the six options prove.
  await press("x", "Escape");
  await countOf(menu.getByRole("option")).toBe(6);
  // The letters "nb" don't stand side by side in the name they find, so the search must match
  // letters that lie apart.
  await press("n", "b", "Enter");
  await eventually(() => assignee.innerText()).toBe("Nadia Brandt");
  await focusIsOn(assignee);
});

test("suggestions leave the focus in their field", async () => {
  const { page, menu, press, focusIsOn, reports } = await openStory("selects");
  const field = page.getByRole("combobox", { name: "Invite" });
  await field.fill("a");
  await menu.waitFor();
  await press("ArrowUp", "ArrowUp");
  await eventually(() => menu.getByRole("option", { selected: true }).innerText()).toMatch(/Ada Kowal/);
  // The list shrinks below the highlight, which goes back to the first row.
  await field.fill("ach");
  await press("Enter");
  await countOf(menu).toBe(0);
  // An entry that isn't among the suggestions is taken as typed.
  await field.fill("guest@example.org");
  await press("Enter");
  await reports().toBe("invite Leon Achterberg · invite guest@example.org");
  await field.click();
  await menu.waitFor();
  await press("Escape");
  await countOf(menu).toBe(0);
  // Closing must not move the focus, since the field had it all along.
  await focusIsOn(field);
});

test("tabs are walked by the arrow keys, and a grid follows its width", async () => {
  const window = await openStory("tabs");
  const { page } = window;
  await page.getByRole("tab", { name: "People" }).first().focus();
  // The arrow alone brings up the other panel, with no Enter to confirm it.
  await window.press("ArrowLeft");
  await eventually(() => page.getByRole("tabpanel", { name: /Embed/ }).innerText()).toMatch(/page of your own/);

  await window.dispatch(["router/navigate-to-path", "/app/playbook/grid"]);
  // The widths fit a gap of 24 px: (1000 − 2 × 24) / 3 gives 317. The pair 368 and 369 marks where
  // the second column appears, at (369 − 24) / 2 = 172.5, shown as 173.
  for (const [width, layout] of [
    [1000, "3 columns, 317 px"],
    [368, "1 column, 368 px"],
    [369, "2 columns, 173 px"],
    [2400, "5 columns, 461 px"],
  ]) {
    // The grid's own width is changed while the window's stays, so the layout has to follow the
    // element.
    await page.locator(".grid").evaluate((grid, px) => grid.style.setProperty("width", `${px}px`), width);
    await eventually(() => page.locator(".grid .card-subtitle").first().innerText()).toContain(layout);
  }
});
