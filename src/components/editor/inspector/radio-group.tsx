import type { RowProps } from "components/editor/inspector/rows";
import { Tooltip } from "components/kit/overlays/popover/views";
import { attributes, classes } from "headless/attributes";
import type { KeyboardEvent } from "react";
import type { Children } from "views";

interface RadioGroupProps<Option> extends Omit<RowProps, "onChange"> {
  readonly options: readonly Option[];
  readonly value?: Option;
  readonly onChange: (option: Option) => void;
  readonly item: (option: Option) => Children;
  /** For items that show no words: their name and hint. */
  readonly name?: (option: Option) => string;
  readonly itemClassName?: string;
  /** Test ids: this, "-" and the option. */
  readonly testIdPrefix: string;
}

const STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** One tab stop; the arrows choose. */
export function RadioGroup<Option extends string | number>(props: RadioGroupProps<Option>) {
  const { options, value, onChange, item, name, itemClassName, testIdPrefix, disabled, ...rest } = props;
  const tabStop = options.find((option) => option === value) ?? options[0];

  function keyDown(event: KeyboardEvent<HTMLElement>, index: number): void {
    const step = STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    const next = event.currentTarget.parentElement?.children[(index + step + options.length) % options.length];
    (next as HTMLElement).focus();
    (next as HTMLElement).click();
  }

  return (
    <div role="radiogroup" {...attributes(rest)}>
      {options.map((option, index) => (
        <Tooltip key={option} label={name?.(option)} placement="top">
          {/* biome-ignore lint/a11y/useSemanticElements: it shows a picture, which a radio input can't */}
          <button
            type="button"
            role="radio"
            aria-checked={option === value}
            aria-label={name?.(option)}
            className={classes(itemClassName, option === value && "selected")}
            data-test-id={`${testIdPrefix}-${option}`}
            tabIndex={option === tabStop ? 0 : -1}
            disabled={disabled}
            // The keys stay with the slide, and a text that is being written keeps its caret.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => onChange(option)}
            onKeyDown={(event) => keyDown(event, index)}
          >
            {item(option)}
          </button>
        </Tooltip>
      ))}
    </div>
  );
}
