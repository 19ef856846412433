// Where new things go, so that they don't hide under or over their twins.
import type { SlideChild } from "app/editor/operations/edit";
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
import { wholeSlide } from "model/slide-size";
import type { BlockType, EdgeRect, Placed, ResolvedSlide } from "model/types";

const GAP = 0.01;
/** 20 px each way. */
const STAGGER: Point = [20 / 1920, 20 / 1080];
const SAME_PLACE = 0.001;

/** The upright frame around them all. */
export const boundsOf = (entities: readonly Placed[]): EdgeRect =>
  rectsBounds(entities.map(rotatedBounds)) ?? wholeSlide;

export function moved<Some extends Placed>(entity: Some, by: Point): Some {
  return by[0] === 0 && by[1] === 0 ? entity : { ...entity, frame: move(entity.frame, by) };
}

function isSamePlace(a: EdgeRect, b: EdgeRect): boolean {
  return Math.min(distance(center(a), center(b)), distance([a.xStart, a.yStart], [b.xStart, b.yStart])) < SAME_PLACE;
}

/** Above goes before below where it is as near: what lies in the middle of a slide gets its headline there. */
const length = (way: Point) => Math.round(Math.hypot(...way) * 1000);

/** The nearest place right beside something, on a level with where it began or straight above or below, that covers nothing. */
function freeRoom(start: EdgeRect, others: readonly EdgeRect[]): EdgeRect | undefined {
  const isFree = (place: EdgeRect) =>
    Math.min(place.xStart, place.yStart) >= 0 &&
    Math.max(place.xEnd, place.yEnd) <= 1 &&
    !others.some((other) => overlaps(place, other));
  return others
    .flatMap(({ xStart, xEnd, yStart, yEnd }): readonly Point[] => [
      [xEnd + GAP - start.xStart, 0],
      [xStart - GAP - start.xEnd, 0],
      [0, yStart - GAP - start.yEnd],
      [0, yEnd + GAP - start.yStart],
    ])
    .toSorted((one, other) => length(one) - length(other))
    .map((way) => move(start, way))
    .find(isFree);
}

/** Below what is in the way; at the slide's bottom beside it, back at the height where it began. */
function nextPlace(place: EdgeRect, taken: EdgeRect, top: number): EdgeRect | undefined {
  const below = Math.max(place.yEnd, taken.yEnd) + GAP;
  if (below + rectHeight(place) < 1) return move(place, [0, below - place.yStart]);
  const beside = Math.max(place.xEnd, taken.xEnd) + GAP;
  return beside + rectWidth(place) < 1 ? move(place, [beside - place.xStart, top - place.yStart]) : undefined;
}

const framesOf = (children: readonly SlideChild[], ...types: readonly BlockType[]) =>
  children.filter((child) => "type" in child && types.includes(child.type)).map(rotatedBounds);

/**
 * Where they are if that place is free, else cascaded on to the next one that is. They move as one. A new text can't be
 * read across a table, a chart or the texts that it goes below; copies, and pictures put there by hand, may lie on them.
 */
export function atFreePlace<Some extends SlideChild>(
  entities: readonly Some[],
  slide: ResolvedSlide,
  { isText = false } = {},
): readonly Some[] {
  const others = slide.children.filter(({ id }) => id !== slide.backgroundImage);
  const taken = others.map(rotatedBounds);
  const start = boundsOf(entities);
  const [data, texts] = isText ? [framesOf(others, "table", "chart"), framesOf(others, "text")] : [[], []];
  let place = (data.some((frame) => overlaps(start, frame)) && freeRoom(start, taken)) || start;
  let next: EdgeRect | undefined;
  const way = (): Point => [place.xStart - start.xStart, place.yStart - start.yStart];
  for (let step = 0; step <= others.length; step++) {
    const first = boundsOf(entities.slice(0, 1).map((entity) => moved(entity, way())));
    const inTheWay =
      taken.find((bounds) => isSamePlace(bounds, first)) ?? (next && texts.find((text) => overlaps(first, text)));
    if (!inTheWay) break;
    next = nextPlace(place, inTheWay, start.yStart) ?? freeRoom(start, taken);
    place = next ?? move(place, STAGGER);
  }
  return entities.map((entity) => moved(entity, way()));
}

export function centeredAt<Some extends Placed>(entity: Some, [x, y]: Point): Some {
  const [ownX, ownY] = center(entity.frame);
  return moved(entity, [x - ownX, y - ownY]);
}
