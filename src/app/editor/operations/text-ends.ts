// New texts are as wide as the slide. Their words end before what they would run into at their right, such as a chart or
// another text that was put beside them: when they are written, and when something comes there.
import { editorState, updateEditor } from "app/editor/db";
import { makeRoom } from "app/editor/operations/below-texts";
import { COLUMN_GAP, LEAST_WIDTH } from "app/editor/operations/beside-words";
import { fontHeight } from "app/editor/operations/columns";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, findPlaced, idsOf, isText, type SlideChild, storedSlide } from "app/editor/operations/edit";
import { isSame, TINY } from "app/editor/operations/making-way";
import { hasMadeWay } from "app/editor/operations/own-room";
import type { Room } from "app/editor/operations/text";
import { headlinePlace, isHeadline } from "app/editor/operations/text-places";
import { longestWord, wordLines } from "app/slides/block/dom";
import type { AppState } from "app/state";
import {
  center,
  maxY,
  minX,
  minY,
  overlaps,
  REFERENCE_HEIGHT,
  rectHeight,
  rectWidth,
  rotatedBounds,
  roundTo,
} from "lib/geometry";
import { ownBefore } from "lib/own-before";
import { isLocked } from "model/block/core";
import type {
  Block,
  BlockId,
  BlockType,
  EdgeRect,
  EntityId,
  ResolvedSlide,
  ResolvedTheme,
  TextBlock,
} from "model/types";

/** A picture or shape that leaves less of a text's width stands below it rather than beside. At a headline anything does. */
const LEAST_SHARE = 0.3;
/** Frames may have been stored with whole pixels. */
const ROUNDING = 2 / REFERENCE_HEIGHT;
/** A line is higher than its letters, by much in a large title. Of a letter's height. */
const ABOVE_LETTERS = 0.1;
/** Whatever else is put on words is meant to cover or to mark them. */
const WITH_WORDS: ReadonlySet<BlockType> = new Set(["text", "chart", "table"]);

const canEnd = ({ rotation, autoResize, textAlign = "left" }: TextBlock) =>
  !rotation && !autoResize && textAlign === "left";

const withEnd = (text: TextBlock, xEnd: number): TextBlock => ({ ...text, frame: { ...text.frame, xEnd } });

const endBefore = (thing: Block) => minX(rotatedBounds(thing)) - COLUMN_GAP;

function refit(text: TextBlock, theme: ResolvedTheme): TextBlock {
  const fitted = fitToContent(text, theme);
  return Math.abs(rectHeight(fitted.frame) - rectHeight(text.frame)) < ROUNDING ? text : fitted;
}

const knownWidths = ownBefore<number>();

/** How wide it was before it was ended. */
function ownWidth({ id, frame }: TextBlock): number {
  const width = rectWidth(frame);
  return knownWidths.find(id, (ended) => isSame(ended, width))?.own ?? width;
}

/** As wide as it is by itself, but not beyond the slide's margin. */
function widened(text: TextBlock): TextBlock {
  const width = ownWidth(text);
  if (isSame(width, rectWidth(text.frame))) return text;
  const end = text.frame.xStart + width;
  const xEnd = end > 1 ? Math.max(headlinePlace.xEnd, text.frame.xEnd) : end;
  return isSame(xEnd, text.frame.xEnd) ? text : withEnd(text, xEnd);
}

const topOf = (thing: Block) => minY(rotatedBounds(thing));

/** It may have been put a little into the last line. */
function hangsBelow(thing: Block, { frame }: TextBlock): boolean {
  const [, middle] = center(rotatedBounds(thing));
  return topOf(thing) >= center(frame)[1] && middle >= maxY(frame);
}

