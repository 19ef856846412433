/*
 * Measures how the import grows with the size of a deck, and how long it blocks the page. `deckOf`
 * builds a deck in which the slides have the same mix of title, text, star, table and picture,
 * `measure` imports it in a window of its own, and the test compares 10 slides with 100.
 */
import {
  cell,
  type Parts,
  picture,
  place,
  pptxFile,
  preset,
  shape,
  solid,
  table,
  words,
} from "app/import-export/importer/pptx/fixtures";
import { MINUTE } from "lib/time";
import { longestTask } from "tests/import-export/longest-task";
import { expect, it } from "vitest";
import { setUpOstrel } from "../support/browser";
import { home, importFile, photo } from "./import-support";

const ostrel = setUpOstrel();
/** A busy machine takes long, for both sizes alike. */
const PATIENCE_MS = 15 * MINUTE;

async function deckOf(count: number): Promise<Uint8Array> {
  const parts: Parts = {};
  // The index colours the picture, so no two slides of these decks share one.
  for (let index = 0; index < count; index++) parts[`ppt/media/${index}.png`] = await photo(index, 1600, 900);
  const slides = Array.from({ length: count }, (_, index) => ({
    related: { image: ["image", `../media/${index}.png`] as const },
    shapes: [
      shape("", words(`Night ${index}`), { mark: 'type="title"' }),
      shape("", words(`The ${index} trains that ran`).repeat(5), { mark: 'idx="1"' }),
      shape(place + preset("star5") + solid("FFAA00"), words("New")),
      table(Array(3).fill(Array(3).fill(cell(String(index))))),
      picture("image"),
    ].join(""),
  }));
  return pptxFile(slides, parts);
}

async function measure(count: number) {
  const app = await ostrel.open({ as: "mira", at: home });
  // A deck of one slide goes first, so that work done on first use doesn't count towards the
  // measured run.
  await importFile(app, "warm-up.pptx", await deckOf(1));
  await app.dispatch(["importer/reset"]);
  const bytes = await deckOf(count);
  const longest = await longestTask(app, () => importFile(app, "nights.pptx", bytes));
  // A run that never finished gives NaN, which fails the comparison below.
  const run = await app.state((db) => db.pptxImporter?.run);
  await app.context.close();
  return {
    ms: (run?.finishedAt ?? Number.NaN) - (run?.startedAt ?? 0),
    longest,
  };
}

it("imports 100 slides with pictures in at most twelve times the time of 10, and never holds the page", {
  timeout: PATIENCE_MS,
}, async () => {
  const [few, many] = [await measure(10), await measure(100)];
  console.log(`10 slides: ${few.ms} ms; 100 slides: ${many.ms} ms, the longest task ${many.longest.toFixed(0)} ms`);
  // If 10 slides take 500 ms, 100 may take 6000. Being soft, a miss here still lets the checks of
  // the longest task run.
  expect.soft(many.ms / few.ms).toBeLessThanOrEqual(12);
  // Zero would mean that the trace held no matching task, and the limit below would pass without a
  // measurement.
  expect(many.longest).toBeGreaterThan(0);
  expect(many.longest).toBeLessThanOrEqual(200);
});
