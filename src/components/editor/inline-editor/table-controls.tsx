/*
 * Makes the bar's table controls: a count field for rows or columns and toggle buttons for the
 * table's flags. Both exports are factories that return a component. Call them once, outside
 * rendering, because each call makes a new component type and React would remount it.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { commonValue } from "app/editor/operations/attributes";
import { editsOf, endPreview } from "components/editor/block-options/selection";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { parseWholeNumber } from "lib/text/number-input";
import { dimensions, maxTableSize } from "model/table/core";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * Counts from 1 up to and including maxTableSize, the same range as the field's `min` and `max`.
 */
const COUNTS = Array.from({ length: maxTableSize }, (_, index) => index + 1);

/**
 * `axis` with an "s" picks the dimension and the label: "row" reads `rows`. Blocks that are no
 * tables give undefined.
 */
export const countControl =
  (axis: "row" | "column"): View<SelectionContext> =>
  ({ blocks }) => (
    <EditableDropDown
      name={`inline-editor/table-${axis}-count`}
      testId={`inline-table-${axis}-count`}
      label={t(`panel/${axis}s`)}
      values={COUNTS}
      min={1}
      max={maxTableSize}
      parse={parseWholeNumber}
      value={commonValue(blocks, (block) => (block.type === "table" ? dimensions(block.cells)[`${axis}s`] : undefined))}
      onChange={(count) => dispatch(["table/set-count", axis, count])}
      onCancel={endPreview}
    />
  );

/**
 * `name` is the attribute that is switched, `label` the word in texts and test ids; they differ
 * for `alternateRows`, shown as "stripes".
 */
export const flagControl =
  (name: "header" | "alternateRows" | "borders", label: "header" | "stripes" | "borders"): View<SelectionContext> =>
  (context) => {
    const { checked, onChange } = editsOf(context).flag(name);
    return (
      <ToolbarButton
        label={t(`panel/${label}`)}
        testId={`inline-table-${label}`}
        selected={checked}
        onClick={() => onChange(!checked)}
      />
    );
  };
