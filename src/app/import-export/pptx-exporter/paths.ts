// SVG path data as a geometry of the file format.
import { el, wrap } from "app/import-export/pptx-exporter/xml";
import { type Point, rotateVector } from "lib/geometry";
import { clamp } from "lib/number";
import { parsePath } from "lib/svg-path";

/**
 * An element's name and its points in drawing order: controls first, the end last. mirroredControl
 * relies on this when it takes the last but one.
 */
type Step = readonly [name: string, ...points: Point[]];

/** Coordinates are whole numbers, so the box is made this large. */
const GRID = 100_000;
const DEGREES = 180 / Math.PI;

/** The format's own arcs can't be turned; curves of at most a quarter each come close enough. */
function arcSteps(
  from: Point,
  to: Point,
  [wantedX = 0, wantedY = 0, turn = 0, large, sweep]: readonly number[],
): Step[] {
  // From here on the origin is midway between the ends and the ellipse isn't turned, so the arc
  // runs from (x, y) to (-x, -y).
  const [x, y] = rotateVector([(from[0] - to[0]) / 2, (from[1] - to[1]) / 2], -turn);
  const reach = Math.hypot(x / wantedX, y / wantedY);
  // Equal ends give 0 and a radius of 0 gives Infinity or NaN; a straight line serves for these.
  if (!reach || !Number.isFinite(reach)) return [["a:lnTo", to]];
  // Above 1, the radii are too short to span the ends and grow to fit: ends 10 apart with radii of
  // 4 give 1.25, hence radii of 5.
  const [rx, ry] = [Math.abs(wantedX) * Math.max(reach, 1), Math.abs(wantedY) * Math.max(reach, 1)];
  // Picks one of the two possible centres by the flags. Once the radii have been stretched the
  // root is 0, and the centre is the midpoint.
  const side = (large === sweep ? -1 : 1) * Math.sqrt(Math.max(1 / reach ** 2 - 1, 0));
  const [cx, cy] = [(side * rx * y) / ry, (-side * ry * x) / rx];
  const start = Math.atan2((y - cy) / ry, (x - cx) / rx);
  const end = Math.atan2((-y - cy) / ry, (-x - cx) / rx);
  // The sign is the direction. From 0 to -90 degrees, the span is 270 with sweep and -90 without.
  const span = ((end - start + 2 * Math.PI) % (2 * Math.PI)) - (sweep ? 0 : 2 * Math.PI);
  // Rounded first, so that a hair over 90 degrees doesn't cost a second curve.
  const count = Math.ceil(Math.round(Math.abs(span) * DEGREES) / 90) || 1;
  // The control's distance along the tangent, in radii: about 0.552 for a quarter. It is negative
  // for a negative span, which turns the controls the right way.
  const handle = (4 / 3) * Math.tan(span / count / 4);
  function pointAt(piece: number, along: number): Point {
    const [cos, sin] = [Math.cos(start + (span * piece) / count), Math.sin(start + (span * piece) / count)];
    const [dx, dy] = rotateVector([cx + rx * (cos - along * sin), cy + ry * (sin + along * cos)], turn);
    return [(from[0] + to[0]) / 2 + dx, (from[1] + to[1]) / 2 + dy];
  }
  return Array.from({ length: count }, (_, piece) => [
    "a:cubicBezTo",
    pointAt(piece, handle),
    pointAt(piece + 1, -handle),
    pointAt(piece + 1, 0),
  ]);
}

function pathSteps(path: string): readonly Step[] {
  const steps: Step[] = [];
  let reached: Point = [0, 0];
  let begun = reached;
  // With (10, 10) reached and the last control at (8, 6), this gives (12, 14). After a step of
  // another name it is the reached point itself.
  function mirroredControl(curve: string): Point {
    const last = steps.at(-1);
    const control = last?.[0] === curve ? (last.at(-2) as Point) : reached;
    return [2 * reached[0] - control[0], 2 * reached[1] - control[1]];
  }
  for (const { command, values } of parsePath(path)) {
    const kind = command.toLowerCase();
    // A lower-case command counts from the point reached, an upper-case one from the origin.
    const [x, y] = kind === command ? reached : [0, 0];
    // Index -2 reads the last two values, where most commands keep their end.
    const point = (index: number): Point => [x + (values.at(index) ?? 0), y + (values.at(index + 1) ?? 0)];
    const ends: Readonly<Record<string, Point>> = {
      h: [point(0)[0], reached[1]],
      v: [reached[0], y + (values[0] ?? 0)],
      z: begun,
    };
    const end = ends[kind] ?? point(-2);
    if (kind === "m") begun = end;
    const curves: Readonly<Record<string, () => Step[]>> = {
      m: () => [["a:moveTo", end]],
      z: () => [["a:close"]],
      c: () => [["a:cubicBezTo", point(0), point(2), end]],
      s: () => [["a:cubicBezTo", mirroredControl("a:cubicBezTo"), point(0), end]],
      q: () => [["a:quadBezTo", point(0), end]],
      t: () => [["a:quadBezTo", mirroredControl("a:quadBezTo"), end]],
      a: () => arcSteps(reached, end, values),
    };
    steps.push(...(curves[kind]?.() ?? [["a:lnTo", end] as const]));
    // After a close, this is the start of the subpath, from which relative commands go on.
    reached = end;
  }
  return steps;
}

/** The view box is stretched over the shape. */
export function pathGeometry(
  path: string,
  [left, top, width, height]: readonly [number, number, number, number],
): string {
  // In a view box 24 wide that starts at 0, an x of 12 becomes 50,000. A side of 0 counts as 1 to
  // avoid dividing by it.
  const onGrid = (length: number, side: number) => clamp((length / (side || 1)) * GRID, -1000 * GRID, 1000 * GRID);
  const pointXml = ([x, y]: Point) => el("a:pt", { x: onGrid(x - left, width), y: onGrid(y - top, height) });
  const steps = pathSteps(path).map(([name, ...points]) => wrap(name, points.map(pointXml)));
  return wrap(
    "a:custGeom",
    ["a:avLst", "a:gdLst", "a:ahLst", "a:cxnLst"].map((name) => el(name)),
    el("a:rect", { l: "l", t: "t", r: "r", b: "b" }),
    wrap("a:pathLst", el("a:path", { w: GRID, h: GRID }, steps)),
  );
}
