import { getBrightness } from "lib/color";
import { isLine } from "model/block/core";
import { defaultShadow } from "model/presets";
import type { Block, ResolvedSlide } from "model/types";

/** Of 255. */
const LEAST_DIFFERENCE = 12;

/** A shape whose style fills it with nearly the slide's own colour gets a shadow, and so still follows the style. */
export function standingOut<Some extends Block>(block: Some, slide: Pick<ResolvedSlide, "theme" | "backgroundColor">) {
  if (block.type !== "shape" || isLine(block) || block.shadow) return block;
  if (block.fillColor || block.fillGradient || block.border) return block;
  const { theme, backgroundColor = theme.backgroundColor } = slide;
  const difference = Math.abs(getBrightness(theme.styles.shape.color) - getBrightness(backgroundColor));
  return difference < LEAST_DIFFERENCE ? { ...block, shadow: { ...defaultShadow, enabled: true } } : block;
}
