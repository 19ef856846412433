// Converts one font, in a thread of its own.
import { readFile } from "node:fs/promises";
import { parentPort, workerData } from "node:worker_threads";
import { convertFont } from "backend/fonts/font-files";

parentPort?.postMessage(await convertFont(await readFile(workerData.input)));
