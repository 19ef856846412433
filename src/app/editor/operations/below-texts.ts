// A headline that needs another line would lie on the chart below it, or behind the table. These make way at their upper
// edge, and take their place again once the line is gone.
import { withRoomForText } from "app/data/table/dom";
import { downAgain } from "app/data/table/foot";
import { rememberRows, rowsBefore } from "app/data/table/own-sizes";
import { withSizes } from "app/data/table/resize";
import { isBesideWords } from "app/editor/operations/beside-words";
import { gapBelow, isInto, nowIn } from "app/editor/operations/body-below";
import { withCardsBelow } from "app/editor/operations/cards-below";
import { EDGE, FOOT } from "app/editor/operations/closing-up";
import { type Standing, sharesColumns } from "app/editor/operations/columns";
import { fitToContent } from "app/editor/operations/dom";
import { blocksById, isText, type SlideChild } from "app/editor/operations/edit";
import { inEvenRows } from "app/editor/operations/even-rows";
import { knownRoom } from "app/editor/operations/known-rooms";
import { inOwnLetters, inSmallerLetters, rememberSize } from "app/editor/operations/letter-sizes";
import { isSame, TINY } from "app/editor/operations/making-way";
import { raisedOffFoot } from "app/editor/operations/off-foot";
import { raisedToPictures } from "app/editor/operations/on-cards";
import { inOwnRoom, isBelow, rememberOwn } from "app/editor/operations/own-room";
import { moved } from "app/editor/operations/placing";
import { type Room, withRoom } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { minY, rectHeight } from "lib/geometry";
import { isLocked } from "model/block/core";
import { relayout } from "model/chart/core";
import type { ChartBlock, ResolvedSlide, ResolvedTheme, TableBlock, TextBlock } from "model/types";

type Yielding = ChartBlock | TableBlock;

/** Of its height. Rather a few words on a chart than one that nobody can read. */
const LEAST_SHARE = 0.6;
/** Large letters hang out of their lines. */
const GAP = 0.025;

export const isYielding = (child: SlideChild): child is Yielding =>
  child.kind === "block" &&
  (child.type === "chart" || child.type === "table") &&
  !child.rotation &&
  !isLocked(child) &&
  child.frame.yStart < child.frame.yEnd;

/** How far down it may go: to what stands below it, or to the slide's foot. `end`: where it has ended so far. */
function footBelow(own: Yielding, end: number, { children }: ResolvedSlide): number {
  const { yStart } = own.frame;
  // By itself a table may be too high for the slide.
  const yEnd = Math.min(own.frame.yEnd, end);
  const middle = (yStart + yEnd) / 2;
  const below = children
    .filter((child) => child.id !== own.id && sharesColumns(child, own))
    .map(({ frame }) => minY(frame));
  return Math.max(yEnd, Math.min(FOOT, ...below.filter((top) => top > middle).map((top) => top - GAP)));
}

/** As it is while no text needs its room, with the words that a table has by now. */
function byItself(child: Yielding, slide: ResolvedSlide): Yielding {
  const own = inOwnRoom(child);
  if (own.type !== "table" || child.type !== "table") return own;
  const rows = rowsBefore(child);
  const isWritten = rows && !isEqual(rows, own.sizes?.rows);
  const table = isWritten ? withSizes(inOwnLetters(own), { rows }) : own;
  if (table === child) return child;
  // Its rows may be those that it had in smaller letters.
  const grown = withRoomForText(table, slide.theme);
  const whole = rectHeight(grown.frame) > rectHeight(table.frame) + TINY ? grown : table;
  // It may have gone up for words that are no longer there.
  return downAgain(whole, footBelow(whole, child.frame.yEnd, slide));
}

/** With all its rows between the text and the slide's foot, if need be in smaller letters. */
function loweredTable(own: TableBlock, top: number, foot: number, theme: ResolvedTheme): TableBlock {
  const { frame } = own;
  // Rather on a footer than on a headline.
  const lowest = Math.max(foot, EDGE);
  const yEnd = Math.max(top, Math.min(top + rectHeight(frame), foot));
  const placed = (sized: TableBlock) => fitToContent({ ...sized, frame: { ...frame, yStart: top, yEnd } }, theme);
  const endsAbove = (end: number) => (sized: TableBlock) => placed(sized).frame.yEnd < end + TINY;
  const sizes = inSmallerLetters(own, theme);
  const sized = sizes.find(endsAbove(foot)) ?? sizes.find(endsAbove(lowest)) ?? sizes.at(-1) ?? own;
  if (sized.fontSize !== own.fontSize) rememberSize(own, sized);
  const table = placed(sized);
  rememberRows(own, table);
  return moved(table, [0, Math.min(0, lowest - table.frame.yEnd)]);
}

