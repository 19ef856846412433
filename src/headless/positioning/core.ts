import { clamp } from "lib/number";

/** A point of a rectangle. The last four are the corners of something that stands beside its anchor. */
export type Corner = keyof typeof CORNERS;
/** px on all sides, or as in CSS. */
export type Margin = number | readonly number[];
export type Strategy = "ignore-overflow" | "corner-adjust" | "adjust-xy";

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Box extends Size {
  readonly left: number;
  readonly top: number;
}

/** As fractions of width and height. */
const CORNERS = {
  "top-left": [0, 0],
  top: [0.5, 0],
  "top-right": [1, 0],
  left: [0, 0.5],
  center: [0.5, 0.5],
  right: [1, 0.5],
  "bottom-left": [0, 1],
  bottom: [0.5, 1],
  "bottom-right": [1, 1],
  "left-top": [0, 0],
  "right-top": [1, 0],
  "left-bottom": [0, 1],
  "right-bottom": [1, 1],
} as const;

export interface Placing {
  /** The anchor's point and the element's point that comes to lie on it; one alone: outside the anchor at that point */
  readonly position: Corner | readonly [anchor: Corner, element: Corner];
  /** corner-adjust: to the other side when it doesn't fit, then moved into view; adjust-xy: moved into view */
  readonly strategy?: Strategy;
  /** Distance, 5 */
  readonly delta?: Margin;
}

function fractions(position: Placing["position"]) {
  if (typeof position !== "string") return { anchor: CORNERS[position[0]], element: CORNERS[position[1]] };
  const [x, y] = CORNERS[position];
  const beside = position.startsWith("left") || position.startsWith("right");
  return { anchor: CORNERS[position], element: beside ? ([1 - x, y] as const) : ([x, 1 - y] as const) };
}

function sides(margin: Margin) {
  const [top = 0, right = top, bottom = top, left = right] = typeof margin === "number" ? [margin] : margin;
  return { top, right, bottom, left };
}

type Span = readonly [start: number, length: number];

/** Across and down are placed by the same rules, each for itself. */
interface Axis {
  readonly anchor: Span;
  readonly view: Span;
  readonly length: number;
  readonly anchorAt: number;
  readonly elementAt: number;
  readonly margins: readonly [before: number, after: number];
}

function startOn({ anchor, length, anchorAt, elementAt, margins }: Axis): number {
  const margin = elementAt === 0 ? margins[0] : elementAt === 1 ? -margins[1] : 0;
  return anchor[0] + anchor[1] * anchorAt - length * elementAt + margin;
}

function mirrored(axis: Axis): Axis {
  const [before, after] = axis.margins;
  return { ...axis, anchorAt: 1 - axis.anchorAt, elementAt: 1 - axis.elementAt, margins: [after, before] };
}

function movedIntoView(start: number, { view, length }: Axis): number {
  return clamp(start, view[0], Math.max(view[0], view[0] + view[1] - length));
}

function placeOn(axis: Axis, strategy: Strategy): number {
  const wanted = startOn(axis);
  if (strategy === "ignore-overflow") return wanted;
  if (strategy === "adjust-xy") return movedIntoView(wanted, axis);
  const other = mirrored(axis);
  const fitting = [wanted, startOn(other)].find((start) => movedIntoView(start, axis) === start);
  // Where neither side has room, the side asked for is kept, with the margins of the last try.
  return fitting ?? movedIntoView(startOn({ ...axis, margins: other.margins }), axis);
}

/** Where an element of this size goes, in the coordinates of anchor and viewport. */
export function place(anchor: Box, size: Size, viewport: Box, placing: Placing): Box {
  const { position, strategy = "ignore-overflow", delta = 5 } = placing;
  const at = fractions(position);
  const margin = sides(delta);
  const across: Axis = {
    anchor: [anchor.left, anchor.width],
    view: [viewport.left, viewport.width],
    length: size.width,
    anchorAt: at.anchor[0],
    elementAt: at.element[0],
    margins: [margin.left, margin.right],
  };
  const down: Axis = {
    anchor: [anchor.top, anchor.height],
    view: [viewport.top, viewport.height],
    length: size.height,
    anchorAt: at.anchor[1],
    elementAt: at.element[1],
    margins: [margin.top, margin.bottom],
  };
  return { left: placeOn(across, strategy), top: placeOn(down, strategy), width: size.width, height: size.height };
}

export type Output = "inset" | "translate" | "translate3d";

/** Pins the sides that face the anchor, so that the element grows away from it. */
export function pinnedStyle(box: Box, anchor: Box, parent: Box, output: Output): { inset: string; transform?: string } {
  const toRight = box.left + box.width / 2 > anchor.left + anchor.width / 2;
  const below = box.top + box.height / 2 > anchor.top + anchor.height / 2;
  const x = toRight ? box.left - parent.left : parent.left + parent.width - box.left - box.width;
  const y = below ? box.top - parent.top : parent.top + parent.height - box.top - box.height;
  const inset = (across: number, down: number) =>
    [below && `${down}px`, !toRight && `${across}px`, !below && `${down}px`, toRight && `${across}px`]
      .map((side) => side || "auto")
      .join(" ");
  if (output === "inset") return { inset: inset(x, y) };
  const shift = `${toRight ? x : -x}px,${below ? y : -y}px`;
  return { inset: inset(0, 0), transform: output === "translate" ? `translate(${shift})` : `translate3d(${shift},0)` };
}
