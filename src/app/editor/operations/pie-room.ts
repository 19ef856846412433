import { findPlaced, isBlock, type SlideChild } from "app/editor/operations/edit";
import { GAP } from "app/editor/operations/free-room";
import { moved } from "app/editor/operations/placing";
import { isPie, pieLabelFrames } from "app/slides/chart/pie-labels";
import { isEqual } from "lib/equal";
import { overlaps, rotatedBounds } from "lib/geometry";
import type { ChartBlock, EdgeRect, ResolvedSlide } from "model/types";

/** Of the slide. */
const [TOP, FOOT] = [0.03, 0.97];

/** Up or down, if that clears what its names have newly come onto. */
function offOthers(pie: ChartBlock, before: ChartBlock, slide: ResolvedSlide): ChartBlock {
  const others = slide.children.filter(({ id }) => id !== pie.id && id !== slide.backgroundImage).map(rotatedBounds);
  const framesOf = (one: ChartBlock) => [one.frame, ...pieLabelFrames(one, slide.theme)];
  const over = (frames: readonly EdgeRect[]) => others.filter((other) => frames.some((one) => overlaps(one, other)));
  const [known, frames] = [over(framesOf(before)), framesOf(pie)];
  const hits = over(frames).flatMap((other) =>
    known.includes(other) ? [] : frames.filter((one) => overlaps(one, other)).map((one) => [one, other] as const),
  );
  const ways = [
    Math.max(...hits.map(([one, other]) => other.yEnd - one.yStart)) + GAP,
    Math.min(...hits.map(([one, other]) => other.yStart - one.yEnd)) - GAP,
  ];
  const places = hits.length > 0 ? ways.map((way) => moved(pie, [0, way])) : [];
  const isFree = (place: ChartBlock) => {
    const there = framesOf(place);
    return (
      there.every(({ yStart, yEnd }) => yStart >= TOP && yEnd <= FOOT) &&
      over(there).every((other) => known.includes(other))
    );
  };
  return places.find(isFree) ?? pie;
}

/** With other figures the names around a pie stand elsewhere, and may come onto a headline. */
export function withPieRoom(slide: ResolvedSlide, changed: readonly SlideChild[]): readonly SlideChild[] {
  return changed.map((child) => {
    const [before] = isBlock(child) && isPie(child) ? findPlaced(slide, [child.id]) : [];
    const isHere = before && isBlock(before) && isPie(before) && isEqual(before.frame, child.frame);
    return isHere ? offOthers(child as ChartBlock, before, slide) : child;
  });
}
