import { isDisplaced, seenSlides } from "app/documents/undo/seen-places";
import type { Places } from "app/documents/undo/types";
import { isCard } from "app/editor/operations/body-below";
import { sharesColumns } from "app/editor/operations/columns";
import { idsOf, isGroup, isText, type SlideChild, toStored } from "app/editor/operations/edit";
import { isNearly } from "app/editor/operations/known-rooms";
import { isSame } from "app/editor/operations/making-way";
import { hasMadeWay, ownPlace, rememberAdded, rememberOwn, wayBeside, wayNow } from "app/editor/operations/own-room";
import { nearestTo } from "app/editor/operations/placing";
import { restingPlace } from "app/editor/operations/resting";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import {
  changedLike,
  holdsMost,
  isSameRect,
  minY,
  move,
  offset,
  overlaps,
  type Point,
  rectHeight,
  rectWidth,
  roundTo,
} from "lib/geometry";
import type { EdgeRect, Entity, EntityId, Op, ResolvedSlide, TextBlock } from "model/types";

/** Of the slide. What has made way together has done so by nearly as much. */
const TOLERANCE = 0.01;

type Placed = Pick<SlideChild, "id" | "frame">;
type Move = Extract<Op, { readonly op: "set" }>;

const isMove = (op: Op): op is Move => op.op === "set";

const isLowered = (child: SlideChild) => (wayNow(child) ?? 0) > TOLERANCE;

/** Below a text of the same step that a colleague has made longer or shorter since. */
function isPushed({ id, frame }: SlideChild, left: EdgeRect, slide: ResolvedSlide, step: readonly Op[]): boolean {
  const way = frame.yStart - left.yStart;
  return step.filter(isMove).some(({ entity, oldValue }) => {
    const text = slide.children.find((child) => child.id === entity && child.id !== id);
    if (!text || !isText(text) || !sharesColumns(text, { frame }) || minY(text.frame) > minY(frame)) return false;
    const growth = rectHeight(text.frame) - rectHeight(oldValue as EdgeRect);
    return Math.abs(growth) > TOLERANCE && Math.abs(growth - way) < TOLERANCE;
  });
}

/** How much lower than at rest, as texts in its column need the room. */
const pushOn = ({ id, frame }: Placed) => frame.yStart - restingPlace({ id, frame }).yStart;

/** Others in its column have only pushed it since, or have let it come back. */
function isPushedSince(text: TextBlock, left: EdgeRect, target: EdgeRect): boolean {
  const then = pushOn({ id: text.id, frame: left }) || pushOn({ id: text.id, frame: target });
  return isNearly(move(left, [0, pushOn(text) - then]), text.frame);
}

const isAsWide = (one: EdgeRect, other: EdgeRect) => isSame(rectWidth(one), rectWidth(other));

/** Where it goes back to, if others have only moved it since, or resized it, or if it has made way for them. */
function placeFor({ entity, oldValue, value }: Move, slide: ResolvedSlide, step: readonly Op[], isDone: boolean) {
  const child = slide.children.find(({ id }) => id === entity);
  const [left, target] = [oldValue, value] as [EdgeRect, EdgeRect];
  if (!child) return undefined;
  const isOtherChange = !isGroup(child) && isAsWide(left, target) !== isAsWide(left, child.frame);
  if (!isDone && (isOtherChange || isPushed(child, left, slide, step)))
    return { frame: changedLike(child.frame, left, target) };
  const own = ownPlace({ id: entity, frame: target });
  const ownLeft = ownPlace({ id: entity, frame: left });
  if (!isDone && isNearly(ownPlace(child), ownLeft)) return { own, frame: changedLike(child.frame, ownLeft, own) };
  // A push upon what is moved up or down alone would pass for a place that somebody has chosen.
  const isFree = step.length > 1 || isSame(left.yStart, target.yStart) || isSame(pushOn(child), 0);
  if (!isDone && isFree && isText(child) && isPushedSince(child, left, target))
    return { frame: changedLike(child.frame, left, target) };
  // It makes way there as it does here.
  if (isDone && (isLowered(child) || (isText(child) && pushOn(child) > TOLERANCE))) return undefined;
  if (!hasMadeWay({ id: child.id, frame: target }) || !slide.children.some(isDisplaced)) return undefined;
  const others = slide.children.filter(({ id }) => !step.some((op) => op.entity === id));
  const frame = move(own, [0, wayBeside(others, own)]);
  const along = frame.yStart + left.yStart - target.yStart;
  if (!isDone && Math.abs(child.frame.yStart - along) > TOLERANCE) return undefined;
  return Math.abs(frame.yStart - target.yStart) > TOLERANCE ? { own, frame } : undefined;
}

