import { blocksById, blocksIn, findPlaced, isBlock, type SlideChild } from "app/editor/operations/edit";
import { GAP } from "app/editor/operations/free-room";
import { withLabels } from "app/editor/operations/new-places";
import { hasMadeWay, inOwnRoom, rememberOwn } from "app/editor/operations/own-room";
import { centeredAt, moved } from "app/editor/operations/placing";
import { isPie, pieLabelFrames } from "app/slides/chart/pie-labels";
import { isEqual } from "lib/equal";
import { center, isSameSize, move, overlaps, rectHeight, rectWidth, rotatedBounds } from "lib/geometry";
import { ownBefore } from "lib/own-before";
import { centeredFrame } from "model/block/core";
import { newChartBlock } from "model/chart/core";
import type { ChartBlock, EdgeRect, ResolvedSlide, ResolvedTheme } from "model/types";

/** Of the slide. */
const [TOP, FOOT] = [0.03, 0.97];

const knownFrames = ownBefore<EdgeRect>();

/** As large as the chart was when it last was such a one, else of the usual size, and where the chart is now. */
export function frameAsBefore(chart: ChartBlock, theme: ResolvedTheme): EdgeRect {
  const { id, frame } = chart;
  const usual = isPie(chart) ? withLabels(chart, theme).frame : newChartBlock("pie").frame;
  const { own, given } = knownFrames.find(id, (left) => isEqual(left, frame)) ??
    knownFrames.find(id, (left) => isSameSize(left, frame)) ?? { own: usual, given: usual };
  const [[x, y], [oldX, oldY]] = [center(frame), center(given)];
  const next = move(own, [x - oldX, y - oldY]);
  knownFrames.remember(id, frame, next);
  return next;
}

/** A chart that a colleague has made a pie, or a pie no longer, gets its size back here, too. */
export function rememberTurned(before: ResolvedSlide, after: ResolvedSlide): void {
  const olds = blocksById(before.children);
  for (const block of blocksIn(after.children)) {
    const was = olds[block.id];
    if (was?.type !== "chart" || block.type !== "chart" || isPie(was) === isPie(block)) continue;
    knownFrames.remember(block.id, was.frame, block.frame);
    const alone = turnedAlone(was, block, before);
    if (alone) rememberOwn(alone, block.frame);
  }
}

/** With the names around a pie. */
const framesOf = (chart: ChartBlock, { theme }: ResolvedSlide) => [
  chart.frame,
  ...(isPie(chart) ? pieLabelFrames(chart, theme) : []),
];

/** What it has come onto, and wasn't on before, and with which of its parts. */
function hitsOf(chart: ChartBlock, before: ChartBlock, slide: ResolvedSlide) {
  const others = slide.children.filter(({ id }) => id !== chart.id && id !== slide.backgroundImage).map(rotatedBounds);
  const [known, frames] = [framesOf(before, slide), framesOf(chart, slide)];
  return others
    .filter((other) => !known.some((one) => overlaps(one, other)))
    .flatMap((other) => frames.filter((one) => overlaps(one, other)).map((one) => [one, other] as const));
}

const isFree = (chart: ChartBlock, before: ChartBlock, slide: ResolvedSlide) =>
  framesOf(chart, slide).every(
    ({ xStart, xEnd, yStart, yEnd }) => xStart >= 0 && xEnd <= 1 && yStart >= TOP && yEnd <= FOOT,
  ) && hitsOf(chart, before, slide).length === 0;

/** Up or down, if that clears what its names have newly come onto. */
function offOthers(pie: ChartBlock, before: ChartBlock, slide: ResolvedSlide): ChartBlock {
  const hits = hitsOf(pie, before, slide);
  const ways = [
    Math.max(...hits.map(([one, other]) => other.yEnd - one.yStart)) + GAP,
    Math.min(...hits.map(([one, other]) => other.yStart - one.yEnd)) - GAP,
  ];
  const places = hits.length > 0 ? ways.map((way) => moved(pie, [0, way])) : [];
  return places.find((place) => isFree(place, before, slide)) ?? pie;
}

/** Smaller ones would be lost among their names. */
const SHARES = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4];

/** The names of a pie stand around it, where another chart may have had less room than they need. */
function inRoomOf(before: ChartBlock, pie: ChartBlock, slide: ResolvedSlide): ChartBlock {
  const [width, height] = [rectWidth(pie.frame), rectHeight(pie.frame)];
  const sizes = SHARES.map((share) =>
    share === 1 ? pie : centeredAt({ ...pie, frame: centeredFrame(width * share, height * share) }, center(pie.frame)),
  );
  const sized = sizes.find((one) => isFree(one, before, slide)) ?? sizes.at(-1) ?? pie;
  if (sized !== pie) knownFrames.remember(pie.id, before.frame, sized.frame);
  return sized;
}

/** Where it would be if the chart hadn't made way for a headline. Nothing when it hasn't. */
function turnedAlone(before: ChartBlock, turned: ChartBlock, slide: ResolvedSlide): ChartBlock | undefined {
  if (!hasMadeWay(before)) return undefined;
  const own = inOwnRoom(before);
  const alone = { ...turned, frame: frameAsBefore(own, slide.theme) };
  return isPie(alone) ? inRoomOf(own, alone, slide) : alone;
}

/** Below the headline that the chart has made way for. */
function turnedBelow(before: ChartBlock, turned: ChartBlock, slide: ResolvedSlide): ChartBlock {
  const alone = turnedAlone(before, turned, slide);
  if (!alone) return turned;
  const { yStart, yEnd } = before.frame;
  const below = { ...alone.frame, yStart, yEnd: Math.max(yEnd, alone.frame.yEnd) };
  const lower = { ...turned, frame: isPie(turned) || hasMadeWay(turned) ? turned.frame : below };
  // It comes up to there once its room is free again.
  rememberOwn(alone, lower.frame);
  return lower;
}

/** With other figures the names around a pie stand elsewhere, and may come onto a headline. */
export function withPieRoom(slide: ResolvedSlide, changed: readonly SlideChild[]): readonly SlideChild[] {
  return changed.map((child) => {
    if (!isBlock(child) || child.type !== "chart") return child;
    const [before] = findPlaced(slide, [child.id]);
    if (!before || !isBlock(before) || before.type !== "chart") return child;
    if (isPie(before) !== isPie(child))
      return turnedBelow(before, isPie(child) ? inRoomOf(before, child, slide) : child, slide);
    return isPie(child) && isEqual(before.frame, child.frame) ? offOthers(child, before, slide) : child;
  });
}
