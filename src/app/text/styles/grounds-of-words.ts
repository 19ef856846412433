// Finding the ground of an edited block takes measuring, which slides that are only shown do without.
import { wordLines } from "app/slides/block/dom";
import { coversBelow, fillOf, groundBelow, isSeeThrough } from "app/text/styles/grounds";
import { isFaint } from "lib/color";
import { rectsBounds } from "lib/geometry";
import type { Color, ResolvedBlock, ResolvedSlide } from "model/types";

/** As `groundBelow`, for a text by its words where its frame doesn't tell. */
export function groundUnder(
  block: ResolvedBlock,
  slide: ResolvedSlide,
  blocks: readonly ResolvedBlock[],
): Color | undefined {
  const ground = groundBelow(block, slide, blocks);
  const isMeasured = block.type === "text" && !block.rotation && coversBelow(block, slide, blocks).length > 0;
  if (ground || !isMeasured) return ground;
  // New texts are as wide as the slide, also on a card that only their words fit on.
  const words = rectsBounds(wordLines(block, slide.theme));
  return words && groundBelow(block, slide, blocks, words);
}

/** What its words or lines lie on, where the style doesn't see to that. */
export function groundFor(block: ResolvedBlock, slide: ResolvedSlide, blocks: readonly ResolvedBlock[]) {
  // Also without words: whoever writes some later sees them.
  if (block.type === "shape" && !isSeeThrough(block)) {
    const { color, textColor } = slide.theme.styles.shape;
    const isStyled = !block.fillColor && (block.opacity ?? 1) === 1 && !isFaint(textColor, color);
    return isStyled ? undefined : fillOf(block, slide);
  }
  return block.type === "chart" && block.background ? block.background : groundUnder(block, slide, blocks);
}
