/*
 * Draws the bars as plain rectangles and rounds them with one clip path for the whole chart. The
 * clip has one rounded shape for each x, around all the bars there, so the seams between stacked
 * series stay straight.
 */
import type { PlotProps } from "components/slides/block/chart/axes";
import { groupBy } from "lib/collections";
import { toCss } from "lib/color";
import { clamp } from "lib/number";
import { themeIndex } from "model/chart/core";
import type { ChartPoint } from "model/chart/layout";
import { useId } from "react";
import type { View } from "views";

/** Around all the bars at one place; an end on the baseline reaches past it, and so stays square. */
function outline(stack: readonly ChartPoint[], baseline: number, radius: number) {
  const ends = stack.flatMap(({ y0, y1 }) => [y0, y1]);
  // The tolerance absorbs rounding in the computed positions.
  const isOnBaseline = (y: number) => Math.abs(y - baseline) < 0.01;
  const [top, bottom] = [Math.min(...ends), Math.max(...ends)];
  const y = isOnBaseline(top) ? top - radius : top;
  // With a baseline of 300 and a radius of 8, a bar from 200 to 300 gets a shape from 200 to 308:
  // the lower round corners fall below the bar and cut nothing off it.
  return { y, height: (isOnBaseline(bottom) ? bottom + radius : bottom) - y };
}

export const Bars: View<PlotProps> = ({ chart, plot, layout: { points, barWidth, scale } }) => {
  const clipId = `radius-mask-${useId()}`;
  // Half the bar's width is the most a corner can take: a bar 20 wide has a radius of 10 at most.
  const radius = clamp(chart.cornerRadius || 0, 0, barWidth / 2);
  const stacks = [...groupBy(points.flat(), ({ x }) => x)];
  return (
    <svg className="main-chart" width={plot.width} height={plot.height} role="presentation">
      <clipPath id={clipId}>
        {stacks.map(([x, stack]) => (
          <rect
            key={x}
            x={x - barWidth / 2}
            width={barWidth}
            rx={radius}
            ry={radius}
            {...outline(stack, scale.baseline, radius)}
          />
        ))}
      </clipPath>
      <g clipPath={`url(#${clipId})`}>
        {points.flatMap((series, index) =>
          series.map(({ x, y0, y1, categoryIndex }) => (
            <rect
              key={[index, categoryIndex].join()}
              className={`chart-bar chart-fill-${themeIndex(index)}`}
              x={x - barWidth / 2}
              y={Math.min(y0, y1)}
              width={barWidth}
              height={Math.abs(y0 - y1)}
              shapeRendering="crispEdges"
              style={{ fill: toCss(chart.seriesColors[index]) }}
            />
          )),
        )}
      </g>
    </svg>
  );
};
