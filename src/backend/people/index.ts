/*
 * Sets up the tables behind accounts and adds their endpoints to the backend. The unique index
 * leaves out rows that have a deletedAt, so a sub belongs to one live account at most and is free
 * again after a deletion.
 */
import type { Feature } from "backend/feature";
import { accountEndpoints } from "backend/people/endpoints";

export const people: Feature = {
  migrations: [
    {
      name: "people",
      sql: `
        CREATE TABLE people (
          userId TEXT PRIMARY KEY, editorId TEXT NOT NULL, sub TEXT NOT NULL, email TEXT NOT NULL, name TEXT NOT NULL,
          picture TEXT, role TEXT, color TEXT NOT NULL, legalConsentVersion INTEGER NOT NULL, marketingOptIn INTEGER,
          inboxKey TEXT NOT NULL, createdAt INTEGER NOT NULL, deletedAt INTEGER
        );
        CREATE UNIQUE INDEX peopleBySub ON people (sub) WHERE deletedAt IS NULL;
        CREATE TABLE addresses (email TEXT PRIMARY KEY, userId TEXT NOT NULL REFERENCES people);
        CREATE INDEX addressesByPerson ON addresses (userId);`,
    },
  ],
  endpoints: accountEndpoints,
};
