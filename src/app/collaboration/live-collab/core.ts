/** At first "left-call"; "unavailable": switched off in the configuration; "not-found": 403 and 404. */
export type CallState =
  "joining" | "joined" | "leaving" | "left-call" | "error" | "unsupported" | "not-found" | "unavailable";

export type LiveStatus = "live" | "not-live";

/** In the order of the lines that carry them. */
export const media = ["audio", "video", "screen"] as const;
export type Medium = (typeof media)[number];
export type DeviceKind = Exclude<Medium, "screen">;

/** Absent: off. */
export type Tracks = { readonly [Kind in Medium]?: MediaStreamTrack };

/** What comes from a window in the call. */
export interface CallMedia extends Tracks {
  readonly speaking: boolean;
  /** Of this window's own: switched on, and still being opened. */
  readonly opening?: ReadonlyMap<Medium, unknown>;
}

/** Handed to the call, which stops them when it ends. */
export interface LocalTracks {
  readonly audioTrack?: MediaStreamTrack;
  readonly videoTrack?: MediaStreamTrack;
}

/** Why a call couldn't be joined, or has ended. */
export type CallFailure = "full" | "access" | "connection" | "unsupported";
