/*
 * Counts how many cards of the template gallery and the slide picker hold a drawn picture, and
 * times the main thread while the slide picker is opened again. Both tests get their counts from
 * one helper that reads the cards in a single pass. The second one hands its first count on to the
 * timing, where it is the mark at which a reopened picker is taken as drawn.
 */
import type { Locator } from "playwright-core";
import { params } from "tests/dashboard/support";
import { createDeck, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { picker, slidePicker } from "tests/templates/support";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/** Of the cards: how many there are, how many are drawn, and how many of those lie beyond the window. */
async function drawn(cards: Locator, picture: string) {
  // Counting too early could find nothing drawn, and zero would pass both checks in the tests.
  await eventually(() => cards.locator(picture).count()).toBeGreaterThan(5);
  return cards.evaluateAll((all, selector) => {
    const pictured = all.filter((card) => card.querySelector(selector));
    const unseen = pictured.filter((card) => card.getBoundingClientRect().top > innerHeight);
    return { cards: all.length, drawn: pictured.length, unseen: unseen.length };
  }, picture);
}

it("the gallery draws only what is in sight", async () => {
  const app = await ostrel.open({ as: "mira", at: { name: "template-picker", params } });
  const figures = await drawn(picker(app).locator(".template-card-preview"), "img, .slide");
  console.info("Gallery:", figures);
  expect(figures.drawn).toBeLessThan(figures.cards);
  expect(figures.unseen).toBe(0);
});

it("the slide picker draws only what is in sight, and shows within 100 ms when it is opened again", async () => {
  const { app, page } = await openEditor(ostrel, await createDeck(ostrel, []));
  await page.getByTestId("add-slide-btn").click();
  const figures = await drawn(slidePicker(app).locator(".slide-card"), ".slide");

  // The main thread's own time, which a busy machine doesn't stretch.
  const session = await app.context.newCDPSession(page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  // The metric is in seconds, hence the factor.
  const busy = async () =>
    1000 *
    ((await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")?.value ?? 0);
  const untilDrawn = (count: number) =>
    page.evaluate(async (wanted) => {
      // Click and wait both run inside the page, so no round trips fall between them.
      document.querySelector<HTMLElement>(".add-slide-button")?.click();
      while (document.querySelectorAll(".slide-card .slide").length < wanted) await new Promise(requestAnimationFrame);
    }, count);
  const times: number[] = [];
  for (let round = 0; round < 5; round++) {
    await page.keyboard.press("Escape");
    // Slides of a picker still closing would satisfy the next count at once.
    await slidePicker(app).waitFor({ state: "detached" });
    const start = await busy();
    await untilDrawn(figures.drawn);
    times.push(Math.round((await busy()) - start));
  }
  console.info("Slide picker:", figures, "ms until all in sight are drawn:", times);
  expect(figures.drawn).toBeLessThan(figures.cards);
  expect(figures.unseen).toBe(0);
  // The median of five rounds: sorted times of 40, 42, 45, 48 and 300 give 45, so one slow round
  // does no harm.
  expect(times.toSorted((a, b) => a - b)[2]).toBeLessThan(100);
});
