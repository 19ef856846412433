import type { ClientId } from "api/ids";

/** Signalling of a live call over the socket at the room's `url`; the media go from window to window. Stands in for the call service. */
export type CallRequest =
  | { type: "join"; token: string }
  | { type: "signal"; to: ClientId; signal: CallSignal }
  | { type: "media"; audio: boolean; video: boolean; screen: boolean }
  | { type: "leave" };

export type CallMessage =
  | { type: "participants"; participants: readonly CallParticipant[] }
  | { type: "signal"; from: ClientId; signal: CallSignal }
  | { type: "error"; reason: "token" | "full" };

export type CallSignal = { description: RTCSessionDescriptionInit } | { candidate: RTCIceCandidateInit };

export interface CallParticipant {
  readonly clientId: ClientId;
  readonly audio: boolean;
  readonly video: boolean;
  readonly screen: boolean;
}
