// How far texts push each other.
//
// A text has a resting place, where it lies while nothing pushes it. One that grows pushes the next in its column, which
// pushes the one after that: first upwards, as some texts keep their lower edge or their centre, then downwards. Each
// push is reckoned from the resting places, and never from the last one: so nothing is left of it once the text has
// shrunk again.
//
// Texts that rest close to each other, with nothing drawn between them, are a stack, and keep their gap. Any other is
// pushed before one comes as close: once the page is loaded anew, only the gap tells which texts are stacked.
import type { BesideWords } from "app/editor/operations/beside-words";
import {
  isBeside,
  isInColumn,
  keptEdge,
  makesWay,
  type Standing,
  sharesColumns,
  sharesRows,
  stackGap,
} from "app/editor/operations/columns";
import { type Drawn, isDivided } from "app/editor/operations/dividing";
import { isThin } from "app/text/styles/drawings";
import { center, maxY, minY, rectHeight, rectWidth } from "lib/geometry";
import { clamp, sum } from "lib/number";
import { alignResizedRect } from "model/block/core";
import type { EdgeRect, EntityId, ResolvedTheme } from "model/types";

export interface Place {
  readonly rest: Standing;
  readonly now: Standing;
  /** In the room that it takes next. */
  readonly after: Standing;
}

/** What decides which texts are stacked. */
export interface Ground {
  readonly theme: ResolvedTheme;
  readonly drawn: Drawn;
  /** Without it words are taken to be as wide as their frames. */
  readonly isBesideWords?: BesideWords;
  /** Those that find their room on the slide together, once each has been pushed as far as it takes. */
  readonly inRows?: ReadonlySet<EntityId>;
}

interface GrownPlace extends Place {
  /** At rest, with the room that it takes next. */
  readonly grown: EdgeRect;
  /** How far down it lies now. */
  readonly away: number;
}

interface Pushed extends GrownPlace {
  readonly push: number;
  /** How far its edge towards the next text has moved: by the push, and by its own growth. */
  readonly edge: number;
  /** It goes with the text above it, and not with what stands beside it. */
  readonly isStacked: boolean;
}

type Pushes = ReadonlyMap<EntityId, Pushed>;
type Direction = keyof typeof spans;

/** A headline comes this much closer to columns before it moves them: they stand on a level with icons and pictures. */
const COLUMNS_SHARE = 0.7;
/** Where a footer begins. It stands at the same place on every slide. */
export const FOOTER_TOP = 0.915;

/** Of the slide. What grows upwards gives the usual margin up only where there is no room below it. */
const [UPPER_MARGIN, LEAST_MARGIN, LOWEST] = [0.102, 0.02, 0.95];

export const TINY = 1e-6;

export const isSame = (a: number, b: number): boolean => Math.abs(a - b) < TINY;

/** With the height of the text: one that grows by itself keeps the edge or the centre that it is aligned to. */
export function grownLike({ frame }: Standing, text: Standing): EdgeRect {
  const grown = { ...frame, yEnd: frame.yStart + rectHeight(text.frame) };
  return alignResizedRect(grown, frame, keptEdge(text), "y");
}

/** How far down the text lies from the place, but for what it has grown. */
export const distanceFrom = (place: Standing, text: Standing): number =>
  minY(text.frame) - minY(grownLike(place, text));

/** Like the lines at the foot of a title slide. They stay on it, even when the title reaches them there. */
const standsOnLowerEdge = (block: Standing) => keptEdge(block) === "bottom";

function isFixed({ rest, now }: Place): boolean {
  const [top, bottom] = [minY(rest.frame), maxY(rest.frame)];
  // At the slide's edge it may have been pushed there, and nobody knows from where.
  const isFooter = top >= FOOTER_TOP || (standsOnLowerEdge(rest) && isSame(bottom, 1));
  return !makesWay(now) || (isFooter && bottom < 1 + TINY);
}

/** Where a text begins and ends for what comes in this direction. */
const spans = {
  up: (frame: EdgeRect) => ({ start: -maxY(frame), end: -minY(frame) }),
  down: (frame: EdgeRect) => ({ start: minY(frame), end: maxY(frame) }),
};

interface Pass {
  readonly places: readonly GrownPlace[];
  readonly direction: Direction;
  readonly ground: Ground;
  /** How far all have gone up before. */
  readonly up?: Pushes;
  /** What is pushed already comes no nearer to its resting place. */
  readonly staysPushed?: boolean;
}

/** Whether it is a headline over several columns, the text in one of them. */
const spansOthers = (pusher: Standing, text: Standing, places: readonly Place[]) =>
  places.some(({ rest }) => isInColumn(pusher, rest) && isBeside(text, rest));

/** How close they may come without being a stack, as a share of the widest gap in one. */
function shareOfGap(pusher: Standing, text: Standing, { places, ground }: Pass): number {
  if (isDivided(pusher, text, ground.drawn)) return 0;
  return spansOthers(pusher, text, places) ? COLUMNS_SHARE : 1;
}

