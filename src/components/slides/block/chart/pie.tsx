/*
 * Draws a pie: first the slices, then the lines that lead to labels, then the labels themselves.
 * The slices are computed first, since the labels are placed from them.
 */
import { Label } from "components/slides/block/chart/label";
import type { PreparedChart } from "components/slides/block/chart/types";
import { arc } from "d3-shape";
import { contrastColor, setAlpha, toCss } from "lib/color";
import { themeIndex } from "model/chart/core";
import { pieSlices, type Slice } from "model/chart/layout/pie";
import { type PieLabel, pieLabels } from "model/chart/layout/pie-labels";
import type { View } from "views";

/**
 * Text that starts at its point lies to the right of it, so a text anchor translates directly into
 * a side for `Label`.
 */
const SIDES = { start: "right", middle: "around", end: "left" } as const;

/**
 * The other measures are read from the slice's fields by d3's default accessors; the corner radius
 * needs its own, as its default is a constant 0.
 */
const sectorPath = arc<Slice>().cornerRadius(({ cornerRadius }) => cornerRadius);

function labelColor(chart: PreparedChart, { onSlice }: PieLabel) {
  const slice = onSlice === undefined ? undefined : chart.seriesColors[onSlice];
  // A label on a slice gets a colour that contrasts with it, unless the chart sets a font colour
  // for value labels. Undefined leaves `Label` to use its font's colour.
  return slice && !chart["value-labels/font-color"] ? contrastColor(slice) : undefined;
}

export const PieChart: View<{ chart: PreparedChart }> = ({ chart }) => {
  const { width, height, margin, measure } = chart;
  const slices = pieSlices(chart, chart.categories, [width, height], margin, measure);
  const { labels, lines } = pieLabels(chart, slices, [width, height], margin, measure);
  const positioning = chart.labelPositioning === "radial" ? "radial" : "callout";
  const lineStyle = { fill: "none", stroke: toCss(setAlpha(chart.theme.styles.chart.axisColor, 0.45)), strokeWidth: 2 };
  // Slices and labels are placed around (0, 0), so the group moves that point to the middle of the
  // chart.
  return (
    <g className={`labels-positioning-${positioning}`} transform={`translate(${width / 2} ${height / 2})`}>
      {slices.map((slice, index) => (
        <path
          key={[index, slice.category].join()}
          className={`chart-fill-${themeIndex(index)}`}
          d={sectorPath(slice) ?? undefined}
          style={{ fill: toCss(chart.seriesColors[index]) }}
        />
      ))}
      {lines.map((points) => (
        <polyline key={points.join()} className="chart-label-line" points={points.join(" ")} style={lineStyle} />
      ))}
      {labels.map((label) => {
        const { kind, text, x, y, anchor, scale } = label;
        return (
          <Label
            key={[kind, x, y].join()}
            {...{ chart, kind, text, x, y, scale }}
            side={SIDES[anchor]}
            color={labelColor(chart, label)}
          />
        );
      })}
    </g>
  );
};
