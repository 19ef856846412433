// A slide that gets the words and the style back which it had before lies as it did then, to a hair, unless somebody has
// put something elsewhere since. Reckoning its room anew would come close to that, but not always there.
import { isBesideWords } from "app/editor/operations/beside-words";
import type { Standing } from "app/editor/operations/columns";
import { ROOM_ATTRIBUTES } from "app/editor/operations/dom";
import { blocksById, blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { inOwnLetters } from "app/editor/operations/letter-sizes";
import { type OwnPlaces, ownPlacesIn, rememberAsThen, rememberNear } from "app/editor/operations/own-room";
import { moved } from "app/editor/operations/placing";
import { isInPlace } from "app/editor/operations/resting";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import { rectHeight } from "lib/geometry";
import { relayout } from "model/chart/core";
import type { Block, EdgeRect, ResolvedBlock, ResolvedSlide, SlideId, TextBlock } from "model/types";

interface Arranged {
  readonly slide: ResolvedSlide;
  readonly resting: readonly Standing[];
  readonly ownPlaces: OwnPlaces;
  /** Two people's words have made more or less room than they need: nothing comes back to it. */
  readonly isPassing?: boolean;
}

/** States that followed each other by words and styles alone, the first one first. */
type Series = readonly Arranged[];

const MOST_SERIES = 4;
const MOST_STATES = 24;
/** Of the slide. Texts are measured a little differently elsewhere. */
const TOLERANCE = 0.003;

const EDGES = ["xStart", "xEnd", "yStart", "yEnd"] as const;
const PLACE = ["frame", "sizes", "textFit"];
/** What is locked makes way for nothing, and what is turned for little. */
const WORDS = [...ROOM_ATTRIBUTES.filter((name) => !PLACE.includes(name)), "lock", "rotation"];
const LETTERS = WORDS.filter((name) => name !== "body");

interface Known {
  /** Before what is being changed. */
  readonly before: ResolvedSlide;
  /** Something is moved or resized with it, like a table by its handle. */
  readonly isByHand?: boolean;
  /** The last one is that which the slide is in. */
  readonly all: readonly Series[];
}

const known = new Map<SlideId, Known>();

const isNear = (one: number, other: number, tolerance = TOLERANCE) => Math.abs(one - other) < tolerance;

export const isNearly = (a: EdgeRect, b: EdgeRect, tolerance = TOLERANCE) =>
  EDGES.every((edge) => isNear(a[edge], b[edge], tolerance));

/** A table is set smaller where there is little room for it. */
const asByItself = (block: ResolvedBlock) => (block.type === "table" ? inOwnLetters(block) : block);

const isSameIn = (names: readonly string[], a: Block, b: Block) =>
  names.every((name) => isEqual(a[name as keyof Block], b[name as keyof Block]));

function isAlike(a: ResolvedSlide, b: ResolvedSlide, isSame: (a: ResolvedBlock, b: ResolvedBlock) => boolean): boolean {
  const [ones, others] = [blocksIn(a.children), blocksById(b.children)];
  const isThere = (one: ResolvedBlock) => others[one.id] !== undefined && isSame(one, others[one.id] as ResolvedBlock);
  return ones.length === Object.keys(others).length && ones.every(isThere);
}

/** Words that need no other room may still make a text wider or narrower. */
const liesAlike = (a: ResolvedBlock, b: ResolvedBlock) =>
  isText(a) && isText(b) ? isInPlace(a, b) && isNear(rectHeight(a.frame), rectHeight(b.frame)) : isSameIn(PLACE, a, b);

export const liesAs = (a: ResolvedSlide, b: ResolvedSlide) => isAlike(a, b, liesAlike);

function takesSameRoom(a: ResolvedBlock, b: ResolvedBlock, names = WORDS): boolean {
  return (
    isSameIn(names, asByItself(a), asByItself(b)) &&
    isNear(a.frame.xStart, b.frame.xStart) &&
    isNear(a.frame.xEnd, b.frame.xEnd) &&
    (!isText(a) || isNear(rectHeight(a.frame), rectHeight(b.frame)))
  );
}

const readsAs = (a: ResolvedSlide, b: ResolvedSlide) =>
  isEqual(a.theme, b.theme) && isAlike(a, b, (one, other) => takesSameRoom(one, other));

/** Perhaps with other words in as many lines. These make a difference only where something stands beside them. */
function fillsAs(a: ResolvedSlide, b: ResolvedSlide): boolean {
  const reachesAsFar = (one: TextBlock, other: TextBlock) =>
    blocksIn(a.children).every((thing) => isBesideWords(thing, one, a.theme) === isBesideWords(thing, other, a.theme));
  const isSame = (one: ResolvedBlock, other: ResolvedBlock) =>
    isText(one) && isText(other)
      ? takesSameRoom(one, other, LETTERS) && (one.body === other.body || reachesAsFar(one, other))
      : takesSameRoom(one, other);
  return isEqual(a.theme, b.theme) && isAlike(a, b, isSame);
}

/** How much the heights of the texts differ. */
function differenceOf(a: ResolvedSlide, b: ResolvedSlide): number {
  const others = blocksById(b.children);
  const differences = blocksIn(a.children)
    .filter(isText)
    .map((text) => Math.abs(rectHeight(text.frame) - rectHeight((others[text.id] ?? text).frame)));
  return Math.max(0, ...differences);
}

const stateOf = (slide: ResolvedSlide, resting: readonly Standing[], isPassing: boolean): Arranged => ({
  slide,
  resting,
  ownPlaces: ownPlacesIn(slide.children),
  isPassing,
});

/** Of what is on the slide. With more of it elsewhere, all has been laid out anew. */
const MOST_MOVED = 0.25;

/** What has come to the slide since, or lies elsewhere. */
function movedSince({ slide: then }: Arranged, { children }: ResolvedSlide): readonly SlideChild[] {
  const olds = blocksById(then.children);
  const isThere = (block: ResolvedBlock) => {
    const old = olds[block.id];
    return old !== undefined && liesAlike(old, block);
  };
  return children.filter((child) => !blocksIn([child]).every(isThere));
}

/** How the slide was in other styles. What has been added or put elsewhere since is where it is now. */
function inOtherStyles(slide: ResolvedSlide, all: readonly Series[]): Series {
  const isInStyle = (state: Arranged) => isEqual(state.slide.theme, slide.theme);
  for (const series of all.toReversed()) {
    const others = series.filter((state) => !isInStyle(state));
    const ways = series.filter(isInStyle).map((state) => movedSince(state, slide));
    const [moved] = ways.toSorted((one, other) => one.length - other.length);
    if (others.length === 0 || !moved || moved.length > MOST_MOVED * slide.children.length) continue;
    return others.map((state) => {
      const olds = indexBy(state.slide.children, ({ id }) => id);
      const children = slide.children.map((child) => (moved.includes(child) ? child : (olds[child.id] ?? child)));
      return { ...state, slide: { ...state.slide, children } };
    });
  }
  return [];
}

/** Before words or a style change. What lies as it never did was put there by somebody: a new series begins. */
export function beginWith(slide: ResolvedSlide, resting: readonly Standing[], isPassing = false): void {
  const { before, all = [] } = known.get(slide.id) ?? {};
  if (before === slide) return;
  const series =
    all.findLast((states) => states.some((state) => liesAs(state.slide, slide))) ?? inOtherStyles(slide, all);
  const isKnown = series.some((state) => liesAs(state.slide, slide) && readsAs(state.slide, slide));
  const others = all.filter((one) => one !== series).slice(1 - MOST_SERIES);
  known.set(slide.id, {
    before: slide,
    all: [...others, isKnown ? series : [...series, stateOf(slide, resting, isPassing)]],
  });
}

/** All comes back to the first one in the end. */
const latest = (series: Series): Series =>
  series.length < MOST_STATES ? series : [...series.slice(0, 1), ...series.slice(2 - MOST_STATES)];

/** The slide after that change. */
export function endWith(slide: ResolvedSlide, resting: readonly Standing[], isPassing = false): void {
  const { before = slide, isByHand, all = [] } = known.get(slide.id) ?? {};
  const series = all.at(-1) ?? [];
  const state = stateOf(slide, resting, isPassing);
  if (isByHand) known.set(slide.id, { before, all: [...all.slice(1 - MOST_SERIES), [state]] });
  else known.set(slide.id, { before, all: [...all.slice(0, -1), [...latest(series), state]] });
}

/** The first state in that style that words alone have led to this one from. */
export function firstLike(slide: ResolvedSlide): Arranged | undefined {
  const { all = [] } = known.get(slide.id) ?? {};
  const series = all.findLast((states) => states.some((state) => liesAs(state.slide, slide)));
  const first = series?.find((state) => !state.isPassing && isEqual(state.slide.theme, slide.theme));
  if (first) rememberAsThen(first.slide.children, first.ownPlaces);
  return first;
}

/** `reckoned`: where all lies if a colleague has changed nothing but words and the style. They may have moved something, too. */
export function endWithOthers(
  slide: ResolvedSlide,
  resting: readonly Standing[],
  reckoned: readonly SlideChild[],
  tolerance = TOLERANCE,
): void {
  const places = blocksById(reckoned);
  const isThere = ({ id, frame }: ResolvedBlock) => {
    const place = places[id]?.frame;
    return place !== undefined && isNearly(place, frame, tolerance);
  };
  if (!blocksIn(slide.children).every(isThere)) return;
  rememberNear(slide.children, places);
  endWith(slide, resting);
}

function placedAs(block: ResolvedBlock, { frame, ...place }: ResolvedBlock): ResolvedBlock {
  // As wide as somebody has made it and as high as its words, to a hair.
  if (isText(block)) return isNearly(block.frame, frame) ? block : moved(block, [0, frame.yStart - block.frame.yStart]);
  if (block.type === "table" && "sizes" in place)
    return { ...block, fontSize: place.fontSize, frame, sizes: place.sizes };
  if (block.type === "shape" && "textFit" in place) return { ...block, frame, textFit: place.textFit };
  return block.type === "chart" ? relayout({ ...block, frame }) : { ...block, frame };
}

/** Somebody has moved or resized it, and not only written in it or chosen another style. */
function isPutElsewhere(block: ResolvedBlock, after: ResolvedBlock, isRestyled: boolean): boolean {
  if (isText(block) && isText(after)) return !isInPlace(block, after);
  return !isRestyled && !isSameIn(PLACE, block, after);
}

/**
 * What was changed, and all else that lay elsewhere when the slide had these words and this style. `isReplay`: somebody
 * may have begun to write since it had them, in a line where there was room.
 */
export function knownRoom(slide: ResolvedSlide, changed: readonly SlideChild[], isReplay = false) {
  const { before, all = [] } = known.get(slide.id) ?? {};
  const isRestyled = !isEqual(before?.theme, slide.theme);
  const now = blocksById(changed);
  const blocks = blocksIn(slide.children);
  const after = { ...slide, children: blocks.map((block) => now[block.id] ?? block) };
  const isByHand = blocks.some((block, index) => isPutElsewhere(block, after.children[index] ?? block, isRestyled));
  if (before) known.set(slide.id, { before, all, isByHand });
  if (isByHand) return undefined;
  const stateBy = (isAsThen: typeof readsAs) =>
    (all.at(-1) ?? [])
      .filter((one) => !one.isPassing && isAsThen(one.slide, after))
      .toSorted((a, b) => differenceOf(a.slide, after) - differenceOf(b.slide, after))[0];
  const state = stateBy(readsAs) ?? (isReplay ? stateBy(fillsAs) : undefined);
  if (!state) return undefined;
  rememberAsThen(state.slide.children, state.ownPlaces);
  const places = blocksById(state.slide.children);
  const placed = after.children.map((block) => placedAs(block, places[block.id] ?? block));
  const isPlaced = (block: ResolvedBlock, index: number) => now[block.id] || !isEqual(block, blocks[index]);
  return { placed: placed.filter(isPlaced), resting: state.resting, isKnown: true };
}
