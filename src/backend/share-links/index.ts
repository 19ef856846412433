/*
 * Ties share links to the rest of the backend: it creates their table and answers events by
 * bringing the holders' copies and guest entries up to date or by revoking links. Most changes run
 * through "document-changed", which the functions in changes send after each write and which is
 * handled here. The refreshing handlers work from the present state of the database, so the event
 * has to come after the write it reports.
 */
import type { Backend } from "backend/context";
import { type DocumentRow, documentsOfWorkspace, getDocument } from "backend/documents/documents";
import type { Feature } from "backend/feature";
import { tell } from "backend/happenings";
import { revokeLinksOf } from "backend/share-links/changes";
import { holdersOf, refreshCopies, refreshGuest } from "backend/share-links/copies";
import { shareLinkEndpoints } from "backend/share-links/endpoints";
import { linksOfPerson } from "backend/share-links/links";
import type { DocumentId } from "model/types";

function refreshAllCopies(backend: Backend, document: DocumentRow): void {
  for (const userId of holdersOf(backend, document)) refreshCopies(backend, document, userId);
}

export const shareLinks: Feature = {
  migrations: [
    {
      name: "share-links",
      sql: `
        CREATE TABLE shareLinks (
          shareLinkId TEXT PRIMARY KEY, documentId TEXT NOT NULL REFERENCES documents, email TEXT NOT NULL,
          privilege TEXT NOT NULL, createdBy TEXT NOT NULL REFERENCES editors, tokenHash TEXT NOT NULL UNIQUE,
          sentAt INTEGER NOT NULL, revokedAt INTEGER, joinedAt INTEGER,
          UNIQUE (documentId, email)
        );
        CREATE INDEX shareLinksByAddress ON shareLinks (email);`,
    },
  ],
  endpoints: shareLinkEndpoints,
  on: {
    "listing-changed": (backend, { document }) => refreshAllCopies(backend, document),
    "document-changed"(backend, { document }) {
      // Holders of revoked links are included, so a revocation takes away copies and guest shares
      // by the same path that adds them.
      refreshAllCopies(backend, document);
      for (const userId of holdersOf(backend, document)) refreshGuest(backend, document.workspaceId, userId);
    },
    "address-verified"(backend, { userId }) {
      // The holder isn't stored in the link but found by joining on the address. Links made before
      // the verification therefore turn up here for the first time, and each of their documents is
      // announced anew.
      for (const { documentId } of linksOfPerson(backend, userId)) {
        tell(backend, "document-changed", { document: getDocument(backend, documentId) });
      }
    },
    "workspace-changed"(backend, { workspaceId }) {
      // The copies carry the workspace's name and picture, so they are written again for each of
      // its documents.
      for (const document of documentsOfWorkspace(backend, workspaceId)) refreshAllCopies(backend, document);
    },
    // The copies name who has shared.
    "person-changed"(backend, { userId }) {
      // The userId is that of the editor who made the link, not of its holder, since shareLinks
      // has no such column.
      const sql = "SELECT DISTINCT documentId FROM shareLinks JOIN editors ON editorId = createdBy WHERE userId = ?";
      for (const { documentId } of backend.db.all<{ documentId: DocumentId }>(sql, userId)) {
        refreshAllCopies(backend, getDocument(backend, documentId));
      }
    },
    "member-left"(backend, { member, revokeShares }) {
      if (revokeShares) revokeLinksOf(backend, member.userId, member.workspaceId);
    },
    "guest-removed": (backend, { userId, workspaceId }) => revokeLinksOf(backend, userId, workspaceId),
    "person-leaving"(backend, { userId }) {
      // Revoking has to come before the deletion. It finds the links through the person's
      // addresses, and its events remove the copies, which could no longer be traced to this
      // person once the rows were gone.
      revokeLinksOf(backend, userId);
      backend.db.run("DELETE FROM shareLinks WHERE email IN (SELECT email FROM addresses WHERE userId = ?)", userId);
    },
  },
};
