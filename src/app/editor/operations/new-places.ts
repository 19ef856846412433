// Where something new goes: to the place where such things belong on a slide, or into the free room nearest to that. It
// starts smaller before it covers anything.
import { COLUMN_GAP, endOfWords } from "app/editor/operations/beside-words";
import { isBlock, type SlideChild } from "app/editor/operations/edit";
import { freeRoom, GAP, type Room } from "app/editor/operations/free-room";
import { atFreePlace, moved } from "app/editor/operations/placing";
import { isPie, pieLabelFrames } from "app/slides/chart/pie-labels";
import { over } from "lib/collections";
import {
  center,
  minX,
  offset,
  overlaps,
  type Point,
  REFERENCE_HEIGHT,
  rectHeight,
  rectWidth,
  rotatedBounds,
} from "lib/geometry";
import { clamp } from "lib/number";
import { BASE_FONT_SIZE, centeredPixels, pixelFrame } from "model/slide-size";
import { blockStyle } from "model/theme/core";
import type {
  Block,
  BlockType,
  ChartBlock,
  EdgeRect,
  ResolvedSlide,
  ResolvedTheme,
  TableBlock,
  TextBlock,
} from "model/types";

export const headlinePlace = pixelFrame(100, 110, 1720, 90);
const CONTENT_TOP = 330 / REFERENCE_HEIGHT;
/** More than the gap between other things, so that nothing clings to it. */
const BELOW_HEADLINE = 20 / REFERENCE_HEIGHT;

/** A text that has the last one fits beside a chart in the slide's middle. */
const scales = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4, 0.3, 0.198];
/** So that it can still be read, or seen. */
const smallest: Partial<Record<BlockType, number>> = { text: 0.198, table: 0.55 };
/** What as long a way to the right would cost, in px. */
const costs = {
  halfTheWidth: 5000,
  halfTheSize: 10_000,
  lineWithoutRoom: 8000,
  besideWords: 6000,
  headlineUp: 20,
  textUp: 300,
};

/** Of the slide, which a chart keeps off. */
const EDGE = 0.03;

/** Most lists have no more. */
const MOST_POINTS = 5;
/** A new list has room for so many more points. */
const ENOUGH_TO_COME = 2;
/** In a narrower list a point takes more than one line. */
const POINT_WIDTH = 0.33;

export const isHeadline = ({ textStyle }: TextBlock) => textStyle === "headline-big" || textStyle === "headline-medium";

/** Its columns keep their shares of the width. The rows are as high as its text needs. */
const scaledTable = ({ fontSize, sizes }: TableBlock, scale: number, { styles }: ResolvedTheme) => ({
  fontSize: (fontSize ?? styles.table.fontSize ?? 1) * scale,
  sizes: sizes && { ...sizes, columns: sizes.columns.map((width) => width * scale) },
});

/** Texts become narrower, and all else smaller. */
function scaled<Some extends Block>(block: Some, scale: number, theme: ResolvedTheme): Some {
  const { xStart, yStart } = block.frame;
  const height = rectHeight(block.frame) * (block.type === "text" ? 1 : scale);
  const frame = { xStart, xEnd: xStart + rectWidth(block.frame) * scale, yStart, yEnd: yStart + height };
  return { ...block, frame, ...(block.type === "table" && scaledTable(block, scale, theme)) };
}

const textsOf = ({ children }: ResolvedSlide) =>
  children.filter((one): one is TextBlock => isBlock(one) && one.type === "text");

const atHeadlinePlace = (slide: ResolvedSlide) => textsOf(slide).find(({ frame }) => overlaps(frame, headlinePlace));

const columnHead = (slide: ResolvedSlide) => atHeadlinePlace(slide) ?? textsOf(slide).find(isHeadline);

/** Headlines that are written stay short. */
const isGrowing = (child: SlideChild): child is TextBlock =>
  isBlock(child) && child.type === "text" && !isHeadline(child);

const sizedAt = ({ frame }: Block, [xStart, yStart]: Point): EdgeRect => ({
  xStart,
  xEnd: xStart + rectWidth(frame),
  yStart,
  yEnd: yStart + rectHeight(frame),
});

