import { maxX, maxY, minX, minY, rectsBounds, rotatedBounds } from "lib/geometry";
import { clamp } from "lib/number";
import type { ResolvedBlock, ResolvedGroup } from "model/types";

interface Size {
  readonly width: number;
  readonly height: number;
}

/** Screen px. */
export interface Viewport {
  /** Of the editor; the slide lies in its centre. */
  readonly area: Size;
  readonly slide: Size;
  /** Of the bar, as last measured. */
  readonly editor: Size;
}

/** Of the bar's top-left corner, from the slide's. */
export interface Place {
  readonly x: number;
  readonly y: number;
}

type Selected = readonly (ResolvedBlock | ResolvedGroup)[];

/** To the edges of the area. */
export const MARGIN = 8;
const UNDER_SLIDE = 12;

/** A table has the handles that select and delete its columns above it; any other single thing its rotater and swap handle below. */
function gapsOf([first, ...others]: Selected): { readonly above: number; readonly below: number } {
  if (others.length > 0) return { above: 16, below: 16 };
  return first?.kind === "block" && first.type === "table" ? { above: 56, below: 16 } : { above: 16, below: 64 };
}

/** Above the selection, else below it, else inside. */
export function inlineEditorPosition(target: Selected | "slide", { area, slide, editor }: Viewport): Place {
  const [left, top] = [(slide.width - area.width) / 2, (slide.height - area.height) / 2];
  const [right, bottom] = [left + area.width, top + area.height];
  const [highest, lowest] = [top + MARGIN, bottom - MARGIN - editor.height];
  const centredOn = (x: number) =>
    Math.round(Math.max(left + MARGIN, Math.min(x - editor.width / 2, right - MARGIN - editor.width)));

  const bounds = target === "slide" ? undefined : rectsBounds(target.map(rotatedBounds));
  if (target === "slide" || !bounds)
    return { x: centredOn(slide.width / 2), y: Math.round(Math.min(slide.height + UNDER_SLIDE, lowest)) };

  const across = (fraction: number) => clamp(fraction * slide.width, left, right);
  const down = (fraction: number) => clamp(fraction * slide.height, top, bottom);
  const gaps = gapsOf(target);
  const above = down(minY(bounds)) - gaps.above - editor.height;
  const below = down(maxY(bounds)) + gaps.below;
  const y = above >= highest ? above : below <= lowest ? below : down(minY(bounds)) + MARGIN;
  return { x: centredOn((across(minX(bounds)) + across(maxX(bounds))) / 2), y: Math.round(y) };
}
