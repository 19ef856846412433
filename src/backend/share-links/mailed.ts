import type { Backend } from "backend/context";
import { type DocumentRow, direntOf, getDocument } from "backend/documents/documents";
import { headline } from "backend/notifications/notify";
import { getPerson } from "backend/people/people";
import { hashToken } from "backend/secrets";
import { findLink, isOpen, type LinkRow } from "backend/share-links/links";
import { findEditor } from "backend/workspaces/members";
import { DAY } from "lib/time";

const tokenLifetime = 14 * DAY;

interface MailedLink {
  readonly link: LinkRow;
  readonly document: DocumentRow;
}

/** None once it was revoked or has expired, or its presentation is gone. */
export function mailedLink(backend: Backend, token: string): MailedLink | undefined {
  const link = findLink(backend, "tokenHash", hashToken(token));
  if (!link || !isOpen(link) || link.sentAt + tokenLifetime < Date.now()) return undefined;
  const document = getDocument(backend, link.documentId);
  return document.deletedAt === undefined ? { link, document } : undefined;
}

/** For whoever comes by the link of such a mail and has yet to sign in. */
export function shareGreetingFor(backend: Backend, token: string) {
  const mailed = mailedLink(backend, token);
  const sharer = mailed && findEditor(backend, mailed.link.createdBy);
  if (!sharer) return undefined;
  const { name } = direntOf(backend, mailed.document);
  const { text } = headline("document-share", getPerson(backend, sharer.userId), name);
  return { email: mailed.link.email, text: `${text}. Log in or create an account to open it.` };
}
