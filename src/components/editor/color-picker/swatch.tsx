import { attributes } from "headless/attributes";
import { isTransparent, toCss } from "lib/color";
import type { Color } from "model/types";
import type { Attributes, Style, View } from "views";

/** Without a colour, as for blocks that differ, it is an empty well. Class words: small, selected. Needs an aria-label. */
export const ColorSwatch: View<Attributes<HTMLButtonElement> & { color?: Color }> = ({ color, style, ...rest }) => {
  const filled: Style = { "--swatch": toCss(color), ...style };
  const kind = !color ? "mixed" : isTransparent(color) ? "transparent" : color.a < 1 && "translucent";
  return <button type="button" style={filled} {...attributes(rest, "color-swatch", kind)} />;
};
