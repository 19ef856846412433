/*
 * Draws each series as a line, with an area below it where the chart type has one, and dots on
 * top. A series is split into runs at its gaps, and all runs go into one path. Masks do the rest:
 * they clear a ring around each dot, and they show differently styled stretches of the line by
 * drawing the whole curve again and revealing only a part.
 */
import type { PlotProps } from "components/slides/block/chart/axes";
import type { LineStyleRange } from "components/slides/block/chart/types";
import { area, curveLinear, curveMonotoneX, line } from "d3-shape";
import { toCss } from "lib/color";
import { clamp } from "lib/number";
import { chartTypeInfo, isArea, themeIndex } from "model/chart/core";
import type { ChartPoint } from "model/chart/layout";
import { useId } from "react";
import type { Children, Style, View } from "views";

type SeriesProps = PlotProps & { readonly index: number; readonly points: readonly ChartPoint[] };

/** How far a line and its dots may reach past the plot. */
const BLEED = 40;

/** Stretches without a gap. */
function runsOf(points: readonly ChartPoint[]): readonly (readonly ChartPoint[])[] {
  // A run starts where the point before is not of the preceding category. Categories 0, 1, 3, 4
  // and 6 give the runs 0–1, 3–4 and 6. Only a missing point makes a gap here, not one whose value
  // is no number.
  const starts = [...points.keys()].filter(
    (index) => points[index - 1]?.categoryIndex !== (points[index]?.categoryIndex ?? 0) - 1,
  );
  // For the last run the end is undefined, and `slice` goes on to the end of the list.
  return starts.map((start, run) => points.slice(start, starts[run + 1]));
}

function paths(points: readonly ChartPoint[], smooth: boolean) {
  // The smooth curve does not swing beyond the values of neighbouring points, so it shows no false
  // peaks.
  const curve = smooth ? curveMonotoneX : curveLinear;
  const toLine = line<ChartPoint>(
    ({ x }) => x,
    ({ y1 }) => y1,
  ).curve(curve);
  const toArea = area<ChartPoint>(
    ({ x }) => x,
    ({ y0 }) => y0,
    ({ y1 }) => y1,
  ).curve(curve);
  const runs = runsOf(points);
  return { line: runs.map(toLine).join(""), area: runs.map(toArea).join("") };
}

function rangeSpan({ start, span }: LineStyleRange, positions: readonly number[], width: number) {
  const last = positions.length - 1;
  const clamped = clamp(start, -last, last);
  // A negative start counts back from the last position: with five positions, -1 is index 3, which
  // marks the last stretch.
  const first = clamped < 0 ? last + clamped : clamped;
  const x = positions[first] ?? 0;
  // With positions 0, 100, 200, 300 and 400, a start of 1 and a span of 2 give x 100 and width
  // 200. Without a span, or with one past the last position, the range reaches the plot's right
  // edge.
  return { x, width: ((span === undefined ? undefined : positions[first + span]) ?? width) - x };
}

/** Shows what is white in it and hides what is black; `ground` is the rest. */
const Mask: View<{ id: string; plot: PlotProps["plot"]; ground: "white" | "black"; children: Children }> = ({
  id,
  plot,
  ground,
  children,
}) => {
  // Given in the plot's own units, because a mask sized by the shape it covers would fail for a
  // level line, whose box has no height. A plot of 600 by 300 gets a mask of 680 by 380.
  const whole = { x: -BLEED, y: -BLEED, width: plot.width + 2 * BLEED, height: plot.height + 2 * BLEED };
  return (
    <mask id={id} maskUnits="userSpaceOnUse" {...whole}>
      <rect {...whole} fill={ground} />
      <g fill={ground === "white" ? "black" : "white"}>{children}</g>
    </mask>
  );
};

/**
 * The whole curve, whatever part of it a mask lets through. `style` is spread last, so a range can
 * override the stroke.
 */
const Curve: View<SeriesProps & { gradientId: string; style?: Style }> = ({
  chart,
  points,
  index,
  gradientId,
  style,
}) => {
  const drawn = paths(points, chart.smooth);
  const stroke = toCss(chart.seriesColors[index]);
  return (
    <>
      {isArea(chart) && <path d={drawn.area} opacity={chart.areaOpacity} fill={`url(#${gradientId})`} />}
      <path
        className={`chart-line chart-stroke-${themeIndex(index)}`}
        d={drawn.line}
        style={{
          fill: "none",
          stroke,
          strokeWidth: chart.lineWidth,
          strokeLinecap: "round",
          strokeLinejoin: "round",
          ...style,
        }}
      />
    </>
  );
};

/**
 * The plain curve is hidden wherever a range lies, and each range shows its own copy there.
 * Without that hole the plain line would show through a dashed one, and a translucent area would
 * be painted twice.
 */
