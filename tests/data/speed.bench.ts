/*
 * Measures how long the browser's main thread works while somebody types or moves in a table, and
 * while a large CSV file is shown and scrolled. A stopwatch turns an action into ms of work by
 * reading a running total before and after it. The first test compares the cost of a key in a
 * small and a large table; the second holds the file against fixed limits.
 */
import { expect, it } from "vitest";
import { createDeck, type Editor, openEditor } from "../editor/support";
import { setUpOstrel } from "../support/browser";
import { cell, chooseFile, openSource, tableOf } from "./support";

const ostrel = setUpOstrel();

const FRAME_MS = 1000 / 60;
/** Between the keys of somebody who types fast. */
const KEY_MS = 80;
const KEYS = 40;

/**
 * The frame's callback runs before the paint and the timeout after it, so this ends when the frame
 * is drawn.
 */
const painted = ({ page }: Editor) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));

/** Gives the ms that the main thread works during an action. */
async function stopwatch({ app, page }: Editor) {
  const session = await app.context.newCDPSession(page);
  // Thread ticks count the time in which the thread runs, so the 80 ms between two keys add
  // nothing.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const busy = async () =>
    (await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")?.value ?? 0;
  return async (act: () => Promise<unknown>) => {
    const start = await busy();
    await act();
    // The total is in seconds: from 1.25 to 1.31 makes 60 ms.
    return ((await busy()) - start) * 1000;
  };
}

/** For each key, with the saves that come between them. */
async function keyCosts(rows: number, columns: number) {
  const filled = Array.from({ length: rows }, (_, row) =>
    Array.from({ length: columns }, (_, column) => `${row + column}`),
  );
  const sizes = { rows: Array(rows).fill(0.03), columns: Array(columns).fill(0.032) };
  const editor = await openEditor(ostrel, await createDeck(ostrel, [tableOf(filled, { fontSize: 0.4, sizes })]));
  const { keyboard } = editor.page;
  await editor.page.locator(".editable-table").waitFor();
  const cost = await stopwatch(editor);
  async function perKey(keys: readonly string[]): Promise<number> {
    async function type(): Promise<void> {
      for (let index = 0; index < KEYS; index++)
        await keyboard.press(keys[index % keys.length] ?? "", { delay: KEY_MS });
    }
    // Once for the compiler.
    await type();
    return (await cost(type)) / KEYS;
  }
  await editor.click(cell(editor, 1, 1), { count: 2 });
  // Eight keys that leave the cell as it was, so that the 40 presses, five rounds of them, do not
  // make the text longer.
  const writing = await perKey(["a", "Backspace", "b", "Backspace", "c", "d", "Backspace", "Backspace"]);
  await keyboard.press("Escape");
  // A round trip through four cells: (1,1), (1,2), (2,2), (2,1) and back, which fits into the
  // small table too.
  const moving = await perKey(["ArrowRight", "ArrowDown", "ArrowLeft", "ArrowUp"]);
  await editor.app.context.close();
  return { writing, moving };
}

it("takes at most twice as long for a key in a table of 25 × 25 as in one of 4 × 3", async () => {
  const [small, large] = [await keyCosts(3, 4), await keyCosts(25, 25)];
  for (const kind of ["writing", "moving"] as const) {
    console.log(`${kind}: ${small[kind].toFixed(1)} ms a key in 4 × 3, ${large[kind].toFixed(1)} ms in 25 × 25`);
    // A ratio depends less on the speed of the machine than ms do, and a soft check still reports
    // the second kind when the first fails.
    expect.soft(large[kind] / small[kind]).toBeLessThanOrEqual(2);
  }
}, 240_000);

it("shows a file of 10,000 rows within a second, and scrolls it within a frame", async () => {
  const editor = await openEditor(ostrel, await createDeck(ostrel, []));
  const { page } = editor;
  // The revenue has a comma in it, as in 1,100.50 for row 0, and so needs its quotes.
  const rows = Array.from(
    { length: 10_000 },
    (_, row) => `Night ${row},${row % 97},"1,${100 + (row % 800)}.50",${row % 13}%,${row}`,
  );
  await openSource(editor, "CSV file");
  const cost = await stopwatch(editor);
  const showing = await cost(async () => {
    await chooseFile(editor, ["Night,Seats,Revenue,Late,Number", ...rows].join("\n"));
    await page.locator('.data-grid [aria-rowindex="12"]').waitFor();
    await painted(editor);
  });
  // The page fetches its other scripts when it is idle; that is no part of a scroll.
  while ((await cost(() => page.waitForTimeout(1000))) > FRAME_MS);
  const steps: number[] = [];
  for (let step = 0; step < 60; step++) {
    const scroll = () => page.evaluate(() => document.querySelector(".data-grid")?.scrollBy(0, 120));
    steps.push(await cost(() => scroll().then(() => painted(editor))));
  }
  // Of 60 sorted steps this takes number 31, the higher one of the middle two.
  const median = steps.toSorted((a, b) => a - b)[steps.length / 2] ?? 0;
  const worst = Math.max(...steps);
  console.log(
    `shown after ${showing.toFixed(0)} ms; a step of the scroll takes ${median.toFixed(1)} ms, at most ${worst.toFixed(1)}`,
  );
  expect(showing).toBeLessThan(1000);
  expect(worst).toBeLessThan(FRAME_MS);
}, 120_000);
