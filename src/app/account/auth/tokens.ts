import type { IdTokenClaims } from "api/identity";
import type { AuthTokens } from "api/shell";
import { entry } from "lib/config";

/** A start waits no longer for a renewal that it can do without. */
export const SLOW_PROVIDER_MS = 2000;

export function expiresSoon({ expiresAt }: Pick<AuthTokens, "expiresAt">): boolean {
  return expiresAt - Number(entry("auth_leeway")) * 1000 <= Date.now();
}

/** Unchecked: the token came straight from the provider, and the backend proves it before anything rests on it. */
export function claimsOf(idToken: string): IdTokenClaims {
  const payload = atob((idToken.split(".")[1] ?? "").replaceAll("-", "+").replaceAll("_", "/"));
  return JSON.parse(new TextDecoder().decode(Uint8Array.from(payload, (char) => char.charCodeAt(0))));
}
