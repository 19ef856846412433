/** start > end on an axis: mirrored on that axis. Take functions over Edges for arithmetic that holds in every unit. */
export interface Edges {
  readonly xStart: number;
  readonly xEnd: number;
  readonly yStart: number;
  readonly yEnd: number;
}

/** Never present at run time; keeps the three units apart. */
declare const unit: unique symbol;

/** The stored form: fractions; may reach beyond 0..1. */
export interface EdgeRect extends Edges {
  readonly [unit]?: "fraction";
}

/** Pixels of a canvas W wide: x × W, y × W / (16/9). */
export interface CanvasRect extends Edges {
  readonly [unit]?: "canvas px";
}

/** Pixels of the reference slide: x × 1920, y × 1080. */
export interface ReferenceRect extends Edges {
  readonly [unit]?: "reference px";
}

export type Point = readonly [x: number, y: number];

/** Slides are laid out at this size, in px, and scaled. */
export const REFERENCE_WIDTH = 1920;
export const REFERENCE_HEIGHT = 1080;
const HEIGHT_PER_WIDTH = REFERENCE_HEIGHT / REFERENCE_WIDTH;

function stretch(rect: Edges, x: number, y: number): Edges {
  return { xStart: rect.xStart * x, xEnd: rect.xEnd * x, yStart: rect.yStart * y, yEnd: rect.yEnd * y };
}

/** `width` is the canvas's, in px. */
export function scaleRect(rect: EdgeRect, width: number): CanvasRect {
  return stretch(rect, width, width * HEIGHT_PER_WIDTH);
}

export function unscaleRect(rect: CanvasRect, width: number): EdgeRect {
  const height = width * HEIGHT_PER_WIDTH;
  return {
    xStart: rect.xStart / width,
    xEnd: rect.xEnd / width,
    yStart: rect.yStart / height,
    yEnd: rect.yEnd / height,
  };
}

export function rectToUnits(rect: EdgeRect): ReferenceRect {
  return stretch(rect, REFERENCE_WIDTH, REFERENCE_HEIGHT);
}

export function scalePoint([x, y]: Point, width: number): Point {
  return [x * width, y * width * HEIGHT_PER_WIDTH];
}

export function unscalePoint([x, y]: Point, width: number): Point {
  return [x / width, y / (width * HEIGHT_PER_WIDTH)];
}

// Measures, the same for mirrored rects

export const minX = (rect: Edges): number => Math.min(rect.xStart, rect.xEnd);
export const maxX = (rect: Edges): number => Math.max(rect.xStart, rect.xEnd);
export const minY = (rect: Edges): number => Math.min(rect.yStart, rect.yEnd);
export const maxY = (rect: Edges): number => Math.max(rect.yStart, rect.yEnd);
export const rectWidth = (rect: Edges): number => Math.abs(rect.xEnd - rect.xStart);
export const rectHeight = (rect: Edges): number => Math.abs(rect.yEnd - rect.yStart);
export const aspect = (rect: Edges): number => rectWidth(rect) / rectHeight(rect);
export const center = (rect: Edges): Point => [(rect.xStart + rect.xEnd) / 2, (rect.yStart + rect.yEnd) / 2];

/** But for the last digits: what is reckoned there and back seldom comes to the very same numbers. */
export function isSameRect(one: Edges, other: Edges): boolean {
  return (["xStart", "xEnd", "yStart", "yEnd"] as const).every((edge) => Math.abs(one[edge] - other[edge]) < 1e-7);
}

export const isSameSize = (one: Edges, other: Edges): boolean =>
  [rectWidth, rectHeight].every((size) => Math.abs(size(one) - size(other)) < 1e-9);

/** A rect that has stayed where it was keeps its very numbers: other last digits would pass for somebody's change. */
export const unlessSame = <Rect extends Edges>(rect: Rect, previous: Rect): Rect =>
  isSameRect(rect, previous) ? previous : rect;

export function isSameAspect(a: Edges, b: Edges): boolean {
  return Math.abs(aspect(a) - aspect(b)) <= 0.0001;
}

/** Share of the slide. */
export function normalizedArea(rect: EdgeRect): number {
  return rectWidth(rect) * rectHeight(rect);
}

// Several rects

/** Touching is no overlap. */
export function overlaps(a: Edges, b: Edges): boolean {
  return minX(a) < maxX(b) && maxX(a) > minX(b) && minY(a) < maxY(b) && maxY(a) > minY(b);
}

/** Of the width and height of what lies on a card; it may reach over the edge. */
const LEAST_HELD = 0.8;

export function holdsMost(card: Edges, rect: Edges): boolean {
  const [x, y] = center(rect);
  const isInside = minX(card) < x && x < maxX(card) && minY(card) < y && y < maxY(card);
  const across = Math.min(maxX(card), maxX(rect)) - Math.max(minX(card), minX(rect));
  const down = Math.min(maxY(card), maxY(rect)) - Math.max(minY(card), minY(rect));
  return isInside && across >= LEAST_HELD * rectWidth(rect) && down >= LEAST_HELD * rectHeight(rect);
}

export function pointsBounds(points: readonly Point[]): Edges | undefined {
  if (points.length === 0) return undefined;
  const xs = points.map(([x]) => x);
  const ys = points.map(([, y]) => y);
  return { xStart: Math.min(...xs), xEnd: Math.max(...xs), yStart: Math.min(...ys), yEnd: Math.max(...ys) };
}

