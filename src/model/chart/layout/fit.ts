import { roundTo } from "lib/geometry";
import { clamp } from "lib/number";
import { chartTypeInfo, type FilledChart } from "model/chart/core";
import { valueFormat, valueFormatter } from "model/chart/format";
import { type CartesianLayout, categoryPositions, type PlottedChart } from "model/chart/layout/cartesian";
import {
  hiddenOverlaps,
  LABEL_OFFSET,
  type LabelSizes,
  largest,
  type Measure,
  type Sides,
  type Size,
  shorten,
} from "model/chart/layout/labels";
import { scaleTicks, valueSpans } from "model/chart/layout/scale";
import type { ChartCategory } from "model/chart/layout/series";
import { uprightSize, type ValueLabel } from "model/chart/layout/value-labels";
import type { Edges, ValueFormat } from "model/types";

// The plot takes the chart's frame, less whatever its labels need beyond the chart's margin. So no label ever leaves
// frame and margin. All of this is reckoned upright: a horizontal chart's sides are turned before they come here.

const CATEGORY_GAP = 15;
/** How much of the frame the labels of one side may take from the plot. */
const LABEL_SHARE = 0.45;

export interface FittedPlot {
  /** In the frame. */
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  /** Frame and margin, seen from the plot. */
  readonly bounds: Edges;
  /** Nothing for those that the chart hides. */
  readonly categoryTexts: readonly (string | undefined)[];
  /** From the plot down to them. */
  readonly categoryOffset: number;
  /** Category labels are turned by 45 degrees. */
  readonly slanted: boolean;
  /** By tick. */
  readonly scaleTexts: readonly string[];
}

interface Fitting {
  readonly chart: FilledChart;
  readonly horizontal: boolean;
  readonly frame: Size;
  readonly margin: Sides;
  readonly measure: Measure;
}

const turned = ([width, height]: Size, horizontal: boolean): Size => (horizontal ? [height, width] : [width, height]);

const MOST_ADDED_DECIMALS = 6;
/** What a step's text may differ from its line: this share of the way to the next one. */
const UNSEEN = 0.08;

/** What the last digit before the decimals counts: 1K in a short form, 1 % of a share. */
function unitOf(tick: number, { kind, style, multiplier = 1 }: ValueFormat): number {
  if (kind === "percentage") return 1 / (100 * multiplier);
  return style === "short-form" ? 1000 ** Math.max(0, Math.floor(Math.log10(Math.abs(tick) || 1) / 3)) : 1;
}

/** The steps as the values are written, with more decimals where they would say something else than their line: 2.5 is "3" without. */
function stepTexts(chart: FilledChart, ticks: readonly number[]): readonly string[] {
  const format = valueFormat(chart.formats);
  const least = Math.min(...ticks.slice(1).map((tick, index) => tick - (ticks[index] ?? 0)));
  const isTrue = (decimals: number) =>
    ticks.every((tick) => {
      const unit = unitOf(tick, format);
      return Math.abs(roundTo(tick / unit, decimals) * unit - tick) <= least * UNSEEN;
    });
  const chosen = format.decimals || 0;
  const decimals = Array.from({ length: MOST_ADDED_DECIMALS + 1 }, (_, added) => chosen + added).find(isTrue) ?? chosen;
  return ticks.map(valueFormatter({ ...format, decimals }));
}

function scaleLabels({ chart, horizontal, frame, margin, measure }: Fitting, categories: readonly ChartCategory[]) {
  const room: Size = [
    margin[chart.scalePosition === "left" ? 3 : 1] + frame[horizontal ? 1 : 0] * LABEL_SHARE - LABEL_OFFSET,
    0,
  ];
  const ticks = scaleTicks(chart, categories).map((tick) => roundTo(tick, 12));
  const texts = stepTexts(chart, ticks).map((text) =>
    chart.showScaleLabels ? shorten(text, room, "scale-labels", measure) : "",
  );
  const sizes = texts.filter(Boolean).map((text) => turned(measure(text, "scale-labels"), horizontal));
  return { texts, across: largest(sizes.map(([across]) => across)), along: largest(sizes.map(([, along]) => along)) };
}

function isSlanted(
  { chart, horizontal, measure }: Fitting,
  texts: readonly string[],
  positions: readonly number[],
): boolean {
  if (horizontal || (chart.categoryLabelMode !== "auto" && chart.categoryLabelMode !== "rotate")) return false;
  const widths = texts.map((text) => measure(text, "category-labels")[0]);
  return chart.categoryLabelMode === "rotate" || hiddenOverlaps(positions, widths, CATEGORY_GAP).includes(true);
}

