/*
 * Gathers what the backend needs to run documents: their tables, endpoints, jobs, commands and
 * reactions to happenings elsewhere. A document is a row in one table, its content is numbered
 * transactions in another, and snapshots are kept beside them. The reactions keep participants'
 * names current and delete the spaces of workspaces and people that go.
 */
import { documentCommands } from "backend/documents/commands";
import { deleteSpace, purgeDocument, purgeSpace } from "backend/documents/lifecycle";
import { excerptJob, recordJob } from "backend/documents/listing";
import { takeSnapshot } from "backend/documents/log";
import { manageEndpoints } from "backend/documents/manage-endpoints";
import { refreshParticipant } from "backend/documents/participants";
import { pushTransaction } from "backend/documents/push-endpoint";
import { readEndpoints } from "backend/documents/read-endpoints";
import type { Feature } from "backend/feature";
import { editorsOf } from "backend/workspaces/members";
import type { EditorId } from "model/types";

/**
 * The second migration alters a table that the first makes, so their order matters. In
 * transactions the primary key gives each seqId of a document once, and the UNIQUE constraint lets
 * a session use a sequence number once per document, which is how a repeated push is recognised.
 * An empty publishedAt, unsafeAt, reviewRequestedAt or deletedAt means that it isn't so.
 */
export const documents: Feature = {
  migrations: [
    {
      name: "documents",
      sql: `
        CREATE TABLE documents (
          documentId TEXT PRIMARY KEY, workspaceId TEXT NOT NULL REFERENCES workspaces,
          scope TEXT NOT NULL, spaceId TEXT NOT NULL, direntId TEXT NOT NULL,
          createdBy TEXT NOT NULL REFERENCES editors, createdAt INTEGER NOT NULL, updatedAt INTEGER NOT NULL,
          seqId INTEGER NOT NULL, maxBytes INTEGER NOT NULL,
          publishedAt INTEGER, unsafeAt INTEGER, reviewRequestedAt INTEGER, deletedAt INTEGER
        );
        CREATE INDEX documentsByWorkspace ON documents (workspaceId);
        CREATE TABLE transactions (
          documentId TEXT NOT NULL REFERENCES documents, seqId INTEGER NOT NULL, editorId TEXT NOT NULL,
          sessionId TEXT NOT NULL, sequence INTEGER NOT NULL, body TEXT NOT NULL,
          PRIMARY KEY (documentId, seqId), UNIQUE (documentId, sessionId, sequence)
        );
        CREATE TABLE snapshots (
          documentId TEXT NOT NULL REFERENCES documents, seqId INTEGER NOT NULL, body BLOB NOT NULL,
          PRIMARY KEY (documentId, seqId)
        );`,
    },
    { name: "moved-documents", sql: "ALTER TABLE documents ADD COLUMN movedTo TEXT" },
  ],
  endpoints: [...readEndpoints, pushTransaction, ...manageEndpoints],
  jobs: [takeSnapshot, recordJob, excerptJob, purgeDocument, purgeSpace],
  commands: documentCommands,
  on: {
    "person-changed": (backend, { userId }) => refreshParticipant(backend, userId),
    "workspace-deleting"(backend, { workspaceId }) {
      // Private spaces go by editor, not by workspace, so each has to be deleted by itself: with
      // three editors, deleteSpace runs four times.
      const editors = backend.db.all<{ editorId: EditorId }>(
        "SELECT editorId FROM editors WHERE workspaceId = ?",
        workspaceId,
      );
      deleteSpace(backend, ["workspace", workspaceId]);
      for (const { editorId } of editors) deleteSpace(backend, ["private-space", editorId]);
    },
    // A private space waits for its owner's return, but nobody returns from a deleted account.
    "person-leaving"(backend, { userId }) {
      // One person can be an editor in several places; those without a workspace are passed over.
      for (const { editorId, workspaceId } of editorsOf(backend, userId)) {
        if (workspaceId !== undefined) deleteSpace(backend, ["private-space", editorId]);
      }
    },
  },
};
