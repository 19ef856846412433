import type { AssetId } from "api/ids";
import { addressConfig } from "backend/config";
import type { Backend } from "backend/context";
import { isUuid } from "lib/id";
import { urlToAssetId } from "lib/media/asset";

export function storedFileUrl(backend: Backend, assetId: AssetId): string {
  return addressConfig(backend).user_assets_endpoint + assetId;
}

/** The asset that an address of our own storage names, stored or sized; nothing for any other address. */
export function assetIdOf(backend: Backend, url: string): AssetId | undefined {
  const { user_assets_endpoint, publish_user_assets_endpoint } = addressConfig(backend);
  const id = urlToAssetId(user_assets_endpoint, url) ?? urlToAssetId(publish_user_assets_endpoint, url);
  return isUuid(id) ? id : undefined;
}

export function isStoredFileUrl(backend: Backend, url: string): boolean {
  return assetIdOf(backend, url) !== undefined;
}
