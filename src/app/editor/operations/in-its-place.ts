// What is written may need more room than there is: a list runs out of the card that it is on, and a long figure would be
// broken. It is set smaller then, and in its own size again as soon as there is room for that.
import { fontHeight, sharesColumns } from "app/editor/operations/columns";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, findPlaced, isText, type SlideChild } from "app/editor/operations/edit";
import { fontSizeOf, textAttributesOf } from "app/editor/operations/formats";
import { inSmallerLetters, ownSize, rememberSizes } from "app/editor/operations/letter-sizes";
import { FOOTER_TOP, TINY } from "app/editor/operations/making-way";
import { isHeadline } from "app/editor/operations/new-places";
import { longestWord } from "app/slides/block/dom";
import { holdsMost, maxY, normalizedArea, rectHeight, rectWidth } from "lib/geometry";
import type { ResolvedBlock, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

export const isSetSmaller = (text: TextBlock): boolean => ownSize(text) !== text.fontSize;

/** Within a word. */
const isBroken = (text: TextBlock, theme: ResolvedTheme) =>
  !text.autoResize && longestWord(text, theme) > rectWidth(text.frame);

/** So small that its longest word finds room in a line. */
function withWholeWord(text: TextBlock, theme: ResolvedTheme): TextBlock {
  const share = rectWidth(text.frame) / longestWord(text, theme);
  const { fontSize = 1 } = textAttributesOf(text, theme);
  // A little less than fits: widths are rounded.
  return { ...text, fontSize: Math.floor(99 * fontSize * share) / 100 };
}

/** Of its own letters. A word that is longer than that is broken. */
const LEAST_SHARE = 0.4;

/** Of the slide. */
const [SLIDE_END, MARGIN, GAP] = [0.95, 0.02, 0.02];

/** How far down the card goes that it begins on. Nothing where it reached over its edge already in its own letters. */
function endOfCard(text: TextBlock, blocks: readonly ResolvedBlock[]): number | undefined {
  const { frame } = text;
  const beginning = { ...frame, yEnd: frame.yStart + MARGIN };
  const [card] = blocks
    .filter((child) => child.type === "shape" && !child.rotation && holdsMost(child.frame, beginning))
    .toSorted((a, b) => normalizedArea(a.frame) - normalizedArea(b.frame));
  return card && (isSetSmaller(text) || frame.yEnd < maxY(card.frame) + TINY) ? maxY(card.frame) : undefined;
}

/** Of the slide. */
const DISPLAY = 0.11;

/** All else makes way for it, unless its letters fill the slide. */
const isTitle = (text: TextBlock, theme: ResolvedTheme) =>
  isHeadline(text) && text.frame.yStart < 0.5 && fontHeight({ ...text, fontSize: ownSize(text) }, theme) < DISPLAY;

/** How far down it may reach: with a margin to the end of its card or to what stands at the slide's foot. */
function footOf(text: TextBlock, { children, theme }: ResolvedSlide): number {
  const blocks = blocksIn(children);
  const below = blocks
    .filter(isText)
    .filter((other) => sharesColumns(other, text) && other.frame.yStart > text.frame.yEnd - TINY);
  const footers = below.filter(({ frame }) => frame.yStart >= FOOTER_TOP).map(({ frame }) => frame.yStart);
  const end = endOfCard(text, blocks) ?? Math.min(SLIDE_END, ...footers);
  // What it pushes down has to find room there, too.
  const pushed = isTitle(text, theme) ? [] : below.filter(({ frame }) => frame.yEnd < end + TINY);
  const needed = pushed.reduce((sum, { frame }) => sum + rectHeight(frame) + GAP, 0);
  const foot = end - MARGIN - needed;
  return isSetSmaller(text) ? foot : Math.max(text.frame.yEnd, foot);
}

function wholeIfNeeded(
  before: TextBlock,
  text: TextBlock,
  theme: ResolvedTheme,
  themeBefore: ResolvedTheme,
): TextBlock {
  // Only in a new line is it broken anew.
  const isHigher = rectHeight(text.frame) > rectHeight(before.frame) + TINY;
  if (!isHigher || !isBroken(text, theme) || isBroken(before, themeBefore)) return text;
  const whole = withWholeWord(text, theme);
  const isReadable = fontSizeOf(whole, theme) > LEAST_SHARE * fontSizeOf(text, theme);
  return isReadable ? fitToContent(whole, theme) : text;
}

function inItsPlace(before: TextBlock, text: TextBlock, slide: ResolvedSlide, themeBefore = slide.theme): TextBlock {
  const { theme } = slide;
  const size = ownSize(text);
  const own = size === text.fontSize ? text : fitToContent({ ...text, fontSize: size }, theme);
  const whole = wholeIfNeeded(before, own, theme, themeBefore);
  const foot = footOf(before, slide);
  // One that grows upwards goes on downwards at the slide's upper edge.
  const top = Math.min(MARGIN, before.frame.yStart);
  const endsAbove = ({ frame }: TextBlock) => frame.yEnd + Math.max(0, top - frame.yStart) < foot + TINY;
  if (endsAbove(whole)) return whole;
  const smaller = inSmallerLetters(whole, theme).map((one) => fitToContent(one, theme));
  return smaller.find(endsAbove) ?? smaller.at(-1) ?? whole;
}

/** `written`: whose words have changed. */
export function inTheirPlaces(slide: ResolvedSlide, written: readonly SlideChild[]): readonly SlideChild[] {
  const placed = written.map((text) => {
    const [before] = findPlaced(slide, [text.id]);
    return isText(text) && isText(before) ? inItsPlace(before, text, slide) : text;
  });
  rememberSizes(slide, blocksIn(placed));
  return placed;
}

/** What is set in another style. Where it needs more lines, all around it makes way as long as there is room. */
export function inItsStyle(
  before: TextBlock,
  text: TextBlock,
  slide: ResolvedSlide,
  themeBefore: ResolvedTheme,
): TextBlock {
  return isSetSmaller(before)
    ? inItsPlace(before, text, slide, themeBefore)
    : wholeIfNeeded(before, text, slide.theme, themeBefore);
}
