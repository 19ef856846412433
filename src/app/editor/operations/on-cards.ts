// Longer words, or the wider letters of another style, would end below the card that they lie on. They go up then, with the
// texts that stand at them, as far as there is room on the card.
import { type Now, nowIn } from "app/editor/operations/body-below";
import { sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { isAlike, isSame, TINY } from "app/editor/operations/making-way";
import { stackOn, wayUp } from "app/editor/operations/off-foot";
import { moved } from "app/editor/operations/placing";
import { holdsMost, normalizedArea } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { ResolvedSlide, ShapeBlock, TextBlock } from "model/types";

/** Of the slide. */
const MARGIN = 0.02;

const isCard = (child: SlideChild): child is ShapeBlock =>
  child.kind === "block" && child.type === "shape" && !child.rotation;

interface Contents {
  /** That may go up. */
  readonly texts: readonly TextBlock[];
  readonly all: readonly SlideChild[];
}

function contentsOf(card: ShapeBlock, { children }: ResolvedSlide): Contents {
  const all = children.filter(
    ({ id, frame }) =>
      id !== card.id && normalizedArea(frame) < normalizedArea(card.frame) && holdsMost(card.frame, frame),
  );
  return { all, texts: all.filter(isText).filter((text) => !text.rotation && !isLocked(text)) };
}

const others = (contents: Contents, stack: readonly TextBlock[]) =>
  contents.all.filter((one) => !stack.some(({ id }) => id === one.id));

/** Whether nothing but icons or pictures lies on the card with the texts, and above them. */
function isBelowPictures(stack: readonly TextBlock[], contents: Contents): boolean {
  const top = Math.min(...stack.map(({ frame }) => frame.yStart));
  const inColumns = others(contents, stack).filter((one) => stack.some((text) => sharesColumns(one, text)));
  return inColumns.length > 0 && inColumns.every((one) => !isText(one) && one.frame.yEnd < top + TINY);
}

interface Stack {
  readonly texts: readonly TextBlock[];
  /** How far up they may go. */
  readonly room: number;
}

/** The texts, with those on the card that stand at them. */
function stackAt(
  texts: readonly TextBlock[],
  card: ShapeBlock,
  contents: Contents,
  now: Now,
  mayRise: typeof isBelowPictures,
): Stack {
  const stack = stackOn(texts, contents.texts.map(now));
  const limits = { top: card.frame.yStart + MARGIN, foot: Number.NEGATIVE_INFINITY, margin: MARGIN };
  const room = mayRise(stack, contents) ? wayUp(stack, others(contents, stack).map(now), limits) : 0;
  return { texts: stack, room: Math.max(0, room) };
}

const topOf = ({ texts }: Stack) => Math.min(...texts.map(({ frame }) => frame.yStart));

const isInRow = (a: ShapeBlock, b: ShapeBlock) =>
  a !== b && isSame(a.frame.yStart, b.frame.yStart) && isSame(a.frame.yEnd, b.frame.yEnd);

/** What stands alike on the next cards goes up as far: headings that are on a line stay there. */
function raisedOn(
  card: ShapeBlock,
  slide: ResolvedSlide,
  placed: readonly SlideChild[],
  mayRise: typeof isBelowPictures,
): readonly SlideChild[] {
  const now = nowIn(placed);
  const { yEnd } = card.frame;
  const foot = yEnd - MARGIN;
  const contents = contentsOf(card, slide);
  const isLow = (text: TextBlock) =>
    text.frame.yEnd < yEnd && now(text).frame.yEnd > Math.max(foot, text.frame.yEnd) + TINY;
  const low = contents.texts.filter(isLow).map(now);
  if (low.length === 0) return placed;

  const own = stackAt(low, card, contents, now, mayRise);
  const way = Math.min(own.room, Math.max(...own.texts.map(({ frame }) => frame.yEnd)) - foot);
  if (way <= 0) return placed;
  const stackBeside = (other: ShapeBlock) => {
    const contents = contentsOf(other, slide);
    const alike = contents.texts.map(now).filter((text) => low.some((one) => isAlike(one, text)));
    return stackAt(alike, other, contents, now, mayRise);
  };
  const row = slide.children
    .filter(isCard)
    .filter((other) => isInRow(other, card))
    .map(stackBeside)
    .filter((stack) => stack.room > 0 && isSame(topOf(stack), topOf(own)));
  const raised = [own, ...row].flatMap(({ texts, room }) =>
    texts.map((text) => moved(text, [0, -Math.min(way, room)])),
  );
  return [...placed.filter(({ id }) => !raised.some((text) => text.id === id)), ...raised];
}

export const raisedOnCards = (
  slide: ResolvedSlide,
  placed: readonly SlideChild[],
  mayRise: typeof isBelowPictures = () => true,
): readonly SlideChild[] =>
  slide.children.filter(isCard).reduce((all, card) => raisedOn(card, slide, all, mayRise), placed);

/** What is written reaches up to the icon of its card, and not into other words. */
export const raisedToPictures = (slide: ResolvedSlide, placed: readonly SlideChild[]): readonly SlideChild[] =>
  raisedOnCards(slide, placed, isBelowPictures);

/** Those that may reach up there. */
export const textsBelowPictures = (slide: ResolvedSlide): readonly TextBlock[] =>
  slide.children
    .filter(isCard)
    .map((card) => contentsOf(card, slide))
    .flatMap((contents) => (isBelowPictures(contents.texts, contents) ? contents.texts : []));

/** How far up that may be. */
export function roomBelowPictures(text: TextBlock, slide: ResolvedSlide): number {
  const ways = slide.children.filter(isCard).map((card) => {
    const contents = contentsOf(card, slide);
    const isThere = contents.texts.some(({ id }) => id === text.id);
    return isThere ? stackAt([text], card, contents, (one) => one, isBelowPictures).room : 0;
  });
  return Math.max(0, ...ways);
}
