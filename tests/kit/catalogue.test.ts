/*
 * Tests the component catalogue as a visitor uses it: its side bar, the controls of a preview
 * card, the fallback of a failed part, the icons, and its absence in production. Each test opens
 * its story through `openStory` and then works in the window that this returns. Tests that provoke
 * an error on purpose also take it off the window's list of errors.
 */
import { countOf, OWN_WINDOW, setUpCatalogue } from "tests/kit/support";
import { eventually } from "tests/support/browser";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();

test("the side bar leads to stories, folds, and starts unfolded again", async () => {
  const window = await openStory("", OWN_WINDOW);
  const { page, button } = window;
  const title = () => eventually(() => page.locator("h1").innerText());
  const entry = page.getByRole("link", { name: "Button", exact: true });
  await title().toBe("Getting started");
  await entry.click();
  await title().toBe("Button");
  // The address and the marked entry have to agree on which story is open.
  expect([window.address, await entry.getAttribute("aria-current")]).toEqual(["/app/playbook/button", "page"]);

  // Folding a group takes its links out of the page, so the count drops to 0.
  await page.getByRole("heading", { name: "Component | Primitives" }).click();
  await countOf(entry).toBe(0);
  // The first click hides the side bar and the second brings it back, with the group unfolded.
  await button("Side bar").click();
  await button("Side bar").click();
  await countOf(entry).toBe(1);

  await page.goBack();
  await title().toBe("Getting started");
  // An address that leads to no story ends at the start page.
  await window.goto("/app/playground/anything/else");
  await title().toBe("Getting started");

  // This entry is missing from the side bar until its own address is opened, and the page then
  // says what is yet to be implemented.
  const storyless = page.getByRole("link", { name: "Object Explorer" });
  await countOf(storyless).toBe(0);
  await window.goto("/app/playbook/playground/object-explorer/workspace/1");
  await countOf(storyless).toBe(1);
  await page.getByText(/^You have to implement .* for story .*keyspaceScope/).waitFor();
  await eventually(() => window.errors).toEqual([expect.stringContaining("Make sure you implement")]);
  // The error was expected, so it is cleared; the list is emptied in place and stays the same
  // array.
  window.errors.length = 0;
});

test("a preview card's controls change the component and its code, which can be copied", async () => {
  const { page, button } = await openStory("component-previews", {
    permissions: ["clipboard-read", "clipboard-write"],
  });
  const card = page.locator("section", { has: page.locator(".preview-area") });
  // Without `exact`, the choice "0" would match "1000" as well.
  const choose = (name: string, choice: string) =>
    card.getByRole("radiogroup", { name }).getByLabel(choice, { exact: true }).check();
  await choose("count", "1000");
  await eventually(() => card.locator(".badge").innerText()).toBe("999+");
  await choose("max", "9");
  await choose("danger", "true");
  // 1000 exceeds the new limit of 9, so the badge goes from "999+" to "9+".
  await eventually(() => card.locator(".badge.danger").innerText()).toBe("9+");
  // The page itself looks out for it, since it shows for a second only.
  const copied = page.waitForFunction(() =>
    [...document.querySelectorAll("button")].some((one) => one.textContent === "Copied!"),
  );
  await card.getByRole("button", { name: "Copy" }).click();
  await copied;
  // The copied code has to follow the three choices made above, with `danger` written without a
  // value.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe("<CountBadge count={1000} max={9} danger />");
  // A count of zero draws no badge at all.
  await choose("count", "0");
  await countOf(card.locator(".badge")).toBe(0);
  await countOf(button("Copied!")).toBe(0);
});

test("in a narrow window the side bar gives way to the story that is chosen", async () => {
  // At this width the side bar has to be opened first, and choosing a story closes it again.
  const { page, button } = await openStory("", { viewport: { width: 390, height: 700 } });
  await button("Side bar").click();
  await page.getByRole("link", { name: "Icons", exact: true }).click();
  await page.getByRole("heading", { name: "Sizes" }).waitFor();
  await countOf(page.locator(".playbook-entry")).toBe(0);
});

test("a part that fails shows its fallback until it is reset", async () => {
  const { button, errors } = await openStory("non-ideal-state");
  await button("Break this part").click();
  await button("Show it again").click();
  await button("Break this part").waitFor();
  // `splice(0)` reads the errors and empties the list in one go.
  expect(errors.splice(0).join()).toContain("Exception thrown in error boundary");
});

// An icon's name is one of its classes, so a rule meant for something else of that name can hit it.
test("every icon is drawn, at its size", async () => {
  const { page } = await openStory("icons");
  const icons = await page.locator(".story-icons > li").evaluateAll((tiles) =>
    tiles.map((tile) => {
      const svg = tile.querySelector("svg");
      // The box of an icon without any drawing is 0 by 0. Width and height are added because a
      // straight line has just one of them, and counts as drawn.
      const drawn = svg?.getBBox();
      return { name: tile.textContent, size: svg?.clientWidth, drawn: !!drawn && drawn.width + drawn.height > 0 };
    }),
  );
  // Guards against an empty page, on which no icon could fail.
  expect(icons.length).toBeGreaterThan(300);
  expect(icons.filter(({ size, drawn }) => !drawn || (size !== 16 && size !== 20))).toEqual([]);
});

test("outside the development stages its address leads elsewhere", async () => {
  const window = await openStory("button", OWN_WINDOW);
  // An init script runs before the page's own scripts, so the navigation below already starts with
  // the production stage. It stays with the context for later loads.
  await window.context.addInitScript(() =>
    Object.assign(globalThis, { "ostrel-shell-to-app-config": { release_stage_group: "prod" } }),
  );
  await window.goto("/app/playbook/button");
  // The change of address is enough; the page it leads to needn't finish loading.
  await window.page.waitForURL((url) => !url.pathname.startsWith("/app/playbook"), { waitUntil: "commit" });
  expect(await window.page.locator(".playbook").count()).toBe(0);
  window.errors.length = 0;
});