const StyledCurve: View<SeriesProps & { id: string }> = ({ id, ...props }) => {
  const { chart, plot, layout, index } = props;
  // Must match the id of the gradient that `Series` defines.
  const gradientId = `area-gradient-${id}`;
  // A range that names no series applies to each of them.
  const ranges = (chart.lineStyleRanges ?? [])
    .filter(({ series = index, start }) => series === index && start <= layout.positions.length)
    .map((range, number) => ({
      style: range.style,
      maskId: `style-mask-${id}${number}-show`,
      box: { ...rangeSpan(range, layout.positions, plot.width), y: -BLEED, height: plot.height + 2 * BLEED },
    }));
  if (ranges.length === 0) return <Curve {...props} gradientId={gradientId} />;
  return (
    <>
      <Mask id={`style-mask-${id}-hide`} plot={plot} ground="white">
        {ranges.map(({ maskId, box }) => (
          <rect key={maskId} {...box} />
        ))}
      </Mask>
      <g mask={`url(#style-mask-${id}-hide)`}>
        <Curve {...props} gradientId={gradientId} />
      </g>
      {ranges.map(({ maskId, box, style }) => (
        <g key={maskId} mask={`url(#${maskId})`}>
          <Mask id={maskId} plot={plot} ground="black">
            <rect {...box} />
          </Mask>
          <Curve {...props} gradientId={gradientId} style={style} />
        </g>
      ))}
    </>
  );
};

/**
 * SVG does not allow a negative radius.
 */
const dots = (points: readonly ChartPoint[], radius: number) =>
  points.map(({ x, y1, categoryIndex }) => <circle key={categoryIndex} cx={x} cy={y1} r={Math.max(0, radius)} />);

const Series: View<SeriesProps> = (props) => {
  const { chart, plot, layout, points, index } = props;
  const id = useId();
  const color = toCss(chart.seriesColors[index]);
  const isValue = ({ value }: ChartPoint) => value.type === "number";
  // A value between two gaps has no line, and would be lost without a dot.
  const dotted = chart.showDots
    ? points.filter(isValue)
    : runsOf(points)
        .filter((run) => run.length === 1)
        .flat()
        .filter(isValue);
  // In a stacked chart the dots of other layers can lie on this curve, so holes are cut for all of
  // them. With a dot radius of 8 the hole has 12, which leaves a clear ring of 4.
  const cutOut = chartTypeInfo(chart).stacked ? layout.points : [points];
  // The dots are drawn outside the masked group, or their own holes would swallow them. Those
  // beyond the top or bottom of the plot are left out, with half a pixel allowed for rounding.
  return (
    <g>
      {isArea(chart) && (
        <linearGradient
          id={`area-gradient-${id}`}
          className={`chart-gradient-color-${themeIndex(index)}`}
          gradientTransform="rotate(90)"
        >
          <stop offset="0%" style={{ stopColor: color }} />
          <stop offset="95%" style={{ stopColor: color, stopOpacity: chart.gradientEndOpacity }} />
        </linearGradient>
      )}
      {chart.showDots && (
        <Mask id={`dots-mask-${id}`} plot={plot} ground="white">
          {cutOut.map((series, layer) => (
            <g key={layer}>{dots(series.filter(isValue), chart.dotRadius * 1.5)}</g>
          ))}
        </Mask>
      )}
      <g mask={chart.showDots ? `url(#dots-mask-${id})` : undefined}>
        <StyledCurve {...props} id={id} />
      </g>
      <g className={`chart-fill-${themeIndex(index)}`} style={{ fill: color }}>
        {dots(
          dotted.filter(({ y1 }) => y1 >= -0.5 && y1 <= plot.height + 0.5),
          chart.dotRadius,
        )}
      </g>
    </g>
  );
};

/** Lines and areas; of stacked ones the first lies on top. */
export const Lines: View<PlotProps> = (props) => {
  const { chart, plot, layout } = props;
  const clipId = `plot-${useId()}`;
  // Each series is paired with its index first, so reversing the painting order does not change
  // its colour.
  const series = [...layout.points.entries()];
  // Room for half a line or a whole dot at the top and bottom edges: a line width of 6 and a dot
  // radius of 8 give 8. Anything further out is clipped.
  const edge = Math.max(chart.lineWidth / 2, chart.dotRadius) || 0;
  return (
    <g className="main-chart" clipPath={`url(#${clipId})`}>
      <clipPath id={clipId}>
        <rect x={-BLEED} y={-edge} width={plot.width + 2 * BLEED} height={plot.height + 2 * edge} />
      </clipPath>
      {(chartTypeInfo(chart).stacked ? series.reverse() : series).map(([index, points]) => (
        <Series key={index} {...props} index={index} points={points} />
      ))}
    </g>
  );
};
