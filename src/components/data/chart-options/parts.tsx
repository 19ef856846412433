// The parts of a chart in the design panel: a switch for each, and the options of the one that is selected.
import { chartParts, isPartOn, scaleEnd, switchedPart } from "app/data/chart/options";
import { t } from "app/data/chart/texts";
import type { ChartPart } from "app/editor/design-panel/core";
import { commonValue } from "app/editor/operations/attributes";
import { type Charts, type ChartView, LabelColor, PartColor } from "components/data/chart-options/pieces";
import { ChoiceRow, FlagRow } from "components/data/chart-options/rows";
import { editsOf } from "components/editor/block-options/selection";
import { CheckboxRow, FontStyleSelect, LabelledRow, Section } from "components/editor/inspector/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { DebouncedInput } from "components/kit/controls/input/views";
import { FontPicker } from "components/slides/font-picker/views";
import { classes } from "headless/attributes";
import { roundTo } from "lib/geometry";
import { clamp } from "lib/number";
import { chartTypeInfo, labelFont } from "model/chart/core";
import { readValue } from "model/chart/format";
import { fontSizes } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { ChartLabelKind } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Edits the font of one kind of label, writing under keys made of the kind and the property, such
 * as "value-labels/font-size". Sizes are shown in pixels, rounded to one decimal, but stored
 * relative to the base size: if that were 20, entering 30 would store 1.5. Weight and style are
 * written in one call, because the style picker chooses them as a pair.
 */
const FontRows: View<Charts & { kind: ChartLabelKind }> = ({ kind, ...context }) => {
  const { family, size, weight, style } = labelFont(context.chart, kind, useSub("design-panel/theme"));
  const { set, number } = editsOf(context);
  return (
    <>
      <FontPicker
        className="small"
        placement="right"
        testId={`${kind}-text-family-btn`}
        value={family}
        onChange={(name) => set({ [`${kind}/font-family`]: name })}
      />
      <div className="text-appearance-panel-row">
        <LabelColor {...context} kind={kind} />
        <EditableDropDown
          name="design-panel/font-size"
          className="text-size-input"
          aria-label={t("chart/font-size")}
          {...fontSizes}
          value={roundTo(size, 1)}
          {...number((px) => ({ [`${kind}/font-size`]: px / BASE_FONT_SIZE }))}
        />
        <FontStyleSelect
          family={useSub("fonts/family", family)}
          value={{ fontWeight: weight, fontStyle: style }}
          onChange={({ fontWeight, fontStyle }) =>
            set({ [`${kind}/font-weight`]: fontWeight, [`${kind}/font-style`]: fontStyle })
          }
        />
      </div>
    </>
  );
};

/**
 * For each chart family, the attribute that holds the outline and the value that means it is on.
 * Pies have no entry and so no outline option.
 */
const OUTLINES = { bar: ["labelSegmentStroke", "segment"], line: ["labelStroke", "background"] } as const;

const ValueLabels: ChartView = (context) => {
  // The outline's attribute differs between families, so one checkbox can serve the selection only
  // if they have a family in common. Otherwise, and for pies, the name below stays undefined and
  // the checkbox is left out. The label placement is more lenient: one pie among the charts is
  // enough.
  const family = commonValue(context.charts, (chart) => chartTypeInfo(chart).family);
  const [name, on] = family && family !== "pie" ? OUTLINES[family] : [];
  return (
    <>
      <FontRows {...context} kind="value-labels" />
      {context.charts.some(({ chartType }) => chartType === "pie") && (
        <ChoiceRow
          {...context}
          name="labelPositioning"
          label={t("chart/label-place")}
          options={["callout", "radial"]}
          optionLabel={(place) => t(`chart/label-place-${place}`)}
        />
      )}
      {name && (
        <CheckboxRow
          label={t("chart/outline")}
          checkboxTestId="toggle-chart-value-label-stroke"
          checked={context.chart[name] === on}
          onChange={(checked) => editsOf(context).set({ [name]: checked ? on : "none" })}
        />
      )}
    </>
  );
};

/**
 * How to treat crowded labels is asked only where the chart at hand isn't a pie. The font rows are
 * offered either way.
 */
const CategoryLabels: ChartView = (context) => (
  <>
    <FontRows {...context} kind="category-labels" />
    {context.chart.chartType !== "pie" && (
      <ChoiceRow
        {...context}
        name="categoryLabelMode"
        label={t("chart/crowded")}
        options={["auto", "rotate", "hide"]}
        optionLabel={(mode) => t(`chart/crowded-${mode}`)}
      />
    )}
  </>
);

