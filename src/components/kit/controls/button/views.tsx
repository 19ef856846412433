/*
 * Builds the application's buttons: with free content, with an icon alone, and with an icon above
 * or beside its title. The remaining props go through attributes() together with a base class, and
 * are spread last. The type is "button" unless a caller asks otherwise, because a button without a
 * type submits the form around it.
 */
import { checkProps } from "app/services/specs/check-props";
import { Spinner } from "components/kit/display/spinner/views";
import type { IconName } from "components/kit/icon/types";
import { type IconSize, SvgIcon } from "components/kit/icon/views";
import { attributes, hasClass } from "headless/attributes";
import { createElement, type MouseEvent } from "react";
import type { Attributes, ClassName, View } from "views";
import "./styles.css";
import "./icon-button.css";

interface ButtonProps extends Attributes<HTMLButtonElement> {
  readonly type?: "button" | "submit";
}

/**
 * Preventing the default matters for a busy submit button, which would otherwise still submit its
 * form.
 */
const ignore = (event: MouseEvent) => event.preventDefault();

/**
 * Text, or an icon and a text. Words of className: action (the main one), error, success, upsell, transparent, dark;
 * small, medium, big, huge, full, narrow; has-icon. With aria-busy it shows a spinner, keeps the focus and takes no clicks.
 */
export const Button: View<ButtonProps> = ({ type = "button", children, onClick, ...rest }) => {
  // The handler and the children were taken out of the rest above, so they are put back for the
  // check.
  void checkProps("button", { ...rest, onClick, children });
  // React accepts this attribute as a boolean or as a string, so both forms count as busy.
  const busy = rest["aria-busy"] === true || rest["aria-busy"] === "true";
  return (
    <button type={type} onClick={busy ? ignore : onClick} {...attributes(rest, "button")}>
      {busy ? (
        <>
          <span className="button-busy-label">{children}</span>
          <span className="button-busy-sign" aria-hidden="true">
            <Spinner />
          </span>
        </>
      ) : (
        children
      )}
    </button>
  );
};

interface IconButtonProps extends ButtonProps {
  readonly name: IconName;
  readonly size?: IconSize;
  readonly iconClassName?: ClassName;
  readonly tag?: "button" | "div" | "span" | "a";
}

/** Needs an aria-label or a title. */
export const IconButton: View<IconButtonProps> = ({
  name,
  size,
  iconClassName,
  tag = "button",
  type = "button",
  children,
  ...rest
}) => {
  const icon = <SvgIcon name={name} size={size} className={iconClassName} disabled={rest.disabled} />;
  // The element is a variable here, hence no JSX. Tags other than "button" get no type. A button
  // that isn't disabled has aria-disabled left off instead of set to false. The class "small" adds
  // an inner element around the icon.
  return createElement(
    tag,
    {
      type: tag === "button" ? type : undefined,
      "aria-disabled": rest.disabled || undefined,
      ...attributes(rest, "icon-button"),
    },
    hasClass(rest.className, "small") ? <div className="icon-button-inner">{icon}</div> : icon,
    children,
  );
};

/**
 * The title is drawn as visible text and isn't passed on as an attribute, so it makes no tooltip.
 */
export const LabeledIconButton: View<
  Attributes<HTMLButtonElement> & { name: IconName; iconClassName?: ClassName; title: string }
> = ({ name, iconClassName, title, ...rest }) => (
  <button
    type="button"
    aria-disabled={rest.disabled || undefined}
    {...attributes(rest, "icon-button labeled-icon-button")}
  >
    <div className="labeled-icon-button-inner">
      <SvgIcon name={name} className={iconClassName} />
      <div>{title}</div>
    </div>
  </button>
);
