// No message leaves the machine: what Slack would get lies in the outbox.
import type { Backend } from "backend/context";
import { connect, credentialOf } from "backend/integrations/connections";
import { type OutgoingMail, sendMail } from "backend/mail/outbox";
import { liveData, setObject } from "backend/objects/store";
import { displayName, getPerson } from "backend/people/people";
import { randomToken } from "backend/secrets";
import type { UserId } from "model/types";

const SWITCH = "slackNotifications";

/** People connect it to get their notifications there, so the switch comes on with it. */
export function connectSlack(backend: Backend, userId: UserId): void {
  connect(backend, { integration: "slack", ownerId: userId }, randomToken());
  setObject(backend, ["user-vspace", userId], "preference", SWITCH, { value: true });
}

export function sendToSlack(
  backend: Backend,
  userId: UserId,
  message: Pick<OutgoingMail, "subject" | "text" | "link">,
): void {
  if (liveData(backend, ["user-vspace", userId], "preference", SWITCH)?.value !== true) return;
  if (credentialOf(backend, { integration: "slack", ownerId: userId }) === undefined) return;
  const to = `${displayName(getPerson(backend, userId))} on Slack`;
  sendMail(backend, { ...message, to, kind: "slack-message", button: "Open in Ostrel" });
}
