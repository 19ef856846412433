import type { Backend } from "backend/context";
import type { Reply, WebRequest } from "backend/http/route";
import { emailAddress } from "backend/http/schemas";
import { type Account, findAccount } from "backend/identity/accounts";
import { findGrant, issueGrant, lifetimes, revokeGrant } from "backend/identity/grants";
import { MINUTE, SECOND } from "lib/time";

const sessionCookie = "ostrel-identity";
const addressCookie = "ostrel-address";

/** Who has logged in at the hosted page with this browser. */
export function sessionAccount(backend: Backend, request: WebRequest): Account | undefined {
  const session = findGrant(backend, "session", cookieValue(request, sessionCookie));
  return session && findAccount(backend, session.sub);
}

export function beginSession(backend: Backend, request: WebRequest, { sub }: Account): Reply["headers"] {
  revokeGrant(backend, "session", cookieValue(request, sessionCookie));
  return cookie(backend, sessionCookie, issueGrant(backend, "session", { sub }), lifetimes.session);
}

export function endSession(backend: Backend, request: WebRequest): Reply["headers"] {
  revokeGrant(backend, "session", cookieValue(request, sessionCookie));
  // The session's own cookie is worth nothing now. The address would be filled in for whoever logs in next.
  return cookie(backend, addressCookie, "", 0);
}

/** For the next of the hosted forms. Not in their web addresses, which browsers and logs keep. */
export function rememberAddress(backend: Backend, typed: string | undefined): Reply["headers"] {
  const { data: email } = emailAddress.safeParse(typed);
  return email === undefined
    ? {}
    : cookie(backend, addressCookie, Buffer.from(email).toString("base64url"), 10 * MINUTE);
}

export function rememberedAddress(request: WebRequest): string {
  return Buffer.from(cookieValue(request, addressCookie), "base64url").toString();
}

function cookieValue({ incoming }: WebRequest, name: string): string {
  return new RegExp(`(?:^|; )${name}=([\\w-]+)`).exec(incoming.headers.cookie ?? "")?.[1] ?? "";
}

function cookie({ addresses }: Backend, name: string, value: string, lifetime: number): Reply["headers"] {
  const secure = addresses.app.startsWith("https:") ? "; Secure" : "";
  return {
    "set-cookie": `${name}=${value}; Path=/identity; Max-Age=${lifetime / SECOND}; HttpOnly; SameSite=Lax${secure}`,
  };
}
