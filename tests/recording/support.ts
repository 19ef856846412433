/*
 * Helpers that take a test from a fresh deck to a running recording: openDeck, then enterStudio,
 * then startRecording, then speak for as long as the take should last. openDeck also swaps the
 * page's getUserMedia for one that notes the tracks it hands out, and liveTracks reads that list.
 * The list lives in the window, so it is gone after a reload.
 */
import type { ClipEntity } from "model/types";
import { text } from "playground/stories/slides/samples";
import type { Page } from "playwright-core";
import { createDeck, type Editor, openEditor } from "tests/editor/support";
import { button } from "tests/presenting/support";
import { eventually, setUpOstrel } from "tests/support/browser";

/**
 * Chromium then supplies a made-up camera and microphone and grants access without asking.
 */
export const setUpStudio = () =>
  setUpOstrel({ browserFlags: ["--use-fake-device-for-media-stream", "--use-fake-ui-for-media-stream"] });

declare global {
  interface Window {
    /** Every one that the page has been given. */
    tracks: MediaStreamTrack[];
  }
}

/**
 * Runs inside the page, so it can't use anything from this module. The original needs bind, as it
 * fails when called without its mediaDevices.
 */
function keepTracks(): void {
  const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  window.tracks = [];
  navigator.mediaDevices.getUserMedia = async (constraints) => {
    const stream = await open(constraints);
    window.tracks.push(...stream.getTracks());
    return stream;
  };
}

export const liveTracks = (page: Page) =>
  page.evaluate(() => window.tracks.filter(({ readyState }) => readyState === "live").length);

/** Slides that say "Stop 1" and so on. */
export async function openDeck(ostrel: ReturnType<typeof setUpStudio>, count: number): Promise<Editor> {
  const slides = Array.from({ length: count }, (_, place) => [
    text("headline-big", [200, 200, 1400, 200], `Stop ${place + 1}`),
  ]);
  const editor = await openEditor(ostrel, await createDeck(ostrel, ...slides));
  // Before the studio opens, or its first tracks would be missing from the list.
  await editor.page.evaluate(keepTracks);
  return editor;
}

export const studioOf = (page: Page) => page.getByRole("dialog", { name: "Recording studio" });

/** For the first time on this device, when the list of microphones opens by itself. */
export async function enterStudio(page: Page): Promise<void> {
  await page.getByTestId("title-bar-record-btn").click();
  await page.locator(".popover-item[aria-current]").click();
}

export const onStage = (page: Page, words: string) =>
  eventually(() => page.locator(".recording-stage .current").innerText()).toContain(words);

export async function startRecording(page: Page): Promise<void> {
  await button(page, "Start recording").click();
  // Pressed before the recording runs; once it does, the same key pauses it and asks whether to
  // close.
  await page.keyboard.press("Escape");
  await page.locator(".recording-started").waitFor();
}

/** Until the stopwatch has gone on by so many whole seconds. */
export async function speak(page: Page, seconds: number): Promise<void> {
  async function read(): Promise<number> {
    const time = await studioOf(page).getByRole("timer").innerText();
    // Works for any number of parts: "1:05" gives 1 * 60 + 5 = 65.
    return time.split(":").reduce((passed, part) => passed * 60 + Number(part), 0);
  }
  await eventually(read).toBeGreaterThanOrEqual((await read()) + seconds);
}

/**
 * Reads what this editor has received, so a colleague's clip can take a moment. Without an open
 * document the list is empty.
 */
export function clipsOf({ app }: Pick<Editor, "app">): Promise<readonly ClipEntity[]> {
  return app.state((db) => Object.values(db.document?.entities ?? {}).filter((entity) => entity.kind === "clip"));
}
