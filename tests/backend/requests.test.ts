/*
 * Sends the backend raw HTTP requests, good and bad, and checks status, headers and what is left
 * in its database. `send` makes a request that succeeds unless a case changes a part of it, so a
 * refusal comes from that part; `bearing` and `tokenWith` supply altered tokens. One backend
 * serves all tests, so a test that changes something puts it back or, where exact counts matter,
 * restarts the backend first.
 */
import { createPrivateKey } from "node:crypto";
import { readFileSync } from "node:fs";
import { request as httpRequest } from "node:http";
import { join } from "node:path";
import type { FlagAnswer } from "api/flags";
import type { Brand } from "api/media";
import { decodeJwt, SignJWT } from "jose";
import { write } from "lib/codec/transit";
import { type Client, demoEditorId, demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { eventually } from "tests/support/browser";
import { callBackend } from "tests/support/client";
import { shareInTests } from "tests/support/tries";
import { describe, expect, test } from "vitest";

const desktopOrigin = "https://desktop.localhost";
let backend: TestBackend;
let mara: Client;

shareInTests(
  async () => {
    // The web folder is `tests`, one level above this file's folder, so a path that climbs one
    // step out of it arrives at the folder that holds `tests`.
    backend = await startBackend({ args: ["--page-origin", desktopOrigin], webDir: join(import.meta.dirname, "..") });
    mara = await backend.signIn();
  },
  () => backend.stop(),
);

interface Raw {
  readonly path?: string;
  readonly method?: string;
  readonly headers?: Readonly<Record<string, string | undefined>>;
  readonly body?: string;
}

/** By default a request that succeeds. Not `fetch`, which mends paths and refuses to send a foreign host. */
function send({ path = "/fetch-editors", method = "POST", headers, body }: Raw = {}) {
  // Given headers replace the default. One that is given as `undefined` is filtered out below,
  // which is how a case sends no token at all.
  const all = Object.entries({ authorization: `Bearer ${mara.tokens.access_token}`, ...headers });
  // Without a shared agent each request has a connection of its own, so a refusal that closes its
  // connection can't disturb the next request.
  const options = { path, method, agent: false, headers: Object.fromEntries(all.filter(([, value]) => value)) };
  return new Promise<{ status?: number; headers: Record<string, unknown> }>((resolve, reject) => {
    httpRequest(backend.url, options, (response) =>
      resolve({ status: response.resume().statusCode, headers: response.headers }),
    )
      .on("error", reject)
      .end(method === "POST" ? (body ?? write({ editorId: demoEditorId("mara") })) : undefined);
  });
}

/**
 * Signs with the backend's own key from its data folder and keeps the real token's other claims,
 * so the backend judges the changed claims and not a bad signature.
 */
function tokenWith(claims: object): Promise<string> {
  const { privateKey } = JSON.parse(readFileSync(join(backend.dataDir, "keys.json"), "utf8"));
  return new SignJWT({ ...decodeJwt(mara.tokens.access_token), ...claims })
    .setProtectedHeader({ alg: "ES256", typ: "at+jwt" })
    .sign(createPrivateKey(privateKey));
}

const bearing = (token: string): Raw => ({ headers: { authorization: `Bearer ${token}` } });
const base64 = (value: object) => Buffer.from(JSON.stringify(value)).toString("base64url");

describe("a bad request gets its status, and the backend goes on", () => {
  const large = "x".repeat(2 * 1024 * 1024 + 1);
  // Cases are functions because the backend and mara's token don't exist yet when this list is
  // built. The large body is one byte over 2 MiB. Sent in chunks it announces no length, so its
  // size has to be counted while it arrives.
  const cases: [string, number, () => Raw | Promise<Raw>][] = [
    ["somebody else's editor id", 403, () => ({ body: write({ editorId: demoEditorId("tomas") }) })],
    ["an editor id of nobody", 403, () => ({ body: write({ editorId: crypto.randomUUID() }) })],
    [
      "somebody else's user id",
      403,
      () => ({ path: "/fetch-workspaces", body: write({ userId: demoPeople.tomas.userId }) }),
    ],
    ["a foreign host", 403, () => ({ headers: { host: `evil.example:${new URL(backend.url).port}` } })],
    ["a foreign origin", 403, () => ({ headers: { origin: "https://evil.example" } })],
    ["the origin of people's files", 403, () => ({ headers: { origin: backend.addresses.files } })],
    ["a body that is no Transit", 400, () => ({ body: "{editorId" })],
    ["a body that the schema refuses", 400, () => ({ body: write({ editorId: 7 }) })],
    ["a body that is too large", 413, () => ({ body: large })],
    ["the same without its length", 413, () => ({ body: large, headers: { "transfer-encoding": "chunked" } })],
    ["no token", 401, () => ({ headers: { authorization: undefined } })],
    ["an expired token", 401, async () => bearing(await tokenWith({ exp: Math.floor(Date.now() / 1000) - 1 }))],
    ["the id token in the access token's place", 401, () => bearing(mara.tokens.id_token)],
    [
      "a token that was changed",
      401,
      () => {
        // Keeps header and signature and swaps the claims between them for ones with a later end,
        // so the signature no longer fits what it signs.
        const [header, , signature] = mara.tokens.access_token.split(".");
        return bearing([header, base64({ ...decodeJwt(mara.tokens.access_token), exp: 2e9 }), signature].join("."));
      },
    ],
    [
      "an unsigned token",
      401,
      () => bearing(`${base64({ alg: "none" })}.${base64(decodeJwt(mara.tokens.access_token))}.`),
    ],
    ["an unknown endpoint", 404, () => ({ path: "/no-such-thing" })],
    ["a path out of the page's folder", 404, () => ({ method: "GET", path: "/static/app/local/..%2fpackage.json" })],
    ["a command without the operator's key", 403, () => ({ path: "/operator/command", body: '{"key":"guess"}' })],
    [
      "the outbox through a proxy",
      403,
      () => ({ method: "GET", path: "/outbox", headers: { "x-forwarded-for": "10.0.0.2" } }),
    ],
  ];
  test.each(cases)("%s: %i", async (_, status, make) => {
    const answer = await send(await make());
    expect(answer.status).toBe(status);
    expect(answer.headers["x-amzn-trace-id"]).toBeTruthy();
    // A plain good request after each bad one shows that the backend neither fell over nor stayed
    // in a bad state.
    expect((await send()).status).toBe(200);
  });
});

test("a browser at a mistyped address gets a page with a way on", async () => {
  const answer = await send({ method: "GET", path: "/no-such-page", headers: { accept: "text/html" } });
  expect(answer).toMatchObject({ status: 404, headers: { "content-type": expect.stringContaining("text/html") } });
});

test("a token that was accepted ends when its time is up", async () => {
  // Rounding up and adding 4 leaves between 4 and 5 seconds: at 10.3 the token ends at 15. That is
  // time enough for the first call to be accepted before the second check waits for the end.
  const request = bearing(await tokenWith({ exp: Math.ceil(Date.now() / 1000) + 4 }));
  expect((await send(request)).status).toBe(200);
  await eventually(async () => (await send(request)).status).toBe(401);
});

test("the desktop's origin may call, and can read refusals and their trace id", async () => {
  const origin = desktopOrigin;
  const preflight = await send({ method: "OPTIONS", headers: { origin, "access-control-request-method": "POST" } });
  expect(preflight).toMatchObject({ status: 204, headers: { "access-control-allow-origin": origin } });
  expect(preflight.headers["access-control-allow-headers"]).toContain("Authorization");
  // Without the origin header on the refusal itself, the browser would hide even the status from
  // the page.
  const refusal = await send({ headers: { origin, authorization: "Bearer x" } });
  expect(refusal).toMatchObject({ status: 401, headers: { "access-control-allow-origin": origin } });
  // Scripts of another origin can read a header such as this one only if it is named here.
  expect(refusal.headers["access-control-expose-headers"]).toContain("x-amzn-trace-id");
});

test("an id that another writer sends as a keyword, a UUID or text is the same id", async () => {
  // The body is Transit written by hand: `^ ` opens a map, `~u` marks a UUID, `~:` a keyword, and
  // no prefix means a plain string. All three must lead to the same editor.
  for (const prefix of ["~u", "~:", ""]) {
    expect((await send({ body: JSON.stringify(["^ ", "~:editor-id", prefix + demoEditorId("mara")]) })).status).toBe(
      200,
    );
  }
});

test("faults refuse, lose the request or lose the answer as often as asked", async () => {
  const editorId = demoEditorId("mara", "studio");
  const rename = (name: string) => mara.call("/set-workspace-name", { editorId, name });
  const names = async () => (await mara.call("/fetch-workspaces", { userId: mara.userId })).map(({ name }) => name);
  const path = "/set-workspace-name";
  // Each fault is used up by one call, in this order: the first rename is refused, the second
  // never takes effect, and the third takes effect though its caller sees a failure.
  await backend.setFaults([
    { path, status: 503, times: 1 },
    { path, drop: "request", times: 1 },
    { path, drop: "answer", times: 1 },
  ]);
  expect(await statusOf(rename("Refused"))).toBe(503);
  await expect(rename("Lost")).rejects.toThrow("fetch failed");
  // Read after the lost request: the old name still stands, so that rename wasn't carried out.
  expect(await names()).toContain("Night School");
  await expect(rename("Unanswered")).rejects.toThrow("fetch failed");
  // The caller got the same error as before, yet the name has changed. A failed call therefore
  // doesn't tell whether the work was done.
  expect(await names()).toContain("Unanswered");
  // Gives the workspace its old name back for the other tests that share this backend.
  await rename("Night School");
});

test("every configured link leads to a page", async () => {
  const links = Object.values(backend.config).filter((value) => typeof value === "string" && value.includes("/help/"));
  const { url } = await mara.call("/create-sso-setup-link", { editorId: demoEditorId("mara") });
  // Guards the filter above: if it matched nothing, the loop would check too little and still
  // pass.
  expect(links.length).toBeGreaterThan(8);
  for (const link of [...links, url, `${backend.url}/u/mara`, `${backend.url}/releases/latest-linux.yml`]) {
    // The link stands next to its status so that a failure names the page that is missing.
    expect([link, (await fetch(String(link))).status]).toEqual([link, 200]);
  }
});

test("the pages' style sheet finds all its fonts", async () => {
  const sheet = new URL("/pages/styles.css", backend.url);
  const fonts = (await (await fetch(sheet)).text()).matchAll(/url\(([^)]+\.woff2)\)/g);
  const statuses = await Promise.all(
    [...fonts].map(async ([, path = ""]) => (await fetch(new URL(path, sheet))).status),
  );
  // A sheet in which no font address was found gives an empty set, which fails here as well.
  expect(new Set(statuses)).toEqual(new Set([200]));
});

