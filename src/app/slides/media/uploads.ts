import type { AssetId } from "api/ids";
import { noteMediaChange } from "app/slides/media/changes";
import { delay } from "lib/async/promise";
import { desktopAssetUrl, storedAssetId } from "lib/media";
import { SECOND } from "lib/time";
import type { DocumentId, ImageBlock } from "model/types";

const FRESH_FOR = 120 * SECOND;

const localUrls = new Map<AssetId, string>();
const storedAssets = new Set<AssetId>();
const freshUploads = new Map<AssetId, "pending" | "served">();

/** Shows the file in place of the asset until that is served. */
export function registerLocalAsset(assetId: AssetId, file: Blob): void {
  forgetLocalAsset(assetId);
  localUrls.set(assetId, URL.createObjectURL(file));
  noteMediaChange();
}

export function forgetLocalAsset(assetId: AssetId): void {
  const url = localUrls.get(assetId);
  if (!url) return;
  localUrls.delete(assetId);
  URL.revokeObjectURL(url);
  noteMediaChange();
}

/** Its upload is complete: views ask for the stored picture from now on. */
export function noteAssetStored(assetId: AssetId): void {
  storedAssets.add(assetId);
  forgetLocalAsset(assetId);
  noteMediaChange();
}

export function isKnownAsStored(url: string): boolean {
  return storedAssets.size > 0 && storedAssets.has(storedAssetId(String(url)) ?? "");
}

/** Of a file just uploaded in this window. */
export function localAssetUrl(url: string): string | undefined {
  return localUrls.get(storedAssetId(url) ?? "");
}

async function waitUntilServed(url: string, deadline: number): Promise<void> {
  while (Date.now() < deadline) {
    const signal = AbortSignal.timeout(10 * SECOND);
    const answer = await fetch(url, { method: "HEAD", cache: "no-store", signal }).catch(() => undefined);
    // Another success only says that the file is on its way.
    if (answer?.status === 200) return;
    await delay(SECOND);
  }
}

/** Uploaded less than 120 s ago and not served yet. */
export function isFreshUploadPending(
  { url, createdAt }: Pick<ImageBlock, "url" | "createdAt">,
  documentId: DocumentId | undefined,
): boolean {
  const assetId = storedAssetId(url);
  if (!assetId || storedAssets.has(assetId) || !createdAt || !documentId || Date.now() - createdAt >= FRESH_FOR)
    return false;
  if (!freshUploads.has(assetId)) {
    freshUploads.set(assetId, "pending");
    // The clock of whoever uploaded it may be ahead of ours.
    void waitUntilServed(desktopAssetUrl(url, documentId), Math.min(createdAt, Date.now()) + FRESH_FOR).then(() => {
      freshUploads.set(assetId, "served");
      noteMediaChange();
    });
  }
  return freshUploads.get(assetId) === "pending";
}
