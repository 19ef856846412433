/**
 * Folds the events of a video element and of its seek bar into one state, from which the player
 * and its controls are drawn. `nextPlayerState` changes nothing in place: it returns a new object,
 * or the old one for a time report during a seek. A seek has to be reported as started before the
 * video is paused for it.
 */
export interface PlayerState {
  /** Seconds, as is the position. */
  readonly duration: number;
  readonly position: number;
  readonly failed: boolean;
  readonly ready: boolean;
  readonly playing: boolean;
  /** When a seek began. */
  readonly wasPlaying: boolean;
  readonly seeking: boolean;
  readonly showPlayButton: boolean;
}

export const initialPlayerState: PlayerState = {
  duration: 0,
  position: 0,
  failed: false,
  ready: false,
  playing: false,
  wasPlaying: false,
  seeking: false,
  showPlayButton: true,
};

export type PlayerEvent =
  | readonly [kind: "error" | "pause" | "play" | "ended" | "ready" | "seek-start" | "seek-end"]
  | readonly [kind: "time" | "duration" | "seek", seconds: number];

export function nextPlayerState(state: PlayerState, [kind, seconds = 0]: PlayerEvent): PlayerState {
  switch (kind) {
    case "error":
      return { ...state, failed: true, playing: false };
    case "pause":
      // The pause that a seek causes finds `wasPlaying` set, so the play button stays hidden even
      // at position 0.
      return { ...state, playing: false, showPlayButton: !state.wasPlaying && state.position === 0 };
    case "play":
      return { ...state, showPlayButton: false, playing: true, wasPlaying: false };
    case "ended":
      return { ...state, showPlayButton: true, playing: false };
    case "ready":
      return { ...state, failed: false, ready: true };
    case "time":
      // While the user drags, the element's own time reports would pull the position back.
      return state.seeking ? state : { ...state, position: seconds };
    case "duration":
      return { ...state, duration: seconds };
    case "seek-start":
      return { ...state, wasPlaying: state.playing, seeking: true };
    case "seek":
      return { ...state, position: seconds };
    case "seek-end":
      return { ...state, seeking: false };
  }
}
