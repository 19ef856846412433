/*
 * Draws progress as a ring or a bar, both limited to 0 to 100 by one helper although the ring
 * takes percent and the bar a fraction.
 */
import { t } from "app/services/l10n";
import { attributes } from "headless/attributes";
import type { Attributes, Style, View } from "views";
import "./styles.css";

/**
 * Turns 120 into 100 and -5 into 0. NaN, as from 0 / 0, becomes 0; Math.min and Math.max alone
 * would pass it on.
 */
const percentage = (value: number) => Math.min(100, Math.max(0, value || 0));

/** progress 0..100, width in px. */
export const CircularProgress: View<{ progress: number; width?: number; variant?: "default" | "blue" | "green" }> = ({
  progress,
  width = 24,
  variant = "default",
}) => {
  const style: Style = { "--width": `${width}px`, "--progress": percentage(progress) };
  return (
    <svg
      className={`circular-progress ${variant}-variant`}
      style={style}
      role="progressbar"
      aria-label={t("kit/progress")}
      aria-valuenow={Math.round(percentage(progress))}
    >
      <circle className="circular-progress-track" />
      <circle className="circular-progress-fill" />
    </svg>
  );
};

/** progress 0..1; absent: something goes on, nobody knows how long. */
export const ProgressBar: View<Attributes<HTMLDivElement> & { progress?: number }> = ({ progress, ...rest }) => {
  // A progress of 0.256 becomes 26, and the inner bar is then moved left by 74% of its width.
  const percent = progress === undefined ? undefined : Math.round(percentage(progress * 100));
  // Without a progress no values are given, which tells assistive technology that the length is
  // unknown.
  const values = percent !== undefined && { "aria-valuemin": 0, "aria-valuemax": 100, "aria-valuenow": percent };
  return (
    <div
      role="progressbar"
      aria-label={t("kit/progress")}
      {...values}
      {...attributes(rest, "progress-bar", `progress-indicator-bar--type-${values ? "determinate" : "indeterminate"}`)}
    >
      <div style={percent === undefined ? undefined : { transform: `translateX(${percent - 100}%)` }} />
    </div>
  );
};
