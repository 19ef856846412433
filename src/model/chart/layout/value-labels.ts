/*
 * Turns the plotted points of a chart into value labels with a place, colours and a hidden flag.
 * Heights run from the plot's top downwards, so a smaller y lies higher. A point first gets a
 * plain label, or none if it has no value or lies above the plot. Bars then settle each label
 * alone, against the size and colour of its bar. In other charts the labels are grouped by
 * category, since those share a column and may have to move apart.
 */
import { groupBy } from "lib/collections";
import { BLACK, contrastColor, getBrightness, isReadable, WHITE } from "lib/color";
import { clamp } from "lib/number";
import { chartTypeInfo } from "model/chart/core";
import type { ChartPoint, PlottedChart } from "model/chart/layout/cartesian";
import { LABEL_OFFSET, type LabelSizes, type Size } from "model/chart/layout/labels";
import type { Color } from "model/types";

/** It stands on its point; a negative one hangs from it; a centred one lies around it. */
export interface ValueLabel {
  readonly x: number;
  readonly y: number;
  readonly text: string;
  readonly seriesIndex: number;
  readonly categoryIndex: number;
  readonly negative: boolean;
  readonly centered?: boolean;
  readonly hidden: boolean;
  readonly color?: Color;
  readonly stroke?: Color;
}

const BRIGHT = 122;

function defaultLabel(point: ChartPoint, seriesIndex: number, plotHeight: number): ValueLabel | undefined {
  const { x, y1, value, categoryIndex } = point;
  // A value right at a fixed maximum may miss the plot's top by a rounding error.
  if (value.value === undefined || y1 < -0.001) return undefined;
  const negative = value.value < 0;
  // A point below the plot keeps its label, held at the bottom edge: in a plot 300 high, a
  // positive value with y1 at 340 is labelled at 280.
  const y = Math.min(y1, plotHeight) + (negative ? LABEL_OFFSET : -LABEL_OFFSET);
  return { x, y, text: value.text, seriesIndex, categoryIndex, negative, hidden: false };
}

/** Across the bar and along it. */
export function uprightSize(chart: PlottedChart, text: string, labels: LabelSizes): Size {
  // A text without a measured size counts as 0 wide but keeps the common label height.
  const [width, height] = labels.values.get(text) ?? [0, labels.valueLabelHeight];
  return chartTypeInfo(chart).horizontal ? [height, width] : [width, height];
}

function barLabelColor(chart: PlottedChart, bar: Color, centered: boolean): Color | undefined {
  if (chart.labelColor === "auto") return getBrightness(bar) > BRIGHT ? BLACK : WHITE;
  // The theme's text colour was chosen for the slide's background, not for the inside of a bar.
  const isLost = centered && !chart["value-labels/font-color"] && chart.textColor && !isReadable(chart.textColor, bar);
  return isLost ? contrastColor(bar) : undefined;
}

function barLabel(
  chart: PlottedChart,
  label: ValueLabel,
  point: ChartPoint,
  [across, along]: Size,
  barWidth: number,
): ValueLabel {
  const bar = chart.seriesColors[label.seriesIndex] ?? BLACK;
  // Cutting both ends to the plot centres the label on the visible part of the bar: y0 at 340 and
  // y1 at 100 in a plot 300 high give 200, not 220.
  const [y0, y1] = [clamp(point.y0, 0, chart.height), clamp(point.y1, 0, chart.height)];
  const centered = chart.labelPosition === "center";
  const color = barLabelColor(chart, bar, centered);
  const shown = color ?? chart.textColor;
  const standsOut = chart.background && shown && isReadable(shown, chart.background);
  // A label wider than its bar spills onto the background, so it is outlined in the bar's colour
  // unless its own colour is known to be readable there.
  const isStroked = chart.labelSegmentStroke === "segment" && Math.floor(across) > barWidth && !standsOut;
  return {
    ...label,
    ...(centered && { y: (y0 + y1) / 2, negative: false, centered }),
    hidden: chart.labelOverflow === "hide" && Math.abs(y0 - y1) < along,
    color,
    stroke: isStroked ? bar : undefined,
  };
}

/** From the lowest upwards, each above the one before it. */
function stack(labels: readonly ValueLabel[], height: number): readonly ValueLabel[] {
  let free = Number.POSITIVE_INFINITY;
  return labels.map((label) => {
    // A positive label has its bottom at y and a negative one its top, hence the two limits. With
    // a height of 12, positive labels at 100 and 95 end up at 100 and 88.
    const y = Math.min(label.y, label.negative ? free - height : free);
    free = label.negative ? y : y - height;
    return { ...label, y };
  });
}

/** The labels of one category. */
function arrangeOnLines(chart: PlottedChart, labels: readonly ValueLabel[], height: number): readonly ValueLabel[] {
  // Takes the offset from defaultLabel off again, so that sorting and moving go by the point and
  // not by the side its label is on.
  const pointY = ({ y, negative }: ValueLabel) => (negative ? y - LABEL_OFFSET : y + LABEL_OFFSET);
  const put = (label: ValueLabel, below: boolean) => ({
    ...label,
    negative: below,
    y: pointY(label) + (below ? LABEL_OFFSET : -LABEL_OFFSET),
  });
  let arranged: readonly ValueLabel[] = labels.toSorted((a, b) => pointY(b) - pointY(a));
  if (chart.chartType === "line" && chart.lineLabelPlacement === "above-below" && labels.length > 1) {
    const hasRoomBelow = (label: ValueLabel) => pointY(label) + LABEL_OFFSET + height <= chart.height;
    // After sorting, index 0 is the lowest point; the others go above, even with negative values.
    arranged = arranged.map((label, index) => put(label, index === 0 && hasRoomBelow(label)));
  }
  return chart.labelStacking === "stack" ? stack(arranged, height) : arranged;
}

export function valueLabels(
  chart: PlottedChart,
  points: readonly (readonly ChartPoint[])[],
  barWidth: number,
  sizes: LabelSizes,
): readonly ValueLabel[] {
  const isBar = chartTypeInfo(chart).family === "bar";
  const labels = points.flatMap((series, seriesIndex) =>
    series.flatMap((point) => {
      const label = defaultLabel(point, seriesIndex, chart.height);
      if (!label) return [];
      if (isBar) return barLabel(chart, label, point, uprightSize(chart, label.text, sizes), barWidth);
      const color = chart.labelColor === "auto" ? chart.seriesColors[seriesIndex] : undefined;
      return { ...label, color, stroke: chart.labelStroke === "background" ? chart.backdrop : undefined };
    }),
  );
  if (isBar) return labels;
  const byCategory = groupBy(labels, (label) => label.categoryIndex);
  return [...byCategory.values()].flatMap((column) => arrangeOnLines(chart, column, sizes.valueLabelHeight));
}
