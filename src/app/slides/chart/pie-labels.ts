// The labels of a pie stand around it, beyond its frame.
import { textWidthIn } from "app/slides/chart/dom";
import { center, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { filledChart } from "model/chart/layout/filled";
import { labelMeasure, type Sides, type Size } from "model/chart/layout/labels";
import { pieSlices } from "model/chart/layout/pie";
import { pieLabels } from "model/chart/layout/pie-labels";
import { pixelFrame } from "model/slide-size";
import type { Block, ChartBlock, EdgeRect, ResolvedTheme } from "model/types";

export const isPie = (block: Block): block is ChartBlock => block.type === "chart" && block.chartType === "pie";

/** Where they are drawn on the slide. With a legend the pie is smaller, and they stand somewhat nearer, none above or below the frame. */
export function pieLabelFrames(pie: ChartBlock, theme: ResolvedTheme): readonly EdgeRect[] {
  const chart = filledChart(pie);
  const measure = labelMeasure(chart, theme, textWidthIn(globalThis.document));
  const rect = rectToUnits(pie.frame);
  const [[centerX, centerY], size] = [center(rect), [rectWidth(rect), rectHeight(rect)] satisfies Size];
  const [top, right, bottom, left] = chart.margin;
  const margin = [chart.showLegend ? 0 : top, right, bottom, left] satisfies Sides;
  const slices = pieSlices(chart, chart.categories, size, margin, measure);
  return pieLabels(chart, slices, size, margin, measure).labels.map(({ kind, text, x, y, anchor, scale = 1 }) => {
    const [width, height] = measure(text, kind);
    const before = { start: 0, middle: 0.5, end: 1 }[anchor] * width;
    return pixelFrame(centerX + x - before * scale, centerY + y - (height / 2) * scale, width * scale, height * scale);
  });
}
