// How far texts push each other. A stack keeps its gaps; a far text is pushed as soon as it is reached.
import { isInColumn, stackGap } from "app/editor/canvas/push-down";
import { maxY, minY, rectHeight } from "lib/geometry";
import { alignResizedRect, isLocked } from "model/block/core";
import type { EntityId, ResolvedTheme, TextBlock } from "model/types";

/** Where a text lies while nothing pushes it, where it lies now, and in the room that it takes next. */
export interface Place {
  readonly rest: TextBlock;
  readonly now: TextBlock;
  readonly after: TextBlock;
}

interface Pushed extends Place {
  readonly push: number;
  /** How far its edge has moved on the side of the next text. */
  readonly edge: number;
  /** Up to which distance it takes the next along. */
  readonly reach: number;
}

type Pushes = ReadonlyMap<EntityId, Pushed>;
type Side = keyof typeof sides;

/** Of the distance at which texts are a stack: what is kept free before a far one. */
const LEAST_GAP = 1 / 3;
/** Where a footer begins. It stands at the same place on every slide. */
const FOOTER_TOP = 0.9;

const TINY = 1e-6;

export const isSame = (a: number, b: number): boolean => Math.abs(a - b) < TINY;

/** As high as the other, where it is: a text that grows by itself keeps the edge or the centre that it is aligned to. */
function grownLike({ frame }: TextBlock, text: TextBlock): TextBlock {
  const grown = { ...frame, yEnd: frame.yStart + rectHeight(text.frame) };
  return { ...text, frame: alignResizedRect(grown, frame, text.verticalAlign ?? "top", "y") };
}

/** How far somebody or something has moved it from the place. */
export const wayFrom = (place: TextBlock, text: TextBlock): number =>
  minY(text.frame) - minY(grownLike(place, text).frame);

function isFixed({ rest: { frame }, now }: Place): boolean {
  return isLocked(now) || (minY(frame) >= FOOTER_TOP && maxY(frame) <= 1);
}

/** Where the text begins and ends, seen from the one that pushes. */
const sides = {
  up: ({ frame }: TextBlock) => [-maxY(frame), -minY(frame)] as const,
  down: ({ frame }: TextBlock) => [minY(frame), maxY(frame)] as const,
};

const gap = (side: Side, text: TextBlock, next: TextBlock) => sides[side](next)[0] - sides[side](text)[1];

/** How far the text must go for the one before it. */
function pushBy(side: Side, pusher: Pushed, place: Place, up?: Pushes) {
  const { edge, reach } = pusher;
  const [resting, seen] = [gap(side, pusher.rest, place.rest), gap(side, pusher.now, place.now)];
  const least = reach * LEAST_GAP;
  // At the least gap it has been pushed there, and nobody knows from where.
  const isStacked = resting < reach && !isSame(resting, least);
  // Nothing comes back to a place that was taken meanwhile.
  const isTaken = up && seen > -TINY && !isFixed(pusher);
  const wanted = Math.max(isStacked ? resting : least, isTaken ? 0 : -Infinity);
  const closer = (up?.get(place.rest.id)?.edge ?? 0) - (up?.get(pusher.rest.id)?.push ?? 0);
  // What somebody has put nearer stays as near.
  return { push: edge + closer + Math.min(wanted, seen) - resting, edge, reach, isStacked };
}

/** `up`: how far they have gone up before. `stays`: none comes back. */
function pushesTo(
  side: Side,
  places: readonly Place[],
  theme: ResolvedTheme,
  { up, stays }: { readonly up?: Pushes; readonly stays?: boolean } = {},
): Pushes {
  const begin = ({ now }: Place) => sides[side](now)[0];
  const end = (text: TextBlock) => sides[side](text)[1];
  const done = new Map<EntityId, Pushed>();
  for (const place of places.toSorted((a, b) => begin(a) - begin(b))) {
    const { rest, now, after } = place;
    const pushing = [...done.values()]
      .filter((pusher) => isInColumn(pusher.now, now))
      .map((pusher) => pushBy(side, pusher, place, up))
      .sort((a, b) => b.push - a.push);
    // It follows a stack that has become shorter than it was at first.
    const stacked = pushing.filter(({ isStacked }) => isStacked).map(({ edge }) => edge);
    const nearest = stacked.length > 0 ? Math.min(0, Math.max(...stacked)) : 0;
    const least = stays ? wayFrom(rest, now) + (up?.get(rest.id)?.push ?? 0) : nearest;
    const push = isFixed(place) ? 0 : Math.max(least, pushing[0]?.push ?? least);
    // The frame of a turned text says nothing of what lies under it on the screen.
    const growth = now.rotation ? 0 : end(grownLike(rest, after)) - end(rest);
    const carried = isSame(push, 0) ? 0 : (pushing[0]?.reach ?? 0);
    done.set(rest.id, { ...place, push, edge: push + growth, reach: Math.max(stackGap(rest, theme), carried) });
  }
  return done;
}

/** How far each text is pushed from its resting place. */
export function pushes(places: readonly Place[], theme: ResolvedTheme, stays = false): (id: EntityId) => number {
  const up = pushesTo("up", places, theme);
  const down = pushesTo("down", places, theme, { up, stays });
  return (id) => (down.get(id)?.push ?? 0) - (up.get(id)?.push ?? 0);
}
