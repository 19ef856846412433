/*
 * Leads each HTTP request and each socket upgrade to the feature that answers it. A request passes
 * the host check, is matched to a target, passes the origin check unless the target is shared, and
 * then runs through test faults to the handler. Whatever is thrown on the way becomes a `Refusal`,
 * which the target may word in its own format. `send` writes answers and refusals alike, while an
 * upgrade has no response object and writes to its socket directly.
 */
import { randomUUID } from "node:crypto";
import { type IncomingMessage, type ServerResponse, STATUS_CODES } from "node:http";
import { type Duplex, pipeline, Readable } from "node:stream";
import { finished } from "node:stream/promises";
import { type Addresses, type Backend, perBackend } from "backend/context";
import { callEndpoint, transitReply } from "backend/http/call-endpoint";
import type { Endpoint } from "backend/http/endpoint";
import { applyFault } from "backend/http/faults";
import { checkHost, checkOrigin, crossOriginHeaders, remoteAddressOf } from "backend/http/origins";
import { matchPath, type Reply, type Route, textReply, type WebRequest } from "backend/http/route";
import { logFailure } from "backend/log";
import { notFoundReply } from "backend/pages/layout";
import { malformed, notFound, Refusal } from "backend/refusal";

export type Side = keyof Addresses;

const DISCARD_MS = 5000;

interface Target extends Route {
  readonly refusalReply?: (refusal: Refusal) => Reply;
}

/**
 * The order matters, because `match` takes the first path that fits: endpoints win over routes,
 * and earlier features over later ones.
 */
const targetsOf = perBackend(({ features }): Record<Side, readonly Target[]> => {
  const endpoints = features.flatMap((feature) => feature.endpoints ?? []).map(endpointTarget);
  return {
    app: [...endpoints, ...features.flatMap((feature) => feature.routes ?? [])],
    files: features.flatMap((feature) => feature.fileRoutes ?? []),
  };
});

function endpointTarget(endpoint: Endpoint): Target {
  return {
    method: endpoint.method ?? "POST",
    path: endpoint.path,
    handle: (backend, request) => callEndpoint(backend, endpoint, request),
    // Callers of an endpoint expect Transit, so its refusals are encoded too, with the details
    // beside the message.
    refusalReply: ({ message, details, status }) => transitReply({ message, ...details }, status),
  };
}

export async function answerRequest(backend: Backend, side: Side, incoming: IncomingMessage, response: ServerResponse) {
  const traceId = `Root=${randomUUID()}`;
  const headers = {
    "x-amzn-trace-id": traceId,
    "x-content-type-options": "nosniff",
    "referrer-policy": "same-origin",
    "cache-control": "no-store",
    ...(side === "files" && { "content-security-policy": "sandbox; default-src 'none'; style-src 'unsafe-inline'" }),
  };
  // Declared outside the `try` because the `catch` needs it; it is still undefined when the host
  // check or the matching has failed.
  let target: Target | undefined;
  try {
    checkHost(backend, incoming);
    const found = match(targetsFor(backend, side, incoming), backend, incoming);
    target = found.target;
    const isShared = side === "files" || target?.shared === true;
    if (!isShared) checkOrigin(backend, incoming);
    // Added only after the origin check, so a foreign origin's refusal lacks the headers that
    // would let its page read it. Later refusals do carry them, as `headers` is changed in place.
    Object.assign(headers, crossOriginHeaders(incoming, isShared));
    // A preflight is answered here without running the handler or any fault.
    const reply = incoming.method === "OPTIONS" ? { status: 204 } : await handle(backend, target, found.request);
    if (reply) send(response, headers, reply);
    else response.destroy();
  } catch (error) {
    if (response.destroyed) return;
    const refusal = asRefusal(error, `${target?.path} failed (${traceId})`);
    if (!response.shouldKeepAlive) await discardBody(incoming);
    send(response, headers, target?.refusalReply?.(refusal) ?? plainRefusal(side, incoming, refusal));
  }
}

/** Closing a connection under somebody who is still sending would hide the refusal from them. */
function discardBody(incoming: IncomingMessage): Promise<void> {
  // Waits 5 seconds at most. Running out of time or losing the connection counts as done, so the
  // refusal is sent either way.
  return finished(incoming.resume(), { signal: AbortSignal.timeout(DISCARD_MS) }).catch(() => undefined);
}

