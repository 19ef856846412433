// What lets a window into a call: signed by us, for one presentation, and good for the moment of joining.
import type { ClientId } from "api/ids";
import type { Backend } from "backend/context";
import { rightsOn } from "backend/realtime/channels";
import { isSameSecret, sign } from "backend/secrets";
import { MINUTE } from "lib/time";
import type { DocumentId, UserId } from "model/types";

const goodFor = MINUTE;

export interface Ticket {
  readonly documentId: DocumentId;
  readonly userId: UserId;
  readonly clientId: ClientId;
}

/** Whoever may see who is at work may talk to them. */
export function mayCall(backend: Backend, { documentId, userId }: Ticket): boolean {
  return rightsOn(backend, ["presence-manager", "document", documentId], userId) !== undefined;
}

export function writeTicket(backend: Backend, ticket: Ticket): string {
  const text = Buffer.from(JSON.stringify({ ...ticket, until: Date.now() + goodFor })).toString("base64url");
  return `${text}.${sign(backend, "call", text)}`;
}

/** Nothing for one that is forged or too old. */
export function readTicket(backend: Backend, token: string): Ticket | undefined {
  const [text = "", signature = ""] = token.split(".");
  if (!isSameSecret(signature, sign(backend, "call", text))) return undefined;
  const { until, ...ticket } = JSON.parse(Buffer.from(text, "base64url").toString());
  return until > Date.now() ? ticket : undefined;
}
