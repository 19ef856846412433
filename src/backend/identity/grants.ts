/*
 * Stores and looks up the random secrets behind codes, refresh tokens, sessions and mailed links,
 * all in one table. The caller gets the secret once, while the row has its hash, its kind, the
 * account and the details as JSON. Later calls hash the presented secret again to find the row.
 * Using a grant doesn't remove it, so callers that want it to work once revoke it themselves.
 */
import type { Backend } from "backend/context";
import type { Job } from "backend/jobs";
import { hashToken, randomToken } from "backend/secrets";
import { DAY, HOUR, MINUTE } from "lib/time";

/** The secrets that stand for an account for a while, with what each remembers. */
interface GrantDetails {
  code: { clientId: string; redirectUri: string; challenge: string; scope: string; nonce?: string };
  refresh: { clientId: string };
  /** The hosted page's cookie. */
  session: {};
  /** `returnTo`: where the page leads when the link has been used. */
  verification: { returnTo: string };
  reset: { returnTo: string };
}

type GrantKind = keyof GrantDetails;

export const lifetimes: Readonly<Record<GrantKind, number>> = {
  code: MINUTE,
  refresh: 30 * DAY,
  session: 30 * DAY,
  verification: 5 * DAY,
  reset: HOUR,
};

export type Grant<Kind extends GrantKind> = GrantDetails[Kind] & { readonly sub: string };

/** Gives the secret; only its hash is kept. */
export function issueGrant<Kind extends GrantKind>(backend: Backend, kind: Kind, grant: Grant<Kind>): string {
  const token = randomToken();
  const expiresAt = Date.now() + lifetimes[kind];
  // `sub` is stored twice: in the body for `findGrant` to return, and in its own column so that
  // all grants of an account can be deleted together.
  backend.db.insert("grants", { hash: hashToken(token), kind, sub: grant.sub, body: JSON.stringify(grant), expiresAt });
  return token;
}

/**
 * The kind is part of the lookup, so a mailed reset secret doesn't pass as a session. An expired
 * row counts as missing even before the purge has removed it.
 */
export function findGrant<Kind extends GrantKind>(
  backend: Backend,
  kind: Kind,
  token: string,
): Grant<Kind> | undefined {
  const row = backend.db.get<{ body: string }>(
    "SELECT body FROM grants WHERE hash = ? AND kind = ? AND expiresAt > ?",
    hashToken(token),
    kind,
    Date.now(),
  );
  return row && JSON.parse(row.body);
}

/**
 * The secret stays the same and the new lifetime runs from now, not from the old end.
 */
export function renewGrant(backend: Backend, kind: GrantKind, token: string): void {
  backend.db.run("UPDATE grants SET expiresAt = ? WHERE hash = ?", Date.now() + lifetimes[kind], hashToken(token));
}

/**
 * Revoking an unknown or empty token deletes nothing and isn't an error, so callers needn't check
 * first.
 */
export function revokeGrant(backend: Backend, kind: GrantKind, token: string): void {
  backend.db.run("DELETE FROM grants WHERE hash = ? AND kind = ?", hashToken(token), kind);
}

/**
 * This covers every kind: sessions, refresh tokens, pending codes and mailed links that are still
 * unused.
 */
export function revokeAllGrants(backend: Backend, sub: string): void {
  backend.db.run("DELETE FROM grants WHERE sub = ?", sub);
}

/**
 * The purge just saves space. It deletes rows whose end has passed, which `findGrant` no longer
 * returns anyway.
 */
export const purgeGrants: Job = {
  kind: "purge-grants",
  every: DAY,
  run({ db }) {
    db.run("DELETE FROM grants WHERE expiresAt < ?", Date.now());
  },
};
