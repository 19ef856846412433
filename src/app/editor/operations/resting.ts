// Each text lies at its resting place, or as far from it as others need. So all are back in their places once what was
// written is gone, in whatever order, and whatever was moved meanwhile.
import { isBeside, isInColumn, makesWay, type Standing, sharesColumns } from "app/editor/operations/columns";
import type { Drawn } from "app/editor/operations/dividing";
import { distanceFrom, FOOTER_TOP, type Ground, isSame, pushesOf, TINY } from "app/editor/operations/making-way";
import { moved } from "app/editor/operations/placing";
import { isEqual } from "lib/equal";
import { isSameRect, maxY, minY, move, rectHeight } from "lib/geometry";
import { carriedBefore, type Left as LeftAt } from "lib/own-before";
import type { EdgeRect, EntityId, TableBlock } from "model/types";

type Texts = readonly Standing[];

interface Left {
  readonly text: Standing;
  readonly rest: Standing;
}

export interface Arrangement {
  /** Where they lie while nothing pushes them, as high as they were at first. */
  readonly resting: Texts;
  /** Wherever they were left once, as undo brings them back there, and where they rested then. */
  readonly left: readonly Left[];
  /** What lay among them. It may have been moved with them since. */
  readonly drawn: Drawn;
}

const byId = (texts: Texts): ReadonlyMap<EntityId, Standing> => new Map(texts.map((text) => [text.id, text]));

const isLeftAt =
  (text: Standing) =>
  (left: Left): boolean =>
    left.text.id === text.id && isSame(distanceFrom(left.text, text), 0) && sharesColumns(left.text, text);

/** With the texts as they lie now. */
export function leave({ left }: Arrangement, resting: Texts, texts: Texts, drawn: Drawn): Arrangement {
  const rests = byId(resting);
  const others = left.filter((one) => !texts.some((text) => isLeftAt(text)(one)));
  return { resting, left: [...others, ...texts.map((text) => ({ text, rest: rests.get(text.id) ?? text }))], drawn };
}

type Placed = Pick<Standing, "id" | "frame" | "ownRoom">;

const known = carriedBefore(({ ownRoom }: Placed): LeftAt<EdgeRect> | undefined => ownRoom?.rest);

/** A text may get shorter only after the page was loaded anew. */
export function keepResting(resting: Texts, texts: Texts): void {
  const rests = byId(resting);
  for (const text of texts) {
    const own = rests.get(text.id)?.frame;
    if (!own) continue;
    if (!isSameRect(own, text.frame)) known.remember(text, own, text.frame);
    // It may have passed for pushed there while two people's words were being added up.
    else known.forget(text, (given) => isSameRect(given, text.frame));
  }
}

/** Nothing for what lies at rest. */
export const restLeft = (text: Placed): LeftAt<EdgeRect> | undefined =>
  known.find(text, (given) => isSameRect(given, text.frame));

/** Where it lies while nothing pushes it. */
export const restingPlace = (text: Placed): EdgeRect => restLeft(text)?.own ?? text.frame;

/** What has gone up as its rows needed the room, also for a colleague's words, goes down again as far as they let it. */
export function backDown(table: TableBlock): TableBlock {
  const { yStart } = table.frame;
  const raised = known.find(table, (given, own) => isSame(given.yStart, yStart) && own.yStart > yStart + TINY);
  if (!raised) return table;
  const way = Math.min(raised.own.yStart, raised.given.yEnd - rectHeight(table.frame)) - yStart;
  // It may have gone up word by word.
  return way > TINY ? backDown(moved(table, [0, way])) : table;
}

/** As they were left when the page was last open. */
export function arrangementBefore(texts: Texts, drawn: Drawn): Arrangement {
  const resting = texts.map((text) => ({ ...text, frame: restingPlace(text) }));
  const nothing = { resting: [], left: [], drawn: [] };
  return isEqual(resting, texts) ? nothing : leave(nothing, resting, texts, drawn);
}

/** How far each text that was arranged lies from where the others push it. */
function unexplainedWays(
  { resting, drawn }: Arrangement,
  texts: Texts,
  ground: Omit<Ground, "drawn">,
): ReadonlyMap<Standing, number> {
  const rests = byId(resting);
  // As if all lay at rest, and took the room that they have by now.
  const places = texts.flatMap((text) => {
    const rest = rests.get(text.id);
    return rest ? { rest, now: rest, after: text } : [];
  });
  const pushOf = pushesOf(places, { ...ground, drawn });
  return new Map(places.map(({ rest, after: text }) => [text, distanceFrom(rest, text) - pushOf(text.id)]));
}