/** The texts as they are drawn, and how far each reaches from its place: to the left, to the right, downwards. */
function categoryLabels(fitting: Fitting, categories: readonly ChartCategory[], plotWidth: number) {
  const { chart, horizontal, frame, margin, measure } = fitting;
  const whole = chart.showCategoryLabels ? categories.map(({ label }) => label.text) : [];
  const positions = categoryPositions(chart, categories.length, plotWidth);
  const slanted = isSlanted(fitting, whole, positions);
  const depth = margin[2] + frame[1] * LABEL_SHARE - LABEL_OFFSET;
  const band = plotWidth / Math.max(1, categories.length);
  const line = measure("0", "category-labels")[1];
  const slantedRoom: Size = [Math.min(depth, frame[0] * LABEL_SHARE) * Math.SQRT2 - line, 0];
  const room: Size = horizontal
    ? [depth, Math.min(band, frame[0] / 2)]
    : slanted
      ? slantedRoom
      : [Math.max(band, frame[0] * LABEL_SHARE), depth];
  const texts = whole.map((text) => shorten(text, room, "category-labels", measure));
  const reaches = texts.map((text) => {
    const [width, height] = turned(text ? measure(text, "category-labels") : [0, 0], horizontal);
    if (!slanted) return { left: width / 2, right: width / 2, down: height };
    return { left: (width + height / 2) / Math.SQRT2, right: height / 2, down: (width + height / 2) / Math.SQRT2 };
  });
  return { texts, slanted, reaches, positions };
}

/** Room above and below the plot for the values that stand on bars and points, or hang from them. */
function valueRoom({ chart, horizontal, frame, measure }: Fitting, categories: readonly ChartCategory[]) {
  const isInside = chartTypeInfo(chart).family === "bar" && chart.labelPosition === "center";
  if (!chart.showValueLabels || isInside) return { above: 0, below: 0 };
  const ticks = scaleTicks(chart, categories);
  const [low = 0, high = 1] = [ticks[0], ticks.at(-1)];
  // The plot's height isn't known yet; it is hardly ever less than this.
  const factor = frame[1] / 2 / (high - low);
  const needs = categories.flatMap((category) =>
    valueSpans(chart, category).map(([, end], series) => {
      const { text = "", value = 0 } = category.values[series] ?? {};
      const height = turned(measure(text, "value-labels"), horizontal)[1] + LABEL_OFFSET;
      return { negative: value < 0, need: height - Math.max(0, value < 0 ? end - low : high - end) * factor };
    }),
  );
  const room = (side: boolean) =>
    Math.min(frame[1] * 0.15, largest(needs.filter(({ negative }) => negative === side).map(({ need }) => need)));
  return { above: room(false), below: Math.max(0, room(true) - LABEL_OFFSET / 2) };
}

export function fitPlot(
  chart: FilledChart,
  categories: readonly ChartCategory[],
  frame: Size,
  margin: Sides,
  measure: Measure,
): FittedPlot {
  const { horizontal } = chartTypeInfo(chart);
  const fitting = { chart, horizontal, frame, margin, measure };
  const scale = scaleLabels(fitting, categories);
  const scaleRoom = scale.across > 0 ? scale.across + LABEL_OFFSET : 0;
  const isScaleLeft = chart.scalePosition === "left";
  const beyond = (need: number, side: 0 | 1 | 2 | 3) => Math.max(0, need - margin[side]);

  let [left, right] = [beyond(isScaleLeft ? scaleRoom : 0, 3), beyond(isScaleLeft ? 0 : scaleRoom, 1)];
  let labels = categoryLabels(fitting, categories, frame[0] - left - right);
  // Making room at the sides moves the categories together, which can change their labels; this settles quickly.
  for (let round = 0; round < 4; round += 1) {
    const { reaches, positions } = labels;
    const width = frame[0] - left - right;
    left = Math.max(left, beyond(largest(reaches.map((reach, index) => reach.left - (positions[index] ?? 0))), 3));
    right = Math.max(
      right,
      beyond(largest(reaches.map((reach, index) => reach.right - width + (positions[index] ?? 0))), 1),
    );
    if (frame[0] - left - right === width) break;
    labels = categoryLabels(fitting, categories, frame[0] - left - right);
  }

  const depth = largest(labels.reaches.map(({ down }) => down));
  const values = valueRoom(fitting, categories);
  const top = beyond(Math.max(scale.along / 2, values.above), 0);
  const bottom = beyond(Math.max(scale.along / 2, values.below + (depth > 0 ? depth + LABEL_OFFSET : 0)), 2);
  const hides = chart.categoryLabelMode === "hide" && !horizontal;
  const hidden = hides
    ? hiddenOverlaps(
        labels.positions,
        labels.reaches.map(({ left, right }) => left + right),
        CATEGORY_GAP,
      )
    : [];
  return {
    x: left,
    y: top,
    width: Math.max(1, frame[0] - left - right),
    height: Math.max(1, frame[1] - top - bottom),
    bounds: {
      xStart: -left - margin[3],
      xEnd: frame[0] - left + margin[1],
      yStart: -top - margin[0],
      yEnd: frame[1] - top + margin[2],
    },
    categoryTexts: labels.texts.map((text, index) => (hidden[index] || !text ? undefined : text)),
    categoryOffset: values.below + LABEL_OFFSET,
    slanted: labels.slanted,
    scaleTexts: scale.texts,
  };
}

