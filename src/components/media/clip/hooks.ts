/*
 * Hooks that give components the clips of the slide that shows. Stored clips come from the store
 * and unsaved takes from heldTakes, which lives outside React and so needs its own subscription.
 */
import { clipSegment } from "app/media/clip/core";
import { heldTakes } from "app/media/clip/takes";
import { type Clip, currentClip, heldTake, useStudioState } from "components/media/clip/studio";
import { usePresenter } from "components/presenting/studio/navigation";
import { useSyncExternalStore } from "react";
import { useSub } from "store/views";

const useHeldTakes = () => useSyncExternalStore(heldTakes.watch, heldTakes.get);

/** Of the slide that shows. */
export function useCurrentClip(): Clip | undefined {
  // The result is unused, but the subscription renders the component again when held takes change,
  // so that currentClip is looked up anew.
  useHeldTakes();
  return currentClip(usePresenter().slide.id);
}

/** The take under review, else the slide's clip. */
export function usePlayedClip(): Clip | undefined {
  const current = useCurrentClip();
  return heldTake(useStudioState((state) => state.underReview)) ?? current;
}

/** All that the slide could show, newest first. */
export function useSlideClips(): readonly Clip[] {
  const slideId = usePresenter().slide.id;
  const stored = useSub("clip/slide-clips", slideId);
  // Takes without slideIds are skipped, and so are those already stored under the same id, which
  // would otherwise appear twice.
  const coming = useHeldTakes()
    .filter(({ take, slideIds }) => slideIds && clipSegment(take, slideId) && !stored.some(({ id }) => id === take.id))
    .map(({ take }) => take);
  return [...stored, ...coming].sort((a, b) => b.createdAt - a.createdAt);
}
