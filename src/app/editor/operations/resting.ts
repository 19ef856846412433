// Each text lies at its resting place, or as far from it as others need. So all are back in their places once what was
// written is gone, in whatever order, and whatever was moved meanwhile.
import { isInColumn } from "app/editor/canvas/push-down";
import { isSame, pushes, wayFrom } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { maxY, minY, move } from "lib/geometry";
import type { EntityId, ResolvedTheme, TextBlock } from "model/types";

type Texts = readonly TextBlock[];

export interface Arrangement {
  /** Where they lie while nothing pushes them, as high as they were at first. */
  readonly resting: Texts;
  /** Wherever they were left once, as undo brings them back there. */
  readonly left: Texts;
}

const byId = (texts: Texts): ReadonlyMap<EntityId, TextBlock> => new Map(texts.map((text) => [text.id, text]));

/** Where the texts rest: where they lay at first, or where somebody has put them since. */
export function restingPlaces({ resting, left }: Arrangement, texts: Texts, theme: ResolvedTheme): Texts {
  const rests = byId(resting);
  const places = texts.flatMap((now) => {
    const rest = rests.get(now.id);
    return rest ? { rest, now: rest, after: now } : [];
  });
  const pushOf = pushes(places, theme);
  const ways = new Map(
    places.map(({ rest, after: now }) => {
      const way = wayFrom(rest, now) - pushOf(now.id);
      const wasLeftThere = () => left.some((text) => text.id === now.id && isSame(wayFrom(text, now), 0));
      return [now, isSame(way, 0) || wasLeftThere() ? 0 : way];
    }),
  );
  return texts.map((now) => {
    const [rest, way] = [rests.get(now.id), ways.get(now)];
    if (!rest || way === undefined) return now;
    // Those that are moved together go on pushing each other.
    const isCarried = [...ways].some(([other, by]) => other !== now && isSame(by, way) && isInColumn(other, now));
    const { yStart, yEnd } = move(rest.frame, [0, way === 0 || isCarried ? way : wayFrom(rest, now)]);
    return { ...rest, frame: { ...now.frame, yStart, yEnd } };
  });
}

/** The texts in the room that each has in `after`, where they lay as in `now` before. */
export function arrange(resting: Texts, now: Texts, after: Texts, theme: ResolvedTheme): Texts {
  const [rests, before] = [byId(resting), byId(now)];
  const places = after.flatMap((text) => {
    const [rest, lay] = [rests.get(text.id), before.get(text.id)];
    return rest && lay ? { rest, now: lay, after: text } : [];
  });
  // Where somebody has made room, the others come back when a text shrinks, and not while one grows.
  const isGrowing = places.every(
    ({ now: { frame: a }, after: { frame: b } }) => isSame(minY(a), minY(b)) && maxY(b) > maxY(a) - 1e-6,
  );
  const pushOf = pushes(places, theme, isGrowing);
  const ways = new Map(places.map(({ rest, now: lay }) => [rest.id, pushOf(rest.id) - wayFrom(rest, lay)]));
  return after.map((text) => {
    const way = ways.get(text.id) ?? 0;
    return isSame(way, 0) ? text : moved(text, [0, way]);
  });
}

/** Growing keeps an edge or the centre where it was. */
export function isInPlace(before: TextBlock, after: TextBlock): boolean {
  const [{ xStart, xEnd }, now] = [before.frame, after.frame];
  const ways = [now.xStart - xStart, now.xEnd - xEnd, now.xStart + now.xEnd - xStart - xEnd];
  return ways.some((way) => isSame(way, 0)) && isSame(wayFrom(before, after), 0);
}
