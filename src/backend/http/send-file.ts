import { createReadStream, statSync } from "node:fs";
import type { Reply, WebRequest } from "backend/http/route";
import { notFound } from "backend/refusal";
import { contentTypeOf, fileBelow, requestedRange } from "lib/system/files/node";

export const cachedForAYear = "public, max-age=31536000, immutable";

/** A file below a folder, by the part of the request's path that the route's `*` stands for. */
export async function requestedFile(request: WebRequest, folder: string): Promise<string> {
  const path = await fileBelow(folder, encodeURI(request.params.rest ?? ""));
  if (!path) throw notFound("There is no such file.");
  return path;
}

export async function folderReply(request: WebRequest, folder: string, headers?: Reply["headers"]): Promise<Reply> {
  return fileReply(request, await requestedFile(request, folder), headers);
}

/** A file, or the range of it that was asked for; 404 when it isn't there. Unless `headers` say otherwise, caches ask again each time. */
export function fileReply({ incoming }: WebRequest, path: string, headers: Reply["headers"] = {}): Reply {
  const stats = statSync(path, { throwIfNoEntry: false });
  if (!stats) throw notFound("There is no such file.");
  const { size, mtimeMs } = stats;
  const common = {
    "content-type": contentTypeOf(path),
    "cache-control": "no-cache",
    "accept-ranges": "bytes",
    etag: `"${size}-${Math.round(mtimeMs)}"`,
    ...headers,
  };
  if (incoming.headers["if-none-match"] === common.etag) return { status: 304, headers: common };
  const range = requestedRange(incoming.headers.range, size);
  if (!range) return { status: 200, headers: { ...common, "content-length": `${size}` }, body: createReadStream(path) };
  if (range.start > range.end) return { status: 416, headers: { "content-range": `bytes */${size}` } };
  return {
    status: 206,
    headers: {
      ...common,
      "content-length": `${range.end - range.start + 1}`,
      "content-range": `bytes ${range.start}-${range.end}/${size}`,
    },
    body: createReadStream(path, range),
  };
}
