// A style's larger letters may push texts over the slide's footer, or over each other where it is full. Those that have
// become larger are set smaller then, with all that are like them, so that rows and columns stay even, or the headline
// above, when its new line has pushed them.
import { nowIn } from "app/editor/operations/body-below";
import { fontHeight, sharesColumns } from "app/editor/operations/columns";
import { crowdedTexts } from "app/editor/operations/crowded";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { inSmallerLetters } from "app/editor/operations/letter-sizes";
import { FOOTER_TOP, TINY } from "app/editor/operations/making-way";
import { stackOn } from "app/editor/operations/off-foot";
import { rectHeight } from "lib/geometry";
import { forgettable } from "lib/own-before";
import type { Block, ResolvedSlide, TextBlock } from "model/types";

interface Arranged {
  readonly placed: readonly SlideChild[];
}

/** Of the slide. Wider letters may need another one. */
const LINE = 0.03;

/** Those that have come over a footer, over each other or over a picture or chart, and the texts that stand on them. */
function stackWithoutRoom(slide: ResolvedSlide, { placed }: Arranged): readonly TextBlock[] {
  const { children } = slide;
  const now = nowIn(placed);
  const texts = blocksIn(children).filter(isText);
  const footers = texts.filter(({ frame }) => frame.yStart >= FOOTER_TOP);
  const isOver = (text: TextBlock) =>
    footers.some(
      (footer) =>
        sharesColumns(text, footer) &&
        text.frame.yEnd < footer.frame.yStart + TINY &&
        now(text).frame.yEnd > now(footer).frame.yStart + TINY,
    );
  const low = [...new Set([...texts.filter(isOver), ...crowdedTexts(slide, placed, () => true)])];
  return stackOn(low.map(now), texts.map(now));
}

/** Those that may have pushed them. */
const textsAbove = (stack: readonly TextBlock[], { children }: ResolvedSlide): readonly TextBlock[] =>
  blocksIn(children)
    .filter(isText)
    .filter((text) => !stack.some(({ id }) => id === text.id))
    .filter((text) => stack.some((one) => sharesColumns(one, text) && text.frame.yEnd < one.frame.yStart));

const isAlike = (one: TextBlock, other: TextBlock) =>
  one.textStyle === other.textStyle && one.fontSize === other.fontSize;

/** `arrange` lets all on the slide make way for what has changed. */
export function aboveFooter<Result extends Arranged>(
  before: ResolvedSlide,
  slide: ResolvedSlide,
  changed: readonly Block[],
  arrange: (changed: readonly Block[]) => Result,
): Result & { readonly changed: readonly Block[] } {
  const tryOut = (blocks: readonly Block[]) => forgettable(() => ({ ...arrange(blocks), changed: blocks }));
  const [first, forgetFirst] = tryOut(changed);
  const { theme } = slide;
  const old = nowIn(before.children);
  const fitted = nowIn(changed);
  const hasNewLine = (text: TextBlock) => rectHeight(fitted(text).frame) - rectHeight(old(text).frame) > LINE;
  const isLarger = (text: TextBlock) =>
    fontHeight(text, theme) > fontHeight(old(text), before.theme) + TINY || hasNewLine(text);
  const over = stackWithoutRoom(slide, first);
  const stack = over.filter(isLarger);
  // What the old style had set smaller has its own size again.
  const above = textsAbove(over, slide).map(fitted).filter(isLarger);
  const all = [...stack, ...above];
  const choices = stack.length > 0 && above.length > 0 ? [stack, above, all] : [all];
  const [largest] = all;
  if (!largest) return first;

  forgetFirst();
  const sizes = inSmallerLetters(largest, theme).length;
  for (let size = 1; size < sizes; size++)
    for (const larger of choices) {
      const smaller = changed.map((block) => {
        const isLarge = isText(block) && larger.some((text) => isAlike(text, block));
        return isLarge ? fitToContent(inSmallerLetters(block, theme)[size] ?? block, theme) : block;
      });
      const [next, forget] = tryOut(smaller);
      if (stackWithoutRoom(slide, next).length === 0) return next;
      forget();
    }
  return tryOut(changed)[0];
}
