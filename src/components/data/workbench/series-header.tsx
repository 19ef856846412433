import { namesOf, seriesName } from "app/data/chart/series";
import { t } from "app/data/chart/texts";
import { editsOf } from "components/editor/block-options/selection";
import { ColorPicker } from "components/editor/color-picker/views";
import { useTextSaver } from "components/slides/block/text/editable/saving";
import { seriesColors, themeChartColors } from "model/chart/core";
import type { ChartBlock } from "model/types";
import { type KeyboardEvent, type MouseEvent, type Ref, useId, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

interface SeriesHeaderProps {
  readonly chart: ChartBlock;
  readonly series: number;
  readonly nameRef: Ref<HTMLInputElement>;
  readonly onDone: () => void;
  /** By Tab, past the last name. */
  readonly onLeave: () => void;
}

/** Name and colour of a series, to be changed. */
export const SeriesHeader: View<SeriesHeaderProps> = ({ chart, series, nameRef, onDone, onLeave }) => {
  const theme = useSub("design-panel/theme");
  // The document hears of a key a moment later than the field, which would lose its caret.
  const [typed, setTyped] = useState<string>();
  const saver = useTextSaver<string>((name) =>
    dispatch(["data-workbench/rename-series", chart.id, series, name, typed !== undefined]),
  );
  const names = namesOf(chart);
  const edits = editsOf({ ids: [chart.id], blocks: [chart], source: "design-panel" });
  const shown = seriesColors(chart, theme);
  const range = [...shown, ...(chart.colors ?? themeChartColors(theme)).slice(shown.length)];

  function settle(): void {
    saver.flush();
    setTyped(undefined);
  }

  /** A name that nobody has written yet is there to be replaced, as by Tab. */
  function mouseDown(event: MouseEvent<HTMLInputElement>): void {
    const { currentTarget, detail } = event;
    const isWithin = currentTarget.matches(":focus") && detail === 1;
    if (isWithin || event.button !== 0 || currentTarget.value !== seriesName(series)) return;
    event.preventDefault();
    currentTarget.focus();
    currentTarget.select();
  }

  function keyDown(event: KeyboardEvent<HTMLInputElement>): void {
    const { key, shiftKey, ctrlKey, metaKey, currentTarget } = event;
    if ((ctrlKey || metaKey) && /^[zy]$/i.test(key)) settle();
    const isDone = key === "Enter" || key === "Escape";
    // Names are written one after the other. Shift+Tab leads to the colours between them.
    const goesOn = key === "Tab" && !shiftKey;
    if (!isDone && !goesOn) return;
    event.preventDefault();
    const next = currentTarget.closest("th")?.nextElementSibling?.querySelector("input");
    if (isDone) onDone();
    else if (next) next.select();
    else onLeave();
  }

  return (
    <div className={`custom-header-cell column-${series + 1}`}>
      <input
        ref={nameRef}
        className="input small blend-in"
        aria-label={t("workbench/series-name", { number: series + 1 })}
        value={typed ?? names[series] ?? ""}
        onChange={({ target: { value } }) => {
          setTyped(value);
          saver.change(value, "");
          // The first letter begins a step of undo, which the next ones join.
          if (typed === undefined) saver.flush();
        }}
        // The presentation's own undo takes a name back.
        data-untouched
        onMouseDown={mouseDown}
        onBlur={settle}
        onKeyDown={keyDown}
      />
      <ColorPicker
        id={`header-colour-${useId()}`}
        title={t("workbench/series-color")}
        color={shown[series]}
        {...edits.color((color) => ({ colors: range.toSpliced(series, 1, color) }))}
      />
    </div>
  );
};
