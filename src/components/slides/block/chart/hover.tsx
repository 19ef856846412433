/*
 * Lays a strip as high as the plot over each point, with the cursor line and ring that belong to
 * it. The strip is wrapped in a popover if the chart has a tooltip, and hovering reports the
 * point's category and value to the listener.
 */
import { Popover } from "components/kit/overlays/popover/views";
import type { PlotProps } from "components/slides/block/chart/axes";
import { toCss } from "lib/color";
import { chartTypeInfo, themeIndex } from "model/chart/core";
import type { View } from "views";

/** For charts with a tooltip or a listener: a strip for each point, which shows a cursor and a ring under the pointer. */
export const HoverAreas: View<PlotProps> = ({ chart, plot, layout }) => {
  const { tooltip, onHover } = chart;
  if (!tooltip && !onHover) return null;
  const isLine = chartTypeInfo(chart).family === "line";
  const areas = layout.points.flatMap((points, series) => {
    // Four points in a plot 600 wide get strips of 200, centred on their points. The lower limit
    // of 1 keeps a single point from dividing by zero, and rounding up leaves no slit between
    // neighbours.
    const width = Math.ceil(plot.width / Math.max(points.length - 1, 1));
    const ring = {
      stroke: toCss(chart.seriesColors[series]),
      strokeWidth: chart.lineWidth,
      fill: toCss(chart.backdrop),
    };
    // The tooltip's content is made for each point on every render, not when the pointer arrives.
    return points.map(({ x, y1, category, categoryIndex, value }) => {
      const strip = <rect x={x - width / 2} width={width} height={plot.height} />;
      return (
        <g key={[series, categoryIndex].join()} className="hover-area" onPointerOver={() => onHover?.(category, value)}>
          {isLine && <line className="vertical" x1={x} x2={x} y2={plot.height} />}
          {tooltip ? (
            <Popover placement="top" content={tooltip(category, value)}>
              {strip}
            </Popover>
          ) : (
            strip
          )}
          <line className="cursor" x1={x} x2={x} y2={plot.height} />
          <circle className={`chart-fill-${themeIndex(series)}`} cx={x} cy={y1} r={chart.dotRadius} style={ring} />
        </g>
      );
    });
  });
  return <g className="chart-tooltips">{areas}</g>;
};
