/*
 * Measures two costs in the real page: how many blocks are drawn again after a change, and how
 * long a deck takes to open. The first test reads the list of drawn blocks that the page keeps,
 * emptied before each `show`. The second compares the times of a small and a large deck with each
 * other, so the limit doesn't hang on the speed of the machine.
 */
import type { EntityMap } from "model/types";
import { group, html, shape, slide, text } from "playground/stories/slides/samples";
import { deckOf } from "tests/slides/deck";
import { type Stage, sharedStage } from "tests/slides/stage";
import { eventually } from "tests/support/browser";
import { expect, it } from "vitest";

const open = sharedStage();

it("draws the block that changed and nothing else of the slide", async () => {
  const stage = await open();
  const blocks = Array.from({ length: 60 }, (_, index) =>
    text("paragraph", [index * 20, index * 15, 400, 50], `Line ${index}`),
  );
  const members = [shape("ellipse", [0, 0, 100, 100]), shape("star", [100, 0, 100, 100])];
  const grouped = group([900, 100, 200, 100], members);
  const shown = slide([...blocks, grouped]);
  const changed = { ...(blocks[7] as (typeof blocks)[number]), body: html("Changed") };
  // Index 0 is falsy, so the first member stays as it was and just the second gets a new opacity.
  const recolored = members.map((member, index) => (index ? { ...member, opacity: 0.5 } : member));
  const edited = blocks.with(7, changed);
  // Every block crosses into the page as a new object, so not even its identity helps.
  async function drawnFor(children: typeof shown.children, width = 960): Promise<string[]> {
    // `splice(0)` empties the page's own list in place, so what is read after `show` belongs to
    // that one drawing.
    await stage.page.evaluate(() => window.stage.seen.drawn.splice(0));
    await stage.show({ ...shown, children }, { width });
    return (await stage.seen()).drawn;
  }

  const first = await drawnFor(shown.children);
  const afterEdit = await drawnFor([...edited, grouped]);
  const afterMemberEdit = await drawnFor([...edited, { ...grouped, children: recolored }]);
  // Each call differs from the one before in a single respect: here the order, next the width. The
  // recoloured member stays in, or its change back would count as a drawing.
  const afterRestacking = await drawnFor([{ ...grouped, children: recolored }, ...edited.toReversed()]);
  const afterResizing = await drawnFor([{ ...grouped, children: recolored }, ...edited.toReversed()], 500);

  console.log(
    `Of ${first.length} blocks, drawn after one changed: ${afterEdit.length}; after restacking: ${afterRestacking.length}; after resizing: ${afterResizing.length}`,
  );
  // 60 texts and the two members make 62, so the group itself isn't counted.
  expect([first.length, afterEdit, afterMemberEdit, afterRestacking, afterResizing]).toEqual([
    62,
    [changed.id],
    [members[1]?.id],
    [],
    [],
  ]);
});

/** ms from handing the document to the store until its slide and its thumbnails are laid out. */
function timeToOpen(stage: Stage, count: number): Promise<number> {
  // The deck crosses as a string and is parsed before the clock starts, so neither step is part of
  // the time. The loop looks once per frame, and reading the box at the end forces the layout into
  // the measurement.
  return stage.page.evaluate(
    async (json) => {
      const { documentId, entities } = JSON.parse(json) as { documentId: string; entities: EntityMap };
      const frame = () => new Promise(requestAnimationFrame);
      window.stage.clear();
      await frame();
      const start = performance.now();
      window.stage.openDeck(documentId, entities);
      while (!document.querySelector(".current-slide .text") || !document.querySelector(".slides-droppable .text"))
        await frame();
      document.body.getBoundingClientRect();
      return performance.now() - start;
    },
    JSON.stringify(deckOf(count)),
  );
}

it("opens 300 slides in at most twice the time of 10, and draws only the thumbnails in sight", async () => {
  const stage = await open();
  await stage.page.setViewportSize({ width: 1280, height: 800 });
  const times = { 10: [] as number[], 300: [] as number[] };
  // Both sizes take turns within a round, so a slow spell of the machine doesn't fall on one of
  // them alone.
  for (let round = 0; round < 9; round++)
    for (const count of [10, 300] as const) times[count].push(await timeToOpen(stage, count));
  // The best of each: what else the machine does only ever adds time.
  const [few, many] = [Math.min(...times[10]), Math.min(...times[300])];

  const thumbnails = stage.page.locator(".slides-droppable .slide");
  const atTop = await thumbnails.count();
  await stage.page.getByRole("listbox").evaluate((list) => list.scrollTo(0, list.scrollHeight));
  // The last slide's words appear once the list has caught up with the scrolling. Counting earlier
  // could still find the thumbnails of the top.
  await eventually(() => stage.page.locator(".slides-droppable").getByText("Stop number 300").count()).toBe(1);
  const atEnd = await thumbnails.count();

  console.log(
    `Opening 10 slides: ${few.toFixed(0)} ms, 300: ${many.toFixed(0)} ms (${(many / few).toFixed(2)} times); thumbnails drawn: ${atTop} at the top, ${atEnd} at the end`,
  );
  expect(many / few).toBeLessThanOrEqual(2);
  // Nine fit into the window.
  expect(Math.max(atTop, atEnd)).toBeLessThanOrEqual(12);
});
