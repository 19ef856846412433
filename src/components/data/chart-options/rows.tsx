/*
 * Draws inspector rows that each edit one chart attribute, a checkbox for a boolean and a list for
 * a choice. Both show the value of the first chart and write through editsOf under the attribute's
 * own name, so a new attribute needs no handler of its own.
 */
import type { PopoverName } from "app/frame/popover/core";
import type { Charts } from "components/data/chart-options/pieces";
import { editsOf } from "components/editor/block-options/selection";
import { CheckboxRow, LabelledRow } from "components/editor/inspector/views";
import { Select } from "components/kit/controls/list/views";
import type { ChartAttributes } from "model/chart/core";
import type { View } from "views";

/**
 * Maps each boolean attribute to its own name and the others to never, which the lookup at the end
 * drops. The "-?" and NonNullable let optional booleans count too.
 */
type Flag = {
  [Key in keyof ChartAttributes]-?: NonNullable<ChartAttributes[Key]> extends boolean ? Key : never;
}[keyof ChartAttributes];

/** Off is stored too, since some are on while they are absent. */
export const FlagRow: View<Charts & { name: Flag; label: string }> = ({ name, label, ...context }) => (
  <CheckboxRow
    label={label}
    checkboxTestId={`toggle-chart-${name}`}
    checked={Boolean(context.chart[name])}
    onChange={(on) => editsOf(context).set({ [name]: on })}
  />
);

type Choice = "categoryLabelMode" | "labelPositioning" | "scalePosition";

/**
 * Key ties the options and their labels to the values of that one attribute.
 */
export function ChoiceRow<Key extends Choice>(
  props: Charts & {
    name: Key;
    label: string;
    options: readonly Charts["chart"][Key][];
    optionLabel: (option: Charts["chart"][Key]) => string;
  },
) {
  const { name, label, options, optionLabel, chart } = props;
  return (
    <LabelledRow label={label}>
      <Select
        name={`chart-data/${name}` as PopoverName}
        align="right"
        triggerClassName="small"
        options={options}
        selected={chart[name]}
        label={optionLabel}
        onChange={(option) => editsOf(props).set({ [name]: option })}
      />
    </LabelledRow>
  );
}
