/*
 * Measures how fast the player turns to the next slide and whether its page grows over a long
 * deck. Both tests go through `present`, which stores a generated deck, opens it at the first
 * slide and lets it settle for 1.5 seconds before `pressNext` begins.
 */
import { entityMap } from "model/entities/fixtures";
import type { DocumentId } from "model/types";
import type { Page } from "playwright-core";
import { pressNext } from "tests/presenting/press-next";
import { counts, playerAt } from "tests/presenting/support";
import { deckOf } from "tests/slides/deck";
import { setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

async function present(count: number): Promise<Page> {
  const made = deckOf(count);
  // The generated document entity takes the id of the document being created; the other entities
  // stay as they are.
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

it.for([10, 300])("the next slide is on the screen within two frames of the key, in a deck of %i", async (count) => {
  const results = await pressNext(await present(count), 9, 300);
  // Of nine presses sorted by time, index 4 is the middle one. Its limit below is two frames at 60
  // a second: 2 * 1000 / 60 = 33.3 ms.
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
  // The order matters, as both counts come from the same page: 9 presses reach slide 10, and 290
  // more reach slide 300.
  const [after10, after300] = [await elementsAfter(9), await elementsAfter(290)];
  console.log(`Elements of the page after 10 slides: ${after10}; after 300: ${after300}`);
  expect(after300).toBeLessThanOrEqual(after10);
});
