/*
 * A panel row whose label and switch belong together: the `label` element points at the input by
 * id, so the browser passes a click on the words to the switch.
 */
import { Checkbox } from "components/kit/controls/checkbox/views";
import { attributes } from "headless/attributes";
import { useId } from "react";
import type { Attributes, Children, View } from "views";

interface CheckboxRowProps extends Omit<Attributes<HTMLLabelElement>, "title" | "onClick" | "children"> {
  readonly label: Children;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  /** Of the input. */
  readonly checkboxId?: string;
  /**
   * Goes to the checkbox, whereas the remaining attributes go to the row.
   */
  readonly checkboxTestId?: string;
}

/** The whole row toggles. */
export const CheckboxRow: View<CheckboxRowProps> = ({
  label,
  checked,
  onChange,
  disabled,
  checkboxId,
  checkboxTestId,
  ...rest
}) => {
  // Called even when an id is given, because hooks must run on each render. The same id must reach
  // both `htmlFor` and the input, or the words stop toggling.
  const ownId = useId();
  const id = checkboxId ?? ownId;
  return (
    <label {...attributes(rest, "panel-row labelled")} htmlFor={id}>
      <span>{label}</span>
      <Checkbox switch id={id} testId={checkboxTestId} checked={checked} disabled={disabled} onChange={onChange} />
    </label>
  );
};
