import { sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { isSame, TINY } from "app/editor/operations/making-way";
import { hasMadeWay, inOwnRoom, rememberOwn } from "app/editor/operations/own-room";
import { isRule } from "app/text/styles/drawings";
import { isEqual } from "lib/equal";
import { center, move, overlaps } from "lib/geometry";
import { ownBefore } from "lib/own-before";
import type { BlockId, EdgeRect, ResolvedSlide, TextBlock } from "model/types";

/** Of the slide's height. */
const NEAR = 0.05;

interface Edge {
  /** Between the line and the text; below 0 where the text's frame reaches over the line. */
  readonly gap: number;
  readonly now: number;
  /** How far the line goes along with it. */
  readonly way: number;
}

const isNear = ({ gap }: Edge) => Math.abs(gap) < NEAR;

const nearestOf = (edges: readonly Edge[]): Edge | undefined =>
  edges.toSorted((a, b) => Math.abs(a.gap) - Math.abs(b.gap))[0];

/**
 * Along with the nearest text, of two that are as near with the lower one. One that needs less room doesn't draw it away
 * from what stays on its other side.
 */
function wayAlong(above: readonly Edge[], below: readonly Edge[]): number {
  const [upper, lower] = [nearestOf(above), nearestOf(below)];
  if (!upper || !lower) return (upper ?? lower)?.way ?? 0;
  return Math.abs(upper.gap) < Math.abs(lower.gap) - TINY
    ? Math.max(upper.way, Math.min(0, lower.way))
    : Math.min(lower.way, Math.max(0, upper.way));
}

/** Where the line's upper edge goes: not through the words above or below it. */
function topFor({ yStart, yEnd }: EdgeRect, above: readonly Edge[], below: readonly Edge[]): number {
  const highest = Math.max(...above.map(({ now, gap }) => now + Math.min(gap, 0)));
  const lowest = Math.min(...below.map(({ now, gap }) => now - Math.min(gap, 0) - (yEnd - yStart)));
  return Math.min(Math.max(yStart + wayAlong(above, below), highest), lowest);
}

/** Between lines that stand as far apart as those of the next row, a text may need less room than before about its middle. */
const isLower = (before: EdgeRect, now: EdgeRect) => now.yStart > before.yStart + TINY && now.yEnd < before.yEnd - TINY;

interface Design {
  readonly own: EdgeRect;
  /** Where the texts were around it. */
  readonly texts: ReadonlyMap<BlockId, EdgeRect>;
}

interface Left {
  readonly frame: EdgeRect;
  /** Of the texts. Somebody may have put one of them elsewhere since. */
  readonly tops: ReadonlyMap<BlockId, number>;
}

/** Reckoned from how a slide was designed, each line finds back in its old style. */
const known = ownBefore<Design, Left>();

function designOf({ id, frame }: SlideChild, texts: readonly TextBlock[]): Design {
  const isHere = (left: Left) =>
    isEqual(left.frame, frame) && texts.every((text) => isSame(left.tops.get(text.id) ?? NaN, text.frame.yStart));
  return known.find(id, isHere)?.own ?? { own: frame, texts: new Map(texts.map((text) => [text.id, text.frame])) };
}

/**
 * A line that is drawn right above a text, or under it, stays there when the text is moved or grows. `placed`: what has
 * other room than on the slide.
 */
export function withRules(slide: ResolvedSlide, placed: readonly SlideChild[]): readonly SlideChild[] {
  const texts = slide.children.filter(isText);
  const frameNow = ({ id, frame }: TextBlock) => placed.find((one) => one.id === id)?.frame ?? frame;
  const tops = new Map(texts.map((text) => [text.id, frameNow(text).yStart]));
  const rules = slide.children.filter(isRule).flatMap((rule) => {
    const now = placed.find(({ id }) => id === rule.id) ?? rule;
    const isStruck = (text: TextBlock) => overlaps(frameNow(text), now.frame);
    // It has gone down or up with the words that it stands at.
    if (!isEqual(now.frame, rule.frame) && !texts.some(isStruck)) return [];
    const design = designOf(rule, texts);
    const { own } = design;
    const frames = texts
      .filter((text) => sharesColumns(text, rule))
      .map((text) => ({ before: design.texts.get(text.id) ?? text.frame, now: frameNow(text) }));
    const edges = (edge: "yStart" | "yEnd", gapOf: (edge: number) => number) =>
      frames.map(({ before, now }) => ({
        gap: gapOf(before[edge]),
        now: now[edge],
        way: isLower(before, now) ? center(now)[1] - center(before)[1] : now[edge] - before[edge],
      }));
    const above = edges("yEnd", (end) => own.yStart - end);
    const below = edges("yStart", (start) => start - own.yEnd);
    // Far from all texts it only goes where everything does.
    if (![...above, ...below].some(isNear)) return [];
    const way = topFor(own, above.filter(isNear), below.filter(isNear)) - own.yStart;
    const frame = isSame(way, 0) ? own : move(own, [0, way]);
    known.remember(rule.id, design, { frame, tops });
    if (isEqual(frame, now.frame)) return [];
    if (hasMadeWay(now)) rememberOwn(inOwnRoom(now), frame);
    return { ...now, frame };
  });
  return [...placed.filter(({ id }) => !rules.some((rule) => rule.id === id)), ...rules];
}
