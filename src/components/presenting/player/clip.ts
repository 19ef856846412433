import type { PlayerState } from "components/presenting/player/types";
import { listen } from "headless/listen";
import { useElementEffect, useEventCallback } from "headless/refs";
import { play } from "lib/media/dom";
import { clamp } from "lib/number";
import { SECOND } from "lib/time";
import { useCallback, useEffect, useRef, useState } from "react";

/** A recording that is so near to a slide's start, in ms, has flowed into it and goes on without a jump. */
const FLOW_MS = 500;

type Inputs = Pick<
  PlayerState,
  "slideId" | "segment" | "paused" | "playbackRate" | "onPausedChange" | "onTimeUpdate" | "next"
> & { readonly staysAtEnd: boolean };

const timeOf = (video: HTMLVideoElement) => Math.round(video.currentTime * SECOND);

/** Drives the video of the slide's clip, and moves on when the slide's part of it is over. */
export function useClipAutoNavigation(inputs: Inputs) {
  const { slideId, segment, paused, playbackRate, staysAtEnd, next, onPausedChange, onTimeUpdate } = inputs;
  const { start, duration } = segment ?? { start: 0, duration: 0 };
  const videoRef = useRef<HTMLVideoElement>(null);
  const [position, setPosition] = useState({ slideId, elapsed: 0 });
  if (position.slideId !== slideId) setPosition({ slideId, elapsed: 0 });
  const elapsed = position.slideId === slideId ? position.elapsed : 0;
  const setElapsed = (ms: number) => setPosition({ slideId, elapsed: clamp(ms, 0, duration) });

  const seek = useEventCallback((ms: number) => {
    setElapsed(ms);
    if (videoRef.current) videoRef.current.currentTime = (start + clamp(ms, 0, duration)) / SECOND;
  });

  /** Brings the element to where the player is. */
  const align = useEventCallback(() => {
    const video = videoRef.current;
    if (!video) return;
    // Loading a source sets the rate back to the default one.
    Object.assign(video, { playbackRate, defaultPlaybackRate: playbackRate });
    if (paused) video.pause();
    if (video.readyState === video.HAVE_NOTHING) return;
    if (!paused && duration > 0 && elapsed >= duration) seek(0);
    else if (Math.abs(timeOf(video) - start - elapsed) > FLOW_MS) seek(elapsed);
    if (!paused) play(video);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: `align` reads them
  useEffect(() => align(), [align, slideId, start, paused, playbackRate]);

  const onTime = useEventCallback((video: HTMLVideoElement) => {
    if (video.seeking || !segment) return;
    const time = timeOf(video);
    const { hidden, activeElement } = video.ownerDocument;
    setElapsed(time - start);
    onTimeUpdate?.(time);
    if (paused) return;
    const atEnd = time >= start + duration || video.ended;
    const typing = Boolean(activeElement?.closest('[contenteditable="true"]'));
    if (atEnd) setElapsed(duration);
    if (hidden || (atEnd && (typing || staysAtEnd))) onPausedChange(true);
    else if (atEnd) next("clip-auto-nav");
  });

  useElementEffect(
    videoRef,
    useCallback(
      (video: HTMLVideoElement) => {
        align();
        const report = () => onTime(video);
        // The last "timeupdate" has moved on already, and "ended" must not do so a second time.
        return listen(video, { loadedmetadata: align, timeupdate: report, ended: () => video.ended && report() });
      },
      [align, onTime],
    ),
  );

  return { videoRef, elapsed, seek };
}
