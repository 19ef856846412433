// Which texts stand above each other, and how near they belong.

import { isText, type SlideChild } from "app/editor/operations/edit";
import { maxX, maxY, minX, minY, REFERENCE_HEIGHT } from "lib/geometry";
import { isLocked } from "model/block/core";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { ResolvedTheme, TableBlock, TextBlock, VerticalAlign } from "model/types";

/** What pushes the texts around it. A table makes way for nobody itself. */
export type Standing = TextBlock | TableBlock;

export const isStanding = (child: SlideChild): child is Standing =>
  isText(child) || (child.kind === "block" && child.type === "table");

export const makesWay = (block: Standing): block is TextBlock => block.type === "text" && !isLocked(block);

/** The edge that it keeps while it grows, or the centre. */
export const keptEdge = (block: Standing): VerticalAlign => (block.type === "text" && block.verticalAlign) || "top";

/** Texts belong together when less than so many lines lie between them. */
const GAP_LINES = 1.1;

/** The height of a letter, of which a line has somewhat more. */
export function fontHeight(block: Standing, theme: ResolvedTheme): number {
  // What stands at a table stands there as at a sentence.
  const style = block.type === "table" ? theme.styles.paragraph : theme.styles[block.textStyle];
  const fontSize = (block.type === "text" ? block.fontSize : undefined) ?? style?.fontSize ?? 1;
  return (fontSize * BASE_FONT_SIZE) / REFERENCE_HEIGHT;
}

/** Of the slide. */
const LARGE = 0.05;
/** Of their height. */
const HANGING = 0.12;

/** Where its words end: large letters hang out of their lines. */
export function wordsEnd(block: Standing, theme: ResolvedTheme): number {
  const height = fontHeight(block, theme);
  return maxY(block.frame) + (height > LARGE ? HANGING * height : 0);
}

/** It is reckoned from both, and rather from the smaller one: a small line far below a large title stands by itself. */
export function stackGap(a: Standing, b: Standing, theme: ResolvedTheme): number {
  const [height, other] = [fontHeight(a, theme), fontHeight(b, theme)];
  return (GAP_LINES * 2 * height * other) / (height + other);
}

const holdsRowsOf = (a: Standing, b: Standing) => minY(a.frame) <= minY(b.frame) && maxY(a.frame) >= maxY(b.frame);

export const sharesColumns = (a: Pick<Standing, "frame">, b: Pick<Standing, "frame">): boolean =>
  minX(a.frame) < maxX(b.frame) && maxX(a.frame) > minX(b.frame);

export const sharesRows = (a: Pick<Standing, "frame">, b: Pick<Standing, "frame">): boolean =>
  minY(a.frame) < maxY(b.frame) && maxY(a.frame) > minY(b.frame);

export const isBeside = (a: Standing, b: Standing): boolean => !sharesColumns(a, b) && sharesRows(a, b);

/** One above the other, so that one may push the other. */
export const isInColumn = (a: Standing, b: Standing): boolean =>
  sharesColumns(a, b) && !holdsRowsOf(a, b) && !holdsRowsOf(b, a);
