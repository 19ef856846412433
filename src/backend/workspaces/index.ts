/*
 * Assembles the workspaces feature: its tables, its endpoints and its reactions to events. The
 * handlers bring derived data back in line after a change: they close invitations that no longer
 * hold and rewrite the records of workspaces, editors and guests. They take ids or a member from
 * the event and leave the work to the other modules.
 */
import type { Feature } from "backend/feature";
import { writeGuestRecordsOf } from "backend/workspaces/guests";
import { invitationEndpoints } from "backend/workspaces/invitation-endpoints";
import { closeInvitationsBy, closeInvitationsFor, closeInvitationsOf } from "backend/workspaces/invitations";
import { joinEndpoints } from "backend/workspaces/joining";
import { memberEndpoints } from "backend/workspaces/member-endpoints";
import { editorsOf } from "backend/workspaces/members";
import { writeEditorRecord, writeWorkspaceRecords } from "backend/workspaces/records";
import { workspaceEndpoints } from "backend/workspaces/workspace-endpoints";

/**
 * Some rules live in the schema alone. The partial index openInvitations allows one unclosed
 * invitation per address and workspace, expired ones included, while closed ones may pile up. The
 * key of guests is what the upsert in setGuestShares conflicts on. A personal editor has a NULL
 * workspaceId, and as NULLs count as distinct, UNIQUE (workspaceId, userId) binds memberships
 * only.
 */
export const workspaces: Feature = {
  migrations: [
    {
      name: "workspaces",
      sql: `
        CREATE TABLE workspaces (
          workspaceId TEXT PRIMARY KEY, name TEXT NOT NULL, picture TEXT, color TEXT NOT NULL, plan TEXT NOT NULL,
          primaryUse TEXT, companySize TEXT, consentCollection INTEGER NOT NULL,
          createdAt INTEGER NOT NULL, deletedAt INTEGER
        );
        CREATE TABLE discoverableDomains (
          domain TEXT NOT NULL, workspaceId TEXT NOT NULL REFERENCES workspaces, PRIMARY KEY (domain, workspaceId)
        );
        CREATE TABLE editors (
          editorId TEXT PRIMARY KEY, userId TEXT NOT NULL REFERENCES people, workspaceId TEXT REFERENCES workspaces,
          role TEXT, source TEXT, inviter TEXT, createdAt INTEGER NOT NULL, leftAt INTEGER,
          UNIQUE (workspaceId, userId)
        );
        CREATE INDEX editorsByPerson ON editors (userId);
        CREATE TABLE guests (
          workspaceId TEXT NOT NULL REFERENCES workspaces, userId TEXT NOT NULL REFERENCES people, shares TEXT NOT NULL,
          PRIMARY KEY (workspaceId, userId)
        );
        CREATE TABLE invitations (
          invitationId TEXT PRIMARY KEY, workspaceId TEXT NOT NULL REFERENCES workspaces, email TEXT NOT NULL,
          inviter TEXT NOT NULL REFERENCES editors, documentId TEXT, tokenHash TEXT NOT NULL UNIQUE,
          sentAt INTEGER NOT NULL, closedAt INTEGER, acceptedBy TEXT
        );
        CREATE UNIQUE INDEX openInvitations ON invitations (email, workspaceId) WHERE closedAt IS NULL;
        CREATE INDEX invitationsByWorkspace ON invitations (workspaceId);
        CREATE TABLE invitationMails (workspaceId TEXT NOT NULL, sentAt INTEGER NOT NULL);
        CREATE INDEX invitationMailsByWorkspace ON invitationMails (workspaceId, sentAt);`,
    },
    {
      name: "removed-members",
      sql: `
        CREATE TABLE removedMembers (
          workspaceId TEXT NOT NULL REFERENCES workspaces, userId TEXT NOT NULL REFERENCES people,
          PRIMARY KEY (workspaceId, userId)
        );`,
    },
  ],
  endpoints: [...workspaceEndpoints, ...joinEndpoints, ...memberEndpoints, ...invitationEndpoints],
  on: {
    "workspace-changed": (backend, { workspaceId }) => writeWorkspaceRecords(backend, workspaceId),
    "workspace-deleting": (backend, { workspaceId }) => closeInvitationsOf(backend, workspaceId),
    "member-joined"(backend, { member }) {
      closeInvitationsFor(backend, member);
      // guestShares gives nothing for a member, so this marks the guest record in the joined
      // workspace as deleted. The shares themselves stay stored.
      writeGuestRecordsOf(backend, member.userId);
    },
    "member-left"(backend, { member }) {
      closeInvitationsBy(backend, member);
      // Shares still stored for the person count again now, and their guest record comes back.
      writeGuestRecordsOf(backend, member.userId);
    },
    "person-changed"(backend, { userId }) {
      for (const editor of editorsOf(backend, userId)) {
        // The personal editor has no workspace and is skipped. Ended memberships are in the list
        // too, so their records also take on the change.
        if (editor.workspaceId !== undefined) writeEditorRecord(backend, editor);
      }
      // Guest records hold copies of the name, email, picture and color, which would otherwise go
      // stale.
      writeGuestRecordsOf(backend, userId);
    },
  },
};
