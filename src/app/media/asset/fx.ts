import type { AssetId } from "api/ids";
import { request } from "app/services/api-client";
import { entry } from "lib/config";
import { AppError } from "lib/error";
import { mediaKind } from "lib/media";
import { ensureOk, wrapNetworkError } from "lib/net/fetch";
import { setQueryParams } from "lib/net/url";
import type { DocumentId, EditorId } from "model/types";

export interface ImageInfo {
  readonly width: number;
  readonly height: number;
  /** Object URL, which the caller revokes. */
  readonly previewUrl: string;
}

export interface ImageUpload {
  readonly file: File;
  /** A new one unless given. */
  readonly assetId?: AssetId;
  /** Where the desktop keeps it: the document, or for the workspace's picture the editor. */
  readonly scope: DocumentId | EditorId;
  /** The caller tells of failures. */
  readonly silent?: boolean;
  /** The address without AssetUrlMetadata. */
  readonly bareUrl?: boolean;
}

export interface UploadedImage {
  readonly assetId: AssetId;
  /** May be stored at once; views show the file meanwhile. For what is no image a placeholder's. */
  readonly url: string;
  /** Rejects when the bytes did not arrive. On the desktop its own store is enough. */
  readonly sent: Promise<void>;
}

/** So far for callers who want the bare address and tell of failures themselves. Rejects for what is no image. */
export async function uploadImage(
  upload: ImageUpload & { readonly silent: true; readonly bareUrl: true },
): Promise<UploadedImage> {
  const { file, scope, assetId = crypto.randomUUID() } = upload;
  if (mediaKind(file.type) !== "image") throw new AppError("The file is no image", { reason: "unsupported" });
  const sent = entry("desktop-app") ? sendToShell(scope, assetId, file) : sendToStorage(assetId, file);
  return { assetId, url: entry("user_assets_endpoint") + assetId, sent };
}

async function sendToStorage(assetId: AssetId, file: File): Promise<void> {
  const params = { assetId, type: file.type, size: file.size, filename: file.name };
  await sendFile("PUT", (await request({ path: "/asset/upload-url", params })).url, file);
}

/** The shell keeps the file and uploads it itself, also after a restart. */
function sendToShell(scope: ImageUpload["scope"], assetId: AssetId, file: File): Promise<void> {
  const address = `${entry("base-desktop-assets-url")}ostrel-assets/${scope}/${assetId}`;
  return sendFile("POST", setQueryParams(address, { filename: file.name, size: file.size }), file);
}

async function sendFile(method: "PUT" | "POST", url: string, file: File): Promise<void> {
  await ensureOk(
    await fetch(url, { method, body: file, headers: { "Content-Type": file.type } }).catch(wrapNetworkError),
  );
}
