/*
 * Shows the data of a chart in a panel with a grid, and writes back what is changed there.
 * Workbench finds the chart and draws the frame; WorkbenchGrid fills its data up to full rows for
 * the grid. A change goes through onChange to setData, which trims the rows, fits the series to
 * them and dispatches both as attributes of the chart. The rows that were written are also kept in
 * own, by which useFollowingSelection tells this person's changes from a colleague's and leaves
 * the cursor where it is.
 */
import "./styles.css";
import { type FilledRows, fillRows, isEmptyRow, MOST_LINES, widthOf } from "app/data/chart/data-import";
import { namesOf, withSeries, withTyped } from "app/data/chart/series";
import { t } from "app/data/chart/texts";
import { changeLines } from "components/data/grid/editing";
import type { GridProps, LinesChange } from "components/data/grid/types";
import { DataGrid } from "components/data/grid/views";
import { useFollowingSelection } from "components/data/workbench/following";
import { FormatControl } from "components/data/workbench/format";
import { SeriesHeader } from "components/data/workbench/series-header";
import { ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { type ChartAttributes, chartTypeInfo, seriesCount } from "model/chart/core";
import { drawnValue, valueFormat, valueFormatter } from "model/chart/format";
import type { BlockId, ChartBlock } from "model/types";
import { useEffect, useMemo, useRef, useState } from "react";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Empty rows to type in below the data. They count in the size of the grid but aren't among its
 * rows.
 */
const SPARE_ROWS = 2;
const COLUMN_WIDTH = 140;

registerAlert("chart-data/columns-cut", ({ alert }) => (
  <ToastAlert icon="warning" title={t("workbench/columns-cut", alert)} />
));
registerAlert("chart-data/rows-cut", ({ alert }) => (
  <ToastAlert icon="warning" title={t("workbench/rows-cut", { maximum: MOST_LINES, ...alert })} />
));

/**
 * One function for the whole module, so it can serve as a click handler, for Escape and as the
 * cleanup of an effect.
 */
const close = () => dispatch(["data-workbench/set-open", false]);

/**
 * Grid and format control both write through here, so their changes reach the store with the same
 * source.
 */
function set({ id }: ChartBlock, changes: Partial<ChartAttributes>): void {
  dispatch(["chart/select-part"]);
  dispatch(["editor/set-attributes", [id], changes, { source: "data-workbench", via: "input" }]);
}

/** Empty rows at the end would be drawn as categories. A paste may bring series along. */
function setData(chart: ChartBlock, rows: FilledRows, lines?: LinesChange): FilledRows {
  // Cuts behind the last row with content: if that is index 4 of 8 rows, five remain. Empty rows
  // in between stay. Where all are empty, findLastIndex gives -1, and the maximum still keeps one
  // row.
  const data = rows.slice(0, Math.max(1, rows.findLastIndex((row) => !isEmptyRow(row)) + 1));
  const before = seriesCount(chart);
  // Column 0 holds the categories, so a grid column is one more than its series. Without a change
  // of columns the widths tell: 3 series and a paste that makes 6 columns give 6 - 1 - 3 = 2 new
  // series at index 3. A chart without series is shown with one value column, and so gets its
  // first series with the first entry.
  const [index, count] =
    lines?.axis === "column" ? [lines.index - 1, lines.count] : [before, widthOf(data) - 1 - before];
  // The changed series are merged into the chart before withTyped sees it, so that it works with
  // as many series as the data have columns.
  const series = count !== 0 && data.length > 0 ? withSeries(chart, index, count) : {};
  set(chart, {
    ...series,
    ...withTyped({ ...chart, ...series }, data),
    ...(lines?.axis === "row" && { categoryMeta: undefined }),
  });
  // The caller needs the trimmed rows, since these are what the chart will hold.
  return data;
}

function fittingPaste(maximum: number): GridProps["onPaste"] {
  return (block, column, cut) => {
    // Grid columns run from 0 to the maximum number of series. With a maximum of 4, a paste at
    // column 2 has room for 3 columns: 2, 3 and 4.
    const fit = maximum - column + 1;
    if (fit <= 0) return undefined;
    if (cut > 0) dispatch(["alerts/show", { type: "chart-data/rows-cut", cut, timeout: 5000 }]);
    if (widthOf(block) > fit)
      dispatch(["alerts/show", { type: "chart-data/columns-cut", maximum, fit, timeout: 3000 }]);
    return block.map((row) => row.slice(0, fit));
  };
}

/**
 * The function stays the same until format or chart type change, so typing alone doesn't give the
 * grid a new one.
 */
function useLook({ formats, chartType }: ChartBlock): GridProps["look"] {
  return useMemo(() => {
    const format = valueFormat(formats);
    const written = valueFormatter(format);
    return (_row, column, text) => {
      if (column === 0) return {};
      // Numbers are shown in the chart's format. Anything else keeps the text as it was typed, and
      // what can't be drawn is marked as invalid.
      const value = drawnValue(text, format, chartType);
      return {
        className: "number",
        invalid: value === "invalid",
        text: typeof value === "number" ? written(value) : text,
      };
    };
  }, [formats, chartType]);
}

const WorkbenchGrid: View<{ chart: ChartBlock }> = ({ chart }) => {
  const field = useRef<HTMLTextAreaElement>(null);
  useEffect(() => field.current?.focus(), []);
  const { maxSeries } = chartTypeInfo(chart);
  // A chart without series still gets one column for values, or there would be nowhere to type
  // them.
  const series = Math.max(1, seriesCount(chart));
  // The memo is needed for more than speed: useFollowingSelection compares the rows by identity
  // and sets state while rendering, so a new array each time would make it render without end.
  const rows = useMemo(() => fillRows(chart.data.length > 0 ? chart.data : [[]], series + 1), [chart.data, series]);
  // Set before the data themselves, which bring the rendering.
  const isOvertaken = getState().overtakenData === chart.data;
  const { selection, select, headerKeys, own, withDeleted } = useFollowingSelection(
    rows,
    namesOf(chart),
    field,
    isOvertaken,
  );
  /** The series that was added just now. */
  const unnamed = useRef<number>(undefined);
  // The button for a new column hands this same object to changeLines, so its change takes the way
  // of the grid's own.
  const grid = {
    rows,
    size: [rows.length + SPARE_ROWS, series + 1],
    onSelect: select,
    onChange(next: FilledRows, lines?: LinesChange) {
      // Noted before the data are written, so that the header of the new column finds it when it
      // appears.
      if (lines?.axis === "column" && lines.count > 0) unnamed.current = lines.index - 1;
      // A row deleted by a colleague during typing is completed first, then written.
      own.current = setData(chart, withDeleted(next), lines);
    },
  } as const;

  const toGrid = () => field.current?.focus();
  function toFirstCell(): void {
    select([0, 0, 0, 0]);
    toGrid();
  }

  // The index just behind the last column: with 2 series the columns are 0 to 2, and the new one
  // is 3.
  const addColumn = () => changeLines(grid, { axis: "column", index: series + 1, count: 1 });

  /** A new series is given its name first, and Enter leads on to its figures. */
  function askName(index: number, name: HTMLInputElement | null): void {
    // React calls this ref again on each rendering, as the function is new each time, and with
    // null for the old one. The note in unnamed, cleared at once, makes it select the name a
    // single time.
    if (!name || unnamed.current !== index) return;
    unnamed.current = undefined;
    name.select();
  }

  // A chart that can have just one series shows a plain title over its values instead of a name
  // and colour to edit.
  function header(column: number) {
    const index = column - 1;
    if (index >= 0 && maxSeries > 1)
      return (
        <SeriesHeader
          chart={chart}
          series={index}
          nameRef={(name) => askName(index, name)}
          onDone={toGrid}
          onLeave={toFirstCell}
        />
      );
    return <div className="custom-header-cell">{t(column === 0 ? "workbench/category" : "workbench/value")}</div>;
  }

  // useLook is a hook called among the props, so no early return may come before this one.
  return (
    <>
      <DataGrid
        ref={field}
        {...grid}
        {...{ selection, header, headerKeys }}
        columnWidth={COLUMN_WIDTH}
        columnMenu={{ first: 1, add: series < maxSeries, remove: series > 1 }}
        look={useLook(chart)}
        onPaste={fittingPaste(maxSeries)}
        onHistory={(way) => dispatch([`history/${way}`, { via: "keyboard" }])}
        onEscape={close}
      />
      {series < maxSeries && (
        <footer className="data-workbench-footer">
          <Button className="transparent has-icon" testId="data-workbench--add-column" onClick={addColumn}>
            <SvgIcon name="plus" />
            {t("workbench/add-column")}
          </Button>
        </footer>
      )}
    </>
  );
};

/** It takes its room from the canvas, so that the whole slide stays in sight. */
export const Workbench: View<{ id: BlockId }> = ({ id }) => {
  const chart = useSub("editor/block", id);
  const [expanded, setExpanded] = useState(false);
  // It keeps the chart that was selected last, and closes when that has gone.
  useEffect(() => void (id && dispatch(["data-workbench/set-open", true])), [id]);
  // The effect does nothing itself but hands over close as its cleanup, which runs when the panel
  // is unmounted.
  useEffect(() => close, []);
  // The block may have been deleted or be of another type. The check comes after the hooks, which
  // must run in any case.
  if (chart?.kind !== "block" || chart.type !== "chart") return null;
  // The key on the grid makes another chart start afresh, with the cursor in the first cell and
  // the focus in the field.
  return (
    <section
      className={classes("data-workbench", expanded && "expanded")}
      aria-label={t("chart/edit-data")}
      data-test-id="data-workbench"
      data-override-shortcuts="enter space"
    >
      <header className="data-workbench-header">
        <h2>{t("chart/edit-data")}</h2>
        <Button
          className="has-icon replace-data-button"
          testId="data-workbench--replace-data-button"
          onClick={() => dispatch(["modal/open", "chart-popover", { chartId: id }])}
        >
          <SvgIcon name="replace" />
          {t("chart/replace-data")}
        </Button>
        <FormatControl chart={chart} onChange={(changes) => set(chart, changes)} />
        <Button
          className="transparent grey-text has-icon"
          testId="data-workbench--toggle-expand"
          onClick={() => setExpanded(!expanded)}
        >
          <SvgIcon name={expanded ? "arrow-down" : "arrow-up"} />
          {t(expanded ? "workbench/collapse" : "workbench/expand")}
        </Button>
        <IconButton name="revoke" className="close-data-workbench" aria-label={t("common/close")} onClick={close} />
      </header>
      <WorkbenchGrid key={id} chart={chart} />
    </section>
  );
};
