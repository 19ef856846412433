/*
 * Measures what a keystroke costs the main thread in three decks: one with a short text, one with
 * a long text and one with many slides. For each deck the same sentence is typed three times into
 * one block, and the growth of the browser's TaskDuration metric is divided by the number of keys.
 * The test then holds the three results against two limits in milliseconds and one ratio.
 */
import { text } from "playground/stories/slides/samples";
import { createDeck, openEditor } from "tests/editor/support";
import { setUpOstrel } from "tests/support/browser";
import { bodyOf, writeIn } from "tests/text/support";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();
const WORDS = "the night train leaves at nine ";
/** A quick typist's. */
const KEY_PAUSE_MS = 90;

/** ms of the main thread for each key, with all that follows from it; the best of three rounds. */
async function timePerKey(words: number, slides: number): Promise<number> {
  // Each paragraph holds 4 times 5 words, so 2000 words make 100 paragraphs and 20 make one.
  const body = `<p>${"brack inch hallow ansel tarn ".repeat(4)}</p>`.repeat(words / 20);
  const block = text("small-text", [100, 100, 1700, 900], body);
  const others = Array.from({ length: slides - 1 }, (_, index) => [text("paragraph", [100, 100, 900, 60], `${index}`)]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, [block], ...others));
  await writeIn(editor, block.id);
  await editor.page.keyboard.press("Control+Home");
  const session = await editor.app.context.newCDPSession(editor.page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const busy = async () =>
    1000 *
    ((await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")?.value ?? 0);
  const times: number[] = [];
  for (let round = 1; round <= 3; round++) {
    const start = await busy();
    await editor.page.keyboard.type(WORDS, { delay: KEY_PAUSE_MS });
    // Work that starts only after the last key still counts towards its round.
    await editor.page.waitForTimeout(400);
    times.push(((await busy()) - start) / WORDS.length);
  }
  await bodyOf(editor, block.id).toContain(WORDS.repeat(3));
  await editor.page.close();
  return Math.min(...times);
}

it("takes a key in 8 ms, in a long text in twice that, and hardly notices a large deck", async () => {
  const [short, long, large] = [await timePerKey(20, 10), await timePerKey(2000, 10), await timePerKey(20, 300)];
  console.log(
    `ms for a key in 20 words: ${short.toFixed(1)}; in 2,000: ${long.toFixed(1)}; among 300 slides: ${large.toFixed(1)}`,
  );
  expect.soft(short).toBeLessThanOrEqual(8);
  expect.soft(long).toBeLessThanOrEqual(16);
  expect.soft(large / short).toBeLessThanOrEqual(1.3);
});
