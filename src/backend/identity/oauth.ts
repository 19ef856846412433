/*
 * Offers the token endpoints of an OAuth provider, with the documents by which clients find them
 * and check signatures. An application trades the code from the hosted pages for tokens, and later
 * trades its refresh token for new ones. Both trades look up a grant, compare the client and load
 * the account before anything is signed. Refusals become OAuth error bodies with the same status,
 * while other errors pass through.
 */
import { createHash } from "node:crypto";
import type { IdentityError, TokenAnswer } from "api/identity";
import type { Backend } from "backend/context";
import { checked, readFields } from "backend/http/body";
import { jsonReply, type Reply, type Route, textReply } from "backend/http/route";
import { findAccount } from "backend/identity/accounts";
import { findGrant, issueGrant, renewGrant, revokeGrant } from "backend/identity/grants";
import { algorithm, issuer, issueTokens } from "backend/identity/tokens";
import { forbidden, Refusal } from "backend/refusal";
import { z } from "zod";

const codeGrant = z.object({
  grant_type: z.literal("authorization_code"),
  client_id: z.string(),
  code: z.string(),
  code_verifier: z.string(),
  redirect_uri: z.string(),
});

const refreshGrant = z.object({
  grant_type: z.literal("refresh_token"),
  client_id: z.string(),
  refresh_token: z.string(),
});

/**
 * A status that isn't listed, such as that of a malformed body, is reported as `invalid_request`.
 */
const errorNames: Readonly<Record<number, string>> = { 403: "invalid_grant", 429: "too_many_attempts" };

/** A POST of the provider's programming interface, which words its refusals as OAuth does. */
export function providerCall<Fields>(
  path: string,
  schema: z.ZodType<Fields>,
  answer: (backend: Backend, fields: Fields, remoteAddress: string) => Reply | Promise<Reply>,
): Route {
  return {
    method: "POST",
    path: `/identity${path}`,
    async handle(backend, request) {
      try {
        // Fields are read and checked inside the `try`, so a malformed body gets an OAuth error
        // too.
        return await answer(backend, checked(schema, await readFields(request)), request.remoteAddress);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        const body: IdentityError = {
          error: errorNames[error.status] ?? "invalid_request",
          error_description: error.message,
        };
        return jsonReply(body, error.status);
      }
    },
  };
}

function exchangeCode(backend: Backend, fields: z.infer<typeof codeGrant>): Promise<TokenAnswer> {
  // The grant is read before it is revoked, because afterwards the row is gone.
  const grant = findGrant(backend, "code", fields.code);
  // A failed try uses the code up too.
  revokeGrant(backend, "code", fields.code);
  const account = grant && findAccount(backend, grant.sub);
  // The client and redirect address have to be those for which the code was issued. An unknown
  // code, an expired one and a deleted account get the same message.
  if (!account || grant.clientId !== fields.client_id || grant.redirectUri !== fields.redirect_uri) {
    throw forbidden("Invalid authorization code");
  }
  // This is the S256 check of PKCE. The application sent the hash at the start and reveals the
  // verifier now, so a code picked up on its way is of no use without it.
  if (createHash("sha256").update(fields.code_verifier).digest("base64url") !== grant.challenge) {
    throw forbidden("Failed to verify code verifier");
  }
  const { sub, clientId, nonce, scope } = grant;
  // The scope is split at spaces and compared word by word: `openid offline_access` gives a
  // refresh token, while `openid` alone leaves it undefined and the answer without one.
  const staysSignedIn = scope.split(" ").includes("offline_access");
  const refreshToken = staysSignedIn ? issueGrant(backend, "refresh", { sub, clientId }) : undefined;
  return issueTokens(backend, account, { clientId, nonce, refreshToken });
}

/**
 * The refresh token isn't replaced. The same one goes back to the client with its lifetime
 * starting over, so an application that refreshes at least once in 30 days stays signed in.
 */
function refresh(backend: Backend, fields: z.infer<typeof refreshGrant>): Promise<TokenAnswer> {
  const { client_id: clientId, refresh_token: refreshToken } = fields;
  const grant = findGrant(backend, "refresh", refreshToken);
  // For a missing grant the comparison is with undefined, which no client id equals, so one check
  // covers an unknown token and a foreign client.
  const account = grant?.clientId === clientId && findAccount(backend, grant.sub);
  if (!account) throw forbidden("Unknown or invalid refresh token.");
  renewGrant(backend, "refresh", refreshToken);
  return issueTokens(backend, account, { clientId, refreshToken });
}

/**
 * `grant_type` selects the schema, so a code request without `code_verifier` is refused before any
 * grant is touched.
 */
const token = providerCall(
  "/oauth/token",
  z.discriminatedUnion("grant_type", [codeGrant, refreshGrant]),
  async (backend, fields) =>
    jsonReply(await (fields.grant_type === "refresh_token" ? refresh(backend, fields) : exchangeCode(backend, fields))),
);

const revoke = providerCall(
  "/oauth/revoke",
  z.object({ client_id: z.string(), token: z.string() }),
  (backend, fields) => {
    // An unknown token gets the same empty answer. Access tokens already issued aren't looked up
    // among the grants, so they work until they expire.
    revokeGrant(backend, "refresh", fields.token);
    return textReply("");
  },
);

/**
 * These addresses repeat the paths of the routes, so a renamed route has to be changed here too.
 */
function discovery(backend: Backend): Reply {
  const base = issuer(backend);
  return jsonReply({
    issuer: base,
    authorization_endpoint: `${base}/authorize`,
    token_endpoint: `${base}/oauth/token`,
    revocation_endpoint: `${base}/oauth/revoke`,
    end_session_endpoint: `${base}/logout`,
    jwks_uri: `${base}/.well-known/jwks.json`,
    response_types_supported: ["code"],
    grant_types_supported: ["authorization_code", "refresh_token"],
    subject_types_supported: ["public"],
    scopes_supported: ["openid", "profile", "email", "offline_access"],
    code_challenge_methods_supported: ["S256"],
    token_endpoint_auth_methods_supported: ["none"],
    id_token_signing_alg_values_supported: [algorithm],
  });
}

/**
 * The key id is the one that `signToken` writes into each header, by which a client finds the key.
 * Only the public half is exported.
 */
function publicKeys({ keys }: Backend): Reply {
  return jsonReply({
    keys: [{ ...keys.publicKey.export({ format: "jwk" }), kid: keys.keyId, alg: algorithm, use: "sig" }],
  });
}

export const oauthRoutes: readonly Route[] = [
  token,
  revoke,
  { method: "GET", path: "/identity/.well-known/openid-configuration", shared: true, handle: discovery },
  { method: "GET", path: "/identity/.well-known/jwks.json", shared: true, handle: publicKeys },
];
