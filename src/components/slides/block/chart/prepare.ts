import { textWidthIn } from "app/slides/chart/dom";
import type { ChartDrawing, PreparedChart } from "components/slides/block/chart/types";
import { useWindow } from "headless/window";
import { REFERENCE_WIDTH } from "lib/geometry";
import { clamp } from "lib/number";
import { type ChartAttributes, chartTypeInfo, labelFont, seriesColors, withChartDefaults } from "model/chart/core";
import { chartSeries, labelMeasure, type Sides, type TextWidth } from "model/chart/layout";
import { defaultTheme, slideBackground } from "model/theme/core";
import { useEffect, useState } from "react";

/** Measures in the window that shows the chart, and anew whenever a font has arrived there. */
export function useTextWidth(): TextWidth {
  const { document } = useWindow();
  const [widthOf, setWidthOf] = useState(() => textWidthIn(document));
  useEffect(() => {
    const renew = () => setWidthOf(() => textWidthIn(document));
    document.fonts?.addEventListener("loadingdone", renew);
    return () => document.fonts?.removeEventListener("loadingdone", renew);
  }, [document]);
  return widthOf;
}

function marginOf({ margin }: Pick<ChartDrawing, "margin">): Sides {
  const side = (index: number) => clamp(Number(margin?.[index]) || 0, 0, REFERENCE_WIDTH);
  return [side(0), side(1), side(2), side(3)];
}

/** With more there are at most two pixels for each: no label can be read, and drawing them would hold the page. */
const MOST_LABELLED = 1000;

function withoutCrowdedLabels(drawing: ChartDrawing): Partial<ChartAttributes> | undefined {
  if (drawing.data.length <= MOST_LABELLED) return undefined;
  const { family, horizontal } = chartTypeInfo(drawing);
  return {
    showValueLabels: false,
    showDots: false,
    // A row of names shows those that have room; a column or a ring of them has none.
    categoryLabelMode: "hide",
    ...((family === "pie" || horizontal) && { showCategoryLabels: false }),
    ...(family === "pie" && { showLegend: false }),
  };
}

export function prepareChart(drawing: ChartDrawing, widthOf: TextWidth): PreparedChart {
  const { theme = defaultTheme, background, opacity = 1 } = drawing;
  const slide = drawing.slideBackground ?? slideBackground({ theme });
  return {
    ...withChartDefaults(drawing),
    ...withoutCrowdedLabels(drawing),
    theme,
    margin: marginOf(drawing),
    categories: chartSeries(drawing),
    seriesColors: seriesColors(drawing, theme),
    backdrop: background ? { ...background, a: background.a * opacity } : (slide.color ?? slide.gradient.start),
    textColor: labelFont(drawing, "value-labels", theme).color,
    measure: labelMeasure(drawing, theme, widthOf),
  };
}
