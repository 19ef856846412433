import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from "node:http";
import { pipeline } from "node:stream/promises";
import { requestedRange } from "lib/system/files/node";

/** In parts when asked: videos can't be wound without. */
export async function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  file: string,
  headers: OutgoingHttpHeaders,
): Promise<void> {
  const { size } = await stat(file);
  const range = requestedRange(request.headers.range, size);
  if (range && range.start > range.end) {
    response.writeHead(416, { "Content-Range": `bytes */${size}` }).end();
    return;
  }
  response.writeHead(range ? 206 : 200, {
    ...headers,
    "Accept-Ranges": "bytes",
    "Content-Length": range ? range.end - range.start + 1 : size,
    ...(range && { "Content-Range": `bytes ${range.start}-${range.end}/${size}` }),
  });
  // Pages give up pictures that have scrolled away; the connection is closed then, and that is all.
  await pipeline(createReadStream(file, range), response).catch(() => {});
}
