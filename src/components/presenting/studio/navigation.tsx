import type { PresenterModule, PresenterView } from "app/presenting/speaker-view/core";
import { useKeptIndex, useSlideIds } from "components/presenting/kept-slide";
import type { DocumentId, ResolvedSlide, SlideId } from "model/types";
import { createContext, useContext, useState } from "react";

/** Where a presenter is in the deck. Number and count of slides come from the document as it is now. */
export interface NavigationState {
  readonly slideId?: SlideId;
  readonly index: number;
  /** Since the view opened. */
  readonly visited: ReadonlySet<SlideId>;
}

/** Starts on that slide, else on the first, and goes there whenever `given` changes. */
export function useNavigation(
  slides: readonly ResolvedSlide[],
  given: SlideId | undefined,
): readonly [NavigationState, move: (slideId: SlideId) => void] {
  const [state, setState] = useState({ given, own: given, visited: new Set<SlideId>() });
  const own = given !== state.given ? given : state.own;
  const index = useKeptIndex(useSlideIds(slides), own);
  const slideId = slides[index]?.id;
  if (slideId && (given !== state.given || slideId !== state.own || !state.visited.has(slideId))) {
    setState({ given, own: slideId, visited: new Set(state.visited).add(slideId) });
  }
  return [{ slideId, index, visited: state.visited }, (next) => setState((before) => ({ ...before, own: next }))];
}

/** What the presenter's modules read, whichever view they stand in. */
export interface Presenter {
  readonly view: PresenterView;
  readonly documentId?: DocumentId;
  /** Without skipped ones. */
  readonly slides: readonly ResolvedSlide[];
  readonly slide: ResolvedSlide;
  readonly index: number;
  readonly modules: ReadonlySet<PresenterModule>;
  /** From links, thumbnails and the typed number too. */
  readonly goToSlide: (slideId: SlideId, source?: string) => void;
}

export const PresenterProvider = createContext<Presenter | undefined>(undefined);

export function usePresenter(): Presenter {
  const presenter = useContext(PresenterProvider);
  if (!presenter) throw new Error("A presenter's module must stand inside a PresenterProvider.");
  return presenter;
}
