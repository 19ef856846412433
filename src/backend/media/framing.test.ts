/*
 * Checks how response headers decide whether a page may be framed: frame-ancestors outweighs
 * x-frame-options, as the last row shows.
 */
import { forbidsFraming } from "backend/media/web-page";
import { expect, it } from "vitest";

it.each([
  [{}, false],
  [{ "x-frame-options": "SAMEORIGIN" }, true],
  [{ "content-security-policy": "default-src *; frame-ancestors 'self' *.example.org" }, true],
  [{ "content-security-policy": "frame-ancestors *", "x-frame-options": "DENY" }, false],
])("a page with %j forbids framing: %s", (headers, forbidden) => {
  expect(forbidsFraming(headers)).toBe(forbidden);
});
