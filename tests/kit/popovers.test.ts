/*
 * Tests menus, nested popovers, hints and the headless popover for position, focus and the ways
 * they close. Focus is checked after most steps, because closing has to hand it back to the right
 * element, and reports tell one way of closing from another. Positions are read once animations
 * have ended, since a box measured in motion would give chance numbers. Tests that need a special
 * viewport or a controlled clock pass options and so get a window of their own.
 */
import { countOf, expectInWindow, OWN_WINDOW, restingBox, setUpCatalogue, toolsFor } from "tests/kit/support";
import { eventually } from "tests/support/browser";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();

test("a menu is opened, walked and closed by the keyboard, and gives the focus back", async () => {
  const { button, menu, press, focusIsOn, reports } = await openStory("menus");
  await button("Slide").focus();
  await press("Enter");
  await focusIsOn(menu);
  expect(await button("Slide").getAttribute("aria-expanded")).toBe("true");
  const row = (name: string) => menu.getByRole("button", { name });
  // A step starts from the row the last one reached, so the order counts. Shift+Tab from the menu
  // itself goes to the last row, and the other three show that Tab and the arrows wrap round at
  // both ends.
  for (const [key, name] of [
    ["Shift+Tab", "Delete"],
    ["Tab", "New slide"],
    ["ArrowUp", "Delete"],
    ["ArrowDown", "New slide"],
  ] as const) {
    await press(key);
    await focusIsOn(row(name));
  }
  await press("Escape");
  await focusIsOn(button("Slide"));

  await press("Space");
  await focusIsOn(menu);
  // The reopened menu has the focus but no current row, so the first ArrowDown reaches the first
  // row and the second one the duplicate action.
  await press("ArrowDown", "ArrowDown", "Enter");
  await reports().toBe("open · close · open · pick duplicate · close");
  await focusIsOn(button("Slide"));
});

test("a menu closes by its trigger, by a press beside it and for another one", async () => {
  const { page, button, menu, reports } = await openStory("menus");
  await button("Slide").click();
  await button("Slide").click();
  await button("Slide").click();
  await page.locator("h1").click();
  // Closing by the trigger is reported as a plain "close", a press elsewhere as "close outside".
  await reports().toBe("open · close · open · close outside");
  await button("Slide").click();
  await button("Border").click();
  // Waiting for a row of the second menu comes first, or the count of one could still be the first
  // menu.
  await button("Solid").waitFor();
  await countOf(menu).toBe(1);
});

test("a nested popover stands in for its parent, and Escape closes one at a time", async () => {
  const { page, button, menu, press, focusIsOn } = await openStory("menus");
  await button("Border").click();
  await button("Solid").click();
  await countOf(menu).toBe(2);
  // The parent stays in the document and is merely hidden, which is why the count is 2 with one of
  // them visible.
  expect([await menu.first().isVisible(), await menu.last().isVisible()]).toEqual([false, true]);
  await press("Escape");
  await countOf(menu).toBe(1);
  await focusIsOn(button("Solid"));

  await press("Enter");
  await page.getByRole("option", { name: "Dotted" }).click();
  // The choice renames the row that opened the nested popover, and the focus must return to it
  // under its new name.
  await focusIsOn(button("Dotted"));

  // A press where the hidden parent lies closes only the nested one.
  const parent = await restingBox(menu);
  // The parent was measured just before this, while it was still showing. Opening the nested one
  // hides it.
  await press("Enter");
  await countOf(menu).toBe(2);
  await page.mouse.click(parent.left + 4, parent.top + 14);
  await countOf(menu).toBe(1);
  await press("Escape");
  await countOf(menu).toBe(0);
});

test("menus stay inside the window at its corners, and at a point near its edge", async () => {
  const { page, button, menu, press } = await openStory("menus");
  await button("Try the window’s corners").click();
  for (const corner of ["Top left", "Top right", "Bottom left", "Bottom right"]) {
    await button(corner).click();
    await expectInWindow(menu);
    const [box, trigger] = [await restingBox(menu), await restingBox(button(corner))];
    // Menus at the top open downwards and those at the bottom upwards, with 5 px between menu and
    // trigger either way.
    expect(corner.startsWith("Top") ? box.top - trigger.bottom : trigger.top - box.bottom).toBeCloseTo(5, 0);
    await press("Escape");
    await countOf(menu).toBe(0);
  }
  const area = await restingBox(page.locator(".story-box"));
  await page.mouse.click(Math.round(area.right) - 8, area.top + 20, { button: "right" });
  // With 8 px left beside the pointer, the menu lays its right edge on the point and extends to
  // the left.
  expect((await restingBox(menu)).right).toBe(Math.round(area.right) - 8);
});

