/*
 * Sends a file to storage with progress and cancelling. uploadAsset asks the API for a signed
 * address, putFile sends the bytes there, and the stored address is returned only after a 2xx
 * answer. Failures reject with an AppError whose data tell an abort, a lost connection and a
 * refused status apart, which callers can use to decide on a retry.
 */
import type { AssetId } from "api/ids";
import { request } from "app/services/api-client";
import { AppError, type ErrorData } from "lib/error";
import { storedAssetUrl } from "lib/media";

export interface Transfer {
  readonly file: File;
  readonly signal?: AbortSignal;
  /** 0..1 */
  readonly onProgress?: (progress: number) => void;
}

/** Which of three things ended a transfer. */
type Failure = { readonly url: string } & (
  | { readonly reason: "aborted" }
  | { readonly reason: "offline"; readonly transient: true }
  | { readonly status: number }
);

/** Not by `fetch`, which tells nothing of its progress. */
export function putFile(url: string, { file, signal, onProgress }: Transfer): Promise<void> {
  return new Promise((resolve, reject) => {
    // The query is the permission to write, and stays out of the logs.
    const bare = url.replace(/\?.*/, "");
    const fail = (message: string, data: Failure & ErrorData) => reject(new AppError(message, data));
    const aborted = () => fail("upload+: aborted by the user", { reason: "aborted", url: bare });
    // A signal that has already fired won't notify a new listener, so this must be asked first.
    if (signal?.aborted) return aborted();
    const put = new XMLHttpRequest();
    const abort = () => put.abort();
    signal?.addEventListener("abort", abort);
    // Follows success, error and abort alike, so a signal that outlives the transfer keeps no
    // listener.
    put.onloadend = () => signal?.removeEventListener("abort", abort);
    put.onabort = aborted;
    put.onerror = () => fail("upload+: request error", { reason: "offline", transient: true, url: bare });
    // Also fires for answers like 403 or 500, hence the status check.
    put.onload = () => {
      if (put.status >= 200 && put.status < 300) resolve();
      else fail("upload+: unsuccessful-status status code", { status: put.status, url: bare });
    };
    // `total` is 0 when the length is unknown; that reports 0 instead of dividing by zero.
    if (onProgress) put.upload.onprogress = ({ loaded, total }) => onProgress(total ? loaded / total : 0);
    put.open("PUT", url);
    put.setRequestHeader("Content-Type", file.type);
    put.send(file);
  });
}

/** Through a signed address into the asset storage; gives the stored address. */
export async function uploadAsset(
  upload: Transfer & { readonly assetId: AssetId; readonly mediaKind?: "video" },
): Promise<string> {
  const { assetId, file, mediaKind, signal } = upload;
  const params = { assetId, type: file.type, size: file.size, filename: file.name, mediaKind };
  // The signal goes to both steps, so cancelling works while the address is still being fetched.
  await putFile((await request({ path: "/asset/upload-url", params, signal })).url, upload);
  return storedAssetUrl(assetId);
}
