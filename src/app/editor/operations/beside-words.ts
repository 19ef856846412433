// A text's frame is often far wider than its words, and what stands beside these is above or below the rest of the frame.
import type { Standing } from "app/editor/operations/columns";
import type { SlideChild } from "app/editor/operations/edit";
import { wordLines } from "app/slides/block/dom";
import { topBelow } from "app/text/styles/drawings";
import { minX, REFERENCE_WIDTH } from "lib/geometry";
import type { ResolvedTheme } from "model/types";

/** A column of less than that would hardly hold a word. */
export const LEAST_WIDTH = 0.15;

/** Between words and what stands beside them. */
export const COLUMN_GAP = 40 / REFERENCE_WIDTH;

/** Measuring takes long, and every step of a drag asks. */
const known = new WeakMap<ResolvedTheme, WeakMap<Standing, number>>();

export function endOfWords(text: Standing, theme: ResolvedTheme): number {
  if (text.type !== "text" || text.rotation) return text.frame.xEnd;
  const ends = known.get(theme) ?? new WeakMap<Standing, number>();
  known.set(theme, ends);
  const lines = ends.has(text) ? [] : wordLines(text, theme);
  const end = ends.get(text) ?? (lines.length > 0 ? Math.max(...lines.map(({ xEnd }) => xEnd)) : text.frame.xEnd);
  ends.set(text, end);
  return end;
}

/** Where a thing begins below the words themselves. */
export function topBelowWords(thing: SlideChild, text: Standing, theme: ResolvedTheme): number {
  const isLeft = text.type === "text" && (text.textAlign ?? "left") === "left";
  return topBelow(thing, isLeft ? { ...text.frame, xEnd: endOfWords(text, theme) } : text.frame);
}

export type BesideWords = (thing: Pick<Standing, "frame">, text: Standing, theme: ResolvedTheme) => boolean;

export const isBesideWords: BesideWords = (thing, text, theme) => {
  const start = minX(thing.frame);
  return start - minX(text.frame) >= LEAST_WIDTH && start >= endOfWords(text, theme);
};
