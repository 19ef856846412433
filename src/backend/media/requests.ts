/*
 * Sets the limits on what media searches accept and the reply for drawn pictures; numbers are
 * coerced, since a query string carries them as text.
 */
import type { Reply } from "backend/http/route";
import { cachedForAYear } from "backend/http/send-file";
import { z } from "zod";

export const query = z.string().max(500);

export const count = (least: number, most: number) => z.coerce.number().int().min(least).max(most).optional();

export const paging = { offset: count(0, 100_000), limit: count(1, 100) };

export function svgReply(body: string): Reply {
  return { status: 200, headers: { "content-type": "image/svg+xml", "cache-control": cachedForAYear }, body };
}
