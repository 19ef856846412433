/*
 * Measures how the time of an export grows with the deck, for PowerPoint made in the page and for
 * PDF made by the backend. Both build decks of 10 and 100 like slides, time the whole way until
 * the file's bytes are there, and compare the two times rather than hold either to a fixed limit.
 * The PowerPoint run also records the longest task in the page.
 */
import { MINUTE } from "lib/time";
import { severalSamples } from "model/chart/core";
import { block, html, image, shape, text } from "playground/stories/slides/samples";
import { createDeck, openEditor } from "tests/editor/support";
import { bytesAt, downloaded, exportedUrl, readPdf, startExport } from "tests/import-export/export-support";
import { longestTask } from "tests/import-export/longest-task";
import { setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();
/** A busy machine takes long, for both sizes alike. */
const PATIENCE_MS = 15 * MINUTE;

/** Each slide has a photo of its own, in a format that both exports have to convert. */
async function deckOf(count: number) {
  const url = `${ostrel.backend.addresses.files}/photos/still-lake-at-dawn.webp`;
  const slides = Array.from({ length: count }, (_, index) => [
    image([960, 0, 960, 540], { url: `${url}?copy=${index}` }),
    text("headline-medium", [100, 100, 800, 200], `Night ${index}`),
    shape("star", [100, 300, 200, 200], { body: html("New") }),
    block("chart", [100, 600, 800, 400], { chartType: "bar", ...severalSamples }),
    block("table", [1000, 600, 800, 400], { cells: Array(3).fill(Array(3).fill(html(String(index)))) }),
  ]);
  return createDeck(ostrel, ...slides);
}

async function exportPptx(count: number) {
  const { app } = await openEditor(ostrel, await deckOf(count));
  await app.dispatch(["preferences/dismiss-hint", "export-incentive-pptx"]);
  // Set inside the callback, because `longestTask` returns its own measurement.
  let ms = 0;
  const longest = await longestTask(app, async () => {
    const start = performance.now();
    await downloaded(app, () => app.dispatch(["pptx/export"]));
    ms = performance.now() - start;
  });
  // Closed before the next run, so that this window takes no time from it.
  await app.context.close();
  return { ms, longest };
}

async function exportPdf(count: number): Promise<number> {
  const { writer, documentId } = await deckOf(count);
  const start = performance.now();
  // The time includes polling every 100 ms and fetching the file.
  const bytes = await bytesAt(await exportedUrl(writer, await startExport(writer, documentId), 280_000));
  const ms = performance.now() - start;
  // A print that lost pages would be quick, and must not pass as a good time.
  expect(readPdf(bytes).pageSizes).toHaveLength(count);
  return ms;
}

it("exports 100 slides to PowerPoint in at most twelve times the time of 10, and never holds the page", {
  timeout: PATIENCE_MS,
}, async () => {
  // The awaits run one after the other, so the two exports don't compete.
  const [few, many] = [await exportPptx(10), await exportPptx(100)];
  console.log(
    `10 slides: ${few.ms.toFixed(0)} ms; 100: ${many.ms.toFixed(0)} ms, the longest task ${many.longest.toFixed(0)} ms`,
  );
  // If 10 slides take 2 s, 100 may take 24 s. Being soft, a failure here still lets the checks of
  // the longest task run.
  expect.soft(many.ms / few.ms).toBeLessThanOrEqual(12);
  // Zero would mean that nothing was measured, and would pass the upper limit.
  expect(many.longest).toBeGreaterThan(0);
  expect(many.longest).toBeLessThanOrEqual(200);
});

it("prints 100 slides in at most twelve times the time of 10", { timeout: PATIENCE_MS }, async () => {
  const [few, many] = [await exportPdf(10), await exportPdf(100)];
  console.log(`10 slides: ${few.toFixed(0)} ms; 100: ${many.toFixed(0)} ms`);
  expect(many / few).toBeLessThanOrEqual(12);
});
