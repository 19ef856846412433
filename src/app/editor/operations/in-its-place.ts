// What is written may need more room than there is: a list runs out of the card that it is on, and a long figure would be
// broken. It is set smaller then, and in its own size again as soon as there is room for that.
import { isBesideWords } from "app/editor/operations/beside-words";
import { fontHeight, isBeside, keptEdge, makesWay, sharesColumns, stackGap } from "app/editor/operations/columns";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { evenBeside, isMate } from "app/editor/operations/even-beside";
import { fontSizeOf, textAttributesOf } from "app/editor/operations/formats";
import {
  inOwnLetters,
  inSmallerLetters,
  isSetSmaller,
  isSmallest,
  ownSize,
  READABLE,
} from "app/editor/operations/letter-sizes";
import { distanceFrom, FOOTER_TOP, grownLike, TINY } from "app/editor/operations/making-way";
import { roomBelowPictures } from "app/editor/operations/on-cards";
import { hasMadeWay } from "app/editor/operations/own-room";
import { moved } from "app/editor/operations/placing";
import { restingPlace } from "app/editor/operations/resting";
import { roomAbove } from "app/editor/operations/rows-on-slide";
import { longestWord } from "app/slides/block/dom";
import { isRule } from "app/text/styles/drawings";
import { memoLimit } from "lib/collections/memo";
import { holdsMost, maxY, normalizedArea, rectHeight, rectWidth } from "lib/geometry";
import { clamp } from "lib/number";
import type { ResolvedBlock, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";
import { wordsOf } from "slide-design/blocks";

/** Within a word. */
const isBroken = (text: TextBlock, theme: ResolvedTheme) =>
  !text.autoResize && longestWord(text, theme) > rectWidth(text.frame);

/** So small that its longest word finds room in a line. A single one keeps the height of its line, as others in its row. */
function withWholeWord(text: TextBlock, theme: ResolvedTheme): TextBlock {
  const share = rectWidth(text.frame) / longestWord(text, theme);
  const { fontSize = 1, lineHeight = 1 } = textAttributesOf(text, theme);
  // A little less than fits: widths are rounded.
  const smaller = Math.floor(99 * fontSize * share) / 100;
  const isSingle = !/\s/.test(wordsOf(text));
  return { ...text, fontSize: smaller, ...(isSingle && { lineHeight: (lineHeight * fontSize) / smaller }) };
}

/** Of its own letters. A word that is longer than that is broken. */
const LEAST_SHARE = 0.4;

/** Of the slide. `LOWEST`: rather that close to its edge than in much smaller letters. */
const [SLIDE_END, LOWEST, MARGIN, GAP] = [0.95, 0.98, 0.02, 0.02];
/** Of a card's margin. Rather less of it than letters that are much smaller than those of the next card. */
const [LEAST_MARGIN, SMALL] = [0.25, 0.8];

/** How far down the card goes that it begins on. Nothing where it reached over its edge already in its own letters. */
function endOfCard(text: TextBlock, blocks: readonly ResolvedBlock[]): number | undefined {
  const { frame } = text;
  const beginning = { ...frame, yEnd: frame.yStart + MARGIN };
  const [card] = blocks
    .filter((child) => child.type === "shape" && !child.rotation && holdsMost(child.frame, beginning))
    .toSorted((a, b) => normalizedArea(a.frame) - normalizedArea(b.frame));
  return card && (isSetSmaller(text) || frame.yEnd < maxY(card.frame) + TINY) ? maxY(card.frame) : undefined;
}

export const isOnCard = (text: TextBlock, blocks: readonly ResolvedBlock[]) => endOfCard(text, blocks) !== undefined;

/** Of the slide. A heading may be that large on a card, too. */
const [DISPLAY, DISPLAY_ON_CARD] = [0.08, 0.15];

/** Like a figure that fills the slide, or its closing words. For any other text what is below it is set smaller first. */
const isDisplay = (text: TextBlock, theme: ResolvedTheme, isOnCard: boolean) =>
  fontHeight({ ...text, fontSize: ownSize(text) }, theme) > (isOnCard ? DISPLAY_ON_CARD : DISPLAY);

/** Where the first line begins that is drawn below it on a card. */
const lineBelow = (text: TextBlock, blocks: readonly ResolvedBlock[]): number =>
  Math.min(
    ...blocks
      .filter((block) => isRule(block) && sharesColumns(block, text) && block.frame.yStart > text.frame.yEnd - TINY)
      .map(({ frame }) => frame.yStart),
  );

/** What they need at least when they are pushed together. */
function roomOf(texts: readonly TextBlock[]): number {
  const rows = texts.filter((one, index) => !texts.slice(0, index).some((other) => isBeside(one, other)));
  return rows.reduce((sum, { frame }) => sum + rectHeight(frame) + GAP, 0);
}

/** How far up it may reach: to the slide's edge, or to what it has pushed there, or to what has lowered it. */
function topOf(text: TextBlock, { children, theme }: ResolvedSlide): number {
  const column = blocksIn(children)
    .filter(isText)
    .filter((other) => other.id !== text.id && sharesColumns(other, text));
  const above = column.filter((other) => other.frame.yEnd < text.frame.yStart + TINY);
  const isLowered = hasMadeWay(text) && !column.some(hasMadeWay);
  const gapTo = (other: TextBlock) => stackGap(other, text, theme);
  const top = isLowered
    ? Math.max(MARGIN, ...above.map((other) => other.frame.yEnd + gapTo(other)))
    : MARGIN + roomOf(above) + Math.max(0, ...above.map((other) => gapTo(other) - GAP));
  return Math.min(top, text.frame.yStart);
}

const inOwnSize = (text: TextBlock, theme: ResolvedTheme) =>
  isSetSmaller(text) ? fitToContent(inOwnLetters(text), theme) : text;

/**
 * How much of their room it leaves to the texts below it, and at least. On a card these are set smaller first, and a name in
 * a row gets smaller with them.
 */
function sharesOf(text: TextBlock, blocks: readonly ResolvedBlock[], theme: ResolvedTheme): readonly [number, number] {
  const isOnCard = endOfCard(text, blocks) !== undefined;
  if (isDisplay(text, theme, isOnCard)) return [1, 1];
  if (isOnCard) return [READABLE, READABLE];
  return blocks.some((other) => isText(other) && isMate(text, other)) ? [SMALL, READABLE] : [0, 0];
}

/** How far down it may reach, and at most: to a line on its card or the end of that, or to what stands at the slide's foot. */
function footOf(text: TextBlock, { children, theme }: ResolvedSlide): readonly [foot: number, lowest: number] {
  const blocks = blocksIn(children);
  const below = blocks
    .filter(isText)
    .filter((other) => sharesColumns(other, text) && other.frame.yStart > text.frame.yEnd - TINY);
  const footers = below.filter(({ frame }) => frame.yStart >= FOOTER_TOP).map(({ frame }) => frame.yStart);
  const card = endOfCard(text, blocks);
  const isFooter = text.frame.yStart >= FOOTER_TOP;
  const onSlide = isFooter ? 1 : Math.min(SLIDE_END, ...footers);
  const end = card === undefined ? onSlide : Math.min(card, lineBelow(text, blocks));
  const pushed = below.filter(({ frame }) => frame.yStart < end - TINY);
  const [share, leastShare] = pushed.length > 0 ? sharesOf(text, blocks, theme) : [0, 0];
  const needed = share > 0 ? roomOf(pushed.map((one) => inOwnSize(one, theme))) : 0;
  const reached = isSetSmaller(text) && text.frame.yEnd > end ? 0 : text.frame.yEnd;
  const above = (margin: number, share: number) => Math.max(reached, end - margin - share * needed);
  const reachesDown = card === undefined && footers.length === 0 && keptEdge(text) === "top";
  const leastMargin = reachesDown ? end - LOWEST : MARGIN * (card === undefined ? 1 : LEAST_MARGIN);
  const lowest = above(leastMargin, leastShare);
  return [share === READABLE ? lowest : above(MARGIN, share), lowest];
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

/** Smaller letters never need more room. Measuring takes time, so as few sizes as possible are tried. */
export function largestWith(
  sizes: readonly TextBlock[],
  hasRoom: (sized: TextBlock) => boolean,
): TextBlock | undefined {
  const [smallest, middle] = [sizes.at(-1), sizes.length >> 1];
  if (!smallest || !hasRoom(smallest)) return undefined;
  return largestWith(sizes.slice(0, middle), hasRoom) ?? largestWith(sizes.slice(middle, -1), hasRoom) ?? smallest;
}

/** Of the usual letters: as small as those at the slide's foot. Only long texts, which have no other way, get smaller. */
const [READABLE_SIZE, LONGEST_LABEL] = [0.5, 40];

/** Where a footer is all that stands below it, nothing makes way for letters that can still be read with ease. */
function leastShareOf(text: TextBlock, { children, theme }: ResolvedSlide): number | undefined {
  const { yStart } = restingPlace(text);
  const isAboveFooter = (top: number) => top > yStart && top < FOOTER_TOP;
  const texts = blocksIn(children).filter(isText);
  const isPushing = texts.some((other) => sharesColumns(other, text) && isAboveFooter(restingPlace(other).yStart));
  if (isPushing) return undefined;
  if (wordsOf(text).length > LONGEST_LABEL) return LEAST_SHARE;
  return clamp(READABLE_SIZE / fontSizeOf(inOwnLetters(text), theme), LEAST_SHARE, READABLE);
}

function inItsPlace(before: TextBlock, text: TextBlock, slide: ResolvedSlide, themeBefore: ResolvedTheme): TextBlock {
  const { theme } = slide;
  const [foot, lowest] = footOf(before, slide);
  // One that grows upwards goes on downwards from there, and back up once it is shorter.
  const rest = { ...before, frame: restingPlace(before) };
  const isLowered = keptEdge(before) !== "top" && rest.frame.yEnd < before.frame.yEnd - TINY;
  const top = isLowered ? before.frame.yStart + distanceFrom(before, text) : topOf(before, slide);
  const endOf = (one: TextBlock) => {
    const { yStart, yEnd } = isLowered ? grownLike(rest, one) : one.frame;
    return yEnd + Math.max(0, top - yStart);
  };
  // Rows that are too low go up together. Most aren't, and what stands in rows takes long to find.
  const room = memoLimit((text: TextBlock) => Math.max(roomAbove(text, slide), roomBelowPictures(text, slide)));
  const endsAbove = (end: number) => (one: TextBlock) =>
    endOf(one) < end + TINY || endOf(one) < end + room(before) + TINY;
  const leastShare = leastShareOf(before, slide);
  if (isSmallest(text, theme, leastShare) && !endsAbove(lowest)(text)) return text;
  const own = isSetSmaller(text) ? fitToContent(inOwnLetters(text), theme) : text;
  const whole = wholeIfNeeded(before, own, theme, themeBefore);
  // In another style all makes way for each other first, but for what is on cards.
  const isRestyled = themeBefore !== theme;
  if (isRestyled && !isSetSmaller(before) && endOfCard(before, blocksIn(slide.children)) === undefined) return whole;
  if (endsAbove(foot)(whole)) return whole;
  const sizeOf = (one: TextBlock) => fontSizeOf(one, theme);
  const smaller = inSmallerLetters(whole, theme, leastShare).filter((one) => sizeOf(one) < sizeOf(whole));
  const readable = smaller.filter((one) => sizeOf(one) >= SMALL * sizeOf(inOwnLetters(whole)));
  const placed = memoLimit((one: TextBlock) => fitToContent(one, theme), smaller.length);
  const fitting =
    largestWith(readable, (one) => endsAbove(foot)(placed(one))) ??
    largestWith(smaller, (one) => endsAbove(lowest)(placed(one))) ??
    smaller.at(-1);
  return fitting ? placed(fitting) : whole;
}

/** Of the slide. What is farther from a text isn't pushed by it at once. */
const STACKED = 0.06;

interface Placed {
  readonly before: TextBlock;
  /** How much lower it ends than before. */
  readonly way: number;
}

/** How far down it goes with what stands right above it, on the same card. */
function wayOf(
  text: TextBlock,
  above: readonly Placed[],
  blocks: readonly ResolvedBlock[],
  theme: ResolvedTheme,
): number {
  // It may have been pushed off its card, or to where footers are.
  const atRest = { ...text, frame: restingPlace(text) };
  if (!makesWay(text) || text.rotation || atRest.frame.yStart >= FOOTER_TOP) return 0;
  const isAbove = ({ before }: Placed) =>
    sharesColumns(before, text) &&
    Math.abs(text.frame.yStart - before.frame.yEnd) < STACKED &&
    endOfCard(before, blocks) === endOfCard(atRest, blocks) &&
    !isBesideWords(before, text, theme);
  const ways = above.filter(isAbove).map(({ way }) => way);
  return ways.length > 0 ? Math.max(...ways) : 0;
}

/** Those that have changed, and others that stand right below them, in the letters that fit there then. */
export function inTheirPlaces<Child extends SlideChild>(
  slide: ResolvedSlide,
  changed: readonly Child[],
  themeBefore = slide.theme,
): readonly (Child | TextBlock)[] {
  const blocks = blocksIn(slide.children);
  const texts = blocks.filter(isText).toSorted((a, b) => a.frame.yStart - b.frame.yStart);
  const above: Placed[] = [];
  const placed = texts.flatMap((before) => {
    const after = changed.find(({ id }) => id === before.id) ?? before;
    const way = wayOf(before, above, blocks, slide.theme);
    if (!isText(after) || (after === before && Math.abs(way) < TINY)) return [];
    const text = inItsPlace(before, moved(after, [0, way]), slide, themeBefore);
    above.push({ before, way: text.frame.yEnd - before.frame.yEnd });
    return after === before && text.fontSize === before.fontSize ? [] : moved(text, [0, -way]);
  });
  const all = [...changed.filter(({ id }) => !placed.some((text) => text.id === id)), ...placed];
  return evenBeside(slide, all, (text) => inItsPlace(text, text, slide, themeBefore));
}
