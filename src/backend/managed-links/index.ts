/*
 * Contributes the table, endpoints and visitor pages of managed links to the backend. The unique
 * slug makes an address lead to one link, the index serves the listing by document, and flags are
 * integers that fromRow turns into booleans.
 */
import type { Feature } from "backend/feature";
import { managedLinkEndpoints } from "backend/managed-links/endpoints";
import { linkPageRoutes } from "backend/managed-links/page";

export const managedLinks: Feature = {
  migrations: [
    {
      name: "managed-links",
      sql: `
        CREATE TABLE managedLinks (
          linkId TEXT PRIMARY KEY, documentId TEXT NOT NULL REFERENCES documents, slug TEXT NOT NULL UNIQUE,
          name TEXT NOT NULL, accessCode TEXT NOT NULL, accessCodeEnabled INTEGER NOT NULL,
          advancedTracking INTEGER NOT NULL, consentCollection INTEGER NOT NULL, disabled INTEGER NOT NULL,
          generation INTEGER NOT NULL, createdAt INTEGER NOT NULL, deletedAt INTEGER
        );
        CREATE INDEX managedLinksByDocument ON managedLinks (documentId);`,
    },
  ],
  endpoints: managedLinkEndpoints,
  routes: linkPageRoutes,
};
