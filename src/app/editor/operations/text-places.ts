// Where new texts go: right below the headline, or further down in its column, with room for the lines to come. What is in
// their way then makes room as they are written.
import { COLUMN_GAP, endOfWords, LEAST_WIDTH } from "app/editor/operations/beside-words";
import { isBlock, isText, type SlideChild } from "app/editor/operations/edit";
import { freeRoom, GAP, inside, isWithin, type Room } from "app/editor/operations/free-room";
import { over } from "lib/collections";
import { minX, overlaps, type Point, REFERENCE_HEIGHT, rectHeight, rectWidth, rotatedBounds } from "lib/geometry";
import { BASE_FONT_SIZE, pixelFrame } from "model/slide-size";
import { blockStyle } from "model/theme/core";
import type { Block, EdgeRect, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

export const headlinePlace = pixelFrame(100, 110, 1720, 90);
const CONTENT_TOP = 330 / REFERENCE_HEIGHT;
/** More than the gap between other things, so that nothing clings to it. */
export const BELOW_HEADLINE = 20 / REFERENCE_HEIGHT;

/** More than the gap between a list's points. */
export const BELOW_TEXT = 40 / REFERENCE_HEIGHT;

/** Of the slide. What ends lower gets smaller letters. */
export const READABLE_END = 0.925;

/** What as long a way to the right would cost, in px. */
export const costs = {
  halfTheWidth: 5000,
  halfTheSize: 10_000,
  lineWithoutRoom: 8000,
  narrowPointWithoutRoom: 12_000,
  besideWords: 6000,
  /** A text whose room costs more goes there, as a second list does anyway. */
  besideList: 20_000,
  aboveHeadline: 12_500,
  closeToHeadline: 4000,
  /** For each px of its height: a large one takes the room of all that is below it. */
  pxOfPushedHeadline: 30,
  headlineUp: 20,
  textUp: 300,
};

/** Most lists have no more. */
const MOST_POINTS = 5;
/** A new list has room for so many more points. */
export const ENOUGH_TO_COME = 2;
/** In a narrower list a point takes more than one line. */
const POINT_WIDTH = 0.33;
/** In less, most points would take two lines. */
const LEAST_LIST_WIDTH = 0.22;

export const isHeadline = ({ textStyle }: TextBlock) => textStyle === "headline-big" || textStyle === "headline-medium";

export const textsOf = ({ children }: ResolvedSlide) => children.filter(isText);

export const atHeadlinePlace = (slide: ResolvedSlide) =>
  textsOf(slide).find(({ frame }) => overlaps(frame, headlinePlace));

export const columnHead = (slide: ResolvedSlide) => atHeadlinePlace(slide) ?? textsOf(slide).find(isHeadline);

/** Headlines that are written stay short. */
export const isGrowing = (child: SlideChild): child is TextBlock => isText(child) && !isHeadline(child);

export const sizedAt = ({ frame }: Block, [xStart, yStart]: Point): EdgeRect => ({
  xStart,
  xEnd: xStart + rectWidth(frame),
  yStart,
  yEnd: yStart + rectHeight(frame),
});

/** With what a headline keeps free below it. */
export const setOff = (other: SlideChild): SlideChild =>
  isText(other) && isHeadline(other)
    ? { ...other, frame: { ...other.frame, yEnd: other.frame.yEnd + BELOW_HEADLINE } }
    : other;

const pointsOf = ({ body }: TextBlock) => body?.match(/<li\b/g)?.length ?? 0;

export const isList = (child: SlideChild): child is TextBlock => isGrowing(child) && pointsOf(child) > 0;

/** Most is written later: the other points of a list, or one more line. */
export function linesToCome(text: TextBlock): number {
  if (isHeadline(text)) return 0;
  return pointsOf(text) > 0 ? Math.max(MOST_POINTS - pointsOf(text), 1) : 1;
}

/** With room for so many more lines, if as many are to come. */
export function withLines(text: TextBlock, lines: number, theme: ResolvedTheme): TextBlock {
  const { fontSize = 1, lineHeight = 1, paragraphSpacing = 0 } = over(blockStyle(theme, text), text);
  const point = Math.ceil(POINT_WIDTH / rectWidth(text.frame)) * lineHeight + paragraphSpacing;
  const line = (fontSize * (pointsOf(text) > 0 ? point : lineHeight) * BASE_FONT_SIZE) / REFERENCE_HEIGHT;
  // Lines have some room above and below them anyway, so they need no gap once they are written.
  const added = Math.max(0, Math.min(lines, linesToCome(text)) * line - GAP);
  return { ...text, frame: { ...text.frame, yEnd: text.frame.yEnd + added } };
}

export const othersOn = ({ children, backgroundImage }: ResolvedSlide) =>
  children.filter(({ id }) => id !== backgroundImage);

/** A card that the headline lies on takes other texts too, as far as it reaches to the right. */
function takenBy(other: SlideChild, head?: TextBlock): EdgeRect {
  const bounds = rotatedBounds(other);
  if (!head || !isBlock(other) || isText(other)) return bounds;
  return isWithin(head.frame, bounds) ? { ...bounds, xStart: bounds.xEnd, xEnd: 1 } : bounds;
}

/** A picture that lies half on them, for want of room, as one does that is added to a full slide. */
const liesOver = (picture: SlideChild, others: readonly SlideChild[]) =>
  isBlock(picture) &&
  picture.type === "image" &&
  others
    .filter((other) => !isText(other))
    .map(rotatedBounds)
    .some((bounds) => overlaps(bounds, picture.frame) && !isWithin(picture.frame, bounds));

/** All that is taken but for what the first words of the text need. */
function besideFirstWords({ frame }: TextBlock, picture: SlideChild): EdgeRect {
  const bounds = rotatedBounds(picture);
  return { ...bounds, xStart: bounds.xStart + rectWidth(frame) - LEAST_WIDTH - COLUMN_GAP };
}

/** Right below one another, two lists in the same letters would read as one. At the slide's foot that is still the best. */
function apartFrom(text: TextBlock, other: SlideChild): SlideChild {
  const isLikeIt = isList(text) && isList(other) && (other.fontSize ?? 1) <= (text.fontSize ?? 1);
  const yEnd = other.frame.yEnd + BELOW_TEXT;
  return isLikeIt && yEnd + rectHeight(text.frame) <= inside.yEnd
    ? { ...other, frame: { ...other.frame, yEnd } }
    : other;
}

/** Right below the last text under the headline that leaves room there. */
function nextInColumn(text: TextBlock, head: TextBlock, texts: readonly TextBlock[], taken: readonly EdgeRect[]) {
  const column = texts.filter(({ frame }) => frame.xStart < head.frame.xEnd && frame.xEnd > head.frame.xStart);
  const ends = column.map((above) => setOff(above).frame.yEnd).toSorted((a, b) => b - a);
  return [GAP, 0]
    .flatMap((gap) => ends.map((end) => freeRoom(sizedAt(text, [minX(head.frame), end + gap]), taken, gap)))
    .find((room) => room?.cost === 0);
}

const cheaper = (one: Room | undefined, other: Room | undefined) =>
  one && one.cost < (other?.cost ?? Infinity) ? one : other;

/**
 * Right below the headline, where most makes way for what is written. `close`: what is taken without the gap below
 * headlines: one that was moved down by hand may leave a list no other room there.
 */
function tightRoom(
  text: TextBlock,
  head: TextBlock,
  taken: readonly EdgeRect[],
  close: readonly EdgeRect[],
  theme: ResolvedTheme,
) {
  const isNarrow = isList(text) && rectWidth(text.frame) < LEAST_LIST_WIDTH;
  const lineCost = isNarrow ? costs.narrowPointWithoutRoom : costs.lineWithoutRoom;
  const roomWith = (lines: number, gap: number, others = taken) => {
    const start = sizedAt(withLines(text, lines, theme), [minX(head.frame), head.frame.yStart]);
    const room = freeRoom(start, others, gap, costs.textUp);
    const missing = Math.min(ENOUGH_TO_COME, linesToCome(text)) - lines;
    return room && { ...room, cost: room.cost + missing * lineCost };
  };
  // A line has some room above and below it.
  if (pointsOf(text) === 0) return roomWith(0, -GAP / 2);
  const [one, two] = [roomWith(0, 0), roomWith(1, 0)];
  const isThere = one?.place.xStart === two?.place.xStart && one?.place.yStart === two?.place.yStart;
  const near = roomWith(0, 0, close);
  return cheaper(near && { ...near, cost: near.cost + costs.closeToHeadline }, isThere ? two : one);
}

/** Nobody reads above it first. */
function offHeadline(room: Room | undefined, head: TextBlock | undefined, cost: number): Room | undefined {
  const isAbove = room && head && room.place.yStart < head.frame.yStart && room.place.xStart < head.frame.xEnd;
  return isAbove ? { ...room, cost: room.cost + cost } : room;
}

/**
 * Right below another text it would read as the end of that. It keeps off where there is room for all that is written, and
 * under a low headline for the next text, too: that would land above it.
 */
function offTextAbove(room: Room, written: TextBlock, texts: readonly TextBlock[], taken: readonly EdgeRect[]): Room {
  const { xStart, xEnd, yStart } = room.place;
  const ends = texts
    .filter(isGrowing)
    .filter(({ frame }) => frame.xStart < xEnd && frame.xEnd > xStart && frame.yStart < yStart)
    .map(({ frame }) => frame.yEnd + BELOW_TEXT);
  const lowest = Math.min(Math.max(...ends), READABLE_END - rectHeight(written.frame));
  const lower = sizedAt(written, [xStart, Math.max(yStart, lowest)]);
  const isHeadlineLow = texts.some((text) => isHeadline(text) && text.frame.yStart > headlinePlace.yEnd);
  const next = isHeadlineLow ? GAP + rectHeight(written.frame) : 0;
  const isFree = freeRoom({ ...lower, yEnd: lower.yEnd + next }, taken, 0)?.cost === 0;
  return isFree ? { ...room, place: lower } : room;
}

/** Room for what will be written, else right below the headline, where most makes way for it. */
export function roomToWrite(text: TextBlock, slide: ResolvedSlide, labels: readonly EdgeRect[]): Room | undefined {
  const head = columnHead(slide);
  const there = othersOn(slide).map((other) => apartFrom(text, other));
  const takenOn = (others: readonly SlideChild[]) => [
    ...others.map((other, index) =>
      liesOver(other, others.slice(0, index)) ? besideFirstWords(text, other) : takenBy(other, head),
    ),
    ...labels,
  ];
  const taken = takenOn(there.map(setOff));
  const written = withLines(text, ENOUGH_TO_COME, slide.theme);
  // What is written first leaves room for a headline.
  if (!head) return freeRoom(sizedAt(written, [headlinePlace.xStart, CONTENT_TOP]), taken);
  const next = nextInColumn(written, head, there.filter(isText), taken);
  const free = next ?? freeRoom(sizedAt(written, [minX(head.frame), headlinePlace.yStart]), taken, GAP, costs.textUp);
  const title = textsOf(slide).find(isHeadline);
  const room = offHeadline(free, title, costs.aboveHeadline);
  const pushed = title ?? head;
  const pushCost = costs.pxOfPushedHeadline * rectHeight(pushed.frame) * REFERENCE_HEIGHT;
  const tight = tightRoom(text, head, taken, takenOn(there), slide.theme);
  const best = cheaper(offHeadline(tight, pushed, Math.max(costs.aboveHeadline, pushCost)), room);
  return best && offTextAbove(best, written, textsOf(slide), taken);
}

/** A background may show something where no text was meant to be. */
function endOfTexts(slide: ResolvedSlide): number {
  const texts = textsOf(slide).filter((text) => pointsOf(text) === 0);
  return slide.backgroundImage ? Math.max(...texts.map(({ frame }) => frame.xEnd)) : 1;
}

/** Where the words of another list leave half of its width. What is lower there makes way for both. */
export function besideList<Some extends Block>(
  list: Some,
  slide: ResolvedSlide,
  fitted: (sized: Some) => Some,
): Some | undefined {
  const places = slide.children.filter(isList).flatMap((other) => {
    const wordsEnd = endOfWords(other, slide.theme);
    const firstLine = { ...other.frame, xEnd: wordsEnd, yEnd: other.frame.yStart + rectHeight(list.frame) };
    const xEnd = Math.min(other.frame.xEnd, endOfTexts(slide));
    const place = { ...firstLine, xStart: Math.max((other.frame.xStart + xEnd) / 2, wordsEnd + COLUMN_GAP), xEnd };
    // Both may lie on the same card.
    const isInWay = (bounds: EdgeRect) => overlaps(bounds, place) && !overlaps(bounds, firstLine);
    const isFree = xEnd - place.xStart >= LEAST_LIST_WIDTH && !othersOn(slide).map(rotatedBounds).some(isInWay);
    return isFree ? fitted({ ...list, frame: place }) : [];
  });
  return places.at(-1);
}
