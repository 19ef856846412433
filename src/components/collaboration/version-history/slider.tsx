/*
 * Draws a track on which one version out of a list is picked. The parent owns the chosen `index`:
 * the range input reports a new one through `onChange`, and the filled part, the marks and the
 * thumb are placed from the prop on the next render. The place under the pointer is local state
 * that serves the tooltip and the highlighted mark, so hovering leaves the choice alone.
 */
import type { SlideVersion } from "api/endpoints";
import { t } from "app/collaboration/version-history/texts";
import { Author } from "components/collaboration/version-history/pieces";
import { useResizeObserver } from "components/kit/hooks";
import { classes } from "headless/attributes";
import { useFirstFocus } from "headless/focus/first";
import { clamp } from "lib/number";
import { formatDate } from "lib/time";
import { type PointerEvent, useState } from "react";
import type { Style, View } from "views";

/** px that a version needs for a mark of its own. */
const MARK_ROOM = 17;

interface SliderProps {
  /** Two at least. */
  readonly versions: readonly SlideVersion[];
  readonly index: number;
  readonly onChange: (index: number) => void;
}

export const VersionSlider: View<SliderProps> = ({ versions, index, onChange }) => {
  const [ref, [width] = [0]] = useResizeObserver();
  const [hovered, setHovered] = useState<number>();
  const last = versions.length - 1;
  // Places count from 0, so 5 versions put place 1 at 25%. A single version would make `last` 0
  // and divide by zero.
  const share = (place: number) => `${(100 * place) / last}%`;
  // 20 versions get a mark each above 340 px. Before the first measurement the width is 0 and the
  // two ends are drawn.
  const marks = width > MARK_ROOM * versions.length ? [...versions.keys()] : [0, last];
  const pointedAt = versions[hovered ?? -1];
  const date = formatDate(versions[index]?.createdAt ?? 0, "date-time");

  function hover({ currentTarget, clientX }: PointerEvent): void {
    // The nearest place wins: 140 px into a 300 px track with 4 versions gives 1.4, so place 1.
    // Clamping covers a pointer slightly outside the box.
    const box = currentTarget.getBoundingClientRect();
    setHovered(clamp(Math.round(((clientX - box.left) / box.width) * last), 0, last));
  }

  return (
    <div ref={useFirstFocus()} className="slide-history-tx-picker">
      <div ref={ref} className="custom-slider" onPointerMove={hover} onPointerLeave={() => setHovered(undefined)}>
        <div className="custom-slider-track">
          <i style={{ width: share(index) }} />
        </div>
        {marks.map((place) => (
          <span
            key={place}
            className={classes("custom-slider-mark", [
              place < index && "before",
              place === hovered && "selected",
              place === 0 && "terminal-start",
              place === last && "terminal-end",
            ])}
            style={{ left: share(place) }}
          />
        ))}
        <input
          type="range"
          max={last}
          value={index}
          aria-label={t("history/versions")}
          aria-valuetext={t("history/version", { number: index + 1, count: versions.length, date })}
          onChange={({ target }) => onChange(target.valueAsNumber)}
        />
        <span className="custom-slider-thumb" style={{ left: share(index) }} />
        {pointedAt && (
          <div
            className="hint slide-history-tooltip"
            data-placement="top"
            style={{ left: share(hovered ?? 0), "--room-left": `${(width * (hovered ?? 0)) / last}px` } as Style}
          >
            <div className="slide-history-tooltip-date">{formatDate(pointedAt.createdAt, "date-time")}</div>
            <Author editorId={pointedAt.editorId} />
          </div>
        )}
      </div>
    </div>
  );
};
