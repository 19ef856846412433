// Where things are by themselves. Some lie lower, while a text above them needs their room.
import { type Standing, sharesColumns } from "app/editor/operations/columns";
import { isText, type SlideChild } from "app/editor/operations/edit";
import { isSame, TINY } from "app/editor/operations/making-way";
import { boundsOf, moved, nearestTo } from "app/editor/operations/placing";
import { topBelow } from "app/text/styles/drawings";
import { isEqual } from "lib/equal";
import { changedLike, isSameRect, minY, move, offset, rectHeight, rectWidth } from "lib/geometry";
import { carriedBefore, type Left } from "lib/own-before";
import type { EdgeRect, EntityId, OwnPlace, ResolvedSlide } from "model/types";

/** Of the slide. Cards in a row may begin at somewhat different heights. */
export const ROW = 0.03;
/** What has come back to its line may lie a little off it, where there is little room. */
const IN_LINE = 0.01;

type Placed = Pick<SlideChild, "id" | "frame" | "ownRoom">;

const known = carriedBefore(({ ownRoom }: Placed): Left<OwnPlace, EdgeRect> | undefined => ownRoom?.place);

const beginsAt = (one: EdgeRect, other: EdgeRect) =>
  isSame(one.xStart, other.xStart) && isSame(one.yStart, other.yStart);

/** Nothing for what lies where it does by itself. */
export const placeLeft = (child: Placed): Left<OwnPlace, EdgeRect> | undefined =>
  known.find(child, (given) => isEqual(given, child.frame)) ??
  known.find(child, (given) => beginsAt(given, child.frame));

/** It lies lower than by itself. */
export const hasMadeWay = (child: Placed): boolean => placeLeft(child) !== undefined;

/** Whether it makes way there or not. */
const ownAt = (child: Placed) =>
  known.find(child, (given, own) => isEqual(given, child.frame) || isEqual(own.frame, child.frame))?.own.frame;

/** Where it lies by itself when it lies there. */
export const ownPlace = (child: Placed): EdgeRect => ownAt(child) ?? child.frame;

/** How much lower than by itself. Nothing when it has never made way. */
export function wayNow(child: Placed): number | undefined {
  const own = ownAt(child);
  return own && child.frame.yStart - own.yStart;
}

/** How much lower than by itself is now what lies nearest to the place. Nothing above all that has made way. */
export function wayBeside(children: readonly SlideChild[], place: EdgeRect): number {
  const mates = children.flatMap((child) => {
    const way = wayNow(child);
    return way === undefined ? [] : { way, frame: ownPlace(child) };
  });
  const top = Math.min(...mates.filter(({ way }) => way > TINY).map(({ frame }) => minY(frame)));
  return minY(place) > top - ROW ? (nearestTo(place, mates)?.way ?? 0) : 0;
}

/** As it is by itself, while no text needs its room. */
export function inOwnRoom<Child extends SlideChild>(child: Child): Child {
  const left = placeLeft(child);
  if (!left) return child;
  const { own, given } = left;
  const isTable = "cells" in child;
  // What was written in it since, or a colleague's new row, has changed only its height.
  if (!isSameRect(given, child.frame) || (isTable && own.rows !== child.cells.length))
    return moved(child, [0, own.frame.yStart - child.frame.yStart]);
  if (!isTable) return { ...child, frame: own.frame };
  // Somebody may have made a column wider since.
  return {
    ...child,
    ...("fontSize" in child && { fontSize: own.fontSize }),
    frame: own.frame,
    sizes: own.sizes && { ...own.sizes, columns: (child.sizes ?? own.sizes).columns },
  };
}

/** What has made way for a text may have found too little room: that reaches into it now. */
export function isBelow(child: SlideChild, text: Standing): boolean {
  const end = (hasMadeWay(child) ? text.frame.yStart : text.frame.yEnd) - TINY;
  return sharesColumns(text, child) && (end < minY(child.frame) || end < topBelow(child, text.frame));
}

function ownOf(child: SlideChild): OwnPlace {
  const { frame } = child;
  return "cells" in child
    ? { frame, fontSize: child.fontSize, sizes: child.sizes, rows: child.cells.length }
    : { frame };
}

export const rememberOwn = (own: SlideChild, frame: EdgeRect): void => known.remember(own, ownOf(own), frame);

/** Where things are by themselves: only those that have made way. */
export type OwnPlaces = Readonly<Record<EntityId, OwnPlace>>;

export const ownPlacesIn = (children: readonly SlideChild[]): OwnPlaces =>
  Object.fromEntries(
    children.flatMap((child) => {
      const left = placeLeft(child);
      return left ? [[child.id, left.own]] : [];
    }),
  );

/** As it was then. In another style something may have made way to the very place where it lies by itself in this one. */
export function rememberAsThen(children: readonly SlideChild[], places: OwnPlaces): void {
  for (const child of children) {
    known.forget(child, (given) => beginsAt(given, child.frame));
    const own = places[child.id];
    if (own) known.remember(child, own, child.frame);
  }
}

/** What lies near such a place has made way as it would have there. */
export function rememberNear(children: readonly SlideChild[], places: Readonly<Record<string, SlideChild>>): void {
  for (const child of children) {
    const place = places[child.id];
    const way = place && wayNow(place);
    if (way && wayNow(child) === undefined)
      rememberOwn(moved(child, [0, place.frame.yStart - way - child.frame.yStart]), child.frame);
  }
}

