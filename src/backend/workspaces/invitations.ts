/*
 * Keeps the invitations to workspaces, from the mail with its link to their closing. An invitation
 * is open until closedAt is set, and pending while it is open and within its term; expiry is
 * worked out from sentAt and never written down. Sending goes through invite, which counts the
 * mail, replaces the row and tells of it. Every way of ending one goes through close, which
 * differs only in the conditions it gets.
 */
import { randomUUID } from "node:crypto";
import type { WorkspaceInvitation } from "api/endpoints";
import type { InvitationId } from "api/ids";
import type { Backend } from "backend/context";
import { tell } from "backend/happenings";
import { sendMail } from "backend/mail/outbox";
import { displayName, getPerson, verifiedAddresses } from "backend/people/people";
import { tooOften } from "backend/refusal";
import { hashToken, randomToken } from "backend/secrets";
import { asMember, findEditor, type Member } from "backend/workspaces/members";
import { getWorkspace } from "backend/workspaces/workspaces";
import { DAY } from "lib/time";
import type { DocumentId, EditorId, UserId, WorkspaceId } from "model/types";

export interface Invitation {
  readonly invitationId: InvitationId;
  readonly workspaceId: WorkspaceId;
  readonly email: string;
  /**
   * An editor's id, not a user's: it stands for one membership.
   */
  readonly inviter: EditorId;
  /** The presentation that the mail leads to. */
  readonly documentId?: DocumentId;
  /**
   * Start of the current term; a resend sets it anew.
   */
  readonly sentAt: number;
  /** Accepted or revoked. */
  readonly closedAt?: number;
  /**
   * Set when the invitation was closed by a person's joining, and left out when it was revoked.
   */
  readonly acceptedBy?: UserId;
}

/**
 * The mail's text names the 14 days as well, so change both together.
 */
const term = 14 * DAY;
const mailsPerDay = 500;

/**
 * The end is exclusive: sent at noon on the 1st, it is pending until just before noon UTC on the
 * 15th.
 */
export function isPending({ closedAt, sentAt }: Invitation): boolean {
  return closedAt === undefined && Date.now() < sentAt + term;
}

/**
 * Anything not pending reads as expired, a closed one too, so pass open ones.
 */
export function invitationSummary(invitation: Invitation): WorkspaceInvitation {
  const { invitationId, email } = invitation;
  return { invitationId, email, status: isPending(invitation) ? "pending" : "expired" };
}

export function findInvitation({ db }: Backend, invitationId: InvitationId): Invitation | undefined {
  return db.get<Invitation>("SELECT * FROM invitations WHERE invitationId = ?", invitationId);
}

/**
 * The table holds only the token's hash. After a resend the old token matches no row.
 */
export function invitationByToken({ db }: Backend, token: string): Invitation | undefined {
  return db.get<Invitation>("SELECT * FROM invitations WHERE tokenHash = ?", hashToken(token));
}

/** For whoever comes by the link of a pending one and has yet to sign in. */
export function greetingFor(backend: Backend, token: string) {
  const invitation = invitationByToken(backend, token);
  // Without a lasting membership of the inviter there is no greeting, even if the invitation is
  // pending.
  const inviter = invitation && isPending(invitation) && asMember(findEditor(backend, invitation.inviter));
  if (!inviter) return undefined;
  return {
    email: invitation.email,
    text: `${invitationTitle(backend, inviter)}. Log in or create an account to join.`,
  };
}

/** Pending and expired ones. */
export function openInvitations({ db }: Backend, workspaceId: WorkspaceId): readonly Invitation[] {
  const sql = "SELECT * FROM invitations WHERE workspaceId = ? AND closedAt IS NULL ORDER BY rowid";
  return db.all<Invitation>(sql, workspaceId);
}

export function pendingInvitationsFor(backend: Backend, userId: UserId): readonly Invitation[] {
  const sql = "SELECT * FROM invitations WHERE email = ? AND closedAt IS NULL ORDER BY rowid";
  // Only verified addresses count, so nobody finds invitations by merely claiming an address.
  return verifiedAddresses(backend, userId)
    .flatMap((email) => backend.db.all<Invitation>(sql, email))
    .filter(isPending);
}