/** Texts and shapes begin at the headline's left edge, where others can follow them. All else is centred. */
function whereItBelongs(block: Block, slide: ResolvedSlide): EdgeRect {
  const isText = block.type === "text";
  const isAtLeft = isText || block.type === "shape";
  const left = isAtLeft ? minX(atHeadlinePlace(slide)?.frame ?? headlinePlace) : (1 - rectWidth(block.frame)) / 2;
  return sizedAt(block, [left, isText ? headlinePlace.yStart : (1 - rectHeight(block.frame)) / 2]);
}

/** With what a headline keeps free below it. */
const setOff = (other: SlideChild): SlideChild =>
  isBlock(other) && other.type === "text" && isHeadline(other)
    ? { ...other, frame: { ...other.frame, yEnd: other.frame.yEnd + BELOW_HEADLINE } }
    : other;

const pointsOf = ({ body }: TextBlock) => body?.match(/<li\b/g)?.length ?? 0;

/** Most is written later: the other points of a list, or one more line. */
function linesToCome(text: TextBlock): number {
  if (isHeadline(text)) return 0;
  return pointsOf(text) > 0 ? Math.max(MOST_POINTS - pointsOf(text), 1) : 1;
}

/** With room for so many more lines, if as many are to come. */
function withLines(text: TextBlock, lines: number, theme: ResolvedTheme): TextBlock {
  const { fontSize = 1, lineHeight = 1, paragraphSpacing = 0 } = over(blockStyle(theme, text), text);
  const point = Math.ceil(POINT_WIDTH / rectWidth(text.frame)) * lineHeight + paragraphSpacing;
  const line = (fontSize * (pointsOf(text) > 0 ? point : lineHeight) * BASE_FONT_SIZE) / REFERENCE_HEIGHT;
  // Lines have some room above and below them anyway, so they need no gap once they are written.
  const added = Math.max(0, Math.min(lines, linesToCome(text)) * line - GAP);
  return { ...text, frame: { ...text.frame, yEnd: text.frame.yEnd + added } };
}

const othersOn = ({ children, backgroundImage }: ResolvedSlide) => children.filter(({ id }) => id !== backgroundImage);

/** A card that the headline lies on takes other texts too, as far as it reaches to the right. */
function takenBy(other: SlideChild, head?: TextBlock): EdgeRect {
  const bounds = rotatedBounds(setOff(other));
  if (!head || !isBlock(other) || other.type === "text") return bounds;
  const [{ xStart, xEnd, yStart, yEnd }, { frame }] = [bounds, head];
  const isAround = xStart <= frame.xStart && xEnd >= frame.xEnd && yStart <= frame.yStart && yEnd >= frame.yEnd;
  return isAround ? { ...bounds, xStart: xEnd, xEnd: 1 } : bounds;
}

/** Right below the last text under the headline that leaves room there. */
function nextInColumn(text: TextBlock, head: TextBlock, texts: readonly TextBlock[], taken: readonly EdgeRect[]) {
  const column = texts.filter(({ frame }) => frame.xStart < head.frame.xEnd && frame.xEnd > head.frame.xStart);
  const ends = column.map((above) => setOff(above).frame.yEnd).toSorted((a, b) => b - a);
  return [GAP, 0]
    .flatMap((gap) => ends.map((end) => freeRoom(sizedAt(text, [minX(head.frame), end + gap]), taken, gap)))
    .find((room) => room?.cost === 0);
}

/** Right below the headline, where most makes way for what is written; beside what leaves no second point there. */
function tightRoom(text: TextBlock, head: TextBlock, taken: readonly EdgeRect[], theme: ResolvedTheme) {
  const roomWith = (lines: number, gap: number) => {
    const start = sizedAt(withLines(text, lines, theme), [minX(head.frame), head.frame.yStart]);
    const room = freeRoom(start, taken, gap, costs.textUp);
    const missing = Math.min(ENOUGH_TO_COME, linesToCome(text)) - lines;
    return room && { ...room, cost: room.cost + missing * costs.lineWithoutRoom };
  };
  // A line has some room above and below it.
  if (pointsOf(text) === 0) return roomWith(0, -GAP / 2);
  const [one, two] = [roomWith(0, 0), roomWith(1, 0)];
  return two?.place.yStart === one?.place.yStart ? two : one;
}

