import type { AssetId, JobId } from "api/ids";
import type { VideoRecord } from "api/uploads";
import { putFile, type Transfer, uploadAsset } from "app/media/asset/send";
import { request } from "app/services/api-client";
import { isTransient } from "app/services/api-client/errors";
import { delay } from "lib/async/promise";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import { MINUTE, SECOND } from "lib/time";
import type { DocumentId, EditorId } from "model/types";

const log = logger("app/media/video");
const ASK_EVERY = 5 * SECOND;
const GIVE_UP_AFTER = 30 * MINUTE;

/** A video on its way to a slide. */
export interface VideoUpload {
  readonly id: AssetId;
  readonly fileName: string;
  readonly status: "uploading" | "transcoding" | "ready";
}

interface Upload extends Transfer {
  readonly assetId: AssetId;
  readonly editorId: EditorId;
  /** With one straight to the video service, else by way of the asset storage. */
  readonly documentId?: DocumentId;
  readonly signal: AbortSignal;
  /** The bytes have left. */
  readonly onUploaded?: () => void;
}

async function handOver(upload: Upload): Promise<JobId> {
  const { file, assetId, editorId, documentId, signal, onUploaded } = upload;
  if (!documentId) {
    await uploadAsset({ ...upload, mediaKind: "video" });
    onUploaded?.();
    return (await request({ path: "/mux/create-job", params: { assetId, editorId }, signal })).jobId;
  }
  const params = { assetId, editorId, documentId, type: file.type, size: file.size, filename: file.name };
  const { url, jobId } = await request({ path: "/mux/upload-url", params, signal });
  await putFile(url, upload);
  onUploaded?.();
  return jobId;
}

async function awaitJob(jobId: JobId, { editorId, signal }: Upload): Promise<VideoRecord> {
  const start = Date.now();
  for (;;) {
    const job = await request({ path: "/mux/status", params: { editorId, jobId }, signal }).catch((error) => {
      // The service has the video, and goes on while this window has no connection.
      if (!isTransient(error)) throw error;
      return { status: "pending" } as const;
    });
    const elapsed = Date.now() - start;
    if (job.status === "error") throw new AppError(job.error, { reason: "video-upload-failed" });
    if (job.status === "success") {
      log.info("Successfully completed video upload job", jobId, "in", elapsed, "ms");
      return job.result;
    }
    if (elapsed > GIVE_UP_AFTER) {
      throw new AppError(`Gave up polling video upload job, job-id=${jobId}, elapsed-ms=${elapsed}`, {
        reason: "timeout",
      });
    }
    await delay(ASK_EVERY, signal);
  }
}

/** Resolves when the video service has it ready, which may take half an hour. Reasons: "aborted", "timeout", "video-upload-failed". */
export async function uploadVideo(upload: Upload): Promise<VideoRecord> {
  try {
    upload.signal.throwIfAborted();
    return await awaitJob(await handOver(upload), upload);
  } catch (error) {
    if (!upload.signal.aborted) throw error;
    throw new AppError(`Upload ${upload.assetId} was cancelled`, { reason: "aborted" }, error);
  }
}
