import { isBlock } from "app/editor/operations/edit";
import { maxX, maxY, minX, minY, move, REFERENCE_HEIGHT } from "lib/geometry";
import { isLocked } from "model/block/core";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** Texts belong together when less than so many lines lie between them. */
const GAP_LINES = 1.5;

/** The height of a letter, of which a line has somewhat more. */
export function fontHeight(block: TextBlock, theme: ResolvedTheme): number {
  const fontSize = block.fontSize ?? theme.styles[block.textStyle]?.fontSize ?? 1;
  return (fontSize * BASE_FONT_SIZE) / REFERENCE_HEIGHT;
}

/**
 * From less than this on, one text pushes the other. It is reckoned from both, and rather from the smaller one: a small
 * line far below a large title stands by itself.
 */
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

/** The texts above and below that follow each other without a gap, the block among them. */
function stackOf(
  block: TextBlock,
  { children, theme }: Pick<ResolvedSlide, "children" | "theme">,
): readonly TextBlock[] {
  const texts = children.filter(isBlock).filter((child) => child.type === "text");
  const column = texts.filter((text) => text.id !== block.id && !isLocked(text) && isInColumn(block, text));
  let stack: TextBlock[] = [];
  for (const text of [block, ...column].sort((a, b) => minY(a.frame) - minY(b.frame))) {
    const previous = stack.at(-1);
    if (previous && minY(text.frame) - maxY(previous.frame) >= stackGap(previous, text, theme)) {
      if (stack.includes(block)) break;
      stack = [];
    }
    stack.push(text);
  }
  return stack;
}

/** The texts stacked with one whose height has changed, moved along with its edges. */
export function pushDown(
  slide: Pick<ResolvedSlide, "children" | "theme">,
  before: TextBlock,
  after: TextBlock,
): readonly TextBlock[] {
  const [above, below] = [minY(after.frame) - minY(before.frame), maxY(after.frame) - maxY(before.frame)];
  // The frame of a turned text says nothing of what lies under it on the screen.
  if (Math.abs(above - below) < 1e-6 || before.rotation || !slide.children.some(({ id }) => id === before.id))
    return [];
  return stackOf(before, slide).flatMap((text) => {
    const way = minY(text.frame) < minY(before.frame) ? above : below;
    return text === before || Math.abs(way) < 1e-6 ? [] : { ...text, frame: move(text.frame, [0, way]) };
  });
}