/** What its words may run into when they become more. A text below makes way, and a headline keeps its width above all. */
function atRight(
  text: TextBlock,
  { backgroundImage, theme }: ResolvedSlide,
  blocks: readonly Block[],
): readonly Block[] {
  const { xStart, xEnd } = text.frame;
  const share = Math.max(LEAST_WIDTH, (xEnd - xStart) * LEAST_SHARE);
  const letterTop = minY(text.frame) + ABOVE_LETTERS * fontHeight(text, theme);
  return blocks.filter((thing) => {
    if (maxY(rotatedBounds(thing)) <= letterTop) return false;
    const isBelow = isHeadline(text) ? hangsBelow(thing, text) : isText(thing) && topOf(thing) >= maxY(text.frame);
    if (hasMadeWay(thing)) return false;
    const end = endBefore(thing);
    const leastWidth = WITH_WORDS.has(thing.type) && !isHeadline(text) ? LEAST_WIDTH : share;
    const isBeside = end < xEnd && end - xStart >= leastWidth;
    return isBeside && thing.id !== backgroundImage && !isBelow;
  });
}

const runInto = (lines: readonly EdgeRect[], bounds: EdgeRect) => lines.some((line) => overlaps(line, bounds));

/** Where no words may go. Another text beside them will grow downwards, too. */
function roomOf(thing: Block, { frame }: TextBlock): EdgeRect {
  const bounds = rotatedBounds(thing);
  const isBeside = isText(thing) && minY(bounds) < maxY(frame) && maxY(bounds) > minY(frame);
  return { ...bounds, xStart: bounds.xStart - COLUMN_GAP, yEnd: isBeside ? Math.max(1, bounds.yEnd) : bounds.yEnd };
}

const standingAt = ({ id, frame }: Block) => `${id} ${roundTo(frame.xStart, 4)}`;

/** Nothing is known of a text that was moved since. */
function coveredBy(db: AppState, { id, frame }: TextBlock): ReadonlySet<string> | undefined {
  const known = editorState(db)?.coveredThings?.[id];
  return known && isSame(known.xStart, frame.xStart) ? known.things : undefined;
}

/** Which things its words lie on, or lay on before they were written anew: they are meant to, but not on other words. */
function meantUnder(db: AppState, text: TextBlock, slide: ResolvedSlide): (thing: Block) => boolean {
  const known = coveredBy(db, text);
  let lines: readonly EdgeRect[] | undefined;
  return ({ id, type }) => {
    if (WITH_WORDS.has(type)) return false;
    return blocksIn(findPlaced(slide, [id])).some((thing) => {
      if (known?.has(standingAt(thing))) return true;
      lines ??= wordLines(text, slide.theme);
      return runInto(lines, rotatedBounds(thing));
    });
  };
}

/** Whoever writes a title anew begins with one letter, which lies on nothing. */
function rememberCovered(db: AppState, slide: ResolvedSlide, text: TextBlock): AppState {
  if (coveredBy(db, text)) return db;
  const covered = atRight(text, slide, blocksIn(slide.children)).filter(meantUnder(db, text, slide));
  const own = { xStart: text.frame.xStart, things: new Set(covered.map(standingAt)) };
  return updateEditor(db, { coveredThings: { ...editorState(db)?.coveredThings, [text.id]: own } });
}

function ended(
  text: TextBlock,
  things: readonly Block[],
  theme: ResolvedTheme,
  isMeant: (thing: Block) => boolean,
): TextBlock {
  const near = things.filter((thing) => endBefore(thing) < text.frame.xEnd);
  const lines = near.length > 0 ? wordLines(text, theme) : [];
  const hit = near.filter((thing) => runInto(lines, roomOf(thing, text)) && !isMeant(thing));
  if (hit.length === 0) return text;
  // Rather close to the other thing than broken within a word.
  const xEnd = Math.max(Math.min(...hit.map(endBefore)), text.frame.xStart + longestWord(text, theme));
  if (xEnd > text.frame.xEnd - TINY) return text;
  // In more lines they may come to what stands lower.
  return ended(refit(withEnd(text, xEnd), theme), things, theme, isMeant);
}

/** Whether each letter may need another line, though the last one isn't full. */
export function isBesideOthers(db: AppState, id: BlockId): boolean {
  const slide = storedSlide(db);
  const [text] = slide ? findPlaced(slide, [id]) : [];
  return (
    slide !== undefined &&
    isText(text) &&
    canEnd(text) &&
    atRight(widened(text), slide, blocksIn(slide.children)).length > 0
  );
}

