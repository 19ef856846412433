import { readFile, rename, rm } from "node:fs/promises";
import type { AssetId } from "api/ids";
import { isFile, listByAge, writeFileAtomically } from "lib/system/files/node";
import { isPlainName, storagePath } from "shell/assets/folders";

/** A file in the uploads folder, as JSON with the keys in this order. */
export interface UploadJob {
  /** First segment of the route: a document id or a word. */
  readonly ns: string;
  readonly assetId: AssetId;
  readonly mimeType: string;
  readonly filename: string;
  readonly size: number;
  readonly tries: number;
}

/** Writing a job again moves it to the end of the queue. */
export function writeUploadJob(localId: string, job: Omit<UploadJob, "tries"> & Partial<UploadJob>): Promise<void> {
  const { ns, assetId, mimeType, filename, size, tries = 0 } = job;
  const text = JSON.stringify({ ns, "asset-id": assetId, "mime-type": mimeType, filename, size, tries });
  return writeFileAtomically(storagePath("uploads", localId), text);
}

export async function readUploadJob(localId: string): Promise<UploadJob> {
  const stored = JSON.parse(await readFile(storagePath("uploads", localId), "utf8"));
  const { ns, "asset-id": assetId, "mime-type": mimeType, filename, size, tries } = stored;
  if (!isPlainName(ns) || !isPlainName(assetId) || typeof mimeType !== "string") {
    throw new Error(`The upload job ${localId} is damaged.`);
  }
  return { ns, assetId, mimeType, filename, size, tries: Number(tries) || 0 };
}

/** Oldest first. */
export function listJobs(): Promise<readonly string[]> {
  return listByAge(storagePath("uploads"), (name) => isPlainName(name) && name === name.toLowerCase());
}

/** Queued or set aside: the asset is nowhere but on this machine. */
export async function isNotUploaded(localId: string): Promise<boolean> {
  return (await isFile(storagePath("uploads", localId))) || isFile(storagePath("failed-uploads", localId));
}

export function removeJob(localId: string): Promise<void> {
  return rm(storagePath("uploads", localId), { force: true });
}

export function setJobAside(localId: string): Promise<void> {
  return rename(storagePath("uploads", localId), storagePath("failed-uploads", localId));
}
