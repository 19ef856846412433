import { mkdir } from "node:fs/promises";
import path from "node:path";
import { removeUnfinishedFiles } from "lib/system/files/node";

const FOLDERS = ["assets", "uploads", "failed-uploads"] as const;

let root: string | undefined;

/** Makes the three folders below the storage root, and clears away what a killed process left half-written. */
export async function openStorage(folder: string): Promise<void> {
  await Promise.all(FOLDERS.map((name) => mkdir(path.join(folder, name), { recursive: true })));
  await removeUnfinishedFiles(folder);
  root = folder;
}

/** Letters, digits and hyphens: nothing that could lead out of a folder. */
export function isPlainName(name: unknown): name is string {
  return typeof name === "string" && /^[a-z\d-]{1,100}$/i.test(name);
}

export function storagePath(folder: (typeof FOLDERS)[number], ...names: readonly string[]): string {
  if (!root) throw new Error("The assets server has not been started.");
  if (!names.every(isPlainName)) throw new Error(`${JSON.stringify(names)} names no file of the asset cache.`);
  return path.join(root, folder, ...names);
}
