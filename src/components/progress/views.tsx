/*
 * Draws progress as a ring or as a bar, both exposed to assistive technology as a progressbar. The
 * ring takes 0 to 100 and the bar 0 to 1, and both pass through the same clamp.
 */
import { t } from "app/l10n";
import { attributes } from "headless/attributes";
import type { Attributes, Style, View } from "views";
import "./styles.css";

/**
 * `|| 0` turns NaN into 0, which min and max would let through. 130 gives 100, and -5 gives 0.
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
  // Stays undefined when progress is absent, which sets the "unknown" class and leaves out the
  // width. 0.375 makes the bar 37.5% wide and is announced as 38.
  const percent = progress === undefined ? undefined : percentage(progress * 100);
  return (
    <div
      role="progressbar"
      aria-label={t("kit/progress")}
      aria-valuenow={percent && Math.round(percent)}
      {...attributes(rest, "progress-bar", percent === undefined && "unknown")}
    >
      <div style={percent === undefined ? undefined : { width: `${percent}%` }} />
    </div>
  );
};
