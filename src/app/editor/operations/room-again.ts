// Undo gives a headline its longer words back, and the room that they had. If a colleague has brought up there what had
// made way for them, it makes way again.
import { makeRoom } from "app/editor/operations/below-texts";
import { sharesColumns } from "app/editor/operations/columns";
import { blocksIn, findPlaced, isText, type SlideChild, storedSlide, toStored } from "app/editor/operations/edit";
import { TINY } from "app/editor/operations/making-way";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { maxY, minY } from "lib/geometry";
import type { Entity, EntityId, Op, ResolvedSlide, TextBlock } from "model/types";

/** What a colleague has put elsewhere here, or what has moved with their words. */
const displaced = new Set<EntityId>();

export function rememberDisplaced(before: ResolvedSlide, after: ResolvedSlide): void {
  const olds = indexBy(blocksIn(before.children), ({ id }) => id);
  for (const { id, frame } of blocksIn(after.children)) if (!isEqual(olds[id]?.frame, frame)) displaced.add(id);
}

const isDisplaced = (child: SlideChild) => blocksIn([child]).some(({ id }) => displaced.has(id));

/** `before`: as long as it was when the others were moved. */
const growsOver = (before: TextBlock, after: TextBlock) => (child: SlideChild) =>
  sharesColumns(child, after) &&
  minY(child.frame) > maxY(before.frame) - TINY &&
  minY(child.frame) < maxY(after.frame) - TINY;

/** The entities to put after a step was replayed on the slide that is open. */
export function withRoomAgain(before: AppState, after: AppState, replayed: readonly Op[]): readonly Entity[] {
  if (displaced.size === 0) return [];
  const [was, slide] = [storedSlide(before), storedSlide(after)];
  const moved = slide?.children.filter(isDisplaced) ?? [];
  if (!was || !slide || moved.length === 0) return [];
  const ids = replayed.flatMap(({ entity, attribute }) => (attribute === "frame" ? entity : []));
  const shorter = findPlaced(was, ids)
    .filter(isText)
    .filter((text) => findPlaced(slide, [text.id]).some((now) => isText(now) && moved.some(growsOver(text, now))));
  if (shorter.length === 0) return [];
  const asBefore = slide.children.map((child) => shorter.find(({ id }) => id === child.id) ?? child);
  const grown = findPlaced(
    slide,
    shorter.map(({ id }) => id),
  );
  return toStored(slide, makeRoom(after, { ...slide, children: asBefore }, grown).placed);
}
