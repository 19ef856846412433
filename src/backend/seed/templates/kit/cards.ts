import type { Draft } from "backend/seed/compose/draft";
import { expandTheme } from "model/theme/core";
import type { EdgeRect, StyleEntity } from "model/types";

/** Where its words begin, or their middle. */
function startOf({ frame: { xStart, xEnd }, textAlign }: Draft<"text">): number {
  if (textAlign === "center") return (xStart + xEnd) / 2;
  return textAlign === "right" ? xEnd : xStart;
}

function startsOn(text: Draft<"text">, card: EdgeRect): boolean {
  const [start, middle] = [startOf(text), (text.frame.yStart + text.frame.yEnd) / 2];
  return card.xStart <= start && start < card.xEnd && card.yStart <= middle && middle < card.yEnd;
}

/** A drawing may leave the slide's own colour open between its lines. */
function isGround(block: Draft): boolean {
  if (block.type === "image") return !block.url.startsWith("data:");
  return block.type === "shape" && (block.fillGradient !== undefined || (block.fillColor?.a ?? 0) > 0.5);
}

/** Cards and photos stay as they are when the slide gets another style, so the words on them keep their colour. */
export function inked(text: Draft<"text">, below: readonly Draft[], style: StyleEntity): Draft<"text"> {
  const ground = below.findLast((block) => block.type !== "text" && startsOn(text, block.frame));
  if (!ground || !isGround(ground) || text.textColor) return text;
  return { ...text, textColor: expandTheme(style).styles[text.textStyle].color };
}
