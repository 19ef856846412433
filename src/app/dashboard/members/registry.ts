import type { WorkspaceInvitation } from "api/endpoints";
import type { InvitationId } from "api/ids";
import type { EditorRole, WorkspaceEditor, WorkspaceGuest } from "api/objects";
import type { EditorId } from "model/types";

declare module "store/registry" {
  interface Events {
    "members/set-role": [editorId: EditorId, role: EditorRole];
    /** Asks first. */
    "members/remove": [member: WorkspaceEditor];
    "members/remove-confirmed": [editorId: EditorId];
    "members/resend-invitation": [invitation: WorkspaceInvitation];
    "members/revoke-invitation": [invitationId: InvitationId];
    /** What was said about the last address no longer holds. */
    "members/invite-input-changed": [];
  }

  interface Subs {
    /** As fetched last; until then what the synchronised objects say. */
    "members/people": [
      [],
      {
        readonly editors: readonly WorkspaceEditor[];
        readonly guests: readonly WorkspaceGuest[];
        readonly fetched: boolean;
      },
    ];
    /** Another value whenever a member or guest has changed. */
    "members/records": [
      [],
      { readonly editors: readonly WorkspaceEditor[]; readonly guests: readonly WorkspaceGuest[] },
    ];
    "members/offline": [[], boolean];
    "members/converting": [[guestId: EditorId], boolean];
  }

  interface Modals {
    "members/make-owner": { readonly editorId: EditorId; readonly name: string };
  }
}
