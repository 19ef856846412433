// The bar at a chart.
import { chartParts, isPartOn, maxBarWidth, switchedPart } from "app/data/chart/options";
import { t } from "app/data/chart/texts";
import type { ControlId } from "app/editor/design-panel/core";
import {
  ChartRange,
  type Charts,
  type ChartView,
  LabelColor,
  PartColor,
  TypeLabel,
  TypeSelect,
  useDataEditing,
} from "components/data/chart-options/pieces";
import { PieRows } from "components/data/chart-options/sections";
import { editsOf } from "components/editor/block-options/selection";
import { sizeOnScreen } from "components/editor/canvas/selection/geometry";
import { OptionsPopover } from "components/editor/inline-editor/pieces";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { CheckboxItem, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { FontSizeControl } from "components/text/toolbar/numbers";
import { BoldButton, ItalicButton } from "components/text/toolbar/toggles";
import { parseWholeNumber } from "lib/text/number-input";
import { labelFont } from "model/chart/core";
import { barWidths, chartLineWidths, type Scale } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { ChartBlock, ChartLabelKind } from "model/types";
import type { ComponentProps } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** Px on the screen from which a chart's buttons have room for their words. */
const WIDE = 600;

/**
 * Takes the props of a toolbar button, but makes the icon and the label required, since the label
 * may have to serve as tooltip and accessible name.
 */
type ButtonProps = ComponentProps<typeof ToolbarButton> & { chart: ChartBlock; icon: IconName; label: string };

/**
 * The words appear in one place at a time: inside the button on a wide chart, in the tooltip on a
 * narrow one. The accessible name is set in both cases, as the icon alone says nothing.
 */
const ChartButton: View<ButtonProps> = ({ chart, icon, label, ...button }) => {
  // Compares the chart's width as it appears on the screen, not its width on the slide, so zooming
  // can change the outcome: 600 px shows the words, 599 px only the icon.
  const isWide = sizeOnScreen(chart, useSub("canvas/size").width)[0] >= WIDE;
  return (
    <Tooltip label={label} placement="top" disabled={isWide}>
      <ToolbarButton {...button} aria-label={label} label={isWide ? label : undefined}>
        <SvgIcon name={icon} />
      </ToolbarButton>
    </Tooltip>
  );
};

/**
 * The trigger shows the type of the chart the bar stands at, and its test id changes with that
 * type.
 */
const TypeControl: ChartView = (context) => (
  <TypeSelect
    {...context}
    name="chart-data/inline-type"
    trigger={
      <ToolbarButton
        testId={`inline-editor-current-chart-type-${context.chart.chartType}`}
        trailingIcon="arrow-down-small"
      >
        <TypeLabel type={context.chart.chartType} />
      </ToolbarButton>
    }
  />
);

const DataControl: ChartView = ({ chart }) => {
  // One button both opens and finishes data editing; label, test id and selected state follow the
  // open flag together.
  const { open, toggle, label } = useDataEditing();
  const testId = `inline-editor-${open ? "finish-editing" : "edit"}-chart-data`;
  return <ChartButton {...{ chart, label, testId }} icon="table" selected={open} onClick={toggle} />;
};

const ReplaceControl: ChartView = ({ chart }) => (
  <ChartButton
    chart={chart}
    icon="replace"
    label={t("chart/replace-data")}
    testId="inline-editor-replace-chart-data-btn"
    onClick={() => dispatch(["modal/open", "chart-popover", { chartId: chart.id }])}
  />
);

/**
 * Serves bars and lines alike: the name is at once the attribute that is read, the key that is
 * written and part of the popover's name. The scale's maximum limits what is shown: with a maximum
 * of 40, a stored 60 is displayed as 40 and choices above 40 are dropped. Showing it doesn't
 * change the stored width; only an edit does.
 */
const WidthControl: View<Charts & { name: "barWidth" | "lineWidth"; scale: Scale }> = ({ name, scale, ...context }) => {
  // The texts and test ids use the short word, unlike the attribute names.
  const kind = name === "barWidth" ? "bar" : "line";
  return (
    <EditableDropDown
      name={`chart-data/${name}`}
      testId={`chart-${kind}-width`}
      aria-label={t(`chart/${kind}-width`)}
      label={t("chart/width")}
      steppers
      {...scale}
      values={scale.values.filter((value) => value <= scale.max)}
      parse={parseWholeNumber}
      value={Math.min(context.chart[name], scale.max)}
      {...editsOf(context).number((width) => ({ [name]: width }))}
    />
  );
};

const PieControl: ChartView = (context) => (
  <OptionsPopover
    name="chart-data/pie-style"
    trigger={
      <ToolbarButton
        label={t(context.chart.doughnut ? "chart/doughnut" : "chart/type-pie")}
        trailingIcon="arrow-down-small"
      />
    }
  >
    <PieRows {...context} />
  </OptionsPopover>
);

/**
 * Which parts are listed depends on all the selected charts, while each checkbox shows the state
 * of the one chart the bar stands at. A change is worked out for the whole selection.
 */
const PartsControl: ChartView = (context) => (
  <NamedPopover
    name="chart-data/parts"
    trigger={
      <ChartButton
        chart={context.chart}
        icon="options-settings"
        label={t("chart/options")}
        testId="inline-editor-chart-options"
      />
    }
    content={chartParts(context.charts).map((part) => (
      <CheckboxItem
        key={part}
        title={t(`chart/part-${part}`)}
        testId={`inline-toggle-chart-${part}`}
        checked={isPartOn(context.chart, part)}
        onChange={(on) => editsOf(context).set(switchedPart(context.charts, part, on))}
      />
    ))}
  />
);

/**
 * Gathers what the label controls share: the kind of label, its font resolved with the theme, and
 * the editing functions. With no part selected it falls back to the value labels. The cast isn't
 * checked at run time, so these controls belong to parts that carry text.
 */
function useLabels(context: Charts) {
  const kind = (useSub("chart/selected-part") ?? "value-labels") as ChartLabelKind;
  return { kind, ...labelFont(context.chart, kind, useSub("design-panel/theme")), ...editsOf(context) };
}

/**
 * The size is passed and stored as a multiple of the base size, not in pixels: if the base were
 * 20, a label of 30 would be handed over as 1.5. What the control returns is therefore written
 * without conversion.
 */
const SizeControl: ChartView = (context) => {
  const { kind, size, number } = useLabels(context);
  return (
    <FontSizeControl fontSize={size / BASE_FONT_SIZE} {...number((value) => ({ [`${kind}/font-size`]: value }))} />
  );
};

/**
 * Background and category axis carry no text and have color attributes of their own, so they must
 * be handled before the cast to a label kind. With nothing selected, nothing is rendered.
 */
const ColorControl: ChartView = (context) => {
  const part = useSub("chart/selected-part");
  if (part === "background") return <PartColor {...context} name="background" />;
  if (part === "category-axis") return <PartColor {...context} name="categoryAxisColor" />;
  return part && <LabelColor {...context} kind={part as ChartLabelKind} />;
};

/**
 * Everything above 400 counts as bold: 600 shows as active and a click sets 400, while 300 shows
 * as inactive and a click sets 700. Weights in between are thus not restored by a second click.
 */
const BoldControl: ChartView = (context) => {
  const { kind, weight, set } = useLabels(context);
  return (
    <BoldButton active={weight > 400} onClick={() => set({ [`${kind}/font-weight`]: weight > 400 ? 400 : 700 })} />
  );
};

/**
 * Only "italic" counts as active; from other styles a click leads to italic, and from there to
 * normal.
 */
const ItalicControl: ChartView = (context) => {
  const { kind, style, set } = useLabels(context);
  const active = style === "italic";
  return <ItalicButton active={active} onClick={() => set({ [`${kind}/font-style`]: active ? "normal" : "italic" })} />;
};

/**
 * Partial by type, so an id without an entry simply has no chart control here. The maximum for
 * bars depends on the chart and is set after the spread to override the preset's; lines use their
 * preset scale as it is.
 */
export const controls: { readonly [Id in ControlId]?: ChartView } = {
  "chart-type": TypeControl,
  "chart-data": DataControl,
  "replace-chart-data": ReplaceControl,
  "pie-style": PieControl,
  "bar-width": (context) => (
    <WidthControl {...context} name="barWidth" scale={{ ...barWidths, max: maxBarWidth(context.chart) }} />
  ),
  "line-width": (context) => <WidthControl {...context} name="lineWidth" scale={chartLineWidths} />,
  "chart-colors": ChartRange,
  "chart-parts": PartsControl,
  "part-font-size": SizeControl,
  "part-color": ColorControl,
  "part-bold": BoldControl,
  "part-italic": ItalicControl,
};
