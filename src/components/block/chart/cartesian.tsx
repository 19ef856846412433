/*
 * Draws a prepared chart as SVG, in three stages: fit the plot area within the margins, lay out
 * the series in that area, then hand both results to the axes, series and hover parts. All of them
 * share one `chart`, `plot` and `layout`, so they agree on positions. Horizontal charts go through
 * the same upright path, with width, height and margins exchanged beforehand and a rotation
 * applied to the outer group at the end.
 */
import { chartTypeInfo } from "app/chart/core";
import { labelSizes, layoutCartesian, type Sides } from "app/chart/layout";
import { fitPlot, fitValueLabels } from "app/chart/layout/fit";
import { toCss } from "color";
import { CategoryAxis, ValueScale } from "components/block/chart/axes";
import { Bars } from "components/block/chart/bars";
import { HoverAreas } from "components/block/chart/hover";
import { Label } from "components/block/chart/label";
import { Lines } from "components/block/chart/lines";
import type { PreparedChart } from "components/block/chart/types";
import type { View } from "views";

/** Bars, lines and areas. A horizontal chart is laid out upright, and turned. */
export const CartesianChart: View<{ chart: PreparedChart }> = ({ chart }) => {
  const { categories, measure, width, height } = chart;
  const { family, horizontal } = chartTypeInfo(chart);
  const [top, right, bottom, left] = chart.margin;
  // The quarter turn moves the upright top to the right of the screen, right to bottom, bottom to
  // left and left to top. Margins of 10, 20, 30, 40 (top, right, bottom, left) therefore enter the
  // layout as 20, 30, 40, 10.
  const margin: Sides = horizontal ? [right, bottom, left, top] : chart.margin;
  const plot = fitPlot(chart, categories, horizontal ? [height, width] : [width, height], margin, measure);
  // The layout has to see the size of the plot, not of the whole chart; the untouched `chart` is
  // still what the parts receive.
  const plotted = { ...chart, width: plot.width, height: plot.height };
  // Sizes that come with the chart win; measuring is the fallback.
  const sizes = chart.labels ?? labelSizes(categories, measure);
  const layout = layoutCartesian(plotted, categories, sizes);
  const props = { chart, plot, layout };
  // SVG paints in document order: scales lie beneath the series, value labels above them, and the
  // hover areas come last so that they meet the pointer first. The transform takes an upright
  // point (x, y) to (width - y, x). In a 600 by 400 horizontal chart, laid out 400 wide and 600
  // high, the lower left corner (0, 600) lands at (0, 0), so the bottom edge becomes the left one.
  return (
    <g className="chart-ui" transform={horizontal ? `rotate(90)translate(0 -${width})` : undefined}>
      <g transform={`translate(${plot.x} ${plot.y})`}>
        <g className="scales">
          <rect
            width={plot.width}
            height={plot.height}
            fill={toCss(chart.background) ?? "transparent"}
            pointerEvents="all"
          />
          <ValueScale {...props} />
        </g>
        {family === "bar" ? <Bars {...props} /> : <Lines {...props} />}
        <CategoryAxis {...props} />
        {chart.showValueLabels && (
          <g className="visible-value-labels">
            <g className="value-labels">
              {fitValueLabels(plotted, layout, sizes, plot).map(
                ({ seriesIndex, categoryIndex, centered, hidden, ...label }) => (
                  <Label
                    key={[seriesIndex, categoryIndex].join()}
                    {...label}
                    chart={chart}
                    kind="value-labels"
                    side={centered ? "around" : label.negative ? "below" : "above"}
                  />
                ),
              )}
            </g>
          </g>
        )}
        <HoverAreas {...props} />
      </g>
    </g>
  );
};
