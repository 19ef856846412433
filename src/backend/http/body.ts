import type { IncomingMessage } from "node:http";
import { buffer } from "node:stream/consumers";
import type { WebRequest } from "backend/http/route";
import { malformed, tooLarge } from "backend/refusal";
import { z } from "zod";

export const megabyte = 1024 * 1024;

/** A request's body, refused with 413 as soon as it is known to be too large. */
export async function* limitedBody(incoming: IncomingMessage, maxBytes: number): AsyncGenerator<Buffer> {
  const refusal = () => tooLarge(`The request is larger than ${maxBytes} bytes.`);
  if (Number(incoming.headers["content-length"]) > maxBytes) throw refusal();
  let size = 0;
  // The connection has to outlive a refusal, or the caller would never read it.
  for await (const chunk of incoming.iterator({ destroyOnReturn: false })) {
    size += chunk.length;
    if (size > maxBytes) throw refusal();
    yield chunk;
  }
}

export async function readText({ incoming }: WebRequest, maxBytes = 2 * megabyte): Promise<string> {
  return (await buffer(limitedBody(incoming, maxBytes))).toString("utf8");
}

/** The fields of a JSON or form body. */
export async function readFields(request: WebRequest): Promise<unknown> {
  const text = await readText(request);
  if (request.incoming.headers["content-type"]?.startsWith("application/x-www-form-urlencoded")) {
    return Object.fromEntries(new URLSearchParams(text));
  }
  try {
    return JSON.parse(text);
  } catch {
    throw malformed("The body is not JSON.");
  }
}

export function queryFields({ url }: WebRequest): Record<string, string> {
  return Object.fromEntries(url.searchParams);
}

export function checked<Value>(schema: z.ZodType<Value>, value: unknown): Value {
  const result = schema.safeParse(value);
  if (!result.success) throw malformed(z.prettifyError(result.error));
  return result.data;
}
