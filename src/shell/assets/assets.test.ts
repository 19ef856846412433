import { randomUUID } from "node:crypto";
import { once } from "node:events";
import fs from "node:fs";
import http from "node:http";
import path from "node:path";
import { text } from "node:stream/consumers";
import { gzipSync } from "node:zlib";
import { read, write } from "lib/codec/transit";
import * as testing from "shell/testing";
import { keychainEntry, ORIGIN, type Reply, soon, tokenAnswer } from "shell/testing";
import { beforeEach, describe, expect, test, vi } from "vitest";

const disk = vi.hoisted(() => ({ isFull: false }));

vi.mock("node:fs/promises", async (original) => {
  const real = await original<typeof import("node:fs/promises")>();
  // On a full disk a file is begun, and then fails.
  const open: typeof real.open = async (file, ...rest) => {
    const handle = await real.open(file, ...rest);
    const full = Object.assign(new Error("no space left on device"), { code: "ENOSPC" });
    return disk.isFull
      ? Object.assign(handle, { writeFile: () => handle.write("ha").then(() => Promise.reject(full)) })
      : handle;
  };
  return { ...real, open };
});

// The queue's pause between tries, shortened.
vi.mock("lib/async/promise", async (original) => ({
  ...(await original<object>()),
  delay: () => new Promise((resolve) => setTimeout(resolve, 5)),
}));

beforeEach(() => {
  disk.isFull = false;
});

const UPLOAD_URL = "/asset/upload-url";
const picture =
  (bytes: string | Buffer, headers: http.OutgoingHttpHeaders = {}): Reply =>
  (response) =>
    response.writeHead(200, { "Content-Type": "image/png", ...headers }).end(bytes);

