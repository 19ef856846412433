/*
 * Builds the chart sections of the design panel: type and data editing, colours, and the shape
 * settings that fit the kind of chart. ShapesSection picks the rows by the family that the
 * selected charts share, and the rows show the first chart's values. Changes go through editsOf,
 * whose number helper turns a function from slider value to attributes into the handlers a slider
 * row takes.
 */
import { areaOpacities, maxBarWidth } from "app/data/chart/options";
import { t } from "app/data/chart/texts";
import { commonValue } from "app/editor/operations/attributes";
import { ChartRange, type ChartView, TypeSelect, useDataEditing } from "components/data/chart-options/pieces";
import { FlagRow } from "components/data/chart-options/rows";
import { editsOf } from "components/editor/block-options/selection";
import { PercentRow, SliderRow } from "components/editor/block-options/sliders";
import { LabelledRow, Section } from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { chartTypeInfo, isArea } from "model/chart/core";
import { valueFormat } from "model/chart/format";
import { barWidths, chartLineWidths } from "model/presets";

export const TypeSection: ChartView = (context) => {
  const { toggle, label, open } = useDataEditing();
  return (
    <Section>
      <LabelledRow label={t("chart/type")} className="chart-type-panel">
        <TypeSelect {...context} name="chart-data/type" />
      </LabelledRow>
      <Button className={["full", open && "finish-editing"]} testId="toggle-chart-edit-mode-button" onClick={toggle}>
        {label}
      </Button>
    </Section>
  );
};

export const ColorsSection: ChartView = (context) => (
  <Section subject="fill">
    <LabelledRow label={t("chart/colors")} alignRight>
      <ChartRange {...context} />
    </LabelledRow>
  </Section>
);

/**
 * Both limits follow from the chart and are applied for display, so a stored value above them
 * stays as it is until a slider moves. With barWidth 40 and a maximum of 25, width is 25 and
 * roundest 12, and a cornerRadius of 20 shows as 12.
 */
const BarRows: ChartView = (context) => {
  const { chart } = context;
  const { number } = editsOf(context);
  const max = maxBarWidth(chart);
  const width = Math.min(chart.barWidth, max);
  // Half the shown width, since a larger radius than that has no room on a bar. Rounded down to
  // fit the step of 1.
  const roundest = Math.floor(width / 2);
  return (
    <>
      <SliderRow
        id="bar-width"
        name={t("chart/bar-width")}
        labelled
        min={barWidths.min}
        max={max}
        step={1}
        value={width}
        {...number((barWidth) => ({ barWidth }))}
      />
      <SliderRow
        id="corner-radius"
        name={t("chart/rounding")}
        labelled
        min={0}
        max={roundest}
        step={1}
        value={Math.min(chart.cornerRadius, roundest)}
        {...number((cornerRadius) => ({ cornerRadius }))}
      />
    </>
  );
};

/**
 * Opacity is offered for areas and dots for the other line charts, so one of the two is there, not
 * both.
 */
const LineRows: ChartView = (context) => {
  const { chart } = context;
  const { number } = editsOf(context);
  const { min, max } = chartLineWidths;
  return (
    <>
      {isArea(chart) && (
        <PercentRow
          id="area-opacity"
          name={t("chart/area-opacity")}
          labelled
          value={chart.areaOpacity}
          {...number(areaOpacities)}
        />
      )}
      <SliderRow
        id="line-width"
        name={t("chart/line-width")}
        labelled
        {...{ min, max }}
        step={1}
        value={chart.lineWidth}
        {...number((lineWidth) => ({ lineWidth }))}
      />
      <FlagRow {...context} name="smooth" label={t("chart/curves")} />
      {!isArea(chart) && <FlagRow {...context} name="showDots" label={t("chart/dots")} />}
    </>
  );
};

/**
 * Pairs an attribute with the end of its text key: holeSize is labelled by "chart/hole". The const
 * assertion keeps the literal names that the typed lookups need.
 */
const RING = [
  ["holeSize", "hole"],
  ["padAngle", "gap"],
  ["pieCornerRadius", "rounding"],
] as const;

/**
 * The ring sliders appear once the first chart is a doughnut, and the shares flag when its values
 * are formatted as percentages.
 */
export const PieRows: ChartView = (context) => (
  <>
    <FlagRow {...context} name="doughnut" label={t("chart/doughnut")} />
    {context.chart.doughnut &&
      RING.map(([name, label]) => (
        <PercentRow
          key={name}
          name={t(`chart/${label}`)}
          labelled
          value={context.chart[name]}
          {...editsOf(context).number((value) => ({ [name]: value }))}
        />
      ))}
    {valueFormat(context.chart.formats).kind === "percentage" && (
      <FlagRow {...context} name="piePercentages" label={t("chart/shares")} />
    )}
  </>
);

export const ShapesSection: ChartView = (context) => {
  const family = commonValue(context.charts, (chart) => chartTypeInfo(chart).family);
  // Without a common family Rows is undefined and the section is left out. The components are
  // fixed at module level, so a change of type within a family keeps the rows mounted.
  const Rows = family && { bar: BarRows, line: LineRows, pie: PieRows }[family];
  return (
    Rows && (
      <Section subject="fill">
        <Rows {...context} />
      </Section>
    )
  );
};
