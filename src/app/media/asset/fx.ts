import type { AssetUrlMetadata } from "api/assets";
import type { AssetId, ObjectId } from "api/ids";
import { reportFailure } from "app/media/asset/failures";
import { uploadAsset } from "app/media/asset/send";
import { isTransient } from "app/services/api-client/errors";
import { forgetLocalAsset, registerLocalAsset } from "app/slides/media/uploads";
import { retry } from "lib/async/promise";
import { entry } from "lib/config";
import { askBeforeLeaving } from "lib/dom";
import { AppError, errorData } from "lib/error";
import { mediaKind, storedAssetUrl } from "lib/media";
import { inspectGif } from "lib/media/gif";
import { ensureOk, wrapNetworkError } from "lib/net/fetch";
import { setQueryParams } from "lib/net/url";
import type { DocumentId, EditorId } from "model/types";
import { dispatch } from "store/events";

/** Takes half a minute. */
const MOST_TRIES = 6;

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

export async function uploadMetadata(file: File): Promise<AssetUrlMetadata> {
  const gif = file.type === "image/gif" ? inspectGif(new Uint8Array(await file.arrayBuffer())) : undefined;
  return {
    "ostrel-bytes": String(file.size),
    "ostrel-content-type": file.type,
    ...(gif?.animated && { "ostrel-gifm": "true" }),
    ...(gif?.transparent && { "ostrel-transp": "true" }),
  };
}

async function urlWithMetadata(assetId: AssetId, file: File): Promise<string> {
  return setQueryParams(storedAssetUrl(assetId), { ...(await uploadMetadata(file)) });
}

export async function uploadImage(upload: ImageUpload): Promise<UploadedImage> {
  const { file, scope, silent, assetId = crypto.randomUUID() } = upload;
  if (mediaKind(file.type) !== "image") {
    if (!silent) reportFailure(file, new AppError("The file is no image", { reason: "unsupported" }));
    return { assetId, url: `${entry("app_asset_endpoint")}editor/image-placeholder.svg`, sent: Promise.resolve() };
  }
  const url = upload.bareUrl ? storedAssetUrl(assetId) : await urlWithMetadata(assetId, file);
  if (file.type !== "image/tiff") registerLocalAsset(assetId, file);
  const sent = entry("desktop-app") ? sendToShell(scope, assetId, file) : sendToStorage(assetId, file);
  sent.catch((error) => {
    forgetLocalAsset(assetId);
    if (!silent) reportFailure(file, error);
  });
  return { assetId, url, sent };
}

/** The slide has the picture already, and must not lose it with a connection that fails for a moment. */
async function sendToStorage(assetId: AssetId, file: File): Promise<void> {
  const send = () =>
    uploadAsset({ assetId, file }).catch((error) => {
      // An earlier try has arrived, and only its answer was lost.
      if (errorData(error).status !== 409) throw error;
    });
  const mayPass = (error: unknown) => errorData(error).reason === "offline" || isTransient(error);
  await askBeforeLeaving(retry(send, { maxTries: MOST_TRIES, retry: mayPass }).promise);
  dispatch(["image/reload", assetId]);
}

/** The shell keeps the file and uploads it itself, also after a restart. */
async function sendToShell(scope: ImageUpload["scope"], assetId: AssetId, file: File): Promise<void> {
  const address = `${entry("base-desktop-assets-url")}ostrel-assets/${scope}/${assetId}`;
  const url = setQueryParams(address, { filename: file.name, size: file.size });
  const headers = { "Content-Type": file.type };
  await ensureOk(await fetch(url, { method: "POST", body: file, headers }).catch(wrapNetworkError));
}

/** Tells by "library/upload-changed" how far it is, and that it has arrived. */
export async function uploadLibraryImage(id: ObjectId, file: File, signal: AbortSignal): Promise<void> {
  const url = await urlWithMetadata(id, file);
  const onProgress = (progress: number) => dispatch(["library/upload-changed", id, { progress }]);
  await uploadAsset({ assetId: id, file, signal, onProgress });
  signal.throwIfAborted();
  dispatch(["library/upload-changed", id, { status: "success", progress: 1 }, { assetId: id, url }]);
}