/** Of the slide. Whoever puts something farther off wants it there. */
const LITTLE = 0.06;

function isPutNearby(was: EdgeRect, now: EdgeRect): boolean {
  const [x, y] = offset(was, now);
  return Math.abs(x) < Math.max(LITTLE, rectWidth(was) / 2) && Math.abs(y) < LITTLE;
}

/** What is put elsewhere by hand while it makes way comes up with the others, as far from its own place as it was put. */
export function rememberPut(before: ResolvedSlide, after: ResolvedSlide): void {
  const olds = new Map(before.children.filter(hasMadeWay).map((child) => [child.id as EntityId, child]));
  for (const child of after.children) {
    const was = olds.get(child.id);
    // What makes way for a text that was sized by hand is known already.
    const isPushed = hasMadeWay(child) || wayNow(child) !== undefined;
    if (!was || isPushed || !isPutNearby(was.frame, child.frame)) continue;
    const own = inOwnRoom(was);
    rememberOwn({ ...own, frame: changedLike(own.frame, was.frame, child.frame) }, child.frame);
  }
}

/** It comes up as what is in it would have. */
export function rememberGroup(group: SlideChild, members: readonly SlideChild[]): void {
  const way = minY(boundsOf(members.map(inOwnRoom))) - minY(group.frame);
  if (isSame(way, 0)) return;
  rememberOwn(moved(group, [0, way]), group.frame);
}

/** What a colleague has put beside something that makes way, as undo does, makes way with it. */
function rememberMoved(children: readonly SlideChild[], now: (child: SlideChild) => EdgeRect | undefined): void {
  for (const was of children) {
    const frame = now(was);
    if (!frame || isEqual(frame, was.frame)) continue;
    const isBeside = (other: SlideChild) => Math.abs(other.frame.yStart - frame.yStart) < IN_LINE && hasMadeWay(other);
    const mate = nearestTo(frame, children.filter(isBeside));
    const way = mate ? inOwnRoom(mate).frame.yStart - mate.frame.yStart : 0;
    if (way !== 0) rememberOwn({ ...was, frame: move(frame, [0, way]) }, frame);
  }
}

/** What is added, or comes back, among what has made way or below it comes up again with it. */
export function rememberAdded(before: ResolvedSlide, after: ResolvedSlide): void {
  const was = new Set(before.children.map(({ id }) => id));
  const lowered = after.children.filter((child) => was.has(child.id) && (wayNow(child) ?? 0) > TINY);
  const top = Math.min(...lowered.map(({ frame }) => minY(frame)));
  for (const child of after.children) {
    if (was.has(child.id) || hasMadeWay(child) || minY(child.frame) < top - ROW) continue;
    const mate = nearestTo(child.frame, lowered);
    const way = (mate && wayNow(mate)) ?? 0;
    rememberOwn({ ...child, frame: move(child.frame, [0, -way]) }, child.frame);
  }
}

interface Lowered {
  readonly own: SlideChild;
  readonly frame: EdgeRect;
}

/** In another style a text keeps its place beside what has gone down with it: its neighbours may need more room, too. */
function besideCards({ own, frame }: Lowered, lowered: readonly Lowered[]): SlideChild {
  if (!isText(own)) return own;
  const distance = (card: Lowered) => Math.abs(card.own.frame.yStart - own.frame.yStart);
  const [card] = lowered.filter((one) => !isText(one.own)).toSorted((a, b) => distance(a) - distance(b));
  return card ? { ...own, frame: move(frame, [0, card.own.frame.yStart - card.frame.yStart]) } : own;
}

/**
 * A colleague's headline has lowered some in their window, or has let them come up in part. They are to come back also
 * when it is made shorter here. The texts above all that has gone down find their room by themselves, and are returned.
 * Nothing when no text has taken other room.
 */
export function rememberLowered(before: ResolvedSlide, after: ResolvedSlide): readonly EntityId[] | undefined {
  const frames = new Map(after.children.map(({ id, frame }) => [id, frame]));
  const now = ({ id }: SlideChild) => frames.get(id);
  const heightNow = (text: SlideChild) => rectHeight(now(text) ?? text.frame);
  // What is only moved by hand pushes nothing.
  const resized = before.children.filter(isText).filter((text) => !isSame(rectHeight(text.frame), heightNow(text)));
  if (resized.length === 0) {
    rememberMoved(before.children, now);
    rememberPut(before, after);
    return undefined;
  }
  const lowered = before.children.flatMap((was) => {
    const [frame, own] = [now(was), inOwnRoom(was)];
    const isAbove = (text: SlideChild) => text.frame.yEnd < was.frame.yStart + TINY && sharesColumns(text, was);
    const isMoved = frame && !isSame(frame.yStart, was.frame.yStart);
    return isMoved && frame.yStart > own.frame.yStart + TINY && resized.some(isAbove) ? { own, frame } : [];
  });
  const top = Math.min(...lowered.flatMap(({ own }) => (isText(own) ? [] : minY(own.frame))));
  const isAbove = ({ own }: Lowered) => minY(own.frame) <= top - ROW;
  const isRestyled = !isEqual(before.theme, after.theme);
  for (const one of lowered)
    if (!isAbove(one)) rememberOwn(isRestyled ? besideCards(one, lowered) : one.own, one.frame);
  return lowered.filter(isAbove).map(({ own }) => own.id);
}
