/*
 * Draws the two axes of an upright chart with their ticks, guides and labels, from a plot and
 * layout that are already worked out. Values become heights through the scale's baseline and
 * factor, while categories stand at the layout's x positions. Both views put their text through
 * `Label`, which turns it back when the whole chart is turned. They also share the test for a zero
 * line, so that the value 0 gets either a guide or the solid axis, not both.
 */
import { Label } from "components/slides/block/chart/label";
import type { PreparedChart } from "components/slides/block/chart/types";
import { setAlpha, toCss } from "lib/color";
import { chartTypeInfo } from "model/chart/core";
import { type CartesianLayout, hiddenOverlaps, LABEL_OFFSET } from "model/chart/layout";
import type { FittedPlot } from "model/chart/layout/fit";
import type { Color } from "model/types";
import type { Style, View } from "views";

export interface PlotProps {
  /**
   * Its width and height are still those of the whole chart; the plotted area is measured by
   * `plot`.
   */
  readonly chart: PreparedChart;
  readonly plot: FittedPlot;
  readonly layout: CartesianLayout;
}

const TICK_LENGTH = 12;

const axisStyle = (color: Color | undefined): Style => ({
  stroke: toCss(color),
  strokeWidth: 2,
  strokeLinecap: "square",
});

/** The x axis stands for the value 0, so it is there only where the scale has that value. */
function hasZeroLine({ chart, layout: { scale } }: PlotProps): boolean {
  // Ticks from -50 to 100 give a line, ticks from 20 to 100 give none. The test relies on ticks in
  // ascending order.
  return chart.showCategoryAxis && (scale.ticks[0] ?? 0) <= 0 && (scale.ticks.at(-1) ?? 0) >= 0;
}

export const ValueScale: View<PlotProps> = (props) => {
  const { chart, plot, layout } = props;
  const { ticks, baseline, factor } = layout.scale;
  const side = chart.scalePosition === "left" ? "left" : "right";
  // The scale stands on the left edge or the right one, and `outwards` is the direction away from
  // the plot, so one formula places ticks and labels on both sides.
  const [x, outwards] = side === "left" ? [0, -1] : [plot.width, 1];
  const color = chart.scaleAxisColor ?? chart.theme.styles.chart.axisColor;
  // y grows downwards, hence the minus: with a baseline of 300 and a factor of 2, the tick 50 lies
  // at 200. Texts are matched by index, so they must be looked up before the order is reversed.
  const steps = ticks
    .map((tick, index) => ({ tick, y: baseline - tick * factor, text: plot.scaleTexts[index] ?? "" }))
    .reverse();
  const { horizontal } = chartTypeInfo(chart);
  // Labels follow each other along the value axis. Upright, their heights can collide; in a
  // horizontal chart that axis runs across the slide, so their widths count instead.
  const sizes = steps.map(({ text }) => chart.measure(text, "scale-labels")[horizontal ? 0 : 1]);
  const hidden = hiddenOverlaps(
    steps.map(({ y }) => y),
    sizes,
    horizontal ? LABEL_OFFSET : 0,
  );
  // A hidden label loses only its text; its tick and guide stay. The guide at 0 gives way where
  // `CategoryAxis` draws its line.
  return (
    <g className={`value-scale scale-position-${side}`}>
      <g className="value-steps">
        {steps.map(({ tick, y, text }, index) => (
          <g key={tick}>
            {chart.showScaleTicks && (
              <line
                className="chart-scale-tick"
                x1={x + outwards * TICK_LENGTH}
                x2={x}
                y1={y}
                y2={y}
                style={axisStyle(color)}
              />
            )}
            {chart.showGrid && !(tick === 0 && hasZeroLine(props)) && (
              <line
                className="chart-scale-guide"
                x2={plot.width}
                y1={y}
                y2={y}
                style={{
                  stroke: toCss(setAlpha(color, color.a * 0.2)),
                  strokeWidth: 2,
                  strokeDasharray: chart.dashedGrid ? 6 : undefined,
                }}
              />
            )}
            {text && !hidden[index] && (
              <Label chart={chart} kind="scale-labels" text={text} x={x + outwards * LABEL_OFFSET} y={y} side={side} />
            )}
          </g>
        ))}
      </g>
      {chart.showScaleAxis && (
        <line
          className="chart-axis y"
          data-test-id="chart-scale-axis"
          x1={x}
          x2={x}
          y2={plot.height}
          style={axisStyle(color)}
        />
      )}
    </g>
  );
};

export const CategoryAxis: View<PlotProps> = (props) => {
  const { chart, plot, layout } = props;
  const style = axisStyle(chart.categoryAxisColor ?? chart.theme.styles.chart.axisColor);
  const { baseline } = layout.scale;
  const y = plot.height + plot.categoryOffset;
  return (
    <>
      <g className="category-labels">
        {layout.positions.map((x, index) => {
          const text = plot.categoryTexts[index];
          // Slanted text ends at its point and rises towards it, so it hangs down to the left of
          // its category.
          const side = plot.slanted ? "left" : "below";
          return (
            text && (
              <Label
                key={x}
                chart={chart}
                kind="category-labels"
                text={text}
                x={x}
                y={y}
                side={side}
                slanted={plot.slanted}
              />
            )
          );
        })}
      </g>
      {hasZeroLine(props) && (
        <line className="chart-axis x" x2={plot.width} y1={baseline} y2={baseline} style={style} />
      )}
      {chart.showCategoryAxis && chart.showCategoryTicks && (
        <g className="category-ticks-wrapper">
          {layout.positions.map((x) => (
            <line
              key={x}
              className="chart-axis x"
              x1={x}
              x2={x}
              y1={plot.height}
              y2={plot.height + TICK_LENGTH}
              style={style}
            />
          ))}
        </g>
      )}
    </>
  );
};