/** Room for what will be written, else right below the headline, where most makes way for it. */
function roomToWrite(text: TextBlock, slide: ResolvedSlide, labels: readonly EdgeRect[]): Room | undefined {
  const head = columnHead(slide);
  const taken = [...othersOn(slide).map((other) => takenBy(other, head)), ...labels];
  const written = withLines(text, ENOUGH_TO_COME, slide.theme);
  // What is written first leaves room for a headline.
  if (!head) return freeRoom(sizedAt(written, [headlinePlace.xStart, CONTENT_TOP]), taken);
  const left = minX(head.frame);
  const next = nextInColumn(written, head, textsOf(slide), taken);
  if (next) return next;
  const free = freeRoom(sizedAt(written, [left, headlinePlace.yStart]), taken, GAP, costs.textUp);
  const tight = tightRoom(text, head, taken, slide.theme);
  return tight && tight.cost < (free?.cost ?? Infinity) ? tight : free;
}

/** Texts keep room for the lines to come: they push each other. */
function roomFor(block: Block, slide: ResolvedSlide, labels: readonly EdgeRect[]): Room | undefined {
  const isText = block.type === "text";
  if (isGrowing(block)) return roomToWrite(block, slide, labels);
  const there = othersOn(slide);
  // The names around a pie keep it off anyway.
  const others = isPie(block) ? there : there.map(setOff);
  const first = atHeadlinePlace(slide);
  const upCost = isText && !(first && isHeadline(first)) ? costs.headlineUp : undefined;
  const start = whereItBelongs(block, slide);
  const mostLines = isText ? 0 : Math.max(0, ...others.filter(isGrowing).map(linesToCome));
  let best: Room | undefined;
  for (let lines = mostLines; lines >= 0; lines--) {
    const loss = (mostLines - lines) * costs.lineWithoutRoom;
    if (best && loss >= best.cost) break;
    const taken = others.map((other) => (isGrowing(other) ? withLines(other, lines, slide.theme) : other));
    const room = freeRoom(start, [...taken.map(rotatedBounds), ...labels], GAP, upCost);
    if (room && room.cost + loss < (best?.cost ?? Infinity)) best = { ...room, cost: room.cost + loss };
  }
  return best;
}

const labelsOf = (child: SlideChild, theme: ResolvedTheme) =>
  isBlock(child) && isPie(child) ? pieLabelFrames(child, theme) : [];

/** With room for its labels on both sides, so that it stays in their middle. */
export function withLabels<Some extends Block>(block: Some, theme: ResolvedTheme): Some {
  const [x, y] = center(block.frame);
  const covered = [block.frame, ...labelsOf(block, theme)];
  const across = Math.max(...covered.flatMap(({ xStart, xEnd }) => [x - xStart, xEnd - x]));
  const down = Math.max(...covered.flatMap(({ yStart, yEnd }) => [y - yStart, yEnd - y]));
  return { ...block, frame: { xStart: x - across, xEnd: x + across, yStart: y - down, yEnd: y + down } };
}

/** A small pie has less room than the names around it, which a legend keeps together. */
function withLegend(pie: ChartBlock, { styles }: ResolvedTheme): ChartBlock {
  const { fontSize } = styles["small-text"];
  return {
    ...pie,
    frame: centeredPixels(560, 740),
    margin: undefined,
    showCategoryLabels: false,
    showLegend: true,
    "category-labels/font-size": fontSize,
    "value-labels/font-size": fontSize,
  };
}

const smallestScale = (block: Block) => (isPie(block) && !block.showLegend ? 0.6 : (smallest[block.type] ?? 0.4));

