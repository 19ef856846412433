// The frame of a drawing, such as a curve, is mostly empty beside it.
import type { SlideChild } from "app/editor/operations/edit";
import {
  maxX,
  maxY,
  minX,
  minY,
  type Point,
  REFERENCE_HEIGHT,
  REFERENCE_WIDTH,
  rectHeight,
  rectWidth,
} from "lib/geometry";
import { isVectorImage } from "lib/media";
import { isLocked } from "model/block/core";
import { customPath, pathViewBox } from "model/block/outline";
import type { EdgeRect, ResolvedBlock, ShapeBlock } from "model/types";

export const isDrawing = (block: ResolvedBlock): boolean =>
  (block.type === "image" && isVectorImage(block.url)) ||
  (block.type === "shape" && block.shapeType === "custom-shape");

/** Of the slide's height. */
const THIN = 0.012;

export const isThin = (frame: EdgeRect): boolean => rectHeight(frame) < THIN;

/** A line that is drawn as a flat rectangle. */
export const isRule = (child: SlideChild): child is ShapeBlock =>
  child.kind === "block" &&
  child.type === "shape" &&
  !child.rotation &&
  !isLocked(child) &&
  child.frame.yStart <= child.frame.yEnd &&
  isThin(child.frame);

/** Whether a point within its frame lies on it. What a picture shows there isn't known. */
function fillOf(block: ResolvedBlock): (point: Point) => boolean {
  if (block.type !== "shape" || block.shapeType !== "custom-shape") return () => true;
  const { xStart, yStart } = block.frame;
  const [width, height] = [rectWidth(block.frame), rectHeight(block.frame)];
  const path = new Path2D(customPath(block, { width: width * REFERENCE_WIDTH, height: height * REFERENCE_HEIGHT }));
  const [left, top, boxWidth, boxHeight] = pathViewBox(block);
  const context = new OffscreenCanvas(1, 1).getContext("2d");
  return ([x, y]) => {
    const [across, down] = [left + ((x - xStart) / width) * boxWidth, top + ((y - yStart) / height) * boxHeight];
    return context?.isPointInPath(path, across, down) ?? true;
  };
}

export const isFilledAt = (block: ResolvedBlock, point: Point): boolean => fillOf(block)(point);

/** Measured at so many places in each direction. */
const PLACES = 50;

const placesIn = (start: number, end: number) =>
  Array.from({ length: PLACES + 1 }, (_, index) => start + ((end - start) * index) / PLACES);

/** Where a thing begins below words: a curve may rise only beside them. */
export function topBelow(thing: SlideChild, words: EdgeRect): number {
  const { frame } = thing;
  const top = minY(frame);
  const isDrawn = thing.kind === "block" && thing.type === "shape" && thing.shapeType === "custom-shape";
  if (!isDrawn || thing.rotation || top < minY(words)) return top;
  const isFilled = fillOf(thing);
  const columns = placesIn(Math.max(minX(words), minX(frame)), Math.min(maxX(words), maxX(frame)));
  return placesIn(top, maxY(frame)).find((y) => columns.some((x) => isFilled([x, y]))) ?? maxY(frame);
}
