/*
 * Builds a popover's column from parts that share no state; the caller nests Header, Body and
 * Footer inside PopoverOneColumn. The outer element becomes a form once onSubmit is given, so a
 * submit button in the footer triggers it. Width and height are merged into the style before the
 * caller's own, which wins: a width of 300 with a style width of 320 gives 320.
 */
import { t } from "app/services/l10n";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { attributes, classes } from "headless/attributes";
import { createElement, type SubmitEvent } from "react";
import type { Attributes, Children, View } from "views";
import "./styles.css";

/** Header, body and footer, one below the other; with onSubmit a form. */
export const PopoverOneColumn: View<
  Attributes & { width?: number; height?: number; onSubmit?: (event: SubmitEvent) => void }
> = ({ width, height, style, ...rest }) =>
  createElement(rest.onSubmit ? "form" : "div", {
    ...attributes(rest, "popover--one-column"),
    style: { width, height, ...style },
  });

/** With a close button when onClose is given. */
export const Header: View<{ children: Children; onClose?: () => void }> = ({ children, onClose }) => (
  <div className="popover--one-column--header">
    <div>{children}</div>
    {onClose && (
      <Tooltip label={t("common/close")}>
        <IconButton name="revoke" className="close-button" aria-label={t("common/close")} onClick={() => onClose()} />
      </Tooltip>
    )}
  </div>
);

export const Body: View<{ children: Children }> = ({ children }) => (
  <div className="popover--one-column--body">{children}</div>
);

/**
 * Aligned right unless alignRight is passed as false; leaving it undefined keeps the default.
 */
export const Footer: View<{ children: Children; alignRight?: boolean; floating?: boolean }> = ({
  children,
  alignRight = true,
  floating,
}) => (
  <div className={classes("popover--one-column--footer", alignRight && "align-right", floating && "floating")}>
    {children}
  </div>
);
