/*
 * Measures in a real browser what one move of a pointer gesture costs the page's main thread. A
 * deck is built and the front block of its first slide selected; `grip` then presses the mouse on
 * a target and hands back `round`, which sends a fixed run of moves and divides the busy time by
 * their number. The first benchmark holds dragging, sizing and turning to a budget in
 * milliseconds. The second keeps a drag open in a short and in a long deck and compares the two,
 * so it depends less on how fast the machine is.
 */
import type { SlideChild } from "app/editor/operations/edit";
import type { Point } from "lib/geometry";
import { shape, text } from "playground/stories/slides/samples";
import type { Locator } from "playwright-core";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { setUpOstrel } from "tests/support/browser";
import { median, timesAsLong } from "tests/support/measures";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();
const MOVES = 120;
const TURNS = 4;
const BUDGET_MS = 3;

/** Texts and shapes all over the slide, and on top of them the one that is dragged. */
function crowd(count: number): readonly SlideChild[] {
  const others = Array.from({ length: count - 1 }, (_, index) => {
    // The remainders scatter the blocks but give the same slide in each run: index 5 gets left
    // 1985 % 1700 = 285, top 1055 % 1000 = 55 and width 150 + 5 * 9 = 195.
    const place = [(index * 397) % 1700, (index * 211) % 1000, 150 + (index % 7) * 9, 50] as const;
    return index % 2 ? text("small-text", place, `Stop ${index}`) : shape("ellipse", place);
  });
  return [...others, shape("rectangle", [800, 400, 300, 200])];
}

/** Ms that the page's main thread is busy, style, layout and paint included. */
async function busyTime({ app }: Editor, run: () => Promise<void>): Promise<number> {
  const session = await app.context.newCDPSession(app.page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  // `TaskDuration` is a running total in seconds, so the difference of two readings is the cost of
  // `run`. A missing metric gives NaN, which carries through to the figures and fails the
  // comparison with the budget.
  const read = async () =>
    (await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")?.value ??
    Number.NaN;
  const before = await read();
  await run();
  const spent = (await read()) - before;
  await session.detach();
  return spent * 1000;
}

/** Takes hold of what lies there; then `round` tells what each move of the real pointer costs, one in a frame. */
async function grip(editor: Editor, from: Locator) {
  const { mouse, keyboard } = editor.page;
  const box = await from.boundingBox();
  const [x, y]: Point = box ? [box.x + box.width / 2, box.y + box.height / 2] : [0, 0];
  await mouse.move(x, y);
  await mouse.down();
  await mouse.move(x + 5, y + 5);
  const moveTo = await editor.barePointer();
  const moveAround = async () => {
    for (let move = 0; move < MOVES; move++)
      await moveTo(x + 90 * Math.sin(move / 9), y + 50 * Math.sin(move / 14) + 8);
  };
  return {
    round: async () => (await busyTime(editor, moveAround)) / MOVES,
    letGo: async () => {
      // Escape comes before the button is released, so the drag is dropped instead of stored, and
      // the next gesture finds the block where it was.
      await keyboard.press("Escape");
      await mouse.up();
    },
  };
}

/** The best of some rounds: the first is cold, and the machine's other work disturbs some. */
async function perMove(editor: Editor, from: Locator): Promise<number> {
  const { round, letGo } = await grip(editor, from);
  const costs: number[] = [];
  for (let turn = 0; turn < TURNS; turn++) costs.push(await round());
  await letGo();
  return Math.min(...costs);
}

async function plainElement(editor: Editor): Promise<number> {
  const element = await editor.page.evaluateHandle(() => {
    const plain = document.body.appendChild(document.createElement("div"));
    plain.id = "plain";
    plain.style.cssText =
      "position:fixed;left:500px;top:300px;width:80px;height:80px;background:red;z-index:99999;will-change:transform";
    // The capture keeps the moves coming when the pointer leaves the 80 px square. Its centre is
    // at (540, 340), hence the offsets taken off in the handler below.
    plain.onpointerdown = ({ pointerId }) => plain.setPointerCapture(pointerId);
    plain.onpointermove = ({ clientX, clientY }) => {
      plain.style.transform = `translate(${clientX - 540}px, ${clientY - 340}px)`;
    };
    return plain;
  });
  const cost = await perMove(editor, editor.page.locator("#plain"));
  await element.evaluate((plain) => plain.remove());
  return cost;
}

async function openOn(...slides: readonly (readonly SlideChild[])[]) {
  const editor = await openEditor(ostrel, await createDeck(ostrel, ...slides));
  // The last block of the first slide lies on top, so the click reaches it. It has to be selected
  // before its handles can be gripped.
  const block = editor.block(slides[0]?.at(-1)?.id ?? "");
  await editor.app.dispatch(["option-panels/open", "design"]);
  await editor.click(block);
  return { editor, block };
}

it.each([
  [50, BUDGET_MS],
  [500, 2 * BUDGET_MS],
])("drags, sizes and turns one of %i blocks in %i ms for each move", async (count, budget) => {
  const { editor, block } = await openOn(crowd(count));
  const costs = {
    drag: await perMove(editor, block),
    resize: await perMove(editor, editor.handle("bottom-right")),
    rotate: await perMove(editor, editor.page.locator(".rotation-handler")),
  };
  // The plain element is printed for comparison and stays out of the assertion, which takes the
  // slowest of the three gestures.
  const figures = Object.entries({ ...costs, "a plain element": await plainElement(editor) });
  console.log(
    `${count} blocks, ms for each move: ${figures.map(([name, ms]) => `${name} ${ms.toFixed(2)}`).join(", ")}`,
  );
  expect(Math.max(...Object.values(costs))).toBeLessThanOrEqual(budget);
});

it("drags in a deck of 300 slides at the cost of one of 3", async () => {
  const grips = [];
  for (const count of [3, 300]) {
    const { editor, block } = await openOn(crowd(50), ...Array.from({ length: count - 1 }, () => crowd(8)));
    // Neither grip is let go, so both drags are still open while the rounds alternate between
    // them.
    grips.push({ ...(await grip(editor, block)), costs: [] as number[] });
  }
  // In turns, so that whatever else the machine does falls on both. That halves or doubles the cost of a round, but
  // seldom between one and the next.
  for (let turn = 0; turn < 2 * TURNS; turn++) for (const { round, costs } of grips) costs.push(await round());
  const [few = [], many = []] = grips.map(({ costs }) => costs);
  const ratio = timesAsLong(many, few);
  console.log(
    `A move costs ${median(few).toFixed(2)} ms with 3 slides, ${median(many).toFixed(2)} ms with 300: ${ratio.toFixed(2)} times`,
  );
  expect(ratio).toBeLessThanOrEqual(1.3);
});