async function start(setup: testing.ShellSetup = {}) {
  const shell = await testing.startShell(setup);
  const { server } = shell;
  const { port } = new URL(shell.window().options.config?.["base-desktop-assets-url"] ?? "");
  const offer: Reply = (response) => response.end(write({ url: `${server.url}/put?signature=s3cret` }));
  if (!setup.server) {
    server.reply("/identity/oauth/token", tokenAnswer("new"));
    server.reply(UPLOAD_URL, offer);
    server.reply("/put", 200);
  }

  async function call(method: string, urlPath: string, headers: http.OutgoingHttpHeaders = {}, body?: string | Buffer) {
    const request = http.request({
      port,
      host: "127.0.0.1",
      method,
      path: urlPath,
      headers: { Origin: ORIGIN, ...headers },
    });
    const [answer] = (await once(request.end(body), "response")) as [http.IncomingMessage];
    return { status: answer.statusCode, headers: answer.headers, body: await text(answer) };
  }
  const route = (address: string) => `/ostrel-assets/deck-1/${encodeURIComponent(address)}`;
  const filesIn = (folder: string) =>
    fs
      .readdirSync(path.join(shell.folder, "user-assets", folder), { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => path.join(entry.parentPath, entry.name));
  return {
    ...shell,
    offer,
    call,
    route,
    filesIn,
    jobsIn: (folder: string) => filesIn(folder).map((file) => JSON.parse(fs.readFileSync(file, "utf8"))),
    get: (address: string, headers?: http.OutgoingHttpHeaders) => call("GET", route(address), headers),
    post: (id: string, bytes: string | Buffer = "bytes") =>
      call("POST", `${route(id)}?filename=a%20b.png&size=${bytes.length}`, { "Content-Type": "image/png" }, bytes),
    uploaded: () => server.callsTo("/put").map(({ body }) => body),
  };
}

describe("the cache", () => {
  test("downloads once, unpacked and with four of the headers, and serves parts", async () => {
    const { server, get } = await start();
    server.reply("/photos/moved", (response) => response.writeHead(302, { Location: "/photos/a" }).end());
    server.reply("/photos/a", picture(gzipSync("0123456789"), { "Content-Encoding": "gzip" }));
    const address = `${server.url}/photos/moved?rect=0%2C1`;
    const first = await get(address, { Accept: "image/webp", "Accept-Encoding": "gzip, zstd", Cookie: "a=b" });
    expect(first).toMatchObject({
      status: 200,
      body: "0123456789",
      headers: {
        "content-type": "image/png",
        "x-content-type-options": "nosniff",
        "access-control-allow-origin": ORIGIN,
      },
    });
    expect(first.headers["cache-control"]).toContain("max-age=31536000");
    expect(await get(address, { Range: "bytes=2-4" })).toMatchObject({ status: 206, body: "234" });
    expect(await get(address, { Range: "bytes=-3" })).toMatchObject({ status: 206, body: "789" });
    expect((await get(address, { Range: "bytes=10-" })).status).toBe(416);
    const asked = server
      .callsTo("/photos/a")
      .map(({ headers }) => [headers.accept, headers["accept-encoding"], headers.cookie]);
    expect(asked).toEqual([["image/webp", "gzip", undefined]]);
  });

  const cutOff: Reply = (response) =>
    response
      .writeHead(200, { "Content-Type": "image/png", "Content-Length": 100 })
      .write("half", () => response.destroy());
  const inwards: Reply = (response) => response.writeHead(302, { Location: "/private" }).end();

  test.each([
    ["is refused", 404, 502],
    ["breaks off", cutOff, 502],
    ["is empty", picture(""), 500],
    ["is a page", picture("<script>", { "Content-Type": "text/html" }), 415],
    ["leads to another address on this machine", inwards, 403],
  ])("keeps nothing of a download that %s", async (_, reply, status) => {
    const { server, get, filesIn } = await start();
    server.reply("/photos/a", reply);
    expect((await get(`${server.url}/photos/a`)).status).toBe(status);
    expect([filesIn("assets"), server.callsTo("/private")]).toEqual([[], []]);
  });

  test("answers the application only, stays in its folder and out of private networks", async () => {
    const { server, call, route, get, filesIn } = await start();
    const id = randomUUID();
    const refused = [
      [403, "POST", route(id), { Origin: "https://evil.example" }],
      [403, "POST", route(id), { Origin: "null" }],
      [403, "POST", route(id), { Host: "evil.example" }],
      [403, "OPTIONS", route(id), { Origin: "https://evil.example" }],
      [400, "POST", `/ostrel-assets/../${id}`, {}],
      [400, "POST", `/ostrel-assets/..%2F..%2Fx/${id}`, {}],
      [400, "POST", "/ostrel-assets/deck/..%2F..%2Fsettings.json", {}],
      [400, "POST", "/ostrel-assets/deck/%E0%A4%A", {}],
      [404, "POST", `/ostrel-assets/a/b/${id}`, {}],
    ] as const;
    for (const [status, method, urlPath, headers] of refused) {
      const body = method === "POST" ? "bytes" : undefined;
      expect((await call(method, urlPath, headers, body)).status, `${urlPath} ${JSON.stringify(headers)}`).toBe(status);
    }
    const { port } = new URL(server.url);
    const hosts = [
      "127.0.0.1",
      "localhost",
      "2130706433",
      "[::ffff:127.0.0.1]",
      "[::1]",
      "169.254.169.254",
      "10.0.0.1",
    ];
    const inside = [...hosts.map((host) => `http://${host}:${port}/private`), `${server.url}/photos/../private`];
    for (const address of [...inside, "file:///etc/passwd"]) {
      expect([(await get(address)).status, (await call("HEAD", route(address))).status], address).toEqual([403, 403]);
    }
    expect([filesIn("."), server.callsTo("/private")]).toEqual([[], []]);
  });

  test.each([
    ["nothing", () => ""],
    ["more than 100,000,000 bytes", () => Buffer.alloc(100_000_001)],
  ])("takes no post of %s", async (_, body) => {
    const { post, filesIn } = await start();
    expect((await post(randomUUID(), body())).status).toBe(500);
    expect(filesIn(".")).toEqual([]);
  });
});

describe("the upload queue", () => {
  test("offline, a posted picture shows at once in every size; it goes out after a restart, oldest first", async () => {
    const offline = await start();
    const { server, folder } = offline;
    // The first run never gets an answer, as if it had been killed in the middle of the upload.
    server.reply("/put", () => {});
    const ids = [randomUUID(), randomUUID(), randomUUID()];
    for (const id of ids) expect((await offline.post(id, `of ${id}`)).body).toBe(`${server.url}/ostrel-assets/${id}`);

    const sized = `${server.url}/ostrel-asset-images/${ids[0]}?w=200`;
    expect((await offline.call("HEAD", offline.route(sized))).status).toBe(200);
    for (const address of [sized, `${server.url}/ostrel-assets/${ids[0]}?ostrel-bytes=5`]) {
      const { status, headers } = await offline.get(address);
      expect(status).toBe(307);
      expect(await offline.call("GET", headers.location ?? "")).toMatchObject({ body: `of ${ids[0]}` });
    }
    await soon(() => expect(offline.uploaded()).toHaveLength(1));
    const oldestLast = offline
      .filesIn("uploads")
      .map((file) => [file, ids.indexOf(JSON.parse(fs.readFileSync(file, "utf8"))["asset-id"])] as const);
    for (const [file, index] of oldestLast) fs.utimesSync(file, 1000 - index, 1000 - index);
    for (const stray of [".half.unfinished", "Notes.txt"])
      fs.writeFileSync(path.join(folder, "user-assets/uploads", stray), "{");

    server.reply("/put", 200);
    const { uploaded, filesIn, get, log } = await start({ server, folder });
    await soon(() => expect(filesIn("uploads").map((file) => path.basename(file))).toEqual(["Notes.txt"]));
    expect(uploaded().slice(1)).toEqual(ids.toReversed().map((id) => `of ${id}`));
    expect(read(server.callsTo(UPLOAD_URL)[0]?.body ?? "")).toEqual({
      assetId: ids[0],
      type: "image/png",
      filename: "a b.png",
      size: 39,
    });
    expect(log()).not.toMatch(/s3cret|access-/);
    // The sized picture is still out of reach: the posted one stands in.
    expect((await get(sized)).status).toBe(307);
  });

  test.each([
    [UPLOAD_URL, ["offline", 403, 429, 500, 502, 504]],
    ["/put", ["offline", 429, 500, 503]],
    ["/identity/oauth/token", ["offline", 503]],
  ] as const)("tries again while %s fails with %j", async (urlPath, failures) => {
    const { server, post, offer, notices, filesIn } = await start({ stored: keychainEntry({ "expires-at": 1 }) });
    const good = { [UPLOAD_URL]: offer, "/put": 200, "/identity/oauth/token": tokenAnswer("new") }[urlPath];
    server.reply(urlPath, ...failures, good);
    const id = randomUUID();
    await post(id);
    await soon(() => expect([notices(), filesIn("uploads")]).toEqual([[["image/reload", id]], []]));
    expect(server.callsTo(urlPath)).toHaveLength(failures.length + 1);
    expect(server.callsTo(UPLOAD_URL).at(-1)?.headers.authorization).toBe("Bearer access-new");
  });

  test("a token that the service calls dead is renewed", async () => {
    const { server, post, offer, uploaded } = await start();
    server.reply("/identity/oauth/token", tokenAnswer("first"), tokenAnswer("second"));
    server.reply(UPLOAD_URL, 401, offer);
    await post(randomUUID());
    await soon(() => expect(uploaded()).toEqual(["bytes"]));
    expect(server.callsTo(UPLOAD_URL).map(({ headers }) => headers.authorization)).toEqual([
      "Bearer access-first",
      "Bearer access-second",
    ]);
  });

  test.each([
    [400, [{ tries: 1, ns: "deck-1", "mime-type": "image/png" }]],
    [409, []],
  ])("after a %i the next job goes, and no page is told of the first", async (status, setAside) => {
    const { server, post, notices, jobsIn, filesIn } = await start();
    server.reply("/put", status, 200);
    await post(randomUUID());
    await soon(() => expect(server.callsTo("/put")).toHaveLength(1));
    const next = randomUUID();
    await post(next);
    await soon(() => expect([notices(), filesIn("uploads")]).toEqual([[["image/reload", next]], []]));
    expect(jobsIn("failed-uploads")).toMatchObject(setAside);
  });

  test.each([
    ["that is cut off", '{"ns":"deck-1","asset'],
    ["whose file is gone", '{"ns":"deck-1","asset-id":"a","mime-type":"image/png"}'],
    ["that points out of the folder", '{"ns":"../..","asset-id":"a","mime-type":"image/png"}'],
  ])("a job %s is set aside and holds nothing up", async (_, job) => {
    const { post, uploaded, filesIn, folder } = await start();
    fs.writeFileSync(path.join(folder, "user-assets/uploads/broken"), job);
    await post(randomUUID());
    await soon(() => expect([uploaded(), filesIn("uploads")]).toEqual([["bytes"], []]));
    expect(filesIn("failed-uploads")).toHaveLength(1);
  });

  test("a full disk refuses new pictures aloud, and loses none that wait", async () => {
    const { server, post, offer, uploaded, filesIn } = await start();
    server.reply(UPLOAD_URL, "offline");
    await post(randomUUID(), "waiting");
    disk.isFull = true;
    expect(await post(randomUUID(), "refused")).toMatchObject({ status: 500, body: "no space left on device" });
    const tries = server.callsTo(UPLOAD_URL).length;
    await soon(() => expect(server.callsTo(UPLOAD_URL).length).toBeGreaterThan(tries + 2));
    server.reply(UPLOAD_URL, offer);
    await soon(() => expect([uploaded(), filesIn("uploads")]).toEqual([["waiting"], []]));
    expect(filesIn(".")).toHaveLength(2);
  });

  test("with the session over, jobs wait for the next sign-in", async () => {
    const { server, post, ask, host, uploaded, jobsIn, log } = await start();
    await ask("auth/expire-access-token");
    server.reply("/identity/oauth/token", 403, tokenAnswer("new"));
    await post(randomUUID());
    await soon(() => expect(log()).toContain("wait for the next sign-in"));
    await ask("auth/shell-logout");
    expect(jobsIn("uploads")).toMatchObject([{ tries: 0 }]);
    host.emit("open-url", "ostrel://login?code=c");
    await soon(() => expect(uploaded()).toEqual(["bytes"]));
  });
});
