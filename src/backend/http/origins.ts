import type { IncomingMessage } from "node:http";
import { type Backend, isPrivate, pageOrigins } from "backend/context";
import { isLoopback } from "backend/http/route";
import { forbidden } from "backend/refusal";

type Headers = Record<string, string>;

const ownNames = ["localhost", "127.0.0.1", "[::1]"];

/** Beside our own, those that the clients of the flag service and the collector send. */
const requestHeaders =
  "Authorization, Content-Type, Accept, Range, If-None-Match, Unleash-AppName, Unleash-Connection-Id, Unleash-Sdk, SP-Anonymous";

/** A site can point its own name at this machine; its requests then carry that name. */
export function checkHost(backend: Backend, { headers, socket }: IncomingMessage): void {
  const hosts = [
    ...ownNames.map((name) => `${name}:${socket.localPort}`),
    ...Object.values(backend.addresses).map((address) => new URL(address).host),
  ];
  if (!hosts.includes(headers.host?.toLowerCase() ?? "")) {
    throw forbidden("This backend doesn't answer to that host name.");
  }
}

/** Programs send no origin; browsers do for every call that could read or change something. */
export function checkOrigin(backend: Backend, { headers: { origin, host } }: IncomingMessage): void {
  if (origin !== undefined && origin !== `http://${host}` && !pageOrigins(backend).includes(origin)) {
    throw forbidden("This backend doesn't answer to that origin.");
  }
}

/** Behind a proxy on this machine, whom it names last: without that, everybody would share one limit. */
export function remoteAddressOf(backend: Backend, { socket, headers }: IncomingMessage): string {
  const peer = socket.remoteAddress ?? "";
  const forwarded = String(headers["x-forwarded-for"] ?? "")
    .split(",")
    .at(-1)
    ?.trim();
  return !isPrivate(backend) && isLoopback(peer) && forwarded ? forwarded : peer;
}

export function crossOriginHeaders({ headers, method }: IncomingMessage, isShared: boolean): Headers {
  const allowed: Headers = isShared
    ? { "access-control-allow-origin": "*", "cross-origin-resource-policy": "cross-origin" }
    : {
        ...(headers.origin && { "access-control-allow-origin": headers.origin }),
        "access-control-allow-credentials": "true",
        "x-frame-options": "DENY",
        vary: "Origin",
      };
  if (method !== "OPTIONS") {
    return { ...allowed, "access-control-expose-headers": "x-amzn-trace-id, ETag, Content-Range" };
  }
  return {
    ...allowed,
    "access-control-allow-methods": "GET, HEAD, POST, PUT",
    "access-control-allow-headers": requestHeaders,
    "access-control-allow-private-network": "true",
    "access-control-max-age": "7200",
  };
}
