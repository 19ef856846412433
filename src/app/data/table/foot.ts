// What is written into a table may need more height than is left below it.
import { FAR_EDGE } from "app/data/table/resize";
import { findPlaced, type SlideChild } from "app/editor/operations/edit";
import { GAP } from "app/editor/operations/free-room";
import { FOOTER_TOP, TINY } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { rotatedBounds } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { EdgeRect, ResolvedSlide, TableBlock } from "model/types";

const frameOn = (slide: ResolvedSlide, { id, frame }: SlideChild) => findPlaced(slide, [id])[0]?.frame ?? frame;

/** The slide's, or the upper edge of a footer that the table has stood above. */
function footBelow(before: EdgeRect, { children }: ResolvedSlide): number {
  const footers = children.map(rotatedBounds).filter(({ xStart, xEnd, yStart }) => {
    const isFooter = yStart >= Math.max(FOOTER_TOP, before.yEnd);
    return isFooter && xStart < before.xEnd && xEnd > before.xStart;
  });
  return Math.min(FAR_EDGE, ...footers.map(({ yStart }) => yStart - GAP));
}

/** Into the free room above it, as far as it has come past the slide's foot, or a text that makes way for it. */
export function movedOffFoot(grown: TableBlock, slide: ResolvedSlide, placed: readonly SlideChild[]): TableBlock {
  if (grown.rotation || isLocked(grown)) return grown;
  const before = frameOn(slide, grown);
  const foot = footBelow(before, slide);
  const tooFar = placed.map((child) => child.frame.yEnd - Math.max(frameOn(slide, child).yEnd, foot));
  const edgesAbove = slide.children
    .filter(({ id }) => id !== grown.id)
    .map(rotatedBounds)
    .filter(({ xStart, xEnd }) => xStart < grown.frame.xEnd && xEnd > grown.frame.xStart)
    .filter(({ yStart }) => yStart < before.yStart)
    // A card may hold the table. What only reaches into it, like a text that has grown, leaves it no room.
    .map(({ yStart, yEnd }) => (yEnd >= before.yEnd ? yStart : Math.min(yEnd, before.yStart)));
  const room = grown.frame.yStart - GAP - Math.max(0, ...edgesAbove);
  const way = Math.min(Math.max(...tooFar), room);
  return way < TINY ? grown : moved(grown, [0, -way]);
}
