import { randomUUID } from "node:crypto";
import { rmSync } from "node:fs";
import { open, readdir, rm } from "node:fs/promises";
import { join } from "node:path";
import type { AssetId, JobId, PlaybackId } from "api/ids";
import { type Backend, perBackend } from "backend/context";
import { assetPath, filesFolder, moveForGood, temporaryPath } from "backend/files/storage";
import { type Job, scheduleJob } from "backend/jobs";
import { decoderOf } from "backend/videos/decoder";
import type { Measures } from "backend/videos/packaging";
import { writeStills } from "backend/videos/pictures";
import { addVideo, findVideo, Unplayable, videoFolder } from "backend/videos/videos";
import { createQueue } from "lib/async/task-queue";
import { SECOND } from "lib/time";
import type { UserId } from "model/types";

/** From a file to a video. It is done when a video has its `playbackId`, or when it has an `error`. */
export interface VideoJob {
  readonly jobId: JobId;
  readonly userId: UserId;
  /** The asset id that the uploader gave the file. */
  readonly uploadId: AssetId;
  /** Where the file comes from: the storage of assets, or a PUT to the job's own address. */
  readonly source: "storage" | "upload";
  readonly type: string;
  readonly size: number;
  readonly playbackId: PlaybackId;
  readonly attempts: number;
  /** Not given: the file isn't here yet. */
  readonly arrivedAt?: number;
  readonly error?: string;
}

/** So that uploaders show their "processing" for long enough to be read. */
const leastPending = 2 * SECOND;
/** Counted before the work, so that a file which brings the backend down doesn't do so at every start. */
const maxAttempts = 3;

const queueOf = perBackend(() => createQueue({ concurrency: 2 }));

export function findJob({ db }: Backend, jobId: JobId): VideoJob | undefined {
  return db.get<VideoJob>("SELECT * FROM videoJobs WHERE jobId = ?", jobId);
}

export function addJob(
  { db }: Backend,
  file: Pick<VideoJob, "userId" | "uploadId" | "source" | "type" | "size">,
): JobId {
  const jobId = randomUUID();
  db.insert("videoJobs", { ...file, jobId, playbackId: randomUUID(), createdAt: Date.now() });
  return jobId;
}

export function uploadedPath(backend: Backend, jobId: JobId): string {
  return join(filesFolder(backend, "video-uploads"), jobId);
}

export function startJob(backend: Backend, jobId: JobId): void {
  backend.db.transaction(() => {
    backend.db.run("UPDATE videoJobs SET arrivedAt = ? WHERE jobId = ?", Date.now(), jobId);
    scheduleJob(backend, processVideo, jobId, { key: jobId, delay: leastPending });
  });
}

export const processVideo: Job<JobId> = {
  kind: "process-video",
  async run(backend, jobId) {
    await queueOf(backend).enqueue(() => attempt(backend, jobId));
    await rm(uploadedPath(backend, jobId), { force: true });
  },
};

async function attempt(backend: Backend, jobId: JobId): Promise<void> {
  const job = findJob(backend, jobId);
  if (!job || job.error !== undefined || findVideo(backend, job.playbackId)) return;
  const fail = (error: string) => void backend.db.run("UPDATE videoJobs SET error = ? WHERE jobId = ?", error, jobId);
  if (job.attempts >= maxAttempts) return fail("This video couldn't be processed. Upload it again.");
  backend.db.run("UPDATE videoJobs SET attempts = attempts + 1 WHERE jobId = ?", jobId);
  try {
    const measures = await makeFiles(backend, job);
    addVideo(backend, { ...measures, assetId: randomUUID(), playbackId: job.playbackId, userId: job.userId });
  } catch (error) {
    if (!(error instanceof Unplayable)) throw error;
    fail(error.message);
  }
}

async function makeFiles(backend: Backend, job: VideoJob): Promise<Measures> {
  // Large, and most runs of the backend see no upload.
  const { measure, writeStream } = await import("backend/videos/packaging");
  const source = job.source === "storage" ? assetPath(backend, job.uploadId) : uploadedPath(backend, job.jobId);
  const [spare, folder, decoder] = [temporaryPath(backend), temporaryPath(backend), decoderOf(backend)];
  try {
    const measures = await measure(source);
    await writeStream(await decoder.streamable(source, spare), folder);
    // Decoding the poster also proves the stream.
    await writeStills(decoder, folder, measures, [undefined]);
    await flushFiles(folder);
    // What an earlier attempt may have left just before a crash.
    rmSync(videoFolder(backend, job.playbackId), { recursive: true, force: true });
    moveForGood(folder, videoFolder(backend, job.playbackId));
    return measures;
  } finally {
    await Promise.all([spare, folder].map((path) => rm(path, { recursive: true, force: true })));
  }
}

async function flushFiles(folder: string): Promise<void> {
  for (const name of await readdir(folder)) {
    const file = await open(join(folder, name), "r+");
    await file.sync().finally(() => file.close());
  }
}
