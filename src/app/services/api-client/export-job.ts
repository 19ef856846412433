/*
 * Starts an export in the background and polls once a second until the backend reports an outcome.
 * Creating and polling are separate requests, and failAs marks an AppError from either with the
 * step it came from. The polling loop ends by returning the job's result or by throwing: on a
 * failed job, on an abort, on an unknown status or when it gives up waiting.
 */
import type { ExportSettings } from "api/exports";
import type { JobId } from "api/ids";
import { request } from "app/services/api-client/request";
import { delay } from "lib/async/promise";
import { entry } from "lib/config";
import { AppError, errorData } from "lib/error";
import { logger } from "lib/logging";
import type { DocumentId, EditorId } from "model/types";

const POLL_MS = 1000;
/**
 * Compared only after a pending answer, so a job that turns out finished at 601,000 ms still
 * delivers its result.
 */
const GIVE_UP_MS = 600_000;
const log = logger("app/services/api-client");

/** The file's address, after at most 10 minutes. A failure's `exportError` tells which step went wrong. */
export async function createExportJob(
  settings: Omit<ExportSettings, "baseWebUrl" | "background"> & {
    readonly editorId: EditorId;
    readonly documentId: DocumentId;
  },
  signal?: AbortSignal,
): Promise<string> {
  const params = { ...settings, baseWebUrl: entry("base_web_url"), background: true } as const;
  const { jobId } = await request({ path: "/create-export-job", params, signal }).catch(failAs("create-failed"));
  const result = await pollExportJob(settings.editorId, jobId, signal);
  if (!result?.url) throw new Error("Invariant violation: no fetch URL returned");
  return result.url;
}

async function pollExportJob(editorId: EditorId, jobId: JobId, signal?: AbortSignal) {
  const start = Date.now();
  for (;;) {
    const job = await request({ path: "/fetch-export-job", params: { editorId, jobId }, signal }).catch(
      failAs("poll-failed"),
    );
    // An answer can arrive although the signal was aborted meanwhile. It is dropped here, even
    // when it says success.
    if (signal?.aborted) throw new Error(`Export-job, job-id=${jobId}, cancelled`);
    const elapsed = Date.now() - start;
    switch (job.status) {
      case "success":
        log.info("Succussefully completed export job", jobId, "in", elapsed, "ms");
        return job.result;
      case "error":
        throw new AppError(`Export failed: ${job.failure}`, { exportError: "export-failed", message: job.failure });
      case "pending":
        if (elapsed > GIVE_UP_MS) {
          const message = `Gave up polling export-job, job-id=${jobId}, elapsed-ms=${elapsed}`;
          throw new AppError(message, { exportError: "gave-up" });
        }
        await delay(POLL_MS, signal);
        // However the wait ended, an aborted signal leaves the loop here, before another request
        // goes out.
        signal?.throwIfAborted();
        break;
      default:
        throw new Error(`No matching clause: ${Reflect.get(job, "status")}`);
    }
  }
}

/**
 * Copies the error with its message, data and cause. The step is spread last, so it replaces an
 * `exportError` already in the data. Other errors are rethrown unchanged.
 */
function failAs(exportError: "create-failed" | "poll-failed") {
  return (error: unknown): never => {
    throw error instanceof AppError
      ? new AppError(error.message, { ...errorData(error), exportError }, error.cause)
      : error;
  };
}
