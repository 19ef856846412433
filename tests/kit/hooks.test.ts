/*
 * Checks the hooks, the media controls and the lazy pictures by what their stories show on the
 * page. The tests change something real, such as a box's size, the scroll position, stored data or
 * the focus, and wait for text or state to follow. Some changes are made straight in the document
 * or on the media element, to show that the component notices what didn't come through its own
 * controls.
 */
import { countOf, setUpCatalogue } from "tests/kit/support";
import { eventually } from "tests/support/browser";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();

test("hooks follow size, scrolling and the pointer", async () => {
  const { page, button } = await openStory("hooks");
  const shows = (text: string) => page.getByText(text, { exact: true }).waitFor();
  await shows("Cut off");
  // Both sides are set to 424 px and the story then shows 400 × 225, a shape of 16 to 9, since 400
  // × 9 / 16 = 225.
  await page.locator(".resizable").evaluateAll((boxes) => {
    for (const box of boxes) box.setAttribute("style", "width: 424px; max-width: none; height: 424px");
  });
  await Promise.all([shows("400 × 225"), shows("Whole")]);

  await Promise.all([shows("Slide 1 is in view"), shows("Slide 6 is out of sight")]);
  await page.locator(".story-scroller").evaluate((scroller) => scroller.scrollTo(0, 1000));
  await Promise.all([shows("Slide 1 is out of sight"), shows("Slide 6 is in view")]);
  await button("Back to the top").click();
  await shows("Slide 1 is in view");

  // The page itself looks out for it, since it shows for a second only.
  const moved = page.waitForFunction(() =>
    [...document.querySelectorAll(".story-box")].some((box) => box.textContent === "The pointer moves"),
  );
  // The watch above must be running before this hover starts the movement, and is awaited only
  // afterwards.
  await page.getByText("The pointer rests").hover();
  await moved;
  await shows("The pointer rests");
});

test("stored state reaches another window, and survives a damaged entry", async () => {
  const { page, context, button } = await openStory("hooks");
  // A page of the same context shares localStorage with the first, and the browser sends storage
  // events to the other pages, not to the one that wrote.
  const other = await context.newPage();
  await other.goto(page.url());
  await button("Pressed 0 times").click();
  // This click counts on from the 1 received, so the 2 in the first window proves that the state
  // travels both ways.
  await other.getByText("Pressed 1 times").click();
  await button("Pressed 2 times").waitFor();
  // The entry can't be parsed, and the first window has to fall back to 0 instead of failing.
  await other.evaluate(() => localStorage.setItem("story-count", "{not transit"));
  await button("Pressed 0 times").waitFor();
});

test("a trap holds the focus until Escape or a press outside", async () => {
  const { page, button, press, focusIsOn } = await openStory("hooks");
  await button("Trap the focus").click();
  await focusIsOn(button("Tab goes round"));
  await press("Tab");
  // Tab has moved the focus to this button. Removing a focused element drops the focus to the
  // body, from where the trap must fetch it back.
  await button("until Escape").evaluate((node) => node.remove());
  await focusIsOn(button("Tab goes round"));
  await press("Escape");
  await focusIsOn(button("Trap the focus"));
  await press("Enter");
  await page.locator("h1").click();
  // The story disables the button once the trap has ended, which here is brought about by the
  // press on the heading.
  await eventually(() => button("Tab goes round").isDisabled()).toBe(true);
});

test("a finger's swipe has a direction", async () => {
  const { page, context } = await openStory("hooks", { hasTouch: true, viewport: { width: 1280, height: 1200 } });
  const { x = 0, y = 0 } = (await page.getByText("Swipe or tap").boundingBox()) ?? {};
  // The swipe is sent as raw touch points through the DevTools protocol. It goes 140 px to the
  // left and 4 px down, so the larger distance must decide the direction.
  const touch = await context.newCDPSession(page);
  await touch.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [{ x: x + 200, y: y + 30 }] });
  await touch.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints: [{ x: x + 60, y: y + 34 }] });
  await touch.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  await page.getByText("Swiped left").waitFor();
});

test("a media element and its state follow each other", async () => {
  const { page, button, press } = await openStory("media-controls");
  const audio = page.locator("audio");
  const time = page.getByRole("slider", { name: "Time" });
  // The length is known only once the audio's metadata has loaded, so the steps below have to wait
  // for it.
  await eventually(() => time.getAttribute("max")).toBe("8");
  await button("1 ×").click();
  await time.focus();
  // PageUp moves by a tenth of the range: 8 s / 10 = 0.8 s.
  await press("PageUp");
  expect(await audio.evaluate((media: HTMLAudioElement) => [media.playbackRate, media.currentTime])).toEqual([2, 0.8]);
  await button("Play").click();
  await eventually(async () => Number(await time.inputValue())).toBeGreaterThan(0.8);
  // Pausing the element itself, past the controls, shows that the button follows the media.
  await audio.evaluate((media: HTMLAudioElement) => media.pause());
  await button("Play").waitFor();
});

test("lazy pictures are made when they scroll into view", async () => {
  const { page } = await openStory("images");
  const last = page.locator(".story-scroller > :last-child");
  // Some pictures must exist first, or the zero for the last one would merely mean that nothing
  // had been drawn yet.
  await countOf(page.locator(".story-scroller img")).toBeGreaterThan(0);
  expect(await last.locator("img").count()).toBe(0);
  await last.scrollIntoViewIfNeeded();
  await countOf(last.locator("img")).toBe(1);
  await countOf(page.locator("figure .placeholder, figure .loading")).toBe(0);
});
