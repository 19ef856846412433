/*
 * Exercises uploading against one running backend: ask for a signed URL, PUT the bytes to it, then
 * read them back from the same URL without its query. The tests share the backend and a signed-in
 * client but no asset, since each wish takes a fresh id by default. A PUT in progress shows as an
 * entry in the incoming folder of the data directory, which is how the tests see that refused,
 * aborted and crashed uploads leave nothing behind.
 */
import { randomUUID } from "node:crypto";
import { readdirSync } from "node:fs";
import { request } from "node:http";
import { join } from "node:path";
import type { UploadRequest } from "api/uploads";
import { type Client, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { shareInTests } from "tests/support/tries";
import { expect, test } from "vitest";

const bytes = "<svg xmlns='http://www.w3.org/2000/svg'><script>alert(1)</script></svg>";
const type = "image/svg+xml";
let backend: TestBackend;
let mara: Client;

shareInTests(
  async () => {
    backend = await startBackend();
    mara = await backend.signIn();
  },
  () => backend.stop(),
);

/**
 * The size counts characters, which equals the bytes sent only because the text is pure ASCII.
 */
const wish = (fields: Partial<UploadRequest> = {}) => ({
  assetId: randomUUID(),
  type,
  size: bytes.length,
  filename: "a.svg",
  ...fields,
});
const signedUrl = async (upload = wish()) => (await mara.call("/asset/upload-url", upload)).url;
/**
 * The signature and the expiry sit in the query, so cutting it off leaves the plain address for
 * reading.
 */
const storedUrl = (signed: string) => signed.replace(/\?.*/, "");
const put = async (url: string, body = bytes, contentType = type) =>
  (await fetch(url, { method: "PUT", body, headers: { "content-type": contentType } })).status;
const unfinished = () => readdirSync(join(backend.dataDir, "files", "incoming"));

/**
 * Announces the full length but sends ten characters, so the backend has to keep waiting for the
 * rest. The error listener is needed because breaking the connection later would otherwise raise
 * an unhandled error event.
 */
async function beginPut(url: string) {
  const upload = request(url, { method: "PUT", headers: { "content-type": type, "content-length": bytes.length } });
  upload.on("error", () => undefined).write(bytes.slice(0, 10));
  await eventually(unfinished).toHaveLength(1);
  return upload;
}

test("a file is missing without caching, then stored once and served unchanged, but never as a page of ours", async () => {
  const upload = wish();
  const url = await signedUrl(upload);
  const missing = await fetch(storedUrl(url));
  expect([missing.status, missing.headers.get("cache-control")]).toEqual([404, "no-store"]);
  // Whoever only asks whether it has come yet hears of no error.
  expect((await fetch(storedUrl(url), { method: "HEAD" })).status).toBe(204);

  expect(await put(url)).toBe(200);
  const stored = await fetch(`${storedUrl(url)}?ostrel-bytes=1`, { headers: { origin: "https://any.example" } });
  expect(await stored.text()).toBe(bytes);
  expect(new URL(url).origin).not.toBe(backend.url);
  expect(Object.fromEntries(stored.headers)).toMatchObject({
    "content-type": type,
    "cache-control": expect.stringContaining("max-age=31536000"),
    "content-security-policy": expect.stringContaining("sandbox"),
    "x-content-type-options": "nosniff",
    "access-control-allow-origin": "*",
  });
  // Both ends of a byte range count and the first byte is 0, so 1-3 skips the opening bracket and
  // gives three letters.
  expect(await (await fetch(storedUrl(url), { headers: { range: "bytes=1-3" } })).text()).toBe("svg");
  // The second 409 answers the request for a new URL, before a byte is sent.
  expect([await put(url), await statusOf(signedUrl(upload))]).toEqual([409, 409]);
});

test.each<[string, number, (url: string) => Promise<number>]>([
  ["without a signature", 403, (url) => put(storedUrl(url))],
  ["with a later end", 403, (url) => put(url.replace("expires=1", "expires=2"))],
  ["with another file's signature", 403, async (url) => put(storedUrl(url) + new URL(await signedUrl()).search)],
  ["of more bytes than announced", 413, (url) => put(url, `${bytes} `)],
  ["of fewer bytes", 400, (url) => put(url, "<svg/>")],
  ["of another type", 415, (url) => put(url, bytes, "text/html")],
])("a PUT %s is %i and stores nothing", async (_, status, send) => {
  const url = await signedUrl();
  expect(await send(url)).toBe(status);
  // A reader's 404 alone would not show a partial file that stayed in the incoming folder.
  expect([(await fetch(storedUrl(url))).status, unfinished()]).toEqual([404, []]);
});

test.each<[Partial<UploadRequest>, number]>([
  [{ size: 100_000_000 }, 200],
  [{ size: 100_000_001 }, 413],
  [{ size: 40_000_000, type: "", filename: "Face.ttf" }, 413],
  [{ size: 2_000_000_000, type: "video/webm;codecs=vp8,opus" }, 200],
  [{ assetId: "../keys.json" }, 400],
  [{ type: "image/png\r\nSet-Cookie: a=b" }, 400],
])("asking to upload %j is %i", async (fields, status) => {
  expect(await statusOf(signedUrl(wish(fields)))).toBe(status);
});

test("an asset id belongs to who used it first", async () => {
  const upload = wish();
  await signedUrl(upload);
  expect(await statusOf((await backend.signIn("petra")).call("/asset/upload-url", upload))).toBe(403);
});

test("a PUT that is aborted, or cut off by a crash, leaves nothing and can be made again", async () => {
  const url = await signedUrl();
  // The partial file is known to exist by now, so the empty list below proves a removal and not a
  // late start.
  (await beginPut(url)).destroy();
  await eventually(unfinished).toEqual([]);

  await beginPut(url);
  await backend.kill();
  await backend.restart();
  expect([(await fetch(storedUrl(url))).status, unfinished()]).toEqual([404, []]);
  expect(await put(url)).toBe(200);
});

import { eventually } from "tests/support/browser";
