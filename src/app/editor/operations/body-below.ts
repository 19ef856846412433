// What makes way together for a headline that needs another line: the cards that it would lie on, what lies on them, and
// what is below.
import { isBesideWords, topBelowWords } from "app/editor/operations/beside-words";
import { isStanding, type Standing, sharesColumns, wordsEnd } from "app/editor/operations/columns";
import { isGroup, isMovable, isText, type SlideChild, withMembers } from "app/editor/operations/edit";
import { FOOTER_TOP, isSame, TINY } from "app/editor/operations/making-way";
import { hasMadeWay, inOwnRoom, isBelow, ROW } from "app/editor/operations/own-room";
import { boundsOf, moved } from "app/editor/operations/placing";
import type { Room } from "app/editor/operations/text";
import { holdsMost, isSameRect, maxY, minY, normalizedArea, rectHeight, rectWidth } from "lib/geometry";
import type { ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** Of the slide. */
const FILLING = 0.8;
/** Of the slide. So far a text with a new line stays from what is below it, if it was, and any other from what it pushes. */
const [NEAR, GAP] = [0.035, 0.02];
/** Of the slide. */
const LINE = 0.03;

/** What stands on the slide itself, with all that lies on it. */
export interface Unit {
  readonly child: SlideChild;
  readonly contents: readonly SlideChild[];
}

/** From where on all makes way, and how far a text above reaches down there. Below 0 it only comes near. */
export interface Push {
  readonly top: number;
  readonly reach: number;
  /** To keep between them. */
  readonly gap: number;
}

export interface Body extends Push {
  readonly units: readonly Unit[];
  /** Of texts that go down with it, such as a label above the next bar. */
  readonly pushes: readonly Push[];
  /** The texts that have stayed above. */
  readonly above: readonly Standing[];
  /** Where the slide's footer begins. */
  readonly foot: number;
}

/** As it is by now. */
export type Now = <Child extends SlideChild>(child: Child) => Child;

export const nowIn =
  (placed: readonly SlideChild[]): Now =>
  <Child extends SlideChild>(child: Child) => {
    const found = placed.find(({ id }) => id === child.id) as Child | undefined;
    if (found || !isGroup(child)) return found ?? child;
    const members = placed.filter(({ id }) => child.children.some((member) => member.id === id));
    return members.length > 0 ? (withMembers(child, new Map(members.map((one) => [one.id, one]))) as Child) : child;
  };

/** They make way by themselves. */
export const isData = (child: SlideChild): boolean =>
  child.kind === "block" && (child.type === "chart" || child.type === "table");

/** What hides words, or strikes them through. */
export const isCard = (child: SlideChild) => !isText(child) && !isData(child);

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

interface Places {
  readonly now: Now;
  readonly atRest: Now;
}

/** How far from what begins there a text stays, also one that only makes way for a new line above it. */
export function gapBelow(text: Standing, top: number, { now, atRest }: Places): number {
  const [rest, after] = [atRest(text).frame, now(text).frame];
  const hasNewLine = rectHeight(after) - rectHeight(rest) > LINE;
  const isLowered = maxY(after) - maxY(rest) > LINE;
  return hasNewLine || isLowered ? Math.min(hasNewLine ? NEAR : GAP, top - maxY(rest)) : 0;
}

/** Whether its words reach what begins there, or come too near. */
export function isInto(text: Standing, top: number, places: Places, theme: ResolvedTheme): boolean {
  const now = places.now(text);
  return Math.max(wordsEnd(now, theme), maxY(now.frame) + gapBelow(text, top, places)) > top + TINY;
}

/** Those that need room where the card is by itself. */
function textsInto(card: SlideChild, texts: readonly Standing[], { theme }: ResolvedSlide, places: Places) {
  const own = inOwnRoom(card);
  return texts.filter(
    (text) =>
      isBelow(card, text) &&
      isInto(text, topBelowWords(own, places.now(text), theme), places, theme) &&
      !isBesideWords(own, places.now(text), theme),
  );
}

/** As high as its words are by now, where it is by itself. */
function alone(text: TextBlock, now: Now): TextBlock {
  return hasMadeWay(text) ? moved(now(text), [0, minY(inOwnRoom(text).frame) - minY(text.frame)]) : now(text);
}

/** Of a text that reaches into cards below it, all as it is by itself. */
function pushOf(text: TextBlock, cards: readonly SlideChild[], { theme }: ResolvedSlide, now: Now): Push | undefined {
  const own = alone(text, now);
  // What stands right above it may have pushed it past a line by now.
  const [yStart, yEnd] = [minY(inOwnRoom(text).frame), wordsEnd(own, theme)];
  const places = cards
    .map((card) => ({ card, place: inOwnRoom(card) }))
    .filter(({ place }) => sharesColumns(own, place));
  // What is written over the edge of its own card moves none.
  if (places.some(({ place }) => minY(place.frame) <= yStart && maxY(place.frame) > yStart)) return undefined;
  const tops = places
    // What lies on it by design stays there.
    .filter(({ card, place }) => text.frame.yEnd < minY(card.frame) + TINY && !isBesideWords(place, own, theme))
    .map(({ place }) => minY(place.frame))
    .filter((top) => yStart < top && yEnd > top + TINY);
  const top = Math.min(...tops);
  return tops.length > 0 ? { top, reach: yEnd - top, gap: GAP } : undefined;
}

/** What needs more room within the body, each row of it once. */
function pushesIn(body: readonly SlideChild[], slide: ResolvedSlide, now: Now): readonly Push[] {
  const cards = body.filter(isCard);
  const pushes = body.filter(isText).flatMap((text) => pushOf(text, cards, slide, now) ?? []);
  const farthest = pushes.toSorted((a, b) => b.reach - a.reach);
  return farthest.filter(({ top }, index) => !farthest.slice(0, index).some((one) => Math.abs(one.top - top) < ROW));
}

/** Hills along the slide's lower edge go down together, also those at the sides that nothing reaches. */
function withRowsAtEdge(body: readonly SlideChild[], movable: readonly SlideChild[]): readonly SlideChild[] {
  const topAtEdge = (child: SlideChild) => {
    const { frame } = inOwnRoom(child);
    return isCard(child) && isSame(maxY(frame), 1) ? minY(frame) : undefined;
  };
  const tops = body.flatMap((child) => topAtEdge(child) ?? []);
  const isInRow = (child: SlideChild) => tops.some((top) => isSame(top, topAtEdge(child) ?? NaN));
  return tops.length > 0 ? movable.filter((child) => body.includes(child) || isInRow(child)) : body;
}

/** In the next column, like the line above the next figure. What stands in such a row goes down as one. */
function isTwin(child: SlideChild, { frame }: SlideChild): boolean {
  const own = inOwnRoom(child).frame;
  return isSame(minY(own), minY(frame)) && isSame(maxY(own), maxY(frame)) && isSame(rectWidth(own), rectWidth(frame));
}

export function bodyBelow(
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  { placed, resting = [] }: Room,
): Body | undefined {
  const now = nowIn(placed);
  const others = reflowed(slide, changed, now);
  // A text between the headline and the cards may have made way for it before these do.
  const atRest = nowIn(resting) as Now;
  const places = { now, atRest };
  const isMet = (card: SlideChild) => hasMadeWay(card) || textsInto(card, others, slide, places).length > 0;
  // Seldom, and what lies on what takes long to find where there is much.
  if (others.length === 0 || !slide.children.some((child) => isCard(child) && isMet(child))) return undefined;
  const holders = slide.children.filter((child) => isCard(child) && !isGround(child));
  const standing = slide.children.filter((child) => !holders.some((card) => liesOn(child, card, atRest)));
  const movable = standing.filter(
    (child) => !isData(child) && !isGround(child) && !isFooter(child) && isMovable(slide, child),
  );
  const before = movable.filter(hasMadeWay);
  const isAgain = before.some(isCard);
  // Another label may need more room above what has made way.
  const isNew = (card: SlideChild) =>
    !before.includes(card) && textsInto(card, others, slide, places).some((text) => !before.includes(text));
  const added = isAgain ? movable.filter((child) => isCard(child) && isNew(child)) : [];
  const highest = Math.min(...before.filter(isCard).map((card) => minY(inOwnRoom(card).frame)));
  // What somebody has put among them since is meant to lie there.
  const isAbove = (text: Standing) => minY(atRest(text).frame) < highest || (added.length > 0 && others.includes(text));
  // What has gone down itself holds nothing there.
  const texts = (isAgain ? standing.filter(isStanding).filter(isAbove) : others).filter(
    (text) => standing.includes(text) && !before.includes(text),
  );
  const met = (isAgain ? [...before, ...added] : movable)
    .filter(isCard)
    .map((card) => ({ own: inOwnRoom(card), above: textsInto(card, texts, slide, places) }))
    .filter(({ above }) => isAgain || above.length > 0);
  if (met.length === 0) return undefined;

  const top = Math.min(...met.map(({ own }) => minY(own.frame)));
  const row = movable.filter((child) => isCard(child) && met.some(({ own }) => isTwin(child, own)));
  const columns = { frame: boundsOf([...row, ...met.flatMap(({ own, above }) => [own, ...above])]) };
  // What has come below them since they have gone down has its place there.
  const isInBody = (child: SlideChild) => minY(atRest(child).frame) > top - ROW && sharesColumns(child, columns);
  const reached =
    isAgain && added.length === 0 ? before : movable.filter((child) => before.includes(child) || isInBody(child));
  const body = withRowsAtEdge(reached, movable);
  const staying = texts.filter((text) => !body.includes(text)).map(now);
  const foot = Math.min(1, ...standing.filter(isFooter).map(({ frame }) => minY(frame)));
  const pushes = met.flatMap(({ own, above }) =>
    above
      .filter((text) => !body.includes(text))
      .map((text) => {
        const top = topBelowWords(own, now(text), slide.theme);
        return { reach: maxY(now(text).frame) - top, gap: Math.max(GAP, gapBelow(text, top, places)) };
      }),
  );
  const [farthest = { reach: 0, gap: 0 }] = pushes.toSorted((a, b) => b.reach + b.gap - a.reach - a.gap);
  const contentsOf = (child: SlideChild) =>
    isCard(child) ? slide.children.filter((other) => liesOn(other, child, atRest)) : [];
  const units = body.map((child) => ({ child, contents: contentsOf(child) }));
  return { ...farthest, units, top, pushes: pushesIn(body, slide, now), above: staying, foot };
}
