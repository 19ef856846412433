import { sum } from "lib/number";
import type { ClipEntity, ClipVideo, ResolvedSlide, SlideId } from "model/types";

export interface LocalVideo {
  readonly mediaKind: "local";
  readonly blob: Blob;
  /** ms */
  readonly duration: number;
}

/** A recording that isn't part of the presentation yet. */
export interface Take extends Omit<ClipEntity, "camera"> {
  readonly camera: LocalVideo | ClipVideo;
  readonly upload: {
    /** Of the last try after the first. */
    readonly retry?: number;
    /** Refused: it is tried again only when the person asks. */
    readonly failed?: boolean;
  };
}

/** In the order shown. */
export function clipSlideIds({ segments }: Pick<ClipEntity, "segments">): readonly SlideId[] {
  return [...new Set(segments.map(({ slideId }) => slideId))];
}

/** A slide's part of a recording, ms. */
export interface Segment {
  readonly start: number;
  readonly duration: number;
}

/** Nothing when the slide isn't in the recording. */
export function clipSegment({ segments }: Pick<ClipEntity, "segments">, slideId: SlideId): Segment | undefined {
  const index = segments.findIndex((segment) => segment.slideId === slideId);
  // The last entry only marks the end.
  const [start, end] = [segments[index]?.time, segments[index + 1]?.time];
  if (start === undefined || end === undefined || !Number.isFinite(end - start)) return undefined;
  return { start, duration: Math.max(0, end - start) };
}

/** Of the clip chosen for the slide. */
export function slideSegment({ id, clip }: Pick<ResolvedSlide, "id" | "clip">): Segment | undefined {
  return clip && clipSegment(clip, id);
}

/** Of all slides, or of those before one; ms. */
export function recordedTime(slides: readonly ResolvedSlide[], before?: SlideId): number {
  const end = slides.findIndex(({ id }) => id === before);
  return sum((end < 0 ? slides : slides.slice(0, end)).map((slide) => slideSegment(slide)?.duration ?? 0));
}
