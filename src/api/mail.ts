import type { Time } from "api/ids";

/** The outbox stands in for a mail server: GET "/outbox" shows it, GET "/outbox.json" gives it, both only to the machine the backend runs on. */
export interface Mail {
  readonly id: string;
  readonly to: string;
  readonly kind: MailKind;
  readonly subject: string;
  readonly html: string;
  /** What the mail's button opens. */
  readonly link: string;
  readonly sentAt: Time;
}

export type MailKind =
  | "verify-email"
  | "reset-password"
  | "workspace-invitation"
  | "document-share"
  | "comment"
  | "slide-assignment"
  | "slack-message";
