import { isBesideWords } from "app/editor/operations/beside-words";
import { nowIn } from "app/editor/operations/body-below";
import { EDGE } from "app/editor/operations/closing-up";
import { sharesColumns } from "app/editor/operations/columns";
import { blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { TINY } from "app/editor/operations/making-way";
import { isRule } from "app/text/styles/drawings";
import { maxY, minY } from "lib/geometry";
import type { EdgeRect, ResolvedBlock, ResolvedSlide, TextBlock } from "model/types";

/** Of the slide. So little hides no letter, of a text or line and of anything else. */
const [HAIR, MARGIN] = [0.001, 0.01];

const isShape = ({ type }: ResolvedBlock) => type === "shape";

/**
 * The texts that have come to lie on another one or on what `hidesWords`, or over the slide's lower edge, as there is no
 * room.
 */
export function crowdedTexts(
  { children, theme }: ResolvedSlide,
  placed: readonly SlideChild[],
  hidesWords: (block: ResolvedBlock) => boolean = isShape,
): readonly TextBlock[] {
  const now = nowIn(placed);
  const blocks = blocksIn(children).filter((block) => !block.rotation);
  const things = blocks.filter((block) => isText(block) || hidesWords(block));
  return blocks.filter(isText).filter((text) => {
    const { frame } = now(text);
    const isMet = (thing: ResolvedBlock) => {
      const hair = isText(thing) || isRule(thing) ? HAIR : MARGIN;
      const endsAbove = (upper: EdgeRect, lower: EdgeRect) => maxY(upper) < minY(lower) + hair;
      return (
        ((endsAbove(text.frame, thing.frame) && !endsAbove(frame, now(thing).frame)) ||
          (endsAbove(thing.frame, text.frame) && !endsAbove(now(thing).frame, frame))) &&
        sharesColumns(now(text), now(thing)) &&
        !isBesideWords(now(thing), now(text), theme)
      );
    };
    return (frame.yEnd > EDGE + TINY && text.frame.yEnd < EDGE + TINY) || things.some(isMet);
  });
}
