import { attributes } from "headless/attributes";
import { entry } from "lib/config";
import { isModifiedClick } from "lib/dom";
import type { Route } from "lib/router";
import { createElement, type KeyboardEvent, type MouseEvent } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Attributes, View } from "views";
import "./styles.css";

interface LinkProps extends Omit<Attributes<HTMLAnchorElement>, "onClick"> {
  readonly href?: string;
  readonly route?: Route;
  readonly target?: "_blank";
  readonly onClick?: () => void;
}

/**
 * To an address or a route; with onClick alone a button that looks like a link. A plain click calls onClick in place
 * of going there; a click for a new tab is the browser's, but for the desktop.
 */
export const Link: View<LinkProps> = ({ route, ...props }) =>
  route ? <RouteLink route={route} {...props} /> : <AddressLink {...props} />;

/** Goes there without loading the page anew. */
const RouteLink: View<LinkProps & { route: Route }> = ({ route, onClick, ...rest }) => {
  const urlFor = useSub("router/url-for");
  const navigate = rest.target ? undefined : () => dispatch(["router/navigate", route]);
  return <AddressLink {...rest} href={urlFor(route)} onClick={onClick ?? navigate} />;
};

const AddressLink: View<LinkProps> = ({ href, target, onClick, ...rest }) => {
  if (href === undefined) {
    return createElement("button", { type: "button", onClick: () => onClick?.(), ...attributes(rest, "link") });
  }
  const onDesktop = entry("desktop-app");
  function click(event: MouseEvent): void {
    if (!onClick || (isModifiedClick(event) && !onDesktop)) return;
    event.preventDefault();
    onClick();
  }
  if (onClick && onDesktop) {
    // The desktop's window would show the address at its lower edge, as a browser does.
    const onKeyDown = (event: KeyboardEvent) => event.key === "Enter" && onClick();
    return createElement("a", { role: "link", tabIndex: 0, onClick: click, onKeyDown, ...attributes(rest) });
  }
  const rel = target === "_blank" ? "noreferrer noopener" : undefined;
  return <a href={href} target={target} rel={rel} onClick={click} {...attributes(rest)} />;
};
