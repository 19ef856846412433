import { namesOf } from "app/data/chart/series";
import { t } from "app/data/chart/texts";
import { editsOf } from "components/editor/block-options/selection";
import { ColorPicker } from "components/editor/color-picker/views";
import { seriesColors, themeChartColors } from "model/chart/core";
import type { ChartBlock } from "model/types";
import { useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/** Name and colour of a series, to be changed. */
export const SeriesHeader: View<{ chart: ChartBlock; series: number; onDone: () => void }> = ({
  chart,
  series,
  onDone,
}) => {
  const theme = useSub("design-panel/theme");
  // The document hears of a key a moment later than the field, which would lose its caret.
  const [typed, setTyped] = useState<string>();
  const names = namesOf(chart);
  const edits = editsOf({ ids: [chart.id], blocks: [chart], source: "design-panel" });
  const shown = seriesColors(chart, theme);
  const range = [...shown, ...(chart.colors ?? themeChartColors(theme)).slice(shown.length)];
  return (
    <div className={`custom-header-cell column-${series + 1}`}>
      <input
        className="input small blend-in"
        aria-label={t("workbench/series-name", { number: series + 1 })}
        value={typed ?? names[series] ?? ""}
        onChange={({ target: { value } }) => {
          setTyped(value);
          edits.set({ seriesNames: names.toSpliced(series, 1, value) }, "input");
        }}
        onBlur={() => setTyped(undefined)}
        onKeyDown={(event) => {
          if (event.key !== "Enter" && event.key !== "Escape") return;
          event.preventDefault();
          onDone();
        }}
      />
      <ColorPicker
        id={`header-colour-${series}`}
        title={t("workbench/series-color")}
        color={shown[series]}
        {...edits.color((color) => ({ colors: range.toSpliced(series, 1, color) }))}
      />
    </div>
  );
};