/** Whole if there is room below it, and otherwise a little lower. */
function lowered(own: Yielding, top: number, foot: number, theme: ResolvedTheme): Yielding {
  if (own.type === "table") return loweredTable(own, top, foot, theme);
  const { frame } = own;
  const height = rectHeight(frame);
  const yStart = Math.min(top, foot - height * LEAST_SHARE);
  return relayout({ ...own, frame: { ...frame, yStart, yEnd: Math.min(yStart + height, foot) } });
}

/**
 * What was changed, and all that makes way for it. A text that was moved by hand is meant to lie where it was put.
 * `isReplay`: what is below a text may have gone back to where a longer one had pushed it.
 */
function withWayBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  room: Room,
  isReplay: boolean,
): readonly SlideChild[] {
  const withCards = withCardsBelow(slide, changed, room);
  const [before, now] = [nowIn(room.placed), nowIn(withCards)];
  const hasGrown = (text: TextBlock) =>
    now(text) !== text &&
    (isReplay || !changed.includes(now(text)) || !isSame(rectHeight(now(text).frame), rectHeight(text.frame)));
  const texts = slide.children.filter(isText);
  const places = { now, atRest: nowIn(room.resting ?? []) };

  const yielding = slide.children.filter(isYielding).flatMap((child) => {
    const isOnLowered = now(child) !== before(child);
    if (isOnLowered) return [];
    const above = texts.filter((text) => isBelow(child, text));
    const back = inOwnRoom(child);
    const isReleased = back !== child && isSame(now(child).frame.yStart, back.frame.yStart);
    if (!isReleased && !above.some(hasGrown)) return [];
    const own = byItself(now(child), slide);
    const foot = footBelow(own, Math.min(child.frame.yEnd, now(child).frame.yEnd), slide);
    const { yStart } = own.frame;
    const ends = above
      .filter((text) => isInto(text, yStart, places, slide.theme) && !isBesideWords(own, now(text), slide.theme))
      .map((text) => now(text).frame.yEnd + Math.max(GAP, gapBelow(text, yStart, places)));
    if (ends.length === 0 && own.frame.yEnd < foot + TINY) return own === child ? [] : own;
    const lower = lowered(own, Math.max(yStart, ...ends), foot, slide.theme);
    rememberOwn(own, lower.frame);
    return lower;
  });
  return [...withCards.filter(({ id }) => !yielding.some((child) => child.id === id)), ...yielding];
}

/** The room of all that makes way. Texts that have gone down with their cards rest there. */
export function reckonRoomBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  asked: Room,
  isReplay = false,
): Room {
  const even = { ...asked, placed: inEvenRows(slide, asked) };
  const room = { ...asked, placed: raisedToPictures(slide, raisedOffFoot(slide, even, changed)) };
  const lowered = withWayBelow(slide, changed, room, isReplay);
  const texts = blocksById(slide.children);
  const [before, now] = [nowIn(room.placed), nowIn(lowered)];
  const wayOf = ({ id }: Standing) => {
    const text = texts[id];
    // One that stays at the card beside it rests where it did.
    return text && now(text) !== text ? now(text).frame.yStart - before(text).frame.yStart : 0;
  };
  return { placed: lowered, resting: room.resting?.map((rest) => moved(rest, [0, wayOf(rest)])) };
}

/** As when the slide had these words before, or reckoned anew. */
export const withRoomBelow = (
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  asked: Room,
  isReplay = false,
): Room => (asked.resting && knownRoom(slide, changed)) ?? reckonRoomBelow(slide, changed, asked, isReplay);

/** What was changed, and all that makes way for texts that take other room by it. */
export function makeRoom(db: AppState, slide: ResolvedSlide, changed: readonly SlideChild[]): Room {
  const room = withRoom(db, slide, changed);
  return room.resting ? withRoomBelow(slide, changed, room) : room;
}

/** The same, whatever the slide has looked like before. */
export function reckonRoom(db: AppState, slide: ResolvedSlide, changed: readonly SlideChild[]): Room {
  const room = withRoom(db, slide, changed);
  return room.resting ? reckonRoomBelow(slide, changed, room) : room;
}
