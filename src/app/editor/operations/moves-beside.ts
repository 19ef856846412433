import type { SlideChild } from "app/editor/operations/edit";
import { hasMadeWay, ownPlace, rememberOwn, wayNow } from "app/editor/operations/own-room";
import { isDisplaced } from "app/editor/operations/room-anew";
import { isEqual } from "lib/equal";
import { center, distance, move } from "lib/geometry";
import type { EdgeRect, Op, ResolvedSlide } from "model/types";

/** Of the slide. What has made way together has done so by nearly as much. */
const TOLERANCE = 0.01;

type Move = Extract<Op, { readonly op: "set" }>;

/** How much lower than by itself is now what lies beside that place. */
function wayBeside(slide: ResolvedSlide, place: EdgeRect, moving: readonly Op[]): number {
  const away = (child: SlideChild) => distance(center(ownPlace(child)), center(place));
  const [mate] = slide.children
    .filter((child) => wayNow(child) !== undefined && !moving.some(({ entity }) => entity === child.id))
    .toSorted((a, b) => away(a) - away(b));
  return (mate && wayNow(mate)) ?? 0;
}

/** Where it goes back to, if it has only made way for others since. */
function placeFor({ entity, oldValue, value }: Move, slide: ResolvedSlide, step: readonly Op[], isDone: boolean) {
  const child = slide.children.find(({ id }) => id === entity);
  const [left, target] = [oldValue, value] as [EdgeRect, EdgeRect];
  const own = ownPlace({ id: entity, frame: target });
  if (!child) return undefined;
  const current = ownPlace(child);
  if (!isDone && isEqual(current, ownPlace({ id: entity, frame: left })))
    return { own, frame: move(own, [0, child.frame.yStart - current.yStart]) };
  if (!hasMadeWay({ id: child.id, frame: target }) || !slide.children.some(isDisplaced)) return undefined;
  const frame = move(own, [0, wayBeside(slide, own, step)]);
  const along = frame.yStart + left.yStart - target.yStart;
  if (!isDone && Math.abs(child.frame.yStart - along) > TOLERANCE) return undefined;
  return Math.abs(frame.yStart - target.yStart) > TOLERANCE ? { own, frame } : undefined;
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
  return step.flatMap((op) => {
    const done = replayed.filter(({ entity }) => entity === op.entity);
    const place = op.op === "set" && placeFor(op, slide, step, done.length > 0);
    const child = slide.children.find(({ id }) => id === op.entity);
    if (!place || !child) return done;
    rememberOwn({ ...child, frame: place.own }, place.frame);
    return { ...op, oldValue: child.frame, value: place.frame };
  });
}
