// What the design panel and the bar at a chart have in common.
import { chartTypesFor } from "app/data/chart/options";
import { t } from "app/data/chart/texts";
import type { SelectionContext } from "app/editor/design-panel/core";
import type { PopoverName } from "app/frame/popover/core";
import { editsOf } from "components/editor/block-options/selection";
import { ColorPicker, ColorRangeSelect, type PickedColor } from "components/editor/color-picker/views";
import { IconButton } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/views";
import { SvgIcon } from "components/kit/icon/views";
import { type FilledChart, labelFont, seriesColors, seriesCount, themeChartColors } from "model/chart/core";
import { getAllPalettes } from "model/chart/palettes";
import { homeOf } from "model/theme/core";
import type { ChartBlock, ChartLabelKind, ChartType } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

/** Controls show the first chart, and write to all. */
export interface Charts extends SelectionContext {
  /**
   * The first of the charts with its defaults filled in. Controls read their present value from
   * it, and nothing is written back to it.
   */
  readonly chart: FilledChart<ChartBlock>;
  /**
   * The blocks as stored, without defaults, so an optional attribute can still be absent here.
   */
  readonly charts: readonly ChartBlock[];
}

export type ChartView = View<Charts>;

/**
 * A chart type gets "-chart" added for its icon, so "bar" draws "bar-chart", while "table" is an
 * icon name as it stands.
 */
export const TypeLabel: View<{ type: ChartType | "table" }> = ({ type }) => (
  <span className="chart-type-label">
    <SvgIcon name={type === "table" ? type : `${type}-chart`} />
    <span className="truncate">{t(`chart/type-${type}`)}</span>
  </span>
);

/**
 * The types on offer depend on the series count and present type of the first chart, yet the
 * choice goes through editsOf to the selection. With a trigger of its own the list aligns left,
 * else right.
 */
export const TypeSelect: View<Charts & { name: PopoverName; trigger?: Children }> = ({ name, trigger, ...context }) => (
  <Select
    {...{ name, trigger }}
    align={trigger ? "left" : "right"}
    triggerClassName="small"
    triggerTestId="inspector-chart-type-option-trigger"
    options={chartTypesFor(seriesCount(context.chart), context.chart.chartType)}
    selected={context.chart.chartType}
    label={(type) => <TypeLabel type={type} />}
    optionProps={(type) => ({ testId: `${context.source}-chart-type-${type}` })}
    onChange={(chartType) => editsOf(context).set({ chartType })}
  />
);

export function useDataEditing() {
  // A chart id in the store means the workbench is open, and undefined means closed. The id is not
  // compared with the selection.
  const open = useSub("data-workbench/chart-id") !== undefined;
  function toggle(): void {
    // Goes out without a part, on opening and closing alike, before the workbench changes.
    dispatch(["chart/select-part"]);
    dispatch(["data-workbench/set-open", !open]);
  }
  return { open, toggle, label: t(open ? "chart/finish-editing" : "chart/edit-data") };
}

/**
 * Shows the chart's own colours, or the theme's range if it has none; an empty list counts as
 * none. Trying a range dispatches a preview for the ids, and choosing one sets the colours through
 * editsOf. The count is held at 1 or more, even when the chart has no series colours.
 */
export const ChartRange: ChartView = (context) => {
  const { chart, ids, source } = context;
  const theme = useSub("design-panel/theme");
  // One entry serves twice: as the current range of a chart without own colours, and as the first
  // range in the list.
  const themed = { id: "style", name: t("chart/style-range"), colors: themeChartColors(theme), default: true };
  return (
    <ColorRangeSelect
      id={`${source}-chart`}
      small={source !== "design-panel"}
      current={chart.colors?.length ? { id: "chart", name: t("chart/own-range"), colors: chart.colors } : themed}
      ranges={[themed, ...getAllPalettes(theme.styles.chart.color, homeOf(theme))]}
      count={Math.max(1, seriesColors(chart, theme).length)}
      onPreview={(colors) => dispatch(["editor/preview-attributes", ids, { colors }])}
      onChange={(colors) => editsOf(context).set({ colors })}
      trigger={
        <IconButton
          name="arrow-down-small"
          className="small color-range-dropdown-button"
          testId={`color-palette-${source}-button`}
          aria-label={t("chart/other-ranges")}
        />
      }
    />
  );
};

/** Values of bars and lines can take their colour from their series. */
export const LabelColor: View<Charts & { kind: ChartLabelKind }> = ({ kind, ...context }) => {
  const { chart, charts, source } = context;
  const { color } = labelFont(chart, kind, useSub("design-panel/theme"));
  // One pie rules out "auto" for the whole selection: a bar chart picked together with a pie shows
  // its plain font colour, even if its labelColor is "auto".
  const allowAuto = kind === "value-labels" && charts.every(({ chartType }) => chartType !== "pie");
  return (
    <ColorPicker<PickedColor>
      id={`${source === "design-panel" ? "" : "inline/"}${kind}/font-color`}
      title={t("chart/color")}
      allowAuto={allowAuto}
      color={allowAuto && chart.labelColor === "auto" ? "auto" : color}
      {...editsOf(context).color<PickedColor>((picked) =>
        picked === "auto" ? { labelColor: picked } : { [`${kind}/font-color`]: picked },
      )}
    />
  );
};

type ColorKey = "background" | "categoryAxisColor" | "scaleAxisColor";

/**
 * An axis without a colour shows the theme's axisColor, while a missing background stays
 * undefined. The name is also the attribute key that gets written.
 */
export const PartColor: View<Charts & { name: ColorKey }> = ({ name, ...context }) => {
  const { axisColor } = useSub("design-panel/theme").styles.chart;
  return (
    <ColorPicker
      id={`${context.source}/${name}`}
      title={t("chart/color")}
      color={context.chart[name] ?? (name === "background" ? undefined : axisColor)}
      {...editsOf(context).color((color) => ({ [name]: color }))}
    />
  );
};