/** Of the slide. */
const ROW = 0.03;

/**
 * What stands in a row rests in a row. Where it doesn't, what colleagues have changed was taken for something else, unless
 * others have pushed it into the row, such as that of the footer.
 */
function isTornApart(texts: Texts, resting: Texts, ways: ReadonlyMap<Standing, number>): boolean {
  const rests = byId(resting);
  const restOf = (text: Standing) => minY((rests.get(text.id) ?? text).frame);
  const isRow = (a: Standing, b: Standing) => isBeside(a, b) && Math.abs(minY(a.frame) - minY(b.frame)) < ROW;
  // What would reach the slide's foot has gone up with all in its column, and lies higher than others push it.
  const isRaised = ([text, way]: readonly [Standing, number]) => way < -TINY && maxY(text.frame) - way > FOOTER_TOP;
  const raised = [...ways].filter(isRaised).map(([text]) => text);
  const isPushed = (text: Standing) =>
    isSame(ways.get(text) ?? NaN, 0) || raised.some((other) => sharesColumns(other, text));
  const displaced = texts.filter((text) => Math.abs(restOf(text) - minY(text.frame)) > ROW && !isPushed(text));
  return displaced.some((a) => texts.some((b) => isRow(a, b) && Math.abs(restOf(a) - restOf(b)) > 3 * ROW));
}

/** Of the slide. Whoever puts a text farther off wants it there. */
const LITTLE = 0.06;

/** Where the texts rest: where they lay at first, or where somebody has put them since. */
export function restingPlaces(known: Arrangement, texts: Texts, ground: Omit<Ground, "drawn">): Texts {
  const rests = byId(known.resting);
  const ways = unexplainedWays(known, texts, ground);
  const wasLeftThere = (text: Standing) => makesWay(text) && known.left.some(isLeftAt(text));
  const moves = new Map([...ways].map(([text, way]) => [text, isSame(way, 0) || wasLeftThere(text) ? 0 : way]));
  const wasInColumn = (one: Standing, other: Standing) =>
    isInColumn(rests.get(one.id) ?? one, rests.get(other.id) ?? other);
  const resting = texts.map((text) => {
    const way = moves.get(text);
    const rest = (way === 0 && known.left.findLast(isLeftAt(text))?.rest) || rests.get(text.id);
    if (!rest || way === undefined) return text;
    // Those that are moved together go on pushing each other.
    const isCarried = () =>
      [...moves].some(
        ([other, by]) => other !== text && isSame(by, way) && isInColumn(other, text) && wasInColumn(other, text),
      );
    const isPushed = (Math.abs(way) < LITTLE && sharesColumns(rest, text)) || isCarried();
    const { yStart, yEnd } = move(rest.frame, [0, isPushed ? way : distanceFrom(rest, text)]);
    return { ...rest, frame: { ...text.frame, yStart, yEnd } };
  });
  return isTornApart(texts, resting, ways) ? texts : resting;
}

/** The texts in the room that each has in `after`, where they lay as in `now` before. */
export function arrange<Some extends Standing>(
  resting: Texts,
  now: Texts,
  after: readonly Some[],
  ground: Ground,
): readonly Some[] {
  const [rests, before] = [byId(resting), byId(now)];
  const places = after.flatMap((text) => {
    const [rest, lay] = [rests.get(text.id), before.get(text.id)];
    return rest && lay ? { rest, now: lay, after: text } : [];
  });
  // Where somebody has made room, the others come back when a text shrinks, and not while one grows.
  const isGrowing = places.every(
    ({ now: { frame: a }, after: { frame: b } }) => isSame(minY(a), minY(b)) && maxY(b) > maxY(a) - TINY,
  );
  const pushOf = pushesOf(places, ground, isGrowing);
  const ways = new Map(places.map(({ rest, now: lay }) => [rest.id, pushOf(rest.id) - distanceFrom(rest, lay)]));
  return after.map((text) => {
    const way = ways.get(text.id) ?? 0;
    return isSame(way, 0) || !makesWay(text) ? text : moved(text, [0, way]);
  });
}

/** Growing keeps an edge or the centre where it was. */
export function isInPlace(before: Standing, after: Standing): boolean {
  const [{ xStart, xEnd }, now] = [before.frame, after.frame];
  const ways = [now.xStart - xStart, now.xEnd - xEnd, now.xStart + now.xEnd - xStart - xEnd];
  return ways.some((way) => isSame(way, 0)) && isSame(distanceFrom(before, after), 0);
}
