// A colour that a text has of its own was chosen for the ground of the old style. On that of the new one it can be lost.
import { contrast } from "lib/color";
import { overlaps } from "lib/geometry";
import { isLine } from "model/block/core";
import { slideBackground } from "model/theme/core";
import type { Color, ResolvedBlock, ResolvedSlide } from "model/types";

/** Below this contrast even large words can't be read. */
const FAINT = 2;

function groundOf(slide: ResolvedSlide): Color {
  const { color, gradient } = slideBackground(slide);
  return color ?? gradient.start;
}

/** Cards and pictures stay as they are under a text. */
const liesOnSomething = ({ frame }: ResolvedBlock, below: readonly ResolvedBlock[]) =>
  below.some((block) => block.type !== "text" && !isLine(block) && overlaps(block.frame, frame));

/** Gives a text without its own colour where it could be read before and can't now. */
export function recoloring(before: ResolvedSlide, after: ResolvedSlide, blocks: readonly ResolvedBlock[]) {
  const [old, ground] = [groundOf(before), groundOf(after)];
  return (block: ResolvedBlock): ResolvedBlock => {
    if (block.type !== "text" || !block.textColor) return block;
    const isLost = contrast(block.textColor, ground) < FAINT && contrast(block.textColor, old) >= FAINT;
    if (!isLost || liesOnSomething(block, blocks.slice(0, blocks.indexOf(block)))) return block;
    return { ...block, textColor: undefined };
  };
}
