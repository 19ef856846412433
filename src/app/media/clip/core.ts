import { sum } from "lib/number";
import type { ClipEntity, ResolvedSlide, SlideId } from "model/types";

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