test("an open menu holds the page still, and follows its trigger when that moves all the same", async () => {
  const { page, button, menu } = await openStory("menus", { viewport: { width: 1280, height: 500 } });
  const main = page.locator("[data-story]");
  await button("Slide").click();
  await menu.waitFor();
  // dispatchEvent returns false when a listener has prevented the default, so true here means that
  // the open menu swallowed the wheel.
  const wheelTaken = () =>
    main.evaluate((node) => !node.dispatchEvent(new WheelEvent("wheel", { bubbles: true, cancelable: true })));
  await eventually(wheelTaken).toBe(true);

  const gap = async () => Math.round((await restingBox(menu)).top - (await restingBox(button("Slide"))).bottom);
  // Scrolling by script isn't stopped by holding back the wheel, so the trigger does move and the
  // gap has to return to 5 px.
  await main.evaluate((node) => node.scrollBy(0, 60));
  await eventually(gap).toBe(5);
  // The window becomes lower than before, and the menu must be placed anew to end within its 280
  // px.
  await page.setViewportSize({ width: 800, height: 280 });
  await eventually(async () => (await restingBox(menu)).bottom).toBeLessThanOrEqual(280);
  await page.keyboard.press("Escape");
  await eventually(wheelTaken).toBe(false);
});

test("a hint goes to the side that has room, describes its anchor, and yields to Escape", async () => {
  const { page, button, press } = await openStory("hints");
  // A hint that is fading out still lies in the document. Leaving it out keeps it from being
  // counted beside its successor.
  const hint = page.locator("#modals [role=tooltip]:not(.leaving)");
  await button("Try the window’s corners").click();
  // The first word is the side the hint asks for, the second the one it must take for want of
  // room. Comparing whole lists also proves that a single hint is showing.
  for (const [wanted, taken] of [
    ["top", "bottom"],
    ["right", "left"],
    ["left", "right"],
    ["bottom", "top"],
  ]) {
    await button(`Wants ${wanted}`).hover();
    await eventually(() => hint.evaluateAll((hints) => hints.map((node) => node.dataset.placement))).toEqual([taken]);
    await expectInWindow(hint);
    expect(await button(`Wants ${wanted}`).getAttribute("aria-describedby")).toBe(await hint.getAttribute("id"));
  }
  // The pointer still rests on the anchor, so it is the key that takes the hint away.
  await press("Escape");
  await countOf(hint).toBe(0);

  await button("bottom").hover();
  const [box, anchor] = [await restingBox(hint), await restingBox(button("bottom"))];
  expect(box.top - anchor.bottom).toBeCloseTo(12, 0);
  // The sums of the edges are twice the centres, so a difference below 2 puts the centres within 1
  // px of each other.
  expect(Math.abs(box.left + box.right - anchor.left - anchor.right)).toBeLessThan(2);

  // As when a list changes its order.
  await page.locator(".hint-target", { has: button("bottom") }).evaluate((node) => node.parentElement?.prepend(node));
  // Moving the anchor took it out of the document and put it back. The hint must still go once the
  // pointer is elsewhere.
  await page.locator("h1").hover();
  await countOf(hint).toBe(0);
});

test("a hint goes out of sight with its anchor", async () => {
  const { page } = await openStory("hints", { viewport: { width: 1280, height: 300 } });
  const hints = page.getByRole("tooltip");
  // These three show without any hover, so their going below can only come from the scrolling.
  await countOf(hints).toBe(3);
  await page.getByRole("button", { name: "studio", exact: true }).scrollIntoViewIfNeeded();
  await countOf(hints).toBe(0);
});

