/*
 * Makes the backend calls about a workspace's members, guests and invitations, and reports how
 * they ended as events, which bring the state up to date elsewhere. Most are registered with a
 * `run` that returns the events for success and a `failed` that returns those for an error, so
 * throwing in `run` is the way to report a failure. Leaving is the exception in order: the state
 * changes before the calls, and is put back if neither succeeds.
 */
import { log, regCall } from "app/dashboard/workspace/calls";
import { sendInvitations } from "app/dashboard/workspace/invitations";
import { classifyError, request } from "app/services/api-client";
import { AppError, errorData } from "lib/error";
import type { EditorId, WorkspaceId } from "model/types";
import { regFx } from "store/effects";
import { dispatch, dispatchSync } from "store/events";
import { getState } from "store/state";

const warn = (error: unknown) => log.warn(error);
const fetchInvitations = (editorId: EditorId) => request({ path: "/fetch-invitations", params: { editorId } });

// People and invitations are fetched together, and if either call fails both come from
// `lastKnownMembers`. Since that handler is the second argument of `then`, it doesn't catch what
// the success handler throws.
regFx("workspace/fetch-editors", async ({ editorId, workspaceId }) => {
  const [people, invitations] = await Promise.all([
    request({ path: "/fetch-editors", params: { editorId } }),
    fetchInvitations(editorId),
  ]).then(
    (answers) => {
      dispatchSync(["workspace/members-offline", false]);
      return answers;
    },
    (error) => lastKnownMembers(error, workspaceId),
  );
  // Undefined means that nothing is known, and then the state stays as it is. An empty list of
  // invitations is still stored.
  if (people) dispatchSync(["workspace/editors-loaded", workspaceId, people]);
  if (invitations) dispatchSync(["workspace/invitations-loaded", workspaceId, invitations]);
});

/**
 * Only two kinds of error end quietly. Without a network the lists already in the state are given
 * back and marked as offline; a forbidden call gives an empty pair, so nothing is loaded. Anything
 * else is thrown on.
 */
function lastKnownMembers(error: unknown, workspaceId: WorkspaceId) {
  const kind = classifyError(error);
  if (kind !== "network" && kind !== "forbidden") throw error;
  warn(error);
  // Removed meanwhile, which the person hears by itself.
  if (kind === "forbidden") return [];
  dispatchSync(["workspace/members-offline", true]);
  const { people, invitations } = getState().workspaces;
  return [people?.[workspaceId], invitations[workspaceId]] as const;
}

regCall("workspace/invite-members", {
  async run({ eventsAfter = [], ...invitations }) {
    const { failedEmails, outcome } = await sendInvitations(invitations);
    dispatch(outcome);
    // Refused addresses don't throw, so they never reach `failed`: the outcome event carries them,
    // and the follow-up events are held back. With three addresses and one refused, the other two
    // stay invited but `eventsAfter` doesn't run.
    return failedEmails.length > 0 ? [] : eventsAfter;
  },
  failed: (error) => [["workspace/invite-members-failed", { error }]],
});

const isDuplicate = (error: unknown) => errorData(error).status === 409;

regCall("workspace/create-invitation", {
  async run({ editorId, workspaceId, email, documentId, source, onDone }) {
    const { created } = await request({
      path: "/create-invitations",
      params: { editorId, emails: [email], documentId },
    });
    // The call can succeed and yet create nothing. Throwing turns that into a failure like any
    // other.
    if (!created[0]) throw new AppError("The address was refused", { reason: "malformed" });
    // Dispatched synchronously so that the invitation is in the state before `onDone` runs.
    dispatchSync(["workspace/invitation-created", workspaceId, created[0], source]);
    onDone?.();
    return [];
  },
  failed: (error) => [["workspace/invitation-failed", { duplicate: isDuplicate(error) }]],
  logFailure: (error) =>
    isDuplicate(error)
      ? log.warn("Refusing to invite - user already invited to the workspace")
      : log.error("Create invitation error", error),
});

