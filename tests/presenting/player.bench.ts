import { entityMap } from "model/entities/fixtures";
import type { DocumentId } from "model/types";
import type { Page } from "playwright-core";
import { counts, playerAt } from "tests/presenting/support";
import { deckOf } from "tests/slides/deck";
import { setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

async function present(count: number): Promise<Page> {
  const made = deckOf(count);
  const entities = (id: DocumentId) =>
    entityMap(
      ...Object.values(made.entities).map((entity) => (entity.kind === "document" ? { ...entity, id } : entity)),
    );
  const { documentId } = await (await Writer.signIn(ostrel.backend, "mara")).createDeck(undefined, { entities });
  const { page } = await ostrel.open({ as: "mara", at: playerAt(documentId) });
  await counts(page, `1 / ${count}`);
  await page.waitForTimeout(1500);
  return page;
}

/** For each key: the frames, and the ms, until the one that shows the next slide has been drawn. */
function pressNext(page: Page, times: number, pauseMs: number) {
  return page.evaluate(
    async ([times = 0, pauseMs]) => {
      const shown = () =>
        document.querySelector<HTMLElement>("[data-test-id=current-slide] .slide")?.dataset.slideIndex;
      const results: { frames: number; ms: number }[] = [];
      while (results.length < times) {
        const [before, start] = [shown(), performance.now()];
        document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowRight", bubbles: true }));
        let frames = 0;
        do {
          await new Promise(requestAnimationFrame);
          frames++;
        } while (shown() === before);
        // A message is the first thing to run after the frame's layout and paint.
        await new Promise((drawn) => {
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = drawn;
          port2.postMessage(0);
        });
        results.push({ frames, ms: performance.now() - start });
        await new Promise((rested) => setTimeout(rested, pauseMs));
      }
      return results;
    },
    [times, pauseMs],
  );
}

it.for([10, 300])("the next slide is on the screen within two frames of the key, in a deck of %i", async (count) => {
  const results = await pressNext(await present(count), 9, 300);
  const median = results.map(({ ms }) => ms).sort((a, b) => a - b)[4] ?? 0;
  const frames = Math.max(...results.map((result) => result.frames));
  console.log(`From the key to the next of ${count} slides: at most ${frames} frames, median ${median.toFixed(1)} ms`);
  expect(frames).toBeLessThanOrEqual(2);
  expect(median).toBeLessThan((2 * 1000) / 60);
});

it("after 300 slides the page holds no more elements than after 10", { timeout: 400_000 }, async () => {
  const page = await present(300);
  const elementsAfter = async (presses: number) => {
    await pressNext(page, presses, 40);
    await page.waitForTimeout(1000);
    return page.evaluate(() => document.querySelectorAll("*").length);
  };
  const [after10, after300] = [await elementsAfter(9), await elementsAfter(290)];
  console.log(`Elements of the page after 10 slides: ${after10}; after 300: ${after300}`);
  expect(after300).toBeLessThanOrEqual(after10);
});
