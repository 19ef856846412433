// What goes down together for a headline closes up where there is little room: what is empty around words and pictures
// gets lower, and these keep their height.
import type { Body, Now, Push, Unit } from "app/editor/operations/body-below";
import { blocksIn, type SlideChild } from "app/editor/operations/edit";
import { isSame, TINY } from "app/editor/operations/making-way";
import { hasMadeWay, inOwnRoom } from "app/editor/operations/own-room";
import { boundsOf } from "app/editor/operations/placing";
import { shapeTextHeight } from "app/slides/block/dom";
import { maxY, minY, move, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectsBounds, rectWidth } from "lib/geometry";
import { isVectorImage } from "lib/media";
import { sum } from "lib/number";
import { isFixedAspectSource } from "model/block/image";
import { isBlankHtml } from "model/rich-html";
import type { EdgeRect, ImageBlock, ResolvedTheme, ShapeBlock } from "model/types";

/** How far down things may go, of the slide as is the gap. Over a footer only goes what couldn't be read otherwise. */
export const [FOOT, EDGE] = [0.97, 0.985];
const GAP = 0.02;
/** Of the slide. Words may begin that much higher than the picture beside them. */
const LEVEL = 0.005;
/** Of what is empty. */
const LEAST_SHARE = 0.35;
/** Of the height that a wide picture has above and below its middle. */
const MARGINS_SHARE = 0.5;
/** Its width, in heights. */
const WIDE = 1.1;
/** What reaches over the slide's edge may go farther, while so much of it is seen. */
const SEEN_SHARE = 0.6;

export interface Placing extends Unit {
  /** By itself, with what has been written since. */
  readonly own: EdgeRect;
  /** Around what lies on it, by itself. */
  readonly inner: EdgeRect | undefined;
}

/** Where a height goes. */
export type HeightOf = (y: number) => number;

const isPlain = (child: SlideChild): child is ShapeBlock =>
  child.kind === "block" && child.type === "shape" && child.shapeType === "rectangle" && !child.rotation;

const isCardWithWords = (child: SlideChild, { inner }: Placing): child is ShapeBlock =>
  isPlain(child) && (inner !== undefined || !isBlankHtml(child.body));

/** A wide one may lose a little above and below. Faces, icons and logos may not. */
const isWidePicture = (child: SlideChild): child is ImageBlock =>
  child.kind === "block" &&
  child.type === "image" &&
  !child.rotation &&
  !isVectorImage(child.url) &&
  !isFixedAspectSource(child.url) &&
  rectWidth(child.frame) * REFERENCE_WIDTH > WIDE * rectHeight(child.frame) * REFERENCE_HEIGHT;

/** Bars and other pictures keep their size. */
export const isGiving = (child: SlideChild, placing: Placing): boolean =>
  isCardWithWords(child, placing) || isWidePicture(child);

/** How far up what lies on the card goes when this is by itself. */
function wayBack({ child, contents }: Unit): number {
  const lowered = blocksIn(contents).find(hasMadeWay) ?? child;
  return minY(inOwnRoom(lowered).frame) - minY(lowered.frame);
}

export function placingOf(unit: Unit, now: Now): Placing {
  const { child, contents } = unit;
  const alone = inOwnRoom(child).frame;
  const { frame } = now(child);
  const keepsHeight = (isPlain(child) || isWidePicture(child)) && isSame(rectHeight(frame), rectHeight(child.frame));
  return {
    ...unit,
    own: keepsHeight
      ? move(alone, [0, minY(frame) - minY(child.frame)])
      : move(frame, [0, minY(alone) - minY(child.frame)]),
    inner: contents.length > 0 ? move(boundsOf(contents.map(now)), [0, wayBack(unit)]) : undefined,
  };
}

