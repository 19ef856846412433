import type { IncomingMessage } from "node:http";
import type { Duplex, Readable } from "node:stream";
import type { Backend } from "backend/context";

export interface WebRequest {
  readonly incoming: IncomingMessage;
  readonly url: URL;
  /** The decoded `:name` parts of the route's path; what a closing `*` stands for is `rest`. */
  readonly params: Readonly<Record<string, string>>;
  /** The caller's network address. */
  readonly remoteAddress: string;
}

export interface Reply {
  readonly status: number;
  /** Names in lower case. Without a "cache-control" nothing is cached. */
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string | Buffer | Readable;
}

export interface Route {
  /** GET answers HEAD too. */
  readonly method: "GET" | "POST" | "PUT";
  /** Such as "/link/:slug" or "/help/*", which takes "/help" too. */
  readonly path: string;
  /** Other sites may read the answer and show it in a frame. True for all at the address of people's files. */
  readonly shared?: boolean;
  handle(backend: Backend, request: WebRequest): Reply | Promise<Reply>;
}

/** A WebSocket address. Host and origin have been checked. */
export interface SocketRoute {
  readonly path: string;
  upgrade(backend: Backend, request: WebRequest, socket: Duplex, head: Buffer): void;
}

export function matchPath(pattern: string, path: string): WebRequest["params"] | undefined {
  const wanted = pattern.split("/");
  const given = path.split("/");
  const params: Record<string, string> = {};
  for (const [index, part] of wanted.entries()) {
    if (part === "*") return { ...params, rest: decode(given.slice(index).join("/")) };
    const value = given[index];
    if (part.startsWith(":") && value) params[part.slice(1)] = decode(value);
    else if (part !== value) return undefined;
  }
  return wanted.length === given.length ? params : undefined;
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

export function jsonReply(value: unknown, status = 200): Reply {
  return { status, headers: { "content-type": "application/json" }, body: JSON.stringify(value) };
}

export function textReply(text: string, status = 200): Reply {
  return { status, headers: { "content-type": "text/plain; charset=utf-8" }, body: text };
}

export function redirect(location: string, headers?: Reply["headers"]): Reply {
  return { status: 302, headers: { ...headers, location } };
}

export function isFromThisMachine({ remoteAddress, incoming }: WebRequest): boolean {
  const isForwarded = "x-forwarded-for" in incoming.headers || "forwarded" in incoming.headers;
  return !isForwarded && isLoopback(remoteAddress);
}

export function isLoopback(address: string): boolean {
  return /^(::1|(::ffff:)?127\.\d+\.\d+\.\d+)$/.test(address);
}
