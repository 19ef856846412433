import { once } from "node:events";
import http, { type IncomingMessage, type RequestOptions } from "node:http";
import https from "node:https";
import type { Readable } from "node:stream";
import { AppError, type ErrorData, errorData, errorMessage } from "lib/error";
import { errorCode } from "lib/system/files/node";

const LONGEST_SILENCE_MS = 60_000;

/** With a status when there was an answer. The upload queue decides by these what to try again. */
export function requestFailure(text: string, data: ErrorData = {}, cause?: unknown): AppError {
  return new AppError(`HTTP request failed: ${text}`, { ...data, requestFailure: true }, cause);
}

/** Failures of the network become request failures; those that say what they are stay so. */
export function asRequestFailure(error: unknown): never {
  if (error instanceof AppError) throw error;
  throw requestFailure(errorMessage(error) || String(errorCode(error)), errorData(error), error);
}

export function ensureOk({ statusCode: status = 0 }: IncomingMessage, url: URL): void {
  if (status < 200 || status > 299) throw requestFailure(`${status} from ${url.origin}${url.pathname}`, { status });
}

/** Not `fetch`: that can't be told which addresses it may connect to. */
export async function send(url: URL, options: RequestOptions, body?: string | Uint8Array): Promise<IncomingMessage> {
  const request = (url.protocol === "https:" ? https : http).request(url, { ...options, timeout: LONGEST_SILENCE_MS });
  request.on("timeout", () => request.destroy(new Error("The connection went silent.")));
  // A failure after the answer has begun shows where its body is read.
  request.on("error", () => {});
  request.end(body);
  const [answer] = await once(request, "response").catch(asRequestFailure);
  return answer;
}

/** Fails when the stream breaks off, so that half a file is never taken for a whole one. */
export async function readBody(stream: Readable, limit: number): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of stream.iterator({ destroyOnReturn: false })) {
    size += chunk.length;
    if (size > limit) throw new AppError(`The body is larger than ${limit} bytes.`, { reason: "too-large" });
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}
