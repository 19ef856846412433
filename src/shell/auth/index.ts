import type { AuthTokens } from "api/shell";
import { entry, identityUrl } from "lib/config";
import { AppError, errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { SECOND } from "lib/time";
import { type AuthFailure, askProvider, makePkcePair, parseRawTokens } from "shell/auth/provider";
import { clearTokens, getTokens, isValidTokens, storeTokens } from "shell/token-store";

export { type AuthFailure, makePkcePair, parseRawTokens } from "shell/auth/provider";

/** The refresh token never leaves the shell. */
type SharedTokens = Omit<AuthTokens, "refreshToken">;

const log = logger("shell/auth");

let pkce = makePkcePair();
/** In memory only. */
let idToken: string | undefined;
let turn: Promise<unknown> = Promise.resolve();

/**
 * One at a time: two renewals at once would spend a rotating refresh token twice, and one that ends after a log-out
 * would sign the person in again.
 */
function inTurn<Result>(run: () => Promise<Result>): Promise<Result> {
  const result = turn.then(run);
  turn = result.catch(() => {});
  return result;
}

const redirectUri = () => `${entry("desktop-app-scheme")}://login`;
const shared = ({ accessToken, expiresAt }: AuthTokens): SharedTokens => ({ accessToken, expiresAt, idToken });

/** Address of the hosted log-in page. */
export function getUlpAuthUrl(
  options: { readonly emailVerified?: boolean; readonly email?: string; readonly passwordReset?: boolean } = {},
): string {
  const params = {
    redirect_uri: redirectUri(),
    client_id: entry("auth_client_id"),
    response_type: "code",
    code_challenge: pkce.challenge,
    code_challenge_method: "S256",
    prompt: "login",
    audience: "document-sync-1",
    scope: "openid profile email offline_access",
    email_verified: options.emailVerified,
    email: options.email && encodeURIComponent(options.email),
    password_reset: options.passwordReset,
  };
  const pairs = Object.entries(params).flatMap(([name, value]) => (value ? [`${name}=${value}`] : []));
  return `${identityUrl("/authorize")}?${pairs.join("&")}`;
}

/** Makes these the session's tokens. */
export async function keepTokens(tokens: AuthTokens): Promise<SharedTokens> {
  idToken = tokens.idToken;
  await storeTokens(tokens);
  return shared(tokens);
}

async function exchangeCode(code: string): Promise<SharedTokens> {
  log.info("Getting auth tokens for a code.");
  const answer = await askProvider("/oauth/token", {
    grant_type: "authorization_code",
    client_id: entry("auth_client_id"),
    code_verifier: pkce.verifier,
    code,
    redirect_uri: redirectUri(),
  });
  pkce = makePkcePair();
  return keepTokens(parseRawTokens(answer, Date.now()));
}

async function renew(): Promise<SharedTokens> {
  log.info("Getting auth tokens using stored refresh_token.");
  const refreshToken = (await getTokens())?.refreshToken;
  if (!refreshToken) throw new AppError<AuthFailure>("Refresh token was not found.", { reason: "token-not-found" });
  const answer = await askProvider("/oauth/token", {
    grant_type: "refresh_token",
    refresh_token: refreshToken,
    client_id: entry("auth_client_id"),
  });
  const tokens = { refreshToken, ...parseRawTokens(answer, Date.now()) };
  if (isValidTokens(tokens)) return keepTokens(tokens);
  throw new AppError<AuthFailure>("Couldn't get new access-token", { reason: "cant-get-access-token" });
}

/** With a code: exchanges it. Without: renews by the stored refresh token. Stores the result. */
export function getAuthTokens(code?: string): Promise<SharedTokens> {
  return inTurn(() => (code === undefined ? renew() : exchangeCode(code)));
}

/** Asking again won't help: the person has to sign in. */
function endsSession(error: unknown): boolean {
  const { reason, status = 0 } = errorData(error);
  return reason === "token-not-found" || [400, 401, 403].includes(status);
}

async function findFreshTokens(): Promise<SharedTokens | undefined> {
  const stored = await getTokens();
  if (!isValidTokens(stored)) return undefined;
  const timeLeft = stored.expiresAt - Date.now();
  if (idToken && timeLeft > Number(entry("auth_leeway")) * SECOND) return shared(stored);
  try {
    return await renew();
  } catch (error) {
    log.warn("The tokens could not be renewed:", errorMessage(error));
    if (timeLeft > 0) return shared(stored);
    if (endsSession(error)) return undefined;
    throw error;
  }
}

let finding: Promise<SharedTokens | undefined> | undefined;

/**
 * The stored access token, renewed first when it is about to expire or the id token is missing. Nothing when the
 * session has ended; fails when the token has expired and the provider can't be reached. Whoever asks meanwhile gets
 * the same answer, and doesn't wait for an unreachable provider twice.
 */
export function getFreshTokens(): Promise<SharedTokens | undefined> {
  finding ??= inTurn(findFreshTokens).finally(() => {
    finding = undefined;
  });
  return finding;
}

/** The next call for tokens has to renew them. */
export function expireAccessToken(): Promise<void> {
  return inTurn(async () => {
    const stored = await getTokens();
    if (stored) await storeTokens({ ...stored, expiresAt: 1 });
  });
}

async function revokeRefreshToken(): Promise<void> {
  const token = (await getTokens())?.refreshToken;
  if (!token) return;
  await askProvider("/oauth/revoke", { client_id: entry("auth_client_id"), token });
  log.info("Refresh token revoked.");
}

/** Revokes the refresh token and empties the keychain. Fails, and changes nothing, only without network. */
export function logout(): Promise<void> {
  return inTurn(async () => {
    await revokeRefreshToken().catch((error) => {
      if (errorData(error).requestFailure) throw error;
      log.warn("The provider didn't revoke the refresh token:", errorData(error));
    });
    idToken = undefined;
    await clearTokens();
  });
}
