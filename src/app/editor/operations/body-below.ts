// What makes way together for a headline that needs another line: the cards that it would lie on, what lies on them, and
// what is below.
import { isBesideWords } from "app/editor/operations/beside-words";
import { isStanding, type Standing, sharesColumns } from "app/editor/operations/columns";
import { isMovable, isText, type SlideChild } from "app/editor/operations/edit";
import { FOOTER_TOP, isSame, TINY } from "app/editor/operations/making-way";
import { hasMadeWay, inOwnRoom, isBelow, ROW } from "app/editor/operations/own-room";
import { boundsOf } from "app/editor/operations/placing";
import type { Room } from "app/editor/operations/text";
import { holdsMost, isSameRect, minY, normalizedArea, rectHeight } from "lib/geometry";
import type { ResolvedSlide } from "model/types";

/** Of the slide. */
const FILLING = 0.8;

/** What stands on the slide itself, with all that lies on it. */
export interface Unit {
  readonly child: SlideChild;
  readonly contents: readonly SlideChild[];
}

export interface Body {
  readonly units: readonly Unit[];
  /** Where it begins by itself. */
  readonly top: number;
  /** How far down the text above reaches into it. */
  readonly reach: number;
  /** Where the slide's footer begins. */
  readonly foot: number;
}

/** As it is by now. */
export type Now = <Child extends SlideChild>(child: Child) => Child;

export const nowIn =
  (placed: readonly SlideChild[]): Now =>
  <Child extends SlideChild>(child: Child) =>
    (placed.find(({ id }) => id === child.id) as Child | undefined) ?? child;

/** They make way by themselves. */
export const isData = (child: SlideChild): boolean =>
  child.kind === "block" && (child.type === "chart" || child.type === "table");

/** What hides words, or strikes them through. */
const isCard = (child: SlideChild) => !isText(child) && !isData(child);

/** Like the coloured half of a slide. */
const isGround = ({ frame }: SlideChild) => rectHeight(frame) > FILLING;

const isFooter = (child: SlideChild) => minY(inOwnRoom(child).frame) >= FOOTER_TOP;

/** Where there is little room, a label or a footer may have come to lie on a card that doesn't hold it. */
function liesOn(child: SlideChild, card: SlideChild, atRest: Now): boolean {
  const [inner, outer] = hasMadeWay(child) ? [inOwnRoom(child), inOwnRoom(card)] : [atRest(child), card];
  return (
    !isFooter(child) && normalizedArea(outer.frame) > normalizedArea(inner.frame) && holdsMost(outer.frame, inner.frame)
  );
}

/** The texts and tables that have come to take other room. One that was moved by hand is meant to lie where it was put. */
function reflowed(slide: ResolvedSlide, changed: readonly SlideChild[], now: Now): readonly Standing[] {
  const isPut = (text: Standing) =>
    changed.includes(now(text)) && isSame(rectHeight(now(text).frame), rectHeight(text.frame));
  return slide.children.filter(isStanding).filter((text) => !isSameRect(now(text).frame, text.frame) && !isPut(text));
}

/** Those that reach into the card, where it is by itself. */
function textsInto(card: SlideChild, texts: readonly Standing[], { theme }: ResolvedSlide, now: Now) {
  const own = inOwnRoom(card);
  return texts.filter(
    (text) =>
      isBelow(card, text) && now(text).frame.yEnd > minY(own.frame) + TINY && !isBesideWords(own, now(text), theme),
  );
}

export function bodyBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  { placed, resting = [] }: Room,
): Body | undefined {
  const now = nowIn(placed);
  const others = reflowed(slide, changed, now);
  const isMet = (card: SlideChild) => hasMadeWay(card) || textsInto(card, others, slide, now).length > 0;
  // Seldom, and what lies on what takes long to find where there is much.
  if (others.length === 0 || !slide.children.some((child) => isCard(child) && isMet(child))) return undefined;
  // A text between the headline and the cards may have made way for it before these do.
  const atRest = nowIn(resting) as Now;
  const holders = slide.children.filter((child) => isCard(child) && !isGround(child));
  const standing = slide.children.filter((child) => !holders.some((card) => liesOn(child, card, atRest)));
  const movable = standing.filter(
    (child) => !isData(child) && !isGround(child) && !isFooter(child) && isMovable(slide, child),
  );
  const before = movable.filter(hasMadeWay);
  const isAgain = before.some(isCard);
  // What has gone down itself holds nothing there.
  const texts = (isAgain ? standing.filter(isStanding) : others).filter(
    (text) => standing.includes(text) && !before.includes(text),
  );
  const met = (isAgain ? before : movable)
    .filter(isCard)
    .map((card) => ({ own: inOwnRoom(card), above: textsInto(card, texts, slide, now) }))
    .filter(({ above }) => isAgain || above.length > 0);
  if (met.length === 0) return undefined;

  const top = Math.min(...met.map(({ own }) => minY(own.frame)));
  const columns = { frame: boundsOf(met.flatMap(({ own, above }) => [own, ...above])) };
  // What has come below them since they have gone down has its place there.
  const body = isAgain
    ? before
    : movable.filter((child) => minY(atRest(child).frame) > top - ROW && sharesColumns(child, columns));
  const foot = Math.min(1, ...standing.filter(isFooter).map(({ frame }) => minY(frame)));
  const reach = Math.max(
    0,
    ...met.flatMap(({ own, above }) => above.map((text) => now(text).frame.yEnd - minY(own.frame))),
  );
  const contentsOf = (child: SlideChild) =>
    isCard(child) ? slide.children.filter((other) => liesOn(other, child, atRest)) : [];
  return { units: body.map((child) => ({ child, contents: contentsOf(child) })), top, foot, reach };
}
