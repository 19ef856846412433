/*
 * Measures whether long use makes the page hold on to more and more. Each test first does its work
 * a few times, so that what is loaded or cached once counts as there already, then takes a
 * measurement with `held`, repeats the work many times and measures again. `expectAboutTheSame`
 * compares the two as ratios, so a leak shows once it has grown with the repeats. The work has to
 * end in the state it began in, or the difference would be content and not a leak.
 */
import type { Route } from "lib/router";
import { everyKind } from "tests/editor/panel-blocks";
import { createDeck, openEditor } from "tests/editor/support";
import { openSpeakerView } from "tests/presenting/support";
import { type AppWindow, setUpOstrel } from "tests/support/browser";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
/**
 * One deck goes to warming up and 19 are measured.
 */
const [DECKS, SLIDES] = [20, 100];
/** Of 34 edits each. */
const [WARM_ROUNDS, ROUNDS, STEPS] = [5, 20, 34];
const [WARM_TALKS, TALKS] = [2, 8];
/** The page lets go of what nobody has asked for lately. */
const LET_GO_MS = 6000;

/** What the page still holds when all that can go is gone. */
async function held({ page, context }: AppWindow) {
  // The wait comes before the collecting: what the page hasn't yet let go of can't be collected.
  await page.waitForTimeout(LET_GO_MS);
  const session = await context.newCDPSession(page);
  await session.send("Performance.enable");
  // What ends with one collection may have held on to something else.
  for (let time = 0; time < 3; time++) await session.send("HeapProfiler.collectGarbage");
  const { metrics } = await session.send("Performance.getMetrics");
  await session.detach();
  // A metric that isn't reported counts as 0. Were it missing both times, the ratio would be NaN,
  // and the expectation would fail.
  const of = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? 0;
  return { megabytes: of("JSHeapUsedSize") / 1e6, elements: of("Nodes"), listeners: of("JSEventListeners") };
}

type Held = Awaited<ReturnType<typeof held>>;

/** Compiled code comes on top for a while, hence the room. */
function expectAboutTheSame(what: string, before: Held, after: Held): void {
  const told = (of: Held) => `${of.megabytes.toFixed(1)} MB, ${of.elements} elements, ${of.listeners} listeners`;
  console.log(`${what}: ${told(before)} before, ${told(after)} after`);
  // From 40 MB before, anything under 54 MB passes. Elements and listeners get less room: 1000
  // before allows up to 1099.
  expect(after.megabytes / before.megabytes).toBeLessThan(1.35);
  expect(after.elements / before.elements).toBeLessThan(1.1);
  expect(after.listeners / before.listeners).toBeLessThan(1.1);
}

test("twenty presentations, opened and closed, leave nothing behind", async () => {
  // `everyKind` is called anew for each slide, so that no two slides share block objects.
  const makeDeck = () => createDeck(ostrel, ...Array.from({ length: SLIDES }, () => Object.values(everyKind())));
  const first = await makeDeck();
  const others = [];
  while (others.length < DECKS - 1) others.push(await makeDeck());
  const app = await ostrel.open({ as: "mira" });
  async function openAndClose(route: Route): Promise<void> {
    await app.navigate(route);
    await app.page.locator("#read-layer .slide").waitFor();
    await app.page.getByTestId("back-to-dashboard").click();
    await app.page.locator(".presentation-card").first().waitFor();
  }

  // The first deck brings in the code that both pages need, so that it is part of `before`.
  await openAndClose(first.route);
  const before = await held(app);
  for (const { route } of others) await openAndClose(route);
  expectAboutTheSame(`${DECKS} presentations`, before, await held(app));
});

test("an hour's work on a slide leaves no more than a first look at each thing", async () => {
  const { shape, text } = everyKind();
  const editor = await openEditor(ostrel, await createDeck(ostrel, [shape, text]));
  const { page } = editor;
  async function press(...keys: readonly string[]): Promise<void> {
    for (const key of keys) await page.keyboard.press(key);
  }

  // The 34 edits of a round: five times six keys make 30, the two drags 32, and the letter typed
  // and deleted 34. `STEPS` only goes into the message, and has to follow when this changes.
  async function work(): Promise<void> {
    await editor.click(editor.block(shape.id));
    for (let copy = 0; copy < 5; copy++) {
      // Duplicate, move and delete are three changes, and three undos take them back, so the slide
      // ends each pass with the blocks it had.
      await press("Control+d", "ArrowLeft", "Backspace", "Control+z", "Control+z", "Control+z");
    }
    // Out by 40 and back by 40, so the shape doesn't wander off over the rounds.
    for (const by of [40, -40]) await editor.drag(editor.block(shape.id), [by, 0]);
    await press("Escape");
    await editor.click(editor.block(text.id), { count: 2 });
    // Keys pressed before the text has the focus would go to the editor instead.
    await page.locator("#read-layer .ProseMirror:focus").waitFor();
    await press("End", "s", "Backspace", "Escape", "Escape");
    for (const picker of ["title-bar-add-shape-btn", "add-slide-btn"]) {
      await page.getByTestId(picker).click();
      await page.locator("#modals [role=dialog]").waitFor();
      await press("Escape");
      // The next picker's dialog matches the same locator, so this one has to be gone first.
      await page.locator("#modals [role=dialog]").waitFor({ state: "detached" });
    }
  }

  for (let round = 0; round < WARM_ROUNDS; round++) await work();
  const before = await held(editor.app);
  for (let round = 0; round < ROUNDS; round++) await work();
  expectAboutTheSame(`${ROUNDS * STEPS} edits`, before, await held(editor.app));
});

test("talks with the speaker view leave nothing of its windows", async () => {
  const { text } = everyKind();
  // The second, empty slide gives the arrow key somewhere to go.
  const { app, page } = await openEditor(ostrel, await createDeck(ostrel, [text], []));
  async function talk(): Promise<void> {
    await page.getByTestId("title-bar-play-btn").click();
    const popup = await openSpeakerView(page);
    await popup.keyboard.press("ArrowRight");
    await popup.close();
    await page.keyboard.press("Escape");
    await page.getByTestId("player-edit-btn").click();
    // Back in the editor, so that the next talk finds the play button and a measurement sees the
    // same page as the one before.
    await page.locator("#read-layer .slide").waitFor();
  }

  for (let time = 0; time < WARM_TALKS; time++) await talk();
  const before = await held(app);
  for (let time = 0; time < TALKS; time++) await talk();
  expectAboutTheSame(`${TALKS} talks`, before, await held(app));
});
