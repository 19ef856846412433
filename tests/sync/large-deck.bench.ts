/*
 * Times a deck of 200 slides with ten blocks each, first opened from the local store and then
 * followed from a second window. The first test is about dependence more than speed: once the
 * store is filled, fetches and longer timers are made to hang, so an opening that waits for either
 * doesn't show the text and the test fails. The times are logged, and only the median between the
 * windows is held to a limit.
 */
import { buildPath } from "lib/router";
import { deck } from "model/entities/fixtures";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { dashboard, deckRoute, shownText, storedCount, type, typing } from "tests/sync/pages";
import { expect, test } from "vitest";

const [SLIDES, BLOCKS] = [200, 10];
const ostrel = setUpOstrel();

/** In the page. */
function stopTimeouts(): void {
  // The original is kept because the replacement calls it. Timers below 100 ms run as before,
  // while longer ones get the id 0 and aren't started.
  const start = window.setTimeout.bind(window);
  Object.assign(window, { setTimeout: (run: () => void, ms = 0) => (ms < 100 ? start(run, ms) : 0) });
}

test("a deck of 200 slides opens from the local store without waiting for the network", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const { documentId } = await mara.createDeck(workspace, { entities: (id) => deck(SLIDES, BLOCKS, id) });
  await mara.push(documentId, [typing("Kept on this device")]);
  const app = await ostrel.open({ as: "mara", at: deckRoute(documentId) });
  // The blocks alone make 200 × 10 = 2,000, so the network isn't cut while the deck is only partly
  // stored.
  await eventually(() => storedCount(app, "doc")).toBeGreaterThan(SLIDES * BLOCKS);
  await app.navigate(dashboard);

  // From here on no call is ever answered.
  await app.page.route("**/*", (route) => route.request().resourceType() === "fetch" || route.continue());
  // Nor does any patience run out: what waits for an answer, however briefly, waits for ever.
  await app.page.addInitScript(stopTimeouts);
  // An init script acts only on documents loaded later, such as the reload below, so the page that
  // is already open is patched directly.
  await app.page.evaluate(stopTimeouts);
  async function timeUntilShown(open: () => Promise<unknown>): Promise<number> {
    const start = performance.now();
    await open();
    await shownText(app, "Kept on this device").waitFor();
    return Math.round(performance.now() - start);
  }
  const inWindow = await timeUntilShown(() =>
    app.dispatch(["router/navigate-to-path", buildPath(deckRoute(documentId))]),
  );
  // Returning at commit leaves the wait for the text to end the measurement, and not the page's
  // load event.
  const afterReload = await timeUntilShown(() => app.page.reload({ waitUntil: "commit" }));

  console.log(
    `${SLIDES} slides, no answers: shown after ${inWindow} ms from the dashboard, ${afterReload} ms from a reload`,
  );
  expect(await app.sub("document/slide-ids")).toHaveLength(SLIDES);
});

test("a change to such a deck shows in somebody else's window in well under a second", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const { documentId } = await mara.createDeck(workspace, { entities: (id) => deck(SLIDES, BLOCKS, id) });
  const at = deckRoute(documentId);
  const [one, other] = [await ostrel.open({ as: "mara", at }), await ostrel.open({ as: "tomas", at })];
  const times = [];
  for (let change = 0; change < 15; change++) {
    const start = performance.now();
    // The number makes each text new, so that the wait isn't met by what the last round left on
    // the page.
    await type(one, `Change ${change}`);
    await other.page.waitForFunction((text) => document.body.textContent.includes(text), `Change ${change}`);
    times.push(Math.round(performance.now() - start));
  }
  // 15 >> 1 is 7, the middle index of 15 sorted times; a single slow round doesn't move it.
  const median = times.toSorted((a, b) => a - b)[times.length >> 1];
  console.log(`From window to window: median ${median} ms, slowest ${Math.max(...times)} ms`);
  // By polling it would be seconds.
  expect(median).toBeLessThan(1000);
});
