/*
 * Combines a number field with a list of values and optional arrows. Typing goes through useField,
 * while the list and the arrows go through choose. These ways meet in onChange, with "input",
 * "list" or "stepper" as the source, and close the list as they report. Presses with the mouse are
 * kept from moving the focus, so the field can hold on to it while the arrows or the list are
 * used.
 */
import type { ValueSource } from "app/services/analytics/tracking";
import { t } from "app/services/l10n";
import { type NumberFieldProps, useField } from "components/kit/controls/input/field";
import { nextValue } from "components/kit/controls/input/steps";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, type NamedPopoverProps } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { leaveField } from "headless/focus/return";
import { dispatch } from "store/events";
import type { Children, ClassName, View } from "views";
import "./styles.css";

/** Test ids: the prefix and "arrow-up", "arrow-down". Without a handler there is no step that way. */
export const ArrowSteppers: View<{ onUp?: () => void; onDown?: () => void; testId?: string }> = ({
  onUp,
  onDown,
  testId = "",
}) => (
  <span className="arrow-steppers">
    {(["up", "down"] as const).map((direction) => (
      <button
        key={direction}
        type="button"
        className={`arrow-inline arrow-${direction}-inline`}
        data-test-id={`${testId}arrow-${direction}`}
        aria-label={t(direction === "up" ? "kit/increase" : "kit/decrease")}
        aria-disabled={!(direction === "up" ? onUp : onDown)}
        // The field keeps the focus, and with it what is typed.
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => (direction === "up" ? onUp?.() : onDown?.())}
      >
        <SvgIcon name={`arrow-${direction}-small`} />
      </button>
    ))}
  </span>
);

/**
 * The number field's two handlers are left out and declared anew, because here they also tell
 * where the value came from.
 */
interface EditableDropDownProps
  extends Omit<NumberFieldProps, "onPreview" | "onChange">,
    Pick<NamedPopoverProps, "name" | "offsetX" | "nested"> {
  /** Ascending: the list, and the steps of the arrows. */
  readonly values: readonly number[];
  /** false */
  readonly steppers?: boolean;
  readonly label?: Children;
  readonly className?: ClassName;
  readonly onPreview?: (value: number, source: ValueSource) => void;
  readonly onChange: (value: number, source: ValueSource) => void;
}

/** A number to type, to step or to choose from a list. */
export const EditableDropDown: View<EditableDropDownProps> = (props) => {
  const { name, offsetX, nested, values, steppers, label, className, onPreview, onChange, ...field } = props;
  const closeList = () => dispatch(["popover/close", name]);
  /** In a menu the focus stays where the menu can give it back. */
  const leave = () => nested || leaveField(document);
  // Wraps a handler so that a typed value closes the list before it is reported. The wrapper
  // exists even when there is no onPreview, so the list closes in that case too.
  const typed = (report: typeof onPreview) => (value: number) => {
    closeList();
    report?.(value, "input");
  };
  // A label names the field for screen readers only if it is a string; other content can't serve
  // as an attribute. The caller's props are spread after it, so a label among them would win.
  const { attributes, shown, discard } = useField({
    "aria-label": typeof label === "string" ? label : undefined,
    ...field,
    onPreview: typed(onPreview),
    onChange: typed(onChange),
    onEnter: leave,
  });

  // What is typed is discarded first, before the focus can leave the field and before the new
  // value is reported. Only a choice from the list leaves the field; a step keeps the focus there,
  // so that more steps or typing can follow.
  function choose(value: number, source: ValueSource): void {
    discard();
    if (source === "list") leave();
    closeList();
    onChange(value, source);
  }

  // Returns the handler for an arrow instead of making the step. It starts from the number shown,
  // which may differ from the caller's value. If nextValue gives 12, a click chooses 12; if it
  // gives undefined, there is no handler, and ArrowSteppers marks that arrow as disabled.
  function step(direction: "up" | "down") {
    const next = nextValue(values, shown, direction);
    return next === undefined ? undefined : () => choose(next, "stepper");
  }
  // The list highlights the caller's value, not a number still being typed. A disabled field loses
  // its arrows altogether.
  return (
    <div className={classes("editable-drop-down", className)}>
      {label && <span className="editable-drop-down-label">{label}</span>}
      <NamedPopover
        {...{ name, offsetX, nested }}
        disabled={field.disabled}
        className="small"
        targetClassName="editable-drop-down-field"
        align="right"
        maxHeight={310}
        closeOnClick
        noAutoFocus
        onMouseDown={(event) => {
          // The default would move the focus to what is pressed. Stopping the event also keeps the
          // press from handlers further out.
          event.preventDefault();
          event.stopPropagation();
        }}
        trigger={
          <>
            <input {...attributes} />
            <button
              type="button"
              className="editable-drop-down-button"
              data-test-id={`editable-drop-down-button:${name}`}
              title={t("kit/choose-value")}
              disabled={field.disabled}
            >
              <SvgIcon name="arrow-down-small" className="editable-drop-down-arrow-down" />
            </button>
          </>
        }
        content={
          <div className="editable-drop-down-list" data-test-id={`editable-drop-down-list:${name}`}>
            {values.map((value) => (
              <Item
                key={value}
                title={field.format?.(value) ?? value}
                highlight={value === field.value}
                onClick={() => choose(value, "list")}
              />
            ))}
          </div>
        }
      />
      {steppers && !field.disabled && (
        <ArrowSteppers testId="inspector-design-editable-drop-down-" onUp={step("up")} onDown={step("down")} />
      )}
    </div>
  );
};
