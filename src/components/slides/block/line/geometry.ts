import { roundTo } from "lib/geometry";
import { clamp } from "lib/number";
import type { ShapeBlock } from "model/types";

/** Of an arrow's head, in widths of its stroke. */
const HEAD_LENGTH = 5;

export interface Box {
  readonly width: number;
  readonly height: number;
}

export interface ArrowLine {
  readonly x1: number;
  readonly y1: number;
  readonly x2: number;
  readonly y2: number;
  /** Shorter than its heads: it only gives them their direction, and isn't drawn. */
  readonly headsOnly: boolean;
}

/** What a head takes of the box's diagonal, across and down. */
export function headInsets({ width, height }: Box, strokeWidth: number): readonly [x: number, y: number] {
  const angle = Math.atan2(width, height);
  return [HEAD_LENGTH * Math.sin(angle) * strokeWidth, HEAD_LENGTH * Math.cos(angle) * strokeWidth];
}

/** From the head at the top right to the other end. */
export function arrowLine({ width, height }: Box, [x, y]: readonly [number, number], heads: 1 | 2): ArrowLine {
  const [tailX, tailY] = heads === 2 ? [x, height - y] : [0, height];
  if (width - heads * x > 0) return { x1: width - x, y1: y, x2: tailX, y2: tailY, headsOnly: false };
  const [x2, y2] = heads === 2 ? [width / 2, height / 2] : [0, height];
  return { x1: x2 + 1, y1: y2 - Math.min(height / width, 5), x2, y2, headsOnly: true };
}

/** Dots or dashes that begin and end with the line, whatever its length. */
export function dashPattern({ width, height }: Box, style: ShapeBlock["strokeStyle"]) {
  if (style !== "dotted" && style !== "dashed") return {};
  const length = width - height;
  // Thin dots would vanish, so they are drawn a little long.
  const dash = 1.3 * height * (style === "dotted" ? 1 - Math.log(clamp(height, 1, 4)) / Math.log(4) : 1);
  const count = Math.max(
    2,
    Math.floor(style === "dotted" ? (length * 0.59) / (dash + height) : (length * 0.41) / dash),
  );
  const gap = Math.max(0, roundTo((length - count * dash) / (count - 1), 2));
  return {
    strokeDasharray: `${roundTo(dash, 3)} ${gap}`,
    strokeDashoffset: -height / 2,
    strokeLinecap: style === "dotted" ? ("round" as const) : ("square" as const),
  };
}
