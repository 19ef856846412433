// A bar line runs along the middle of its frame, which is as high as the line is thick.
import type { Modifiers } from "app/editor/canvas/interaction";
import { turnedTo } from "app/editor/canvas/rotation";
import { boundsOf, type Scene, type StepResult, snapDistance, snapTargets } from "app/editor/canvas/scene";
import { extendGuides, type GuidePair, snapOffset, snapPoint } from "app/editor/canvas/snapping";
import {
  angle,
  center,
  distance,
  type Point,
  REFERENCE_WIDTH,
  rectHeight,
  rotatePoint,
  rotateVector,
  roundTo,
  scalePoint,
  unscalePoint,
} from "lib/geometry";
import type { Placed, ResolvedBlock } from "model/types";

export type LineEnd = "xStart" | "xEnd";

/** Px: nearer to level or upright than this, the line is. */
const STRAIGHT_PX = 10;

export function endPoint({ frame, rotation = 0 }: Placed, end: LineEnd): Point {
  return rotatePoint([frame[end], center(frame)[1]], center(frame), rotation);
}

/** As thick as before. */
export function lineBetween<Line extends Placed>(line: Line, start: Point, end: Point): Line {
  const [from, to] = [scalePoint(start, REFERENCE_WIDTH), scalePoint(end, REFERENCE_WIDTH)];
  const [x, y] = [(start[0] + end[0]) / 2, (start[1] + end[1]) / 2];
  const [across, down] = [Math.max(distance(from, to), 1) / REFERENCE_WIDTH / 2, rectHeight(line.frame) / 2];
  const frame = { xStart: x - across, xEnd: x + across, yStart: y - down, yEnd: y + down };
  return turnedTo({ ...line, frame }, roundTo(angle(from, to), 6));
}

/** `way` in px. The other end stays, with Alt the middle. */
function moveLineEnd<Line extends Placed>(
  line: Line,
  way: Point,
  end: LineEnd,
  canvasWidth: number,
  { alt, shift }: Modifiers,
): Line {
  const pivot = alt ? center(line.frame) : endPoint(line, end === "xEnd" ? "xStart" : "xEnd");
  const [x, y] = endPoint(line, end);
  const before = scalePoint([x - pivot[0], y - pivot[1]], canvasWidth);
  const free: Point = [before[0] + way[0], before[1] + way[1]];
  const isStraight = shift || Math.min(Math.abs(free[0]), Math.abs(free[1])) < STRAIGHT_PX;
  const straight = rotateVector([Math.hypot(...free), 0], Math.round(angle([0, 0], free) / 90) * 90);
  const arm = unscalePoint(isStraight ? straight : free, canvasWidth);
  const dragged: Point = [pivot[0] + arm[0], pivot[1] + arm[1]];
  const other: Point = alt ? [pivot[0] - arm[0], pivot[1] - arm[1]] : pivot;
  return end === "xEnd" ? lineBetween(line, other, dragged) : lineBetween(line, dragged, other);
}

export function dragLineEnd(scene: Scene, line: ResolvedBlock, end: LineEnd): StepResult {
  const { slide, delta, canvasWidth, pointer } = scene;
  const moved = moveLineEnd(line, delta, end, canvasWidth, pointer);
  if (!scene.snaps) return { entities: [moved] };
  const [xs, ys] = snapPoint(endPoint(moved, end), snapTargets(slide, [line]), snapDistance(scene));
  // A level or upright line stays so, and can reach only the guides across it.
  const slope = (moved.rotation ?? 0) % 180;
  const found: GuidePair = [slope === 90 ? [] : xs, slope === 0 ? [] : ys];
  const snapped = moveLineEnd(moved, scalePoint(snapOffset(found), canvasWidth), end, canvasWidth, pointer);
  return { entities: [snapped], guides: extendGuides(boundsOf(snapped), found.flat()) };
}
