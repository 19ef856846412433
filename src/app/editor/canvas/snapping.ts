import { center, maxX, maxY, minX, minY, type Point, REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import type { EdgeRect, EntityId } from "model/types";

/** x is "horizontal". */
export type Axis = "horizontal" | "vertical";

export type GuideLine = "left" | "center" | "right" | "top" | "middle" | "bottom";

/** Positions in fractions. */
export interface Guide {
  readonly line: GuideLine;
  /** At 0 and 1 it attracts and is not drawn. */
  readonly position: number;
  /** "margin": all margin guides show, across the slide. */
  readonly extent: readonly [from: number, to: number] | "margin";
  readonly type: "block" | "slide";
  readonly blockId?: EntityId;
  /** Way that brings the moving line onto the guide. */
  readonly offset?: number;
}

export type GuidePair = readonly [x: readonly Guide[], y: readonly Guide[]];

const MARGIN_PX = 110;
const [MARGIN_X, MARGIN_Y] = [MARGIN_PX / REFERENCE_WIDTH, MARGIN_PX / REFERENCE_HEIGHT];
/** Guides that one move reaches. */
const SAME_MOVE = 0.001;
const ALIGNED = 0.002;
/** Sums of fractions miss a tolerance by their last digit. */
const ROUNDING = 1e-12;

/** Edges before centres. */
const LINES: Readonly<Record<Axis, readonly GuideLine[]>> = {
  horizontal: ["left", "right", "center"],
  vertical: ["top", "bottom", "middle"],
};

const POSITIONS: Readonly<Record<GuideLine, (rect: EdgeRect) => number>> = {
  left: minX,
  center: (rect) => center(rect)[0],
  right: maxX,
  top: minY,
  middle: (rect) => center(rect)[1],
  bottom: maxY,
};

export const linePosition = (rect: EdgeRect, line: GuideLine): number => POSITIONS[line](rect);
export const axisOf = (line: GuideLine): Axis => (LINES.horizontal.includes(line) ? "horizontal" : "vertical");

/** How far the rect reaches along a line of this name. */
export function extentAlong(rect: EdgeRect, line: GuideLine): readonly [from: number, to: number] {
  return axisOf(line) === "horizontal" ? [minY(rect), maxY(rect)] : [minX(rect), maxX(rect)];
}

function slideGuidesAt(positions: Partial<Record<GuideLine, number>>, extent: Guide["extent"]): readonly Guide[] {
  return Object.entries(positions).map(([line, position]) => ({
    line: line as GuideLine,
    position,
    extent,
    type: "slide",
  }));
}

export const marginGuides = slideGuidesAt(
  { left: MARGIN_X, right: 1 - MARGIN_X, top: MARGIN_Y, bottom: 1 - MARGIN_Y },
  "margin",
);

/** Edges, centres, margins. */
export const slideGuides: readonly Guide[] = [
  ...slideGuidesAt({ left: 0, center: 0.5, right: 1, top: 0, middle: 0.5, bottom: 1 }, [0, 1]),
  ...marginGuides,
];

function frameGuide(frame: EdgeRect, line: GuideLine): Guide {
  return { line, position: linePosition(frame, line), extent: extentAlong(frame, line), type: "block" };
}

/** The guides of this name that lie within the tolerance of a value. It runs at every move, so only those are built. */
export function guidesNear(line: GuideLine, value: number, targets: readonly EdgeRect[], tolerance: number): Guide[] {
  const isNear = (position: number) => Math.abs(position - value) <= tolerance + ROUNDING;
  const positionOf = POSITIONS[line];
  return [
    ...targets.filter((frame) => isNear(positionOf(frame))).map((frame) => frameGuide(frame, line)),
    ...slideGuides.filter((guide) => guide.line === line && isNear(guide.position)),
  ].map((guide) => ({ ...guide, offset: guide.position - value }));
}

function guidesOnAxis(moving: EdgeRect, targets: readonly EdgeRect[], axis: Axis, tolerance: number): Guide[] {
  return LINES[axis].flatMap((line) => guidesNear(line, linePosition(moving, line), targets, tolerance));
}

const offsetOf = (guide: Guide) => guide.offset ?? 0;

/** Of equally near ones the first. */
export function nearest(guides: readonly Guide[]): Guide | undefined {
  const isNearer = (guide: Guide, best: Guide) => Math.abs(offsetOf(guide)) < Math.abs(offsetOf(best)) - ROUNDING;
  return guides.reduce<Guide | undefined>((best, guide) => (!best || isNearer(guide, best) ? guide : best), undefined);
}

/** The nearest, and all that the same move reaches. */
function reached(candidates: readonly Guide[]): readonly Guide[] {
  const first = nearest(candidates);
  return first ? candidates.filter((guide) => Math.abs(offsetOf(guide) - offsetOf(first)) <= SAME_MOVE) : [];
}

/** `distance`: tolerance on each axis. */
export function snapRect(
  moving: EdgeRect,
  targets: readonly EdgeRect[],
  { distance = [Infinity, Infinity], orientation }: { readonly distance?: Point; readonly orientation?: Axis },
): GuidePair {
  const on = (axis: Axis, tolerance: number) =>
    orientation && orientation !== axis ? [] : reached(guidesOnAxis(moving, targets, axis, tolerance));
  return [on("horizontal", distance[0]), on("vertical", distance[1])];
}

/** At most one guide on each axis. */
export function snapPoint([x, y]: Point, targets: readonly EdgeRect[], distance: Point): GuidePair {
  const [xs, ys] = snapRect({ xStart: x, xEnd: x, yStart: y, yEnd: y }, targets, { distance });
  return [xs.slice(0, 1), ys.slice(0, 1)];
}

/** The way to the nearest guide on each axis; 0 without one. */
export function snapOffset([xs, ys]: GuidePair): Point {
  return [nearest(xs)?.offset ?? 0, nearest(ys)?.offset ?? 0];
}

const READING_ORDER: readonly GuideLine[] = ["left", "center", "right", "top", "middle", "bottom"];

/** What the rect is aligned with already: the nearest, a block's before the slide's, then what most share. */
export function nearestGuides(
  moving: EdgeRect,
  targets: readonly EdgeRect[],
  type?: Guide["type"],
): readonly [x?: Guide, y?: Guide] {
  function on(axis: Axis): Guide | undefined {
    const all = guidesOnAxis(moving, targets, axis, ALIGNED).filter((guide) => !type || guide.type === type);
    const sharers = ({ line }: Guide) => all.filter((other) => other.line === line).length;
    const ranked = all.toSorted(
      (a, b) =>
        a.type.localeCompare(b.type) ||
        sharers(b) - sharers(a) ||
        READING_ORDER.indexOf(a.line) - READING_ORDER.indexOf(b.line),
    );
    return nearest(ranked);
  }
  return [on("horizontal"), on("vertical")];
}

/** Drawn as far as the moved frame; guides on one line become one. */
export function extendGuides(frame: EdgeRect, guides: readonly Guide[]): readonly Guide[] {
  const joined = new Map<string, Guide>();
  for (const { offset: _, ...guide } of guides) {
    const key = guide.extent === "margin" ? guide.line : `${axisOf(guide.line)} ${guide.position.toFixed(3)}`;
    const earlier = joined.get(key)?.extent;
    const [from, to] = Array.isArray(earlier) ? earlier : extentAlong(frame, guide.line);
    const { extent } = guide;
    joined.set(
      key,
      extent === "margin" ? guide : { ...guide, extent: [Math.min(from, extent[0]), Math.max(to, extent[1])] },
    );
  }
  return [...joined.values()];
}
