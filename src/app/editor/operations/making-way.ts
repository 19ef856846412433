// How far texts push each other.
//
// A text has a resting place, where it lies while nothing pushes it. One that grows pushes the next in its column, which
// pushes the one after that: first upwards, as some texts keep their lower edge or their centre, then downwards. Each
// push is reckoned from the resting places, and never from the last one: so nothing is left of it once the text has
// shrunk again.
//
// Texts that rest close to each other, with nothing drawn between them and no other beside them, are a stack, and keep
// their gap. Any other is pushed only when it is reached.
import { isBeside, isInColumn, stackGap } from "app/editor/canvas/push-down";
import { type Drawn, isDivided } from "app/editor/operations/dividing";
import { maxY, minY, rectHeight } from "lib/geometry";
import { alignResizedRect, isLocked } from "model/block/core";
import type { EntityId, ResolvedTheme, TextBlock } from "model/types";

export interface Place {
  readonly rest: TextBlock;
  readonly now: TextBlock;
  /** In the room that it takes next. */
  readonly after: TextBlock;
}

/** What decides which texts are stacked. */
export interface Ground {
  readonly theme: ResolvedTheme;
  readonly drawn: Drawn;
}

interface Pushed extends Place {
  readonly push: number;
  /** How far its edge towards the next text has moved: by the push, and by its own growth. */
  readonly edge: number;
}

type Pushes = ReadonlyMap<EntityId, Pushed>;
type Direction = keyof typeof spans;

/** What stays free before a text that isn't stacked: this share of the widest gap within a stack. */
const LEAST_GAP = 1 / 2;
/** Where a footer begins. It stands at the same place on every slide. */
const FOOTER_TOP = 0.9;

export const TINY = 1e-6;

export const isSame = (a: number, b: number): boolean => Math.abs(a - b) < TINY;

/** With the height of the other: a text that grows by itself keeps the edge or the centre that it is aligned to. */
function grownLike({ frame }: TextBlock, text: TextBlock): TextBlock {
  const grown = { ...frame, yEnd: frame.yStart + rectHeight(text.frame) };
  return { ...text, frame: alignResizedRect(grown, frame, text.verticalAlign ?? "top", "y") };
}

/** How far down the text lies from the place, but for what it has grown. */
export const distanceFrom = (place: TextBlock, text: TextBlock): number =>
  minY(text.frame) - minY(grownLike(place, text).frame);

function isFixed({ rest: { frame }, now }: Place): boolean {
  return isLocked(now) || (minY(frame) >= FOOTER_TOP && maxY(frame) <= 1);
}

/** Where a text begins and ends for what comes in this direction. */
const spans = {
  up: ({ frame }: TextBlock) => ({ start: -maxY(frame), end: -minY(frame) }),
  down: ({ frame }: TextBlock) => ({ start: minY(frame), end: maxY(frame) }),
};

interface Pass {
  readonly places: readonly Place[];
  readonly direction: Direction;
  readonly ground: Ground;
  /** How far all have gone up before. */
  readonly up?: Pushes;
  /** What is pushed already comes no nearer to its resting place. */
  readonly staysPushed?: boolean;
}

/** Columns keep to what stands beside their texts, and not to the headline over them all. */
const spansOthers = (pusher: TextBlock, text: TextBlock, places: readonly Place[]) =>
  places.some(({ rest }) => isInColumn(pusher, rest) && isBeside(text, rest));

/** How far the pusher moves the text. */
function pushBy(pusher: Pushed, { rest, now, after }: Place, { places, direction, ground, up }: Pass) {
  const span = spans[direction];
  const restingGap = span(rest).start - span(pusher.rest).end;
  const gapNow = span(now).start - span(pusher.now).end;
  const reach = stackGap(pusher.rest, rest, ground.theme);
  const isApart = isDivided(pusher.rest, rest, ground.drawn);
  const leastGap = isApart ? 0 : reach * LEAST_GAP;
  // At the least gap it has been pushed there, and nobody knows from where.
  const isNear = restingGap < reach && !isSame(restingGap, leastGap);
  const isStacked = isNear && (restingGap < leastGap || (!isApart && !spansOthers(pusher.rest, rest, places)));
  // Nothing comes back to a place that was taken meanwhile.
  const isTaken = direction === "down" && gapNow > -TINY && !isFixed(pusher);
  const stackedGap = isTaken ? Math.max(restingGap, 0) : restingGap;
  const gap = restingGap + (up?.get(pusher.rest.id)?.push ?? 0) - (up?.get(rest.id)?.edge ?? 0);
  // What has grown nearer by itself, or was put nearer, stays as near.
  const keptGap = Math.min(stackedGap, Math.max(gap, leastGap));
  const pushTo = (wantedGap: number) => pusher.edge + Math.min(wantedGap, gapNow) - gap;
  // Rather close to the other than off the slide.
  const leavesSlide = direction === "down" && maxY(grownLike(rest, after).frame) + pushTo(keptGap) > 1;
  const push = pushTo(isStacked && !leavesSlide ? keptGap : Math.min(keptGap, leastGap));
  return { pusher, isStacked, push };
}

/** `before`: those in its column that the direction leads through first. */
function pushed(place: Place, before: readonly Pushed[], pass: Pass): Pushed {
  const { direction, up, staysPushed } = pass;
  const { rest, now, after } = place;
  const pushes = before.map((pusher) => pushBy(pusher, place, pass));
  const strongest = pushes.toSorted((a, b) => b.push - a.push)[0];
  // A stack closes up behind a text that has become shorter than at rest.
  const stackedOn = pushes.filter(({ isStacked }) => isStacked).map(({ pusher }) => pusher.edge);
  const closingUp = stackedOn.length > 0 ? Math.min(0, Math.max(...stackedOn)) : 0;
  const least = staysPushed ? distanceFrom(rest, now) + (up?.get(rest.id)?.push ?? 0) : closingUp;
  const push = isFixed(place) ? 0 : Math.max(least, strongest?.push ?? least);
  const end = (text: TextBlock) => spans[direction](text).end;
  // The frame of a turned text says nothing of what lies under it on the screen.
  const growth = now.rotation ? 0 : end(grownLike(rest, after)) - end(rest);
  return { ...place, push, edge: push + growth };
}

function pushesIn(pass: Pass): Pushes {
  const start = ({ now }: Place) => spans[pass.direction](now).start;
  const done = new Map<EntityId, Pushed>();
  for (const place of pass.places.toSorted((a, b) => start(a) - start(b))) {
    const before = [...done.values()].filter((pusher) => isInColumn(pusher.now, place.now));
    done.set(place.rest.id, pushed(place, before, pass));
  }
  return done;
}

/** How far down each text is pushed from its resting place. */
export function pushesOf(places: readonly Place[], ground: Ground, staysPushed = false): (id: EntityId) => number {
  const up = pushesIn({ places, direction: "up", ground });
  const down = pushesIn({ places, direction: "down", ground, up, staysPushed });
  return (id) => (down.get(id)?.push ?? 0) - (up.get(id)?.push ?? 0);
}
