/*
 * Takes an application's sign-in request from the query, carries it through the hosted pages and
 * brings the answer back to the application. The redirect address is compared with a fixed list at
 * reading, and the later steps rely on that check when they redirect there or store it with a
 * code. Between pages the request travels in the query and nothing is kept on the server until a
 * code is issued.
 */
import { configOf } from "backend/config";
import { type Backend, pageOrigins } from "backend/context";
import { queryFields } from "backend/http/body";
import { type Reply, redirect, type WebRequest } from "backend/http/route";
import type { Account } from "backend/identity/accounts";
import { issueGrant } from "backend/identity/grants";
import { rateLimit } from "backend/rate-limit";
import { malformed } from "backend/refusal";
import { setQueryParams } from "lib/net/url";
import { MINUTE } from "lib/time";
import { z } from "zod";

/**
 * A challenge has 43 characters because a SHA-256 digest of 32 bytes comes to that in base64url
 * without padding. Zod drops fields not named here, so extras such as `login_hint` don't travel on
 * to the next page.
 */
const authorizeQuery = z.object({
  redirect_uri: z.string(),
  client_id: z.string().min(1),
  response_type: z.literal("code"),
  code_challenge: z.string().regex(/^[\w-]{43}$/),
  code_challenge_method: z.literal("S256"),
  scope: z.string(),
  prompt: z.enum(["login", "select_account", "none"]).optional(),
  state: z.string().optional(),
  nonce: z.string().optional(),
  invitation: z.string().optional(),
});

/** An application's request for a sign-in. Every hosted page carries it along in its query. */
export type Authorization = z.infer<typeof authorizeQuery>;

export function desktopRedirect(backend: Backend): string {
  return `${configOf(backend)["desktop-app-scheme"]}://login`;
}

export function webRedirect(origin: string): string {
  return `${origin}/app/login`;
}

/**
 * The comparison is of whole strings, so `/app/login/` with a slash at the end is refused where
 * `/app/login` passes.
 */
export function readAuthorization(backend: Backend, request: WebRequest): Authorization {
  const { data } = authorizeQuery.safeParse(queryFields(request));
  const allowed = [desktopRedirect(backend), ...pageOrigins(backend).map(webRedirect)];
  if (!data || !allowed.includes(data.redirect_uri)) {
    throw malformed("This log-in link is incomplete, or it didn't come from Ostrel.");
  }
  return data;
}

/**
 * An absent optional field has to be left out of the object, because URLSearchParams would write
 * undefined as the text "undefined".
 */
export function pageAddress(page: "authorize" | "sign-up" | "forgot-password", authorization: Authorization): string {
  return `/identity/${page}?${new URLSearchParams(authorization)}`;
}

export function backToApplication(
  { redirect_uri, state }: Authorization,
  answer: Readonly<Record<string, string>>,
  headers?: Reply["headers"],
): Reply {
  // The state goes last, so an answer can't replace it. An empty state is still returned; only a
  // missing one is left out.
  return redirect(setQueryParams(redirect_uri, { ...answer, ...(state !== undefined && { state }) }), headers);
}

/**
 * The client, redirect address and challenge are stored with the code because `exchangeCode`
 * compares them with what the application sends later.
 */
export function issueCode(backend: Backend, { sub }: Account, authorization: Authorization): string {
  const { client_id: clientId, redirect_uri: redirectUri, code_challenge: challenge, scope, nonce } = authorization;
  return issueGrant(backend, "code", { sub, clientId, redirectUri, challenge, scope, nonce });
}

/**
 * The message names the length of `within`, so the two change together.
 */
const attempts = rateLimit({
  times: 10,
  within: 10 * MINUTE,
  message: "Too many tries. Wait ten minutes, then try again.",
});

/** Log-ins, sign-ups and resets count together. */
export function countAttempt(backend: Backend, remoteAddress: string, email: string): void {
  attempts(backend, `${remoteAddress} ${email}`);
}
