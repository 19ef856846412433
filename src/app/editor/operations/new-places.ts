// Where something new goes: to the place where such things belong on a slide, or into the free room nearest to that. It
// starts smaller before it covers anything.
import { COLUMN_GAP, endOfWords } from "app/editor/operations/beside-words";
import { isBlock, isText, type SlideChild } from "app/editor/operations/edit";
import { freeRoom, GAP, type Room } from "app/editor/operations/free-room";
import { atFreePlace, moved } from "app/editor/operations/placing";
import {
  atHeadlinePlace,
  besideList,
  columnHead,
  costs,
  headlinePlace,
  isGrowing,
  isHeadline,
  isList,
  linesToCome,
  othersOn,
  roomToWrite,
  setOff,
  sizedAt,
  textsOf,
  withLines,
} from "app/editor/operations/text-places";
import { isPie, pieLabelFrames } from "app/slides/chart/pie-labels";
import { center, minX, offset, overlaps, rectHeight, rectWidth, rotatedBounds } from "lib/geometry";
import { clamp } from "lib/number";
import { centeredPixels } from "model/slide-size";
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

/** A text that has the last one fits beside a chart in the slide's middle. */
const scales = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4, 0.3, 0.198];
/** So that it can still be read, or seen. */
const smallest: Partial<Record<BlockType, number>> = { text: 0.198, table: 0.55 };
/** What half of its size is worth: a table's letters get as much smaller, and a picture is there to be seen. */
const halves: Partial<Record<BlockType, number>> = {
  text: costs.halfTheWidth,
  table: 2 * costs.halfTheSize,
  image: 2 * costs.halfTheSize,
  video: 2 * costs.halfTheSize,
};
/** Of the slide, which a chart keeps off. */
const EDGE = 0.03;

/** A chart that comes beside a headline is at least so large: smaller ones fit beside most, and look lost there. */
const LEAST_AT_HEADLINE = 0.7;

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

/** Texts and shapes begin at the headline's left edge, where others can follow them. All else is centred. */
function whereItBelongs(block: Block, slide: ResolvedSlide): EdgeRect {
  const isWritten = block.type === "text";
  const isAtLeft = isWritten || block.type === "shape";
  const left = isAtLeft ? minX(atHeadlinePlace(slide)?.frame ?? headlinePlace) : (1 - rectWidth(block.frame)) / 2;
  return sizedAt(block, [left, isWritten ? headlinePlace.yStart : (1 - rectHeight(block.frame)) / 2]);
}

/** Texts keep room for the lines to come: they push each other. */
function roomFor(block: Block, slide: ResolvedSlide, labels: readonly EdgeRect[]): Room | undefined {
  const isWritten = block.type === "text";
  if (isGrowing(block)) return roomToWrite(block, slide, labels);
  const there = othersOn(slide);
  // The names around a pie keep it off anyway.
  const others = isPie(block) ? there : there.map(setOff);
  const first = atHeadlinePlace(slide);
  const upCost = isWritten && !(first && isHeadline(first)) ? costs.headlineUp : undefined;
  const start = whereItBelongs(block, slide);
  const mostLines = isWritten ? 0 : Math.max(0, ...others.filter(isGrowing).map(linesToCome));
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
  least = smallestScale(block),
): Best<Some> {
  const labels = slide.children.flatMap((child) => labelsOf(child, slide.theme));
  const halved = halves[block.type] ?? costs.halfTheSize;
  const column = columnScale(block, slide);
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
function withoutBareRoom(slide: ResolvedSlide, isWide: (child: SlideChild) => child is TextBlock): ResolvedSlide {
  const asWideAsWords = (child: SlideChild) =>
    isWide(child) && (child.textAlign ?? "left") === "left"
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

/** Beside short words, also a headline's, or where a low one would be anyway. */
function largeChart<Some extends Block>(
  chart: Some,
  low: Some | undefined,
  slide: ResolvedSlide,
  fitted: (sized: Some) => Some,
): Some | undefined {
  const isLow = low && rectHeight(low.frame) < LEAST_AT_HEADLINE * rectHeight(chart.frame);
  if (chart.type !== "chart" || (low && (isPie(chart) || !isLow))) return undefined;
  const bare = withoutBareRoom(slide, isText);
  const { block } = inBestRoom<Some>(chart, bare, fitted, LEAST_AT_HEADLINE);
  const isThere = block && [...textsOf(slide), ...(low ? [low] : [])].some(({ frame }) => overlaps(frame, block.frame));
  return isThere ? asWideAsFree<Some>(block, chart, bare) : undefined;
}

/** In the middle when there is room nowhere. `fitted` gives a narrower text or table the height that it needs. */
export function inFreeRoom<Some extends Block>(
  block: Some,
  slide: ResolvedSlide,
  fitted: (sized: Some) => Some = (sized) => sized,
): Some {
  const second = isList(block) ? besideList(block, slide, fitted) : undefined;
  if (second) return second;
  const inRoom = inBestRoom(block, slide, fitted);
  if (inRoom.block && inRoom.cost < costs.besideWords) return asWideAsFree(inRoom.block, block, slide);
  const besidePoints = isGrowing(block) && inRoom.cost > costs.besideList && besideList(block, slide, fitted);
  if (besidePoints) return besidePoints;
  const bare = withoutBareRoom(slide, isGrowing);
  const beside = block.type === "text" ? undefined : inBestRoom<Some>(block, bare, fitted);
  const isBeside = beside?.block !== undefined && beside.cost + costs.besideWords < inRoom.cost;
  const found: Some | undefined = isBeside ? beside.block : inRoom.block;
  const large = largeChart(block, found, slide, fitted);
  if (large) return large;
  if (found) return asWideAsFree(found, block, isBeside ? bare : slide);
  const small = isPie(block) ? inBestRoom(withLegend(block, slide.theme), slide).block : undefined;
  return (small as Some | undefined) ?? atFreePlace([block], slide)[0] ?? block;
}