test("flags name only what is on, with its variant", async () => {
  const { toggles }: FlagAnswer = await (await fetch(`${backend.url}/flags?appName=ostrel`)).json();
  const variants = Object.fromEntries(toggles.map(({ name, variant }) => [name, variant.name]));
  expect(variants).toMatchObject({ "onboarding-v2": "disabled", "invite-members-ab-test": "a" });
  // A flag that is off is left out altogether, unlike one that is on with a variant called
  // `disabled`.
  expect(variants).not.toHaveProperty("block-reveal");
});

test("a brand's logos can be fetched and can be a workspace's picture; other addresses can't", async () => {
  const search = (domain: string) => fetch(`${backend.url}/media/brandfetch/search?domain=${domain}`);
  const unknown = await search("nobody.example");
  // An unknown brand is no error: the answer is 200 with an empty body. It has to be read as text,
  // since parsing that as JSON would throw.
  expect([unknown.status, await unknown.text()]).toEqual([200, ""]);
  // The domain is asked for with a capital letter and must be found all the same.
  const brand: Brand = await (await search("Kiln.example")).json();
  const formats = brand.logos.flatMap((logo) => logo.formats);
  for (const { format, src } of formats) expect((await fetch(src)).headers.get("content-type")).toContain(format);
  const setPicture = (url = "") =>
    statusOf(mara.call("/set-workspace-picture", { editorId: demoEditorId("mara"), url }));
  expect(await setPicture(formats[0]?.src)).toBe(200);
  // The path has the form of an uploaded file, so what gets this address refused is its host.
  expect(await setPicture(`https://evil.example/ostrel-assets/${crypto.randomUUID()}`)).toBe(400);
});

