// What lies on a card that has its colour from the style can be read in every style, as the card's own words can.
import { contrast, isFaint, isReadable } from "lib/color";
import { isEqual } from "lib/equal";
import { center, type EdgeRect, normalizedArea } from "lib/geometry";
import { isLine } from "model/block/core";
import { blockStyle } from "model/theme/core";
import type { Color, ResolvedBlock, ResolvedTheme } from "model/types";

/** Of a text or an icon; it may reach over the card's edge. */
const LEAST_HELD = 0.8;

function holds({ frame: card }: ResolvedBlock, { frame }: ResolvedBlock): boolean {
  const shared: EdgeRect = {
    xStart: Math.max(card.xStart, frame.xStart),
    xEnd: Math.min(card.xEnd, frame.xEnd),
    yStart: Math.max(card.yStart, frame.yStart),
    yEnd: Math.min(card.yEnd, frame.yEnd),
  };
  const [x, y] = center(frame);
  const isInside = card.xStart < x && x < card.xEnd && card.yStart < y && y < card.yEnd;
  return isInside && normalizedArea(shared) >= LEAST_HELD * normalizedArea(frame);
}

/** Whether the style fills what the block lies on. */
export function isOnStyledCard(block: ResolvedBlock, blocks: readonly ResolvedBlock[]): boolean {
  const card = blocks
    .slice(0, blocks.indexOf(block))
    .findLast((other) => other.type !== "text" && !isLine(other) && holds(other, block));
  return card?.type === "shape" && !card.fillColor && !card.fillGradient;
}

/** For a block on such a card. Colours that somebody has chosen stay while they can be seen. */
export function inkedOnCard(before: ResolvedTheme | undefined, after: ResolvedTheme) {
  const { backgroundColor, styles } = after;
  const card = styles.shape.color;
  function inkFor(usual: Color): Color | undefined {
    const isLost = !isReadable(usual, card) && contrast(usual, card) < contrast(usual, backgroundColor) / 2;
    return isLost ? styles.shape.textColor : undefined;
  }
  const isGiven = (color: Color | undefined) =>
    isEqual(color, before?.styles.shape.textColor) ||
    (isFaint(color, card) && !(before && isFaint(color, before.styles.shape.color)));
  return (block: ResolvedBlock): ResolvedBlock => {
    if (block.type === "text" && (!block.textColor || isGiven(block.textColor))) {
      const textColor = inkFor(blockStyle(after, block).textColor);
      return isEqual(textColor, block.textColor) ? block : { ...block, textColor };
    }
    if (block.type === "image" && block.fillColor) {
      const isInk = isEqual(block.fillColor, before?.textColor) || isGiven(block.fillColor);
      return isInk ? { ...block, fillColor: inkFor(after.textColor) ?? after.textColor } : block;
    }
    return block;
  };
}