/** How far the pusher moves the text. */
function pushBy(pusher: Pushed, { rest, now, grown }: GrownPlace, pass: Pass) {
  const { direction, up } = pass;
  const span = spans[direction];
  const restingGap = span(rest.frame).start - span(pusher.rest.frame).end;
  const gapNow = span(now.frame).start - span(pusher.now.frame).end;
  const gap = restingGap + (up?.get(pusher.rest.id)?.push ?? 0) - (up?.get(rest.id)?.edge ?? 0);
  const widest = stackGap(pusher.rest, rest, pass.ground.theme);
  // Most are far from each other, and it takes long to find what parts them.
  const isNear = Math.min(restingGap, gap - pusher.edge) < widest;
  const reach = isNear ? widest * shareOfGap(pusher.rest, rest, pass) : widest;
  // Nothing comes back to a place that was taken meanwhile.
  const isTaken = direction === "down" && gapNow > -TINY && !isFixed(pusher);
  const keptGap = Math.min(isTaken ? Math.max(restingGap, 0) : restingGap, reach, gapNow);
  const pushTo = (wantedGap: number) => pusher.edge + wantedGap - gap;
  // Rather close to the other than off the slide.
  const isFree = direction === "up" || pass.ground.inRows?.has(rest.id);
  const room = isFree ? Infinity : 1 - maxY(grown) + (up?.get(rest.id)?.push ?? 0);
  const leastGap = standsOnLowerEdge(rest) ? -Infinity : Math.min(keptGap, 0);
  const push = Math.max(pushTo(leastGap), Math.min(pushTo(keptGap), room));
  // What it covers at rest was never put below it.
  const isStacked = restingGap > -TINY && restingGap < reach - TINY;
  return { pusher, isStacked, push };
}

/** Of the slide: what a text keeps from a line above it. */
const LINE_MARGIN = 0.012;

/** The lower edges of lines that part a text from the row above. One that keeps another edge is meant to reach them. */
const linesAbove = ({ rest }: Place, drawn: Drawn): readonly number[] =>
  keptEdge(rest) === "center"
    ? drawn
        .filter((frame) => isThin(frame) && sharesColumns({ frame }, rest))
        .map(maxY)
        .filter((edge) => edge < minY(rest.frame))
    : [];

/** With the texts below it on the slide, and no closer to each other. Pictures make way, or it is set smaller for them. */
function highest({ rest, grown }: GrownPlace, places: readonly GrownPlace[]): number {
  const end = maxY(rest.frame);
  const below = places.filter(
    ({ rest: { frame } }) => minY(frame) > end - TINY && minY(frame) < FOOTER_TOP && sharesColumns({ frame }, rest),
  );
  const reach = Math.max(end, ...below.map((other) => maxY(other.rest.frame))) - end;
  const growth = sum(below.map((other) => rectHeight(other.grown) - rectHeight(other.rest.frame)));
  return clamp(LOWEST - reach - growth - rectHeight(grown), LEAST_MARGIN, UPPER_MARGIN);
}

/** One that grows upwards stops at the slide's upper margin, or at the line above its row, and goes on downwards. */
function backInRow(place: GrownPlace, { places, ground }: Pass): number {
  const top = minY(place.rest.frame);
  const edges = [highest(place, places), ...linesAbove(place, ground.drawn).map((edge) => edge + LINE_MARGIN)];
  return top < 0 ? Number.NEGATIVE_INFINITY : Math.min(top, Math.max(...edges)) - minY(place.grown);
}

/** `before`: those in its column that the direction leads through first, if any of them moves. */
function pushed(place: GrownPlace, before: readonly Pushed[], pass: Pass): Pushed {
  const { direction, up, staysPushed } = pass;
  const { rest, now, grown, away } = place;
  const pushes = before.map((pusher) => pushBy(pusher, place, pass));
  const strongest = pushes.toSorted((a, b) => b.push - a.push)[0];
  // A stack closes up behind a text that has become shorter than at rest.
  const stackedOn = pushes.filter(({ isStacked }) => isStacked).map(({ pusher }) => pusher.edge);
  const closingUp = stackedOn.length > 0 ? Math.min(0, Math.max(...stackedOn)) : 0;
  const least = staysPushed ? away + (up?.get(rest.id)?.push ?? 0) : closingUp;
  const belowTop = direction === "down" ? backInRow(place, pass) + (up?.get(rest.id)?.push ?? 0) : least;
  const push = isFixed(place) ? 0 : Math.max(least, strongest?.push ?? least, belowTop);
  const end = (frame: EdgeRect) => spans[direction](frame).end;
  // The frame of a turned text says nothing of what lies under it on the screen.
  const growth = now.rotation ? 0 : end(grown) - end(rest.frame);
  return { ...place, push, edge: push + growth, isStacked: stackedOn.length > 0 };
}

