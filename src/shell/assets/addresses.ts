import { createHash } from "node:crypto";
import type { AssetId } from "api/ids";
import { entry } from "lib/config";
import { urlToAssetId } from "lib/media/asset";

/** The name of an address's files in the cache and the queue. */
export function toLocalId(url: string): string {
  return createHash("sha256").update(url).digest("hex");
}

export function assetIdToUrl(assetId: AssetId): string {
  return entry("user_assets_endpoint") + assetId;
}

/** Every size and format of an uploaded asset leads to its storage address; other addresses stay as they are. */
export function toCanonicalUrl(url: string): string {
  const assetId =
    urlToAssetId(entry("publish_user_assets_endpoint"), url) ?? urlToAssetId(entry("user_assets_endpoint"), url);
  return assetId ? assetIdToUrl(assetId) : url;
}

const ASSET_BASES = [
  "user_assets_endpoint",
  "publish_user_assets_endpoint",
  "app_asset_endpoint",
  "photo_service_endpoint",
  "gif_service_endpoint",
  "video_service_endpoint",
] as const;

/** These may lie on this machine; every other address has to be a public one. */
export function isConfiguredAsset(url: URL): boolean {
  return ASSET_BASES.some((key) => entry(key) && url.href.startsWith(new URL(entry(key)).href));
}
