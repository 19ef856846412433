// Dots and plates beside a chart explain its colours. Where one of those is lost in a new style, they get what it becomes.
import { lostOn } from "app/text/styles/following";
import { styledIn } from "app/text/styles/grounds";
import { recolored } from "app/text/styles/lost-colors";
import { isEqual } from "lib/equal";
import { rectHeight, rectWidth } from "lib/geometry";
import type { Color, ResolvedBlock, ResolvedTheme, ShapeBlock } from "model/types";

interface Replaced {
  readonly was: Color;
  readonly now: Color;
}

/** Of the slide. What is larger has its colour for itself. */
const LARGEST_KEY = 0.15;

/** `after`: as they are in the new style. */
export const replacedSeries = (
  before: readonly ResolvedBlock[],
  after: readonly ResolvedBlock[],
): readonly Replaced[] =>
  before.flatMap((chart, place) => {
    const next = after[place];
    if (chart.type !== "chart" || next?.type !== "chart") return [];
    return (chart.colors ?? []).flatMap((was, series) => {
      const now = next.colors?.[series];
      return now && !isEqual(was, now) ? { was, now } : [];
    });
  });

export const isKeyOf =
  ({ frame, fillColor }: ShapeBlock) =>
  ({ was }: Replaced): boolean =>
    Math.max(rectWidth(frame), rectHeight(frame)) < LARGEST_KEY && isEqual(was, fillColor);

/** With words that can be read on its new colour. */
export function refilled(
  block: ShapeBlock,
  fillColor: Color,
  [before, after]: readonly [ResolvedTheme, ResolvedTheme],
): ResolvedBlock {
  const was = { ...styledIn(before, block), ground: block.fillColor };
  return recolored({ ...block, fillColor }, was, { ...styledIn(after, block), ground: fillColor }, lostOn);
}
