/*
 * Answers the four methods the assets server knows. GET serves from the cache, downloading first
 * when the asset isn't there, and falls back to a redirect to the canonical address when only the
 * posted file can be had. POST stores a file and queues its upload, so it can be served at once
 * while the runner sends it on. The local id derived from an address ties these together: it names
 * both the cached file and the upload job.
 */
import type { IncomingMessage, ServerResponse } from "node:http";
import { AppError } from "lib/error";
import { isUuid } from "lib/id";
import { logger } from "lib/logging";
import { assetIdToUrl, toCanonicalUrl, toLocalId } from "shell/assets/addresses";
import { assetPath, isCached, putAsset, readMimeType } from "shell/assets/cache";
import { apiConnector } from "shell/assets/connector";
import { readBody } from "shell/assets/http";
import { isNotUploaded, writeUploadJob } from "shell/assets/jobs";
import { sendFile } from "shell/assets/send-file";
import { startUploadRunner } from "shell/assets/uploads";
import { withoutQuery } from "shell/log";

/** A request to "/ostrel-assets/<ns>/<name>"; the name is an address, or the id of a posted asset. */
export interface AssetCall {
  readonly ns: string;
  readonly name: string;
  readonly query: URLSearchParams;
  readonly request: IncomingMessage;
  readonly response: ServerResponse;
}

const log = logger("shell/assets");

const LARGEST_UPLOAD = 100_000_000;
const FORWARDED_HEADERS = ["accept", "accept-encoding", "sec-fetch-dest", "user-agent"];
const MEDIA_TYPE = /^(image\/|video\/|font\/|application\/(x-)?font-)/i;

/**
 * The reason "refused" is what makes the server answer with this status; without it the error
 * would count as a failure of the server.
 */
export function refusal(status: number, message: string): AppError {
  return new AppError(message, { reason: "refused", status });
}

function ensureMedia(mimeType: string): void {
  if (!MEDIA_TYPE.test(mimeType)) throw refusal(415, "Only images, videos and fonts are served.");
}

async function head({ ns, name: origin, response }: AssetCall): Promise<void> {
  // Either file will do, since GET can answer with the asset itself or redirect to the canonical
  // one.
  const cached = (await isCached(ns, toLocalId(toCanonicalUrl(origin)))) || (await isCached(ns, toLocalId(origin)));
  // An origin that can't be reached, or may not be asked, counts as 403 instead of failing the
  // request.
  response.writeHead(cached ? 200 : await apiConnector.head(origin).catch(() => 403)).end();
}

async function download({ ns, name: origin, request }: AssetCall): Promise<void> {
  log.info("Downloading asset from origin:", withoutQuery(origin));
  const headers = FORWARDED_HEADERS.flatMap((name) => (request.headers[name] ? [[name, request.headers[name]]] : []));
  const { body, contentType } = await apiConnector.downloadAsset(origin, Object.fromEntries(headers));
  // Must come before the asset is stored, or a page of HTML would stay in the cache under this
  // address.
  ensureMedia(contentType);
  await putAsset(ns, toLocalId(origin), body, contentType);
}

/** False: it isn't to be had, but the file that was posted for it is there. */
async function ensureCached(call: AssetCall, canonical: string): Promise<boolean> {
  const { ns, name: origin } = call;
  if (await isCached(ns, toLocalId(origin))) return true;
  const hasOriginal = await isCached(ns, toLocalId(canonical));
  // As long as the upload is outstanding the origin can't have the asset, so the network isn't
  // asked.
  if (hasOriginal && (await isNotUploaded(toLocalId(canonical)))) return false;
  try {
    await download(call);
    return true;
  } catch (error) {
    // A failed download is hidden only when there is a posted file to fall back on.
    if (hasOriginal) return false;
    throw error;
  }
}

async function get(call: AssetCall): Promise<void> {
  const { ns, name: origin, request, response } = call;
  const canonical = toCanonicalUrl(origin);
  if (!(await ensureCached(call, canonical))) {
    // This can't go round in circles: both ways to get here require the canonical asset to be
    // cached, so the next request finds it at the first check.
    response.writeHead(307, { Location: `/ostrel-assets/${ns}/${encodeURIComponent(canonical)}` }).end();
    return;
  }
  const mimeType = await readMimeType(ns, toLocalId(origin));
  // Posted files are stored with whatever type the request gave, so the type is checked here, on
  // the way out.
  if (mimeType !== undefined) ensureMedia(mimeType);
  const headers = mimeType
    ? { "Content-Type": mimeType, "Cache-Control": "private, max-age=31536000" }
    : { "Content-Type": "application/octet-stream" };
  await sendFile(request, response, assetPath(ns, toLocalId(origin)), headers);
}

async function post({ ns, name: assetId, query, request, response }: AssetCall): Promise<void> {
  if (!isUuid(assetId)) throw refusal(400, "An asset's id is a UUID.");
  const body = await readBody(request, LARGEST_UPLOAD);
  const mimeType = request.headers["content-type"] ?? "application/octet-stream";
  // "2048" gives 2048; a missing, unreadable or zero size falls back to the number of bytes
  // received.
  const size = Number.parseInt(query.get("size") ?? "", 10) || body.length;
  const url = assetIdToUrl(assetId);
  // The bytes are stored before the job is written, so that no job is queued for a file that isn't
  // there. An empty body throws here and queues nothing.
  await putAsset(ns, toLocalId(url), body, mimeType);
  await writeUploadJob(toLocalId(url), { ns, assetId, mimeType, filename: query.get("filename") ?? assetId, size });
  // Called once the job is on disk, where the queue is read from. The answer doesn't wait for the
  // upload.
  startUploadRunner();
  response.writeHead(200, { "Content-Type": "text/plain; charset=utf-8" }).end(url);
}

async function preflight({ request, response }: AssetCall): Promise<void> {
  const headers = {
    "Access-Control-Allow-Methods": "GET, HEAD, POST",
    "Access-Control-Allow-Headers": request.headers["access-control-request-headers"] ?? "content-type",
  };
  response.writeHead(204, headers).end();
}

export const routes = new Map([
  ["HEAD", head],
  ["GET", get],
  ["POST", post],
  ["OPTIONS", preflight],
]);
