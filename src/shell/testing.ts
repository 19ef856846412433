/*
 * Gives tests a complete shell without a real desktop or network service. `startShell` writes a
 * config that points at a local HTTP server, loads the shell's modules anew, runs `main` on a host
 * in memory and returns handles to act on it and look inside. The server records each call and
 * plays back queued replies. What a test opens here, such as servers, folders and environment
 * values, is undone when that test finishes, so these helpers must be called from within a running
 * test.
 */
import { once } from "node:events";
import fs from "node:fs";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { buffer } from "node:stream/consumers";
import type { TokenAnswer } from "api/identity";
import { createMemoryHost, type MemoryHost, type MemoryWindow } from "host/memory";
import { read, write } from "lib/codec/transit";
import { backendAddresses, type Config, configFileOf } from "lib/config";
import { onTestFinished, vi } from "vitest";

export const ORIGIN = "https://app.ostrel.test";
export const KEYCHAIN_ENTRY = "ostrel-session-dev/tokens";

export interface Call {
  readonly method: string;
  readonly path: string;
  readonly headers: IncomingMessage["headers"];
  readonly body: string;
}

/** A status alone, "offline" for a connection that breaks, or a function that answers. */
export type Reply = number | "offline" | ((response: ServerResponse, call: Call) => void);

/**
 * Returns a function, so one reply can answer many calls, each with its own response.
 */
export const json =
  (body: unknown, status = 200): Reply =>
  (response) =>
    response.writeHead(status).end(JSON.stringify(body));

export const tokenAnswer = (name: string, more: Partial<TokenAnswer> = {}): Reply =>
  json({ access_token: `access-${name}`, id_token: "head.claims.signature", expires_in: 3600, ...more });

/**
 * By default good for another hour from the call; a given field replaces the default, and null
 * overwrites rather than removes it.
 */
export function keychainEntry(fields: Readonly<Record<string, unknown>> = {}): string {
  const stored = { "expires-at": Date.now() + 3_600_000, "access-token": "access-old", "refresh-token": "refresh-old" };
  return JSON.stringify({ ...stored, ...fields });
}

/** Stands in for every server. A path's replies are given in turn, and the last one for ever. */
export async function startServer() {
  const calls: Call[] = [];
  const replies = new Map<string, Reply[]>();
  const server = createServer(async (request, response) => {
    const { method = "", url = "", headers } = request;
    // The query is cut off, so replies and calls are found by path alone. The body is read to its
    // end before the reply is chosen.
    const call = { method, path: url.replace(/\?.*/, ""), headers, body: String(await buffer(request)) };
    // Recorded before answering, so calls that end "offline" are counted too.
    calls.push(call);
    const waiting = replies.get(call.path) ?? [];
    // The last reply is never taken out: after `reply(path, 503, 200)` the calls get 503, 200, 200
    // and so on. A path without replies gets 404.
    const reply = (waiting.length > 1 ? waiting.shift() : waiting[0]) ?? 404;
    if (reply === "offline") response.destroy();
    else if (typeof reply === "number") response.writeHead(reply).end();
    else reply(response, call);
  });
  // Port 0 lets the system pick a free one, so test files can run side by side.
  await once(server.listen(0, "127.0.0.1"), "listening");
  // `close` alone would wait for connections that are kept alive.
  onTestFinished(() => server.close().closeAllConnections());
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    // Replaces what was queued for the path, rather than adding to it.
    reply: (urlPath: string, ...given: Reply[]) => void replies.set(urlPath, given),
    callsTo: (urlPath: string) => calls.filter((call) => call.path === urlPath),
  };
}

export type Server = Awaited<ReturnType<typeof startServer>>;

export function temporaryFolder(): string {
  const folder = fs.mkdtempSync(path.join(tmpdir(), "ostrel-test-"));
  onTestFinished(() => fs.rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));
  return folder;
}

export interface ShellSetup {
  readonly args?: readonly string[];
  readonly config?: Partial<Config>;
  /** The keychain's entry, null for none; good tokens when left out. */
  readonly stored?: string | null;
  /** Of an earlier run. */
  readonly folder?: string;
  /**
   * Given together with `folder`, it lets a test start the shell a second time with what the first
   * run left.
   */
  readonly server?: Server;
  /** Runs after the host is made, before it is ready. */
  before?(host: MemoryHost, server: Server): void;
}

/** A shell of its own, with fresh modules, on a host in memory; resolves when its first window is open. */
export async function startShell({ args = [], config, stored = keychainEntry(), before, ...setup }: ShellSetup = {}) {
  const server = setup.server ?? (await startServer());
  const folder = setup.folder ?? temporaryFolder();
  const configFile = path.join(folder, "config.json");
  const addresses = backendAddresses({ api: server.url, files: server.url });
  // The test's own entries come last and win over the server's addresses.
  fs.writeFileSync(configFile, JSON.stringify(configFileOf({ ...addresses, ...config })));
  // Set before the import below, so the fresh modules find this config from the start.
  vi.stubEnv("CONFIG_PATH", configFile);
  vi.spyOn(console, "error").mockImplementation(() => {});
  onTestFinished(() => void vi.unstubAllEnvs());

  // The shell keeps state in its modules, such as `quitting`, which never goes back to false;
  // without this one test's state would reach the next.
  vi.resetModules();
  const { main } = await import("shell/main");
  const host = createMemoryHost({ userDataPath: folder });
  // Has to be there before `main` runs, as the tokens decide which window opens first.
  if (stored !== null) host.desktop.secrets.set(KEYCHAIN_ENTRY, stored);
  // Not awaited yet: "ready" is only emitted further down, after `before` has had its turn.
  const started = main(["--user-data-path", folder, ...args], () => host);
  // One turn of the event loop, for `main` to get under way before "ready" comes.
  await new Promise((resolve) => setImmediate(resolve));
  before?.(host, server);
  host.emit("ready");
  await started;

  // Looked up at each call, because signing in and out replaces the window.
  const window = () => host.windows[0] as MemoryWindow;
  return {
    host,
    server,
    folder,
    desktop: host.desktop,
    /** The oldest that is open. */
    window,
    notices: (of = window()) => of.sent.map(read),
    tell: (...message: readonly unknown[]) => window().pageSends(write(message)),
    // Unlike `tell`, waits for the page's message to be answered and decodes the answer; a failure
    // rejects.
    ask: async (kind: string, from = window()) => read((await from.pageSends(write([kind]), { answered: true })) ?? ""),
    log: () => fs.readFileSync(path.join(folder, "shell.log"), "utf8"),
  };
}

export type TestShell = Awaited<ReturnType<typeof startShell>>;

/** `vi.waitFor`, with patience for a busy machine. */
export const soon = <Result>(check: () => Result | Promise<Result>) =>
  vi.waitFor(check, { timeout: 15_000, interval: 5 });
