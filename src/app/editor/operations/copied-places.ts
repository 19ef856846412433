// In a copy of a slide, too, all comes back to its own place and letters once the words get shorter.
import { isStanding } from "app/editor/operations/columns";
import { blocksIn, isGroup, type SlideChild } from "app/editor/operations/edit";
import { isSetSmaller, ownLetters, rememberSize } from "app/editor/operations/letter-sizes";
import { hasMadeWay, inOwnRoom, keepOwnPlaces, rememberOwn } from "app/editor/operations/own-room";
import { keepResting, restingPlace } from "app/editor/operations/resting";
import { resolveSlide } from "model/presentation/core";
import type { EntityId, EntityMap } from "model/types";

function rememberCopy(child: SlideChild, id: EntityId): void {
  if (hasMadeWay(child)) {
    rememberOwn({ ...inOwnRoom(child), id }, child.frame);
    keepOwnPlaces([{ ...child, id }]);
  }
  if (!isStanding(child)) return;
  const copy = { ...child, id };
  keepResting([{ ...copy, frame: restingPlace(child) }], [copy]);
  if (isSetSmaller(child)) rememberSize({ ...copy, ...ownLetters(child) }, copy);
}

/** `ids`: of the originals among the entities, to those of their copies. Without its slide a copy stands elsewhere. */
export function rememberCopies(entities: EntityMap, ids: ReadonlyMap<EntityId, EntityId>): void {
  const slides = [...ids.keys()].flatMap((id) => resolveSlide(entities, id, []) ?? []);
  const children = slides.flatMap((slide) => [...slide.children, ...blocksIn(slide.children.filter(isGroup))]);
  for (const child of children) rememberCopy(child, ids.get(child.id) ?? child.id);
}
