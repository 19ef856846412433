import type { AuthorizeQuery, TokenAnswer } from "api/identity";
import type { AuthTokens } from "api/shell";
import { preAuthRoute, reloadOnce } from "app/account/auth/dom";
import { INVALID_STATE, noSession } from "app/account/auth/errors";
import * as provider from "app/account/auth/impl/provider";
import type { AuthImplementation, TokenOptions } from "app/account/auth/manager";
import { claimsOf, expiresSoon, SLOW_PROVIDER_MS } from "app/account/auth/tokens";
import { isTransient } from "app/services/api-client/errors";
import { timeout } from "lib/async/promise";
import { identityUrl } from "lib/config";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { matchPath, routeParam } from "lib/router";
import { hasTexts, stored } from "lib/storage/local";

const log = logger("app/account/auth/impl/web");

interface AuthRecord extends AuthTokens {
  /** Whose tokens these are; the id token, which says so too, doesn't outlive the page. */
  readonly sub: string;
}

const kept = stored("ostrel/auth", hasTexts<AuthRecord>("accessToken", "refreshToken", "sub"));
/** With the id token, which is never written down; and still there to be revoked once the storage has been cleared. */
let inMemory: AuthRecord | undefined;
let renewal: Promise<AuthRecord> | undefined;
/** Whom this window works for. */
let ownSub: string | undefined;

/** What the web sign-in keeps; developers age it or break its refresh token. */
export const authRecord = {
  read(): AuthRecord | undefined {
    const record = kept.current;
    if (!record) return undefined;
    // Another window may have signed in since.
    inMemory = { ...record, idToken: record.refreshToken === inMemory?.refreshToken ? inMemory?.idToken : undefined };
    return inMemory;
  },
  write(record: AuthRecord): void {
    inMemory = record;
    kept.current = { ...record, idToken: undefined };
  },
};

function keep(answer: TokenAnswer, refreshToken = answer.refresh_token): AuthRecord {
  const { access_token: accessToken, id_token: idToken } = answer;
  const expiresAt = Date.now() + answer.expires_in * 1000;
  const record = { accessToken, idToken, refreshToken, expiresAt, sub: claimsOf(idToken).sub };
  authRecord.write(record);
  return record;
}

/** In another window of this browser. What this one shows and sends is not theirs. */
export function hasSomebodyElseSignedIn(): boolean {
  const sub = kept.current?.sub;
  return sub !== undefined && ownSub !== undefined && sub !== ownSub;
}

async function ownRecord(): Promise<AuthRecord & { readonly refreshToken: string }> {
  if (hasSomebodyElseSignedIn()) return leave(reloadOnce);
  const record = authRecord.read();
  if (!record?.refreshToken) throw noSession();
  ownSub = record.sub;
  return { ...record, refreshToken: record.refreshToken };
}

async function renewTokens(refreshToken: string): Promise<AuthRecord> {
  // While the provider was being asked the person may have signed out, or in again, here or in another window.
  const isStillKept = () => kept.current?.refreshToken === refreshToken;
  let answer: TokenAnswer;
  try {
    answer = await provider.refreshTokens(refreshToken);
  } catch (error) {
    if (![400, 401, 403].includes(errorData(error).status ?? 0)) throw error;
    if (isStillKept()) kept.current = undefined;
    return ownRecord();
  }
  return isStillKept() ? keep(answer, answer.refresh_token ?? refreshToken) : ownRecord();
}

async function tokens({ renew }: TokenOptions = {}): Promise<AuthTokens> {
  const record = await ownRecord();
  if (!renew && !expiresSoon(record)) return record;
  renewal ??= renewTokens(record.refreshToken).finally(() => {
    renewal = undefined;
  });
  return renewal.catch((error) => {
    if (!renew && isTransient(error) && record.expiresAt > Date.now()) return record;
    throw error;
  });
}

/** A session that the provider can't be asked about counts: the person works on with what this device has. */
function isAuthenticated(options?: TokenOptions): Promise<boolean> {
  return timeout(tokens(options), SLOW_PROVIDER_MS).then(
    () => true,
    (error) => errorData(error).reason !== "unauthenticated",
  );
}

async function login(): Promise<void> {
  // Other routes have parameters of the same names.
  const query = new URLSearchParams(location.pathname === "/app/login" ? location.search : "");
  const [code, error] = [query.get("code"), query.get("error")];
  const isOwn = provider.isOwnAttempt(query.get("state"));
  if (error && isOwn) throw new Error(query.get("error_description") ?? error);
  if (query.has("verification_id")) return handleCustomEmailVerification(query);
  if (query.has("email_verified")) return handleEmailVerified(query);
  if (code && isOwn) {
    log.debug("Handling auth redirect callback.");
    ownSub = keep(await provider.exchangeCode(code)).sub;
    return;
  }
  // Neither a foreign link nor the way back through the history may sign anybody out.
  // A new password ends the session, though the access token lasts on for a while.
  if (await isAuthenticated({ renew: query.has("password_reset") })) return;
  if (code || error) throw new Error(INVALID_STATE);
  log.debug("Redirecting to Universal Login Page.");
  return leaveFor(await provider.authorizeUrl({ prompt: "select_account", ...occasion(query) }));
}

/** What has led the person to the hosted page, which greets them with it. */
function occasion(query: URLSearchParams): Partial<AuthorizeQuery> {
  if (query.has("password_reset")) return { password_reset: "true" };
  if (query.has("account_deleted")) return { account_deleted: "true" };
  const links = ["workspace-join", "workspace-join-document", "share-join"] as const;
  const invited = matchPath(links, preAuthRoute.current ?? "");
  const invitation = routeParam(invited, "invitationToken") ?? routeParam(invited, "shareToken");
  return invitation ? { invitation } : {};
}

async function handleEmailVerified(query: URLSearchParams): Promise<never> {
  log.debug("Handling email verification redirect.");
  const email = query.get("email");
  const url = await provider.authorizeUrl({ ...(email && { login_hint: email }), email_verified: "true" });
  return leaveFor(query.get("email_verified") === "true" ? `${url}#email_verified=true` : url);
}

async function handleCustomEmailVerification(query: URLSearchParams): Promise<never> {
  log.debug("Handling custom email verification.");
  const fragment = new URLSearchParams({ verification_id: query.get("verification_id") ?? "" });
  const callback = query.get("verification_callback") ?? "";
  if (URL.canParse(callback) && new URL(callback).href.startsWith(identityUrl("/"))) {
    fragment.set("verification_callback", callback);
  } else {
    log.warn("Refused a verification callback that is not the identity provider's.");
  }
  return leaveFor(`${await provider.authorizeUrl()}#${fragment}`);
}

/** Never settles: the page goes away. */
function leave(go: () => void): Promise<never> {
  go();
  return new Promise(() => undefined);
}

const leaveFor = (url: string) => leave(() => location.replace(url));

async function logout(): Promise<void> {
  const token = (authRecord.read() ?? inMemory)?.refreshToken;
  kept.current = undefined;
  inMemory = undefined;
  if (token) {
    await provider
      .postToProvider("/oauth/revoke", { client_id: provider.clientId(), token })
      .catch((error) => log.warn("The refresh token could not be revoked", error));
  }
  location.replace(provider.logoutUrl());
}

export const webAuth: AuthImplementation = {
  login,
  logout,
  isAuthenticated: () => isAuthenticated(),
  tokens,
  subject: async () => (await ownRecord()).sub,
  canLogOut: provider.isProviderReachable,
};