test("the collector keeps events and never refuses", async () => {
  const post = (body: string) => fetch(`${backend.url}/78a39/de7`, { method: "POST", body });
  expect((await post("no JSON")).status).toBe(200);
  await post(JSON.stringify({ schema: "payload", data: [{ e: "ue" }, { e: "pv" }] }));
  // One row for each entry in `data`, in order. The body that was no JSON was answered with 200
  // but left no row.
  expect(backend.sql("SELECT event FROM trackedEvents")).toEqual([{ event: '{"e":"ue"}' }, { event: '{"e":"pv"}' }]);
});

test("without a token 60 error reports a minute are kept, and the 301st call is refused", async () => {
  // The numbers below are exact, so calls that earlier tests made without a token mustn't count
  // towards them.
  await backend.restart();
  const report = () =>
    statusOf(callBackend(backend.url, undefined, { path: "/report-error", params: { message: "Boom", version: "1" } }));
  // Reports beyond the 60th are still answered with 200, so 240 of these 300 calls are dropped
  // without telling the sender.
  for (let count = 0; count < 300; count++) expect(await report()).toBe(200);
  expect(await report()).toBe(429);
  expect(backend.sql("SELECT message FROM errorReports")).toHaveLength(60);
  // The limit holds for callers without a token. Mara's call from the same machine still goes
  // through.
  expect((await send()).status).toBe(200);
});
