// What is written into a table may need more height than is left below it.
import { findPlaced, type SlideChild } from "app/editor/operations/edit";
import { GAP } from "app/editor/operations/free-room";
import { FOOTER_TOP, isSame, TINY } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { rectHeight, rotatedBounds } from "lib/geometry";
import { ownBefore } from "lib/own-before";
import { isLocked } from "model/block/core";
import { FAR_EDGE } from "model/table/widths";
import type { EdgeRect, ResolvedSlide, TableBlock } from "model/types";

const frameOn = (slide: ResolvedSlide, { id, frame }: SlideChild) => findPlaced(slide, [id])[0]?.frame ?? frame;

/** The slide's, or the upper edge of a footer that the table has stood above. */
export function footBelow(before: EdgeRect, { children }: ResolvedSlide): number {
  const footers = children.map(rotatedBounds).filter(({ xStart, xEnd, yStart }) => {
    const isFooter = yStart >= Math.max(FOOTER_TOP, before.yEnd);
    return isFooter && xStart < before.xEnd && xEnd > before.xStart;
  });
  return Math.min(FAR_EDGE, ...footers.map(({ yStart }) => yStart - GAP));
}

/** How far up the table can go, which has stood in `before`. */
function roomAbove({ id, frame }: TableBlock, before: EdgeRect, { children }: ResolvedSlide): number {
  const edgesAbove = children
    .filter((child) => child.id !== id)
    .map(rotatedBounds)
    .filter(({ xStart, xEnd }) => xStart < frame.xEnd && xEnd > frame.xStart)
    .filter(({ yStart }) => yStart < before.yStart)
    // A card may hold the table. What only reaches into it, like a text that has grown, leaves it no room.
    .map(({ yStart, yEnd }) => (yEnd >= before.yEnd ? yStart : Math.min(yEnd, before.yStart)));
  return frame.yStart - GAP - Math.max(0, ...edgesAbove);
}

/** Below a headline. Rows get lower before a new one takes it. */
const AIR = 0.02;

/** Where it may end with more rows, as it will move up then. That may be below the slide. */
export function farthestEnd(table: TableBlock, slide: ResolvedSlide, air = AIR): number {
  const { frame } = table;
  const room = table.rotation || isLocked(table) ? 0 : Math.max(0, roomAbove(table, frame, slide) - air);
  return footBelow(frame, slide) + room;
}

export const lowestEnd = (table: TableBlock, slide: ResolvedSlide): number =>
  Math.min(FAR_EDGE, farthestEnd(table, slide));

/** Where tables began before they went up. */
const known = ownBefore<number>();

function ownTop({ id, frame }: TableBlock): number | undefined {
  const isHere = (top: number) => isSame(top, frame.yStart);
  return (known.find(id, isHere) ?? known.find(id, (_, own) => isHere(own)))?.own;
}

function raised(table: TableBlock, way: number): TableBlock {
  const own = ownTop(table) ?? table.frame.yStart;
  const placed = moved(table, [0, -way]);
  known.remember(table.id, own, placed.frame.yStart);
  return placed;
}

/** Where it has gone up it comes down again, as far as there is room. */
export function downAgain(table: TableBlock, foot: number): TableBlock {
  const { yStart, yEnd } = table.frame;
  const way = Math.min((ownTop(table) ?? yStart) - yStart, foot - yEnd);
  return way > TINY ? raised(table, -way) : table;
}

/**
 * What colleagues write in it moves it up, and lets it come down again: the higher one reaches as far as the other. Where
 * their window puts that right later, the words are the same.
 */
export function rememberRaised(before: TableBlock, after: TableBlock, isWritten: boolean): void {
  const [high, low] = before.frame.yStart < after.frame.yStart ? [before, after] : [after, before];
  if (after.rotation || high.frame.yEnd < low.frame.yEnd - TINY) return;
  // What is known already holds: two people's changes may have moved it too far for a moment.
  const own = ownTop(before) ?? (isWritten ? (ownTop(low) ?? low.frame.yStart) : undefined);
  if (own !== undefined) for (const { id, frame } of [high, low]) known.remember(id, own, frame.yStart);
}

/** Where it began before it went up, whatever is below it there. */
export const atOwnTop = (table: TableBlock): TableBlock =>
  moved(table, [0, (ownTop(table) ?? table.frame.yStart) - table.frame.yStart]);

/** With fewer rows, or fewer words. */
function movedBack(table: TableBlock, slide: ResolvedSlide): TableBlock {
  const before = frameOn(slide, table);
  const isLower = rectHeight(table.frame) < rectHeight(before) - TINY;
  return isLower ? downAgain(table, footBelow(before, slide)) : table;
}

/** Into the free room above it, as far as it has come past the slide's foot, or a text that makes way for it. */
export function movedOffFoot(grown: TableBlock, slide: ResolvedSlide, placed: readonly SlideChild[]): TableBlock {
  if (grown.rotation || isLocked(grown)) return grown;
  const before = frameOn(slide, grown);
  const foot = footBelow(before, slide);
  const tooFar = placed.map((child) => child.frame.yEnd - Math.max(frameOn(slide, child).yEnd, foot));
  const way = Math.min(Math.max(...tooFar), roomAbove(grown, before, slide));
  return way < TINY ? movedBack(grown, slide) : raised(grown, way);
}
