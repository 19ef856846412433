import type { LineMarker, ShapeBlock } from "model/types";
import type { View } from "views";

interface Head {
  /** Filled; x runs outwards, the line's end is at 0 0, the unit is the stroke's width. */
  readonly path: string;
  /** How much of the line it replaces. */
  readonly covers: number;
}

const circle = (x: number, radius: number) =>
  `M ${x - radius} 0 a ${radius} ${radius} 0 1 0 ${2 * radius} 0 a ${radius} ${radius} 0 1 0 ${-2 * radius} 0 z`;

const OPEN_ARROW: Head = { path: "M 0.2 0 L -3 3.2 L -3.7 2.5 L -1.2 0 L -3.7 -2.5 L -3 -3.2 z", covers: 0.7 };

const HEADS = new Map<LineMarker | undefined, Head>([
  ["arrow", { path: "M 0 0 L -4.5 2.5 L -4.5 -2.5 z", covers: 4.2 }],
  ["arrow-alt", OPEN_ARROW],
  ["circle", { path: circle(-2.25, 2.25) + circle(-2.25, 1.25), covers: 4 }],
  ["dot", { path: circle(-2, 2), covers: 3 }],
  ["bar", { path: "M 0 -2.5 V 2.5 H -1 V -2.5 z", covers: 0.5 }],
]);

/** In widths of the stroke. */
export function markerLength(marker: LineMarker | undefined): number {
  return HEADS.get(marker)?.covers ?? 0;
}

interface MarkerProps {
  readonly id: string;
  /** Absent: the theme's. */
  readonly color?: string;
}

const Marker: View<MarkerProps & { path: string; refX?: number; refY?: number }> = ({ id, color, path, ...origin }) => (
  <marker
    id={id}
    className="fill-with-stroke-color"
    {...origin}
    markerWidth={5}
    markerHeight={6}
    orient="auto-start-reverse"
    style={{ stroke: "none", fill: color, overflow: "visible" }}
  >
    <path d={path} fillRule="evenodd" />
  </marker>
);

/** The triangle stands beyond the end of its line, the open head on it. */
export const ArrowMarker: View<MarkerProps & { head: ShapeBlock["arrowHead"] }> = ({ head, ...marker }) =>
  head === "triangle" ? (
    <Marker {...marker} path="M 0 0 L 5 3 L 0 6 z" refX={0.03} refY={3} />
  ) : (
    <Marker {...marker} path={OPEN_ARROW.path} refX={-0.6} />
  );

export const EndMarker: View<MarkerProps & { kind: LineMarker | undefined }> = ({ kind, ...marker }) => {
  const head = HEADS.get(kind);
  return head && <Marker {...marker} path={head.path} />;
};
