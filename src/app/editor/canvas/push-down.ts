import { isBlock } from "app/editor/operations/edit";
import { maxX, maxY, minX, minY, move, REFERENCE_HEIGHT } from "lib/geometry";
import { clamp } from "lib/number";
import { isLocked } from "model/block/core";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { BlockId, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** Texts belong together when less than so many lines of the changed one lie between them. */
const GAP_LINES = 1.5;

const holdsRowsOf = (a: TextBlock, b: TextBlock) => minY(a.frame) <= minY(b.frame) && maxY(a.frame) >= maxY(b.frame);
const sharesColumns = (a: TextBlock, b: TextBlock) => minX(a.frame) < maxX(b.frame) && maxX(a.frame) > minX(b.frame);

/** The height of a letter, of which a line has somewhat more. */
export function fontHeight(block: TextBlock, theme: ResolvedTheme): number {
  const fontSize = block.fontSize ?? theme.styles[block.textStyle]?.fontSize ?? 1;
  return (fontSize * BASE_FONT_SIZE) / REFERENCE_HEIGHT;
}

/** The texts above and below that follow each other without a gap, the block among them. */
function stackOf(
  block: TextBlock,
  { children, theme }: Pick<ResolvedSlide, "children" | "theme">,
): readonly TextBlock[] {
  const gap = GAP_LINES * fontHeight(block, theme);
  const others = children
    .filter(isBlock)
    .filter((other) => other.type === "text")
    .filter((other) => other.id !== block.id && !isLocked(other) && sharesColumns(block, other))
    .filter((other) => !holdsRowsOf(block, other) && !holdsRowsOf(other, block));
  let stack: TextBlock[] = [];
  for (const text of [block, ...others].sort((a, b) => minY(a.frame) - minY(b.frame))) {
    const previous = stack.at(-1);
    if (previous && minY(text.frame) - maxY(previous.frame) >= gap) {
      if (stack.includes(block)) break;
      stack = [];
    }
    stack.push(text);
  }
  return stack;
}

const within = (value: number, one: number, other: number) => clamp(value, Math.min(one, other), Math.max(one, other));

/** How the texts lay when somebody began to write in one of them. */
export type TextsAtStart = ReadonlyMap<BlockId, TextBlock>;

/** The texts stacked with one whose height has changed, moved along with its edges. */
export function pushDown(
  slide: Pick<ResolvedSlide, "children" | "theme">,
  before: TextBlock,
  after: TextBlock,
  start: TextsAtStart = new Map(),
): readonly TextBlock[] {
  const [above, below] = [minY(after.frame) - minY(before.frame), maxY(after.frame) - maxY(before.frame)];
  // The frame of a turned text says nothing of what lies under it on the screen.
  if (Math.abs(above - below) < 1e-6 || before.rotation || !slide.children.some(({ id }) => id === before.id))
    return [];
  const written = start.get(before.id);
  return stackOf(before, slide).flatMap((text) => {
    const isAbove = minY(text.frame) < minY(before.frame);
    const [edge, way] = isAbove ? [minY, above] : [maxY, below];
    const first = start.get(text.id);
    // Lines that found room above a far text pushed nothing, and pull nothing along when they are deleted.
    const pushed = first ? minY(text.frame) - minY(first.frame) : 0;
    const most = written ? edge(after.frame) - edge(written.frame) : 0;
    const by = first && written ? within(within(pushed + way, 0, most) - pushed, 0, way) : way;
    return text === before || Math.abs(by) < 1e-6 ? [] : { ...text, frame: move(text.frame, [0, by]) };
  });
}
