/*
 * Measures how much main-thread time the long list takes for wheel steps and for keystrokes in its
 * search, and fails if a step exceeds a frame. The steps run in sequence over three rounds, and
 * the cheapest run of a step counts. The number of rows in the document is watched along the way,
 * since the speed depends on drawing few of them.
 */
import { setUpCatalogue } from "tests/kit/support";
import { expect, test } from "vitest";

const openStory = setUpCatalogue();
const FRAME_MS = 1000 / 60;

test("a list of 10,000 rows scrolls and filters within a frame", async () => {
  const { page, context } = await openStory("lists");
  const rows = page.locator("#long [role=option]");
  const profiler = await context.newCDPSession(page);
  // The thread's own time, which a busy machine doesn't stretch as it does the clock's.
  await profiler.send("Performance.enable", { timeDomain: "threadTicks" });
  let mostRows = 0;

  async function workSoFar(): Promise<number> {
    // The timeout set inside the frame callback runs after that frame is painted, so the reading
    // includes the paint.
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));
    const { metrics } = await profiler.send("Performance.getMetrics");
    // The metric is in seconds. If it is missing, NaN carries through to the result and fails the
    // comparison with the frame.
    return 1000 * (metrics.find(({ name }) => name === "TaskDuration")?.value ?? Number.NaN);
  }

  /** ms of the main thread for each step, from handlers to paint; the best of three rounds. Ascending. */
  async function costs<Step>(steps: readonly Step[], take: (step: Step) => Promise<void>): Promise<number[]> {
    const best: number[] = [];
    // The whole sequence is repeated rather than single steps, because a step builds on the one
    // before it.
    for (const [index, step] of [1, 2, 3].flatMap(() => [...steps.entries()])) {
      const before = await workSoFar();
      await take(step);
      best[index] = Math.min(best[index] ?? Infinity, (await workSoFar()) - before);
      mostRows = Math.max(mostRows, await rows.count());
    }
    return best.sort((a, b) => a - b);
  }

  await rows.first().hover();
  const scroll = await costs(Array<number>(20).fill(2400), (by) => page.mouse.wheel(0, by));
  // Guards against measuring a list that never moved: 60 wheel steps of 2400 px over rows of 32 px
  // come to 4,500 rows.
  expect(Number(await rows.first().getAttribute("aria-posinset"))).toBeGreaterThan(2000);

  await page.getByRole("combobox", { name: "Find a train" }).focus();
  // As many Backspaces follow as there were characters, so the next query and the next round start
  // from an empty search.
  const keys = ["train 1", "zurich to", "tmt", "9999"].flatMap((query) => [
    ...query,
    ...[...query].map(() => "Backspace"),
  ]);
  const filter = await costs(keys, (key) => page.keyboard.press(key));

  for (const [name, spent] of Object.entries({ scroll, filter })) {
    const slowest = Math.max(...spent);
    console.log(
      `10,000 rows, ${name}: median ${spent[spent.length >> 1]?.toFixed(1)} ms, slowest ${slowest.toFixed(1)} ms`,
    );
    // A soft expectation lets the filter figures be printed even if scrolling was too slow.
    expect.soft(slowest / FRAME_MS).toBeLessThan(1);
  }
  expect(mostRows).toBeLessThanOrEqual(15);
});
