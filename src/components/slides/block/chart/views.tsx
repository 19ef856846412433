/*
 * Draws a chart as SVG, either alone or with a legend before it. Both ways first prepare the
 * drawing with measured text widths, and hand the result to one surface that picks pie or
 * cartesian shapes. The block view divides its drawn size by the scale, so that layout works in px
 * of the reference slide, and the surface multiplies by the scale again at the end. A block with
 * nothing to draw gets a placeholder icon.
 */
import { t } from "app/services/l10n";
import { SvgIcon } from "components/kit/icon/views";
import { CartesianChart } from "components/slides/block/chart/cartesian";
import { ChartLegend, layoutLegend } from "components/slides/block/chart/legend";
import { PieChart } from "components/slides/block/chart/pie";
import { prepareChart, useTextWidth } from "components/slides/block/chart/prepare";
import type { ChartDrawing, PreparedChart } from "components/slides/block/chart/types";
import type { BlockViewProps } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { type ChartAttributes, chartTypeInfo } from "model/chart/core";
import { chartSeries } from "model/chart/layout";
import type { View } from "views";
import "./styles.css";

/** Covers the frame and the margin around it. */
const Surface: View<{ chart: PreparedChart }> = ({ chart }) => {
  const { width, height, scale = 1, opacity, onLeave } = chart;
  // Written as a negation so that NaN is turned away too. It also catches a legend that leaves no
  // height for the drawing.
  if (!(width > 0 && height > 0 && scale > 0)) return null;
  const [top, right, bottom, left] = chart.margin;
  // A frame of 800 by 400 with margins 10, 20, 30, 40 gives 860 by 440 and the viewBox "-40 -10
  // 860 440", so 0, 0 stays the frame's corner. At scale 0.5 it is drawn 430 by 220, and negative
  // CSS margins of half the sides pull it back over the frame.
  const [outerWidth, outerHeight] = [width + left + right, height + top + bottom];
  return (
    <svg
      className="chart-surface"
      role="img"
      aria-label={t("chart/description", {
        categories: chart.categories.map(({ label }) => label.text).filter(Boolean),
      })}
      viewBox={[-left, -top, outerWidth, outerHeight].join(" ")}
      width={outerWidth * scale}
      height={outerHeight * scale}
      style={{ opacity, margin: chart.margin.map((side) => `${-side * scale}px`).join(" ") }}
      onPointerLeave={onLeave}
    >
      {chart.chartType === "pie" ? <PieChart chart={chart} /> : <CartesianChart chart={chart} />}
    </svg>
  );
};

/** The drawing alone, for charts that are no blocks, previews and snapshots. */
export const ChartBody: View<ChartDrawing> = (drawing) => <Surface chart={prepareChart(drawing, useTextWidth())} />;

const ChartWithLegend: View<ChartDrawing> = (drawing) => {
  const chart = prepareChart(drawing, useTextWidth());
  // The legend is laid out from the prepared chart, so both share the same measured labels and
  // colours. Its height is taken off the drawing: 400 with a legend of 40 leaves 360. The top
  // margin becomes 0 so that the surface doesn't reach up over the legend.
  const legend = layoutLegend(chart);
  if (!legend) return <Surface chart={chart} />;
  const [, ...otherSides] = chart.margin;
  return (
    <>
      <ChartLegend chart={chart} legend={legend} />
      <Surface chart={{ ...chart, height: chart.height - legend.height, margin: [0, ...otherSides] }} />
    </>
  );
};

/** Other kinds still have their axes to show when no value is usable. */
function hasContent(chart: ChartAttributes): boolean {
  if (chart.chartType !== "pie") return chart.data.length > 0;
  // A pie takes one value from each series, the first; a single number among them is enough.
  return chartSeries(chart).some(({ values }) => values[0]?.type === "number");
}

/** A chart block, in thumbnails, player and canvas alike. */
export const Chart: View<BlockViewProps<"chart">> = ({
  block,
  width,
  height,
  scale,
  theme,
  slideBackground,
  preview,
}) => {
  // The size is divided by the scale below, and 0 would make it infinite or NaN.
  if (scale === 0) return null;
  const layout = chartTypeInfo(block).horizontal ? "layout-horizontal" : "layout-vertical";
  // Only what a chart block is known to hold may reach the drawing's own props.
  const own = {
    labels: undefined,
    lineStyleRanges: undefined,
    tooltip: undefined,
    onHover: undefined,
    onLeave: undefined,
  };
  // The outer element keeps the drawn size, while the drawing gets reference px: 480 at scale 0.5
  // becomes 960. The undefined props must be spread after the block's, or they would not override
  // them.
  return (
    <div
      id={preview ? undefined : `chart-${block.id}`}
      className={classes("block chart", block.chartType, layout)}
      style={{ width, height }}
    >
      {hasContent(block) ? (
        <ChartWithLegend
          {...block}
          {...own}
          {...{ theme, slideBackground, scale }}
          width={width / scale}
          height={height / scale}
        />
      ) : (
        <div className="chart-placeholder">
          <SvgIcon name={`${block.chartType}-chart`} />
        </div>
      )}
    </div>
  );
};
