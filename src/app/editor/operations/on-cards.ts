// Longer words, or the wider letters of another style, would end below the card that they lie on. They go up then, with the
// texts that stand at them, as far as there is room on the card.
import { nowIn } from "app/editor/operations/body-below";
import { sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { TINY } from "app/editor/operations/making-way";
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

function raisedOn(
  card: ShapeBlock,
  slide: ResolvedSlide,
  placed: readonly SlideChild[],
  mayRise: typeof isBelowPictures,
): readonly SlideChild[] {
  const now = nowIn(placed);
  const { yStart, yEnd } = card.frame;
  const foot = yEnd - MARGIN;
  const contents = contentsOf(card, slide);
  const isLow = (text: TextBlock) =>
    text.frame.yEnd < yEnd && now(text).frame.yEnd > Math.max(foot, text.frame.yEnd) + TINY;
  const low = contents.texts.filter(isLow).map(now);
  if (low.length === 0) return placed;

  const stack = stackOn(low, contents.texts.map(now));
  const limits = { top: yStart + MARGIN, foot, margin: MARGIN };
  const way = mayRise(stack, contents) ? wayUp(stack, others(contents, stack).map(now), limits) : 0;
  if (way <= 0) return placed;
  return [
    ...placed.filter(({ id }) => !stack.some((text) => text.id === id)),
    ...stack.map((text) => moved(text, [0, -way])),
  ];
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
    const stack = contents.texts.some(({ id }) => id === text.id) ? stackOn([text], contents.texts) : [];
    const limits = { top: card.frame.yStart + MARGIN, foot: Number.NEGATIVE_INFINITY, margin: MARGIN };
    return isBelowPictures(stack, contents) ? wayUp(stack, others(contents, stack), limits) : 0;
  });
  return Math.max(0, ...ways);
}