test("an interactive hint shows for the keyboard, and lets the pointer in", async () => {
  const { page, button, press } = await openStory("hints", OWN_WINDOW);
  const link = page.getByRole("link", { name: "Read more" });
  await page.clock.install();
  await button("Without a hint").focus();
  await press("Shift+Tab");
  await link.waitFor();
  // The pointer passes from the anchor to the link inside the hint. Running the clock on by a
  // second lets a pending timer to close it fire, and the hint must still be there.
  await button("Who sees this?").hover();
  await link.hover();
  await page.clock.runFor(1000);
  expect(await link.isVisible()).toBe(true);
  await page.locator("h1").hover();
  await countOf(link).toBe(0);
});

test("Tab leads through an interactive hint, and Escape back to its anchor", async () => {
  const { page, button, press, focusIsOn } = await openStory("hints");
  const link = page.getByRole("link", { name: "Read more" });
  // Expects the focus on the button after the anchor. Shift+Tab goes back to the anchor and opens
  // the hint, and Tab then enters it. The Tab that follows the first call lands on that same
  // button, ready for the second call.
  async function enter(): Promise<void> {
    await press("Shift+Tab");
    await page.locator(".hint.interactive:not(.leaving)").waitFor();
    await press("Tab");
    await focusIsOn(link);
  }
  await button("Without a hint").focus();
  await enter();
  await press("Tab");
  await focusIsOn(button("Without a hint"));
  await countOf(link).toBe(0);

  await enter();
  await press("Escape");
  await countOf(link).toBe(0);
  // Escape leads back to the anchor, whereas Tab went on to the next button.
  await focusIsOn(button("Who sees this?"));
});

test("a headless popover keeps the focus with its button", async () => {
  const { page, button, press, focusIsOn, reports } = await openStory("headless-popover");
  const expanded = () => eventually(() => button("Speed").getAttribute("aria-expanded"));
  await button("Speed").focus();
  // A button acts when Space is released, so holding it down must leave the popover closed.
  await page.keyboard.down("Space");
  await expanded().toBe("false");
  await page.keyboard.up("Space");
  await expanded().toBe("true");
  // Opening left the focus on the button, so two Tabs reach the second choice and a third comes
  // round to the button again.
  await press("Tab", "Tab");
  await focusIsOn(button("Double"));
  await press("Tab");
  await focusIsOn(button("Speed"));
  await press("Tab", "Enter");
  await reports().toBe("opened · Normal · closed");
  await focusIsOn(button("Speed"));

  await press("Enter");
  await page.locator("h1").click();
  await expanded().toBe("false");
  await button("Speed").click();
  await page.getByRole("textbox").click();
  // The press closes the popover, but the focus must stay in the field pressed and not be pulled
  // back to the button.
  await focusIsOn(page.getByRole("textbox"));
  await reports().toBe("opened · Normal · closed · opened · closed · opened · closed");
});

test("hints, menus and modals work in a second window's document", async () => {
  const first = await openStory("windows");
  const [page] = await Promise.all([first.context.waitForEvent("page"), first.button("Open a second window").click()]);
  // The tools from openStory belong to the first window's page, so the second needs its own set.
  const { button, menu, press, focusIsOn } = toolsFor(page);
  // The height of 32 px shows that the styles have arrived in the new document. Measuring before
  // that would give wrong positions.
  await eventually(() => button("Hint").evaluate((node) => getComputedStyle(node).height)).toBe("32px");
  await button("Hint").hover();
  await expectInWindow(page.getByRole("tooltip"));

  await button("From a menu").click();
  await focusIsOn(menu);
  await press("ArrowDown", "Enter");
  const modal = page.locator(".modal");
  await focusIsOn(modal);
  // Going back from the modal itself wraps round to its last button.
  await press("Shift+Tab");
  await focusIsOn(button("Move"));
  await button("Vesper Line").click();
  await expectInWindow(menu);
  // Nothing may be drawn into the first window while the second one shows its modal and menu.
  expect(await first.page.locator("#modals > *").count()).toBe(0);
  await press("Escape");
  await countOf(menu).toBe(0);
  await press("Escape");
  await countOf(modal).toBe(0);
  // The menu row that opened the modal is gone by now, so the focus returns to the button that
  // opened the menu.
  await focusIsOn(button("From a menu"));
});
