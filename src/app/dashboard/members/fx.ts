/*
 * Handles the events by which people are invited to a workspace, given a role, removed, or have
 * their invitation resent or revoked. The handlers do no request themselves: they return effects,
 * or leave it to startRequest to pass the ids to a callback that builds them. The progress of an
 * invite lies in workspaces.invite, which both blocks a second invite and is cleared again by
 * typing. Removal takes two events, with a confirmation dialog between them.
 */
import { isInvitable, nameOf } from "app/dashboard/members/core";
import { startRequest } from "app/dashboard/workspace/start-request";
import { translator } from "app/services/l10n";
import type { AppState, Workspaces } from "app/state";
import { regEventDb, regEventFx } from "store/events";

const t = translator({
  "members/remove-question": "Remove {name} from the workspace?",
  "members/remove-comment":
    "They lose access to everything in it, also to what was shared with them. What they made for the workspace stays. Private folders that they have shared go with them, and come back only when they do.",
  "members/remove": "Remove",
});

const withInvite = (db: AppState, invite: Workspaces["invite"]) => ({
  ...db,
  workspaces: { ...db.workspaces, invite },
});

regEventFx("workspace/invite-editor", ({ db, read }, typed, source, onDone) => {
  const workspace = read("workspace/current");
  // While one invite is loading a second is dropped, so a double click sends one invitation.
  if (!workspace || db.workspaces.invite?.status === "loading") return undefined;
  const { editorId, workspaceId } = workspace;
  const email = typed.trim();
  // The check runs against editors and invitations, not guests, so the address of a guest passes
  // it.
  if (!isInvitable(email, read("members/people").editors, read("workspace/invitations")))
    return { db: withInvite(db, { status: "duplicate-email", source }) };
  return {
    db: withInvite(db, { status: "loading", source }),
    "workspace/create-invitation": { editorId, workspaceId, email, source, onDone },
  };
});

regEventDb("members/invite-input-changed", (db) => {
  const status = db.workspaces.invite?.status;
  // A failure stays: whoever writes the next address meanwhile would miss it.
  return status === "success" || status === "duplicate-email" ? withInvite(db, undefined) : db;
});

// The key contains the id of the person concerned, so that changing the role of one is told apart
// from changing that of another.
regEventFx("members/set-role", ({ db }, targetEditorId, role) =>
  startRequest(db, `role/${targetEditorId}`, ({ editorId }) => ({
    "workspace/set-role": { editorId, targetEditorId, role },
    dispatch: ["modal/close", "members/make-owner"],
  })),
);

regEventFx("members/remove", ({ read }, member) => {
  const workspace = read("workspace/current");
  // Whoever picks themselves gets the dialog for leaving instead, and nothing is removed here.
  if (member.editorId === workspace?.editorId)
    return { dispatch: ["modal/open", "workspace/leave", { workspaceId: workspace.workspaceId }] };
  const props = {
    message: t("members/remove-question", { name: nameOf(member) }),
    comment: t("members/remove-comment"),
    confirmLabel: t("members/remove"),
    confirmClassName: "error",
  };
  // The dialog carries the follow-up event with the id already in it; "members/remove-confirmed"
  // needs nothing else from the member.
  return { dispatch: ["confirmation-dialog/open", { props, event: ["members/remove-confirmed", member.editorId] }] };
});

regEventFx("members/remove-confirmed", ({ db }, targetEditorId) =>
  startRequest(db, `remove/${targetEditorId}`, (ids) => ({ "workspace/delete-member": { ...ids, targetEditorId } })),
);

regEventFx("members/resend-invitation", ({ db }, { invitationId, email }) =>
  startRequest(db, `resend/${invitationId}`, ({ editorId }) => ({
    "workspace/resend-invitation": { editorId, invitationId, email },
  })),
);

regEventFx("members/revoke-invitation", ({ db }, invitationId) =>
  startRequest(db, `revoke/${invitationId}`, (ids) => ({ "workspace/revoke-invitation": { ...ids, invitationId } })),
);
