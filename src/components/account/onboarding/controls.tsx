/*
 * Holds the form controls that the onboarding pages share, as thin layers over native elements.
 * State stays with the caller: the choice groups and the main field show the value they are given
 * and report changes through callbacks. The main field alone remembers something, the text last
 * typed, to tell the person's input from a value set by the page.
 */
import { t } from "app/account/onboarding/texts";
import { Link } from "components/kit/controls/link/views";
import { attributes, classes } from "headless/attributes";
import { entry } from "lib/config";
import { useLayoutEffect, useRef } from "react";
import type { Attributes, Children, View } from "views";
import "components/kit/controls/checkbox/styles.css";
import "./controls.css";

interface ChoiceProps<Value extends string> {
  readonly options: readonly { readonly title: string; readonly value: Value }[];
  readonly selected?: Value;
  readonly onChange: (value: Value) => void;
}

/** The kit's round mark over a real radio input. */
export const Radio: View<
  Attributes<HTMLInputElement> & {
    name: string;
    value: string;
    checked?: boolean;
    required?: boolean;
    onChange?: () => void;
  }
> = (input) => (
  <span className="radio">
    <input type="radio" {...attributes(input, "radio-group-input")} />
    <span className="checkbox-inner">
      <span className="checkbox-marker" />
    </span>
  </span>
);

/**
 * The title is key, id and `htmlFor` at once, so titles must be unique across the page, not just
 * within the group. `groupName` is what makes the browser treat the radios as one group.
 */
export function RadioGroup<Value extends string>({
  options,
  selected,
  onChange,
  groupName,
}: ChoiceProps<Value> & { readonly groupName: string }) {
  return (
    <ul className="radio-group">
      {options.map(({ title, value }) => (
        <li key={title} className="radio-group-item">
          <label className={classes("radio-group-label", value === selected && "checked")} htmlFor={title}>
            <Radio
              id={title}
              name={groupName}
              value={value}
              checked={value === selected}
              onChange={() => onChange(value)}
            />
            <span className="radio-group-title">{title}</span>
          </label>
        </li>
      ))}
    </ul>
  );
}

/** A second click takes the choice back: "skipped". */
export function ToggleGroup<Value extends string>({ options, selected, onChange }: ChoiceProps<Value | "skipped">) {
  // With "a" selected, a click on "a" reports "skipped" and a click on "b" reports "b". The
  // explicit button type keeps a click from submitting a surrounding form.
  return (
    <div className="self-segmentation-radio-group">
      {options.map(({ title, value }) => (
        <button
          key={title}
          type="button"
          className={classes("segmentation-radio-item", value === selected && "selected")}
          aria-pressed={value === selected}
          onClick={() => onChange(value === selected ? "skipped" : value)}
        >
          {title}
        </button>
      ))}
    </div>
  );
}

/** Enter in a field calls `onSubmit` and never loads the page anew. */
export const StepForm: View<Omit<Attributes<HTMLFormElement>, "onSubmit"> & { onSubmit?: () => void }> = ({
  onSubmit,
  ...rest
}) => (
  <form
    {...attributes(rest, "onboarding-step-form")}
    onSubmit={(event) => {
      // Comes first, so that the browser's own submission is stopped even if the callback throws.
      event.preventDefault();
      onSubmit?.();
    }}
  />
);

/**
 * With `htmlFor` the label belongs to a single control. Without it the children are taken as a
 * group, which a fieldset names through its legend.
 */
export const LabelledField: View<{ label: string; htmlFor?: string; children: Children }> = ({
  label,
  htmlFor,
  children,
}) =>
  htmlFor ? (
    <div>
      <label className="field-label" htmlFor={htmlFor}>
        {label}
      </label>
      {children}
    </div>
  ) : (
    <fieldset className="onboarding-fieldset">
      <legend className="field-label">{label}</legend>
      {children}
    </fieldset>
  );

/**
 * The caller's attributes are spread after the defaults, so `autoComplete="name"` replaces "off".
 * `value` and `onChange` come after the spread, so the caller's attributes cannot displace them.
 */
export const MainInput: View<
  Attributes<HTMLInputElement> & {
    value: string;
    onText: (text: string) => void;
    name?: string;
    maxLength?: number;
    placeholder?: string;
    autoComplete?: string;
  }
> = ({ value, onText, ...rest }) => {
  const input = useRef<HTMLInputElement>(null);
  // Undefined until the first keystroke, so a prefilled value counts as not typed.
  const typed = useRef<string>(undefined);
  // A suggestion that comes late leaves the caret behind it.
  useLayoutEffect(() => {
    // After typing "Ac" the value equals the typed text and the caret is left alone. If the page
    // then sets "Acme", the two differ and the whole text is selected, so the next key replaces
    // it. A field without the focus is not touched.
    if (value !== typed.current && input.current?.matches(":focus")) input.current.select();
  }, [value]);
  return (
    <input
      ref={input}
      type="text"
      // biome-ignore lint/a11y/noAutofocus: the page is all about this field
      autoFocus
      autoComplete="off"
      // Typing replaces a suggestion.
      onFocus={(event) => event.target.select()}
      {...attributes(rest, "input full big")}
      value={value}
      onChange={(event) => {
        typed.current = event.target.value;
        onText(event.target.value);
      }}
    />
  );
};

/**
 * The alert role makes screen readers announce the text when it appears, without moving the focus.
 */
export const ErrorText: View<Attributes<HTMLParagraphElement>> = (props) => (
  <p role="alert" {...attributes(props, "error-text")} />
);

/**
 * Opens in a new tab, so the form and its unsent answers stay as they are.
 */
export const PrivacyLink: View = () => (
  <Link href={entry("legal_privacy_policy_uri")} target="_blank">
    {t("onboarding/opt-in-policy")}
  </Link>
);
