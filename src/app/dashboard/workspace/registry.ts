import type { WorkspaceInvitation } from "api/endpoints";
import type { InvitationId } from "api/ids";
import type { EditorRole, Keyspace, PrimaryUse, Workspace, WorkspaceEditor, WorkspaceGuest } from "api/objects";
import type { ListedWorkspace } from "app/dashboard/workspace";
import type { RequestKey } from "app/dashboard/workspace/requests";
import type { DocumentId, EditorId, FolderId, UserId, WorkspaceId } from "model/types";

declare module "store/registry" {
  /** Calls for a workspace; `editorId` is the person's own in it. A comment begins with the events that the call ends with. */
  export interface Effects {
    /** "workspaces/set" */
    "workspaces/reload": UserId;
    /** No call: this device notes it as the one used last. */
    "workspace/remember": WorkspaceId;
    /** "workspace/created", "workspace/create-failed" */
    "workspace/create": { readonly userId: UserId; readonly name: string; readonly primaryUse?: PrimaryUse };
    /** Into another workspace goes a copy; the original leaves once the copy is stored. "workspace/document-moved", "workspace/move-failed" */
    "workspace/move-document": {
      readonly documentId: DocumentId;
      readonly title: string;
      readonly template: boolean;
      readonly source: { readonly editorId: EditorId; readonly keyspace: Keyspace };
      readonly target: { readonly editorId: EditorId; readonly keyspace: Keyspace; readonly folderId?: FolderId };
      readonly successEvent?: AppEvent;
    };
    /** "workspace/editors-loaded", "workspace/invitations-loaded"; offline the last lists, after "workspace/members-offline" */
    "workspace/fetch-editors": { readonly editorId: EditorId; readonly workspaceId: WorkspaceId };
    /** "workspace/invites-sent" and `eventsAfter`, "workspace/invite-members-failed" */
    "workspace/invite-members": {
      readonly editorId: EditorId;
      readonly emails: readonly string[];
      readonly discoverableDomain?: boolean;
      readonly eventsAfter?: readonly AppEvent[];
    };
    /** "workspace/invitation-created", "workspace/invitation-failed" */
    "workspace/create-invitation": {
      readonly editorId: EditorId;
      readonly workspaceId: WorkspaceId;
      readonly email: string;
      readonly documentId?: DocumentId;
      readonly source: string;
      readonly onDone?: () => void;
    };
    /** "workspace/invitation-resent", "workspace/invitation-resend-failed" */
    "workspace/resend-invitation": {
      readonly editorId: EditorId;
      readonly invitationId: InvitationId;
      readonly email: string;
    };
    /** "workspace/invitation-revoked", "workspace/invitation-revoke-failed" */
    "workspace/revoke-invitation": {
      readonly editorId: EditorId;
      readonly workspaceId: WorkspaceId;
      readonly invitationId: InvitationId;
    };
    /** Oneself: leaves, with "workspace/removed" first. Others: "workspace/member-removing", then "workspace/member-removed" or "workspace/member-remove-failed" */
    "workspace/delete-member": {
      readonly editorId: EditorId;
      readonly workspaceId: WorkspaceId;
      readonly targetEditorId: EditorId;
    };
    /** "workspace/removed", then to "/app"; "workspace/delete-failed" */
    "workspace/delete": { readonly editorId: EditorId; readonly workspaceId: WorkspaceId };
    /** "workspace/picture-set", "workspace/picture-failed" */
    "workspace/set-picture": { readonly editorId: EditorId; readonly workspaceId: WorkspaceId; readonly url: string };
    /** "workspace/name-set", "workspace/name-failed" */
    "workspace/set-name": { readonly editorId: EditorId; readonly workspaceId: WorkspaceId; readonly name: string };
    /** "workspace/analytics-consent-set", "workspace/analytics-consent-failed" */
    "workspace/set-analytics-consent": { readonly editorId: EditorId; readonly enabled: boolean };
    /** "workspace/domain-set", "workspace/domain-failed" */
    "workspace/set-domain": { readonly editorId: EditorId; readonly discoverableDomain: boolean };
    /** "workspace/joined", "workspace/join-failed" */
    "workspace/join": {
      readonly workspaceId: WorkspaceId;
      readonly workspaceName: string;
      readonly joinSource: string;
      readonly invitation?: InvitationId;
    };
    /** "workspace/role-set", "workspace/role-failed" */
    "workspace/set-role": { readonly editorId: EditorId; readonly targetEditorId: EditorId; readonly role: EditorRole };
    /** "workspace/guest-converted", "workspace/guest-convert-failed" */
    "workspace/convert-guest": {
      readonly editorId: EditorId;
      readonly guestId: EditorId;
      readonly guestName: string;
      readonly alertAction?: string;
    };
    /** "workspace/guest-removed", "workspace/guest-remove-failed" */
    "workspace/remove-guest": { readonly editorId: EditorId; readonly guestId: EditorId; readonly guestName: string };
  }

