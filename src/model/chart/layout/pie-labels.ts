import type { Point } from "lib/geometry";
import { sum } from "lib/number";
import type { ChartAttributes } from "model/chart/core";
import type { Measure, Sides, Size } from "model/chart/layout/labels";
import { CALLOUT_RING, LABEL_DISTANCE, middleAngle, pointAt, reach, type Slice } from "model/chart/layout/pie";
import { calloutLines, type Way } from "model/chart/layout/pie-lines";
import type { ChartLabelKind } from "model/types";

/** Its middle lies at y. */
export interface PieLabel {
  readonly kind: Exclude<ChartLabelKind, "scale-labels">;
  readonly text: string;
  readonly x: number;
  readonly y: number;
  readonly anchor: "start" | "middle" | "end";
  /** Of its font; 1 */
  readonly scale?: number;
  /** The slice that it lies on. */
  readonly onSlice?: number;
}

export interface PieLabels {
  readonly labels: readonly PieLabel[];
  readonly lines: readonly (readonly Point[])[];
}

const CALLOUT_GAP = 10;

const labelRadius = (slice: Slice) => slice.outerRadius * (1 + 2 * LABEL_DISTANCE);

/** Names around the pie, values on their slices. */
function radialLabels(slices: readonly Slice[], measure: Measure): PieLabels {
  function place(label: Omit<PieLabel, "x" | "y" | "anchor">, at: (size: Size) => Point): PieLabel[] {
    const [x, y] = at(measure(label.text, label.kind));
    return label.text ? [{ ...label, x, y, anchor: "middle" }] : [];
  }
  const labels = slices.flatMap((slice, index) => {
    const angle = middleAngle(slice);
    const [x, y] = pointAt(angle, labelRadius(slice));
    const isWhole = slices.length === 1 && slice.innerRadius === 0;
    const centroid = pointAt(angle, isWhole ? 0 : (slice.innerRadius + slice.outerRadius) / 2);
    return [
      // A long name beside the pie moves outwards, else half of it would lie on the slices.
      ...place({ kind: "category-labels", text: slice.category }, ([width]) => [x + (Math.sin(angle) * width) / 2, y]),
      ...place({ kind: "value-labels", text: slice.value, onSlice: index }, () => centroid),
    ];
  });
  return { labels, lines: [] };
}

interface Callout {
  readonly slice: Slice;
  readonly side: 1 | -1;
  readonly y: number;
  /** How far its texts reach above and below y. */
  readonly above: number;
  readonly below: number;
  readonly scale?: number;
}

function calloutOf(slice: Slice, measure: Measure): Callout {
  const categoryHeight = slice.category ? measure(slice.category, "category-labels")[1] : 0;
  const valueHeight = slice.value ? measure(slice.value, "value-labels")[1] : 0;
  const half = (categoryHeight + valueHeight) / 2;
  const [above, below] = categoryHeight && valueHeight ? [categoryHeight, valueHeight] : [half, half];
  const angle = middleAngle(slice);
  return {
    slice,
    side: angle < Math.PI ? 1 : -1,
    y: Math.round(pointAt(angle, CALLOUT_RING * slice.outerRadius)[1]),
    above,
    below,
  };
}

/** Smaller, where the side is too full for them at their own size. */
function shrunk(side: readonly Callout[], reach: number): readonly Callout[] {
  const room = Math.max(reach, 2 * reach - CALLOUT_GAP * (side.length - 1));
  const scale = Math.min(1, room / sum(side.map(({ above, below }) => above + below)));
  return side.map((callout) => ({ ...callout, scale, above: callout.above * scale, below: callout.below * scale }));
}

/** The callouts of one side, from the top down: apart from each other and within ±reach. */
function pushApart(side: readonly Callout[], reach: number): readonly Callout[] {
  const callouts = shrunk(side, reach);
  const gap = Math.min(CALLOUT_GAP, reach / Math.max(1, side.length - 1));

  const downwards = (callouts: readonly Callout[], from: number) => {
    let free = from;
    return callouts.map((callout) => {
      const y = Math.max(callout.y, free + callout.above);
      free = y + callout.below + gap;
      return { ...callout, y };
    });
  };
  const mirrored = (callouts: readonly Callout[]) =>
    callouts.map((callout) => ({ ...callout, y: -callout.y, above: callout.below, below: callout.above })).reverse();
  const upwards = (callouts: readonly Callout[], from: number) => mirrored(downwards(mirrored(callouts), -from));

  // Outwards from the centre line first, then back from the chart's edges.
  const outwards = [
    ...upwards(
      callouts.filter(({ y }) => y < 0),
      -CALLOUT_GAP,
    ),
    ...downwards(
      callouts.filter(({ y }) => y >= 0),
      callouts.some(({ y }) => y < 0) ? 0 : -reach,
    ),
  ];
  return upwards(downwards(outwards, -reach), reach);
}

const wayTo = ({ slice, side, y }: Callout): Way => ({ slice, end: [side * (Math.round(labelRadius(slice)) - 5), y] });

/** Labels in two columns beside the pie, each with a line to its slice. */
export function calloutLabels(slices: readonly Slice[], reachY: number, measure: Measure): PieLabels {
  const all = slices.filter(({ category, value }) => category || value).map((slice) => calloutOf(slice, measure));
  const onSide = (side: Callout["side"]) => all.filter((callout) => callout.side === side);
  // The slices run down on the right and up on the left.
  const sides = [onSide(1), onSide(-1).toReversed()].map((side) => pushApart(side, reachY));
  const labels = sides.flat().flatMap(({ slice, side, y, above, below, scale }) => {
    const place = { scale, x: side * Math.round(labelRadius(slice)), anchor: side === 1 ? "start" : "end" } as const;
    const both: PieLabel[] = [
      { ...place, kind: "category-labels", text: slice.category, y: slice.value ? y - above / 2 : y },
      { ...place, kind: "value-labels", text: slice.value, y: slice.category ? y + below / 2 : y },
    ];
    return both.filter(({ text }) => text);
  });
  return { labels, lines: sides.flatMap((callouts) => calloutLines(callouts.map(wayTo))) };
}

/** From the pie's centre. */
export function pieLabels(
  { labelPositioning }: ChartAttributes,
  slices: readonly Slice[],
  frame: Size,
  margin: Sides,
  measure: Measure,
): PieLabels {
  return labelPositioning === "radial"
    ? radialLabels(slices, measure)
    : calloutLabels(slices, reach(frame, margin)[1], measure);
}
