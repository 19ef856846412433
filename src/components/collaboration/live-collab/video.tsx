import { useLayoutEffect, useRef } from "react";
import type { RefObject, View } from "views";

/** The element plays that track, and lets go of it when it goes. */
export function useTrack<Player extends HTMLMediaElement>(track: MediaStreamTrack): RefObject<Player> {
  const ref = useRef<Player>(null);
  useLayoutEffect(() => {
    const player = ref.current;
    if (!player) return;
    player.srcObject = new MediaStream([track]);
    return () => {
      player.srcObject = null;
    };
  }, [track]);
  return ref;
}

/** `mirrored`: as people are used to seeing themselves. */
export const TrackVideo: View<{ track: MediaStreamTrack; mirrored?: boolean }> = ({ track, mirrored }) => (
  <video
    ref={useTrack<HTMLVideoElement>(track)}
    style={{ scale: mirrored ? "-1 1" : undefined }}
    autoPlay
    muted
    playsInline
  />
);
