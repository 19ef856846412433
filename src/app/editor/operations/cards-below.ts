// A headline that needs another line would lie on the cards below it. These go down with all that lies on them, and come
// back once the line is gone.
import { type Body, bodyBelow, isData, type Now, nowIn, type Unit } from "app/editor/operations/body-below";
import { blocksIn, isGroup, type SlideChild } from "app/editor/operations/edit";
import { inOwnRoom, rememberOwn } from "app/editor/operations/own-room";
import { boundsOf, moved } from "app/editor/operations/placing";
import type { Room } from "app/editor/operations/text";
import { isSameRect, maxY, minY, move, rectHeight } from "lib/geometry";
import { isBlankHtml } from "model/rich-html";
import type { EdgeRect, ResolvedSlide } from "model/types";

/** Of the slide, as are the others. */
const [FOOT, EDGE] = [0.97, 0.985];
const [GAP, LINE] = [0.02, 0.12];
/** Of its height. */
const LEAST_SHARE = 0.6;

interface Placing extends Unit {
  /** By itself, with what has been written since. */
  readonly own: EdgeRect;
  /** What lies at a card's foot stays there. */
  readonly isAtFoot: boolean;
  /** Of its height. */
  readonly leastShare: number;
  /** How far down it is filled. What reaches over the slide's edge may go farther. */
  readonly end: number;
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
  const margin = Math.max(0, isAtFoot ? foot : top);
  const least = bounds ? rectHeight(bounds) + margin + Math.min(margin, GAP) : 0;
  const filled = bounds ? bounds.yEnd - minY(child.frame) : LEAST_SHARE * rectHeight(own);
  const isCut = maxY(own) > EDGE && !isFlexible(child);
  return {
    child,
    contents,
    own,
    isAtFoot,
    leastShare: isFlexible(child) ? Math.min(1, least / rectHeight(own)) : 0,
    end: isCut ? Math.min(EDGE, minY(own) + filled) : maxY(own),
  };
}

/** Where a height goes: down, and closer together where cards can get lower and there is no room for all. */
function heightsIn({ top, reach, foot }: Body, placings: readonly Placing[]): (y: number) => number {
  const canShrink = placings.every(({ child, own }) => isFlexible(child) || rectHeight(own) < LINE);
  const bottom = Math.max(...placings.map(({ end }) => end));
  const height = bottom - top;
  const least = canShrink ? height * Math.max(LEAST_SHARE, ...placings.map(({ leastShare }) => leastShare)) : height;
  const roomTo = (end: number) => Math.max(end, bottom) - top - least;
  const room = roomTo(Math.min(foot, canShrink ? FOOT : EDGE));
  // Rather on a footer than on a headline.
  const way = reach > 0 ? Math.max(0, Math.min(reach + GAP, Math.max(room, Math.min(reach, roomTo(EDGE))))) : 0;
  const share = Math.min(1, (least + Math.max(0, room - way)) / height);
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
  const back = edgeOf(own) - edgeOf(frame);
  const carried = blocksIn(contents).map((one) => moved(now(one), [0, way]));
  for (const one of carried) if (back !== 0 && !isData(one)) rememberOwn(moved(one, [0, back]), one.frame);
  return [...card, ...carried];
}

/** What has made way: the texts of the room, and the cards. */
export function withCardsBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  room: Room,
): readonly SlideChild[] {
  const { placed } = room;
  const body = bodyBelow(slide, changed, room);
  if (!body) return placed;
  const now = nowIn(placed);
  const placings = body.units.map((unit) => placingOf(unit, now));
  const heightOf = heightsIn(body, placings);
  const lowered = placings.flatMap((placing) => placedAt(placing, heightOf, now));
  return [...placed.filter(({ id }) => !lowered.some((child) => child.id === id)), ...lowered];
}
