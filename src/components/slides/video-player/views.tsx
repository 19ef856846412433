/*
 * Renders a video element and keeps a module-wide register of the mounted ones, so that controls
 * elsewhere can play, pause or seek by id without holding a ref. Effects tie the element to its
 * props: one attaches the source, one keeps its entry in the register, and others start, pause or
 * load it as autoplay and active change. What the element does comes back to the owner through the
 * event callbacks.
 */
import { withFreshToken } from "app/slides/media/sources";
import { attachStream, play } from "lib/media/dom";
import { isPhone } from "lib/navigator";
import type { BlockId } from "model/types";
import { useEffect, useRef } from "react";
import type { View } from "views";

/** A video may show in several places at once, the speaker view's window among them. */
const mounted = new Map<HTMLVideoElement, { readonly videoId: BlockId; readonly active: boolean }>();

/**
 * Copies the map into an array before filtering. An id that is not mounted gives an empty list, so
 * the functions below then do nothing.
 */
const elementsOf = (videoId: BlockId) => [...mounted].filter(([, entry]) => entry.videoId === videoId);

/** Only a person can start a video that is to stand still. */
export function playVideo(videoId: BlockId, options?: { readonly userInitiated?: boolean }): void {
  // Without userInitiated, copies mounted with active false are passed over while the others with
  // the same id start.
  for (const [video, { active }] of elementsOf(videoId)) if (active || options?.userInitiated) play(video);
}

export function pauseVideo(videoId: BlockId): void {
  for (const [video] of elementsOf(videoId)) video.pause();
}

/** Seconds. */
export function seekVideo(videoId: BlockId, position: number): void {
  // All copies move together. Nothing is limited here, so callers keep the position within the
  // duration.
  for (const [video] of elementsOf(videoId)) video.currentTime = position;
}

interface Props {
  /** Names it for the three functions above: a block's id, or an asset's. */
  readonly videoId: BlockId;
  readonly src: string;
  readonly poster?: string;
  readonly autoplay?: boolean;
  readonly muted?: boolean;
  readonly loop?: boolean;
  /** Absent: true */
  readonly active?: boolean;
  readonly width?: number;
  readonly height?: number;
  readonly onPlay?: () => void;
  readonly onPause?: () => void;
  readonly onEnded?: () => void;
  readonly onError?: () => void;
  readonly onCanPlayThrough?: () => void;
  /** Seconds. */
  readonly onTimeUpdate?: (position: number) => void;
  readonly onDurationChange?: (duration: number) => void;
}

export const Html5Video: View<Props> = (props) => {
  // What is left in element goes onto the video tag untouched, so a new prop that is no video
  // attribute has to be taken out here.
  const { videoId, src, poster, autoplay = false, active = true, onTimeUpdate, onDurationChange, ...element } = props;
  const ref = useRef<HTMLVideoElement>(null);

  // Becoming active again does not resume playing; that takes a call of playVideo or a change of
  // autoplay.
  useEffect(() => {
    if (!active) ref.current?.pause();
  }, [active]);

  // What attachStream returns is the effect's cleanup, run before another src is attached and on
  // unmount.
  useEffect(() => (ref.current ? attachStream(ref.current, src, withFreshToken) : undefined), [src]);

  useEffect(() => {
    const video = ref.current;
    if (!video) return;
    // The element is the key, so it has one entry at a time; a change of active replaces the entry
    // and leaves the element mounted.
    mounted.set(video, { videoId, active });
    return () => void mounted.delete(video);
  }, [videoId, active]);

  useEffect(() => {
    const video = ref.current;
    // Before enough data has come there is nothing to start or stop, and the autoPlay attribute
    // decides once it has loaded.
    if (!video || video.readyState < video.HAVE_FUTURE_DATA) return;
    if (autoplay) play(video);
    else video.pause();
  }, [autoplay]);

  // Phones ignore `preload`.
  useEffect(() => {
    const video = ref.current;
    if (
      isPhone() &&
      active &&
      video?.src &&
      !video.src.startsWith("blob:") &&
      video.readyState < video.HAVE_FUTURE_DATA
    )
      video.load();
  }, [active]);

  // The duration is NaN before the metadata and Infinity for an endless stream; both are reported
  // as 0.
  return (
    <video
      {...element}
      ref={ref}
      playsInline
      preload="auto"
      autoPlay={autoplay}
      poster={autoplay ? undefined : poster}
      onTimeUpdate={(event) => onTimeUpdate?.(event.currentTarget.currentTime)}
      onDurationChange={({ currentTarget: { duration } }) =>
        onDurationChange?.(Number.isFinite(duration) ? duration : 0)
      }
    />
  );
};
