import { REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import type { EdgeRect } from "model/types";

/** px on the reference slide of one stored `fontSize`. */
export const BASE_FONT_SIZE = 40;

export const wholeSlide: EdgeRect = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 };

export function slideHeight(width: number): number {
  return (width * REFERENCE_HEIGHT) / REFERENCE_WIDTH;
}

/** The frame of a box given in px of the reference slide. */
export function pixelFrame(left: number, top: number, width: number, height: number): EdgeRect {
  return {
    xStart: left / REFERENCE_WIDTH,
    xEnd: (left + width) / REFERENCE_WIDTH,
    yStart: top / REFERENCE_HEIGHT,
    yEnd: (top + height) / REFERENCE_HEIGHT,
  };
}

/** A frame of so many px in the middle of the slide. */
export function centeredPixels(width: number, height: number): EdgeRect {
  return pixelFrame((REFERENCE_WIDTH - width) / 2, (REFERENCE_HEIGHT - height) / 2, width, height);
}
