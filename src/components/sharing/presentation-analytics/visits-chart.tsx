/*
 * Draws visits over time as an SVG area, with a headline that shows either the totals or the
 * numbers of one chosen point. A single optional index is the only state; the mouse and the arrow
 * keys set it, and the figures, the period text and the marker all derive from it on each render.
 * The caller decides whether the mouse chooses by hovering or by clicking.
 */
import type { VisitsChart as Chart } from "api/endpoints";
import { Tooltip } from "components/kit/overlays/popover/views";
import { compactNumber } from "components/sharing/format";
import { t } from "components/sharing/presentation-analytics/texts";
import { classes } from "headless/attributes";
import { clamp, sum } from "lib/number";
import { DAY, formatDate } from "lib/time";
import { type KeyboardEvent, type MouseEvent, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Units of the viewBox, not pixels: the drawing is stretched to whatever size its container has.
 */
const [WIDTH, HEIGHT] = [712, 176];
/**
 * Other keys are missing here, so looking them up gives undefined and the key handler ignores
 * them.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/**
 * Weekly points are dated by day; the other intervals are passed on as the format.
 */
const dateText = (date: number, { interval }: Chart) => formatDate(date, interval === "week" ? "day" : interval);

function pointLabel(date: number, chart: Chart): string {
  const label = dateText(date, chart);
  return chart.interval === "week" ? `${label} - ${formatDate(date + 7 * DAY, "day")}` : label;
}

const Stat: View<{ name: "first-visits" | "slide-views"; value: string; chosen: boolean }> = ({
  name,
  value,
  chosen,
}) => (
  <Tooltip label={t(`chart/${name}-hint`)} maxWidth={242}>
    <div className="chart-stat">
      <b className={classes(chosen && "action")}>{value}</b> {t(`chart/${name}`)}
    </div>
  </Tooltip>
);

interface Props {
  readonly chart: Chart;
  readonly select: "hover" | "click";
  readonly stats?: boolean;
}

/** Visits over time with their total; a point pointed at, or clicked, shows its own numbers. */
export const VisitsChart: View<Props> = ({ chart, select, stats }) => {
  const { data, interval } = chart;
  const locale = useSub("user/number-locale");
  const [index, setIndex] = useState<number>();
  // Also undefined when the index lies beyond the data, for instance after a shorter chart comes
  // in; the totals are then shown.
  const chosen = index === undefined ? undefined : data[index];
  // The ?? keeps a chosen point's zero: with counts 3, 0 and 5 the headline says 8, and 0 once the
  // second point is chosen.
  const figure = (key: "count" | "firstCount" | "secondCount") => chosen?.[key] ?? sum(data.map((point) => point[key]));
  const total = figure("count");
  // A chart without data starts now, so both labels below it show the same date.
  const start = dateText(data[0]?.date ?? Date.now(), chart);
  const period = chosen
    ? pointLabel(chosen.date, chart)
    : t(interval === "hour" ? "chart/to-now" : "chart/to-today", { start });

  // At least 1, since x divides by it and a single point would otherwise give 0 / 0.
  const last = Math.max(data.length - 1, 1);
  // At least 1 as well, so a chart of zeros lies flat on the bottom line instead of dividing by
  // zero.
  const highest = Math.max(1, ...data.map(({ count }) => count));
  const x = (at: number) => (at * WIDTH) / last;
  // SVG's y axis runs downwards, so a count of 0 sits at 176. The highest sits at 16, which leaves
  // room above the peak, and half of it at 96.
  const y = (count: number) => HEIGHT - (count / highest) * (HEIGHT - 16);
  // Has no leading command, so that the fill and the line can each put their own before it. Counts
  // 0 and 10 give "0 176L712 16".
  const line = data.map(({ count }, at) => `${x(at)} ${y(count)}`).join("L");

  function point({ clientX, currentTarget }: MouseEvent): void {
    // Measures the element that holds the handler, not the part of the drawing under the pointer.
    // The share of its width is scaled to the last index, so the middle of 31 points gives 15;
    // clamping covers positions at the very edge.
    const { left, width } = currentTarget.getBoundingClientRect();
    setIndex(clamp(Math.round(((clientX - left) / width) * last), 0, last));
  }

  function step({ key }: KeyboardEvent): void {
    const by = KEY_STEPS[key];
    // The first arrow press, in either direction, chooses the newest end of the line; later ones
    // move by one point and stop at both ends.
    if (by) setIndex(index === undefined ? last : clamp(index + by, 0, last));
  }

  const clear = () => setIndex(undefined);
  // Hovering clears the choice when the pointer or the focus leaves, while a click holds until
  // another point is chosen. The arrow keys work in both modes, as their handler is attached
  // separately.
  const choosing = select === "hover" ? { onMouseMove: point, onMouseLeave: clear, onBlur: clear } : { onClick: point };
  // With no point chosen the slider reports its last position, while its value text gives the
  // total and the whole period. The exact total is offered in a tooltip above 999 only.
  return (
    <div className="presentation-analytics-v2--chart chart-with-labels">
      <div className="number-of-views">
        <Tooltip label={total.toLocaleString(locale)} disabled={total <= 999}>
          <div className={classes("total-count", chosen && "action")}>{compactNumber(total)}</div>
        </Tooltip>
        <div className={classes("timeframe", chosen && "action")}>{t("chart/visits", { count: total, period })}</div>
        {stats && (
          <>
            <Stat name="first-visits" value={figure("firstCount").toLocaleString(locale)} chosen={Boolean(chosen)} />
            <Stat name="slide-views" value={figure("secondCount").toLocaleString(locale)} chosen={Boolean(chosen)} />
          </>
        )}
      </div>
      <div
        className="chart-area"
        role="slider"
        tabIndex={0}
        aria-label={t("chart/label")}
        aria-valuemax={last}
        aria-valuenow={index ?? last}
        aria-valuetext={`${total} ${t("chart/visits", { count: total, period })}`}
        onKeyDown={step}
        {...choosing}
      >
        <svg viewBox={`0 0 ${WIDTH} ${HEIGHT}`} preserveAspectRatio="none" aria-hidden="true">
          <path className="chart-area-fill" d={`M0 ${HEIGHT}L${line}V${HEIGHT}z`} />
          <path className="chart-area-line" d={`M${line}`} />
          {chosen && <path className="chart-area-point" d={`M${x(index ?? 0)} ${y(chosen.count)}h0`} />}
        </svg>
      </div>
      <div className="labels">
        <span className="label">{start}</span>
        <span className="label">{dateText(Date.now(), chart)}</span>
      </div>
    </div>
  );
};
