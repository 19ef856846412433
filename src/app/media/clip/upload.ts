/*
 * Uploads a recorded video, waits a while for its still picture to become available and resolves
 * to the camera data that a clip keeps. `uploadClip` starts at once and returns the promise
 * together with `cancel`; one abort signal runs through the upload, the waits between tries and
 * the poster requests. A failed upload is repeated until it succeeds, is cancelled or is refused,
 * whereas a poster that doesn't come is logged and the upload still counts.
 */
import type { LocalVideo } from "app/media/clip/core";
import { uploadVideo } from "app/media/video/fx";
import { signedStreamUrl } from "app/slides/media/sources";
import { delay } from "lib/async/promise";
import { AppError, errorData } from "lib/error";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import type { ClipVideo, DocumentId, EditorId } from "model/types";

const log = logger("app/media/clip/fx");
const [FIRST_WAIT, LONGEST_WAIT] = [500, 10 * SECOND];
const POSTER_TRIES = 8;
const EXTENSIONS: Readonly<Record<string, string>> = { "video/mp4": ".mp4", "video/x-matroska": ".mkv" };

interface Options {
  readonly documentId: DocumentId;
  readonly editorId: EditorId;
  /** 1 before the second try. */
  readonly onRetry?: (retry: number) => void;
}

function fileOf(blob: Blob): File {
  // The type may carry parameters: "video/mp4;codecs=avc1" is cut to "video/mp4" and gives ".mp4".
  // A type that isn't in the table gives ".webm".
  const extension = EXTENSIONS[blob.type.replace(/;.*/, "")] ?? ".webm";
  return new File([blob], `video-${Date.now()}${extension}`, { type: blob.type });
}

/** No right, no presentation, too large, or no video that can be played: the same bytes would fare the same. */
function isRefusal(error: unknown): boolean {
  const { status, reason } = errorData(error);
  return status === 403 || status === 404 || status === 413 || reason === "video-upload-failed";
}

async function send(upload: Parameters<typeof uploadVideo>[0], onRetry: Options["onRetry"]) {
  for (let retry = 1; ; retry++) {
    try {
      return await uploadVideo(upload);
    } catch (error) {
      if (isRefusal(error)) throw error;
      // The wait doubles from 500 to 1000, 2000 and so on until it reaches `LONGEST_WAIT`, and
      // stays there. The number of tries has no limit.
      await delay(Math.min(LONGEST_WAIT, FIRST_WAIT * 2 ** (retry - 1)), upload.signal);
      // An aborted upload lands in this catch like a failed one; this ends the loop before another
      // try is reported.
      upload.signal.throwIfAborted();
      onRetry?.(retry);
    }
  }
}

/**
 * Eight tries with seven waits of a second between them. An answer that isn't ok counts as a
 * failed try just as an error does, and each try asks for a new address.
 */
async function awaitPoster(playbackId: string, signal: AbortSignal): Promise<void> {
  let url = "";
  for (let tries = 1; tries <= POSTER_TRIES; tries++) {
    try {
      url = await signedStreamUrl({ type: "thumbnail", playbackId });
      if ((await fetch(url, { signal })).ok) return;
    } catch {
      // Errors of a single try are swallowed, but a cancelled upload must not go on waiting.
      signal.throwIfAborted();
    }
    if (tries < POSTER_TRIES) await delay(SECOND, signal);
  }
  // The query is the permission to see it, and stays out of the logs.
  const bare = url.replace(/\?.*/, "");
  log.warn(`Couldn't fetch poster for ${bare}. There might be an issue with Mux but the video upload still worked.`);
}

/** Tries until it is done, cancelled or refused. */
export function uploadClip({ blob, duration }: LocalVideo, { onRetry, ...ids }: Options) {
  const controller = new AbortController();
  const { signal } = controller;
  // Made once, outside the loop in `send`, so every retry goes out under the same id.
  const uploadId = crypto.randomUUID();

  async function run(): Promise<ClipVideo> {
    try {
      const { playbackId, assetId } = await send({ ...ids, file: fileOf(blob), assetId: uploadId, signal }, onRetry);
      await awaitPoster(playbackId, signal);
      signal.throwIfAborted();
      return { mediaKind: "mux", playbackId, assetId, uploadId, duration };
    } catch (error) {
      // Whatever error the abort has led to, the caller gets this one kind, by which `fail` in
      // `takes.ts` knows to stay silent.
      if (signal.aborted) throw new AppError("Upload aborted", { kind: "aborted" });
      throw new AppError("Upload failed", { kind: "upload-failed" }, error);
    }
  }
  return { promise: run(), cancel: () => controller.abort() };
}
