/*
 * Draws a button with its children, label, trailing icon and badge in that order. Preventing the
 * default of mousedown leaves focus and selection where they were, while the click still fires.
 * That handler comes after the spread attributes, so the caller's onMouseDown has to be merged
 * into it to be kept.
 */
import { CountBadge, type CountBadgeProps } from "components/kit/display/badge/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { attributes } from "headless/attributes";
import { mergeHandlers } from "headless/focus";
import type { Attributes, Children, View } from "views";
import "./styles.css";

interface ToolbarButtonProps extends Attributes<HTMLButtonElement> {
  /** After the children. */
  readonly label?: Children;
  /**
   * Undefined leaves aria-pressed out, for a plain button; false announces a toggle that is off.
   */
  readonly selected?: boolean;
  /** true */
  readonly padding?: boolean;
  readonly trailingIcon?: IconName;
  readonly badge?: CountBadgeProps;
}

/** Compact button of the toolbars over the canvas; doesn't take the text selection away. */
export const ToolbarButton: View<ToolbarButtonProps> = ({
  label,
  selected,
  padding = true,
  trailingIcon,
  badge,
  children,
  ...rest
}) => (
  <button
    type="button"
    aria-pressed={selected}
    {...attributes(rest, "toolbar-button", selected && "selected", !padding && "no-padding")}
    onMouseDown={mergeHandlers((event) => event.preventDefault(), rest.onMouseDown)}
  >
    {children}
    {label}
    {trailingIcon && <SvgIcon name={trailingIcon} size="small" />}
    {badge && <CountBadge {...badge} />}
  </button>
);
