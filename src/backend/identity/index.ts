/*
 * Registers the sign-in feature with the backend: its tables, routes, daily purge and command.
 * Grants point to accounts by `sub` and are declared to go when the account is deleted. The index
 * on `sub` serves the deletion of all grants of one account, as after a password change.
 */
import type { Feature } from "backend/feature";
import { tokensCommand } from "backend/identity/commands";
import { purgeGrants } from "backend/identity/grants";
import { hostedPages } from "backend/identity/hosted-pages";
import { mailedLinkRoutes } from "backend/identity/mailed-links";
import { oauthRoutes } from "backend/identity/oauth";

export const identity: Feature = {
  migrations: [
    {
      name: "identity",
      sql: `
        CREATE TABLE accounts (
          sub TEXT PRIMARY KEY, email TEXT NOT NULL UNIQUE, connection TEXT NOT NULL,
          passwordHash TEXT, verifiedAt INTEGER, demoNote TEXT
        );
        CREATE TABLE grants (
          hash TEXT PRIMARY KEY, kind TEXT NOT NULL, sub TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          body TEXT NOT NULL, expiresAt INTEGER NOT NULL
        );
        CREATE INDEX grantsByAccount ON grants (sub);`,
    },
  ],
  routes: [...hostedPages, ...mailedLinkRoutes, ...oauthRoutes],
  jobs: [purgeGrants],
  commands: [tokensCommand],
};
