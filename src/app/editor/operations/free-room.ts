import { REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { pixelFrame } from "model/slide-size";
import type { EdgeRect } from "model/types";

/** Between something and what is put right beside it. */
export const GAP = 0.01;

/** What finds a place by itself keeps off the slide's edges. */
export const inside = pixelFrame(58, 32, 1804, 1016);

/** What is put right beside something may look as if it had missed the edge of what is above it. */
const OUT_OF_LINE = 50;

export interface Room {
  readonly place: EdgeRect;
  /** Of the way there: that of so many px to the right. */
  readonly cost: number;
}

/** A px upwards, in such to the right. */
const UP_COST = 120;

/** As one reads: best further on in the line, else below, and back only when that is near. */
function wayCost(from: EdgeRect, to: EdgeRect, upCost: number): number {
  const [across, down] = [(to.xStart - from.xStart) * REFERENCE_WIDTH, (to.yStart - from.yStart) * REFERENCE_HEIGHT];
  return Math.max(across, -40 * across) + Math.max(10 * down, -upCost * down);
}

export const isWithin = (inner: EdgeRect, outer: EdgeRect) =>
  inner.xStart >= outer.xStart && inner.xEnd <= outer.xEnd && inner.yStart >= outer.yStart && inner.yEnd <= outer.yEnd;

const widened = ({ xStart, xEnd, yStart, yEnd }: EdgeRect, by: number): EdgeRect => ({
  xStart: xStart - by,
  xEnd: xEnd + by,
  yStart: yStart - by,
  yEnd: yEnd + by,
});

/** Each px back costs so much that the nearest place would stop just short of the line. */
function isJustBeside(a: EdgeRect, b: EdgeRect): boolean {
  return a.yStart === b.yStart && Math.abs(a.xStart - b.xStart) * REFERENCE_WIDTH < OUT_OF_LINE;
}

/** Where something covers nothing: there already, or as near as can be. What fills the slide is what things lie on. */
export function freeRoom(start: EdgeRect, others: readonly EdgeRect[], gap = GAP, upCost = UP_COST): Room | undefined {
  const [width, height] = [rectWidth(start), rectHeight(start)];
  const taken = others.filter((other) => !isWithin(inside, other)).map((other) => widened(other, gap));
  const fromTop = taken.toSorted((a, b) => a.yStart - b.yStart);
  const fromBottom = taken.toSorted((a, b) => b.yEnd - a.yEnd);
  const inLine = new Set([start.xStart, ...others.map(({ xStart }) => xStart)]);
  const lefts = [...inLine, ...taken.flatMap(({ xStart, xEnd }) => [xEnd, xStart - width])];
  const linedUp: EdgeRect[] = [];
  let nearest: Room | undefined;
  for (const left of new Set(lefts.filter((one) => one >= inside.xStart && one + width <= inside.xEnd))) {
    const isHit = (top: number, { xStart, xEnd, yStart, yEnd }: EdgeRect) =>
      left < xEnd && left + width > xStart && top < yEnd && top + height > yStart;
    const below = fromTop.reduce((top, other) => (isHit(top, other) ? other.yEnd : top), start.yStart);
    const above = fromBottom.reduce((top, other) => (isHit(top, other) ? other.yStart - height : top), start.yStart);
    for (const top of [below, above]) {
      const place = { xStart: left, xEnd: left + width, yStart: top, yEnd: top + height };
      if (!isWithin(place, inside)) continue;
      const isInLine = inLine.has(left);
      if (isInLine) linedUp.push(place);
      const cost = wayCost(start, place, upCost) + (isInLine ? 0 : OUT_OF_LINE);
      if (cost >= (nearest?.cost ?? Infinity)) continue;
      nearest = { place: (!isInLine && linedUp.find((other) => isJustBeside(other, place))) || place, cost };
    }
  }
  return nearest;
}
