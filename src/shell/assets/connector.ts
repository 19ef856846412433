/*
 * Fetches assets from their origins and sends posted ones to the upload service. Downloads and
 * HEAD requests go through askOrigin, which follows redirects itself so that it can check each
 * address before connecting. Uploading takes two calls: fetchUploadUrl asks the API for an
 * address, and uploadAsset puts the bytes there. Except for HEAD, answers end in bodyOf, which
 * demands a 2xx status, limits the size and closes the answer.
 */
import type { IncomingMessage } from "node:http";
import { promisify } from "node:util";
import zlib from "node:zlib";
import type { UploadRequest } from "api/uploads";
import { read, write } from "lib/codec/transit";
import { entry } from "lib/config";
import { isPlainObject } from "lib/equal";
import { AppError } from "lib/error";
import { publicOnly } from "lib/net/public-address/node";
import { appendPath, parseUrl } from "lib/net/url";
import { ensureUriEncoded } from "lib/text/string";
import { isConfiguredAsset } from "shell/assets/addresses";
import { asRequestFailure, ensureOk, readBody, requestFailure, send } from "shell/assets/http";
import type { UploadJob } from "shell/assets/jobs";

type Headers = Readonly<Record<string, string>>;

/** The server's and the upload queue's only way to the network. */
export interface AssetConnector {
  downloadAsset(url: string, headers: Headers): Promise<{ readonly body: Uint8Array; readonly contentType: string }>;
  /** The origin's status. */
  head(url: string): Promise<number>;
  fetchUploadUrl(accessToken: string, job: UploadJob): Promise<string | undefined>;
  uploadAsset(uploadUrl: string, body: Uint8Array, mimeType: string): Promise<void>;
}

const TRANSIT = "application/transit+json";
const MOST_REDIRECTS = 5;
const LARGEST_ANSWER = 500_000_000;

const DECODERS = new Map([
  ["gzip", promisify(zlib.gunzip)],
  ["deflate", promisify(zlib.inflate)],
  ["br", promisify(zlib.brotliDecompress)],
]);

/** The browser takes more encodings than can be unpacked here. */
function withKnownEncodings(headers: Headers): Headers {
  // Names must match exactly. "gzip, zstd, br" becomes "gzip, br", while "zstd" alone leaves an
  // empty list and so turns into "identity". Without the header nothing is added.
  const known = headers["accept-encoding"]?.split(/\s*,\s*/).filter((name) => DECODERS.has(name));
  return known ? { ...headers, "accept-encoding": known.join(", ") || "identity" } : headers;
}

async function bodyOf(answer: IncomingMessage, url: URL): Promise<Buffer> {
  try {
    ensureOk(answer, url);
    const body = await readBody(answer, LARGEST_ANSWER).catch(asRequestFailure);
    const decode = DECODERS.get(answer.headers["content-encoding"] ?? "");
    // The limit on the body read covers packed bytes only, so unpacking needs its own: a small
    // packed body can grow enormously. A body with an encoding not in the map is returned as it
    // came.
    return decode ? await decode(body, { maxOutputLength: LARGEST_ANSWER }) : body;
  } finally {
    answer.destroy();
  }
}

/** Addresses come from other people's documents, so each step must be a configured address or a public one. */
async function askOrigin(address: string, method: "GET" | "HEAD", headers: Headers = {}) {
  let url = parseUrl(ensureUriEncoded(address));
  // Counts from 0 up to and including 5, so at most six requests are sent; if the sixth answer
  // redirects as well, the loop ends and the failure below is thrown.
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    if (!url || !/^https?:$/.test(url.protocol))
      throw new AppError("That is no web address.", { reason: "not-public" });
    const answer = await send(url, { method, headers, ...(isConfiguredAsset(url) ? {} : publicOnly(url)) });
    const { statusCode = 0, headers: answered } = answer;
    // A 3xx without a location, such as 304, is also handed back, and the caller judges its
    // status.
    if (statusCode < 300 || statusCode > 399 || !answered.location) return { answer, url };
    answer.destroy();
    // The location may be relative, hence the base. The new address passes the protocol and
    // public-address checks on the next round.
    url = new URL(answered.location, url);
  }
  throw requestFailure("Too many redirects.");
}

export const apiConnector: AssetConnector = {
  async downloadAsset(address, headers) {
    const { answer, url } = await askOrigin(address, "GET", withKnownEncodings(headers));
    return { body: await bodyOf(answer, url), contentType: answer.headers["content-type"] ?? "" };
  },

  async head(address) {
    const { answer } = await askOrigin(address, "HEAD");
    // An answer that nobody reads would hold on to its connection. The status isn't checked, so a
    // 404 is returned as a number, not thrown.
    answer.resume();
    return answer.statusCode ?? 0;
  },

  async fetchUploadUrl(accessToken, { assetId, mimeType, filename, size }) {
    const url = new URL(appendPath(entry("asset_upload_api_endpoint"), "/asset/upload-url"));
    const headers = { "Content-Type": TRANSIT, Accept: TRANSIT, Authorization: `Bearer ${accessToken}` };
    const request: UploadRequest = { assetId, type: mimeType, filename, size };
    const text = String(await bodyOf(await send(url, { method: "POST", headers }, write(request)), url));
    const answer = text.trim() && read(text);
    return isPlainObject(answer) && typeof answer.url === "string" ? answer.url : undefined;
  },

  async uploadAsset(uploadUrl, body, mimeType) {
    const url = new URL(uploadUrl);
    await bodyOf(await send(url, { method: "PUT", headers: { "Content-Type": mimeType } }, body), url);
  },
};
