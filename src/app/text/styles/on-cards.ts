// In a style with wider letters a text may need another line and end below the card that it lies on. It goes up then, with
// the texts that stand at it, as far as there is room on the card.
import { nowIn } from "app/editor/operations/body-below";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { stackOn, wayUp } from "app/editor/operations/off-foot";
import { moved } from "app/editor/operations/placing";
import { holdsMost, normalizedArea } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { ResolvedSlide, ShapeBlock } from "model/types";

/** Of the slide. */
const MARGIN = 0.02;

const isCard = (child: SlideChild): child is ShapeBlock =>
  child.kind === "block" && child.type === "shape" && !child.rotation;

function raisedOn(card: ShapeBlock, slide: ResolvedSlide, placed: readonly SlideChild[]): readonly SlideChild[] {
  const now = nowIn(placed);
  const { yStart, yEnd } = card.frame;
  const contents = slide.children.filter(
    ({ id, frame }) =>
      id !== card.id && normalizedArea(frame) < normalizedArea(card.frame) && holdsMost(card.frame, frame),
  );
  const texts = contents.filter(isText).filter((text) => !text.rotation && !isLocked(text));
  const low = texts.filter((text) => text.frame.yEnd < yEnd && now(text).frame.yEnd > yEnd).map(now);
  if (low.length === 0) return placed;

  const stack = stackOn(low, texts.map(now));
  const isInStack = ({ id }: SlideChild) => stack.some((text) => text.id === id);
  const others = contents.filter((one) => !isInStack(one)).map(now);
  const way = wayUp(stack, others, { top: yStart + MARGIN, foot: yEnd - MARGIN, margin: MARGIN });
  if (way <= 0) return placed;
  return [...placed.filter((child) => !isInStack(child)), ...stack.map((text) => moved(text, [0, -way]))];
}

export const raisedOnCards = (slide: ResolvedSlide, placed: readonly SlideChild[]): readonly SlideChild[] =>
  slide.children.filter(isCard).reduce((all, card) => raisedOn(card, slide, all), placed);
