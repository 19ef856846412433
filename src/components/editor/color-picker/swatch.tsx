/*
 * Turns a picked colour into words for a label and into the props of a swatch. The button and the
 * span view spread the same computed props and differ in nothing but their element. Undefined
 * stands for mixed colours and "auto" is a plain string, so both the wording and the class word
 * sort these two out before they read alpha.
 */
import { t } from "app/editor/color-picker/texts";
import { hexDigits } from "components/editor/color-picker/core";
import type { PickedColor } from "components/editor/color-picker/types";
import { SvgIcon } from "components/kit/icon/views";
import { attributes } from "headless/attributes";
import { isTransparent, toCss } from "lib/color";
import type { Attributes, Style, View } from "views";
import "./styles.css";

export function inWords(color: PickedColor | undefined): string {
  if (!color) return t("kit/mixed");
  if (color === "auto") return t("color/auto");
  if (isTransparent(color)) return t("kit/transparent");
  // Alpha is told only below 1: 0.5 adds ", 50 %", while 1 leaves the hex digits alone.
  return `#${hexDigits(color)}${color.a < 1 ? `, ${Math.round(color.a * 100)} %` : ""}`;
}

/**
 * An opaque colour gives false in place of a word.
 */
function kindOf(color: PickedColor | undefined) {
  if (typeof color !== "object") return color ?? "mixed";
  return isTransparent(color) ? "transparent" : color.a < 1 && "translucent";
}

function swatch<Node extends Element>({ color, style, ...rest }: Attributes<Node> & { color?: PickedColor }) {
  // The caller's style comes last and can override "--swatch"; the children set here, even
  // undefined, replace those from the attributes.
  return {
    ...attributes(rest, "color-swatch", kindOf(color)),
    style: { "--swatch": color === "auto" ? undefined : toCss(color), ...style } as Style,
    children: color === "auto" ? <SvgIcon name="auto" size="small" /> : undefined,
  };
}

/** Without a colour, as for blocks that differ, it is an empty well. Class words: small, selected. Needs an aria-label. */
export const ColorSwatch: View<Attributes<HTMLButtonElement> & { color?: PickedColor }> = (props) => (
  <button type="button" {...swatch<HTMLButtonElement>(props)} />
);

/** The same inside another control. */
export const ColorSample: View<Attributes<HTMLSpanElement> & { color?: PickedColor }> = (props) => (
  <span {...swatch<HTMLSpanElement>(props)} />
);
