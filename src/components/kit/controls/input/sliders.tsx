/*
 * Range sliders, alone or with a caption, a numeric field or step buttons. While a slider moves,
 * its value lives in a draft: each change is previewed, and the last one is reported on release.
 * useRange holds that logic and hands out the input, the value to show and whether a draft is
 * pending; the exported views lay these out in a Wrapper.
 */
import { t } from "app/services/l10n";
import { IconButton } from "components/kit/controls/button/views";
import { useDraft } from "components/kit/controls/input/draft";
import { DebouncedInput } from "components/kit/controls/input/field";
import { nextValue } from "components/kit/controls/input/steps";
import { attributes, classes } from "headless/attributes";
import { listen } from "headless/listen";
import { percentOf } from "headless/slider/core";
import { useEffect, useId, useRef, useState } from "react";
import type { Attributes, Children, ClassName, Style, View } from "views";
import "./styles.css";

interface RangeProps {
  readonly value: number;
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  /** While the slider moves. */
  readonly onPreview?: (value: number) => void;
  /** On release. */
  readonly onChange?: (value: number) => void;
  /** With it, Escape drops the value of a slider that is still held. */
  readonly onCancel?: () => void;
  readonly id?: string;
  readonly testId?: string;
  readonly className?: ClassName;
  readonly disabled?: boolean;
  readonly "aria-label"?: string;
}

/** The slider, and the value that it shows. */
function useRange({ value, min = 0, max = 100, step, onPreview, onChange, id, testId, disabled, ...rest }: RangeProps) {
  const input = useRef<HTMLInputElement>(null);
  const { draft, hold, settle, discard } = useDraft<number>();
  useEffect(() => {
    if (!input.current) return;
    let keyHeld = false;
    // One release can bring several of these events. settle() drops the draft before it reports,
    // so the later ones find nothing to report.
    const release = () => {
      keyHeld = false;
      settle();
    };
    // "change" alone won't do: it comes with each repeat of a held key, and not after a drag back to the start.
    return listen(input.current, {
      keydown: () => {
        keyHeld = true;
      },
      // With a key held the report waits for keyup: stepping from 10 to 15 previews 11 to 15 and
      // reports 15 once.
      change: () => keyHeld || settle(),
      keyup: release,
      pointerup: release,
      pointercancel: release,
      blur: release,
    });
  }, [settle]);

  // The draft goes first, so the thumb follows the hand even if the caller ignores previews.
  const shown = draft ?? value;
  const filled: Style = { "--value": `${percentOf(shown, { min, max })}%` };
  const slider = (
    <input
      ref={input}
      type="range"
      className="slider"
      style={filled}
      {...{ id, min, max, step, disabled }}
      data-test-id={testId}
      aria-label={rest["aria-label"]}
      value={shown}
      onKeyDown={(event) => {
        // With nothing pending, Escape is left to what lies around the slider.
        if (event.key !== "Escape" || draft === undefined || !rest.onCancel) return;
        event.preventDefault();
        // Drops the report too, so the keyup of this Escape has nothing to settle.
        discard();
        rest.onCancel();
      }}
      onChange={({ target: { valueAsNumber: next } }) => {
        // Each hold replaces the report of the one before, so a drag over 12 to 15 reports only
        // 15.
        hold(next, () => onChange?.(next));
        onPreview?.(next);
      }}
    />
  );
  // moving starts with the first change of value, not with the press.
  return { slider, shown, moving: draft !== undefined };
}

const Wrapper: View<Attributes<HTMLDivElement> & { moving: boolean }> = ({ moving, ...rest }) => {
  // Not enough by itself for "active": a drag can leave the box while the slider is still held.
  const [hovered, setHovered] = useState(false);
  return (
    <div
      {...attributes(rest, "slider-input", (hovered || moving) && "active")}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
    />
  );
};

/** A slider; has the class "active" while hovered or dragged. */
export const ActiveInput: View<RangeProps & Pick<Attributes, "onMouseDown" | "onMouseUp">> = (props) => {
  const { slider, moving } = useRange(props);
  return (
    <Wrapper className={props.className} moving={moving} onMouseDown={props.onMouseDown} onMouseUp={props.onMouseUp}>
      {slider}
    </Wrapper>
  );
};

/** The same with its caption, or else its value, beside it. */
export const LabeledInput: View<RangeProps & { caption?: Children }> = ({ caption, ...props }) => {
  const ownId = useId();
  // The label needs an id to point to, even when the caller gives none.
  const id = props.id ?? ownId;
  const { slider, shown, moving } = useRange({ ...props, id });
  return (
    <Wrapper className={props.className} moving={moving}>
      <label htmlFor={id} className={classes("slider-caption", !caption && "numeric")}>
        {caption ?? shown}
      </label>
      {slider}
    </Wrapper>
  );
};

interface SliderInputProps extends RangeProps {
  readonly format?: (value: number) => string | number;
  readonly fieldClassName?: ClassName;
  /** slider-input-field */
  readonly fieldTestId?: string;
  /** Ascending; adds two buttons that go to the next one. */
  readonly steps?: readonly number[];
}

/** A slider with a numeric field for the same value. */
export const SliderInput: View<SliderInputProps> = (props) => {
  // id goes to the field and testId to the slider; left in shared, the id would stand on both
  // inputs.
  const { format, fieldClassName, fieldTestId = "slider-input-field", steps, id, testId, className, ...shared } = props;
  // The field has no default limits, so it is given the slider's.
  const { min = 0, max = 100, disabled, onChange } = shared;
  const { slider, shown, moving } = useRange({ ...shared, testId });

  function stepButton(direction: "up" | "down"): Children {
    if (!steps) return null;
    // Counts from the value shown, which need not be one of the steps: with 25, 50, 100 and 60
    // shown, up gives 100 and down 50.
    const next = nextValue(steps, shown, direction);
    // At the end the button is only aria-disabled, so it keeps the focus and a click does nothing.
    return (
      <IconButton
        name={direction === "up" ? "arrow-right-small" : "arrow-left-small"}
        className="small"
        aria-label={t(direction === "up" ? "kit/increase" : "kit/decrease")}
        aria-disabled={next === undefined}
        disabled={disabled}
        onClick={() => next !== undefined && onChange?.(next)}
      />
    );
  }

  // The field shows the slider's draft as well, and previews, reports and cancels through the same
  // callbacks.
  return (
    <Wrapper className={className} moving={moving}>
      {stepButton("down")}
      {slider}
      {stepButton("up")}
      <DebouncedInput
        {...shared}
        {...{ id, min, max, format }}
        value={shown}
        className={fieldClassName}
        testId={fieldTestId}
      />
    </Wrapper>
  );
};
