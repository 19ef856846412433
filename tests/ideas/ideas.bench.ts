/*
 * Measures how long the layout ideas for a slide take and how much they block the page's main
 * thread. Each kind of slide is visited in one editor while the browser records a trace, and two
 * marks per visit fence off the run within it. Afterwards the tasks in the trace are assigned to
 * runs by counting the marks before them. The wall time comes from the app's own record of the
 * run, the blocking time from the trace.
 */
import { sum } from "lib/number";
import { image, shape, text } from "playground/stories/slides/samples";
import { openEditor } from "tests/editor/support";
import { ordinarySlides } from "tests/ideas/ordinary-slides";
import { createTemplateDeck, ideasButton } from "tests/ideas/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/**
 * Fifteen blocks in five columns 350 apart, from x 100 to x 1500; the last pictures end at 1800.
 */
const crowded = () =>
  [0, 1, 2, 3, 4].flatMap((index) => [
    image([100 + 350 * index, 100, 300, 300]),
    text("paragraph", [100 + 350 * index, 450, 300, 100], `Picture ${index}`),
    shape("star", [100 + 350 * index, 700, 200, 200]),
  ]);

interface Task {
  readonly name: string;
  /** µs since a start of the browser's, and of the thread's own time. */
  readonly ts: number;
  readonly tdur?: number;
  readonly tid: number;
}

it("a run ends within a second, and never holds the page for more than 50 ms", { timeout: 180_000 }, async () => {
  const slides = Object.entries({ ...ordinarySlides(ostrel.backend.url), "five of each": crowded() });
  const deck = await createTemplateDeck(ostrel.backend, "Seed round", [], ...slides.map(([, blocks]) => blocks));
  const editor = await openEditor(ostrel, deck);
  const { app, page } = editor;
  const session = await app.context.newCDPSession(page);
  const tasks: Task[] = [];
  session.on("Tracing.dataCollected", ({ value }) => tasks.push(...(value as unknown as Task[])));
  await session.send("Tracing.start", { categories: "-*,disabled-by-default-devtools.timeline,blink.user_timing" });

  const times: Record<string, number> = {};
  for (const [index, [name]] of slides.entries()) {
    // The deck begins with an empty slide, so the slide measured at index 0 has the id at index 1.
    await app.dispatch(["editor/go-to-slide", deck.slideIds[index + 1] ?? ""]);
    if (index === 0) await ideasButton(editor).click();
    await eventually(async () => typeof (await app.sub("suggestions/current"))).toBe("object");
    const [{ trace = [] } = {}] = await app.sub("suggestions/runs");
    const [start = 0, end = 0] = [trace[0]?.start, trace.at(-1)?.end];
    times[name] = Math.round(end - start);
    // Until the cards are drawn too.
    await page.evaluate(async (startTime) => {
      for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
      // The first mark is set back to the run's start and the second falls on the present, so each
      // visit leaves a pair. This needs the run's times to be on the page's performance clock.
      performance.mark("run", { startTime });
      performance.mark("run");
    }, start);
  }
  // Set up before the end is asked for, so that the event can't come before its listener.
  const ended = new Promise((resolve) => session.once("Tracing.tracingComplete", resolve));
  await Promise.all([session.send("Tracing.end"), ended]);

  // The main thread's own time, which a busy machine stretches less.
  const marks = tasks.filter(({ name }) => name === "run").sort((a, b) => a.ts - b.ts);
  // A mark counts from 2 ms before its time: one at 10000 µs counts for a task that starts at
  // 8500. An odd count lies inside a run, and run 1 has count 3, after both marks of run 0 and its
  // own first.
  const marksUntil = ({ ts }: Task) => marks.filter((mark) => mark.ts - 2000 <= ts).length;
  const onPage = tasks.filter((task) => task.name === "RunTask" && task.tid === marks[0]?.tid);
  const held = onPage.filter((task) => marksUntil(task) % 2 === 1);
  const longest = Math.max(...held.map(({ tdur = 0 }) => tdur / 1000));
  const work = slides.map(([name], index) => {
    const own = held.filter((task) => marksUntil(task) === 2 * index + 1);
    return [name, Math.round(sum(own.map(({ tdur = 0 }) => tdur / 1000)))] as const;
  });
  console.info("ms of work on the main thread for a run:", Object.fromEntries(work));
  console.info("ms until it has ended:", times, `longest of ${held.length} tasks: ${longest.toFixed(0)} ms`);
  // Without held tasks the longest would be minus infinity and pass the next check, so there must
  // be more of them than slides.
  expect(held.length).toBeGreaterThan(slides.length);
  expect(longest).toBeLessThan(50);
  expect(Math.max(...Object.values(times))).toBeLessThan(1000);
});
