/*
 * Shows the sheet being imported as an editable grid, with switches above it and tabs below when
 * there are several sheets. The regions and the built chart are turned into a function that the
 * grid asks for the look of a cell, so the colours in the grid follow the series of the chart.
 * Edits, selections, undo and the switches go straight to the shared sheets object; its new state
 * then comes back down as props and yields a new look.
 */
import { isInRange } from "app/data/chart/ranges";
import type { ImportRegions } from "app/data/importer/regions";
import { t } from "app/data/importer/texts";
import type { BuiltChart } from "app/data/importer/visualizations";
import { ROW_HEIGHT } from "components/data/grid/rows";
import type { GridProps } from "components/data/grid/types";
import { DataGrid } from "components/data/grid/views";
import type { Sheets } from "components/data/spreadsheet-importer/state";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { useWindow } from "headless/window";
import { toCss } from "lib/color";
import { themeChartColors } from "model/chart/core";
import { drawnValue, readValue, valueFormat } from "model/chart/format";
import type { Color } from "model/types";
import { useEffect, useId, useMemo, useRef } from "react";
import { useSub } from "store/views";
import type { Style, View } from "views";

/**
 * Both given to the grid and used to work out how many columns fill the window, so the two stay in
 * step.
 */
const COLUMN_WIDTH = 120;
/** Of the window, what the grid fills at least. */
const SHARE = 0.8;

/**
 * Prepares the number format once and returns the function that styles single cells from it.
 */
function cellLook(regions: ImportRegions, chart: BuiltChart | undefined, colors: readonly Color[]): GridProps["look"] {
  const format = valueFormat(chart?.formats);
  return (row, column, text) => {
    const within = (region: keyof ImportRegions) => isInRange(regions[region], row, column);
    const plain = classes(readValue(text, format) !== undefined && "number", within("selection") && "selected-cell");
    // Outside the selection, or when a table is wanted, a cell gets no series colour and is not
    // marked invalid; readable numbers still have their class.
    if (!chart || !within("selection")) return { className: plain };
    // Counted from the first data column: with data from column 2, column 4 is series 2 and gets
    // the class color-3. The class number keeps growing, while the colour starts over after the
    // last one: with five colours, series 6 has color-7 but the colour at index 1.
    const series = column - (regions.data?.[1] ?? 0);
    return {
      className: classes(
        plain,
        within("data") && `selected-data number color-${series + 1}`,
        within("categories") && "selected-labels",
        within("headers") && "selected-headers",
      ),
      style: { "--series": toCss(colors[series % colors.length]) } as Style,
      invalid: within("data") && drawnValue(text, format, chart.chartType) === "invalid",
    };
  };
}

/**
 * While disabled the box shows as off, but the setting itself is left alone and shows again once
 * the switch is enabled.
 */
const Switch: View<{ name: "categories" | "headers"; sheets: Sheets; disabled: boolean }> = ({
  name,
  sheets,
  disabled,
}) => {
  const id = useId();
  return (
    <label htmlFor={id} className={disabled ? "disabled" : undefined}>
      <Checkbox
        classic
        id={id}
        testId={`${name}-enabled`}
        disabled={disabled}
        checked={!disabled && sheets.settings[name]}
        onChange={(on) => sheets.set({ [name]: on })}
      />
      {t(`importer/${name}`)}
    </label>
  );
};

/**
 * Sheets are told apart by index, so two with the same name would still be separate tabs.
 */
const SheetTabs: View<{ sheets: Sheets }> = ({ sheets: { sheets, sheet, showSheet } }) => (
  <nav className="importer-sheets" aria-label={t("importer/sheets")}>
    {sheets.map(({ name }, index) => (
      <button
        key={index}
        type="button"
        className={classes("sheet", index === sheet && "sheet-selected")}
        aria-current={index === sheet}
        onClick={() => showSheet(index)}
      >
        {name}
      </button>
    ))}
  </nav>
);

/** Without a chart the cells are meant for a table. */
export const GridPanel: View<{
  sheets: Sheets;
  regions: ImportRegions;
  /**
   * Its absence also disables the switches for categories and headers.
   */
  chart?: BuiltChart;
  /**
   * Left out or empty, the chart colours of the theme are used.
   */
  colors?: readonly Color[];
}> = ({ sheets, regions, chart, colors }) => {
  const { rows, transposed } = sheets;
  // The grid has at least one row and one column more than the data, so there is room to add. A
  // window 1500 wide gives floor(1200 / 120) - 1 = 9 columns: four data columns are shown in nine,
  // twelve in thirteen. The size is worked out anew when the window changes.
  const { innerHeight, innerWidth } = useWindow();
  const theme = useSub("design-panel/theme");
  // Kept between renders, so the grid gets a new look function only when something that affects
  // the look has changed.
  const look = useMemo(
    () => cellLook(regions, chart, colors?.length ? colors : themeChartColors(theme)),
    [regions, chart, colors, theme],
  );
  const field = useRef<HTMLTextAreaElement>(null);
  // Runs once, when the panel appears, so that keys reach the grid at once. Another sheet or a
  // transposition gives the grid a new key and mounts it afresh, but does not run this again.
  useEffect(() => field.current?.focus(), []);
  return (
    <div className="importer-grid-panel">
      <div className="importer-options">
        <Switch name="categories" sheets={sheets} disabled={!chart} />
        <Switch name="headers" sheets={sheets} disabled={!chart || sheets.settings.singleRow} />
        <Button className="transparent has-icon" aria-pressed={transposed} onClick={sheets.transpose}>
          <SvgIcon name="transpose-data" className={["inline", transposed && "active"]} />
          {t("importer/transpose")}
        </Button>
      </div>
      <DataGrid
        key={`${sheets.sheet} ${transposed}`}
        ref={field}
        {...{ rows, look }}
        size={[
          Math.max(rows.length + 1, Math.round((SHARE * innerHeight) / ROW_HEIGHT)),
          Math.max((rows[0]?.length ?? 0) + 1, Math.floor((SHARE * innerWidth) / COLUMN_WIDTH) - 1),
        ]}
        columnWidth={COLUMN_WIDTH}
        columnMenu={{ first: 0, add: true, remove: true }}
        selection={sheets.selection}
        onSelect={sheets.select}
        onChange={sheets.change}
        onHistory={sheets.go}
        tabLeaves
      />
      {sheets.sheets.length > 1 && <SheetTabs sheets={sheets} />}
    </div>
  );
};
