/*
 * Turns a chart drawing into one the chart views can use, with theme, colours and text measurement
 * filled in. The measurement is tied to the window that shows the chart.
 */
import { textWidthIn } from "app/slides/chart/dom";
import type { ChartDrawing, PreparedChart } from "components/slides/block/chart/types";
import { useWindow } from "headless/window";
import { labelFont, seriesColors } from "model/chart/core";
import { labelMeasure, type TextWidth } from "model/chart/layout";
import { filledChart } from "model/chart/layout/filled";
import { defaultTheme, slideBackground } from "model/theme/core";
import { useEffect, useState } from "react";

/** Measures in the window that shows the chart, and anew whenever a font has arrived there. */
export function useTextWidth(): TextWidth {
  const { document } = useWindow();
  const [widthOf, setWidthOf] = useState(() => textWidthIn(document));
  useEffect(() => {
    // React calls a function passed to a state setter, so the measuring function is wrapped in
    // another. The new one differs from the old, which makes the chart render again with fresh
    // widths.
    const renew = () => setWidthOf(() => textWidthIn(document));
    document.fonts?.addEventListener("loadingdone", renew);
    return () => document.fonts?.removeEventListener("loadingdone", renew);
  }, [document]);
  return widthOf;
}

export function prepareChart(drawing: ChartDrawing, widthOf: TextWidth): PreparedChart {
  const { theme = defaultTheme, background, opacity = 1 } = drawing;
  const slide = drawing.slideBackground ?? slideBackground({ theme });
  // The filled chart is spread first, so the fields after it win. For the backdrop, a background
  // with alpha 0.8 at opacity 0.5 comes to 0.4; without a background, the slide's colour or the
  // start of its gradient is used.
  return {
    ...filledChart(drawing),
    theme,
    seriesColors: seriesColors(drawing, theme),
    backdrop: background ? { ...background, a: background.a * opacity } : (slide.color ?? slide.gradient.start),
    textColor: labelFont(drawing, "value-labels", theme).color,
    measure: labelMeasure(drawing, theme, widthOf),
  };
}
