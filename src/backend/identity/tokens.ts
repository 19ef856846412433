/*
 * Signs the access and ID tokens of an account and checks them when they come back. Both have the
 * same key, issuer and lifetime, and the type in the header keeps one from passing for the other.
 * Checking has two parts: the signature, which is remembered for access tokens, and the expiry and
 * account, which are looked at on each call.
 */
import type { IdTokenClaims, TokenAnswer } from "api/identity";
import { type Backend, perBackend } from "backend/context";
import { type Account, findAccount } from "backend/identity/accounts";
import { personBySub } from "backend/people/people";
import { deadToken } from "backend/refusal";
import { type JWTPayload, jwtVerify, SignJWT } from "jose";
import { SECOND } from "lib/time";

export const algorithm = "ES256";
const apiAudience = "document-sync-1";
/**
 * One hour for both tokens, and also what the client is told in `expires_in`.
 */
const lifetimeInSeconds = 3600;
const accessTokenType = "at+jwt";
const idTokenType = "JWT";

/**
 * Mailed links and the discovery document build on this address too, so it has to match the path
 * under which the routes are served.
 */
export function issuer({ addresses }: Backend): string {
  return `${addresses.app}/identity`;
}

export interface TokenRequest {
  readonly clientId: string;
  readonly nonce?: string;
  readonly refreshToken?: string;
}

export async function issueTokens(backend: Backend, account: Account, request: TokenRequest): Promise<TokenAnswer> {
  // JWT times are whole seconds, while `Date.now()` gives milliseconds.
  const iat = Math.floor(Date.now() / SECOND);
  const common = { iss: issuer(backend), sub: account.sub, iat, exp: iat + lifetimeInSeconds };
  // The ID token is addressed to the client and describes the person, whose e-mail address stands
  // in when no name is known. The access token below has the common claims and its own audience.
  const identity: IdTokenClaims = {
    ...common,
    aud: request.clientId,
    nonce: request.nonce,
    email: account.email,
    email_verified: account.verifiedAt !== undefined,
    name: personBySub(backend, account.sub)?.name ?? account.email,
    connection: account.connection,
  };
  return {
    access_token: await signToken(backend, accessTokenType, { ...common, aud: apiAudience }),
    id_token: await signToken(backend, idTokenType, { ...identity }),
    refresh_token: request.refreshToken,
    expires_in: lifetimeInSeconds,
    token_type: "Bearer",
  };
}

/** A window sends the same token for an hour, and checking a signature costs more than most calls. */
const verifiedTokens = perBackend(() => new Map<string, JWTPayload>());
/**
 * A full map is emptied before the next token goes in, so it doesn't grow past 1000. Clearing
 * costs no more than checking some signatures again.
 */
const maxVerifiedTokens = 1000;

/** Gives the `sub` of the account that it stands for, or refuses with 401. */
export async function verifyAccessToken(backend: Backend, token: string): Promise<string> {
  const verified = verifiedTokens(backend);
  // A token that fails the check throws here, so only verified claims are stored.
  const claims = verified.get(token) ?? (await verifyToken(backend, accessTokenType, token));
  if (verified.size >= maxVerifiedTokens) verified.clear();
  verified.set(token, claims);
  // A remembered token still passes through `holderOf`, so it stops working when it expires or its
  // account is deleted.
  return holderOf(backend, claims).sub;
}

export async function verifyIdToken(backend: Backend, token: string): Promise<Account> {
  return holderOf(backend, await verifyToken(backend, idTokenType, token));
}

function signToken({ keys }: Backend, typ: string, claims: JWTPayload): Promise<string> {
  return new SignJWT(claims).setProtectedHeader({ alg: algorithm, kid: keys.keyId, typ }).sign(keys.privateKey);
}

/** The issuer isn't compared: our key proves it, and our port may have changed since. */
async function verifyToken({ keys }: Backend, typ: string, token: string): Promise<JWTPayload> {
  try {
    // The algorithm is fixed here and not taken from the token's header. The type is compared as
    // well, so an ID token sent as an access token is refused.
    return (await jwtVerify(token, keys.publicKey, { algorithms: [algorithm], typ })).payload;
  } catch {
    throw deadToken("The token is not valid, or has expired.");
  }
}

/**
 * A token without `exp` counts as ending at 0 and is refused. `exp` is in seconds and is scaled to
 * milliseconds for the comparison.
 */
function holderOf(backend: Backend, { sub, exp = 0 }: JWTPayload): Account {
  if (exp * SECOND <= Date.now()) throw deadToken("The token has expired.");
  const account = sub === undefined ? undefined : findAccount(backend, sub);
  if (!account) throw deadToken("The token's account doesn't exist any more.");
  return account;
}
