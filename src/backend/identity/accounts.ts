import { randomUUID } from "node:crypto";
import type { Connection } from "api/identity";
import { type Backend, isPrivate } from "backend/context";

/** A way to log in. The person behind it is made at its first sign-in. */
export interface Account {
  readonly sub: string;
  readonly email: string;
  readonly connection: Connection;
  readonly passwordHash?: string;
  readonly verifiedAt?: number;
  /** Set for demonstration people, who have no password: what the log-in page says of them. */
  readonly demoNote?: string;
}

const passwordConnection: Connection = "Username-Password-Authentication";

/** Nothing for demonstration people while other machines can reach the backend. */
export function findAccount(backend: Backend, sub: string): Account | undefined {
  return usable(backend, backend.db.get<Account>("SELECT * FROM accounts WHERE sub = ?", sub));
}

export function accountByEmail(backend: Backend, email: string): Account | undefined {
  return backend.db.get<Account>("SELECT * FROM accounts WHERE email = ?", email);
}

export function demoAccounts(backend: Backend): readonly Account[] {
  const sql = "SELECT * FROM accounts WHERE demoNote IS NOT NULL ORDER BY rowid";
  return backend.db.all<Account>(sql).filter((account) => usable(backend, account));
}

export function createAccount(backend: Backend, fields: Omit<Account, "sub" | "connection">): Account {
  const account = { ...fields, sub: `ostrel|${randomUUID()}`, connection: passwordConnection };
  backend.db.insert("accounts", account);
  return account;
}

export function setPassword(backend: Backend, sub: string, passwordHash: string | undefined): void {
  backend.db.run("UPDATE accounts SET passwordHash = ? WHERE sub = ?", passwordHash, sub);
}

export function markVerified(backend: Backend, sub: string): void {
  backend.db.run("UPDATE accounts SET verifiedAt = coalesce(verifiedAt, ?) WHERE sub = ?", Date.now(), sub);
}

export function setAccountEmail(backend: Backend, sub: string, email: string): void {
  backend.db.run("UPDATE accounts SET email = ? WHERE sub = ?", email, sub);
  // Links that went to the old address no longer speak for the account.
  backend.db.run("DELETE FROM grants WHERE sub = ? AND kind IN ('verification', 'reset')", sub);
}

/** Its sessions and tokens go with it. */
export function deleteAccount(backend: Backend, sub: string): void {
  backend.db.run("DELETE FROM accounts WHERE sub = ?", sub);
}

function usable(backend: Backend, account: Account | undefined): Account | undefined {
  return account?.demoNote === undefined || isPrivate(backend) ? account : undefined;
}
