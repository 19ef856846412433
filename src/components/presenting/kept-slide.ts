import { keptIndex } from "app/presenting/core";
import type { SlideId } from "model/types";
import { useLayoutEffect, useMemo, useState } from "react";
import { dispatchSync } from "store/events";
import { useSub } from "store/views";

export function useSlideIds(slides: readonly { readonly id: SlideId }[]): readonly SlideId[] {
  return useMemo(() => slides.map(({ id }) => id), [slides]);
}

/** Where the slide stands in a deck that may change; a deleted one gives way to its neighbour. */
export function useKeptIndex(slideIds: readonly SlideId[], slideId: SlideId | undefined): number {
  const [lastIndex, setLastIndex] = useState(0);
  const index = keptIndex(slideIds, slideId, lastIndex);
  if (index !== lastIndex) setLastIndex(index);
  return index;
}

/** The open document's slides and the one to show. When that is not the one asked for, the address follows. */
export function useShownSlide() {
  const slides = useSub("presenting/slides");
  const current = useSub("editor/current-slide-id");
  const index = useKeptIndex(useSub("viewer/slides"), useSub("presenting/shown-slide-id"));
  const slideId = slides[index]?.id;
  useLayoutEffect(() => {
    if (slideId && slideId !== current) dispatchSync(["viewer/go-to-slide", slideId]);
  }, [slideId, current]);
  useLayoutEffect(() => dispatchSync(["viewer/slide-shown", slideId]), [slideId]);
  useLayoutEffect(() => () => dispatchSync(["viewer/slide-shown"]), []);
  return { slides, index, slideId };
}
