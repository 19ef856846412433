// The frame of a drawing, such as a curve, is mostly empty beside it.
import type { SlideChild } from "app/editor/operations/edit";
import { type Point, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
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

/** Within its frame. What a picture shows there isn't known. */
export function isFilledAt(block: ResolvedBlock, [x, y]: Point): boolean {
  if (block.type !== "shape" || block.shapeType !== "custom-shape") return true;
  const { xStart, yStart } = block.frame;
  const [width, height] = [rectWidth(block.frame), rectHeight(block.frame)];
  const path = new Path2D(customPath(block, { width: width * REFERENCE_WIDTH, height: height * REFERENCE_HEIGHT }));
  const [left, top, boxWidth, boxHeight] = pathViewBox(block);
  const [across, down] = [left + ((x - xStart) / width) * boxWidth, top + ((y - yStart) / height) * boxHeight];
  return new OffscreenCanvas(1, 1).getContext("2d")?.isPointInPath(path, across, down) ?? true;
}
