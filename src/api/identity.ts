/** The identity provider, below `auth_endpoint`. JSON both ways; refusals are 4xx with `IdentityError`. */
export interface IdentityEndpoints {
  /** The hosted page: log in, sign up, notices after a verification or reset; leads back with ?code and ?state, or ?error */
  "/authorize": { method: "GET"; params: AuthorizeQuery; answer: void };
  /** Codes live 60 s and count once; S256 and the exact redirect address are checked; refresh tokens stay the same */
  "/oauth/token": { params: CodeGrant | RefreshGrant; answer: TokenAnswer };
  /** Also 200 for a token it doesn't know */
  "/oauth/revoke": { params: { client_id: string; token: string }; answer: void };
  /** Mails a reset link; the same answer for unknown addresses */
  "/dbconnections/change_password": {
    params: { connection: Connection; client_id: string; email: string };
    answer: string;
  };
  /** For the web build's client */
  "/.well-known/openid-configuration": { method: "GET"; params: {}; answer: Readonly<Record<string, unknown>> };
  "/.well-known/jwks.json": { method: "GET"; params: {}; answer: { keys: readonly JsonWebKey[] } };
  /** Ends the hosted page's session */
  "/logout": { method: "GET"; params: { client_id: string; post_logout_redirect_uri: string }; answer: void };
}

export type Connection = "Username-Password-Authentication" | "sso";

/** The redirect address is one of a fixed list: "ostrel://login" and the web build's "/app/login". */
export interface AuthorizeQuery {
  redirect_uri: string;
  client_id: string;
  response_type: "code";
  code_challenge: string;
  code_challenge_method: "S256";
  scope: string;
  audience?: "document-sync-1";
  prompt?: "login" | "select_account" | "none";
  state?: string;
  nonce?: string;
  login_hint?: string;
  email_verified?: "true";
  email?: string;
  password_reset?: "true";
  account_deleted?: "true";
  /** The token of the one whose link the person came by, into a workspace or to a presentation. */
  invitation?: string;
}

export interface CodeGrant {
  grant_type: "authorization_code";
  client_id: string;
  code: string;
  code_verifier: string;
  redirect_uri: string;
}

export interface RefreshGrant {
  grant_type: "refresh_token";
  client_id: string;
  refresh_token: string;
}

export interface TokenAnswer {
  access_token: string;
  id_token: string;
  refresh_token?: string;
  /** Seconds; 3600 here. */
  expires_in: number;
  token_type: "Bearer";
}

export interface IdentityError {
  error: string;
  error_description: string;
  error_uri?: string;
}

export interface IdTokenClaims {
  iss: string;
  sub: string;
  aud: string;
  exp: number;
  iat: number;
  nonce?: string;
  email: string;
  email_verified: boolean;
  name?: string;
  /** The sign-in connection: "Username-Password-Authentication" has a password to change. */
  connection: Connection;
}

/** File for `--ui-tests-tokens-path`; `ostrel-backend tokens FILE` writes it. */
export interface TestTokensFile {
  api_test: { test_user_tokens: TokenAnswer };
}
