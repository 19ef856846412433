import { textWidthIn } from "app/slides/chart/dom";
import type { ChartDrawing, PreparedChart } from "components/slides/block/chart/types";
import { useWindow } from "headless/window";
import { REFERENCE_WIDTH } from "lib/geometry";
import { clamp } from "lib/number";
import { labelFont, seriesColors, withChartDefaults } from "model/chart/core";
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

export function marginOf({ margin }: Pick<ChartDrawing, "margin">): Sides {
  const side = (index: number) => clamp(Number(margin?.[index]) || 0, 0, REFERENCE_WIDTH);
  return [side(0), side(1), side(2), side(3)];
}

export function prepareChart(drawing: ChartDrawing, widthOf: TextWidth): PreparedChart {
  const { theme = defaultTheme, background, opacity = 1 } = drawing;
  const slide = drawing.slideBackground ?? slideBackground({ theme });
  return {
    ...withChartDefaults(drawing),
    theme,
    margin: marginOf(drawing),
    categories: chartSeries(drawing),
    seriesColors: seriesColors(drawing, theme),
    backdrop: background ? { ...background, a: background.a * opacity } : (slide.color ?? slide.gradient.start),
    textColor: labelFont(drawing, "value-labels", theme).color,
    measure: labelMeasure(drawing, theme, widthOf),
  };
}