/** Around the words that are written in the card itself. */
function wordsIn(card: ShapeBlock, own: EdgeRect, theme: ResolvedTheme): EdgeRect | undefined {
  if (isBlankHtml(card.body)) return undefined;
  const isFilled = (card.textFit ?? 1) < 1;
  const margin = isFilled ? 0 : Math.max(0, rectHeight(own) - shapeTextHeight(card, theme)) / 2;
  return { ...own, yStart: own.yStart + margin, yEnd: own.yEnd - margin };
}

/** Around its words and pictures. */
function solidOf(placing: Placing, theme: ResolvedTheme, cutsPictures: boolean): EdgeRect {
  const { child, own, inner } = placing;
  if (cutsPictures && isWidePicture(child)) {
    const margin = (MARGINS_SHARE * rectHeight(own)) / 2;
    const middle = { ...own, yStart: own.yStart + margin, yEnd: own.yEnd - margin };
    return rectsBounds(inner ? [inner, middle] : [middle]) ?? own;
  }
  if (!isCardWithWords(child, placing)) return own;
  return rectsBounds([inner, wordsIn(child, own, theme)].filter((rect) => rect !== undefined)) ?? own;
}

/** How far down it is filled. */
function endOf(placing: Placing): number {
  const { child, own, inner } = placing;
  const isCut = maxY(own) > EDGE && !isCardWithWords(child, placing);
  return isCut ? Math.min(EDGE, inner?.yEnd ?? minY(own) + SEEN_SHARE * rectHeight(own)) : maxY(own);
}

/** How much of the slide lies above a height from the top on: what is solid, and what is empty. */
export function measured(
  top: number,
  solids: readonly EdgeRect[],
): (y: number) => readonly [solid: number, empty: number] {
  const merged: { start: number; end: number }[] = [];
  for (const solid of solids.toSorted((a, b) => minY(a) - minY(b))) {
    const last = merged.at(-1);
    if (last && minY(solid) < last.end + TINY) last.end = Math.max(last.end, maxY(solid));
    else merged.push({ start: Math.max(top, minY(solid)), end: maxY(solid) });
  }
  return (y) => {
    const ways = merged.map(({ start, end }) => Math.max(0, Math.min(y, end) - start));
    const solid = ways.reduce((sum, way) => sum + way, 0);
    return [solid, y - top - solid];
  };
}

/** Down, and closer together where there is no room for all. */
export function heightsIn(
  body: Body,
  placings: readonly Placing[],
  theme: ResolvedTheme,
  cutsPictures = false,
): HeightOf {
  const { top, foot } = body;
  const bottom = Math.max(...placings.map(endOf));
  const wayOf = ({ reach, gap }: Push) => Math.max(0, reach + gap);
  const pushes = [body, ...body.pushes];
  const reach = sum(pushes.map((push) => push.reach));
  const wanted = sum(pushes.map(wayOf));
  const pushedAt = (y: number) => sum(pushes.filter(({ top }) => top < y + LEVEL).map(wayOf));
  const lowest = Math.max(bottom, Math.min(foot - GAP, FOOT));
  if (bottom + wanted < lowest + TINY) return (y) => y + pushedAt(y);

  const partsAbove = measured(
    top,
    placings.map((placing) => solidOf(placing, theme, cutsPictures)),
  );
  const [solid, empty] = partsAbove(bottom);
  const roomTo = (end: number) => end - top - solid - LEAST_SHARE * empty;
  // Rather on a footer than on a headline.
  const way = Math.max(0, Math.min(wanted, Math.max(roomTo(lowest), Math.min(reach, roomTo(Math.max(bottom, EDGE))))));
  if (way < wanted - TINY && !cutsPictures && placings.some(({ child }) => isWidePicture(child)))
    return heightsIn(body, placings, theme, true);
  const share = empty > TINY ? Math.min(1, LEAST_SHARE + Math.max(0, roomTo(lowest) - way) / empty) : 1;
  return (y) => {
    const [solidAbove, emptyAbove] = partsAbove(y);
    return top + (wanted > 0 ? (way * pushedAt(y)) / wanted : 0) + solidAbove + emptyAbove * share;
  };
}
