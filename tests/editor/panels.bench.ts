/*
 * Measures the main thread's work for selecting a block and for each move of a dragged slider or
 * colour, on a slide with 50 blocks. `costOf` repeats an act and compares the browser's task time
 * before and after; `costOfDragging` runs it with the mouse button held. The test prints the three
 * costs and then checks them against their limits.
 */
import { shape, text } from "playground/stories/slides/samples";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

const FRAME_MS = 1000 / 60;
const MOVES = 60;
const TURNS = 4;
/**
 * Ten columns and five rows, 190 apart. Even ones are shapes: block 22 is the one at x 380, y 480,
 * and it has the fill colour the test needs.
 */
const blocks = Array.from({ length: 50 }, (_, index) => {
  const place = [(index % 10) * 190, 100 + Math.floor(index / 10) * 190, 170, 120] as const;
  return index % 2 ? text("paragraph", place, `Block ${index}`) : shape("rectangle", place);
});

/** Ms of the main thread's own work, for each time. The best of some rounds: the first is cold, others may be disturbed. */
async function costOf({ app, page }: Editor, act: (time: number) => Promise<unknown>): Promise<number> {
  const session = await app.context.newCDPSession(page);
  // Counts processor time of the thread, so waiting between moves costs nothing.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const busy = async () =>
    (await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")?.value ?? 0;
  const costs: number[] = [];
  for (let turn = 0; turn < TURNS; turn++) {
    const start = await busy();
    for (let time = 0; time < MOVES; time++) await act(time);
    // The metric is in seconds: 0.12 s over 60 moves makes 2 ms each.
    costs.push((((await busy()) - start) * 1000) / MOVES);
  }
  return Math.min(...costs);
}

async function costOfDragging(editor: Editor, selector: string): Promise<number> {
  const { mouse } = editor.page;
  const control = editor.page.locator(selector).first();
  await control.hover();
  const { x = 0, y = 0, width = 0, height = 0 } = (await control.boundingBox()) ?? {};
  await mouse.down();
  const moveTo = await editor.barePointer();
  // Goes from 10% of the width to about 89%, then jumps back for the next turn, so the button is
  // never released between turns.
  const cost = await costOf(editor, (time) => moveTo(x + width * (0.1 + (0.8 * time) / MOVES), y + height / 2));
  await mouse.up();
  return cost;
}

it("shows another block's panel within two frames, and follows a slider or a colour in 5 ms a move", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, blocks));
  // Times run to 59, so the last ten select the first ten blocks again.
  const select = (index: number) => editor.app.dispatch(["editor/select", { blocks: [blocks[index % 50]?.id ?? ""] }]);
  const nextFrame = () => editor.page.evaluate(() => new Promise(requestAnimationFrame));
  // Waiting for a frame brings the drawing into the measured time.
  const selecting = await costOf(editor, (time) => select(time).then(nextFrame));
  await select(22);
  const slider = await costOfDragging(editor, ".opacity-slider-row .slider");
  await editor.page.getByTestId("color-picker:fill-color").click();
  await editor.page.locator(".color-swatch.add").click();
  const color = await costOfDragging(editor, ".color-picker-editor-popover [role=slider]");

  console.log(
    `With 50 blocks: selecting ${selecting.toFixed(1)} ms; a slider's move ${slider.toFixed(1)} ms; a colour's ${color.toFixed(1)} ms`,
  );
  // One step for each drag, which also proves that both really changed the block.
  expect(await editor.undoSteps()).toBe(2);
  expect(selecting / FRAME_MS).toBeLessThan(2);
  expect(Math.max(slider, color) / 5).toBeLessThan(1);
}, 180_000);
