import { randomUUID } from "node:crypto";
import { closeSync, fsyncSync, mkdirSync, openSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { AssetId } from "api/ids";
import type { Backend } from "backend/context";
import { storedFileUrl } from "backend/files/addresses";
import type { UserId } from "model/types";

/** A file of the storage. Its id is taken from the moment that somebody asks to upload it. */
export interface Asset {
  readonly assetId: AssetId;
  /** Who used the id first; nobody for files of our own. */
  readonly userId?: UserId;
  readonly type: string;
  readonly size: number;
  readonly filename: string;
  /** Not given: the bytes haven't arrived. */
  readonly storedAt?: number;
}

/** Features keep what they make from files in folders of their own below "files". */
export function filesFolder({ options }: Backend, name: string): string {
  return join(options.dataDir, "files", name);
}

export function assetPath(backend: Backend, assetId: AssetId): string {
  return join(filesFolder(backend, "assets"), assetId);
}

/** A place for bytes that are still arriving. What lies there at the next start is deleted. */
export function temporaryPath(backend: Backend): string {
  return join(filesFolder(backend, "incoming"), randomUUID());
}

export function prepareStorage(backend: Backend): void {
  rmSync(filesFolder(backend, "incoming"), { recursive: true, force: true });
  for (const name of ["incoming", "assets"]) mkdirSync(filesFolder(backend, name), { recursive: true });
}

export function findAsset({ db }: Backend, assetId: AssetId): Asset | undefined {
  return db.get<Asset>("SELECT * FROM assets WHERE assetId = ?", assetId);
}

export function storedAsset(backend: Backend, assetId: AssetId): Asset | undefined {
  const asset = findAsset(backend, assetId);
  return asset?.storedAt === undefined ? undefined : asset;
}

export function saveAsset({ db }: Backend, { assetId, userId, type, size, filename, storedAt }: Asset): void {
  db.run("INSERT OR REPLACE INTO assets VALUES (?, ?, ?, ?, ?, ?)", assetId, userId, type, size, filename, storedAt);
}

/** The row comes last, so a crash in between leaves a file that isn't served and can be uploaded again. */
export function takeIntoStorage(backend: Backend, asset: Asset, completeFile: string): void {
  moveForGood(completeFile, assetPath(backend, asset.assetId));
  saveAsset(backend, { ...asset, storedAt: Date.now() });
}

/** For files that the backend makes itself. Gives the stored address. */
export function storeBytes(
  backend: Backend,
  asset: Omit<Asset, "size" | "storedAt">,
  bytes: Uint8Array | string,
): string {
  if (!storedAsset(backend, asset.assetId)) {
    const path = temporaryPath(backend);
    writeFileSync(path, bytes, { flush: true });
    takeIntoStorage(backend, { ...asset, size: Buffer.byteLength(bytes) }, path);
  }
  return storedFileUrl(backend, asset.assetId);
}

/** The new name outlives a power cut. */
export function moveForGood(from: string, to: string): void {
  renameSync(from, to);
  flushFolder(dirname(to));
}

function flushFolder(folder: string): void {
  // Windows can't open a folder.
  if (process.platform === "win32") return;
  const descriptor = openSync(folder, "r");
  try {
    fsyncSync(descriptor);
  } finally {
    closeSync(descriptor);
  }
}