export const isAlike = (a: Standing, b: Standing): boolean =>
  makesWay(a) && makesWay(b) && a.textStyle === b.textStyle && isSame(rectWidth(a.frame), rectWidth(b.frame));

const isLevel = (a: Standing, b: Standing): boolean =>
  isAlike(a, b) && !sharesColumns(a, b) && isSame(minY(a.frame), minY(b.frame));

const isAbove = (a: Standing, b: Standing): boolean => isInColumn(a, b) && minY(a.frame) < minY(b.frame);

/**
 * Whether they stand in a row below another one like it, as names with a few words each do. Something else may only happen
 * to begin as high: a caption, or the words below a longer name and those beside them.
 */
function isInRow(a: Standing, b: Standing, texts: readonly Standing[]): boolean {
  const isInRowAbove = (text: Standing) =>
    isAlike(text, a) && isAbove(text, a) && texts.some((other) => isLevel(text, other) && isAbove(other, b));
  return isLevel(a, b) && texts.some(isInRowAbove);
}

/** Like the amount at the end of a row, which stays beside the middle of its words. */
const isAtMiddle = (a: Standing, b: Standing): boolean =>
  [a, b].every((text) => makesWay(text) && keptEdge(text) === "center") &&
  !sharesColumns(a, b) &&
  isSame(center(a.frame)[1], center(b.frame)[1]);

/** Those of a row as far down as the farthest of them, also where no line holds them together. */
function level(row: readonly Pushed[], up: Pushes | undefined): readonly Pushed[] {
  const wayOf = ({ rest, push }: Pushed) => push - (up?.get(rest.id)?.push ?? 0);
  const farthest = Math.max(...row.filter(({ isStacked }) => !isStacked).map(wayOf));
  return row.map((place) => {
    const lower = Math.min(farthest, 1 - maxY(place.grown)) - wayOf(place);
    if (place.isStacked || lower < TINY) return place;
    return { ...place, push: place.push + lower, edge: place.edge + lower };
  });
}

/** Whether the place belongs to a column that stands beside the pusher's words. */
function isInNextColumn(pusher: Place, { now: text }: Place, { places, ground }: Pass): boolean {
  const isBesidePusher = (thing: Standing) => ground.isBesideWords?.(thing, pusher.now, ground.theme) === true;
  const isInColumnBeside = ({ now }: Place) =>
    sharesRows(now, pusher.now) && isBesidePusher(now) && sharesColumns(now, text);
  return isBesidePusher(text) && places.some(isInColumnBeside);
}

function isInWay(pusher: Place, place: Place, pass: Pass): boolean {
  return (
    isInColumn(pusher.now, place.now) &&
    // What has become narrower pushes nothing that stands beside it by now.
    sharesColumns(pusher.after, place.after) &&
    !pass.ground.isBesideWords?.(pusher.after, place.after, pass.ground.theme) &&
    !isInNextColumn(pusher, place, pass)
  );
}

function pushesIn(pass: Pass): Pushes {
  const { places, direction, up } = pass;
  const start = ({ now }: Place) => spans[direction](now.frame).start;
  const isMoving = ({ rest, away }: GrownPlace) =>
    [away, up?.get(rest.id)?.push ?? 0, up?.get(rest.id)?.edge ?? 0].some((way) => !isSame(way, 0));
  const [done, moving]: [Pushed[], Pushed[]] = [[], []];
  const rests = places.map(({ rest }) => rest);
  const left = new Set(places.toSorted((a, b) => start(a) - start(b)));
  for (const first of left) {
    const isInItsRow = ({ rest }: Place) =>
      direction === "down" && (isInRow(first.rest, rest, rests) || isAtMiddle(first.rest, rest));
    const row = [...left].filter((place) => place === first || isInItsRow(place));
    // Most texts lie where they rest, and nothing comes near them.
    const isReached = row.some((place) => isMoving(place) || moving.some((pusher) => isInWay(pusher, place, pass)));
    const pushedAlone = row.map((place) =>
      pushed(place, isReached ? done.filter((pusher) => isInWay(pusher, place, pass)) : [], pass),
    );
    for (const place of row) left.delete(place);
    for (const next of level(pushedAlone, up)) {
      done.push(next);
      if (isMoving(next) || !isSame(next.edge, 0)) moving.push(next);
    }
  }
  return new Map(done.map((place) => [place.rest.id, place]));
}

/** How far down each text is pushed from its resting place. */
export function pushesOf(asked: readonly Place[], ground: Ground, staysPushed = false): (id: EntityId) => number {
  const places = asked.map((place) => ({
    ...place,
    grown: grownLike(place.rest, place.after),
    away: distanceFrom(place.rest, place.now),
  }));
  const up = pushesIn({ places, direction: "up", ground });
  const down = pushesIn({ places, direction: "down", ground, up, staysPushed });
  return (id) => (down.get(id)?.push ?? 0) - (up.get(id)?.push ?? 0);
}
