/*
 * Measures how the dashboard copes with 2,000 presentations more than the samples. It times the
 * page with the samples alone, fills the workspace through a Writer, waits until the device has
 * stored the new list, and times the page again. Then it scrolls, counts late frames and drawn
 * slides, prints the figures and holds them to their limits. The order matters: the first timing
 * is the measure for the second.
 */
import { randomUUID } from "node:crypto";
import type { ObjectMap } from "api/objects";
import { entityToOps } from "model/entities/core";
import { deck } from "model/entities/fixtures";
import { params } from "tests/dashboard/support";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, it } from "vitest";

const COUNT = 2000;
const ostrel = setUpOstrel();
const at = { name: "dashboard", params } as const;

async function addPresentations(writer: Writer): Promise<void> {
  const ids = Array.from({ length: COUNT }, () => randomUUID());
  const dirents = ids.map((documentId, index) => [
    randomUUID(),
    { data: { entryType: "document", documentId, name: `Report ${index}` }, meta: { type: "dirent" } },
  ]);
  // All entries go in one write, while the contents follow one presentation at a time.
  await writer.write(workspace, Object.fromEntries(dirents) as ObjectMap);
  for (const id of ids)
    await writer.push(id, Object.values(deck(1, 2, id)).flatMap(entityToOps), { meta: { initial: true } });
  // Excerpts aren't written here but appear after the contents are pushed, so they are waited for.
  // The samples have some too, which is why the total must pass COUNT.
  await eventually(async () => Object.keys(await writer.live(workspace, "excerpt")).length).toBeGreaterThan(COUNT);
}

/** How many objects the device has kept. A page that is left sooner begins again with the list from before. */
function keptObjects(app: AppWindow): Promise<number> {
  return app.page.evaluate(
    () =>
      new Promise((resolve, reject) => {
        const opening = indexedDB.open("ostrel-objects-2");
        opening.onerror = reject;
        opening.onsuccess = () => {
          const counting = opening.result.transaction("objects").objectStore("objects").count();
          counting.onsuccess = () => resolve(counting.result);
          // Closing right after the request is fine: IndexedDB lets a transaction that has begun
          // finish before the connection closes.
          opening.result.close();
        };
      }),
  );
}

/** ms from the start of the page to its first card; the best of several, as the machine is shared. */
async function timeToCards(app: AppWindow): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < 5; round++) {
    await app.goto(at);
    // Without a card the result is null and the wait goes on. With one it is the page's own clock,
    // which starts at zero with each navigation.
    const shown = await app.page.waitForFunction(
      () => document.querySelector(".presentation-card") && performance.now(),
    );
    times.push(Number(await shown.jsonValue()));
    await app.page.locator(".presentation-card .slide").first().waitFor();
  }
  // Noise only adds time, so of 130, 118 and 145 ms the 118 counts.
  return Math.round(Math.min(...times));
}

/** The gaps between frames, ms, while the list scrolls at the speed of a quick wheel. */
function scrollFrames(app: AppWindow): Promise<number[]> {
  return app.page.locator(".dashboard").evaluate(async (column) => {
    const gaps: number[] = [];
    // The promise hands its resolve function to requestAnimationFrame, and so yields the timestamp
    // of the next frame. With 30 pixels a frame, 240 gaps cover up to 7,200 pixels.
    for (let last = await new Promise(requestAnimationFrame); gaps.length < 240; ) {
      column.scrollTop += 30;
      const now = await new Promise(requestAnimationFrame);
      gaps.push(now - last);
      last = now;
    }
    return gaps;
  });
}

it("with 2,000 presentations the dashboard opens again within twice the time, and scrolls smoothly", async () => {
  const app = await ostrel.open({ as: "mara", at });
  await app.page.getByTestId("presentation-card").first().waitFor();
  const few = await timeToCards(app);
  // Leaves the app, so that it doesn't take in the additions while they are written.
  await app.page.goto("about:blank");
  await addPresentations(await Writer.signIn(ostrel.backend, "mara"));
  await app.goto(at);
  await app.page.getByRole("link", { name: `Report ${COUNT - 1}` }).waitFor();
  // Each presentation brings a dirent and an excerpt, so 2,000 of them make 4,000 objects, and the
  // samples lift the number above that.
  await eventually(() => keptObjects(app)).toBeGreaterThan(2 * COUNT);
  const many = await timeToCards(app);

  const gaps = await scrollFrames(app);
  // At 60 frames a second a gap is about 16.7 ms, and one missed frame makes it about 33, so 25
  // lies between the two.
  const dropped = gaps.filter((gap) => gap > 25).length;
  await app.page.locator(".presentation-card .slide").first().waitFor();
  const drawn = await app.page.locator(".presentation-card .slide").count();
  console.log(
    `Dashboard opened again: ${few} ms with the samples, ${many} ms with ${COUNT} more (${(many / few).toFixed(2)} times, limit 2)\n` +
      `  ${drawn} slides drawn; ${dropped} of ${gaps.length} frames late while scrolling, the longest ${Math.round(Math.max(...gaps))} ms`,
  );
  // Soft expectations let the others report as well. If the samples took 120 ms, the full list may
  // take 240.
  expect.soft(many / few).toBeLessThanOrEqual(2);
  expect.soft(drawn).toBeLessThanOrEqual(30);
  expect.soft(dropped).toBe(0);
}, 600_000);