/** A text loses nothing as long as it is as wide as the headline above it. */
function columnScale(block: Block, slide: ResolvedSlide): number {
  const head = isGrowing(block) ? columnHead(slide) : undefined;
  return head ? Math.min(1, rectWidth(head.frame) / rectWidth(block.frame)) : 1;
}

interface Best<Some> {
  readonly block?: Some;
  readonly cost: number;
}

function inBestRoom<Some extends Block>(
  block: Some,
  slide: ResolvedSlide,
  fitted: (sized: Some) => Some = (sized) => sized,
): Best<Some> {
  const labels = slide.children.flatMap((child) => labelsOf(child, slide.theme));
  const halved = block.type === "text" ? costs.halfTheWidth : costs.halfTheSize;
  const column = columnScale(block, slide);
  const least = smallestScale(block);
  const allowed = [...scales, column].filter((one) => one > least);
  let best: Best<Some> = { cost: Infinity };
  for (const scale of [...allowed.toSorted((a, b) => b - a), least]) {
    const loss = Math.max(0, column - scale) * 2 * halved;
    if (loss >= best.cost) break;
    const sized = scale === 1 ? block : fitted(scaled(block, scale, slide.theme));
    const labelled = isPie(sized) ? withLabels(sized, slide.theme) : sized;
    const room = roomFor(labelled, slide, labels);
    if (!room || room.cost + loss >= best.cost) continue;
    best = { block: moved(sized, offset(labelled.frame, room.place)), cost: room.cost + loss };
  }
  return best;
}

/** A text's frame may be far wider than its words. */
function withoutBareRoom(slide: ResolvedSlide): ResolvedSlide {
  const asWideAsWords = (child: SlideChild) =>
    isGrowing(child) && (child.textAlign ?? "left") === "left"
      ? { ...child, frame: { ...child.frame, xEnd: endOfWords(child, slide.theme) + COLUMN_GAP } }
      : child;
  return { ...slide, children: slide.children.map(asWideAsWords) };
}

/** A chart that has had to get lower need not get narrower than what is beside it asks for: its names need the width. */
function asWideAsFree<Some extends Block>(
  placed: Some,
  own: Some,
  { theme, children, backgroundImage }: ResolvedSlide,
): Some {
  const width = rectWidth(own.frame);
  if (own.type !== "chart" || isPie(own)) return placed;
  const { xStart, xEnd, yStart, yEnd } = placed.frame;
  const beside = children
    .filter(({ id }) => id !== backgroundImage)
    .flatMap((child) => [rotatedBounds(child), ...labelsOf(child, theme)])
    .filter((other) => other.yStart < yEnd && other.yEnd > yStart);
  const left = Math.max(EDGE, ...beside.flatMap((other) => (other.xEnd <= xStart ? other.xEnd + GAP : [])));
  const right = Math.min(1 - EDGE, ...beside.flatMap((other) => (other.xStart >= xEnd ? other.xStart - GAP : [])));
  const wide = Math.max(xEnd - xStart, Math.min(width, right - left));
  const start = clamp((xStart + xEnd - wide) / 2, left, right - wide);
  return { ...placed, frame: { ...placed.frame, xStart: start, xEnd: start + wide } };
}

/** In the middle when there is room nowhere. `fitted` gives a narrower text or table the height that it needs. */
export function inFreeRoom<Some extends Block>(
  block: Some,
  slide: ResolvedSlide,
  fitted?: (sized: Some) => Some,
): Some {
  const inRoom = inBestRoom(block, slide, fitted);
  if (inRoom.block && inRoom.cost < costs.besideWords) return asWideAsFree(inRoom.block, block, slide);
  const bare = withoutBareRoom(slide);
  const beside = block.type === "text" ? undefined : inBestRoom(block, bare, fitted);
  if (beside?.block && beside.cost + costs.besideWords < inRoom.cost) return asWideAsFree(beside.block, block, bare);
  const small = !inRoom.block && isPie(block) ? inBestRoom(withLegend(block, slide.theme), slide).block : undefined;
  if (inRoom.block) return asWideAsFree(inRoom.block, block, slide);
  return (small as Some | undefined) ?? atFreePlace([block], slide)[0] ?? block;
}
