/*
 * Draws a checkbox or a switch as a native input with a styled marker after it. The input is
 * controlled by the caller: a click reports the new value, but what is shown changes only when the
 * caller passes it back as checked.
 */
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import type { Attributes, View } from "views";
import "./styles.css";

interface CheckboxProps extends Omit<Attributes<HTMLInputElement>, "children"> {
  readonly checked: boolean;
  readonly onChange?: (checked: boolean) => void;
  readonly name?: string;
  readonly readOnly?: boolean;
  readonly switch?: boolean;
  /** With a check mark. */
  readonly classic?: boolean;
}

/** Class and style go to the frame, everything else to the input. */
export const Checkbox: View<CheckboxProps> = ({
  switch: isSwitch,
  classic,
  className,
  style,
  testId,
  onChange,
  ...input
}) => (
  <div className={classes(className, classic && "classic", isSwitch ? "switch" : "checkbox")} style={style}>
    <input
      type="checkbox"
      role={isSwitch ? "switch" : undefined}
      data-test-id={testId}
      {...input}
      onChange={(event) => {
        // Browsers ignore readonly on checkboxes, so the change is held back here.
        if (!input.readOnly) onChange?.(event.target.checked);
      }}
    />
    <div className="checkbox-inner">
      {classic && !isSwitch ? <SvgIcon name="done" className="white small" /> : <div className="checkbox-marker" />}
    </div>
  </div>
);
