/*
 * Takes a call to an endpoint from request to encoded reply: finds out who calls, reads the fields
 * from the query or the Transit body, checks them against the endpoint's schema and runs the
 * handler in a database transaction. Each stage needs the one before, so a handler sees checked
 * params and a caller whose claims were compared with them. A stage turns a call down by throwing,
 * which leaves the reply to whoever called `callEndpoint`.
 */
import type { Backend } from "backend/context";
import { checked, queryFields, readText } from "backend/http/body";
import type { Endpoint, Visitor } from "backend/http/endpoint";
import { jsonReply, type Reply, type WebRequest } from "backend/http/route";
import { verifyAccessToken } from "backend/identity/tokens";
import { personBySub } from "backend/people/people";
import { rateLimit } from "backend/rate-limit";
import { deadToken, forbidden, malformed } from "backend/refusal";
import { type Editor, findEditor } from "backend/workspaces/members";
import { readRequest, write } from "lib/codec/transit";
import { isPlainObject } from "lib/equal";
import { errorMessage } from "lib/error";
import { MINUTE } from "lib/time";

/**
 * Each address has two counters, as the key ends in `true` for "/collect" and in `false` for other
 * paths.
 */
const countCallWithoutToken = rateLimit({ times: 300, within: MINUTE, message: "Too many calls. Try again shortly." });

export async function callEndpoint(backend: Backend, endpoint: Endpoint, request: WebRequest): Promise<Reply> {
  // Comes before the body is read, so that a call lacking the token it needs is turned down
  // without taking in its upload.
  const sub = await authenticate(backend, endpoint, request);
  const fields = endpoint.method === "GET" ? queryFields(request) : await readTransit(request, endpoint.maxBytes);
  const params = checked(endpoint.params, fields);
  const answer = await backend.db.transaction(() => {
    // A verified `sub` may have no person yet; only public endpoints let such a caller through.
    const person = sub === undefined ? undefined : personBySub(backend, sub);
    if (!person && !endpoint.isPublic) throw forbidden("This account has not finished signing in.");
    const caller: Visitor = {
      sub,
      person,
      editor: person && checkClaims(backend, person.userId, params),
      remoteAddress: request.remoteAddress,
      userAgent: request.incoming.headers["user-agent"] ?? "",
    };
    return endpoint.handle(backend, params, caller);
  });
  return endpoint.method === "GET" && endpoint.path.startsWith("/media/") ? jsonReply(answer) : transitReply(answer);
}

export function transitReply(value: unknown, status = 200): Reply {
  const body = value === undefined ? "" : write(value);
  return { status, headers: { "content-type": "application/transit+json" }, body };
}

async function authenticate(backend: Backend, endpoint: Endpoint, request: WebRequest): Promise<string | undefined> {
  const { authorization } = request.incoming.headers;
  if (authorization !== undefined) return verifyAccessToken(backend, authorization.replace(/^Bearer /i, ""));
  // Paging quickly through a presentation must not use up the calls that open it.
  countCallWithoutToken(backend, `${request.remoteAddress} ${endpoint.path === "/collect"}`);
  if (!endpoint.isPublic) throw deadToken("The request has no token.");
  return undefined;
}

async function readTransit(request: WebRequest, maxBytes: number | undefined): Promise<unknown> {
  const text = await readText(request, maxBytes);
  try {
    return readRequest(text);
  } catch (error) {
    throw malformed(`The body is not Transit: ${errorMessage(error)}`);
  }
}

/** Gives the editor that the request names, once it is clear that the request speaks for nobody else. */
function checkClaims(backend: Backend, userId: string, params: unknown): Editor | undefined {
  if (!isPlainObject(params)) return undefined;
  if (params.userId !== undefined && params.userId !== userId) throw forbidden("This user id is not yours.");
  if (params.editorId === undefined) return undefined;
  const editor = findEditor(backend, String(params.editorId));
  // An unknown id gives no editor, and `undefined` differs from every user id, so it is refused in
  // the same words as somebody else's.
  if (editor?.userId !== userId) throw forbidden("This editor id is not yours.");
  return editor;
}
