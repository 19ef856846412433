/*
 * Turns a chart drawing into the `PreparedChart` that the chart views take, with defaults, theme,
 * margins, colours and a label measure filled in. `prepareChart` is a plain function and gets its
 * text measurer as an argument; `useTextWidth` is the hook that supplies one and replaces it when
 * fonts load.
 */
import { labelFont, seriesColors, withChartDefaults } from "app/chart/core";
import { textWidthIn } from "app/chart/dom";
import { chartSeries, labelMeasure, type Sides, type TextWidth } from "app/chart/layout";
import { defaultTheme, slideBackground } from "app/theme/core";
import type { ChartDrawing, PreparedChart } from "components/block/chart/types";
import { useWindow } from "headless/window";
import { REFERENCE_WIDTH } from "lib/geometry";
import { clamp } from "lib/number";
import { useEffect, useState } from "react";

/** Measures in the window that shows the chart, and anew whenever a font has arrived there. */
export function useTextWidth(): TextWidth {
  const { document } = useWindow();
  // The state is itself a function, hence the wrapping here and in `renew`: React calls a function
  // given to the state or its setter and keeps the result.
  const [widthOf, setWidthOf] = useState(() => textWidthIn(document));
  useEffect(() => {
    const renew = () => setWidthOf(() => textWidthIn(document));
    document.fonts?.addEventListener("loadingdone", renew);
    return () => document.fonts?.removeEventListener("loadingdone", renew);
  }, [document]);
  return widthOf;
}

export function marginOf({ margin }: Pick<ChartDrawing, "margin">): Sides {
  // Missing, non-numeric and negative sides become 0, and larger ones stop at `REFERENCE_WIDTH`:
  // [20, -5] gives 20, 0, 0, 0.
  const side = (index: number) => clamp(Number(margin?.[index]) || 0, 0, REFERENCE_WIDTH);
  return [side(0), side(1), side(2), side(3)];
}

export function prepareChart(drawing: ChartDrawing, widthOf: TextWidth): PreparedChart {
  const { theme = defaultTheme, background, opacity = 1 } = drawing;
  // The theme's own slide background stands in when the drawing brings none.
  const slide = drawing.slideBackground ?? slideBackground({ theme });
  // The defaults are spread first so that the computed fields below override them. The backdrop is
  // the chart's background with its alpha scaled, 0.5 at opacity 0.5 giving 0.25; without a
  // background it is the slide's colour, or else the start of its gradient.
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
