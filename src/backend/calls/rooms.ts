// Who is in which call. It lives in memory: after a restart the windows join again.
import { type CallMessage, type CallParticipant, type CallRefusal, type CallSignal, MAX_CALLERS } from "api/calls";
import type { ClientId } from "api/ids";
import { mayCall, type Ticket } from "backend/calls/tickets";
import { type Backend, perBackend } from "backend/context";
import type { DocumentId } from "model/types";

export interface Caller extends Ticket {
  media: Omit<CallParticipant, "clientId">;
  send(message: CallMessage): void;
  /** Says why, and hangs up. */
  refuse(reason: CallRefusal): void;
}

const callersOf = perBackend(() => new Set<Caller>());

const roomOf = (backend: Backend, documentId: DocumentId) =>
  [...callersOf(backend)].filter((caller) => caller.documentId === documentId);

/** In the order of their coming. */
export function participantsOf(backend: Backend, documentId: DocumentId): CallMessage {
  const participants = roomOf(backend, documentId).map(({ clientId, media }) => ({ clientId, ...media }));
  return { type: "participants", participants };
}

export function announce(backend: Backend, documentId: DocumentId): void {
  const message = participantsOf(backend, documentId);
  for (const caller of roomOf(backend, documentId)) caller.send(message);
}

function refusalFor(backend: Backend, caller: Caller): CallRefusal | undefined {
  const room = roomOf(backend, caller.documentId);
  const earlier = room.find(({ clientId }) => clientId === caller.clientId);
  if (!mayCall(backend, caller)) return "access";
  if (earlier) return earlier.userId === caller.userId ? undefined : "token";
  return room.length < MAX_CALLERS ? undefined : "full";
}

/** A window that comes again takes the place of its old connection, which may not have been found dead yet. */
export function enter(backend: Backend, caller: Caller): void {
  const refusal = refusalFor(backend, caller);
  if (refusal) {
    caller.refuse(refusal);
    return;
  }
  const earlier = roomOf(backend, caller.documentId).find(({ clientId }) => clientId === caller.clientId);
  if (earlier) expel(backend, earlier, "token");
  callersOf(backend).add(caller);
  announce(backend, caller.documentId);
}

export function leave(backend: Backend, caller: Caller): void {
  if (callersOf(backend).delete(caller)) announce(backend, caller.documentId);
}

function expel(backend: Backend, caller: Caller, reason: CallRefusal): void {
  leave(backend, caller);
  caller.refuse(reason);
}

export function passOn(backend: Backend, from: Caller, to: ClientId, signal: CallSignal): void {
  if (!callersOf(backend).has(from)) return;
  const receiver = roomOf(backend, from.documentId).find(({ clientId }) => clientId === to);
  receiver?.send({ type: "signal", from: from.clientId, signal });
}

/** The others drop their lines to whoever is no longer listed, so it needs no good will of the one who goes. */
export function reviewCallers(backend: Backend, isConcerned: (caller: Ticket) => boolean): void {
  for (const caller of [...callersOf(backend)]) {
    if (isConcerned(caller) && !mayCall(backend, caller)) expel(backend, caller, "access");
  }
}
