/*
 * Shows the stored mails as a page or as JSON to requests from the backend's own machine. Both
 * routes get their mails through mailsFor, which throws its refusal before the database is read.
 */
import type { Mail } from "api/mail";
import type { Backend } from "backend/context";
import { isFromThisMachine, jsonReply, type Reply, type Route, type WebRequest } from "backend/http/route";
import { sentMails } from "backend/mail/outbox";
import { html, Markup } from "backend/pages/html";
import { articleReply } from "backend/pages/layout";
import { forbidden } from "backend/refusal";
import { formatDate } from "lib/time";

/** Whoever reads the outbox can take over any account. A proxy on this machine keeps the public name in `Host`. */
function mailsFor(backend: Backend, request: WebRequest): readonly Mail[] {
  // Without a public address URL.parse("") gives null, so a request that has a Host header doesn't
  // match and the machine test below decides alone. One without the header then compares undefined
  // with undefined and is refused.
  const isPublicName = request.incoming.headers.host === URL.parse(backend.options.publicAddresses?.app ?? "")?.host;
  if (isPublicName || !isFromThisMachine(request)) {
    throw forbidden("The outbox is only shown on the machine that the backend runs on.");
  }
  return sentMails(backend);
}

function outboxPage(mails: readonly Mail[]): Reply {
  // The stored html is markup already, so it is wrapped in Markup, while address and subject are
  // plain strings and go in as such.
  const entries = mails.map(
    (mail) => html`<article class="mail">
      <p class="mail-head"><span>To ${mail.to}</span><span>${formatDate(mail.sentAt, "date-time")}</span></p>
      <h2>${mail.subject}</h2>
      ${new Markup(mail.html)}
    </article>`,
  );
  const lead = mails.length > 0 ? "Ostrel sends no mail. What it would send is here, newest first." : "No mail yet.";
  return articleReply("Outbox", html`<p class="lead">${lead}</p>${entries}`);
}

export const outboxRoutes: readonly Route[] = [
  { method: "GET", path: "/outbox", handle: (backend, request) => outboxPage(mailsFor(backend, request)) },
  { method: "GET", path: "/outbox.json", handle: (backend, request) => jsonReply(mailsFor(backend, request)) },
];