  interface Subs {
    /** In the person's own order. */
    "workspaces/list": [[], readonly ListedWorkspace[]];
    "workspace/current": [[], ListedWorkspace | undefined];
    /** Where the person's own presentations go: the current one, or a guest's first. */
    "workspace/own": [[], ListedWorkspace | undefined];
    "workspace/current-id": [[], WorkspaceId | undefined];
    /** The person's in it; their private space there has the same id. */
    "workspace/current-editor-id": [[], EditorId | undefined];
    "workspace/request": [[key: RequestKey], "loading" | "error" | undefined];
    /** While the person is leaving it. */
    "workspace/leaving": [[], boolean];
    /** Of the last move to another place; cleared by "dashboard/reset-move-status". */
    "dashboard/move-status": [[], "loading" | "error" | undefined];
  }

  interface Events {
    "workspaces/set": [workspaces: readonly Workspace[]];
    /** False: fetched again when next needed. */
    "workspaces/set-loaded": [loaded: boolean];
    "workspaces/reload": [];
    "workspace/add": [workspace: Workspace];
    /** It is gone for this person: left, deleted, taken out. */
    "workspace/removed": [
      removal: { readonly workspaceId: WorkspaceId; readonly self: boolean; readonly left?: boolean },
    ];

    "workspace/set-logo": [logo: Effects["workspace/set-picture"]];
    "workspace/convert-guest": [guest: { readonly guestId: EditorId; readonly guestName: string }];
    "workspace/move-started": [];
    /** Without a key: all, and how the last invitation went. */
    "workspace/clear-requests": [key?: RequestKey];
    "workspace/invite-success-ended": [];

    // How the calls ended

    "workspace/delete-failed": [error: unknown];
    "workspace/document-moved": [
      move: { readonly documentId: DocumentId; readonly keyspace: Keyspace; readonly folderId?: FolderId },
    ];
    /** In another workspace, under a new id. */
    "workspace/document-copied": [
      copy: { readonly documentId: DocumentId; readonly newDocumentId: DocumentId; readonly keyspace: Keyspace },
    ];
    "workspace/document-removed": [
      removal: { readonly documentId: DocumentId; readonly keyspace: Keyspace; readonly movedTo?: DocumentId },
    ];
    "workspace/move-failed": [error: unknown];
    "workspace/editors-loaded": [
      workspaceId: WorkspaceId,
      people: { readonly editors: readonly WorkspaceEditor[]; readonly guests: readonly WorkspaceGuest[] },
    ];
    "workspace/invitations-loaded": [workspaceId: WorkspaceId, invitations: readonly WorkspaceInvitation[]];
    /** The lists that follow are the last known. */
    "workspace/members-offline": [offline: boolean];
    "workspace/invites-sent": [
      sent: { readonly invitations: readonly WorkspaceInvitation[]; readonly discoverableDomain?: boolean },
    ];
    /** `emails`: those refused. */
    "workspace/invite-members-failed": [failure: { readonly emails?: readonly string[]; readonly error?: unknown }];
    "workspace/invitation-created": [workspaceId: WorkspaceId, invitation: WorkspaceInvitation, source: string];
    /** `duplicate`: invited already, or a member. */
    "workspace/invitation-failed": [failure: { readonly duplicate: boolean }];
    "workspace/invitation-resent": [invitationId: InvitationId];
    "workspace/invitation-resend-failed": [invitationId: InvitationId];
    "workspace/invitation-revoked": [invitationId: InvitationId];
    "workspace/invitation-revoke-failed": [invitationId: InvitationId];
    "workspace/member-removing": [editorId: EditorId];
    "workspace/member-removed": [editorId: EditorId];
    "workspace/member-remove-failed": [editorId: EditorId];
    "workspace/picture-set": [workspaceId: WorkspaceId, url: string];
    "workspace/picture-failed": [error: unknown];
    "workspace/name-set": [workspaceId: WorkspaceId, name: string];
    "workspace/name-failed": [error: unknown];
    "workspace/analytics-consent-set": [enabled: boolean];
    "workspace/analytics-consent-failed": [error: unknown];
    "workspace/domain-set": [discoverableDomains: readonly string[]];
    "workspace/domain-failed": [error: unknown];
    "workspace/role-set": [editorId: EditorId, role: EditorRole];
    "workspace/role-failed": [editorId: EditorId, role: EditorRole];
    "dashboard/reset-move-status": [];
  }
}
