import { once } from "node:events";
import { fileURLToPath } from "node:url";
import { Worker } from "node:worker_threads";

/** A thread doesn't inherit the reader of TypeScript. */
const START = `
  const { loader, tsconfig, program } = require("node:worker_threads").workerData;
  import(loader).then(({ register }) => register({ tsconfig })).then(() => import(program));`;

/**
 * Runs a file in a thread of its own, beside the server, which has everybody else to answer meanwhile. The file finds
 * the input in its `workerData.input`, and the first message it posts is the result.
 */
export async function runInThread<Result>(program: string, input: unknown, signal: AbortSignal): Promise<Result> {
  const tsconfig = fileURLToPath(new URL("../../tsconfig.json", import.meta.url));
  const worker = new Worker(START, {
    eval: true,
    execArgv: [],
    workerData: { input, program, tsconfig, loader: import.meta.resolve("tsx/esm/api") },
    resourceLimits: { maxOldGenerationSizeMb: 512 },
  });
  try {
    return (await once(worker, "message", { signal }))[0];
  } finally {
    await worker.terminate();
  }
}
