/** At first "left-call"; "unavailable": switched off in the configuration; "not-found": 403 and 404. */
export type CallState =
  "joining" | "joined" | "leaving" | "left-call" | "error" | "unsupported" | "not-found" | "unavailable";

export type LiveStatus = "live" | "not-live";

/** What comes from a window in the call; absent: off. */
export interface CallMedia {
  readonly audio?: MediaStreamTrack;
  readonly video?: MediaStreamTrack;
  readonly screen?: MediaStreamTrack;
  readonly speaking: boolean;
}

/** Handed to the call, which stops them when it ends. */
export interface LocalTracks {
  readonly audioTrack?: MediaStreamTrack;
  readonly videoTrack?: MediaStreamTrack;
}
