/*
 * Speaks OAuth's authorization code flow with PKCE to the identity provider, and builds the
 * addresses for signing in and out. `authorizeUrl` stores a new attempt before the person leaves;
 * on the way back the caller asks `isOwnAttempt` and then calls `exchangeCode`, which sends the
 * stored verifier and compares the nonce. Token requests share the time limit and error handling
 * of `postToProvider`. Tokens go back to the caller; only the attempt is stored here.
 */
import type { AuthorizeQuery, CodeGrant, IdentityEndpoints, RefreshGrant, TokenAnswer } from "api/identity";
import { INVALID_STATE } from "app/account/auth/errors";
import { claimsOf } from "app/account/auth/tokens";
import { withAbortSignalTimeout } from "lib/async/promise";
import { entry, identityUrl } from "lib/config";
import { ensureOk, wrapNetworkError } from "lib/net/fetch";
import { setQueryParams } from "lib/net/url";
import { hasTexts, stored } from "lib/storage/local";
import { getState } from "store/state";

const TIMEOUT_MS = 15_000;

/** What proves, on the way back from the hosted page, that this window sent the person there. */
interface Attempt {
  readonly state: string;
  readonly nonce: string;
  readonly verifier: string;
}

/**
 * Session storage survives the trip to the hosted page and back in the same tab, but is not shared
 * with tabs that are already open.
 */
const attempt = stored("ostrel/sign-in-attempt", hasTexts<Attempt>("state", "nonce", "verifier"), () => sessionStorage);

/**
 * The authorize query and the code exchange must name the same address, as OAuth compares them.
 * The web's `login` reads the answer only on this path.
 */
const redirectUri = () => `${location.origin}/app/login`;

export function clientId(): string {
  return entry(entry("web") ? "auth_client_id_web_2" : "auth_client_id");
}

export async function postToProvider<Path extends "/oauth/token" | "/oauth/revoke" | "/dbconnections/change_password">(
  path: Path,
  params: IdentityEndpoints[Path]["params"],
): Promise<Response> {
  const init = { method: "POST", headers: { "Content-Type": "application/json" }, body: JSON.stringify(params) };
  const response = await withAbortSignalTimeout(
    (signal) => fetch(identityUrl(path), { ...init, signal }).catch(wrapNetworkError),
    TIMEOUT_MS,
  );
  // An error status has to reject: `renewTokens` takes 400, 401 or 403 from the error as the end
  // of the refresh token, and passes other failures on.
  return ensureOk(response);
}

/** Any answer counts. */
export function isProviderReachable(): Promise<boolean> {
  // In `no-cors` mode the status can't be read, so a 500 resolves like a 200; only a failed or
  // timed-out request gives false. `no-store` keeps a cached copy from answering while the network
  // is away.
  const options = { mode: "no-cors", cache: "no-store", signal: AbortSignal.timeout(TIMEOUT_MS) } as const;
  return fetch(identityUrl("/.well-known/openid-configuration"), options).then(
    () => true,
    () => false,
  );
}

/** Begins an attempt, and gives the hosted page's address for it. */
export async function authorizeUrl(options: Partial<AuthorizeQuery> = {}): Promise<string> {
  const begun = { state: randomText(), nonce: randomText(), verifier: randomText() };
  attempt.current = begun;
  // Only the hash travels in the address. The verifier itself follows with the code exchange,
  // where the provider hashes it and compares.
  const digest = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(begun.verifier));
  // The options are spread last, so a caller can add to these values and also replace them.
  const query: AuthorizeQuery = {
    client_id: clientId(),
    redirect_uri: redirectUri(),
    response_type: "code",
    scope: "openid profile email offline_access",
    audience: "document-sync-1",
    code_challenge: base64Url(new Uint8Array(digest)),
    code_challenge_method: "S256",
    state: begun.state,
    nonce: begun.nonce,
    ...options,
  };
  return setQueryParams(identityUrl("/authorize"), { ...query });
}

export const isAccountDeleted = () => getState().accountSettings?.["account-deletion"] === "ok";

export function logoutUrl(): string {
  // A deleted account returns by way of the sign-in page, where `occasion` passes the mark on to
  // the hosted page.
  return setQueryParams(identityUrl("/logout"), {
    client_id: clientId(),
    post_logout_redirect_uri: isAccountDeleted() ? `${redirectUri()}?account_deleted=true` : `${location.origin}/app`,
  });
}

/** An answer counts only for the window that asked. */
export function isOwnAttempt(state: string | null): boolean {
  // With no attempt stored this compares undefined with the parameter, and a missing parameter is
  // null, so the strict comparison is false.
  return attempt.current?.state === state;
}

/** The attempt ends with the provider's answer, whatever that is; without one it can be tried again. */
export async function exchangeCode(code: string): Promise<TokenAnswer> {
  const begun = attempt.current;
  if (!begun) throw new Error(INVALID_STATE);
  const answer = await requestTokens({
    grant_type: "authorization_code",
    client_id: clientId(),
    code,
    code_verifier: begun.verifier,
    redirect_uri: redirectUri(),
  });
  attempt.current = undefined;
  // The nonce ties the id token to this attempt. The check follows the clearing, so a mismatch
  // can't be tried again with the same verifier.
  if (claimsOf(answer.id_token).nonce !== begun.nonce) throw new Error(INVALID_STATE);
  return answer;
}

export function refreshTokens(refreshToken: string): Promise<TokenAnswer> {
  return requestTokens({ grant_type: "refresh_token", client_id: clientId(), refresh_token: refreshToken });
}

async function requestTokens(grant: CodeGrant | RefreshGrant): Promise<TokenAnswer> {
  return (await postToProvider("/oauth/token", grant)).json().catch(wrapNetworkError);
}

function randomText(): string {
  return base64Url(crypto.getRandomValues(new Uint8Array(32)));
}

function base64Url(bytes: Uint8Array): string {
  // Spreading makes every byte an argument, which suits the 32 bytes that both callers pass but
  // not large arrays. Those 32 bytes give 44 characters, 43 without the padding.
  return btoa(String.fromCharCode(...bytes))
    .replaceAll("+", "-")
    .replaceAll("/", "_")
    .replaceAll("=", "");
}
