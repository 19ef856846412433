/*
 * Runs one export from the save dialog to the stored file. The dialog opens first, while unsaved
 * changes are flushed and the backend makes the file; only when both the place and the address are
 * known is the content fetched and written. Progress and outcome go back as events, and the map of
 * controllers lets abortTask reach a run by its id.
 */
import type { DownloadProgress, DownloadTask } from "app/import-export/downloads/core";
import { type ChosenFile, chooseFile, removeIfEmpty, storeIn } from "app/import-export/downloads/place";
import { createExportJob } from "app/services/api-client";
import { reportMeasure } from "app/services/performance";
import { errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { ensureOk } from "lib/net/fetch";
import { findResource } from "lib/resource-proxy";
import { dispatch } from "store/events";

const log = logger("app/import-export/downloads");
const PROGRESS_MS = 250;

const running = new Map<string, AbortController>();

async function choosePlace({ id, filename, mimeType }: DownloadTask): Promise<ChosenFile | undefined> {
  const file = await chooseFile(filename, mimeType);
  if (file) dispatch(["downloads/set-filename", id, file.name]);
  return file;
}

async function readWithProgress(response: Response, report: (progress: DownloadProgress) => void): Promise<Blob> {
  // A missing header counts as 0, and the content is then read without any progress.
  const total = Number(response.headers.get("content-length"));
  if (!total || !response.body) return response.blob();
  // Minus infinity lets the first chunk report at once. After that, with chunks at 0, 100 and 260
  // ms, the first and third report and the second only adds to the count.
  let [loaded, reportedAt] = [0, Number.NEGATIVE_INFINITY];
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, stream) {
      loaded += chunk.length;
      stream.enqueue(chunk);
      if (performance.now() - reportedAt < PROGRESS_MS) return;
      reportedAt = performance.now();
      report({ loaded, total });
    },
  });
  return new Response(response.body.pipeThrough(counter)).blob();
}

async function download(
  task: DownloadTask,
  place: Promise<ChosenFile | undefined>,
  signal: AbortSignal,
  start: number,
) {
  const { id, type, filename, mimeType, params } = task;
  // The backend exports what it has, and that must be what the person sees.
  await findResource(["document-manager", params.documentId])?.flush();
  // The job is made while the dialog may still be open, so neither waits for the other.
  const [url, file] = await Promise.all([createExportJob(params, signal), place]);
  const readyAt = Date.now();
  const response = await ensureOk(await fetch(url, { signal }));
  const content = await readWithProgress(response, (progress) =>
    dispatch(["downloads/set-state", id, "loading", progress]),
  );
  // An abort after the last byte would otherwise go unseen on the way through saveFile, which
  // takes no signal.
  signal.throwIfAborted();
  // The blob is wrapped anew to carry the task's type, which saveFile goes by; the filename counts
  // only where no file was chosen.
  await storeIn(file, new Blob([content], { type: mimeType }), filename, signal);
  reportMeasure({ name: "measure/pdf-export", duration: readyAt - start, data: { size: content.size } });
  log.info("Successfully downloaded file in", Date.now() - readyAt, "ms", type, file ? "chosen-file" : "download");
}

export async function runTask(task: DownloadTask): Promise<void> {
  const { id, type } = task;
  const controller = new AbortController();
  running.set(id, controller);
  const start = Date.now();
  // Called before the first await, so that the dialog still belongs to the click.
  const place = choosePlace(task);
  try {
    await download(task, place, controller.signal, start);
    dispatch(["downloads/set-state", id, "saved"]);
  } catch (error) {
    // Must be read before the abort() below, after which it would be true for every failure.
    const signalAborted = controller.signal.aborted;
    const aborted = signalAborted || (error instanceof DOMException && error.name === "AbortError");
    // Ends whatever still runs under this signal, such as the making of the file when another step
    // has failed.
    controller.abort();
    // The dialog may still be open when the export fails; a file chosen later is then cleared away
    // too. Errors from this are dropped, as the failure itself is reported below.
    place.then(removeIfEmpty).catch(() => undefined);
    // The address is the right to the file, and stays out of the report.
    const { status, exportError } = errorData(error);
    const failure = { status, exportError, type, message: errorMessage(error), aborted, signalAborted };
    dispatch(["analytics/track-event", "downloads/failed", { ...failure, elapsed: Date.now() - start }]);
    if (!aborted) log.error("Error in :downloads/queue fx handler", error);
    // An aborted run leaves the list, while a failed one stays there to be retried.
    dispatch(aborted ? ["downloads/remove", id] : ["downloads/set-state", id, "failed"]);
  } finally {
    running.delete(id);
  }
}

export function abortTask(id: string): void {
  // A run that has ended is no longer in the map, and aborting it does nothing.
  running.get(id)?.abort();
}
