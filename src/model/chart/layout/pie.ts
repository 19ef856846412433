import { pie } from "d3-shape";
import { type Point, roundTo } from "lib/geometry";
import { clamp } from "lib/number";
import type { FilledChart } from "model/chart/core";
import { largest, type Measure, type Sides, type Size, shorten } from "model/chart/layout/labels";
import type { ChartCategory } from "model/chart/layout/series";

export interface Slice {
  readonly category: string;
  readonly value: string;
  readonly innerRadius: number;
  readonly outerRadius: number;
  readonly cornerRadius: number;
  /** Radians, clockwise from the top. */
  readonly startAngle: number;
  readonly endAngle: number;
  readonly padAngle: number;
}

/** From the pie to its labels, as a share of its diameter. */
export const LABEL_DISTANCE = 0.1;
/** Callouts stand at the height of this ring, in radii. */
export const CALLOUT_RING = 1.2;
const WIDEST_PAD = 0.12;

export const middleAngle = ({ startAngle, endAngle }: Slice) => (startAngle + endAngle) / 2;
export const pointAt = (angle: number, radius: number): Point => [Math.sin(angle) * radius, -Math.cos(angle) * radius];

function ring(chart: FilledChart, outerRadius: number) {
  if (!chart.doughnut) return { innerRadius: 0, cornerRadius: 0, padAngle: 0 };
  const share = (value: number) => clamp(value || 0, 0, 1);
  const innerRadius = clamp(10 + share(chart.holeSize) * (outerRadius - 15), 0, outerRadius);
  return {
    innerRadius: roundTo(innerRadius, 2),
    cornerRadius: roundTo((share(chart.pieCornerRadius) * (outerRadius - innerRadius)) / 2, 2),
    padAngle: roundTo(share(chart.padAngle) * WIDEST_PAD, 2),
  };
}

/** Half the width and height of frame and margin, from the pie's centre. */
export function reach([width, height]: Size, [top, right, bottom, left]: Sides): Size {
  return [width / 2 + Math.min(left, right), height / 2 + Math.min(top, bottom)];
}

/**
 * One slice for each usable first value, in the order of the rows. The pie fills the frame, unless its labels need
 * more room than the margin gives.
 */
export function pieSlices(
  chart: FilledChart,
  categories: readonly ChartCategory[],
  frame: Size,
  margin: Sides,
  measure: Measure,
): readonly Slice[] {
  const [reachX, reachY] = reach(frame, margin);
  const room: Size = [Math.max(reachX * 0.45, reachX - Math.min(...frame) * (0.5 + LABEL_DISTANCE)), reachY * 0.25];
  const rows = categories.flatMap(({ label, values: [first] }) => {
    if (first?.value === undefined) return [];
    const category = chart.showCategoryLabels ? shorten(label.text, room, "category-labels", measure) : "";
    return {
      category,
      value: chart.showValueLabels ? shorten(first.text, room, "value-labels", measure) : "",
      size: first.value,
    };
  });

  const isRadial = chart.labelPositioning === "radial";
  const outside = rows.flatMap(({ category, value }) => [
    ...(category ? [measure(category, "category-labels")] : []),
    ...(value && !isRadial ? [measure(value, "value-labels")] : []),
  ]);
  const limits = [
    (reachX - largest(outside.map(([width]) => width))) / (1 + 2 * LABEL_DISTANCE),
    (reachY - largest(outside.map(([, height]) => height))) / CALLOUT_RING,
  ];
  const outerRadius = roundTo(Math.max(1, Math.min(Math.min(...frame) / 2, ...(outside.length > 0 ? limits : []))), 2);

  const shape = { outerRadius, ...ring(chart, outerRadius) };
  const angles = pie<(typeof rows)[number]>()
    .sort(null)
    .value((row) => row.size);
  return angles(rows).map(({ data: { category, value }, startAngle, endAngle }) => ({
    ...shape,
    category,
    value,
    startAngle: roundTo(startAngle, 4),
    // Rounding must not open the circle of a single slice.
    endAngle: rows.length === 1 ? endAngle : roundTo(endAngle, 4),
  }));
}
