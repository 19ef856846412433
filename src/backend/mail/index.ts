/*
 * Adds the mail table and the outbox routes to the backend; the table needs its implicit rowid,
 * which sentMails sorts by.
 */
import type { Feature } from "backend/feature";
import { outboxRoutes } from "backend/mail/routes";

export const mail: Feature = {
  migrations: [
    {
      name: "mail",
      sql: `
        CREATE TABLE mails (
          id TEXT PRIMARY KEY, recipient TEXT NOT NULL, kind TEXT NOT NULL, subject TEXT NOT NULL, html TEXT NOT NULL,
          link TEXT NOT NULL, sentAt INTEGER NOT NULL
        );`,
    },
  ],
  routes: outboxRoutes,
};
