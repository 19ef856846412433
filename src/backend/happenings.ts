import type { InvitationId } from "api/ids";
import type { Keyspace } from "api/objects";
import type { Backend } from "backend/context";
import type { Accepted } from "backend/documents/accept";
import type { Actor, DocumentRow } from "backend/documents/documents";
import type { Member } from "backend/workspaces/members";
import type { DocumentId, UserId, WorkspaceId } from "model/types";

/** What one feature tells the others. They hear it inside the database transaction of the cause. */
export interface Happenings {
  /** What was waiting for this address now belongs to the person. */
  "address-verified": { readonly userId: UserId; readonly email: string };
  /** Name, picture or main address. */
  "person-changed": { readonly userId: UserId };
  /** Told after their memberships have ended, while their addresses can still be looked up. */
  "person-leaving": { readonly userId: UserId };
  /** Name, logo or settings. */
  "workspace-changed": { readonly workspaceId: WorkspaceId };
  /** Told while its members are still members. */
  "workspace-deleting": { readonly workspaceId: WorkspaceId };
  "member-joined": { readonly member: Member };
  "member-left": { readonly member: Member; readonly revokeShares: boolean };
  /** Every share of the workspace's documents with this person has to end. */
  "guest-removed": { readonly workspaceId: WorkspaceId; readonly userId: UserId };
  /** Also for one that is sent again, with its new token. */
  "invitation-sent": {
    readonly invitationId: InvitationId;
    readonly token: string;
    readonly link: string;
    readonly email: string;
    readonly inviter: Member;
    readonly documentId?: DocumentId;
  };
  "invitation-closed": { readonly invitationId: InvitationId; readonly email: string };
  "transaction-accepted": Accepted;
  /** Its name, place or marks, who may open it, or that it was deleted or restored. */
  "document-changed": { readonly document: DocumentRow };
  /** Its excerpt or its record, or a folder above it went into the trash or came back. */
  "listing-changed": { readonly document: DocumentRow };
  /** Told while it can still be opened. */
  "document-deleting": { readonly document: DocumentRow; readonly by: Actor };
  /** A folder has come within the person's reach, or has left it. */
  "folder-access-changed": { readonly userId: UserId };
  /** The exception: told once for each keyspace, after the transaction was committed. */
  "keyspace-changed": { readonly keyspace: Keyspace; readonly version: number };
}

export function tell<Name extends keyof Happenings>(backend: Backend, name: Name, happening: Happenings[Name]): void {
  for (const feature of backend.features) feature.on?.[name]?.(backend, happening);
}
