// Two things change places, each lining up as the other did. Neither changes its size.
import type { SwapState } from "app/editor/canvas/interaction";
import { movedBy } from "app/editor/canvas/moving";
import { boundsOf, type Scene, type StepResult, snapTargets } from "app/editor/canvas/scene";
import { type Guide, type GuideLine, linePosition, nearestGuides } from "app/editor/canvas/snapping";
import { idsOf, isBlock, type SlideChild } from "app/editor/operations/edit";
import { center, distance, holdsMost, type Point, REFERENCE_WIDTH, scalePoint, unscalePoint } from "lib/geometry";
import { isLine, isLocked } from "model/block/core";
import type { EdgeRect, EntityId, ResolvedSlide } from "model/types";

export type Side = "up" | "down" | "left" | "right";

/** Groups, texts and stickers swap among themselves, lines with nothing. */
function swapKind(child: SlideChild): string | undefined {
  if (isLocked(child) || (isBlock(child) && isLine(child))) return undefined;
  return isBlock(child) && (child.type === "text" || child.type === "sticker") ? child.type : child.kind;
}

const holds = (rect: EdgeRect, [x, y]: Point) => x > rect.xStart && x < rect.xEnd && y > rect.yStart && y < rect.yEnd;

/** What lies on top of each other has no places to exchange. */
export function isSwapCandidate(dragged: SlideChild, other: SlideChild): boolean {
  const kind = swapKind(dragged);
  if (!kind || dragged.id === other.id || kind !== swapKind(other)) return false;
  const [a, b] = [boundsOf(dragged), boundsOf(other)];
  return !holds(a, center(b)) && !holds(b, center(a));
}

/** A card is no match for what lies on another one: its own words and picture would stay behind. */
function isCardWithPart(card: SlideChild, part: SlideChild, children: readonly SlideChild[]): boolean {
  const holds = (one: SlideChild, other: SlideChild) => one !== other && holdsMost(boundsOf(one), boundsOf(other));
  const isCard = (child: SlideChild) => children.some((other) => holds(child, other));
  return isCard(card) && children.some((other) => holds(other, part)) && !isCard(part);
}

export function swapCandidates(slide: ResolvedSlide, id: EntityId | undefined): readonly SlideChild[] {
  const children = slide.children.filter((child) => child.id !== slide.backgroundImage);
  const dragged = children.find((child) => child.id === id);
  if (!dragged) return [];
  return children.filter(
    (other) =>
      isSwapCandidate(dragged, other) &&
      !isCardWithPart(dragged, other, children) &&
      !isCardWithPart(other, dragged, children),
  );
}

const AXES = [
  ["left", "center", "right"],
  ["top", "middle", "bottom"],
] as const;

/** The edge of a place that looks away from the other one; its middle where they overlap. */
function outerLine(place: EdgeRect, other: EdgeRect, axis: 0 | 1): GuideLine {
  const [start, middle, end] = AXES[axis];
  if (linePosition(place, end) <= linePosition(other, start)) return start;
  return linePosition(place, start) >= linePosition(other, end) ? end : middle;
}

function movedTo(child: SlideChild, place: EdgeRect, context: readonly EdgeRect[]): SlideChild {
  const own = boundsOf(child);
  const [shared, aligned] = [nearestGuides(own, [place], "block"), nearestGuides(place, context)];
  function way(axis: 0 | 1): number {
    const guide: Guide | undefined = shared[axis] ?? aligned[axis];
    const line = guide?.line ?? outerLine(place, own, axis);
    return linePosition(place, line) - linePosition(own, line);
  }
  return movedBy(child, [way(0), way(1)]);
}

/** Each with the other's place. */
export function swapBlocks(
  slide: ResolvedSlide,
  first: SlideChild,
  second: SlideChild,
): readonly [SlideChild, SlideChild] {
  const context = snapTargets(slide, [first, second]);
  return [movedTo(first, boundsOf(second), context), movedTo(second, boundsOf(first), context)];
}

function afterSwap(slide: ResolvedSlide, id: EntityId, partnerId: EntityId): ResolvedSlide {
  const [first, second] = [id, partnerId].map((wanted) => slide.children.find((child) => child.id === wanted));
  if (!first || !second) return slide;
  const [movedFirst, movedSecond] = swapBlocks(slide, first, second);
  const exchanged = (child: SlideChild) => (child === first ? movedSecond : child === second ? movedFirst : child);
  return { ...slide, children: slide.children.map(exchanged) };
}

/** The slide after it has changed places, and rank in the stack, with one after the other. */
export function afterSwaps(slide: ResolvedSlide, id: EntityId, partners: readonly EntityId[]): ResolvedSlide {
  return partners.reduce((now, partnerId) => afterSwap(now, id, partnerId), slide);
}

/** The dragged one follows the pointer; a candidate that its middle comes over takes the place that it has left. */
export function swapStep(
  { slide, delta, canvasWidth }: Scene,
  dragged: SlideChild,
  before: SwapState = { partners: [] },
): StepResult {
  const carried = movedBy(dragged, unscalePoint(delta, canvasWidth));
  const candidates = new Set(idsOf(swapCandidates(slide, dragged.id)));
  const partners = before.partners.filter((id) => candidates.has(id));
  const middle = center(carried.frame);
  const target = afterSwaps(slide, dragged.id, partners).children.findLast(
    (child) => candidates.has(child.id) && holds(boundsOf(child), middle),
  );
  const swaps = target !== undefined && target.id !== before.lastSwapped;
  // The way back is exact, whatever the two were lined up with.
  const next = !swaps ? partners : partners.at(-1) === target.id ? partners.slice(0, -1) : [...partners, target.id];
  const displaced = afterSwaps(slide, dragged.id, next).children.filter(({ id }) => next.includes(id));
  return { entities: [...displaced, carried], swap: { partners: next, lastSwapped: target?.id } };
}

const DIRECTIONS = { left: [0, -1], right: [0, 1], up: [1, -1], down: [1, 1] } as const;

/** The nearest candidate on that side that is in the same row or column. */
export function neighbourOf(slide: ResolvedSlide, child: SlideChild, side: Side): SlideChild | undefined {
  const [axis, sign] = DIRECTIONS[side];
  const [start, , end] = AXES[axis === 0 ? 1 : 0];
  const own = boundsOf(child);
  const middle = (rect: EdgeRect) => scalePoint(center(rect), REFERENCE_WIDTH);
  const isBeside = (rect: EdgeRect) =>
    (middle(rect)[axis] - middle(own)[axis]) * sign > 0 &&
    linePosition(rect, start) < linePosition(own, end) &&
    linePosition(rect, end) > linePosition(own, start);
  const farness = (other: SlideChild) => distance(middle(own), middle(boundsOf(other)));
  return swapCandidates(slide, child.id)
    .filter((other) => isBeside(boundsOf(other)))
    .sort((a, b) => farness(a) - farness(b))[0];
}
