/*
 * Brings videos in by two ways that meet in the videoJobs table. For a new file, `uploadUrl` adds
 * a job and signs an address for it, and `takeVideo` starts that job once the file has been
 * received and moved into place. For a file that is stored already, `createJob` adds and starts a
 * job in one call. Either way the client then asks `status` by job id until there is an error or a
 * video.
 */
import { mkdirSync, rmSync } from "node:fs";
import type { JobId } from "api/ids";
import type { Backend } from "backend/context";
import { openDocument } from "backend/documents/rights";
import { filesFolder, moveForGood, storedAsset } from "backend/files/storage";
import { claimAsset, isSignedUpload, notSigned, receiveFile, signUpload, uploadRequest } from "backend/files/uploads";
import { endpoint } from "backend/http/endpoint";
import type { Reply, WebRequest } from "backend/http/route";
import { uuid } from "backend/http/schemas";
import { conflict, forbidden, notFound } from "backend/refusal";
import { addJob, findJob, startJob, uploadedPath } from "backend/videos/processing";
import { findVideo } from "backend/videos/videos";
import { DAY } from "lib/time";
import { z } from "zod";

/** Every call makes a job of its own, so an uploader who has lost an answer can begin again with the same asset id. */
const uploadUrl = endpoint({
  path: "/mux/upload-url",
  params: uploadRequest.extend({ editorId: uuid, documentId: uuid }),
  handle(backend, request, { person: { userId } }) {
    openDocument(backend, request.documentId, userId, "document:write");
    const { assetId, type, size } = claimAsset(backend, userId, { ...request, mediaKind: "video" });
    // Added but not started, since the file is still to come; `takeVideo` starts it.
    const jobId = addJob(backend, { userId, uploadId: assetId, source: "upload", type, size });
    // The signed list has to be the one that `takeVideo` checks, or no address would pass. With
    // the job id in it, an address is good for that job alone.
    return { jobId, url: signUpload(backend, `${backend.addresses.files}/video-uploads/${jobId}`, [jobId]) };
  },
});

export async function takeVideo(backend: Backend, request: WebRequest): Promise<Reply> {
  const job = findJob(backend, request.params.jobId ?? "");
  // An unknown job and a bad signature get the same answer, so it doesn't tell which job ids
  // exist.
  if (!job || !isSignedUpload(backend, request.url, [job.jobId])) throw notSigned();
  // Asked before the file is received, so that a repeated PUT is refused early.
  refuseIfArrived(backend, job.jobId);
  return receiveFile(backend, request, job, (path) => {
    // Another PUT may have been faster.
    refuseIfArrived(backend, job.jobId);
    // Move first, then start: the job's file has to lie at `uploadedPath` when the work begins.
    moveForGood(path, uploadedPath(backend, job.jobId));
    startJob(backend, job.jobId);
  });
}

/**
 * Reads the job afresh on each call, because the caller's copy may be older than another request's
 * arrival.
 */
function refuseIfArrived(backend: Backend, jobId: JobId): void {
  if (findJob(backend, jobId)?.arrivedAt !== undefined) throw conflict("This video has arrived already.");
}

const createJob = endpoint({
  path: "/mux/create-job",
  params: z.object({ assetId: uuid, editorId: uuid, documentId: uuid.optional() }),
  handle(backend, { assetId, documentId }, { person: { userId } }) {
    if (documentId !== undefined) openDocument(backend, documentId, userId, "document:write");
    const asset = storedAsset(backend, assetId);
    if (!asset) throw notFound("There is no such file.");
    if (asset.userId !== userId) throw forbidden("This file is somebody else's.");
    // Asking again for an asset gives the job it has already, running or finished. A failed one is
    // left out, so a new call tries again. The source matters because jobs of `uploadUrl` keep an
    // asset id in `uploadId`, too.
    const earlier = backend.db.get<{ jobId: JobId }>(
      "SELECT jobId FROM videoJobs WHERE uploadId = ? AND source = 'storage' AND error IS NULL",
      assetId,
    );
    if (earlier) return earlier;
    const jobId = addJob(backend, { userId, uploadId: assetId, source: "storage", type: asset.type, size: asset.size });
    startJob(backend, jobId);
    return { jobId };
  },
});

const status = endpoint({
  path: "/mux/status",
  params: z.object({ editorId: uuid, jobId: uuid }),
  handle(backend, { jobId }, { person }) {
    const job = findJob(backend, jobId);
    // Covers a missing job as well: `undefined` differs from the person's id, so both cases look
    // alike to the caller.
    if (job?.userId !== person.userId) throw notFound("There is no such job.");
    if (job.error !== undefined) return { status: "error", error: job.error } as const;
    const video = findVideo(backend, job.playbackId);
    if (!video) return { status: "pending" } as const;
    // The uploader's id stays out of the answer.
    const { userId: _, ...result } = video;
    return { status: "success", data: { videoId: result.assetId, uploadId: job.uploadId }, result } as const;
  },
});

export const uploadEndpoints = [uploadUrl, createJob, status];

/** Clears the jobs whose file never came. The newer ones stay, since their address may still be used. */
export function prepareUploads(backend: Backend): void {
  for (const name of ["videos", "video-uploads"]) mkdirSync(filesFolder(backend, name), { recursive: true });
  // RETURNING hands back the ids of the deleted rows, which are needed to find their files
  // afterwards.
  const abandoned = backend.db.all<{ jobId: JobId }>(
    "DELETE FROM videoJobs WHERE arrivedAt IS NULL AND createdAt < ? RETURNING jobId",
    Date.now() - DAY,
  );
  // With `force`, a file that doesn't exist is no error.
  for (const { jobId } of abandoned) rmSync(uploadedPath(backend, jobId), { force: true });
}
