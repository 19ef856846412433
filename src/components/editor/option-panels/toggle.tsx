/*
 * Supplies the bar's two building blocks: a round button with a tooltip, and a frame that sets
 * such buttons over a word. Neither holds state; callers pass in what is selected.
 */
import { Tooltip } from "components/kit/overlays/popover/views";
import { attributes, classes } from "headless/attributes";
import type { Attributes, Children, View } from "views";

/**
 * The title is both tooltip and accessible name, so turning the hint off leaves the button named.
 */
export const RoundToggle: View<
  Attributes<HTMLButtonElement> & { title: string; selected: boolean; shortcut?: string; hint?: boolean }
> = ({ title, selected, shortcut, hint = true, ...rest }) => (
  <Tooltip label={title} shortcut={shortcut} placement="left" disabled={!hint}>
    <button type="button" aria-label={title} {...attributes(rest, "round-toggle", selected && "selected")} />
  </Tooltip>
);

/** One or more round buttons over their word. */
export const LabelledToggle: View<{
  label: string;
  /**
   * Marks the word only; buttons inside need their own flag.
   */
  selected: boolean;
  bubbleClassName?: string;
  testId?: string;
  children: Children;
}> = ({ label, selected, bubbleClassName, testId, children }) => (
  <div className="option-panels-labeled-toggle" data-test-id={testId}>
    <div className={classes("bubble", bubbleClassName)}>{children}</div>
    <p className={classes("option-panels-label-for-toggle", selected && "selected")}>{label}</p>
  </div>
);
