/*
 * Runs fetchPage against a local server that can redirect, answer with a picture, loop, or send
 * text without ending. The gate leads one invented host to that server and hands other names to
 * publicOnly, so both reading and refusal are tried through the same call. The server notes the
 * paths it is asked for, which shows whether a refused redirect was followed after all. The last
 * test feeds HTML straight to pageMetadata.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { pageMetadata } from "backend/media/embeds";
import { fetchPage } from "backend/media/web-page";
import { errorData } from "lib/error";
import { publicOnly } from "lib/net/public-address/node";
import { afterAll, beforeAll, expect, it } from "vitest";

const asked: string[] = [];
let port = 0;
const server = createServer((request, response) => {
  const { pathname, searchParams } = new URL(request.url ?? "", "http://here");
  asked.push(pathname);
  // "/loop" leads to itself; elsewhere the parameter "to" names the target.
  const location = pathname === "/loop" ? "/loop" : searchParams.get("to");
  if (location) response.writeHead(302, { location }).end();
  else if (pathname === "/picture") response.writeHead(200, { "content-type": "image/png" }).end();
  // Never ends.
  else response.writeHead(200, { "content-type": "text/html" }).write("<title>Hi</title>".padEnd(1_200_000));
});
beforeAll(async () => {
  // Port 0 lets the system choose a free one, so it is known only after listening has begun.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  port = (server.address() as AddressInfo).port;
});
afterAll(() => void server.close());

/** "public.test" stands for a public host that leads to our server; every other name meets the real gate. */
const gate: typeof publicOnly = (url) =>
  url.hostname === "public.test"
    ? {
        // A lookup asked for all addresses must answer with a list, otherwise with one address and
        // its family.
        lookup: (_, { all }, done) =>
          all ? done(null, [{ address: "127.0.0.1", family: 4 }]) : done(null, "127.0.0.1", 4),
      }
    : publicOnly(url);
const get = (path: string) => fetchPage(new URL(`http://public.test:${port}${path}`), gate);

it("follows a redirect and reads no more than a megabyte", async () => {
  const { url, html } = await get("/?to=/page");
  expect([url.pathname, html.length]).toEqual(["/page", 1_000_000]);
});

it.each(["127.0.0.1", "localhost", "[::ffff:127.0.0.1]", "2130706433"])("isn't led to %s", async (host) => {
  const error = await get(`/?to=http://${host}:${port}/secret`).catch(errorData);
  expect(error).toEqual({ reason: "not-public" });
  expect(asked).not.toContain("/secret");
});

// Not HTML, redirects without end, and a scheme that isn't the web's.
it.each(["/picture", "/loop", "/?to=file:///etc/passwd"])("finds no page at %s", (path) =>
  expect(get(path)).rejects.toThrow(),
);

it("reads what a page says of itself, and takes only web addresses from it", () => {
  const html = `<html><head><title>Tea &amp;\n cake</title><link rel="shortcut icon" href="javascript:alert(1)">
    <meta content="/cover.png" property="og:image"></head><body><svg><title>Other</title></svg>`;
  expect(pageMetadata(new URL("https://tea.example/menu"), html)).toEqual({
    rel: [],
    links: { thumbnail: [{ href: "https://tea.example/cover.png" }], icon: [] },
    meta: { site: "tea.example", title: "Tea & cake" },
  });
});
