/*
 * Renders a component beside the code that would produce it, with radio buttons for its props. One
 * state object feeds all three: a choice replaces a prop in it, and the next render updates the
 * component, the marked button and the printed code together.
 */
import { classes } from "headless/attributes";
import { isEqual } from "lib/equal";
import { CodePreview } from "playground/playbook/code";
import { StorySection } from "playground/playbook/layout";
import { printElement, printValue } from "playground/playbook/print";
import { useId, useState } from "react";
import type { Children, View } from "views";
import "components/kit/controls/checkbox/styles.css";
import "./preview.css";

/**
 * The wrapped form is for values whose printed form would make a poor label.
 */
export type Choice<Value> = Value | { readonly value: Value; readonly label: string };

/**
 * Brings both forms of a choice to one shape. The string "small" is its own label, while 12 is
 * labelled with its printed form.
 */
function readChoice(choice: unknown): { readonly value: unknown; readonly label: string } {
  // Both keys are required, so an object with just a `value` counts as a plain choice. A prop
  // value that has both itself must be wrapped, or it would be taken apart here.
  if (typeof choice === "object" && choice !== null && "value" in choice && "label" in choice) {
    return { value: choice.value, label: String(choice.label) };
  }
  return { value: choice, label: typeof choice === "string" ? choice : printValue(choice) };
}

/**
 * Labels serve as React keys, so two choices in a row must not share one. The current choice is
 * found with `isEqual`, so an equal object counts even if it is another instance.
 */
const ControlRow: View<{
  name: string;
  choices: readonly unknown[];
  current: unknown;
  onChange: (value: unknown) => void;
}> = (props) => {
  // One id ties the heading to the group and also names the radio inputs, which keeps rows with
  // the same prop name apart on one page.
  const group = useId();
  return (
    <div role="radiogroup" aria-labelledby={group} className="preview-control">
      <span id={group}>{props.name}</span>
      <div className="story-row">
        {props.choices.map(readChoice).map(({ value, label }) => (
          <label key={label}>
            <span className="radio">
              <input
                type="radio"
                name={group}
                checked={isEqual(value, props.current)}
                onChange={() => props.onChange(value)}
              />
              <span className="checkbox-inner">
                <span className="checkbox-marker" />
              </span>
            </span>
            {label}
          </label>
        ))}
      </div>
    </div>
  );
};

interface PreviewCardProps<Props> {
  /** Also names the component in the code, since the build shortens the names of functions. */
  readonly title: string;
  readonly description?: Children;
  readonly className?: string;
  /**
   * `Props` is inferred from here alone. `NoInfer` on the fields below makes them be checked
   * against the component instead of widening its type.
   */
  readonly component: View<Props>;
  /** To begin with. */
  readonly props?: NoInfer<Props>;
  readonly controls?: { readonly [Key in keyof NoInfer<Props>]?: readonly Choice<NoInfer<Props>[Key]>[] };
  /** In place of the code that follows from the props. */
  readonly code?: string | false;
}

/**
 * Turns a title into a tag name: "Drop zone" becomes "DropZone", as the characters between words
 * go and the letter after them is raised.
 */
const elementName = (title: string) => title.replace(/(?:^|\W+)(\w)/g, (_, letter: string) => letter.toUpperCase());

/** A component at work, its code, and radio buttons that change its props. */
export function PreviewCard<Props extends object>(card: PreviewCardProps<Props>) {
  const { title, description, className, component: Component, code } = card;
  const controls = Object.entries<readonly unknown[] | undefined>(card.controls ?? {});
  // Controlled props start as undefined and the given props override them, so a control without a
  // starting value still has its key. The initializer runs on the first render, so later changes
  // to `card.props` don't reset what was chosen.
  const [props, setProps] = useState<Readonly<Record<string, unknown>>>(() => ({
    ...Object.fromEntries(controls.map(([key]) => [key, undefined])),
    ...card.props,
  }));
  return (
    <StorySection title={title}>
      {description && <p className="secondary">{description}</p>}
      <div className={classes("preview-area", className)}>
        <Component {...(props as Props)} />
      </div>
      {controls.map(([key, choices = []]) => (
        <ControlRow
          key={key}
          name={key}
          choices={choices}
          current={props[key]}
          onChange={(value) => setProps({ ...props, [key]: value })}
        />
      ))}
      {code !== false && <CodePreview copy code={code ?? printElement(elementName(title), props)} />}
    </StorySection>
  );
}
