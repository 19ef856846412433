// What keys, buttons and links do to the slide that shows.
import { clipSlideIds } from "app/media/clip/core";
import {
  currentClip,
  heldTake,
  isIdle,
  type Studio,
  type StudioState,
  screenOf,
  studioSlides,
} from "components/media/clip/studio";
import { track } from "components/presenting/page";
import type { SlideId } from "model/types";

/** A new take for a slide that has a recording stays on that slide until it begins. */
export function isBlocked(state: StudioState): boolean {
  if (screenOf(state) !== "recorder" || state.status === "started") return false;
  return state.status !== "init" || currentClip(state.slideId) !== undefined;
}

/** In a review only the take's; while recording only ahead. */
export function neighbour(state: StudioState, step: 1 | -1): SlideId | undefined {
  if (isBlocked(state) || (step < 0 && state.recording)) return undefined;
  const all = studioSlides().map(({ id }) => id);
  const take = heldTake(state.underReview);
  const ids = take ? clipSlideIds(take).filter((id) => all.includes(id)) : all;
  return ids[ids.indexOf(state.slideId ?? "") + step];
}

/** Whatever brings it: a running take notes the time, and otherwise the slide decides between playing and recording. */
export function showSlide(studio: Studio, slideId: SlideId): void {
  const state = studio.get();
  const { recording, underReview } = state;
  if (slideId === state.slideId) return;
  const mode = currentClip(slideId) ? "show" : "new";
  studio.change({
    slideId,
    highlight: undefined,
    ...(recording && {
      recording: { ...recording, segments: [...recording.segments, { slideId, time: recording.ticker.elapsed() }] },
    }),
    ...(isIdle(state) && !underReview && { mode, playing: state.playing && mode === "show" }),
  });
}

export function goToSlide(studio: Studio, slideId: SlideId | undefined, trigger = "link"): void {
  if (!slideId || isBlocked(studio.get()) || !studioSlides().some(({ id }) => id === slideId)) return;
  showSlide(studio, slideId);
  track("studio/slide-viewed", { slideId, trigger, screen: screenOf(studio.get()) });
}

export const goToNextSlide = (studio: Studio, via: string): void => goToSlide(studio, neighbour(studio.get(), 1), via);

export const goToPreviousSlide = (studio: Studio, via: string): void =>
  goToSlide(studio, neighbour(studio.get(), -1), via);

export const newTake = (studio: Studio): void => studio.change({ mode: "new", playing: false });

/** Back from recording to the slide's clip. */
export const showClip = (studio: Studio): void => studio.change({ mode: "show", playing: false });
