import type { Draft } from "backend/seed/compose/draft";
import { expandTheme } from "model/theme/core";
import type { EdgeRect, StyleEntity } from "model/types";

function startsOn({ xStart, yStart, yEnd }: EdgeRect, card: EdgeRect): boolean {
  const middle = (yStart + yEnd) / 2;
  return card.xStart <= xStart && xStart < card.xEnd && card.yStart <= middle && middle < card.yEnd;
}

/** A card keeps its own colour when the slide gets another style, so the words on it keep theirs. */
export function inked(text: Draft<"text">, below: readonly Draft[], style: StyleEntity): Draft<"text"> {
  const ground = below.findLast((block) => block.type === "shape" && startsOn(text.frame, block.frame));
  const isCard = ground?.type === "shape" && (ground.fillGradient !== undefined || (ground.fillColor?.a ?? 0) > 0.5);
  return isCard && !text.textColor ? { ...text, textColor: expandTheme(style).styles[text.textStyle].color } : text;
}
