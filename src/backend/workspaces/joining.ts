import type { JoinableWorkspace } from "api/endpoints";
import type { Backend } from "backend/context";
import { endpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import { displayName, getPerson, verifiedAddresses } from "backend/people/people";
import { forbidden, notFound, wrongAddress } from "backend/refusal";
import { type Invitation, invitationByToken, isPending, pendingInvitationsFor } from "backend/workspaces/invitations";
import { findMember, type Member, membersOf } from "backend/workspaces/members";
import { addMember, isOwner } from "backend/workspaces/membership";
import { workspaceRecord } from "backend/workspaces/records";
import { findWorkspace, getWorkspace } from "backend/workspaces/workspaces";
import { domain } from "lib/text/email";
import type { UserId, WorkspaceId } from "model/types";
import { z } from "zod";

/**
 * The workspaces that the person may join, each with the invitation that lets them in, if it isn't their domain. Whoever
 * was removed comes back by invitation only: with their domain, the next link to a presentation would undo the removal.
 */
function waysIn(backend: Backend, userId: UserId): ReadonlyMap<WorkspaceId, Invitation | undefined> {
  const ways = new Map<WorkspaceId, Invitation | undefined>();
  for (const invitation of pendingInvitationsFor(backend, userId)) ways.set(invitation.workspaceId, invitation);
  for (const email of verifiedAddresses(backend, userId)) {
    const sql = `
      SELECT workspaceId FROM discoverableDomains
      WHERE domain = ? AND workspaceId NOT IN (SELECT workspaceId FROM removedMembers WHERE userId = ?) ORDER BY rowid`;
    for (const { workspaceId } of backend.db.all<{ workspaceId: WorkspaceId }>(sql, domain(email), userId)) {
      if (!ways.has(workspaceId)) ways.set(workspaceId, undefined);
    }
  }
  return ways;
}

/** The person's membership, made now if their domain or an invitation lets them in; nothing when neither does. */
export function joinIfOpen(backend: Backend, workspaceId: WorkspaceId, userId: UserId): Member | undefined {
  const ways = waysIn(backend, userId);
  if (!ways.has(workspaceId)) return findMember(backend, workspaceId, userId);
  const inviter = ways.get(workspaceId)?.inviter;
  return addMember(backend, { workspaceId, userId, inviter, source: inviter ? "invitation" : "discovery" });
}

function joinable(backend: Backend, workspaceId: WorkspaceId, invitation: Invitation | undefined): JoinableWorkspace {
  const { name, picture, color } = getWorkspace(backend, workspaceId);
  const members = membersOf(backend, workspaceId);
  const owner = members.find(isOwner);
  return {
    workspaceId,
    name,
    picture,
    color,
    membersCount: members.length,
    ownerName: owner ? displayName(getPerson(backend, owner.userId)) : "",
    invited: invitation !== undefined,
    invitation: invitation?.invitationId,
  };
}

const fetchJoinableWorkspaces = endpoint({
  path: "/fetch-joinable-workspaces",
  params: z.object({}),
  handle: (backend, _, { person }) =>
    [...waysIn(backend, person.userId)]
      .filter(([workspaceId]) => !findMember(backend, workspaceId, person.userId))
      .map(([workspaceId, invitation]) => joinable(backend, workspaceId, invitation)),
});

/** The invitation's id grants nothing: what counts is that one is pending for an address of the caller's. */
const joinWorkspace = endpoint({
  path: "/join-workspace",
  params: z.object({ workspaceId: uuid, invitation: uuid.optional() }),
  handle(backend, { workspaceId }, { person }) {
    if (!findWorkspace(backend, workspaceId)) throw notFound("There is no such workspace.");
    const member = joinIfOpen(backend, workspaceId, person.userId);
    if (!member) throw forbidden("You need an invitation to join this workspace.");
    return workspaceRecord(backend, member);
  },
});

const joinByInvitation = endpoint({
  path: "/join-workspace-by-invitation",
  params: z.object({ userId: uuid, invitationToken: z.string().regex(/^[\w-]{1,200}$/) }),
  handle(backend, { userId, invitationToken }) {
    const invitation = invitationByToken(backend, invitationToken);
    // A second click on one's own link is no error as long as the membership lasts.
    const joined = invitation?.acceptedBy === userId && findMember(backend, invitation.workspaceId, userId);
    if (joined) return workspaceRecord(backend, joined);
    if (!invitation || !isPending(invitation)) throw notFound("This invitation was used or revoked, or has expired.");
    const { workspaceId, email, inviter } = invitation;
    if (!verifiedAddresses(backend, userId).includes(email)) {
      throw wrongAddress("This invitation is for another address.", { email });
    }
    return workspaceRecord(backend, addMember(backend, { workspaceId, userId, inviter, source: "invitation" }));
  },
});

export const joinEndpoints = [fetchJoinableWorkspaces, joinWorkspace, joinByInvitation];
