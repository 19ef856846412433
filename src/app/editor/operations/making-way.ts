// Texts make way for one that takes more room: those close to it as one stack, a far one as soon as it is reached.
import { stackGap, textsInColumn } from "app/editor/canvas/push-down";
import { center, maxY, minY, rectHeight } from "lib/geometry";
import type { BlockId, EdgeRect, ResolvedTheme, TextBlock } from "model/types";

/** Where a footer begins. It stands at the same place on every slide. */
const FOOTER_TOP = 0.9;
/** Of the distance at which texts are a stack: what is kept free before a far one. */
const LEAST_GAP = 1 / 3;
const TINY = 1e-6;

const isBelow = (text: TextBlock, other: TextBlock) => minY(text.frame) >= minY(other.frame);

/** Where the text begins and ends, seen from the one that changes. */
const sides = {
  above: ({ frame }: TextBlock) => [-maxY(frame), -minY(frame)] as const,
  below: ({ frame }: TextBlock) => [minY(frame), maxY(frame)] as const,
};

type Ways = ReadonlyMap<BlockId, number>;

/** How far the texts go down or up when `after` takes the place of `before`. */
function ways(before: TextBlock, after: TextBlock, texts: readonly TextBlock[], theme: ResolvedTheme): Ways {
  const found = new Map<BlockId, number>();
  // The frame of a turned text says nothing of what lies under it on the screen.
  if (before.rotation || Math.abs(rectHeight(after.frame) - rectHeight(before.frame)) < TINY) return found;
  const column = textsInColumn(before, texts).filter(({ frame }) => minY(frame) < FOOTER_TOP);
  const gap = stackGap(before, theme);
  for (const side of ["above", "below"] as const) {
    const spanOf = sides[side];
    const others = column.filter((text) => isBelow(text, before) === (side === "below"));
    let [, edge] = spanOf(before);
    let push = spanOf(after)[1] - edge;
    for (const text of others.sort((a, b) => spanOf(a)[0] - spanOf(b)[0])) {
      const [near, far] = spanOf(text);
      if (near - edge >= gap) push = Math.max(0, push - (near - edge - gap * LEAST_GAP));
      if (Math.abs(push) < TINY) break;
      found.set(text.id, side === "below" ? push : -push);
      edge = Math.max(edge, far);
    }
  }
  return found;
}

/** How the texts lay when somebody began to write in one of them. */
export interface TextsAtStart {
  readonly written: TextBlock;
  /** None around one that was just added, and has yet to be put somewhere. */
  readonly texts: readonly TextBlock[];
}

const isSame = (a: number, b: number) => Math.abs(a - b) < TINY;

/** Growing keeps an edge or the centre where it was. */
export function isInPlace({ frame: a }: TextBlock, { frame: b }: TextBlock): boolean {
  const [[x, y], [otherX, otherY]] = [center(a), center(b)];
  return (
    (isSame(a.xStart, b.xStart) || isSame(a.xEnd, b.xEnd) || isSame(x, otherX)) &&
    (isSame(a.yStart, b.yStart) || isSame(a.yEnd, b.yEnd) || isSame(y, otherY))
  );
}

const moveBy = (frame: EdgeRect, by: number): EdgeRect => ({
  ...frame,
  yStart: frame.yStart + by,
  yEnd: frame.yEnd + by,
});

/**
 * The texts that make way when `after` takes the place of `before`. While somebody writes, that is told from how it all
 * lay at the start, so that deleted lines leave the others where they were before them.
 */
export function makeWay(
  before: TextBlock,
  after: TextBlock,
  texts: readonly TextBlock[],
  theme: ResolvedTheme,
  start: TextsAtStart = { written: before, texts },
): readonly TextBlock[] {
  const lying = start.texts.filter(({ id }) => texts.some((text) => text.id === id));
  const [earlier, later] = [before, after].map((text) => ways(start.written, text, lying, theme));
  return texts.flatMap((text) => {
    const by = (later?.get(text.id) ?? 0) - (earlier?.get(text.id) ?? 0);
    return Math.abs(by) < TINY ? [] : { ...text, frame: moveBy(text.frame, by) };
  });
}
