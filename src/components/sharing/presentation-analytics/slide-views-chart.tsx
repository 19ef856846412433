/*
 * Draws a bar for each slide with its number of views, and a popover with the slide's preview on
 * each bar. Bars and grid lines are placed in percent of one rounded maximum, so they share a
 * scale at any size of the chart. Each column is a button with its own label, which gives the
 * figures without the popover.
 */
import type { VisitsAnswer } from "api/endpoints";
import { Popover } from "components/kit/overlays/popover/views";
import { compactNumber } from "components/sharing/format";
import { t } from "components/sharing/presentation-analytics/texts";
import { SlidePreview } from "components/slides/slide/views";
import { nice, ticks } from "d3-array";
import type { View } from "views";

/** More numbers than these would run into each other. */
const MAX_LABELS = 24;

export const SlideViewsChart: View<NonNullable<VisitsAnswer["slideViews"]>> = ({ views, slides }) => {
  // The floor of 4 keeps a few views from filling the chart and the maximum above zero when there
  // are none. A highest count of 9 is rounded up to 10, the lines fall at 0, 5 and 10, and a bar
  // of 5 is 50% high.
  const [, most] = nice(0, Math.max(4, ...views.map((bar) => bar.views)), 3);
  const place = (count: number) => `${(100 * count) / most}%`;
  // Up to 24 bars each get a number. With 60 the step is 3, so slides 1, 4, 7 and so on are
  // numbered, 20 in total.
  const labelStep = Math.ceil(views.length / MAX_LABELS);
  return (
    <div className="presentation-analytics-v2--bar-chart">
      <div className="chart-lines" aria-hidden="true">
        {ticks(0, most, 3).map((tick) => (
          <span key={tick} data-value={compactNumber(tick)} style={{ bottom: place(tick) }} />
        ))}
      </div>
      <div className="presentation-analytics-v2--bar-chart-preview">
        {views.map(({ slideIndex, views: count }) => {
          const [name, figure] = [t("link/slide", { number: slideIndex + 1 }), t("count/views", { count })];
          // May be undefined when there is no slide at this index; the popover then has just the
          // name and the count.
          const slide = slides[slideIndex];
          const preview = (
            <div className="presentation-analytics-v2--bar-chart--tooltip-container">
              {slide && <SlidePreview slide={slide} width={176} />}
              <div className="presentation-analytics-v2--bar-chart--tooltip--info">
                <span>{name}</span>
                <b>{figure}</b>
              </div>
            </div>
          );
          // Bars in the first half open to the right and the rest to the left, towards the middle
          // of the chart: of 10 slides, indexes 0 to 4 open right.
          return (
            <Popover
              key={slideIndex}
              className="slide-views-hint"
              content={preview}
              placement={slideIndex < views.length / 2 ? "right" : "left"}
              distance={0}
              delay={0}
              arrow={false}
              hideOnClick={false}
            >
              <button type="button" className="chart-column" aria-label={`${name}: ${figure}`}>
                <span className="chart-bar" style={{ height: place(count) }} />
                <span className="chart-column-label">{slideIndex % labelStep === 0 && slideIndex + 1}</span>
              </button>
            </Popover>
          );
        })}
      </div>
    </div>
  );
};
