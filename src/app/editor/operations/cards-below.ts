// A headline that needs another line would lie on the cards below it. These go down with all that lies on them, and come
// back once the line is gone.
import { type Body, bodyBelow, type Now, nowIn, type Unit } from "app/editor/operations/body-below";
import { blocksIn, isGroup, type SlideChild } from "app/editor/operations/edit";
import { inOwnRoom, rememberOwn } from "app/editor/operations/own-room";
import { boundsOf, moved } from "app/editor/operations/placing";
import { isSameRect, maxY, minY, move, rectHeight } from "lib/geometry";
import { isBlankHtml } from "model/rich-html";
import type { EdgeRect, ResolvedSlide } from "model/types";

/** Of the slide, as are the others. */
const [FOOT, EDGE] = [0.97, 0.985];
const GAP = 0.02;
/** Of its height. */
const LEAST_SHARE = 0.6;

interface Placing extends Unit {
  /** By itself, with what has been written since. */
  readonly own: EdgeRect;
  /** What lies at a card's foot stays there. */
  readonly isAtFoot: boolean;
  /** Of its height. */
  readonly leastShare: number;
}

/** Words and pictures keep their size. */
const isFlexible = (child: SlideChild) =>
  child.kind === "block" &&
  child.type === "shape" &&
  child.shapeType === "rectangle" &&
  !child.rotation &&
  isBlankHtml(child.body);

function placingOf({ child, contents }: Unit, now: Now): Placing {
  const alone = inOwnRoom(child).frame;
  const own = isFlexible(child) ? alone : move(now(child).frame, [0, alone.yStart - child.frame.yStart]);
  const bounds = contents.length > 0 ? boundsOf(contents.map(now)) : undefined;
  const [top, foot] = bounds ? [bounds.yStart - minY(child.frame), maxY(child.frame) - bounds.yEnd] : [0, 0];
  const isAtFoot = top > rectHeight(alone) / 3 && foot < top;
  const least = bounds ? rectHeight(bounds) + 2 * Math.max(0, isAtFoot ? foot : top) : 0;
  return { child, contents, own, isAtFoot, leastShare: Math.min(1, least / rectHeight(own)) };
}

/** Where a height goes: down, and closer together where there is no room for all. */
function heightsIn({ top, reach, foot }: Body, placings: readonly Placing[]): (y: number) => number {
  const flexible = placings.filter(({ child }) => isFlexible(child));
  const rigid = placings.filter(({ child }) => !isFlexible(child));
  const bottom = Math.max(top, ...flexible.map(({ own }) => maxY(own)));
  const [height, end] = [bottom - top, Math.max(Math.min(foot, FOOT), bottom)];
  const least = height * Math.max(LEAST_SHARE, ...flexible.map(({ leastShare }) => leastShare));
  const room = Math.min(end - least - top, ...rigid.map(({ own }) => EDGE - maxY(own)));
  const way = reach > 0 ? Math.max(0, Math.min(reach + GAP, room)) : 0;
  const share = height > 0 ? Math.min(1, (end - top - way) / height) : 1;
  return (y) => top + way + (y - top) * share;
}

function placedAt({ child, contents, own, isAtFoot }: Placing, heightOf: (y: number) => number, now: Now) {
  const frame = isFlexible(child)
    ? { ...own, yStart: heightOf(own.yStart), yEnd: heightOf(own.yEnd) }
    : move(own, [0, heightOf(minY(own)) - minY(own)]);
  const edgeOf = isAtFoot ? maxY : minY;
  const way = edgeOf(frame) - edgeOf(now(child).frame);
  if (!isSameRect(frame, own)) rememberOwn({ ...child, frame: own }, frame);
  const card = isGroup(child)
    ? blocksIn([child])
        .map(now)
        .map((one) => moved(one, [0, way]))
    : [{ ...now(child), frame }];
  return [...card, ...blocksIn(contents).map((one) => moved(now(one), [0, way]))];
}

/** `placed`: what was `changed`, and the texts that have made way for it already. */
export function withCardsBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  placed: readonly SlideChild[],
): readonly SlideChild[] {
  const body = bodyBelow(slide, changed, placed);
  if (!body) return placed;
  const now = nowIn(placed);
  const placings = body.units.map((unit) => placingOf(unit, now));
  const heightOf = heightsIn(body, placings);
  const lowered = placings.flatMap((placing) => placedAt(placing, heightOf, now));
  return [...placed.filter(({ id }) => !lowered.some((child) => child.id === id)), ...lowered];
}
