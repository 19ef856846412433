import { useDraft } from "components/kit/controls/input/draft";
import { classes } from "headless/attributes";
import { exact } from "headless/slider/core";
import { parsePercent } from "lib/text/number-input";
import { arrowSteps } from "model/presets";
import { type ComponentProps, type FocusEvent, type KeyboardEvent, useEffect, useRef } from "react";
import type { ClassName } from "views";

const STEP_COMMIT_MS = 500;

export interface FieldProps<Value> {
  /** Absent: the field is empty, as for blocks that differ. */
  readonly value?: Value;
  readonly format?: (value: Value) => string | number;
  /** undefined: the old value comes back */
  readonly parse?: (text: string, limits: { readonly min?: number; readonly max?: number }) => Value | undefined;
  /** At once, with every arrow step. */
  readonly onPreview?: (value: Value) => void;
  /** On Enter, on leaving the field, 500 ms after the last step, and before the field goes away. */
  readonly onChange?: (value: Value) => void;
  /** With it, Escape drops what is typed or stepped. */
  readonly onCancel?: () => void;
  readonly onEnter?: (event: KeyboardEvent, text: string) => void;
  readonly onBlur?: (event: FocusEvent) => void;
  /** Of the arrow keys, five times that with Shift; else `arrowSteps` */
  readonly step?: number;
  readonly min?: number;
  readonly max?: number;
  readonly placeholder?: string;
  readonly disabled?: boolean;
  readonly selectOnMount?: boolean;
  readonly id?: string;
  readonly testId?: string;
  /** small; also big, tiny, blend-in, inline-numeric */
  readonly className?: ClassName;
  readonly "aria-label"?: string;
}
export type NumberFieldProps = FieldProps<number>;

function stepSize(step: number | undefined, shift: boolean): number {
  if (step !== undefined) return shift ? 5 * step : step;
  return shift ? arrowSteps.large : arrowSteps.default;
}

/** It is closed before the field is left. */
const hasOpenList = (input: HTMLInputElement) => input.closest(".popover-target.active") !== null;

/** The attributes of a field's input, the value that it shows, and the way to drop what is typed. */
export function useField<Value>(props: FieldProps<Value>) {
  const { value, min, max, onChange } = props;
  const input = useRef<HTMLInputElement>(null);
  const { draft, hold, settle, discard } = useDraft<{
    readonly text: string;
    readonly previewed?: Value;
    readonly before?: Value;
  }>();
  // `value` can follow the preview.
  const before = draft ? draft.before : value;
  const format = (shown: Value) => String(props.format ? props.format(shown) : shown);
  const parse = (text: string) => (props.parse ?? parsePercent)(text, { min, max }) as Value | undefined;
  const text = draft?.text ?? (value === undefined ? "" : format(value));

  const { selectOnMount } = props;
  useEffect(() => {
    if (selectOnMount) input.current?.select();
  }, [selectOnMount]);

  function type(typed: string): void {
    // What has been previewed must be reported, even when nonsense is typed over it.
    const previewed = draft?.previewed;
    hold({ text: typed, previewed, before }, () => {
      const parsed = parse(typed) ?? previewed;
      if (parsed !== undefined) onChange?.(parsed);
    });
  }

  function stepBy(amount: number): void {
    const from = parse(text);
    // Through format and parse, so that their rounding and limits hold.
    const next = typeof from === "number" ? parse(format(exact(from + amount) as Value)) : undefined;
    if (next === undefined) return;
    if (next === before && props.onCancel) {
      // Back where the steps began nothing is left to store.
      discard();
      props.onCancel();
      return;
    }
    hold({ text: format(next), previewed: next, before }, () => onChange?.(next), STEP_COMMIT_MS);
    props.onPreview?.(next);
  }

  function keyDown(event: KeyboardEvent<HTMLInputElement>): void {
    if (event.nativeEvent.isComposing) return;
    if (event.key === "Enter") {
      props.onEnter?.(event, text);
      event.preventDefault();
      event.currentTarget.blur();
    } else if (event.key === "Escape" && props.onCancel && !hasOpenList(event.currentTarget)) {
      if (draft) props.onCancel();
      discard();
      event.preventDefault();
      event.currentTarget.blur();
    } else if (event.key === "ArrowUp" || event.key === "ArrowDown") {
      event.preventDefault();
      stepBy(stepSize(props.step, event.shiftKey) * (event.key === "ArrowUp" ? 1 : -1));
    }
  }

  const attributes: ComponentProps<"input"> & { "data-test-id"?: string; "data-untouched"?: boolean } = {
    ref: input,
    type: "text",
    autoComplete: "off",
    id: props.id,
    className: classes("input", props.className ?? "small"),
    "data-test-id": props.testId,
    "data-untouched": !draft || undefined,
    "aria-label": props["aria-label"],
    placeholder: props.placeholder,
    disabled: props.disabled,
    value: text,
    onChange: (event) => type(event.target.value),
    onKeyDown: keyDown,
    onFocus: (event) => event.target.select(),
    onBlur(event) {
      props.onBlur?.(event);
      settle();
    },
  };
  return { attributes, shown: (draft && parse(draft.text)) ?? value, discard };
}

/** A field that keeps what is typed until it counts. */
export function DebouncedInput<Value = number>(props: FieldProps<Value>) {
  return <input {...useField(props).attributes} />;
}
