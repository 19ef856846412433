// A colour that something has of its own was chosen for the ground of the old style. On that of the new one it can be lost.
import { isFaint } from "lib/color";
import { isEqual } from "lib/equal";
import { overlaps } from "lib/geometry";
import { isLine } from "model/block/core";
import type { Color, ResolvedBlock, ResolvedSlide } from "model/types";
import { groundOf } from "slide-design/slides";

/** Cards and pictures stay as they are under it. */
const liesOnSomething = ({ frame }: ResolvedBlock, below: readonly ResolvedBlock[]) =>
  below.some((block) => block.type !== "text" && !isLine(block) && overlaps(block.frame, frame));

/** Gives texts and icons the new style's colour where their own could be seen before and can't now. */
export function recoloring(before: ResolvedSlide, after: ResolvedSlide, blocks: readonly ResolvedBlock[]) {
  const [old, ground] = [groundOf(before), groundOf(after)];
  const isLost = (color: Color | undefined) => isFaint(color, ground) && !isFaint(color, old);
  function recolored(block: ResolvedBlock): ResolvedBlock {
    if (block.type === "text" && isLost(block.textColor)) return { ...block, textColor: undefined };
    // Icons come in the ink of the style that they were added in.
    const isInk = block.type === "image" && isEqual(block.fillColor, before.theme.textColor);
    if (block.type === "image" && (isInk || isLost(block.fillColor)))
      return { ...block, fillColor: after.theme.textColor };
    return block;
  }
  return (block: ResolvedBlock): ResolvedBlock => {
    const changed = recolored(block);
    return changed === block || liesOnSomething(block, blocks.slice(0, blocks.indexOf(block))) ? block : changed;
  };
}
