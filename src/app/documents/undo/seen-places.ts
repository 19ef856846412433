// Where things lay before colleagues put them elsewhere here: a text that undo brings back finds its place by them.
import { blocksById, blocksIn, type SlideChild } from "app/editor/operations/edit";
import { isEqual } from "lib/equal";
import type { EntityId, ResolvedSlide } from "model/types";

const MOST_SEEN = 50;
/** The latest last. */
export const seenSlides: ResolvedSlide[] = [];

/** What a colleague has put elsewhere, or what has moved with their words. */
const displaced = new Set<EntityId>();

export function rememberPlaces(before: ResolvedSlide, after: ResolvedSlide): void {
  const olds = blocksById(before.children);
  const moved = blocksIn(after.children).filter(({ id, frame }) => !isEqual(olds[id]?.frame, frame));
  for (const { id } of moved) displaced.add(id);
  if (moved.length > 0) seenSlides.push(before);
  if (seenSlides.length > MOST_SEEN) seenSlides.shift();
}

export const isDisplaced = (child: SlideChild): boolean => blocksIn([child]).some(({ id }) => displaced.has(id));
