/*
 * Sorts files by whether mediaKind knows their type, tells if uploading is possible, and sums up a
 * drop for tracking.
 */
import { entry } from "lib/config";
import { mediaKind } from "lib/media";
import { sum } from "lib/number";

/** By what can be uploaded. */
export function splitFiles(files: readonly File[]): {
  /**
   * Each file lands in exactly one of the two lists, in its original order.
   */
  readonly accepted: readonly File[];
  readonly rejected: readonly File[];
} {
  return {
    accepted: files.filter(({ type }) => mediaKind(type)),
    rejected: files.filter(({ type }) => !mediaKind(type)),
  };
}

/** False on a desktop whose own store doesn't run. */
export function canUpload(): boolean {
  return !entry("desktop-app") || Boolean(entry("base-desktop-assets-url"));
}

export function dropTracking(
  files: readonly File[],
  success: boolean,
): Readonly<Record<string, string | number | boolean>> {
  // Each type once: two PNGs and a JPEG give "image/png,image/jpeg", with a fileCount of 3.
  const fileTypes = [...new Set(files.map(({ type }) => type))].join();
  return { success, fileCount: files.length, fileTypes, totalSize: sum(files.map(({ size }) => size)) };
}
