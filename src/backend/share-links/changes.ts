// None of these checks a right.

import { randomUUID } from "node:crypto";
import type { SharePrivilege } from "api/objects";
import type { Backend } from "backend/context";
import { type Actor, actingEditor, type DocumentRow, getDocument } from "backend/documents/documents";
import { tell } from "backend/happenings";
import { notifyOfShare } from "backend/notifications/shares";
import { hashToken, randomToken } from "backend/secrets";
import { isOpen, type LinkRow, linksOfPerson } from "backend/share-links/links";
import { revokeInvitationTo } from "backend/workspaces/invitations";
import type { SlideId, UserId, WorkspaceId } from "model/types";

export interface Sharing {
  readonly email: string;
  readonly privilege: SharePrivilege;
  /** Where the notification leads. */
  readonly slideId?: SlideId;
}

/** Makes the address's link, or opens its old one anew, and tells its holder. */
export function shareDocument(backend: Backend, document: DocumentRow, sharing: Sharing, by: Actor): void {
  // The token itself goes only to the notification, while the table gets its hash. Sharing anew
  // overwrites that hash, so the token from an earlier mail no longer finds the link.
  const token = randomToken();
  // The new random id counts only for a new row. On a conflict the old shareLinkId stays, and
  // clearing joinedAt lets a member link admit its holder once more.
  backend.db.run(
    `INSERT INTO shareLinks (shareLinkId, documentId, email, privilege, createdBy, tokenHash, sentAt) VALUES (?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT (documentId, email) DO UPDATE SET
       privilege = excluded.privilege, createdBy = excluded.createdBy, tokenHash = excluded.tokenHash,
       sentAt = excluded.sentAt, revokedAt = NULL, joinedAt = NULL`,
    randomUUID(),
    document.documentId,
    sharing.email,
    sharing.privilege,
    actingEditor(backend, document.workspaceId, by.person),
    hashToken(token),
    by.at,
  );
  // This has to follow the write, because the listeners read the links afresh to bring the
  // holders' copies up to date.
  tell(backend, "document-changed", { document });
  notifyOfShare(backend, document, sharing, token, by);
}

export function updateLink(
  backend: Backend,
  link: LinkRow,
  changes: Partial<Pick<LinkRow, "privilege" | "createdBy" | "revokedAt" | "joinedAt">>,
): void {
  // A key that is present with the value undefined wins over the link's own value, and a missing
  // key keeps it. So { revokedAt: undefined } opens a revoked link again, while { privilege:
  // "edit" } leaves a revoked link revoked.
  const { privilege, createdBy, revokedAt, joinedAt, shareLinkId } = { ...link, ...changes };
  const sql = "UPDATE shareLinks SET privilege = ?, createdBy = ?, revokedAt = ?, joinedAt = ? WHERE shareLinkId = ?";
  backend.db.run(sql, privilege, createdBy, revokedAt, joinedAt, shareLinkId);
  // Else the invitation into the workspace would give back what was just taken away.
  if (link.privilege === "member" && (privilege !== "member" || revokedAt !== undefined)) {
    // Reached when a member link is lowered, say to "edit", or is revoked. A link that wasn't a
    // member link before the change has no invitation to withdraw here.
    revokeInvitationTo(backend, link.documentId, link.email);
  }
  tell(backend, "document-changed", { document: getDocument(backend, link.documentId) });
}

export function revokeLink(backend: Backend, link: LinkRow): void {
  // Skipping a closed link keeps the time of its first revocation and spares the listeners a
  // needless event.
  if (isOpen(link)) updateLink(backend, link, { revokedAt: Date.now() });
}

/** In one workspace, or everywhere. */
export function revokeLinksOf(backend: Backend, userId: UserId, workspaceId?: WorkspaceId): void {
  for (const link of linksOfPerson(backend, userId)) {
    if (workspaceId === undefined || getDocument(backend, link.documentId).workspaceId === workspaceId)
      revokeLink(backend, link);
  }
}
