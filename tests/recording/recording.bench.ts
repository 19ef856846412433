/*
 * Compares how long a change of slide takes in the studio while recording with the same change in
 * the player, on one page and one deck, by the median of 21 presses.
 */
import type { Page } from "playwright-core";
import { pressNext } from "tests/presenting/press-next";
import { counts, playerAt } from "tests/presenting/support";
import { enterStudio, openDeck, setUpStudio, speak, startRecording } from "tests/recording/support";
import { expect, it } from "vitest";

const ostrel = setUpStudio();
const PRESSES = 21;

async function medianChange(page: Page): Promise<number> {
  const times = (await pressNext(page, PRESSES, 310)).map(({ ms }) => ms);
  // The eleventh of 21 sorted times, so a few slow frames don't count.
  return times.sort((a, b) => a - b)[Math.floor(PRESSES / 2)] ?? 0;
}

it("while recording, the next slide takes at most twice as long as in the player", async () => {
  // One slide more than presses: on the last slide pressNext would wait forever for a change.
  const { page, app, deck } = await openDeck(ostrel, PRESSES + 1);
  await enterStudio(page);
  await startRecording(page);
  await speak(page, 1);
  const recording = await medianChange(page);

  await app.goto(playerAt(deck.documentId, deck.slideIds[0]));
  await counts(page, `1 / ${PRESSES + 1}`);
  const playing = await medianChange(page);
  console.log(`To the next slide: ${recording.toFixed(1)} ms while recording, ${playing.toFixed(1)} ms in the player`);
  expect(recording).toBeLessThanOrEqual(2 * playing);
});
