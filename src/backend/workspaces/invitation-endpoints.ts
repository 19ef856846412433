/*
 * Lets members list, create, resend and revoke the invitations of their workspace. Each handler
 * first turns the calling editor into a member, which refuses anyone else, and takes the workspace
 * from that member, not from the request. Resending and revoking also pass requireSayOver, which
 * ties the invitation to the workspace and to the caller's rights.
 */
import { hasRight } from "api/rules/workspace";
import type { Backend } from "backend/context";
import { endpoint } from "backend/http/endpoint";
import { emailAddress, normalEmail, uuid } from "backend/http/schemas";
import { personByEmail } from "backend/people/people";
import { conflict, forbidden, notFound } from "backend/refusal";
import {
  findInvitation,
  type Invitation,
  invitationSummary,
  invite,
  isPending,
  openInvitations,
  revokeInvitation,
} from "backend/workspaces/invitations";
import { findMember, type Member, requireMember } from "backend/workspaces/members";
import { isValidEmail } from "lib/text/email";
import { z } from "zod";

const fetchInvitations = endpoint({
  path: "/fetch-invitations",
  params: z.object({ editorId: uuid }),
  handle: (backend, _, { editor }) =>
    openInvitations(backend, requireMember(editor).workspaceId).map(invitationSummary),
});

const createInvitations = endpoint({
  path: "/create-invitations",
  params: z.object({ editorId: uuid, emails: z.array(z.string()).min(1).max(100), documentId: uuid.optional() }),
  handle(backend, { emails, documentId }, { editor }) {
    const inviter = requireMember(editor);
    const failedEmails = emails.filter((email) => !isValidEmail(email));
    // Validity is checked on the address as typed, duplicates on its normal form, so two spellings
    // with the same normal form get one mail.
    const addresses = new Set(emails.filter(isValidEmail).map(normalEmail));
    const created = [...addresses]
      .filter((email) => canBeInvited(backend, inviter, email))
      .map((email) => invitationSummary(invite(backend, inviter, email, documentId)));
    // One malformed address and one member's address return an empty created and one failed email;
    // two members' addresses are a conflict.
    if (created.length === 0 && failedEmails.length === 0) throw conflict("They are all members or invited already.");
    return { created, failedEmails };
  },
});

/**
 * Expects the normal form, as it compares addresses exactly. An expired invitation doesn't stand
 * in the way: invite renews it.
 */
function canBeInvited(backend: Backend, { workspaceId }: Member, email: string): boolean {
  const person = personByEmail(backend, email);
  if (person && findMember(backend, workspaceId, person.userId)) return false;
  return !openInvitations(backend, workspaceId).some(
    (invitation) => invitation.email === email && isPending(invitation),
  );
}

const resendInvitation = endpoint({
  path: "/resend-invitation",
  params: z.object({ editorId: uuid, email: emailAddress }),
  handle(backend, { email }, { editor }) {
    const member = requireMember(editor);
    requireSayOver(
      member,
      openInvitations(backend, member.workspaceId).find((invitation) => invitation.email === email),
    );
    // Without a documentId, the renewed invitation keeps the presentation it had.
    invite(backend, member, email);
  },
});

const revoke = endpoint({
  path: "/revoke-invitation",
  params: z.object({ editorId: uuid, invitationId: uuid }),
  handle(backend, { invitationId }, { editor }) {
    const invitation = findInvitation(backend, invitationId);
    requireSayOver(requireMember(editor), invitation);
    // An invitation that is closed already is found as well, but closing it again changes nothing.
    revokeInvitation(backend, invitation);
  },
});

function requireSayOver(member: Member, invitation: Invitation | undefined): asserts invitation is Invitation {
  // A missing invitation has no workspaceId and fails this comparison too, so it gets the same
  // answer as one of another workspace.
  if (invitation?.workspaceId !== member.workspaceId) throw notFound("The workspace has no such invitation.");
  if (!hasRight(member.role, "manage-invitations", invitation.inviter === member.editorId)) {
    throw forbidden("Only admins can change other people's invitations.");
  }
}

export const invitationEndpoints = [fetchInvitations, createInvitations, resendInvitation, revoke];
