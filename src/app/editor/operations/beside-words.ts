// A text's frame is often far wider than its words, and what stands beside these is above or below the rest of the frame.
import type { Standing } from "app/editor/operations/columns";
import type { SlideChild } from "app/editor/operations/edit";
import { wordLines } from "app/slides/block/dom";
import { topBelow } from "app/text/styles/drawings";
import { maxY, minX, REFERENCE_WIDTH } from "lib/geometry";
import type { EdgeRect, ResolvedTheme } from "model/types";

/** A column of less than that would hardly hold a word. */
export const LEAST_WIDTH = 0.15;

/** Between words and what stands beside them. */
export const COLUMN_GAP = 40 / REFERENCE_WIDTH;

/** Measuring takes long, and every step of a drag asks. */
const known = new WeakMap<ResolvedTheme, WeakMap<Standing, readonly EdgeRect[]>>();

function linesOf(text: Standing, theme: ResolvedTheme): readonly EdgeRect[] {
  if (text.type !== "text" || text.rotation) return [text.frame];
  const all = known.get(theme) ?? new WeakMap<Standing, readonly EdgeRect[]>();
  known.set(theme, all);
  const measured = all.get(text) ?? wordLines(text, theme);
  const lines = measured.length > 0 ? measured : [text.frame];
  all.set(text, lines);
  return lines;
}

export const endOfWords = (text: Standing, theme: ResolvedTheme): number =>
  Math.max(...linesOf(text, theme).map(({ xEnd }) => xEnd));

/** Where a thing begins below the words themselves. What only rises beside the last line begins lower. */
export function topBelowWords(thing: SlideChild, text: Standing, theme: ResolvedTheme): number {
  if (text.type !== "text" || (text.textAlign ?? "left") !== "left") return topBelow(thing, text.frame);
  const lines = linesOf(text, theme);
  const end = Math.max(...lines.map(maxY));
  return Math.min(...lines.map((line) => topBelow(thing, { ...text.frame, xEnd: line.xEnd }) + end - maxY(line)));
}

export type BesideWords = (thing: Pick<Standing, "frame">, text: Standing, theme: ResolvedTheme) => boolean;

export const isBesideWords: BesideWords = (thing, text, theme) => {
  const start = minX(thing.frame);
  return start - minX(text.frame) >= LEAST_WIDTH && start >= endOfWords(text, theme);
};
