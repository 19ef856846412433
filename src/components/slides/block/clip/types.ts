import type { ClipEntity, ClipVideoKey } from "model/types";
import type { RefObject } from "views";

/** A recording that the studio or the editor plays. */
export interface ClipPlayback {
  readonly clip: Pick<ClipEntity, "id" | "segments">;
  /** camera */
  readonly videoKey?: ClipVideoKey;
  /** Local or streamed. */
  readonly src: string;
  /** Absent: not started. */
  readonly status?: "playing" | "paused";
  /** ms; where to jump, absent: nowhere */
  readonly seekTo?: number;
  /** 1 */
  readonly playbackRate?: number;
  readonly onPlay?: () => void;
  readonly onPause?: () => void;
  /** ms */
  readonly onTimeUpdate?: (time: number) => void;
  readonly onEnded?: () => void;
  readonly hideOverlay?: boolean;
}

/** The clip that leads through a presentation; the player drives its video element. */
export interface PlayerClip {
  readonly videoRef: RefObject<HTMLVideoElement>;
  readonly paused: boolean;
  /** Shows the poster while paused. */
  readonly atStart: boolean;
  /** Without a button over the video. */
  readonly chromeless: boolean;
  readonly onTogglePause: () => void;
}
