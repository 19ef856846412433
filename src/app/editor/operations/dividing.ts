// What is drawn on a slide tells which texts belong together: rows are cards, or have lines between them.

import { keptEdge, type Standing } from "app/editor/operations/columns";
import { maxX, maxY, minX, minY } from "lib/geometry";
import { alignResizedRect } from "model/block/core";
import { allBlocks } from "model/entities/groups";
import type { EdgeRect, ResolvedSlide } from "model/types";

/** The frames of all but texts, and of tables, which push texts as another text does. */
export type Drawn = readonly EdgeRect[];

export function drawnOn(slide: ResolvedSlide): Drawn {
  return allBlocks(slide).flatMap(({ type, rotation, frame }) =>
    type === "text" || type === "table" || rotation ? [] : frame,
  );
}

/** The height that it keeps while it grows: that of an edge, or of its middle. */
function anchorOf(block: Standing): number {
  const { frame } = block;
  return minY(alignResizedRect({ ...frame, yEnd: frame.yStart }, frame, keptEdge(block), "y"));
}

/** Whether a line lies between two texts, or the edge of a card that only one of them lies on. */
export function isDivided(a: Standing, b: Standing, drawn: Drawn): boolean {
  const [above, below] = [Math.min(anchorOf(a), anchorOf(b)), Math.max(anchorOf(a), anchorOf(b))];
  const middle = (Math.max(minX(a.frame), minX(b.frame)) + Math.min(maxX(a.frame), maxX(b.frame))) / 2;
  const isBetween = (edge: number) => above < edge && edge < below;
  return drawn.some(
    (frame) => minX(frame) < middle && middle < maxX(frame) && (isBetween(minY(frame)) || isBetween(maxY(frame))),
  );
}
