/*
 * Measures how long a large deck takes to appear while no fetch is answered, once coming from the
 * dashboard and once after a reload. The deck is first opened with the network up, which fills the
 * local store; then fetches are left hanging and the same text is waited for twice. The times are
 * printed, not held against a limit.
 */
import { deck } from "app/entities/fixtures";
import { buildPath } from "lib/router";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { dashboard, deckRoute, shownText, storedCount, typing } from "tests/sync/pages";
import { expect, test } from "vitest";

const [SLIDES, BLOCKS] = [200, 10];
const ostrel = setUpOstrel();

test("a deck of 200 slides opens from the local store without waiting for the network", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const { documentId } = await mara.createDeck(workspace, { entities: (id) => deck(SLIDES, BLOCKS, id) });
  await mara.push(documentId, [typing("Kept on this device")]);
  const app = await ostrel.open({ as: "mara", at: deckRoute(documentId) });
  // The network may fall silent only once the deck is stored: 200 slides of 10 blocks make 2000,
  // so the count has to pass that.
  await eventually(() => storedCount(app, "doc")).toBeGreaterThan(SLIDES * BLOCKS);
  await app.navigate(dashboard);

  // From here on no call is ever answered.
  await app.page.route("**/*", (route) => route.request().resourceType() === "fetch" || route.continue());
  async function timeUntilShown(open: () => Promise<unknown>): Promise<number> {
    const start = performance.now();
    await open();
    await shownText(app, "Kept on this device").waitFor();
    return Math.round(performance.now() - start);
  }
  const inWindow = await timeUntilShown(() =>
    app.dispatch(["router/navigate-to-path", buildPath(deckRoute(documentId))]),
  );
  // With "commit" the reload returns before the page has loaded, so the clock stops at the text
  // and not at the load event.
  const afterReload = await timeUntilShown(() => app.page.reload({ waitUntil: "commit" }));

  console.log(
    `${SLIDES} slides, no answers: shown after ${inWindow} ms from the dashboard, ${afterReload} ms from a reload`,
  );
  expect(await app.sub("document/slide-ids")).toHaveLength(SLIDES);
});
