// Which texts stand above each other, and how near they belong.
import { maxX, maxY, minX, minY, REFERENCE_HEIGHT } from "lib/geometry";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { ResolvedTheme, TextBlock } from "model/types";

/** Texts belong together when less than so many lines lie between them. */
const GAP_LINES = 1.1;

/** The height of a letter, of which a line has somewhat more. */
export function fontHeight(block: TextBlock, theme: ResolvedTheme): number {
  const fontSize = block.fontSize ?? theme.styles[block.textStyle]?.fontSize ?? 1;
  return (fontSize * BASE_FONT_SIZE) / REFERENCE_HEIGHT;
}

/** It is reckoned from both, and rather from the smaller one: a small line far below a large title stands by itself. */
export function stackGap(a: TextBlock, b: TextBlock, theme: ResolvedTheme): number {
  const [height, other] = [fontHeight(a, theme), fontHeight(b, theme)];
  return (GAP_LINES * 2 * height * other) / (height + other);
}

const holdsRowsOf = (a: TextBlock, b: TextBlock) => minY(a.frame) <= minY(b.frame) && maxY(a.frame) >= maxY(b.frame);
const sharesColumns = (a: TextBlock, b: TextBlock) => minX(a.frame) < maxX(b.frame) && maxX(a.frame) > minX(b.frame);

export const isBeside = (a: TextBlock, b: TextBlock): boolean =>
  !sharesColumns(a, b) && minY(a.frame) < maxY(b.frame) && maxY(a.frame) > minY(b.frame);

/** One above the other, so that one may push the other. */
export const isInColumn = (a: TextBlock, b: TextBlock): boolean =>
  sharesColumns(a, b) && !holdsRowsOf(a, b) && !holdsRowsOf(b, a);
