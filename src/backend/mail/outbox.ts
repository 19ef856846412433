import { randomUUID } from "node:crypto";
import type { Mail } from "api/mail";
import type { Backend } from "backend/context";
import { html } from "backend/pages/html";

export interface OutgoingMail extends Pick<Mail, "to" | "kind" | "subject" | "link"> {
  /** Plain text. */
  readonly text: string;
  /** The label of the button that opens the link. */
  readonly button: string;
}

/** The outbox stands in for a mail server. A mail is written with its cause, so neither exists without the other. */
export function sendMail({ db }: Backend, { to, kind, subject, link, text, button }: OutgoingMail): void {
  const body = html`<p>${text}</p><p><a class="button action" href="${link}">${button}</a></p>`;
  db.insert("mails", { id: randomUUID(), recipient: to, kind, subject, html: body.text, link, sentAt: Date.now() });
}

/** Newest first. */
export function sentMails({ db }: Backend): readonly Mail[] {
  return db.all<Mail>(`SELECT id, recipient AS "to", kind, subject, html, link, sentAt FROM mails ORDER BY rowid DESC`);
}
