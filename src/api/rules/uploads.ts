/*
 * Gives the largest upload in bytes: video is tried first, then fonts by type or file extension,
 * then everything else.
 */
import type { UploadRequest } from "api/uploads";

const MEBIBYTE = 1024 * 1024;

export function maxUploadBytes({ type, filename, mediaKind }: Omit<UploadRequest, "assetId" | "size">): number {
  if (mediaKind === "video" || type.startsWith("video/")) return 2048 * MEBIBYTE;
  const isFont = type.includes("font") || /\.(otf|ttf|woff2?)$/i.test(filename);
  return isFont ? 30 * MEBIBYTE : 100_000_000;
}
