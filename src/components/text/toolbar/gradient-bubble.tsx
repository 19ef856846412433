/*
 * Paints a gradient as a small swatch, announced as an image by its label and hidden from
 * assistive technology without one.
 */
import { gradientToCss } from "lib/color";
import type { Gradient } from "model/types";
import type { Style, View } from "views";

export const GradientBubble: View<{ gradient: Gradient; label?: string }> = ({ gradient, label }) => {
  const style: Style = { backgroundImage: gradientToCss(gradient) };
  return <span className="color-swatch small" role="img" aria-label={label} aria-hidden={!label} style={style} />;
};
