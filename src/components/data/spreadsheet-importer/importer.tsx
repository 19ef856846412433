/*
 * Joins the grid and the setup column into the whole import view. The sheets' state gives rows,
 * range and settings; from these come the regions, from the regions the chart, and from the chart
 * the preview, the look of the grid and whether the import may be applied. Nothing derived is
 * stored, so an edit in the grid or a typed range runs through the same chain. Applying dispatches
 * one event with the chart, or with the plain values for a table.
 */
import type { ImportSource, ImportTarget, Sheet } from "app/data/chart/data-import";
import { chartTypesFor } from "app/data/chart/options";
import { type CellRange, valuesIn } from "app/data/chart/ranges";
import { selectionRegions } from "app/data/importer/regions";
import { t } from "app/data/importer/texts";
import { buildChart, hasNumbers, isTooMuch, type Visualization } from "app/data/importer/visualizations";
import { TypeLabel } from "components/data/chart-options/pieces";
import { Field, Preview, RangeFields } from "components/data/spreadsheet-importer/fields";
import { GridPanel } from "components/data/spreadsheet-importer/grid-panel";
import { useSheets } from "components/data/spreadsheet-importer/state";
import { Button } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/views";
import { Callout } from "components/kit/display/callout/views";
import { SvgIcon } from "components/kit/icon/views";
import { chartTypes } from "model/chart/core";
import { useMemo, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

export type ImporterProps = ImportSource & ImportTarget;

/** A typed address may lie anywhere. */
function within(rows: Sheet["data"], [r1, c1, r2, c2]: CellRange): CellRange {
  // Not the last indices but one past them, a place the grid also shows. With 10 rows of 4
  // columns, [2, 1, 50, 9] becomes [2, 1, 10, 4].
  const [lastRow, lastColumn] = [rows.length, rows[0]?.length ?? 0];
  return [Math.min(r1, lastRow), Math.min(c1, lastColumn), Math.min(r2, lastRow), Math.min(c2, lastColumn)];
}

/**
 * The sheets given are only the starting point, as the state copies them on the first render. To
 * load others, the caller has to mount this anew, for instance with another key.
 */
export const Importer: View<{
  props: ImporterProps;
  sheets: readonly Sheet[];
  /** Where semicolons part the values, commas are usually decimal marks. */
  commaLikely?: boolean;
  /** Further fields. */
  children?: Children;
}> = ({ props, commaLikely = false, children, ...given }) => {
  const { chartId, source } = props;
  // Hooks have to run on every render, so the block is asked for even when there is no chart to
  // replace.
  const block = useSub("editor/block", chartId ?? "");
  // Only a chart block of a known chart type lends its type and colours; otherwise the import
  // starts as a line chart in theme colours.
  const target =
    block?.kind === "block" && block.type === "chart" && chartTypes.has(block.chartType) ? block : undefined;
  const [visualization, setVisualization] = useState<Visualization>(target?.chartType ?? "line");
  // Picks the preselected range as well as the texts for the warning and the button.
  const kind = visualization === "table" ? "table" : "chart";
  const sheets = useSheets(given.sheets, kind, "label" in props ? props.label : undefined);
  const { rows, range, settings } = sheets;
  const regions = useMemo(() => selectionRegions(range, settings), [range, settings]);
  const chart = useMemo(
    () => (visualization === "table" ? undefined : buildChart(rows, regions, visualization, commaLikely)),
    [rows, regions, visualization, commaLikely],
  );
  // Both ends count: data in columns 1 to 3 makes 3 - 1 + 1 = 3 series. The number decides which
  // chart types are offered.
  const series = regions.data ? regions.data[3] - regions.data[1] + 1 : 0;
  // A chart is measured by its data region alone, a table by the whole range, names and headers
  // included.
  const tooMuch = isTooMuch(visualization, chart ? regions.data : range);
  // Missing numbers hold back a chart only; a table may consist of text. The choice of a table is
  // offered only when no chart is being replaced.
  const disabled = tooMuch || (chart !== undefined && !hasNumbers(chart));
  return (
    <div className="importer">
      <GridPanel {...{ sheets, regions, chart }} colors={target?.colors} />
      <div className="importer-setup">
        <h2>{t("importer/setup")}</h2>
        <Field label={t("importer/cells")}>
          <RangeFields range={range} onChange={(typed) => sheets.select(within(rows, typed))} />
        </Field>
        <Field label={t("importer/show-as")} className="visualization-type-panel">
          <Select<Visualization>
            name="chart-data/visualization"
            matchTriggerWidth
            triggerTestId="inspector-data-visualization-option-trigger"
            options={[...chartTypesFor(series, visualization), ...(chartId ? [] : (["table"] as const))]}
            selected={visualization}
            label={(type) => <TypeLabel type={type} />}
            optionProps={(type) => ({ testId: `visualization-${type}` })}
            onChange={setVisualization}
          />
          <Preview chart={chart} colors={target?.colors} />
        </Field>
        {children}
        <div className="importer-apply">
          {tooMuch && <Callout variant="warning">{t(`importer/too-much-${kind}`)}</Callout>}
          <Button
            className={["action big full has-icon", disabled && "disabled"]}
            testId="spreadsheet-importer--apply-changes-btn"
            disabled={disabled}
            onClick={() =>
              dispatch(["spreadsheet-importer/apply", chart ?? { values: valuesIn(rows, range) }, { chartId, source }])
            }
          >
            <SvgIcon name="forward-circle" />
            {t(chartId ? "importer/replace" : `importer/insert-${kind}`)}
          </Button>
        </div>
      </div>
    </div>
  );
};