/** One for each thing: what follows from a step is put behind it. */
function movesIn(step: readonly Op[]): readonly Move[] {
  const all = step.filter(isMove);
  const last = indexBy(all, ({ entity }) => entity);
  return all
    .filter(({ entity }, index) => all.findIndex((op) => op.entity === entity) === index)
    .map((op) => ({ ...op, value: last[op.entity]?.value }));
}

/** How far others have moved it since. Nothing when they have resized it. */
function wayOf({ entity, oldValue }: Move, { children }: ResolvedSlide): Point | undefined {
  const frame = children.find(({ id }) => id === entity)?.frame;
  return frame && isAsWide(frame, oldValue as EdgeRect) ? roundTo(offset(oldValue as EdgeRect, frame), 6) : undefined;
}

/** For a step that makes texts wider or narrower: these, and what has made way for them, where others have only moved all that since. */
function resizedBeside(moves: readonly Move[], slide: ResolvedSlide): readonly Move[] | undefined {
  const resized = moves.filter(({ oldValue, value }) => !isAsWide(oldValue as EdgeRect, value as EdgeRect));
  const isOfText = ({ entity }: Move) => isText(slide.children.find(({ id }) => id === entity));
  if (resized.length === 0 || !resized.every(isOfText)) return undefined;
  const ways = resized.map((op) => wayOf(op, slide));
  return moves.flatMap((op) => {
    const way = wayOf(op, slide);
    const child = slide.children.find(({ id }) => id === op.entity);
    if (!child || !way || !ways.some((other) => isEqual(other, way))) return [];
    return {
      ...op,
      oldValue: child.frame,
      value: changedLike(child.frame, op.oldValue as EdgeRect, op.value as EdgeRect),
    };
  });
}

/**
 * What somebody has put elsewhere goes back to its place also when it has made way for a colleague's words since, or when
 * it made way there and needn't any more: as much lower than by itself as what lies beside it.
 */
export function movesBeside(
  slide: ResolvedSlide | undefined,
  step: readonly Op[],
  replayed: readonly Op[],
): readonly Op[] {
  if (!slide || step.some(({ attribute }) => attribute !== "frame")) return replayed;
  const moves = movesIn(step);
  const isDone = ({ entity }: Op) => replayed.some((op) => op.entity === entity);
  const resized = resizedBeside(moves, slide);
  if (resized) return [...replayed, ...resized.filter((op) => !isDone(op))];
  const placed = moves.flatMap((op) => {
    const place = placeFor(op, slide, step, isDone(op));
    const child = slide.children.find(({ id }) => id === op.entity);
    if (!place || !child) return [];
    if (place.own) rememberOwn({ ...child, frame: place.own }, place.frame);
    return { ...op, oldValue: child.frame, value: place.frame };
  });
  // A member's move draws its group anew, too.
  return [...replayed.filter(({ entity }) => !placed.some((op) => op.entity === entity)), ...placed];
}

/** All others have already lain as they do now, and it where it was. */
const wasThereBeside = (others: readonly SlideChild[], placed: Placed): boolean =>
  seenSlides.some(({ children }) =>
    [...others, placed].every(({ id, frame }) =>
      children.some((then) => then.id === id && isNearly(then.frame, frame)),
    ),
  );

/** How far what lay nearest to it has moved since. 0 when nothing that it lay on or below has moved so, or has grown. */
function wayOfNearest(children: readonly SlideChild[], text: SlideChild, places: Places): number | undefined {
  const frame = places[text.id] ?? text.frame;
  const mates = children.flatMap((mate) => {
    const then = places[mate.id];
    const isInColumn = then && isSame(then.xStart, mate.frame.xStart) && isSame(then.xEnd, mate.frame.xEnd);
    return isInColumn ? { way: minY(mate.frame) - minY(then), frame: then } : [];
  });
  const inRow = mates.filter((mate) => isSame(minY(mate.frame), minY(frame)));
  const nearest = nearestTo(frame, inRow.length > 0 ? inRow : mates);
  const isAlong = (child: SlideChild) => {
    const then = places[child.id];
    const isAbove = then && then.yStart < frame.yStart && sharesColumns(text, { frame: then });
    return isAbove && (child.frame.yEnd - then.yEnd) * (nearest?.way ?? 0) > 0;
  };
  return nearest && (children.some(isAlong) ? nearest.way : 0);
}

