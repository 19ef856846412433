// Where letters get larger or a headline longer, the lowest texts would leave the slide. They go up then, with all that
// stands at them, as far as there is room.
import { nowIn } from "app/editor/operations/body-below";
import { FOOT } from "app/editor/operations/closing-up";
import { isBeside, type Standing, sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { moved } from "app/editor/operations/placing";
import type { Room } from "app/editor/operations/text";
import { indexBy } from "lib/collections";
import { overlaps, rectHeight } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { ResolvedSlide, TextBlock } from "model/types";

/** Of the slide, as are the others. */
const TOP = 0.03;
/** What is farther from a text stands by itself. */
const NEAR = 0.06;
const FILLING = 0.9;

/** With the texts that stand at them, from the lowest one upwards. */
export function stackOn(low: readonly TextBlock[], texts: readonly TextBlock[]): readonly TextBlock[] {
  const stack = [...low];
  for (const text of texts.toSorted((a, b) => b.frame.yEnd - a.frame.yEnd)) {
    const isNear = stack.some((one) => sharesColumns(one, text) && one.frame.yStart - text.frame.yEnd < NEAR);
    if (isNear && !stack.includes(text)) stack.push(text);
  }
  return stack;
}

interface Limits {
  /** Where it may begin, and where it is to end. */
  readonly top: number;
  readonly foot: number;
  /** To what is above. */
  readonly margin: number;
}

/** How far up the texts go, as far as what stands above them leaves room. */
export function wayUp(
  stack: readonly TextBlock[],
  others: readonly SlideChild[],
  { top, foot, margin }: Limits,
): number {
  const start = Math.min(...stack.map(({ frame }) => frame.yStart));
  const above = others.filter((one) => one.frame.yStart < start && stack.some((text) => sharesColumns(one, text)));
  const room = start - Math.max(top, ...above.map(({ frame }) => frame.yEnd + margin));
  return Math.min(room, Math.max(...stack.map(({ frame }) => frame.yEnd)) - foot);
}

/** In a column that has closed up at its lower end, each text is as much closer to the next as the others. */
function evenlySpread(stack: readonly TextBlock[], resting: readonly Standing[], foot: number): readonly TextBlock[] {
  const rests = indexBy(resting, ({ id }) => id);
  const column = stack.toSorted((a, b) => a.frame.yStart - b.frame.yStart);
  const gaps = column.slice(1).map((text, index) => {
    const [above, rest] = [rests[column[index]?.id ?? ""], rests[text.id]];
    return above && rest ? Math.max(0, rest.frame.yStart - above.frame.yEnd) : 0;
  });
  const sum = (all: readonly number[]) => all.reduce((total, one) => total + one, 0);
  const [first] = column;
  const free = foot - (first?.frame.yStart ?? 0) - sum(column.map(({ frame }) => rectHeight(frame)));
  const share = Math.min(1, free / sum(gaps));
  const isColumn = column.every((text) => !column.some((other) => isBeside(text, other)));
  if (!first || !isColumn || !(share > 0)) return stack;
  let top = first.frame.yStart;
  return column.map((text, index) => {
    const placed = moved(text, [0, top - text.frame.yStart]);
    top += rectHeight(text.frame) + (gaps[index] ?? 0) * share;
    return placed;
  });
}

/** `staying`: what is written or moved just now is meant to be where it is. */
export function raisedOffFoot(
  slide: ResolvedSlide,
  { placed, resting = [] }: Room,
  staying: readonly SlideChild[] = [],
): readonly SlideChild[] {
  const now = nowIn(placed);
  const isFree = (text: TextBlock) => !text.rotation && !isLocked(text) && !staying.some(({ id }) => id === text.id);
  const before = slide.children.filter(isText).filter(isFree);
  const low = before.filter((text) => now(text).frame.yEnd > 1 && text.frame.yEnd <= 1).map(now);
  if (low.length === 0) return placed;
  const stack = stackOn(low, before.map(now));
  const isInStack = ({ id }: SlideChild) => stack.some((one) => one.id === id);
  const others = slide.children.filter(
    (child) => child.id !== slide.backgroundImage && rectHeight(child.frame) < FILLING && !isInStack(child),
  );
  const isOnSomething = before
    .filter(isInStack)
    .some(({ frame }) => others.some((other) => overlaps(other.frame, frame)));
  const way = wayUp(stack, others.map(now), { top: TOP, foot: FOOT, margin: TOP });
  if (isOnSomething || way <= 0) return placed;
  const foot = Math.max(...stack.map(({ frame }) => frame.yEnd));
  const raised = evenlySpread(
    stack.map((text) => moved(text, [0, -way])),
    resting,
    foot - way,
  );
  return [...placed.filter((child) => !isInStack(child)), ...raised];
}
