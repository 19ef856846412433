import type { ClientId } from "api/ids";

/** Every window sends to each of the others, which a line can bear only for a few. */
export const MAX_CALLERS = 8;
/** The participants are told at least so often. */
export const CALL_HEARTBEAT_MS = 4000;

/** Signalling of a live call over the socket at the room's `url`; the media go from window to window. Stands in for the call service. */
export type CallRequest =
  | { type: "join"; token: string }
  | { type: "signal"; to: ClientId; signal: CallSignal }
  | { type: "media"; audio: boolean; video: boolean; screen: boolean }
  | { type: "leave" };

export type CallMessage =
  | { type: "participants"; participants: readonly CallParticipant[] }
  | { type: "signal"; from: ClientId; signal: CallSignal }
  | { type: "error"; reason: CallRefusal };

/** "access": the right to the presentation is missing, or has gone. */
export type CallRefusal = "token" | "full" | "access";

export type CallSignal = { description: RTCSessionDescriptionInit } | { candidate: RTCIceCandidateInit };

export interface CallParticipant {
  readonly clientId: ClientId;
  readonly audio: boolean;
  readonly video: boolean;
  readonly screen: boolean;
}
