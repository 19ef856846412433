/*
 * Answers with a file of the page, gzipped in memory when the client accepts that and the whole
 * file is due; `fileReply` decides status and headers first, and a 304 or a 206 passes through as
 * it is.
 */
import { readFile } from "node:fs/promises";
import { Readable } from "node:stream";
import { promisify } from "node:util";
import { gzip } from "node:zlib";
import type { Reply, WebRequest } from "backend/http/route";
import { fileReply } from "backend/http/send-file";

const TEXT_FILE = /\.(?:js|css|html|svg|json|transit|edn)$/;

/** By path. Only the page's own files come here, so there are few. */
const packed = new Map<string, { readonly etag?: string; readonly bytes: Promise<Buffer> }>();

/** A file of the page, compressed once for all who accept that. */
export async function compressedFileReply(
  request: WebRequest,
  path: string,
  headers?: Reply["headers"],
): Promise<Reply> {
  if (!TEXT_FILE.test(path)) return fileReply(request, path, headers);
  const plain = fileReply(request, path, { ...headers, vary: "Accept-Encoding" });
  if (plain.status !== 200 || !/\bgzip\b/.test(request.incoming.headers["accept-encoding"] ?? "")) return plain;
  // `fileReply` has opened a stream that nobody would read, since the packed bytes take its place.
  if (plain.body instanceof Readable) plain.body.destroy();
  const etag = plain.headers?.etag;
  const known = packed.get(path);
  const bytes = known && known.etag === etag ? known.bytes : readFile(path).then((file) => promisify(gzip)(file));
  // Kept before the packing is done, so that requests arriving meanwhile share it. A changed file
  // has another `etag` and is packed again.
  packed.set(path, { etag, bytes });
  bytes.catch(() => packed.delete(path));
  const body = await bytes;
  return {
    ...plain,
    headers: { ...plain.headers, "content-encoding": "gzip", "content-length": `${body.length}` },
    body,
  };
}
