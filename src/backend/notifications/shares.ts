/*
 * Tells people that they have been invited to a document or a workspace, and takes a workspace
 * invitation back once it is closed. Recipients are known by their email address, which may not
 * belong to an account. A shared document goes through notify and is also mailed from here, while
 * a workspace invitation is stored directly under an id derived from the invitation, by which it
 * is later replaced or deleted.
 */
import type { Backend } from "backend/context";
import { type Actor, type DocumentRow, direntOf } from "backend/documents/documents";
import type { Happenings } from "backend/happenings";
import { sendMail } from "backend/mail/outbox";
import { deliver, headline, notify } from "backend/notifications/notify";
import { isOn } from "backend/notifications/preferences";
import { derivedId } from "backend/objects/ids";
import { deleteObject } from "backend/objects/store";
import { getPerson, personByEmail } from "backend/people/people";
import type { Sharing } from "backend/share-links/changes";
import { getWorkspace } from "backend/workspaces/workspaces";

/** Somebody without an account has no preferences yet, and only the mail to go by. */
export function notifyOfShare(
  backend: Backend,
  document: DocumentRow,
  { email, privilege, slideId }: Sharing,
  token: string,
  by: Actor,
): void {
  const userId = personByEmail(backend, email)?.userId;
  // Does nothing without an account. With one, notify still requires the person to be an insider
  // of the document, so the mail below may be all they get.
  notify(backend, { document, by, slideId }, [{ userId, kind: "document-share" }]);
  // Only the link in the mail lets into the workspace.
  if (privilege !== "member" && userId !== undefined && !isOn(backend, userId, "allowsShareEmails")) return;
  const { text } = headline("document-share", by.person, direntOf(backend, document).name);
  sendMail(backend, {
    to: email,
    kind: "document-share",
    subject: text,
    text: `${text}, a presentation in Ostrel.`,
    link: `${backend.addresses.app}/app/share/join/${token}`,
    button: "Open the presentation",
  });
}

/** One that is sent again takes the place of the first, whose token is dead. */
export function notifyOfInvitation(backend: Backend, invitation: Happenings["invitation-sent"]): void {
  const { invitationId, token, link, email, inviter, documentId } = invitation;
  const userId = personByEmail(backend, email)?.userId;
  // Without an account there is no keyspace to put a notification in.
  if (userId === undefined) return;
  const { workspaceId, name } = getWorkspace(backend, inviter.workspaceId);
  const { title, actor } = headline("workspace-invite", getPerson(backend, inviter.userId), name);
  const customAttributes = {
    type: "workspace-invite",
    document: { workspaceId, documentId },
    actor,
    invitationId,
    invitationToken: token,
  } as const;
  // Goes straight to deliver, so the checks of rights, the Slack message and the mail in notify
  // don't apply to it.
  const notification = { sentAt: Date.now(), title, content: "", actionUrl: link, customAttributes };
  // The same invitation always yields the same id, so sending it again overwrites the
  // notification, and withdrawInvitation finds it without a search.
  deliver(backend, userId, notification, derivedId("notification", invitationId));
}

/** It would lead nowhere. */
export function withdrawInvitation(backend: Backend, { invitationId, email }: Happenings["invitation-closed"]): void {
  // Looks the person up by address again, so this reaches the notification only while the address
  // leads to the same account.
  const userId = personByEmail(backend, email)?.userId;
  if (userId !== undefined) deleteObject(backend, ["user-vspace", userId], derivedId("notification", invitationId));
}
