/*
 * Converts fonts in threads of their own, at most two at a time for each backend, and turns a
 * failure into a refusal with a readable reason.
 */
import { type Backend, perBackend } from "backend/context";
import { type ConvertedFont, TOO_LARGE } from "backend/fonts/font-files";
import { malformed, tooLarge } from "backend/refusal";
import { runInThread } from "backend/threads";
import { createQueue } from "lib/async/task-queue";
import { errorMessage } from "lib/error";
import { MINUTE } from "lib/time";

const converter = perBackend(() => createQueue({ concurrency: 2 }));

async function convert(path: string): Promise<ConvertedFont> {
  // The minute starts when the queue runs the task, so time spent waiting doesn't count.
  const signal = AbortSignal.timeout(MINUTE);
  try {
    return await runInThread(new URL("worker.ts", import.meta.url).href, path, signal);
  } catch (error) {
    // Asked first: a timeout also ends up here as an error, and would otherwise be reported as a
    // file that is no font.
    if (signal.aborted) throw tooLarge("This font takes too long to convert. Upload it as a WOFF2 file.");
    // Told apart by its message alone, so the thread has to throw exactly this text.
    if (errorMessage(error) === TOO_LARGE) throw tooLarge(TOO_LARGE);
    throw malformed("This file is no font. TrueType, OpenType, WOFF and WOFF2 files can be used.");
  }
}

export function convertBesideServer(backend: Backend, path: string): Promise<ConvertedFont> {
  return converter(backend).enqueue(() => convert(path));
}
