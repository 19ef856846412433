/*
 * Fetches the list of key layouts and keeps the promise itself, so that callers share a running
 * request as well as its result.
 */
import { reportError } from "app/services/error-reporting";
import { delay } from "lib/async/promise";
import * as transit from "lib/codec/transit";
import { logger } from "lib/logging";
import { fetchText } from "lib/net/fetch";
import { SECOND } from "lib/time";
import type { ResolvedSlide } from "model/types";

const log = logger("app/templates/key-layouts");
const PAUSE_MS = 2 * SECOND;

let layouts: Promise<readonly ResolvedSlide[]> | undefined;
let pause: Promise<void> | undefined;

async function load(): Promise<readonly ResolvedSlide[]> {
  // Gives up control even when there is no pause, so layouts is set before a failure can clear it.
  await pause;
  try {
    const read = transit.read(await fetchText("key-layouts.transit"));
    if (!Array.isArray(read)) throw new Error("The file holds no list of slides.");
    log.debug(`Fetched key-layouts: ${read.length}`);
    // An empty list goes to those who asked but isn't kept, and the next call fetches again.
    if (read.length === 0) layouts = undefined;
    return read;
  } catch (error) {
    layouts = undefined;
    // Counted from the failure, so a call that comes after the pause has run out doesn't wait.
    pause = delay(PAUSE_MS);
    log.debug("Error while fetching key-layouts");
    reportError("[key-layouts] error while fetching key-layouts.transit", { error, source: "key-layouts" });
    throw error;
  }
}

/** Loaded once for all who ask. A failure is reported; later calls try again, never at once. */
export function fetchKeyLayouts(): Promise<readonly ResolvedSlide[]> {
  layouts ??= load();
  return layouts;
}
