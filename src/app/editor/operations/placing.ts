// Where copies go, and what is put somewhere by hand, so that they don't hide under or over their twins.
import type { SlideChild } from "app/editor/operations/edit";
import { freeRoom, GAP } from "app/editor/operations/free-room";
import { isEqual } from "lib/equal";
import {
  center,
  distance,
  move,
  overlaps,
  type Point,
  rectHeight,
  rectsBounds,
  rectWidth,
  rotatedBounds,
} from "lib/geometry";
import { relayout } from "model/chart/core";
import { wholeSlide } from "model/slide-size";
import { dimensions } from "model/table/core";
import type { EdgeRect, Placed, ResolvedSlide } from "model/types";

/** 20 px each way. */
const STAGGER: Point = [20 / 1920, 20 / 1080];
const SAME_PLACE = 0.001;

/** The upright frame around them all. */
export const boundsOf = (entities: readonly Placed[]): EdgeRect =>
  rectsBounds(entities.map(rotatedBounds)) ?? wholeSlide;

export function moved<Some extends Placed>(entity: Some, by: Point): Some {
  return by[0] === 0 && by[1] === 0 ? entity : { ...entity, frame: move(entity.frame, by) };
}

/** Where the other one lies, and as large. */
export function placedLike(child: SlideChild, place: SlideChild | undefined): SlideChild {
  if (!place) return child;
  if ("cells" in child && "cells" in place)
    // Each row has its own height, also where the table is as high as the other one.
    return isEqual(dimensions(child.cells), dimensions(place.cells))
      ? { ...child, frame: place.frame, sizes: place.sizes }
      : child;
  if (isEqual(place.frame, child.frame)) return child;
  const placed = { ...child, frame: place.frame };
  return placed.kind === "block" && placed.type === "chart" ? relayout(placed) : placed;
}

/** The one whose middle is closest to that of the place. */
export function nearestTo<Some extends { readonly frame: EdgeRect }>(
  place: EdgeRect,
  all: readonly Some[],
): Some | undefined {
  const away = ({ frame }: Some) => distance(center(frame), center(place));
  return all.toSorted((a, b) => away(a) - away(b))[0];
}

function isSamePlace(a: EdgeRect, b: EdgeRect): boolean {
  return Math.min(distance(center(a), center(b)), distance([a.xStart, a.yStart], [b.xStart, b.yStart])) < SAME_PLACE;
}

/** How much of the other one would lie under it. */
export function coveredShare(place: EdgeRect, other: EdgeRect): number {
  const width = Math.min(place.xEnd, other.xEnd) - Math.max(place.xStart, other.xStart);
  const height = Math.min(place.yEnd, other.yEnd) - Math.max(place.yStart, other.yStart);
  return (Math.max(0, width) * Math.max(0, height)) / (rectWidth(other) * rectHeight(other));
}

/** Whether little would be seen any more of something that can be seen now. */
function hidesOthers(place: EdgeRect, start: EdgeRect, others: readonly EdgeRect[]): boolean {
  return others.some((other) => coveredShare(place, other) > 0.5 && !overlaps(other, start));
}

/** Below what is in the way; at the slide's bottom beside it, back at the height where it began. */
function nextPlace(place: EdgeRect, taken: EdgeRect, top: number): EdgeRect | undefined {
  const below = Math.max(place.yEnd, taken.yEnd) + GAP;
  if (below + rectHeight(place) < 1) return move(place, [0, below - place.yStart]);
  const beside = Math.max(place.xEnd, taken.xEnd) + GAP;
  return beside + rectWidth(place) < 1 ? move(place, [beside - place.xStart, top - place.yStart]) : undefined;
}

/** Beyond others at its side nobody would look for a copy. */
const isNear = (place: EdgeRect, start: EdgeRect) => Math.abs(place.xStart - start.xStart) < 3 * rectWidth(start);

/** Where they are if that place is free, else cascaded on to the next one that is. They move as one. */
export function atFreePlace<Some extends SlideChild>(entities: readonly Some[], slide: ResolvedSlide): readonly Some[] {
  const others = slide.children.filter(({ id }) => id !== slide.backgroundImage).map(rotatedBounds);
  const start = boundsOf(entities);
  let place = start;
  const way = (): Point => [place.xStart - start.xStart, place.yStart - start.yStart];
  for (let step = 0; step <= others.length; step++) {
    const first = boundsOf(entities.slice(0, 1).map((entity) => moved(entity, way())));
    const taken = others.find((other) => isSamePlace(other, first));
    if (!taken) break;
    const next = nextPlace(place, taken, start.yStart);
    const isFree = next && !hidesOthers(next, start, others);
    const room = isFree ? next : freeRoom(start, others)?.place;
    place = room && (isFree || isNear(room, start)) ? room : move(place, STAGGER);
  }
  return entities.map((entity) => moved(entity, way()));
}

export function centeredAt<Some extends Placed>(entity: Some, [x, y]: Point): Some {
  const [ownX, ownY] = center(entity.frame);
  return moved(entity, [x - ownX, y - ownY]);
}
