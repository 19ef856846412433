import { type Axis, axisOf, type GuideLine, linePosition, marginGuides } from "app/editor/canvas/snapping";
import { findPlaced, groupOf, isMovable, type SlideChild } from "app/editor/operations/edit";
import { boundsOf, moved } from "app/editor/operations/placing";
import { type Point, rotatedBounds } from "lib/geometry";
import { sum } from "lib/number";
import { wholeSlide } from "model/slide-size";
import type { EntityId, Placed, ResolvedSlide } from "model/types";

export type PlacementArea =
  | "left-half"
  | "right-half"
  | "top-half"
  | "bottom-half"
  | "top-third"
  | "middle-third"
  | "bottom-third"
  | "left-third"
  | "center-third"
  | "right-third"
  | "topleft-quarter"
  | "topright-quarter"
  | "bottomleft-quarter"
  | "bottomright-quarter"
  | "full-width"
  | "full-height";

/** What an arranging acts on: for a member its group, and nothing that can't be moved. */
export function arrangeTargets(slide: ResolvedSlide, selected: readonly SlideChild[]): readonly SlideChild[] {
  const ids = selected.map(({ id }) => groupOf(slide, id)?.id ?? id);
  return findPlaced(slide, ids).filter((child) => isMovable(slide, child));
}

const along = (axis: Axis, way: number): Point => (axis === "horizontal" ? [way, 0] : [0, way]);

/** Ways shorter than this are what is left of rounding. */
const NO_WAY = 1e-9;

/** Moved so that this line of its upright bounds lies at the position. */
export function alignedTo<Target extends Placed>(entity: Target, line: GuideLine, position: number): Target {
  const way = position - linePosition(rotatedBounds(entity), line);
  return Math.abs(way) < NO_WAY ? entity : moved(entity, along(axisOf(line), way));
}

/** To the margin; from the margin on to the edge. */
export function alignToSlide<Target extends Placed>(entity: Target, side: GuideLine): Target {
  const margin = marginGuides.find(({ line }) => line === side)?.position;
  const isOnMargin = margin === undefined || Math.abs(linePosition(rotatedBounds(entity), side) - margin) < 1e-4;
  return alignedTo(entity, side, isOnMargin ? linePosition(wholeSlide, side) : margin);
}

/** Where it begins and ends on the axis. */
export function rangeOn(axis: Axis, entity: Placed): readonly [start: number, end: number] {
  const { xStart, xEnd, yStart, yEnd } = rotatedBounds(entity);
  return axis === "horizontal" ? [xStart, xEnd] : [yStart, yEnd];
}

export function sortedOn<Target extends Placed>(axis: Axis, entities: readonly Target[]): readonly Target[] {
  return entities.toSorted((a, b) => rangeOn(axis, a)[0] - rangeOn(axis, b)[0]);
}

/** What lies on a card, or below an icon, stands beside nothing that the card or icon doesn't: it moves with it. */
function unitsOn<Target extends Placed>(axis: Axis, entities: readonly Target[]): readonly (readonly Target[])[] {
  const units: Target[][] = [];
  let reach = Number.NEGATIVE_INFINITY;
  const longestFirst = entities.toSorted((a, b) => rangeOn(axis, b)[1] - rangeOn(axis, a)[1]);
  for (const entity of sortedOn(axis, longestFirst)) {
    const [, end] = rangeOn(axis, entity);
    if (end > reach + NO_WAY) units.push([entity]);
    else units.at(-1)?.push(entity);
    reach = Math.max(reach, end);
  }
  return units;
}

/** Equal gaps within the room that they take together. */
export function distribute<Target extends Placed>(axis: Axis, entities: readonly Target[]): readonly Target[] {
  const units = unitsOn(axis, entities);
  const ranges = units.map((unit) => rangeOn(axis, { frame: boundsOf(unit) }));
  const sizes = ranges.map(([start, end]) => end - start);
  const [first, last] = rangeOn(axis, { frame: boundsOf(entities) });
  const gap = (last - first - sum(sizes)) / Math.max(1, units.length - 1);
  return units.flatMap((unit, index) => {
    const way = first + sum(sizes.slice(0, index)) + index * gap - (ranges[index]?.[0] ?? 0);
    return Math.abs(way) < NO_WAY ? unit : unit.map((entity) => moved(entity, along(axis, way)));
  });
}

export type OrderChange = "bring-to-front" | "bring-forward" | "send-backward" | "send-to-back";

/** Each passes the next that isn't among them; those that are in front already stay. */
function broughtForward(order: readonly EntityId[], ids: ReadonlySet<EntityId>): readonly EntityId[] {
  const list = [...order];
  for (let index = list.length - 2; index >= 0; index--) {
    const [own = "", next = ""] = [list[index], list[index + 1]];
    if (ids.has(own) && !ids.has(next)) list.splice(index, 2, next, own);
  }
  return list;
}

/** Lowest first. Among themselves they keep their order. */
export function reordered(
  order: readonly EntityId[],
  ids: ReadonlySet<EntityId>,
  change: OrderChange,
): readonly EntityId[] {
  if (change === "bring-forward") return broughtForward(order, ids);
  if (change === "send-backward") return broughtForward(order.toReversed(), ids).toReversed();
  const [own, others] = [order.filter((id) => ids.has(id)), order.filter((id) => !ids.has(id))];
  return change === "bring-to-front" ? [...others, ...own] : [...own, ...others];
}