/** Nothing when there is nothing to go by. */
function placeBeside(others: readonly SlideChild[], text: TextBlock, places: Places): EdgeRect | undefined {
  const left = places[text.id] ?? text.frame;
  // A colleague's undo may have moved it back with the others meanwhile.
  const known = [left, text.frame].find((frame) => wasThereBeside(others, { id: text.id, frame }));
  if (known) return known;
  const way = wayOfNearest(others, text, places);
  if (way === 0) return text.frame;
  return way === undefined ? undefined : move(left, [0, way]);
}

/** What has been deleted, and comes back, lies where it would if it had never been away. `places`: of all then. */
export function returnedBeside(
  before: ResolvedSlide | undefined,
  after: ResolvedSlide | undefined,
  places: Places = {},
): readonly Entity[] {
  if (!before || !after?.children.some(isDisplaced)) return [];
  const was = new Set(idsOf(before.children));
  const returned = after.children.filter(({ id }) => !was.has(id));
  const others = after.children.filter(({ id }) => was.has(id));
  const placed = returned.flatMap((child) => {
    const own = ownPlace(child);
    const beside = isText(child) ? placeBeside(others, child, places) : undefined;
    const frame = beside ?? move(own, [0, wayBeside(others, own)]);
    if (Math.abs(frame.yStart - child.frame.yStart) < TOLERANCE) return [];
    if (!beside) rememberOwn({ ...child, frame: own }, frame);
    return { ...child, frame };
  });
  rememberAdded(before, { ...after, children: [...others, ...placed] });
  return toStored(after, placed);
}

/**
 * What has come back among things that had made way goes up with them, though the step knows nothing of it, unless
 * another text still needs the room.
 */
export function raisedBeside(
  before: ResolvedSlide | undefined,
  after: ResolvedSlide | undefined,
  ops: readonly Op[],
): readonly Entity[] {
  if (!before || !after) return [];
  const moved = new Set(ops.flatMap(({ entity, attribute }) => (attribute === "frame" ? entity : [])));
  const mates = after.children.filter(({ id }) => moved.has(id));
  const isAnyMate = (isChanged: (was: SlideChild, now: SlideChild) => boolean) =>
    before.children.some((was) => mates.some((now) => now.id === was.id && isChanged(was, now)));
  const isBack = isAnyMate((was, now) => isLowered(was) && Math.abs(minY(now.frame) - minY(ownPlace(was))) < TOLERANCE);
  // When no text gives room back, somebody has put it there.
  const isReleased = isAnyMate((was, now) => isText(was) && rectHeight(was.frame) - rectHeight(now.frame) > TOLERANCE);
  if (!isBack || !isReleased || mates.some(isLowered)) return [];
  const left = after.children.filter((child) => !moved.has(child.id) && isLowered(child));
  const staying = after.children.filter((child) => isText(child) && !moved.has(child.id) && !left.includes(child));
  const needsRoom = ({ frame }: SlideChild) =>
    left.some((child) => overlaps(frame, ownPlace(child)) && !overlaps(frame, child.frame));
  if (staying.some(needsRoom)) return [];
  return toStored(
    after,
    left.map((child) => ({ ...child, frame: ownPlace(child) })),
  );
}

/** What somebody has put on a card since it was moved, or brought back there, goes back with it. `then`: what was on the slide. */
export function carriedBack(
  before: ResolvedSlide | undefined,
  after: ResolvedSlide | undefined,
  ops: readonly Op[],
  then: readonly EntityId[] | undefined,
): readonly Entity[] {
  if (!before || !after || !then || ops.some(({ attribute }) => attribute !== "frame")) return [];
  const cards = before.children.filter(isCard).flatMap(({ id, frame }) => {
    const now = after.children.find((child) => child.id === id)?.frame ?? frame;
    const way = offset(frame, now);
    return isSameRect(move(frame, way), now) && !isSameRect(frame, now) ? { frame, way } : [];
  });
  const moved = new Set(ops.map(({ entity }) => entity));
  const added = after.children.filter(({ id }) => !then.includes(id) && !moved.has(id));
  const carried = added.flatMap((child) => {
    const card = cards.find(({ frame }) => holdsMost(frame, child.frame));
    return card ? { ...child, frame: move(child.frame, card.way) } : [];
  });
  return toStored(after, carried);
}
