/*
 * Sends requests to the identity provider and turns its answers into token records. Failures leave
 * as an `AppError` of one shape: without an answer it carries `requestFailure`, after a refusal
 * the status and the provider's own fields. Nothing is remembered between calls; the caller keeps
 * the tokens and the PKCE pair.
 */
import { createHash, randomBytes } from "node:crypto";
import type { IdentityEndpoints, IdentityError, TokenAnswer } from "api/identity";
import type { AuthTokens, PkcePair } from "api/shell";
import { identityUrl } from "lib/config";
import { AppError, errorMessage } from "lib/error";
import { errorCode } from "lib/system/files/node";

/** Data of every failure of the sign-in. */
export type AuthFailure = {
  /** No answer: offline. */
  readonly requestFailure?: true;
  /** The network library's name for it. */
  readonly code?: string;
  /**
   * Set only when the provider has answered, so never together with `requestFailure`.
   */
  readonly status?: number;
  readonly reason?: "token-not-found" | "cant-get-access-token";
  /** The provider's "error", "error_description" and "error_uri". */
  readonly error?: string;
  readonly errorDescription?: string;
  readonly errorUri?: string;
};

/** A connection that goes silent counts as none; else the page would wait for its tokens for minutes. */
const TIMEOUT_MS = 20_000;

function parseBody(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // A body that isn't JSON must not hide the status, which `askProvider` still needs to tell
    // success from refusal.
    return undefined;
  }
}

async function exchange(url: string, body: object) {
  try {
    const answer = await fetch(url, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    // The body is read inside the `try`, so a connection that breaks off halfway also counts as no
    // answer.
    return { ok: answer.ok, status: answer.status, body: parseBody(await answer.text()) };
  } catch (error) {
    // `fetch` wraps network errors and keeps the telling one in `cause`; a timeout comes without a
    // cause and is used itself.
    const cause = (error instanceof Error && error.cause) || error;
    const failure: AuthFailure = { requestFailure: true, code: errorCode(cause) };
    throw new AppError(`HTTP request failed: ${errorMessage(cause) || errorCode(cause)}`, failure, error);
  }
}

export async function askProvider<Path extends "/oauth/token" | "/oauth/revoke">(
  path: Path,
  params: IdentityEndpoints[Path]["params"],
): Promise<IdentityEndpoints[Path]["answer"]> {
  const { ok, status, body } = await exchange(identityUrl(path), params);
  if (ok) return (body ?? {}) as IdentityEndpoints[Path]["answer"];
  const refusal: Partial<IdentityError> = body ?? {};
  throw new AppError<AuthFailure>("Auth0 API request failed.", {
    status,
    error: refusal.error,
    errorDescription: refusal.error_description,
    errorUri: refusal.error_uri,
  });
}

/**
 * With `now` at 1,000,000 and `expires_in` at 3600, `expiresAt` is 4,600,000 milliseconds. The
 * `refreshToken` key is left out when none came, so that spreading the result over an older token
 * doesn't erase that one.
 */
export function parseRawTokens(answer: TokenAnswer, now: number): AuthTokens {
  return {
    accessToken: answer.access_token,
    idToken: answer.id_token,
    expiresAt: now + 1000 * answer.expires_in,
    ...(answer.refresh_token && { refreshToken: answer.refresh_token }),
  };
}

export function makePkcePair(): PkcePair {
  // 32 bytes give 43 characters. The hash is taken over this text, not over the raw bytes, as S256
  // demands.
  const verifier = randomBytes(32).toString("base64url");
  return { verifier, challenge: createHash("sha256").update(verifier).digest("base64url") };
}