interface Box {
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly bottom: number;
}

/** Values that stand on each other touch. */
const TOUCH = 0.1;

/** In a full chart values run into those around them; of such neighbours the first one shows. */
function readable(labels: readonly ValueLabel[], boxOf: (label: ValueLabel) => Box): readonly ValueLabel[] {
  let shown: readonly Box[] = [];
  const widest = largest(labels.map(boxOf).map(({ left, right }) => right - left));
  return labels
    .toSorted((a, b) => a.x - b.x)
    .filter((label) => {
      const box = boxOf(label);
      shown = shown.filter((other) => other.right > label.x - widest / 2);
      const isHidden = shown.some(
        (other) => other.right > box.left && other.top < box.bottom - TOUCH && other.bottom > box.top + TOUCH,
      );
      if (!isHidden) shown = [...shown, box];
      return !isHidden;
    });
}

/** Of the chart's letters. Smaller ones can hardly be read. */
const SMALLEST_VALUES = 0.6;
const VALUE_GAP = 6;

/** How large the values of bars can be written beside each other. A size that somebody chose stays. */
export function valueScale(chart: PlottedChart, { valueLabels, points }: CartesianLayout, sizes: LabelSizes): number {
  const { family, stacked } = chartTypeInfo(chart);
  if (family !== "bar" || chart["value-labels/font-size"]) return 1;
  const inLine = valueLabels.filter(({ hidden }) => !hidden).toSorted((a, b) => a.x - b.x);
  // Of a stack's values any may stand beside one of the stack before it.
  const reach = stacked ? 2 * points.length : 1;
  const scales = inLine.map((label, index) => {
    const [across, along] = uprightSize(chart, label.text, sizes);
    const before = inLine
      .slice(Math.max(0, index - reach), index)
      .findLast(({ x, y }) => (!stacked || x < label.x) && Math.abs(label.y - y) < along);
    if (!before) return 1;
    return (label.x - before.x) / ((across + uprightSize(chart, before.text, sizes)[0]) / 2 + VALUE_GAP);
  });
  return clamp(Math.min(...scales), SMALLEST_VALUES, 1);
}

/** The value labels to draw in letters of this scale: moved inside the chart and off the labels of its axes. */
export function fitValueLabels(
  chart: PlottedChart,
  layout: CartesianLayout,
  sizes: LabelSizes,
  plot: FittedPlot,
  scale = 1,
): readonly ValueLabel[] {
  const { bounds } = plot;
  const sizeOf = ({ text }: ValueLabel) => {
    const [across, along] = uprightSize(chart, text, sizes);
    return [across * scale, along * scale] as const;
  };
  const scaleSide = plot.scaleTexts.some(Boolean) && (chart.scalePosition ?? "left");
  const xStart = scaleSide === "left" ? Math.max(bounds.xStart, 0) : bounds.xStart;
  const xEnd = scaleSide === "right" ? Math.min(bounds.xEnd, plot.width) : bounds.xEnd;
  const yEnd = plot.categoryTexts.some(Boolean)
    ? Math.min(bounds.yEnd, plot.height + plot.categoryOffset)
    : bounds.yEnd;
  const reachAbove = ({ centered, negative }: ValueLabel, height: number) =>
    centered ? height / 2 : negative ? 0 : height;
  const placed = layout.valueLabels.flatMap((label) => {
    const [width, height] = sizeOf(label);
    if (label.hidden) return [];
    const above = reachAbove(label, height);
    const x = clamp(label.x, xStart + width / 2, xEnd - width / 2);
    const top = clamp(label.y - above, bounds.yStart, yEnd - height);
    return { ...label, x, y: top + above };
  });
  const isBar = chartTypeInfo(chart).family === "bar";
  // Bars give a label that is too wide an outline instead, as long as it can be read.
  if (isBar ? scale > SMALLEST_VALUES : chart.labelOverflow === "none") return placed;
  const boxOf = (label: ValueLabel): Box => {
    const [width, height] = sizeOf(label);
    const top = label.y - reachAbove(label, height);
    return { left: label.x - width / 2, right: label.x + width / 2, top, bottom: top + height };
  };
  return readable(placed, boxOf);
}
