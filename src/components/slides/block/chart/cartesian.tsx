/*
 * Lays out and draws a chart with a value scale and categories. Each step needs the one before:
 * the plot is fitted into the margins, the points are laid out in it, and then the value labels
 * get a common scale and their places. The results go to the axes, bars, lines and hover strips,
 * which all work in upright coordinates.
 */
import { CategoryAxis, ValueScale } from "components/slides/block/chart/axes";
import { Bars } from "components/slides/block/chart/bars";
import { HoverAreas } from "components/slides/block/chart/hover";
import { Label } from "components/slides/block/chart/label";
import { Lines } from "components/slides/block/chart/lines";
import type { PreparedChart } from "components/slides/block/chart/types";
import { toCss } from "lib/color";
import { chartTypeInfo } from "model/chart/core";
import { labelSizes, layoutCartesian, type Sides } from "model/chart/layout";
import { fitPlot, fitValueLabels, valueScale } from "model/chart/layout/fit";
import type { View } from "views";

/** Bars, lines and areas. A horizontal chart is laid out upright, and turned. */
export const CartesianChart: View<{ chart: PreparedChart }> = ({ chart }) => {
  const { categories, measure, width, height } = chart;
  const { family, horizontal } = chartTypeInfo(chart);
  const [top, right, bottom, left] = chart.margin;
  // The clockwise turn takes the upright top to the right, so the upright top margin is the right
  // one as seen, and so on around.
  const margin: Sides = horizontal ? [right, bottom, left, top] : chart.margin;
  const plot = fitPlot(chart, categories, horizontal ? [height, width] : [width, height], margin, measure);
  // The layout works within the plotted area, so it gets the chart with that size in place of its
  // own.
  const plotted = { ...chart, width: plot.width, height: plot.height };
  const sizes = chart.labels ?? labelSizes(categories, measure);
  const layout = layoutCartesian(plotted, categories, sizes);
  const props = { chart, plot, layout };
  const scale = valueScale(plotted, layout, sizes);
  const values = chart.showValueLabels ? fitValueLabels(plotted, layout, sizes, plot, scale) : [];
  // The turn sends (x, y) to (width - y, x). In a chart 800 wide and 400 high, the upright corner
  // (400, 800) lands at (0, 400), so the turned drawing fills the same box. Painting order matters
  // too: the hover strips come last, to lie over everything else.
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
              {values.map(({ seriesIndex, categoryIndex, centered, hidden, ...label }) => (
                <Label
                  key={[seriesIndex, categoryIndex].join()}
                  {...label}
                  chart={chart}
                  kind="value-labels"
                  side={centered ? "around" : label.negative ? "below" : "above"}
                  scale={scale}
                />
              ))}
            </g>
          </g>
        )}
        <HoverAreas {...props} />
      </g>
    </g>
  );
};
