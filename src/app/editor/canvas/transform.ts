// How a frame changes when one of its handles moves: turned or mirrored, about the opposite side or the centre.
import { type Handle, opposite } from "app/editor/canvas/interaction";
import {
  center,
  type Point,
  REFERENCE_HEIGHT,
  REFERENCE_WIDTH,
  rectHeight,
  rectWidth,
  rotatePoint,
  rotateVector,
  scalePoint,
} from "lib/geometry";
import type { EdgeRect, Placed } from "model/types";

export interface Scaling {
  /** The point that stays. */
  readonly origin: Point;
  /** Negative: mirrored. */
  readonly factors: Point;
  /** Of the axes along which it is scaled, 0 */
  readonly pivotRotation?: number;
}

/** One step of a resize; `delta` in px of the canvas. */
export interface ResizeOptions {
  readonly direction: Handle;
  readonly aspectLock: boolean;
  readonly fromCenter: boolean;
  readonly delta: Point;
  readonly canvasWidth: number;
  /** Px of the reference slide. With it a frame stops there, and isn't mirrored. */
  readonly minSize?: number;
  /** Shared by all, when several are resized. */
  readonly scaling?: Scaling;
}

/** Where the handle sits on the unturned frame. */
export function handlePoint(frame: EdgeRect, { x, y }: Handle): Point {
  const middle = center(frame);
  return [x ? frame[x] : middle[0], y ? frame[y] : middle[1]];
}

export function originOf(frame: EdgeRect, { x, y }: Handle, fromCenter: boolean): Point {
  return handlePoint(frame, fromCenter ? {} : { x: x && opposite[x], y: y && opposite[y] });
}

/** `arm`: from the origin to the handle. */
function freeFactors(arm: Point, way: Point): Point {
  return [arm[0] === 0 ? 1 : 1 + way[0] / arm[0], arm[1] === 0 ? 1 : 1 + way[1] / arm[1]];
}

/** Only the way along the arm counts. An axis that the handle doesn't move is never mirrored. */
function lockedFactors([x, y]: Point, way: Point): Point {
  const factor = 1 + (way[0] * x + way[1] * y) / (x * x + y * y);
  if (Number.isNaN(factor)) return [1, 1];
  return [x === 0 ? Math.abs(factor) : factor, y === 0 ? Math.abs(factor) : factor];
}

/** A frame without width or height could never be made larger again. */
function atLeast(factor: number, size: number, minSize: number | undefined): number {
  const least = Math.min(1, (minSize ?? 1) / size);
  return minSize === undefined && factor < 0 ? Math.min(factor, -least) : Math.max(factor, least);
}

export function scalingOf({ frame, rotation = 0 }: Placed, options: ResizeOptions): Scaling {
  const { direction, canvasWidth, minSize, aspectLock } = options;
  const origin = originOf(frame, direction, options.fromCenter);
  const handle = handlePoint(frame, direction);
  const arm = scalePoint([handle[0] - origin[0], handle[1] - origin[1]], canvasWidth);
  const [x, y] = (aspectLock ? lockedFactors : freeFactors)(arm, rotateVector(options.delta, -rotation));
  const [width, height] = [rectWidth(frame) * REFERENCE_WIDTH, rectHeight(frame) * REFERENCE_HEIGHT];
  const [across, down] = aspectLock ? [Math.max(width, height), Math.max(width, height)] : [width, height];
  return { origin, factors: [atLeast(x, across, minSize), atLeast(y, down, minSize)], pivotRotation: rotation };
}

export function scaledPoint([x, y]: Point, { origin, factors }: Scaling): Point {
  return [origin[0] + (x - origin[0]) * factors[0], origin[1] + (y - origin[1]) * factors[1]];
}

/** The frame that, turned about its new centre, has its corners where the scaling takes them on the screen. */
export function transformFrame(frame: EdgeRect, rotation: number, scaling: Scaling): EdgeRect {
  const { pivotRotation = 0 } = scaling;
  const turned = (point: Point, about: Point, degrees: number) =>
    degrees ? rotatePoint(point, about, degrees) : point;
  const pivot = center(frame);
  const scaled = (corner: Point) =>
    turned(scaledPoint(turned(corner, pivot, rotation - pivotRotation), scaling), pivot, pivotRotation);
  const [start, end] = [scaled([frame.xStart, frame.yStart]), scaled([frame.xEnd, frame.yEnd])];
  const middle: Point = [(start[0] + end[0]) / 2, (start[1] + end[1]) / 2];
  const [[xStart, yStart], [xEnd, yEnd]] = [turned(start, middle, -rotation), turned(end, middle, -rotation)];
  return { xStart, xEnd, yStart, yEnd };
}

/** Among several, each keeps its own middle on an axis that the handle doesn't move. */
export function scalingFor(entity: Placed, options: ResizeOptions): Scaling {
  const { scaling, direction } = options;
  if (!scaling) return scalingOf(entity, options);
  const [x, y] = center(entity.frame);
  return { ...scaling, origin: [direction.x ? scaling.origin[0] : x, direction.y ? scaling.origin[1] : y] };
}

export function resizeFrame(entity: Placed, options: ResizeOptions): EdgeRect {
  return transformFrame(entity.frame, entity.rotation ?? 0, scalingFor(entity, options));
}

/** A way on the screen, px, as seen from inside the turned and mirrored frame. */
export function wayInside({ frame, rotation = 0 }: Placed, way: Point): Point {
  const [x, y] = rotateVector(way, -rotation);
  return [frame.xStart > frame.xEnd ? -x : x, frame.yStart > frame.yEnd ? -y : y];
}
