// Rows without a line between them are held together by what stands beside their words: a badge, a dot or an icon. It goes
// down with the words when those above need more room, and comes up with them again.
import { isCard, nowIn } from "app/editor/operations/body-below";
import { sharesColumns, sharesRows } from "app/editor/operations/columns";
import { blocksIn, isMovable, isText, type SlideChild } from "app/editor/operations/edit";
import { distanceFrom, isSame } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { isThin } from "app/text/styles/drawings";
import { holdsMost, maxX, minY, rectHeight, rectWidth } from "lib/geometry";
import type { ResolvedSlide, TextBlock } from "model/types";

/** Of the slide's width. What is farther from a card doesn't stand at it. */
const AT_CARD = 0.06;
/** Of the slide. What is larger stands by itself, like a picture beside several texts. */
const LARGEST = 0.25;

/** Whether it goes with the text that it stands beside, if any. A line may lead somewhere else. */
export const isMark = (card: SlideChild, slide: ResolvedSlide): boolean =>
  Math.max(rectWidth(card.frame), rectHeight(card.frame)) < LARGEST && !isThin(card.frame) && isMovable(slide, card);

/** Whether the text stands right beside the card. One that is on a card doesn't stand at the next one. */
export function standsAt(text: TextBlock, card: SlideChild, cards: readonly SlideChild[]): boolean {
  const isNear = Math.abs(text.frame.xStart - maxX(card.frame)) < AT_CARD;
  const holders = () => cards.filter((holder) => holdsMost(holder.frame, text.frame));
  return sharesRows(card, text) && isNear && holders().every((holder) => holdsMost(holder.frame, card.frame));
}

/** The text whose mark it is: of several beside it the one that begins where it does. */
function textBeside(mark: SlideChild, texts: readonly TextBlock[], cards: readonly SlideChild[]) {
  const away = ({ frame }: TextBlock) => Math.abs(minY(frame) - minY(mark.frame));
  return texts
    .filter((text) => !sharesColumns(mark, text) && standsAt(text, mark, cards))
    .toSorted((a, b) => away(a) - away(b))[0];
}

export interface Mark {
  readonly card: SlideChild;
  /** That it goes with. */
  readonly text: TextBlock;
}

export function marksOn(slide: ResolvedSlide): readonly Mark[] {
  const [texts, cards] = [slide.children.filter(isText), slide.children.filter(isCard)];
  return cards
    .filter((card) => isMark(card, slide))
    .flatMap((card) => {
      const text = textBeside(card, texts, cards);
      return text ? { card, text } : [];
    });
}

export const liesOn = (child: SlideChild, { card }: Mark): boolean =>
  rectHeight(child.frame) < rectHeight(card.frame) && holdsMost(card.frame, child.frame);

/** `placed`: what was changed, and the texts that make way. A text that somebody has put elsewhere goes there alone. */
export function withMarksBeside(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  placed: readonly SlideChild[],
): readonly SlideChild[] {
  const [now, put] = [nowIn(placed), nowIn(changed)];
  const wayOf = (text: TextBlock) => distanceFrom(put(text), now(text));
  if (slide.children.filter(isText).every((text) => isSame(wayOf(text), 0))) return placed;

  const marks = marksOn(slide);
  const carried = slide.children.flatMap((child) => {
    const mark = marks.find((one) => liesOn(child, one)) ?? marks.find(({ card }) => card === child);
    const way = mark ? wayOf(mark.text) : 0;
    return isSame(way, 0) ? [] : blocksIn([child]).map((one) => moved(now(one), [0, way]));
  });
  return [...placed.filter(({ id }) => !carried.some((one) => one.id === id)), ...carried];
}