/** Texts whose words take other room now. `theme`: the one that they are in by then. */
export function endWritten<Child extends SlideChild>(
  db: AppState,
  slide: ResolvedSlide,
  written: readonly Child[],
  theme = slide.theme,
): readonly (Child | TextBlock)[] {
  return written.map((text) => {
    const [before] = findPlaced(slide, [text.id]);
    if (!isText(text) || !isText(before) || !canEnd(text)) return text;
    const wide = widened(text);
    const things = atRight(widened(before), slide, blocksIn(slide.children));
    return ended(wide === text ? text : refit(wide, theme), things, theme, meantUnder(db, before, slide));
  });
}

/** One that is put further to the right ends at the slide's margin. */
export function withinMargin<Child extends SlideChild>(moved: Child, before: SlideChild): Child | TextBlock {
  if (!isText(moved) || !canEnd(moved)) return moved;
  const { xEnd } = headlinePlace;
  const isPushedOut = before.frame.xEnd <= 1 && moved.frame.xEnd > 1 && xEnd - moved.frame.xStart >= LEAST_WIDTH;
  return isPushedOut ? withEnd(moved, xEnd) : moved;
}

/** Copies are no part of the slide yet: they end nobody else's words. */
export function copiedTexts(slide: ResolvedSlide, copies: readonly SlideChild[]): readonly SlideChild[] {
  return copies.map((copy) => {
    const [original] = findPlaced(slide, [copy.id]);
    const kept = original ? withinMargin(copy, original) : copy;
    return kept === copy || !isText(kept) ? copy : refit(kept, slide.theme);
  });
}

export interface Arranged extends Room {
  /** Texts that end elsewhere now. */
  readonly ended: readonly TextBlock[];
}

/** What was moved or sized, with the texts that end elsewhere for it, and those that make way for their new lines. */
export function endBeside(
  db: AppState,
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  isMoved = false,
): Arranged {
  const ids = new Set<EntityId>(idsOf(changed));
  const children = slide.children.map((child) => changed.find(({ id }) => id === child.id) ?? child);
  const blocks = blocksIn(children);
  const arrived = new Set(blocksIn(changed));
  const texts = children
    .filter(isText)
    .filter((text) => canEnd(text) && !isLocked(text) && (isMoved || !ids.has(text.id)));
  const all = texts.flatMap((text) => {
    const [before] = findPlaced(slide, [text.id]);
    if (!isText(before)) return [];
    const free = widened(text);
    const wide = ids.has(text.id) ? withinMargin(free, before) : free;
    // What the words have come to before is still in their way.
    const isInWay = (thing: Block) => wide !== text || !arrived.has(thing) || WITH_WORDS.has(thing.type);
    const things = atRight(wide, slide, blocks).filter(isInWay);
    const isConcerned = wide !== text || ids.has(text.id) || things.some((thing) => arrived.has(thing));
    if (!isConcerned) return [];
    const now = ended(
      wide === text ? text : refit(wide, slide.theme),
      things,
      slide.theme,
      meantUnder(db, before, slide),
    );
    return now === text ? [] : now;
  });
  const placed = [...changed.filter(({ id }) => !all.some((text) => text.id === id)), ...all];
  const room = makeRoom(db, { ...slide, children }, placed);
  // What is moved by hand rests where it is put, also when it makes way at once.
  const put = new Map(blocksIn(changed).map((block) => [block.id, block]));
  const resting = room.resting?.map((rest) => {
    const text = put.get(rest.id);
    return isText(text) ? text : rest;
  });
  return { ...room, resting, ended: all };
}

/** So that they are as wide as before once nothing is in their way. */
export function rememberEnds(state: AppState, slide: ResolvedSlide, texts: readonly SlideChild[]): AppState {
  for (const text of texts.filter(isText).filter(canEnd)) {
    const [placed] = findPlaced(slide, [text.id]);
    if (!isText(placed)) continue;
    const [width, own] = [rectWidth(text.frame), ownWidth(placed)];
    if (!isSame(width, own)) knownWidths.remember(text.id, own, width);
  }
  const before = findPlaced(slide, idsOf(texts)).filter(isText).filter(canEnd);
  return before.reduce((db, text) => rememberCovered(db, slide, text), state);
}
