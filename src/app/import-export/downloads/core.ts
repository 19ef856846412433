import type { createExportJob } from "app/services/api-client";
import { roundTo } from "lib/geometry";

/** A file that the backend has to make before it can be fetched. */
export interface DownloadTask {
  readonly id: string;
  readonly type: "pdf-export";
  readonly filename: string;
  readonly mimeType: string;
  readonly params: Parameters<typeof createExportJob>[0];
}

/** Bytes. */
export interface DownloadProgress {
  readonly loaded: number;
  readonly total?: number;
}

export interface Download extends DownloadTask {
  readonly state: "pending" | "loading" | "saved" | "failed";
  readonly progress?: DownloadProgress;
}

const PREFIXES = ["K", "M", "G", "T", "P"];

/** "25%", or "1.5KB" where the total isn't known. */
export function progressText({ loaded, total }: DownloadProgress): string {
  if (total) return `${Math.round((loaded / total) * 100)}%`;
  const index = PREFIXES.findLastIndex((_, power) => loaded >= 1024 ** (power + 1));
  return index < 0 ? String(loaded) : `${roundTo(loaded / 1024 ** (index + 1), 2)}${PREFIXES[index]}B`;
}
