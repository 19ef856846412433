import { stopFollowing } from "components/collaboration/presence/own-hand";
import { navigationKeys, useKeyboardShortcuts, useSwipeNavigation } from "components/presenting/player/hooks";
import { useWindow } from "headless/window";
import type { DocumentId, ResolvedSlide, SlideId } from "model/types";
import type { MouseEvent } from "react";
import { dispatchSync, type EventOf } from "store/events";

export interface ReaderProps {
  readonly documentId: DocumentId;
  readonly slides: readonly ResolvedSlide[];
  readonly index: number;
}

const INTERACTIVE = "a[href], button, input, video, iframe, [role=slider], .block.video";
/** Of the width; a click in it goes back. */
const LEFT_PART = 1 / 3;

type Step = EventOf<"viewer/next-slide"> | EventOf<"viewer/previous-slide"> | EventOf<"viewer/go-to-slide">;

function take(step: Step): void {
  stopFollowing();
  dispatchSync(step);
}

export const next = () => take(["viewer/next-slide"]);
export const previous = () => take(["viewer/previous-slide"]);
export const goToSlide = (slideId: SlideId) => take(["viewer/go-to-slide", slideId]);

/** Only the player can lead on from slide to slide with a recording. */
export const playClip = () =>
  dispatchSync(["presenting/start", { via: "click", source: "recording", playsClip: true }]);

export function pageByClick({ target, currentTarget, clientX }: MouseEvent): void {
  if ((target as Element).closest(INTERACTIVE)) return;
  const { left, width } = currentTarget.getBoundingClientRect();
  if (clientX < left + width * LEFT_PART) previous();
  else next();
}

/** A finger always turns the page, also past a video that waits. */
export function usePagingSwipes({ slides, index }: ReaderProps) {
  const turnBy = (step: number) => () => slides[index + step] && goToSlide(slides[index + step]?.id ?? "");
  return useSwipeNavigation({ next: turnBy(1), previous: turnBy(-1) });
}

/** Of a dialog, a menu or a question over the slides. */
const isCovered = ({ target }: KeyboardEvent) => Boolean((target as Element).closest("[role=dialog], [data-floating]"));
const shortcuts = { ...navigationKeys, next: [...navigationKeys.next, " "] };

export function usePagingKeys(slides: readonly ResolvedSlide[]): void {
  const goTo = (place: number) => () => goToSlide(slides.at(place)?.id ?? "");
  const actions = { next, previous, first: goTo(0), last: goTo(-1) };
  useKeyboardShortcuts(useWindow().document, shortcuts, (action) => actions[action](), { rests: isCovered });
}
