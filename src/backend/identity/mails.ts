/*
 * Writes the two mails of the sign-in pages, one to verify an address and one to choose a
 * password. Each call issues a fresh grant and puts its secret into the link. The address to
 * return to stays in the stored grant, so the link doesn't show it and can't be edited to lead
 * elsewhere.
 */
import type { Backend } from "backend/context";
import type { Account } from "backend/identity/accounts";
import { issueGrant } from "backend/identity/grants";
import { issuer } from "backend/identity/tokens";
import { sendMail } from "backend/mail/outbox";

export function mailVerification(backend: Backend, { sub, email }: Account, returnTo: string): void {
  sendMail(backend, {
    to: email,
    kind: "verify-email",
    subject: "Verify your address for Ostrel",
    text: "One click, and your account is ready. If you didn't sign up for Ostrel, leave this mail alone.",
    button: "Verify my address",
    link: `${issuer(backend)}/verify/${issueGrant(backend, "verification", { sub, returnTo })}`,
  });
}

/**
 * `reason` opens the text and should be a whole sentence. The hour named here is the lifetime of
 * the `reset` grant, so the two change together.
 */
export function mailReset(backend: Backend, { sub, email }: Account, returnTo: string, reason: string): void {
  sendMail(backend, {
    to: email,
    kind: "reset-password",
    subject: "Choose a new password for Ostrel",
    text: `${reason} The link is good for an hour. If that wasn't you, leave this mail alone: your password stays.`,
    button: "Choose a new password",
    link: `${issuer(backend)}/new-password/${issueGrant(backend, "reset", { sub, returnTo })}`,
  });
}
