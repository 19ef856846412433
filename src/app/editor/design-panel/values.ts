// Between what blocks store and what the panel's fields show.

import { minX, minY, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { parseWholeNumber } from "lib/text/number-input";
import { SECOND } from "lib/time";
import { isEndpointLine, isLine, isLocked } from "model/block/core";
import { isFixedAspectSource } from "model/block/image";
import type { Block, Placed, ResolvedBlock, ResolvedSlide } from "model/types";

const withinTurn = (degrees: number) => ((Math.round(degrees) % 360) + 360) % 360;

/** Whole pixels and degrees. */
export function shownLayout({ frame, rotation = 0 }: Placed) {
  const rect = rectToUnits(frame);
  // Adding 0 makes a zero of what was rounded to "-0".
  const whole = (value: number) => Math.round(value) + 0;
  return {
    x: whole(minX(rect)),
    y: whole(minY(rect)),
    width: whole(rectWidth(rect)),
    height: whole(rectHeight(rect)),
    rotation: withinTurn(rotation),
  };
}

/** How a field of degrees writes and reads them: once round is 0. */
export const degrees = {
  format: (value: number) => `${withinTurn(value)}°`,
  parse(text: string): number | undefined {
    const value = parseWholeNumber(text.replace("°", ""));
    return value === undefined ? undefined : withinTurn(value);
  },
};

/** Px. Bar lines are as thick as their frame is high. */
export function lineThickness(line: Block): number {
  if (isEndpointLine(line)) return shownLayout(line).height;
  return Math.round((line.type === "shape" && line.borderWidth) || 1);
}

/** The others keep their proportions always, or never. */
export function canLockProportions(block: Block): boolean {
  if (isLocked(block) || isLine(block)) return false;
  if (block.type === "image") return !isFixedAspectSource(block.url);
  if (block.type === "chart") return block.chartType !== "pie";
  return block.type === "shape" || block.type === "clip" || block.type === "embed";
}

/** Ms of the recording whose frames are offered as the poster of a slide's part. */
export function posterTimes({ start, duration }: { readonly start: number; readonly duration: number }): number[] {
  const later = duration > SECOND ? [0, 1, 2, 3].map((step) => start + SECOND + (step * (duration - SECOND)) / 4) : [];
  return [...new Set([start, ...later].map(Math.trunc))];
}

/** From the front to the back; a group stands for its members. */
export function layersOf({ children, backgroundImage }: ResolvedSlide): readonly ResolvedBlock[] {
  const blocks = children.flatMap((child) => (child.kind === "group" ? child.children : child)).reverse();
  return blocks.sort((a, b) => Number(a.id === backgroundImage) - Number(b.id === backgroundImage));
}