/** Nothing for an empty list. Groups and rotation: "model/entities/groups" first. */
export function rectsBounds<Rect extends Edges>(rects: readonly Rect[]): Rect | undefined {
  if (rects.length === 0) return undefined;
  // The search for groups asks this thousands of times, so there is no list of corners in between.
  const bounds = { xStart: Infinity, xEnd: -Infinity, yStart: Infinity, yEnd: -Infinity };
  for (const rect of rects) {
    bounds.xStart = Math.min(bounds.xStart, rect.xStart, rect.xEnd);
    bounds.xEnd = Math.max(bounds.xEnd, rect.xStart, rect.xEnd);
    bounds.yStart = Math.min(bounds.yStart, rect.yStart, rect.yEnd);
    bounds.yEnd = Math.max(bounds.yEnd, rect.yStart, rect.yEnd);
  }
  return bounds as Rect;
}

/** What begins within 0.05 of the slide's height below another stands in its row. */
const ROW = 0.05;

/** Row by row, each from the left. */
export function inReadingOrder<Item extends { readonly frame: EdgeRect }>(items: readonly Item[]): readonly Item[] {
  const fromTop = items.toSorted((a, b) => minY(a.frame) - minY(b.frame));
  const rows = new Map(
    fromTop.map((item) => [item, fromTop.findIndex(({ frame }) => minY(item.frame) - minY(frame) < ROW)]),
  );
  return fromTop.toSorted((a, b) => (rows.get(a) ?? 0) - (rows.get(b) ?? 0) || minX(a.frame) - minX(b.frame));
}

/** From start to start. */
export function offset(a: Edges, b: Edges): Point {
  return [b.xStart - a.xStart, b.yStart - a.yStart];
}

// Mirroring, moving, turning

export const isFlippedX = (rect: Edges): boolean => rect.xStart > rect.xEnd;
export const isFlippedY = (rect: Edges): boolean => rect.yStart > rect.yEnd;

/** Not mirrored. */
export function normalize<Rect extends Edges>(rect: Rect): Rect {
  return { ...rect, xStart: minX(rect), xEnd: maxX(rect), yStart: minY(rect), yEnd: maxY(rect) };
}

export function move<Rect extends Edges>(rect: Rect, [x, y]: Point): Rect {
  return { ...rect, xStart: rect.xStart + x, xEnd: rect.xEnd + x, yStart: rect.yStart + y, yEnd: rect.yEnd + y };
}

/** As if it had been changed as one place was into another. */
export const changedLike = (rect: EdgeRect, from: Edges, to: Edges): EdgeRect => ({
  xStart: rect.xStart + to.xStart - from.xStart,
  xEnd: rect.xEnd + to.xEnd - from.xEnd,
  yStart: rect.yStart + to.yStart - from.yStart,
  yEnd: rect.yEnd + to.yEnd - from.yEnd,
});

function corners({ xStart, xEnd, yStart, yEnd }: Edges): readonly Point[] {
  return [
    [xStart, yStart],
    [xStart, yEnd],
    [xEnd, yEnd],
    [xEnd, yStart],
  ];
}

/** In pixels, clockwise. */
export function rotateVector([x, y]: Point, degrees: number): Point {
  const radians = (degrees * Math.PI) / 180;
  return [x * Math.cos(radians) - y * Math.sin(radians), x * Math.sin(radians) + y * Math.cos(radians)];
}

/** Fractions in and out; the turn is round on the screen, where a fraction of the height is shorter. */
export function rotatePoint([x, y]: Point, [centerX, centerY]: Point, degrees: number): Point {
  const [dx, dy] = rotateVector([x - centerX, (y - centerY) * HEIGHT_PER_WIDTH], degrees);
  return [centerX + dx, centerY + dy / HEIGHT_PER_WIDTH];
}

/** Corners after a turn about the rect's centre. */
export function rotatePoints(rect: EdgeRect, degrees: number): readonly [Point, Point, Point, Point] {
  return corners(rect).map((corner) => rotatePoint(corner, center(rect), degrees)) as [Point, Point, Point, Point];
}

/** Upright box around something turned. */
export function rotatedBounds({ frame, rotation }: { readonly frame: EdgeRect; readonly rotation?: number }): EdgeRect {
  return rotation ? (pointsBounds(rotatePoints(frame, rotation)) ?? frame) : normalize(frame);
}

/** Of vectors of any length. */
export function distance(a: readonly number[], b: readonly number[]): number {
  return Math.hypot(...a.map((value, index) => value - (b[index] ?? 0)));
}

/** Degrees. */
export function angle(from: Point, to: Point): number {
  return (Math.atan2(to[1] - from[1], to[0] - from[0]) * 180) / Math.PI;
}

export function roundTo<Value extends number | Point | Edges>(value: Value, decimals: number): Value;
export function roundTo(value: number | Point | Edges, decimals: number): number | Point | Edges {
  const round = (number: number) => Math.round(number * 10 ** decimals) / 10 ** decimals;
  if (typeof value === "number") return round(value);
  if (!("xStart" in value)) return [round(value[0]), round(value[1])];
  return { xStart: round(value.xStart), xEnd: round(value.xEnd), yStart: round(value.yStart), yEnd: round(value.yEnd) };
}
