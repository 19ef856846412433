/*
 * Compares the main-thread work of a nudge and of its undo in a deck of 3 slides and in one of
 * 300. Both editors stay open and are measured in alternating rounds, each round undoing the edits
 * it made so that the next starts from the same state. The medians of the rounds are then
 * compared, so one slow round does not decide the result.
 */
import { image, shape, text } from "playground/stories/slides/samples";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { median } from "tests/support/measures";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
const [ROUNDS, EDITS] = [5, 10];

/**
 * Seven blocks a slide. The shapes start at 110, 450, 790, 1130 and 1470 and are 320 wide, which
 * leaves gaps of 20.
 */
const slideOf = (index: number) => [
  text("headline-big", [110, 100, 1700, 130], `Stop number ${index + 1}`),
  image([960, 300, 850, 480]),
  ...[0, 1, 2, 3, 4].map((column) => shape("wide-shape-2", [110 + column * 340, 860, 320, 120])),
];

/**
 * The frame callback runs before the browser paints, so the timeout set inside it resolves only
 * once that frame's work is over.
 */
const painted = ({ page }: Editor) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));

/** Ms that the main thread works for each run of the keys, saving and sending included. */
async function costOf(editor: Editor, keys: readonly string[]): Promise<number> {
  const session = await editor.app.context.newCDPSession(editor.page);
  // Thread ticks count the time the thread really runs, so waiting for a busy processor is left
  // out.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const busy = async () =>
    ((await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")?.value ?? 0) *
    1000;
  const start = await busy();
  for (let edit = 0; edit < EDITS; edit++) {
    for (const key of keys) await editor.page.keyboard.press(key);
    await painted(editor);
  }
  // Leaves time for work that starts after the last frame, such as saving. Idle waiting adds
  // nothing to the task time.
  await editor.page.waitForTimeout(300);
  const cost = ((await busy()) - start) / EDITS;
  await session.detach();
  return cost;
}

test("a nudge and an undo cost with 300 slides at most 1.3 times what they cost with 3", async () => {
  const decks = [];
  for (const length of [3, 300]) {
    const editor = await openEditor(
      ostrel,
      await createDeck(ostrel, ...Array.from({ length }, (_, index) => slideOf(index))),
    );
    // Lands in the first shape, which spans 110 to 430 across and 860 to 980 down.
    await editor.click([270, 920]);
    decks.push({ editor, nudge: [] as number[], undo: [] as number[] });
  }
  // In turns, so that whatever else the machine does falls on both. The first round only warms up.
  for (let round = 0; round <= ROUNDS; round++) {
    for (const { editor, nudge, undo } of decks) {
      // Any other key ends a run of arrow keys, so each of these is stored.
      const nudged = await costOf(editor, ["ArrowRight", "Control"]);
      // Ten steps prove that each nudge was stored on its own. The ten undos then have to bring
      // the count back to 0, or the next round would start from another state.
      await eventually(() => editor.undoSteps()).toBe(EDITS);
      const undone = await costOf(editor, ["Control+z"]);
      await eventually(() => editor.undoSteps()).toBe(0);
      if (round === 0) continue;
      nudge.push(nudged);
      undo.push(undone);
    }
  }
  for (const action of ["nudge", "undo"] as const) {
    const [few = 0, many = 0] = decks.map((deck) => median(deck[action]));
    console.log(
      `${action}: ${few.toFixed(1)} ms with 3 slides, ${many.toFixed(1)} ms with 300: ${(many / few).toFixed(2)} times`,
    );
    // A soft check lets the undo still be measured against the limit when the nudge has failed.
    expect.soft(many / few).toBeLessThanOrEqual(1.3);
  }
});