regCall("workspace/resend-invitation", {
  async run({ editorId, invitationId, email }) {
    // The backend is asked by address, while the events name the invitation by its id.
    await request({ path: "/resend-invitation", params: { editorId, email } });
    return [["workspace/invitation-resent", invitationId]];
  },
  failed: (_, { invitationId }) => [["workspace/invitation-resend-failed", invitationId]],
});

regCall("workspace/revoke-invitation", {
  async run({ editorId, workspaceId, invitationId }) {
    await request({ path: "/revoke-invitation", params: { editorId, invitationId } });
    // It is revoked, also when the list can't be had.
    await fetchInvitations(editorId).then(
      (list) => dispatch(["workspace/invitations-loaded", workspaceId, list]),
      warn,
    );
    // This event also filters the invitation out of the stored list, so it disappears even if the
    // reload above failed.
    return [["workspace/invitation-revoked", invitationId]];
  },
  failed: (_, { invitationId }) => [["workspace/invitation-revoke-failed", invitationId]],
});

regCall("workspace/delete-member", {
  async run({ editorId, workspaceId, targetEditorId }) {
    // Removing oneself is leaving. It returns no events, because `leave` has already taken the
    // workspace out of the state, and it sets no loading mark.
    if (targetEditorId === editorId) {
      await leave(editorId, workspaceId);
      return [];
    }
    dispatch(["workspace/member-removing", targetEditorId]);
    await deleteEditor(editorId, targetEditorId);
    return [["workspace/member-removed", targetEditorId]];
  },
  failed: (_, { targetEditorId }) => [["workspace/member-remove-failed", targetEditorId]],
});

function deleteEditor(editorId: EditorId, targetEditorId: EditorId): Promise<void> {
  return request({ path: "/delete-editor", params: { editorId, targetEditorId, revokeShares: true } });
}

/** The workspace goes at once. Either call ends the membership; when both fail it comes back. */
async function leave(editorId: EditorId, workspaceId: WorkspaceId): Promise<void> {
  // Read before the removal below, which drops the workspace from `byId`; afterwards there would
  // be nothing to restore.
  const { workspaces, session } = getState();
  const workspace = workspaces.byId[workspaceId];
  dispatchSync(["workspace/removed", { workspaceId, self: true, left: true }]);
  const [first, second] = await Promise.allSettled([
    request({ path: "/leave-workspace", params: { editorId: session.personalEditorId ?? editorId, workspaceId } }),
    deleteEditor(editorId, editorId),
  ]);
  if (first.status === "fulfilled" || second.status === "fulfilled") return;
  // Put back before the error is thrown, because the handler of `workspace/member-remove-failed`
  // looks for the workspace in `byId` to tell a failed leave from a failed removal.
  if (workspace) dispatch(["workspace/add", workspace]);
  // When both calls fail, the error of the second is the one reported.
  throw second.reason;
}

regCall("workspace/set-role", {
  async run({ editorId, targetEditorId, role }) {
    await request({ path: "/set-editor-role", params: { editorId, targetEditorId, memberRole: role } });
    return [["workspace/role-set", targetEditorId, role]];
  },
  failed: (_, { targetEditorId, role }) => [["workspace/role-failed", targetEditorId, role]],
  logFailure: warn,
});

regCall("workspace/convert-guest", {
  async run(guest) {
    const member = await request({
      path: "/convert-guest",
      params: { editorId: guest.editorId, targetEditorId: guest.guestId },
    });
    // The answer brings the editor id of the new member, passed on next to the guest's data so
    // that the old entry can be matched with the new one.
    return [["workspace/guest-converted", { ...guest, memberId: member.editorId }]];
  },
  failed: (_, guest) => [["workspace/guest-convert-failed", guest]],
  logFailure: warn,
});

regCall("workspace/remove-guest", {
  async run(guest) {
    await request({
      path: "/remove-guest-access",
      params: { editorId: guest.editorId, granteeEditorId: guest.guestId },
    });
    return [["workspace/guest-removed", guest]];
  },
  failed: (_, guest) => [["workspace/guest-remove-failed", guest]],
  logFailure: warn,
});
