// A headline that needs another line would lie on the cards below it. These go down with all that lies on them, and come
// back once the line is gone.
import { isBesideWords } from "app/editor/operations/beside-words";
import { type Body, bodyBelow, isCard, isData, type Now, nowIn, type Unit } from "app/editor/operations/body-below";
import { type HeightOf, heightsIn, isGiving, type Placing, placingOf } from "app/editor/operations/closing-up";
import { keptEdge, sharesColumns, stackGap } from "app/editor/operations/columns";
import { blocksIn, isGroup, isText, type SlideChild } from "app/editor/operations/edit";
import { TINY } from "app/editor/operations/making-way";
import { isMark, standsAt, withMarksBeside } from "app/editor/operations/marks-beside";
import { inOwnRoom, rememberOwn } from "app/editor/operations/own-room";
import { boundsOf, moved } from "app/editor/operations/placing";
import type { Room } from "app/editor/operations/text";
import { isSameRect, maxY, minY, move, overlaps } from "lib/geometry";
import type { EdgeRect, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

function frameAt(placing: Placing, heightOf: HeightOf): EdgeRect {
  const { child, own } = placing;
  if (isGiving(child, placing)) return { ...own, yStart: heightOf(own.yStart), yEnd: heightOf(own.yEnd) };
  // A text that the one above it has pushed over a line stays above that.
  const top = isText(child) ? Math.min(minY(own), minY(inOwnRoom(child).frame)) : minY(own);
  return move(own, [0, heightOf(top) - top]);
}

/** A list that keeps its middle may reach above the cards beside it, where the headline is by now. */
function belowHeadline(child: SlideChild, { units, top, above }: Body, theme: ResolvedTheme): EdgeRect {
  const { frame } = child;
  if (!isText(child) || keptEdge(child) === "top" || minY(frame) > top - TINY) return frame;
  // Rows keep their distance.
  const isMate = ({ child: other }: Unit) => isText(other) && other.id !== child.id && sharesColumns(other, child);
  if (units.some(isMate)) return frame;
  const ends = above
    .filter((text) => sharesColumns(text, child) && !isBesideWords(child, text, theme))
    .map((text) => maxY(text.frame) + stackGap(text, child, theme));
  return move(frame, [0, Math.max(0, ...ends.map((end) => end - minY(frame)))]);
}

function placedAt(placing: Placing, frame: EdgeRect, heightOf: HeightOf, now: Now): readonly SlideChild[] {
  const { child, contents, inner } = placing;
  const way = minY(frame) - minY(now(child).frame);
  const card = isGroup(child)
    ? blocksIn([child])
        .map(now)
        .map((one) => moved(one, [0, way]))
    : [{ ...now(child), frame }];
  if (!inner) return card;

  const top = heightOf(inner.yStart);
  const carried = blocksIn(contents).map((one) => moved(now(one), [0, top - boundsOf(contents.map(now)).yStart]));
  const back = inner.yStart - top;
  for (const one of carried) if (back !== 0 && !isData(one)) rememberOwn(moved(one, [0, back]), one.frame);
  return [...card, ...carried];
}

/**
 * A text that would only keep its distance from a longer headline stays at the card beside it, which that headline doesn't
 * reach. A badge goes down with its text.
 */
function atTheirCards(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  placed: readonly SlideChild[],
): readonly SlideChild[] {
  const now = nowIn(placed);
  const isLowered = (text: TextBlock) =>
    !changed.some(({ id }) => id === text.id) && minY(now(text).frame) > minY(text.frame) + TINY;
  const texts = slide.children.filter(isText);
  const lowered = texts.filter(isLowered);
  const others = texts.filter((text) => !lowered.includes(text)).map(now);
  const isCovered = (text: TextBlock) =>
    others.some((other) => minY(other.frame) < minY(text.frame) && overlaps(other.frame, text.frame));
  const cards = slide.children.filter(isCard);
  const staying = lowered.filter((text) => cards.some((card) => !isMark(card, slide) && standsAt(text, card, cards)));
  if (staying.length === 0 || staying.some(isCovered)) return placed;
  return placed.filter(({ id }) => !staying.some((text) => text.id === id));
}

/** What has made way: the texts of the room, and the cards. */
export function withCardsBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  room: Room,
): readonly SlideChild[] {
  const body = bodyBelow(slide, changed, room);
  if (!body) return withMarksBeside(slide, changed, atTheirCards(slide, changed, room.placed));
  const placed = withMarksBeside(slide, changed, room.placed);
  const now = nowIn(placed);
  const placings = body.units.map((unit) => placingOf(unit, now));
  const heightOf = heightsIn(body, placings, slide.theme);
  const frameOf = (placing: Placing) =>
    belowHeadline({ ...now(placing.child), frame: frameAt(placing, heightOf) }, body, slide.theme);
  const isMoved = (placing: Placing) => !isSameRect(frameOf(placing), placing.own);
  // What keeps its place below a picture that has given some of its height belongs to them, too.
  if (placings.some(isMoved))
    for (const placing of placings) rememberOwn({ ...placing.child, frame: placing.own }, frameOf(placing));
  const lowered = placings.flatMap((placing) => placedAt(placing, frameOf(placing), heightOf, now));
  return [...placed.filter(({ id }) => !lowered.some((child) => child.id === id)), ...lowered];
}
