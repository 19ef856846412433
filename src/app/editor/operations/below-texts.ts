// A headline that needs another line would lie on the chart below it, or behind the table. These make way at their upper
// edge, and take their place again once the line is gone.
import { isBesideWords } from "app/editor/operations/beside-words";
import { sharesColumns } from "app/editor/operations/columns";
import { fitToContent } from "app/editor/operations/dom";
import type { SlideChild } from "app/editor/operations/edit";
import { isSame, TINY } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { isText } from "app/editor/operations/text";
import { isEqual } from "lib/equal";
import { minY, rectHeight } from "lib/geometry";
import { isLocked } from "model/block/core";
import { relayout } from "model/chart/core";
import type { BlockId, ChartBlock, EdgeRect, ResolvedSlide, TableBlock, TextBlock } from "model/types";

type Yielding = ChartBlock | TableBlock;

/** Of its height. Rather a few words on a chart than one that nobody can read. */
const LEAST_SHARE = 0.6;
/** Of the slide. */
const [FOOT, EDGE] = [0.97, 0.985];
/** Large letters hang out of their lines. */
const GAP = 0.025;

const isYielding = (child: SlideChild): child is Yielding =>
  child.kind === "block" &&
  (child.type === "chart" || child.type === "table") &&
  !child.rotation &&
  !isLocked(child) &&
  child.frame.yStart < child.frame.yEnd;

interface Lowered {
  readonly own: Yielding;
  readonly frames: readonly EdgeRect[];
}

/** As last left here. What somebody has placed or sized since has the place that it was given. */
const known = new Map<BlockId, Lowered>();

/** As it is by itself, while no text needs its room. */
export function inOwnRoom<Child extends SlideChild>(child: Child): Child {
  const { own, frames = [] } = known.get(child.id) ?? {};
  if (!own) return child;
  if (frames.some((frame) => isEqual(frame, child.frame))) {
    const isWhole = own.type === "table" && "cells" in child && own.cells.length === child.cells.length;
    return { ...child, frame: own.frame, ...(isWhole && { sizes: own.sizes }) };
  }
  // What was written in it since has changed only its height.
  const { xStart, yStart } = child.frame;
  const isLeft = frames.some((frame) => isSame(frame.xStart, xStart) && isSame(frame.yStart, yStart));
  return isLeft ? moved(child, [0, own.frame.yStart - yStart]) : child;
}

/** A colleague's headline has lowered some in their window. They are to come back also when it is made shorter here. */
export function rememberLowered(before: ResolvedSlide, after: ResolvedSlide): void {
  const now = <Child extends SlideChild>({ id }: Child) => after.children.find((child) => child.id === id) as Child;
  const grown = before.children.filter(isText).filter((text) => text.frame.yEnd + TINY < (now(text)?.frame.yEnd ?? 0));
  for (const was of before.children.filter(isYielding)) {
    const frame = now(was)?.frame;
    const isAbove = (text: TextBlock) => text.frame.yEnd < was.frame.yStart + TINY && sharesColumns(text, was);
    if (!frame || frame.yStart < was.frame.yStart + TINY || !grown.some(isAbove)) continue;
    const own = inOwnRoom(was);
    const frames = own === was ? [] : (known.get(was.id)?.frames ?? []);
    known.set(was.id, { own, frames: [...frames, frame] });
  }
}

/** How far down it may go: to what stands below it, or to the slide's foot. */
function footBelow(own: Yielding, { children }: ResolvedSlide): number {
  const { yStart, yEnd } = own.frame;
  const middle = (yStart + yEnd) / 2;
  const below = children
    .filter((child) => child.id !== own.id && sharesColumns(child, own))
    .map(({ frame }) => minY(frame));
  return Math.max(yEnd, Math.min(FOOT, ...below.filter((top) => top > middle).map((top) => top - GAP)));
}

/** Whole if there is room below it, and otherwise a little lower. */
function lowered(own: Yielding, top: number, slide: ResolvedSlide): Yielding {
  const { frame } = own;
  const height = rectHeight(frame);
  const foot = footBelow(own, slide);
  const yStart = Math.min(top, foot - height * LEAST_SHARE);
  const placed = { ...own, frame: { ...frame, yStart, yEnd: Math.min(yStart + height, foot) } };
  if (placed.type === "chart") return relayout(placed);
  const fitted = fitToContent(placed, slide.theme);
  // Rather on a footer than on a headline.
  return moved(fitted, [0, Math.min(0, Math.max(foot, EDGE) - fitted.frame.yEnd)]);
}

/**
 * `placed`: what was `changed`, and what has made way for it already. A text that was moved by hand is meant to lie where
 * it was put.
 */
export function withWayBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  placed: readonly SlideChild[],
): readonly SlideChild[] {
  const now = <Child extends SlideChild>(child: Child) => (placed.find(({ id }) => id === child.id) as Child) ?? child;
  const hasGrown = (text: TextBlock) =>
    now(text) !== text &&
    (!changed.includes(now(text)) || !isSame(rectHeight(now(text).frame), rectHeight(text.frame)));
  const texts = slide.children.filter(isText);

  const yielding = slide.children.filter(isYielding).flatMap((child) => {
    const above = texts.filter((text) => text.frame.yEnd < child.frame.yStart + TINY && sharesColumns(text, child));
    const back = inOwnRoom(child);
    const isReleased = back !== child && isSame(now(child).frame.yStart, back.frame.yStart);
    if (!isReleased && !above.some(hasGrown)) return [];
    const own = inOwnRoom(now(child));
    const ends = above
      .map(now)
      .filter((text) => text.frame.yEnd > own.frame.yStart + TINY && !isBesideWords(own, text, slide.theme))
      .map(({ frame }) => frame.yEnd + GAP);
    if (ends.length === 0) return own === child ? [] : own;
    const lower = lowered(own, Math.max(...ends), slide);
    const before = known.get(own.id);
    const frames = before && isEqual(before.own.frame, own.frame) ? before.frames : [];
    known.set(own.id, { own, frames: [...frames, lower.frame] });
    return lower;
  });
  return [...placed.filter(({ id }) => !yielding.some((child) => child.id === id)), ...yielding];
}
