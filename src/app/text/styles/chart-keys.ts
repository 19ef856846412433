// Dots and plates beside a chart explain its colours. Where one of those is lost in a new style, they get what it becomes.
import { lostOn } from "app/text/styles/following";
import { styledIn } from "app/text/styles/grounds";
import { recolored } from "app/text/styles/lost-colors";
import { isFaint } from "lib/color";
import { isEqual } from "lib/equal";
import { rectHeight, rectWidth } from "lib/geometry";
import type { Color, ResolvedBlock, ResolvedTheme, ShapeBlock } from "model/types";

interface Series {
  readonly was: Color;
  readonly now: Color;
}

/** Of the slide. What is larger has its colour for itself. */
const LARGEST_KEY = 0.15;

/** `after`: as they are in the new style. */
const seriesIn = (before: readonly ResolvedBlock[], after: readonly ResolvedBlock[]): readonly Series[] =>
  before.flatMap((chart, place) => {
    const next = after[place];
    if (chart.type !== "chart" || next?.type !== "chart" || !chart.colors) return [];
    return chart.colors.flatMap((was, series) => {
      const now = next.colors?.[series];
      return now ? { was, now } : [];
    });
  });

/** With words that can be read on its new colour. */
function refilled(
  block: ShapeBlock,
  fillColor: Color,
  [before, after]: readonly [ResolvedTheme, ResolvedTheme],
): ResolvedBlock {
  const was = { ...styledIn(before, block), ground: block.fillColor };
  return recolored({ ...block, fillColor }, was, { ...styledIn(after, block), ground: fillColor }, lostOn);
}

const isFaintIn = ({ textColor }: ShapeBlock, fillColor: Color | undefined) =>
  textColor !== undefined && fillColor !== undefined && isFaint(textColor, fillColor);

/** As they are in the new style, with the keys of charts like these. */
export function withKeys(
  before: readonly ResolvedBlock[],
  after: readonly ResolvedBlock[],
  themes: readonly [ResolvedTheme, ResolvedTheme],
): readonly ResolvedBlock[] {
  const series = seriesIn(before, after);
  return after.map((next, place) => {
    const block = before[place];
    if (block?.type !== "shape" || next.type !== "shape") return next;
    const isKey = Math.max(rectWidth(block.frame), rectHeight(block.frame)) < LARGEST_KEY;
    const fillColor = (isKey && series.find(({ was }) => isEqual(was, block.fillColor))?.now) || next.fillColor;
    // Words that were chosen on another colour of it may be lost on this one.
    const isLost = isFaintIn(next, fillColor) && !isFaintIn(block, block.fillColor);
    return fillColor && (isLost || !isEqual(fillColor, next.fillColor)) ? refilled(block, fillColor, themes) : next;
  });
}
