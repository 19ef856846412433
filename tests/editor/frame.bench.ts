/*
 * Measures how much main-thread work a key press costs in the editor, once for moving through a
 * long deck and once for searching a long list. Both tests press their keys through costsOf, first
 * for a warm-up whose figures are dropped and then for the figures that count. The median is held
 * against the length of a frame, and the slowest key is only printed.
 */
import { randomUUID } from "node:crypto";
import { image, shape, text } from "playground/stories/slides/samples";
import { createDeck, openEditor } from "tests/editor/support";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { workspace } from "tests/support/documents";
import { median } from "tests/support/measures";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
const FRAME_MS = 1000 / 60;

const slideOf = (index: number) => [
  text("headline-big", [110, 100, 1700, 130], `Stop number ${index + 1}`),
  image([960, 300, 850, 480]),
  ...[0, 1, 2, 3, 4].map((column) => shape("wide-shape-2", [110 + column * 340, 860, 320, 120])),
];

/** Ms of the main thread's own time for each key, from handlers to paint, which a busy machine doesn't stretch. Ascending. */
async function costsOf({ page, context }: AppWindow, keys: readonly string[]): Promise<number[]> {
  const session = await context.newCDPSession(page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  async function workSoFar(): Promise<number> {
    // A timeout set within an animation frame runs after that frame's callbacks, so the drawing
    // that a key caused has its chance to be counted before the figure is read.
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));
    const { metrics } = await session.send("Performance.getMetrics");
    // The metric is in seconds. Without it the cost is NaN, which fails the limit, where a zero
    // would pass it.
    return 1000 * (metrics.find(({ name }) => name === "TaskDuration")?.value ?? Number.NaN);
  }
  const costs: number[] = [];
  for (const key of keys) {
    // Read anew for each key, so that work done between two keys is charged to neither.
    const before = await workSoFar();
    await page.keyboard.press(key);
    costs.push((await workSoFar()) - before);
  }
  await session.detach();
  return costs.sort((a, b) => a - b);
}

test("the next of 300 slides shows within two frames", async () => {
  const deck = await createDeck(ostrel, ...Array.from({ length: 300 }, (_, index) => slideOf(index)));
  const { app, page } = await openEditor(ostrel, deck);
  // Besides warming up, these ten keys lead from slide 1 to slide 11, so the first measured key
  // has to show "Stop number 12".
  await costsOf(app, Array<string>(10).fill("ArrowDown"));

  // Not awaited yet, because it settles only after a key. The listener stays, but a promise
  // settles once, so what counts is the text in the second frame after the first measured key.
  const drawn = page.evaluate(
    () =>
      new Promise((done) => {
        const read = () => done(document.querySelector("#read-layer")?.textContent);
        addEventListener("keydown", () => requestAnimationFrame(() => requestAnimationFrame(read)), true);
      }),
  );
  const costs = await costsOf(app, Array<string>(30).fill("ArrowDown"));
  console.log(`Next slide of 300: median ${median(costs).toFixed(1)} ms, slowest ${costs.at(-1)?.toFixed(1)} ms`);
  expect(await drawn).toContain("Stop number 12");
  // Far fewer items than the 300 slides may be in the page at a time.
  expect(await page.getByTestId("slide-item").count()).toBeLessThan(13);
  expect(median(costs) / FRAME_MS).toBeLessThanOrEqual(2);
});

test("the palette answers a key within a frame among 2,000 presentations", async () => {
  const deck = await createDeck(ostrel, []);
  const towns = ["Brack", "Inch", "Port Ansel", "Tarn", "Wick"];
  for (let batch = 0; batch < 10; batch++) {
    const dirents = Array.from({ length: 200 }, (_, index) => {
      const name = `${towns[index % towns.length]} timetable, week ${batch * 200 + index}`;
      return [
        randomUUID(),
        { data: { entryType: "document", documentId: randomUUID(), name }, meta: { type: "dirent" } },
      ];
    });
    await deck.writer.write(workspace, Object.fromEntries(dirents));
  }
  const { app, page } = await openEditor(ostrel, deck);
  await page.keyboard.press("Control+k");
  await page.getByTestId("quick-insert-menu").locator("input:focus").waitFor();
  // 2,000 entries were written, so more than that means at least one other is listed as well.
  await eventually(async () => (await app.sub("quick-menu/list")).searchItems?.length).toBeGreaterThan(2000);

  // Each query is typed and then deleted letter by letter: "ptw" makes 3 + 3 keys, all three make
  // 30. The field ends as it began, so the second pass repeats the first.
  const keys = ["brack", "week 19", "ptw"].flatMap((query) => [...query, ...[...query].map(() => "Backspace")]);
  await costsOf(app, keys);
  const costs = await costsOf(app, keys);
  console.log(
    `Palette, 2,000 presentations: median ${median(costs).toFixed(1)} ms, slowest ${costs.at(-1)?.toFixed(1)} ms`,
  );
  expect(median(costs) / FRAME_MS).toBeLessThanOrEqual(1);
});
