// New texts are as wide as the slide. Once something stands at their right, what is written next would run into it; and
// once they are put further to the right themselves, off the slide. So they end before that, for as long as it is so.
import { boundsOf } from "app/editor/canvas/scene";
import { holderOf, placedOn } from "app/editor/canvas/shown";
import { editorState, type ShortenedText, updateEditor } from "app/editor/db";
import { fitToContent } from "app/editor/operations/dom";
import { idsOf, isBlock, type SlideChild } from "app/editor/operations/edit";
import { isSame } from "app/editor/operations/making-way";
import { headlinePlace, pointsOf } from "app/editor/operations/new-places";
import { type Room, withArrangement, withRoom } from "app/editor/operations/text";
import { wordLines } from "app/slides/block/dom";
import type { AppState } from "app/state";
import { maxY, minX, minY, overlaps, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { EdgeRect, EntityId, ResolvedSlide, ResolvedTheme, SlideId, TextBlock } from "model/types";

/** In less, words would break that are yet to be written. */
const LEAST_WIDTH = 0.1;
const COLUMN_GAP = 40 / REFERENCE_WIDTH;
/** Frames may have been stored with whole pixels. */
const ROUNDING = 2 / REFERENCE_HEIGHT;
/** A list is often arranged before it is complete. */
const POINTS_TO_COME = 3;
/** What leaves less of a list's width stands below it, and not beside the points to come. */
const LEAST_SHARE = 1 / 3;

interface Change {
  readonly slide: ResolvedSlide;
  /** What is moved, and what goes. */
  readonly touched: ReadonlySet<EntityId>;
  /** All that is on the slide afterwards. */
  readonly things: readonly SlideChild[];
  readonly known: readonly ShortenedText[];
}

interface TextEnds extends Room {
  readonly shortened?: readonly ShortenedText[];
}

const isText = (child: SlideChild): child is TextBlock => isBlock(child) && child.type === "text";

const withEnd = (text: TextBlock, xEnd: number): TextBlock => ({ ...text, frame: { ...text.frame, xEnd } });

function withNewLines(text: TextBlock, theme: ResolvedTheme): TextBlock {
  const fitted = fitToContent(text, theme);
  return Math.abs(rectHeight(fitted.frame) - rectHeight(text.frame)) < ROUNDING ? text : fitted;
}

function canEndAt({ rotation, autoResize, textAlign = "left", frame }: TextBlock, xEnd: number): boolean {
  const isNarrower = xEnd < frame.xEnd && xEnd - frame.xStart >= LEAST_WIDTH;
  return isNarrower && !rotation && !autoResize && textAlign === "left";
}

const endBefore = (thing: SlideChild) => minX(boundsOf(thing)) - COLUMN_GAP;

const sharedHeight = (a: EdgeRect, b: EdgeRect) => Math.min(maxY(a), maxY(b)) - Math.max(minY(a), minY(b));

function isBesidePointsToCome(thing: EdgeRect, text: TextBlock): boolean {
  const { frame } = text;
  const [height, points] = [rectHeight(frame), pointsOf(text)];
  if (points === 0 || minX(thing) - frame.xStart < rectWidth(frame) * LEAST_SHARE) return false;
  const grown = { ...frame, yEnd: frame.yEnd + (height / points) * POINTS_TO_COME };
  return sharedHeight(thing, grown) > height / 2;
}

/** Texts grow. Anything else may be too small for a column, like an icon at one of many points. */
function takesColumn(thing: SlideChild, text: TextBlock): boolean {
  const [frame, height] = [boundsOf(thing), rectHeight(text.frame)];
  const shared = sharedHeight(frame, text.frame);
  if (isText(thing)) return shared > Math.min(height, rectHeight(frame)) / 2;
  return shared > height / 2 || isBesidePointsToCome(frame, text);
}

/** What covers a text's words is meant to, unless it is a text. */
const isOnWords = (thing: SlideChild, text: TextBlock, theme: ResolvedTheme) =>
  isText(thing) && !thing.rotation && wordLines(text, theme).some((line) => overlaps(line, thing.frame));

/** `free`: with the room that the text takes when nothing shortens it. */
const isBeside = (thing: SlideChild, text: TextBlock, theme: ResolvedTheme, free = text) =>
  takesColumn(thing, free) && wordLines(text, theme).every(({ xEnd }) => xEnd <= minX(boundsOf(thing)));

function hasComeBeside(thing: SlideChild, text: TextBlock, free: TextBlock, { slide, touched }: Change): boolean {
  // Neither may have been moved, or both together.
  if (touched.has(thing.id) === touched.has(text.id)) return false;
  const { theme } = slide;
  if (isOnWords(thing, text, theme)) return true;
  if (!isBeside(thing, text, theme, touched.has(text.id) ? free : text)) return false;
  const [thingBefore, textBefore] = [placedOn(slide, thing.id), placedOn(slide, text.id)];
  return !(thingBefore && textBefore && isText(textBefore) && isBeside(thingBefore, textBefore, theme));
}

/** Nothing unless the change concerns the text. */
function shortened(text: TextBlock, change: Change): ShortenedText | undefined {
  const { slide, touched, things, known } = change;
  const last = known.find((one) => one.text.id === text.id && isSame(rectWidth(one.text.frame), rectWidth(text.frame)));
  const free = last ? withNewLines(withEnd(text, text.frame.xStart + last.from), slide.theme) : text;
  const isKnown = ({ id }: SlideChild) => last?.by.includes(id) === true;
  // What has shortened it does so for as long as it would else run into that.
  const isStillBeside = (thing: SlideChild) => takesColumn(thing, free) || isOnWords(thing, free, slide.theme);
  const takers = things
    .filter((thing) => thing !== holderOf(slide, text.id) && canEndAt(free, endBefore(thing)))
    .filter((thing) => (isKnown(thing) ? isStillBeside(thing) : hasComeBeside(thing, text, free, change)));
  const isConcerned = [text.id, ...(last?.by ?? [])].some((id) => touched.has(id)) || !takers.every(isKnown);
  if (!isConcerned) return undefined;

  const margin = headlinePlace.xEnd;
  const isPushedOut = (placedOn(slide, text.id)?.frame.xEnd ?? 0) <= 1 && free.frame.xEnd > 1;
  const ends = [...takers.map(endBefore), ...(isPushedOut && canEndAt(free, margin) ? [margin] : [])];
  const xEnd = Math.min(free.frame.xEnd, ...ends);
  // Too near to the edge to end at the margin.
  if (last && xEnd > 1) return undefined;
  return {
    text: isSame(xEnd, text.frame.xEnd) ? text : withEnd(text, xEnd),
    from: rectWidth(free.frame),
    by: idsOf(takers),
  };
}

/** What is moved, with the texts that end elsewhere once it lies there and others have gone, and those that make way. */
export function endTexts(
  db: AppState,
  slide: ResolvedSlide,
  moved: readonly SlideChild[],
  { gone = [], areCopies = false }: { readonly gone?: readonly EntityId[]; readonly areCopies?: boolean } = {},
): TextEnds {
  const touched = new Set([...idsOf(moved), ...gone]);
  const things = [...slide.children.filter(({ id }) => !touched.has(id)), ...moved];
  const change = { slide, touched, things, known: editorState(db)?.shortened ?? [] };
  const texts = (areCopies ? moved : things).filter(isText).filter((text) => !isLocked(text));
  const ending = texts.flatMap((text) => shortened(text, change) ?? []);
  const changed = new Map([...moved, ...ending.map(({ text }) => text)].map((one) => [one.id, one]));
  const placed = [...changed.values()].map((one) =>
    things.includes(one) || !isText(one) ? one : withNewLines(one, slide.theme),
  );
  // Copies are no part of the slide yet: nothing makes way for them.
  if (areCopies) return { placed };
  const children = slide.children.filter(({ id }) => !gone.includes(id)).map((child) => changed.get(child.id) ?? child);
  const room = withRoom(db, { ...slide, children }, placed);
  // What is moved by hand rests where it is put.
  return { ...room, resting: room.resting?.filter(({ id }) => !touched.has(id)), shortened: ending };
}

/** So that the texts find back to their places and their widths. */
export function withTextEnds(db: AppState, slideId: SlideId, ends: Omit<TextEnds, "placed">): AppState {
  const shortened = [...(ends.shortened ?? []), ...(editorState(db)?.shortened ?? [])];
  return updateEditor(withArrangement(db, slideId, ends.resting), { shortened });
}
