import { attributes } from "headless/attributes";
import { createContext, createElement } from "react";
import type { Attributes, Style, View } from "views";

/** A tag, or a view of whatever element that hands its attributes on. */
export type As = string | View<Attributes<never>>;

/** A piece of a headless component, rendered as the element or view that the caller asks for. */
export const Tag: View<Attributes & { as?: As; type?: "button" }> = ({ as = "div", ...props }) =>
  typeof as === "string" ? createElement(as, attributes(props)) : createElement(as as View<Attributes>, props);

/** Whether the popover or transition around a view shows it. */
export const OpenContext = createContext(false);

/** Attributes of an element that stays in the page while it is closed. */
export function hiddenUnless(open: boolean, style: Style | undefined): { hidden?: boolean; style?: Style } {
  return open ? { style } : { hidden: true, style: { ...style, display: "none" } };
}
