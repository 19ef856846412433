import { once } from "node:events";
import { fileURLToPath } from "node:url";
import { Worker } from "node:worker_threads";
import { type Backend, perBackend } from "backend/context";
import { type ConvertedFont, TOO_LARGE } from "backend/fonts/font-files";
import { malformed, tooLarge } from "backend/refusal";
import { createQueue } from "lib/async/task-queue";
import { errorMessage } from "lib/error";
import { MINUTE } from "lib/time";

const converter = perBackend(() => createQueue({ concurrency: 2 }));

/** A thread doesn't inherit the reader of TypeScript. */
const START = `
  const { loader, tsconfig, program } = require("node:worker_threads").workerData;
  import(loader).then(({ register }) => register({ tsconfig })).then(() => import(program));`;

async function inThread(path: string): Promise<ConvertedFont> {
  const from = import.meta.url;
  const tsconfig = fileURLToPath(new URL("../../../tsconfig.json", from));
  const workerData = {
    path,
    loader: import.meta.resolve("tsx/esm/api"),
    tsconfig,
    program: new URL("worker.ts", from).href,
  };
  const worker = new Worker(START, {
    eval: true,
    execArgv: [],
    workerData,
    resourceLimits: { maxOldGenerationSizeMb: 512 },
  });
  const signal = AbortSignal.timeout(MINUTE);
  try {
    return (await once(worker, "message", { signal }))[0];
  } catch (error) {
    if (signal.aborted) throw tooLarge("This font takes too long to convert. Upload it as a WOFF2 file.");
    if (errorMessage(error) === TOO_LARGE) throw tooLarge(TOO_LARGE);
    throw malformed("This file is no font. TrueType, OpenType, WOFF and WOFF2 files can be used.");
  } finally {
    await worker.terminate();
  }
}

/** Beside the server, which has everybody else to answer meanwhile. */
export function convertBesideServer(backend: Backend, path: string): Promise<ConvertedFont> {
  return converter(backend).enqueue(() => inThread(path));
}
