/*
 * Follows a path command by command and collects its cubic curves. Each command moves the current
 * point, even one that yields no curve, because the next may start from there or be relative to
 * it.
 */
import type { Point } from "lib/geometry";
import { parsePath } from "lib/svg-path";

type Cubic = readonly [start: Point, first: Point, second: Point, end: Point];

/** The curves with two control points, in absolute coordinates. */
export function cubicCurves(path: string): readonly Cubic[] {
  const curves: Cubic[] = [];
  let reached: Point = [0, 0];
  let subpathStart = reached;
  for (const { command, values } of parsePath(path)) {
    const kind = command.toLowerCase();
    // Lower case means relative: from [10, 20], "h 5" ends at [15, 20] and "H 5" at [5, 20].
    const [originX, originY] = kind === command ? reached : [0, 0];
    const point = (index: number): Point => [originX + (values.at(index) ?? 0), originY + (values.at(index + 1) ?? 0)];
    // The end point is the last pair of values, except for the commands below, which have one
    // value or none.
    let end = point(-2);
    if (kind === "z") end = subpathStart;
    if (kind === "h") end = [originX + (values[0] ?? 0), reached[1]];
    if (kind === "v") end = [reached[0], originY + (values[0] ?? 0)];
    if (kind === "m") subpathStart = end;
    if (kind === "c") curves.push([reached, point(0), point(2), end]);
    if (kind === "s") curves.push([reached, mirroredControl(curves.at(-1), reached), point(0), end]);
    reached = end;
  }
  return curves;
}

function mirroredControl(previous: Cubic | undefined, start: Point): Point {
  // Compares identity, not coordinates: only a curve directly before shares its end array with
  // `start`. A second control at [8, 10] and a start at [10, 10] give [12, 10]; after any other
  // command the control is the start itself.
  return previous?.[3] === start ? [2 * start[0] - previous[2][0], 2 * start[1] - previous[2][1]] : start;
}