/** Mails an invitation. One that is open for the address gets a new link and a new term, and its old link ends. */
export function invite(backend: Backend, inviter: Member, email: string, documentId?: DocumentId): Invitation {
  const { workspaceId } = inviter;
  // Comes first because it throws at the limit, before the old link is replaced.
  countMail(backend, workspaceId);
  const open = openInvitations(backend, workspaceId).find((invitation) => invitation.email === email);
  // A pending invitation stays with its first inviter, an expired one passes to whoever sends it
  // now. If Ann invited on day 0 and Bo resends on day 5, it remains Ann's; on day 15 it becomes
  // Bo's.
  const invitation: Invitation = {
    invitationId: open?.invitationId ?? randomUUID(),
    workspaceId,
    email,
    inviter: open && isPending(open) ? open.inviter : inviter.editorId,
    documentId: documentId ?? open?.documentId,
    sentAt: Date.now(),
  };
  const token = randomToken();
  // The old row has to go before the insert, as it has the same id and occupies the address in
  // openInvitations. For a new id this deletes nothing.
  backend.db.run("DELETE FROM invitations WHERE invitationId = ?", invitation.invitationId);
  backend.db.insert("invitations", { ...invitation, tokenHash: hashToken(token) });
  const link = invitationLink(backend, token, invitation.documentId);
  mailInvitation(backend, inviter, email, link);
  // Here inviter is the member who sends now, overriding the editor id in the invitation. The
  // plain token leaves through this event and the link alone.
  tell(backend, "invitation-sent", { ...invitation, inviter, token, link });
  return invitation;
}

type Closing = Pick<Partial<Invitation>, "invitationId" | "workspaceId" | "documentId" | "email" | "inviter">;

/** Whoever was invited is offered them no longer. */
function close(backend: Backend, which: Closing, acceptedBy?: UserId): void {
  const { db } = backend;
  // Property names become SQL text and values are bound in the same order: { workspaceId, email }
  // gives "workspaceId = ? AND email = ?". Pass fixed names and at least one, since an empty
  // object would leave a dangling AND.
  const conditions = Object.keys(which).map((column) => `${column} = ?`);
  const open = db.all<Invitation>(
    `SELECT * FROM invitations WHERE closedAt IS NULL AND ${conditions.join(" AND ")}`,
    ...Object.values(which),
  );
  for (const invitation of open) {
    const sql = "UPDATE invitations SET closedAt = ?, acceptedBy = ? WHERE invitationId = ?";
    db.run(sql, Date.now(), acceptedBy, invitation.invitationId);
    // The invitation was read before the update, so listeners get it without closedAt and
    // acceptedBy.
    tell(backend, "invitation-closed", invitation);
  }
}

export function revokeInvitation(backend: Backend, { invitationId }: Invitation): void {
  close(backend, { invitationId });
}

/** The one that was sent along with a share of this presentation. */
export function revokeInvitationTo(backend: Backend, documentId: DocumentId, email: string): void {
  // Matches the presentation of the latest mail: if a resend named another one, this no longer
  // finds the invitation.
  close(backend, { documentId, email });
}

/** However somebody came in, their invitations are used up: none may let them back in after a removal. */
export function closeInvitationsFor(backend: Backend, { workspaceId, userId }: Member): void {
  // Expired ones are closed too, and all are marked as accepted by this person, whichever link was
  // used.
  for (const email of verifiedAddresses(backend, userId)) close(backend, { workspaceId, email }, userId);
}

/** An invitation holds only while whoever sent it may invite. */
export function closeInvitationsBy(backend: Backend, { editorId }: Member): void {
  // Goes by the stored inviter, so a pending invitation that this member merely resent stays open.
  close(backend, { inviter: editorId });
}

export function closeInvitationsOf(backend: Backend, workspaceId: WorkspaceId): void {
  close(backend, { workspaceId });
}

/**
 * The limit covers the last 24 hours, not a calendar day: older rows are dropped first and the
 * rest counted. With 499 left the mail passes and becomes the 500th; the next one is refused.
 * Resends count like new invitations.
 */
function countMail({ db }: Backend, workspaceId: WorkspaceId): void {
  db.run("DELETE FROM invitationMails WHERE workspaceId = ? AND sentAt < ?", workspaceId, Date.now() - DAY);
  const sent = db.get<{ count: number }>(
    "SELECT count(*) AS count FROM invitationMails WHERE workspaceId = ?",
    workspaceId,
  );
  if ((sent?.count ?? 0) >= mailsPerDay) {
    throw tooOften(`A workspace can send ${mailsPerDay} invitations a day. Try again tomorrow.`);
  }
  db.insert("invitationMails", { workspaceId, sentAt: Date.now() });
}

function invitationLink({ addresses }: Backend, token: string, documentId: DocumentId | undefined): string {
  return `${addresses.app}/app/workspace/join/${token}${documentId ? `/${documentId}` : ""}`;
}

function invitationTitle(backend: Backend, { userId, workspaceId }: Member): string {
  return `${displayName(getPerson(backend, userId))} invites you to ${getWorkspace(backend, workspaceId).name}`;
}

/**
 * The subject names whoever sends this mail, who may differ from the inviter kept in the
 * invitation.
 */
function mailInvitation(backend: Backend, inviter: Member, to: string, link: string): void {
  const workspace = getWorkspace(backend, inviter.workspaceId).name;
  sendMail(backend, {
    to,
    kind: "workspace-invitation",
    subject: invitationTitle(backend, inviter),
    text: `Join ${workspace} on Ostrel to make and present slide decks together. The invitation is for ${to} and good for 14 days.`,
    button: "Join the workspace",
    link,
  });
}
