// What is written into a table may need more height than is left below it.
import { GAP } from "app/editor/operations/free-room";
import { moved } from "app/editor/operations/placing";
import { rotatedBounds } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { ResolvedSlide, TableBlock } from "model/types";

/** Of the slide; a table that gets higher stops growing down here. */
export const FAR_EDGE = 0.97;

/** Into the free room above it, as far as it has grown past the slide's foot. */
export function movedOffFoot(grown: TableBlock, { frame: before }: TableBlock, slide: ResolvedSlide): TableBlock {
  const tooFar = grown.frame.yEnd - Math.max(before.yEnd, FAR_EDGE);
  if (tooFar <= 0 || grown.rotation || isLocked(grown)) return grown;
  const edgesAbove = slide.children
    .filter(({ id }) => id !== grown.id)
    .map(rotatedBounds)
    .filter(({ xStart, xEnd }) => xStart < grown.frame.xEnd && xEnd > grown.frame.xStart)
    .filter(({ yStart }) => yStart < before.yStart)
    // A card may hold the table. What only reaches into it, like a text that has grown, leaves it no room.
    .map(({ yStart, yEnd }) => (yEnd >= before.yEnd ? yStart : Math.min(yEnd, before.yStart)));
  const room = grown.frame.yStart - GAP - Math.max(0, ...edgesAbove);
  return moved(grown, [0, -Math.min(tooFar, Math.max(0, room))]);
}
