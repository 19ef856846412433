import type { Point } from "lib/geometry";
import { middleAngle, pointAt, type Slice } from "model/chart/layout/pie";

const FROM_SLICE = 10;
/** From the pie to a line around it, and from there to the next one. */
const WIDEST_GAP = 6;
const STEPS_AROUND = 36;

type Line = readonly Point[];

export interface Way {
  readonly slice: Slice;
  /** At the callout, from the pie's centre. */
  readonly end: Point;
}

const startOf = ({ slice }: Way) => pointAt(middleAngle(slice), slice.outerRadius + FROM_SLICE);

/** How far around the pie a point lies, from the top down on either side. */
const turn = ([x, y]: Point) => Math.atan2(Math.abs(x), -y);

const isDownwards = (way: Way) => turn(way.end) > turn(startOf(way));

/** Above 0 where the line turns clockwise at b. */
const bend = (a: Point, b: Point, c: Point) => (b[0] - a[0]) * (c[1] - b[1]) - (b[1] - a[1]) * (c[0] - b[0]);

/** Where the slice's own ray reaches the height of a callout that stands further out. */
function elbow([startX, startY]: Point, [endX, y]: Point): readonly Point[] {
  const x = (y * startX) / startY;
  return y / startY > 1 && Math.abs(x) < Math.abs(endX) ? [[x, y]] : [];
}

/** Past the outside of obstacles that lie in this order between start and end. */
function shortestLine(start: Point, obstacles: readonly Point[], end: Point): Line {
  const direction = Math.sign(bend([0, 0], start, end));
  return [...obstacles, end].reduce<Line>(
    (line, next) => {
      const last = line.findLastIndex((point, index) => {
        const before = line[index - 1];
        return !before || bend(before, point, next) * direction > 0;
      });
      return [...line.slice(0, last + 1), next];
    },
    [start],
  );
}

/**
 * The lines to the callouts of one side, which come from the top down. None runs over the slices or another line: where
 * a straight one would, it leads around them.
 */
export function calloutLines(ways: readonly Way[]): readonly Line[] {
  const [radius, endX] = [ways[0]?.slice.outerRadius ?? 1, ways[0]?.end[0] ?? 1];
  // Each lies that many times as far from the centre as the one inside it.
  const spread = Math.min(1 + WIDEST_GAP / radius, (Math.abs(endX) / radius) ** (1 / (ways.length + 1)));
  // Of the pie with the lines so far.
  let outline: readonly Point[] = Array.from({ length: STEPS_AROUND + 1 }, (_, step) =>
    pointAt((Math.sign(endX) * step * Math.PI) / STEPS_AROUND, radius * spread),
  );

  const lineOf = (way: Way): Line => {
    const [start, end] = [startOf(way), way.end];
    const fromStart = (point: Point) => Math.abs(turn(point) - turn(start));
    const isPassed = (point: Point) => (turn(point) - turn(start)) * (turn(point) - turn(end)) < 0;
    const passed = outline.filter(isPassed).toSorted((a, b) => fromStart(a) - fromStart(b));
    const line = shortestLine(start, [...elbow(start, end), ...passed], end);
    const beyond = line.slice(0, -1).map(([x, y]): Point => [x * spread, y * spread]);
    outline = [...outline.filter((point) => !isPassed(point)), ...beyond];
    return line;
  };
  // From the pie outwards: of the lines that lead down around it the lowest is the innermost.
  return [...ways.filter((way) => !isDownwards(way)), ...ways.filter(isDownwards).toReversed()].map(lineOf);
}
