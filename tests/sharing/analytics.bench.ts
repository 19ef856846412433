/*
 * Times how long the analytics modal takes to show its first rows, for a presentation with 100
 * visits per channel and for one with 10,000. A few real visits go through the backend, SQL
 * multiplies them, and a browser then opens the modal on four targets for each deck. The limit is
 * a ratio between the two sizes, so it needs no fixed number of milliseconds.
 */
import type { DocumentId } from "model/types";
import type { Page } from "playwright-core";
import { makeTalk, slideId } from "tests/presenting/support";
import { editorAt, look, makeLink, openLink, tokensIn } from "tests/sharing/support";
import { setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/** One real visit by a managed link, one by the public link and one of a member, and copies of each over three months. */
async function visitedDeck(mara: Writer, count: number): Promise<DocumentId> {
  const { backend } = ostrel;
  const documentId = await makeTalk(mara);
  await mara.client.call("/publish-document", { documentId, editorId: mara.editorId });
  const [visit] = await tokensIn(await openLink(backend, await makeLink(mara, documentId)));
  // A visit token, nothing, or a member's sign-in decides which channel the look is counted for.
  for (const who of [{ visit }, {}, { as: mara }])
    await look(backend, { documentId, slideIds: [1, 2, 4, 5].map(slideId), ...who });
  // n runs from 1 to count - 1, so with the real visit each channel has exactly count: 99 copies
  // and 1 for 100. Their starts go back over 7,776,000,000 ms, or 90 days, which is 21.6 hours
  // between copies for 100 visits.
  backend.sql(
    `WITH RECURSIVE copies (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM copies WHERE n + 1 < ?)
     INSERT INTO viewings SELECT NULL, documentId, channel, n, userId, editorId, n, startedAt - n * (7776000000 / ?),
       seqId, device, browser, countsSlides, 1, opens FROM viewings, copies WHERE documentId = ?`,
    count,
    count,
    documentId,
  );
  // The copies have their number as session id, four digits at most, and the length test picks
  // them by that.
  backend.sql(
    `INSERT INTO slideOpens SELECT viewingId, slideId, startedAt FROM viewings JOIN slideTallies USING (documentId, channel)
     WHERE documentId = ? AND length(sessionId) < 10`,
    documentId,
  );
  return documentId;
}

/** ms from the wish to the first row of visits; the best of several, as the machine is shared. */
async function timeToRows(page: Page, target: object): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < 7; round++) {
    // The clock starts and stops inside the page, so the way between test and browser isn't
    // measured.
    const time = await page.evaluate(async (shown) => {
      const start = performance.now();
      window.ostrel.dev?.dispatch(["presentation-analytics/open", shown]);
      while (!document.querySelector(".modal tbody tr")) await new Promise((next) => setTimeout(next));
      return performance.now() - start;
    }, target);
    times.push(time);
    await page.keyboard.press("Escape");
    // Rows still standing from this round would end the next one at once.
    await page.locator(".modal").waitFor({ state: "detached" });
  }
  return Math.round(Math.min(...times));
}

it("the analytics of 10,000 visits open in at most three times the time of 100", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const app = await ostrel.open({ as: "mara" });
  async function measure(count: number) {
    const documentId = await visitedDeck(mara, count);
    const [link] = await mara.client.call("/fetch-managed-links", { documentId, editorId: mara.editorId });
    expect(link?.views).toBe(count);
    await app.navigate(editorAt(documentId));
    await app.page.getByTestId("presentation-views-open-modal-btn").waitFor();
    return {
      "the links": await timeToRows(app.page, {}),
      "one link": await timeToRows(app.page, { category: "managed-link", linkId: link?.linkId }),
      "the public link": await timeToRows(app.page, { category: "public-link" }),
      "the members": await timeToRows(app.page, { category: "workspace" }),
    };
  }
  // One after the other, as both use the same window.
  const [few, many] = [await measure(100), await measure(10_000)];
  for (const page of Object.keys(few) as (keyof typeof few)[]) {
    console.log(`Analytics of ${page}: ${few[page]} ms with 100 visits, ${many[page]} ms with 10,000`);
    // Soft, so that one slow target doesn't hide the results of the others. 40 ms for the small
    // deck allows 120 ms for the large one.
    expect.soft(many[page]).toBeLessThanOrEqual(3 * few[page]);
  }
});