/** A person who has mistyped an address gets a page with a way on; a program gets the bare words. */
function plainRefusal(side: Side, { headers }: IncomingMessage, { message, status }: Refusal): Reply {
  const isVisit = side === "app" && headers.accept?.includes("text/html");
  return isVisit && status === 404 ? notFoundReply(message) : textReply(message, status);
}

export async function answerUpgrade(backend: Backend, incoming: IncomingMessage, socket: Duplex, head: Buffer) {
  // Without a listener, an error on the socket would be thrown and could end the process.
  socket.on("error", () => socket.destroy());
  try {
    checkHost(backend, incoming);
    checkOrigin(backend, incoming);
    const sockets = backend.features.flatMap((feature) => feature.sockets ?? []);
    const { target, request } = match(sockets, backend, incoming);
    if (!target) throw notFound("There is no socket at this address.");
    // Either kind of drop closes the socket, since there is no answer to hold back separately.
    if (await applyFault(backend, request.url.pathname)) socket.destroy();
    else target.upgrade(backend, request, socket, head);
  } catch (error) {
    const { status } = asRefusal(error, "A socket could not be opened");
    socket.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nConnection: close\r\n\r\n`);
  }
}

function targetsFor(backend: Backend, side: Side, { method, headers }: IncomingMessage): readonly Target[] {
  // A preflight is matched by the method it announces, so that `shared` is read from the route
  // that the real call will reach. HEAD looks among the GET routes.
  const meant = method === "OPTIONS" ? headers["access-control-request-method"] : method;
  return targetsOf(backend)[side].filter((target) => target.method === (meant === "HEAD" ? "GET" : meant));
}

function match<Found extends { path: string }>(targets: readonly Found[], backend: Backend, incoming: IncomingMessage) {
  // Joined as text, not resolved against the base: a request for "//other/x" would otherwise take
  // `other` as its host. Forms without a leading slash, such as `*`, are refused.
  const url = incoming.url?.startsWith("/") ? URL.parse(backend.addresses.app + incoming.url) : null;
  if (!url) throw malformed("The request's address can't be read.");
  const request: WebRequest = { incoming, url, params: {}, remoteAddress: remoteAddressOf(backend, incoming) };
  for (const target of targets) {
    const params = matchPath(target.path, url.pathname);
    if (params) return { target, request: { ...request, params } };
  }
  // The request is returned even without a target, because `handle` needs its path to look for
  // faults before it says 404.
  return { target: undefined, request };
}

/** Nothing: the connection is to be dropped. */
async function handle(backend: Backend, target: Target | undefined, request: WebRequest): Promise<Reply | undefined> {
  const drop = await applyFault(backend, request.url.pathname);
  if (drop === "request") return undefined;
  if (!target) throw notFound("There is nothing at this address.");
  const reply = await target.handle(backend, request);
  // For "answer" the handler has already run, so its effects stay and only the reply is lost;
  // "request" stops before it.
  if (drop !== "answer") return reply;
  if (reply.body instanceof Readable) reply.body.destroy();
  return undefined;
}

function asRefusal(error: unknown, what: string): Refusal {
  if (error instanceof Refusal) return error;
  // The details go to the log alone; the caller reads a general message with status 500.
  logFailure(what, error);
  return new Refusal(500, "The backend failed. Try again later.");
}

function send(response: ServerResponse, headers: Reply["headers"], { status, body, ...reply }: Reply): void {
  // What is left of a refused body is read and thrown away, so that its sender gets to hear the answer.
  response.req.resume();
  // The reply's own headers come last and win: a file's "no-cache" replaces the default
  // "no-store".
  for (const [name, value] of Object.entries({ ...headers, ...reply.headers })) response.setHeader(name, value);
  response.statusCode = status;
  if (!(body instanceof Readable)) {
    response.end(body);
  } else if (response.req.method === "HEAD") {
    body.destroy();
    response.end();
  } else {
    // A reader who leaves early is no failure of ours.
    pipeline(body, response, () => undefined);
  }
}
