/*
 * Turns the selected blocks into the chart context that the sections and controls share, and
 * renders the one option asked for. Blocks that are no charts, or charts of an unknown type, are
 * dropped first.
 */
import "./styles.css";
import type { PanelId } from "app/editor/design-panel/core";
import { controls } from "components/data/chart-options/controls";
import { PartsSection } from "components/data/chart-options/parts";
import type { ChartView } from "components/data/chart-options/pieces";
import { ColorsSection, ShapesSection, TypeSection } from "components/data/chart-options/sections";
import type { OptionProps } from "components/data/lazy";
import { chartTypes, withChartDefaults } from "model/chart/core";
import type { View } from "views";

/**
 * A panel id without an entry here renders nothing.
 */
const sections: { readonly [Id in PanelId]?: ChartView } = {
  "chart-type": TypeSection,
  "chart-colors": ColorsSection,
  "chart-shapes": ShapesSection,
  "chart-parts": PartsSection,
};

export const ChartOption: View<OptionProps> = (props) => {
  // A later version may know more types.
  const charts = props.blocks
    .filter((block) => block.type === "chart")
    .filter(({ chartType }) => chartTypes.has(chartType));
  // The props name either a section or a control, and the "in" test tells which table to use.
  const Option = "section" in props ? sections[props.section] : controls[props.control];
  return Option && charts[0] && <Option {...props} charts={charts} chart={withChartDefaults(charts[0])} />;
};