/** Left empty, it is automatic. */
const ScaleInput: View<Charts & { name: "scaleMin" | "scaleMax" | "scaleSteps" }> = ({ name, ...context }) => {
  // Reads the value the selected charts have in common, so the field speaks for the selection and
  // not just for its first chart.
  const shared = (key: typeof name) => commonValue(context.charts, (chart) => chart[key]);
  function change(typed: number | ""): void {
    const value = typed === "" ? undefined : typed;
    // Steps are whole numbers from 2 to 15: 7.6 becomes 8, 1 becomes 2, and 40 becomes 15. An end
    // of the scale is worked out together with the opposite end, since the two depend on each
    // other. An empty field passes undefined in either case.
    const changes =
      name === "scaleSteps"
        ? { scaleSteps: value === undefined ? undefined : clamp(Math.round(value), 2, 15) }
        : scaleEnd(name, value, shared(name === "scaleMin" ? "scaleMax" : "scaleMin"));
    dispatch(["chart/select-part"]);
    editsOf(context).set(changes, "input");
  }
  return (
    <LabelledRow label={t(`chart/${name}`)}>
      <DebouncedInput<number | "">
        testId={name === "scaleSteps" ? "chart-scale-steps-count" : `chart-${name}`}
        aria-label={t(`chart/${name}`)}
        placeholder={t("chart/automatic")}
        value={shared(name)}
        parse={(text) => (text.trim() === "" ? "" : readValue(text, {}))}
        onChange={change}
      />
    </LabelledRow>
  );
};

/**
 * The color row appears only while the axis line is shown, as there is nothing to color without
 * it.
 */
const ScaleLabels: ChartView = (context) => (
  <>
    <FontRows {...context} kind="scale-labels" />
    <ScaleInput {...context} name="scaleMin" />
    <ScaleInput {...context} name="scaleMax" />
    <ScaleInput {...context} name="scaleSteps" />
    <ChoiceRow
      {...context}
      name="scalePosition"
      label={t("chart/side")}
      options={["left", "right"]}
      optionLabel={(side) => t(`chart/side-${side}`)}
    />
    <FlagRow {...context} name="showScaleAxis" label={t("chart/axis-line")} />
    <FlagRow {...context} name="showScaleTicks" label={t("chart/ticks")} />
    {context.chart.showScaleAxis && <ColorRow {...context} name="scaleAxisColor" />}
  </>
);

/**
 * Used by components further up, which works because they read it when they render, after the
 * whole module has run.
 */
const ColorRow: typeof PartColor = (props) => (
  <LabelledRow label={t("chart/color")} alignRight>
    <PartColor {...props} />
  </LabelledRow>
);

/**
 * A part without an entry, such as the legend, has only its switch: its row leaves out the
 * expanded state and nothing opens below it.
 */
const bodies: { readonly [Part in ChartPart]?: ChartView } = {
  background: (context) => <ColorRow {...context} name="background" />,
  "value-labels": ValueLabels,
  "category-labels": CategoryLabels,
  "scale-labels": ScaleLabels,
  grid: (context) => <FlagRow {...context} name="dashedGrid" label={t("chart/dashed")} />,
  "category-axis": (context) => (
    <>
      <ColorRow {...context} name="categoryAxisColor" />
      <FlagRow {...context} name="showCategoryTicks" label={t("chart/ticks")} />
    </>
  ),
};

/**
 * Stays the same function between renders, so React calls it when a body opens and not on each
 * edit inside it. It gets null when the body closes. The void makes it return nothing, as a ref
 * callback should.
 */
const reveal = (body: HTMLElement | null) => void body?.scrollIntoView({ block: "nearest", behavior: "smooth" });

/**
 * Which section is open isn't local state: it is the part selected in the store, so picking a part
 * on the chart opens its section here, and only one can be open at a time.
 */
const PartSection: View<Charts & { part: ChartPart }> = ({ part, ...context }) => {
  const on = isPartOn(context.chart, part);
  // Being selected isn't enough: a part that is switched off stays closed even while the selection
  // still names it.
  const expanded = useSub("chart/selected-part") === part && on;
  const [Body, label] = [bodies[part], t(`chart/part-${part}`)];
  // Switching a part on also selects it, which opens its options. Switching it off leaves the
  // selection alone. The name's button uses this as well when the part is off; when it is on, a
  // click only opens or closes the section.
  function toggle(): void {
    editsOf(context).set(switchedPart(context.charts, part, !on));
    if (!on) dispatch(["chart/select-part", part]);
  }
  return (
    <>
      <div className={classes("chart-part-row", expanded && "expanded")}>
        <button
          type="button"
          aria-expanded={Body && expanded}
          data-test-id={`expand-chart-section-${part}`}
          onClick={() => (on ? dispatch(["chart/select-part", expanded ? undefined : part]) : toggle())}
        >
          {label}
        </button>
        <Checkbox
          switch
          className="chart-panel-toggle-checkbox"
          testId={`toggle-chart-${part}`}
          aria-label={t("chart/show-part", { part: label })}
          checked={on}
          onChange={toggle}
        />
      </div>
      {expanded && Body && (
        <div ref={reveal} className="chart-part-body">
          <Body {...context} />
        </div>
      )}
    </>
  );
};

/**
 * The rows follow from the whole selection, so they can change with the charts. The part as key
 * keeps each row's identity when others come or go.
 */
export const PartsSection: ChartView = (context) => (
  <Section className="chart-parts">
    {chartParts(context.charts).map((part) => (
      <PartSection key={part} {...context} part={part} />
    ))}
  </Section>
);
