/*
 * Serves the list of a workspace's people and the changes to it: roles, removal, leaving, and
 * turning guests into members or out. Handlers settle who is calling and whom it concerns, then
 * check rights, and only then change anything. Memberships end through endMembership, which guards
 * the owner; guests are judged by the shares that guestShares returns, which are none for a
 * member.
 */
import { assignableRoles, hasRight } from "api/rules/workspace";
import type { Backend } from "backend/context";
import { tell } from "backend/happenings";
import { endpoint } from "backend/http/endpoint";
import { textual, uuid } from "backend/http/schemas";
import { forbidden, notFound } from "backend/refusal";
import { guestShares, guestsOf, setGuestShares } from "backend/workspaces/guests";
import {
  asMember,
  findEditor,
  findMember,
  type Member,
  membersOf,
  requireManager,
  requireMember,
} from "backend/workspaces/members";
import { addMember, isOwner, removeMember, setRole } from "backend/workspaces/membership";
import { editorRecord } from "backend/workspaces/records";
import type { EditorId, UserId } from "model/types";
import { z } from "zod";

const fetchEditors = endpoint({
  path: "/fetch-editors",
  params: z.object({ editorId: uuid }),
  handle(backend, _, { editor }) {
    const { workspaceId } = requireMember(editor);
    const editors = membersOf(backend, workspaceId).map((member) => editorRecord(backend, member));
    return { editors, guests: guestsOf(backend, workspaceId) };
  },
});

const setEditorRole = endpoint({
  path: "/set-editor-role",
  params: z.object({ editorId: uuid, targetEditorId: uuid, memberRole: textual(z.enum(["owner", "admin", "member"])) }),
  handle(backend, { targetEditorId, memberRole }, { editor }) {
    const manager = requireManager(editor);
    // Personal editors and ended memberships become undefined here and fail the next comparison as
    // not found.
    const target = asMember(findEditor(backend, targetEditorId));
    if (target?.workspaceId !== manager.workspaceId) throw notFound("The workspace has no such member.");
    // Setting the role someone already has succeeds without a check of assignable roles.
    if (target.role === memberRole) return;
    if (!assignableRoles(manager.role, target.role).includes(memberRole)) {
      throw forbidden("Only the owner can hand the workspace over, and nobody else changes the owner's role.");
    }
    setRole(backend, target, memberRole);
  },
});

const deleteEditor = endpoint({
  path: "/delete-editor",
  params: z.object({ editorId: uuid, targetEditorId: uuid, revokeShares: z.literal(true) }),
  handle(backend, { editorId, targetEditorId, revokeShares }, { editor }) {
    const isOwnWish = editorId === targetEditorId;
    // Removing oneself needs no manager's role.
    const { workspaceId } = isOwnWish ? editor : requireManager(editor);
    const target = findEditor(backend, targetEditorId);
    // A personal editor removing itself has no workspace on either side. The two would compare as
    // equal, hence the separate test for undefined.
    if (workspaceId === undefined || target?.workspaceId !== workspaceId) {
      throw notFound("The workspace has no such member.");
    }
    // findEditor also returns ended memberships. For those asMember gives undefined and nothing is
    // ended twice.
    endMembership(backend, asMember(target), revokeShares);
    if (!isOwnWish) {
      // Keeps a removed person from returning through their email domain, while leaving by one's
      // own wish writes no such row. It runs after endMembership, so the refusal to remove an
      // owner comes first. OR IGNORE allows for a second removal.
      backend.db.run("INSERT OR IGNORE INTO removedMembers VALUES (?, ?)", workspaceId, target.userId);
    }
  },
});

const leaveWorkspace = endpoint({
  path: "/leave-workspace",
  params: z.object({ editorId: uuid, workspaceId: uuid }),
  handle(backend, { workspaceId }, { person: { userId } }) {
    const member = findMember(backend, workspaceId, userId);
    // Whoever isn't a member is treated as a guest giving up access, and no error is raised if
    // they were neither.
    if (member) endMembership(backend, member, true);
    else tell(backend, "guest-removed", { workspaceId, userId });
  },
});

function endMembership(backend: Backend, member: Member | undefined, revokeShares: boolean): void {
  if (!member) return;
  if (isOwner(member)) throw forbidden("The owner has to hand the workspace over first.");
  removeMember(backend, member, { revokeShares });
}

const convertGuest = endpoint({
  path: "/convert-guest",
  params: z.object({ editorId: uuid, targetEditorId: uuid }),
  handle(backend, { targetEditorId }, { editor }) {
    const member = requireMember(editor);
    const { workspaceId } = member;
    // The guest is named by an editor id but looked up by person, since shares are stored per
    // user.
    const userId = userOf(backend, targetEditorId);
    const converted = findMember(backend, workspaceId, userId);
    // Has to precede the look at the shares, which are empty for a member. It also lets a repeated
    // call succeed with the same answer.
    if (converted) return { editorId: converted.editorId };
    const shares = guestShares(backend, workspaceId, userId);
    if (shares.length === 0) throw notFound("The workspace has no such guest.");
    // One share by the caller is enough to convert a guest, whereas removeGuestAccess asks that
    // all be the caller's. With shares by Ann and Bo, the guest counts as Ann's own for
    // converting, but not for removing.
    const isOwnGuest = shares.some(({ sharedBy }) => sharedBy === member.editorId);
    if (!hasRight(member.role, "manage-invitations", isOwnGuest)) {
      throw forbidden("Only admins can make other people's guests members.");
    }
    const { editorId } = addMember(backend, {
      workspaceId,
      userId,
      source: "guest-promotion",
      inviter: member.editorId,
    });
    // This is the editor of the membership, which can differ from the targetEditorId that was
    // sent.
    return { editorId };
  },
});

const removeGuestAccess = endpoint({
  path: "/remove-guest-access",
  params: z.object({ editorId: uuid, granteeEditorId: uuid }),
  handle(backend, { granteeEditorId }, { editor }) {
    const member = requireMember(editor);
    const { workspaceId } = member;
    const userId = userOf(backend, granteeEditorId);
    const shares = guestShares(backend, workspaceId, userId);
    // Nothing is left to take away, so a repeated call succeeds quietly. Members end here too.
    if (shares.length === 0) return;
    const areOwnShares = shares.every(({ sharedBy }) => sharedBy === member.editorId);
    if (!hasRight(member.role, "manage-invitations", areOwnShares)) {
      throw forbidden("Only admins can take away what other people have shared.");
    }
    // Told while the shares are still stored; emptying the list afterwards marks the guest record
    // as deleted.
    tell(backend, "guest-removed", { workspaceId, userId });
    setGuestShares(backend, workspaceId, userId, []);
  },
});

/**
 * Any editor of the person will do, be it the personal one or that of an ended membership. Whether
 * they are a guest of this workspace is for the caller to check.
 */
function userOf(backend: Backend, editorId: EditorId): UserId {
  const editor = findEditor(backend, editorId);
  if (!editor) throw notFound("The workspace has no such guest.");
  return editor.userId;
}

export const memberEndpoints = [
  fetchEditors,
  setEditorRole,
  deleteEditor,
  leaveWorkspace,
  convertGuest,
  removeGuestAccess,
];
