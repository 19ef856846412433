import type { Backend } from "backend/context";
import type { Reply, WebRequest } from "backend/http/route";
import { type Account, findAccount } from "backend/identity/accounts";
import { findGrant, issueGrant, lifetimes, revokeGrant } from "backend/identity/grants";
import { SECOND } from "lib/time";

const cookieName = "ostrel-identity";

/** Who has logged in at the hosted page with this browser. */
export function sessionAccount(backend: Backend, request: WebRequest): Account | undefined {
  const session = findGrant(backend, "session", sessionToken(request));
  return session && findAccount(backend, session.sub);
}

export function beginSession(backend: Backend, request: WebRequest, { sub }: Account): Reply["headers"] {
  revokeGrant(backend, "session", sessionToken(request));
  return cookie(backend, issueGrant(backend, "session", { sub }), lifetimes.session);
}

export function endSession(backend: Backend, request: WebRequest): Reply["headers"] {
  revokeGrant(backend, "session", sessionToken(request));
  return cookie(backend, "", 0);
}

function sessionToken({ incoming }: WebRequest): string {
  return new RegExp(`(?:^|; )${cookieName}=([\\w-]+)`).exec(incoming.headers.cookie ?? "")?.[1] ?? "";
}

function cookie({ addresses }: Backend, value: string, lifetime: number): Reply["headers"] {
  const secure = addresses.app.startsWith("https:") ? "; Secure" : "";
  return {
    "set-cookie": `${cookieName}=${value}; Path=/identity; Max-Age=${lifetime / SECOND}; HttpOnly; SameSite=Lax${secure}`,
  };
}
