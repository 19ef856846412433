// New texts are as wide as the slide. Once they are put beside each other, or a picture beside them, what is written next
// would run off the slide, or into what lies there.
import { boundsOf, type Scene, type StepResult } from "app/editor/canvas/scene";
import { placedOn } from "app/editor/canvas/shown";
import type { ShortenedText } from "app/editor/db";
import { fitToContent } from "app/editor/operations/dom";
import { idsOf, isBlock, type SlideChild } from "app/editor/operations/edit";
import { headlinePlace } from "app/editor/operations/new-places";
import { wordLines } from "app/slides/block/dom";
import { maxY, minX, minY, overlaps, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** In less, words would break that are yet to be written. */
const LEAST_WIDTH = 0.1;
const COLUMN_GAP = 40 / REFERENCE_WIDTH;
/** Frames may have been stored with whole pixels. */
const ROUNDING = 2 / REFERENCE_HEIGHT;

const isText = (child: SlideChild): child is TextBlock => isBlock(child) && child.type === "text";

const withEnd = (text: TextBlock, xEnd: number): TextBlock => ({ ...text, frame: { ...text.frame, xEnd } });

function canEndAt({ rotation, autoResize, textAlign = "left", frame }: TextBlock, xEnd: number): boolean {
  const isNarrower = xEnd < frame.xEnd && xEnd - frame.xStart >= LEAST_WIDTH;
  return isNarrower && !rotation && !autoResize && textAlign === "left";
}

/** One that is put further to the right ends at the slide's margin. */
function withinMargin(dropped: SlideChild, before: SlideChild | undefined): SlideChild {
  const isPushedOut = before !== undefined && before.frame.xEnd <= 1 && dropped.frame.xEnd > 1;
  const { xEnd } = headlinePlace;
  return isPushedOut && isText(dropped) && canEndAt(dropped, xEnd) ? withEnd(dropped, xEnd) : dropped;
}

/** Texts grow. Anything else may be too small for a column, like an icon at one of many points. */
function takesColumn(thing: SlideChild, text: TextBlock): boolean {
  const [frame, height] = [boundsOf(thing), rectHeight(text.frame)];
  const shared = Math.min(maxY(frame), maxY(text.frame)) - Math.max(minY(frame), minY(text.frame));
  return shared > (isText(thing) ? Math.min(height, rectHeight(frame)) : height) / 2;
}

const endBefore = (thing: SlideChild) => minX(boundsOf(thing)) - COLUMN_GAP;

/** Whether it has come beside the text's words. What covers them is meant to, unless it is a text. */
function isPutBeside(thing: SlideChild, text: TextBlock, slide: ResolvedSlide): boolean {
  const words = wordLines(text, slide.theme);
  const isBeside = (one: SlideChild) => takesColumn(one, text) && words.every(({ xEnd }) => xEnd <= endBefore(one));
  const before = placedOn(slide, thing.id);
  const isOnWords = isText(thing) && !thing.rotation && words.some((line) => overlaps(line, thing.frame));
  return isOnWords || (isBeside(thing) && !(before && isBeside(before)));
}

/** The text as it ends beside the dropped things, if that is elsewhere. */
function shortened(
  text: TextBlock,
  dropped: readonly SlideChild[],
  slide: ResolvedSlide,
  known: readonly ShortenedText[],
): ShortenedText | undefined {
  const by = idsOf(dropped);
  const isTheirs = ({ text: { id, frame }, by: takers }: ShortenedText) =>
    id === text.id && frame.xEnd === text.frame.xEnd && takers.every((taker) => by.includes(taker));
  // They give back first what they took from it before.
  const last = known.find(isTheirs);
  const free = last ? withEnd(text, last.from) : text;
  const ends = dropped
    .filter((thing) => canEndAt(free, endBefore(thing)) && overlaps(boundsOf(thing), free.frame))
    .filter((thing) => last || isPutBeside(thing, free, slide))
    .map(endBefore);
  const xEnd = Math.min(free.frame.xEnd, ...ends);
  return xEnd === text.frame.xEnd ? undefined : { text: withEnd(text, xEnd), from: free.frame.xEnd, by };
}

function withNewLines(text: SlideChild, theme: ResolvedTheme): SlideChild {
  const fitted = isBlock(text) ? fitToContent(text, theme) : text;
  return Math.abs(rectHeight(fitted.frame) - rectHeight(text.frame)) < ROUNDING ? text : fitted;
}

/** What is dropped, with the texts that end elsewhere now, and those that make way for their new lines. */
export function dropped(
  { slide, pointer, makeRoom }: Scene,
  moved: readonly SlideChild[],
  known: readonly ShortenedText[] = [],
): StepResult {
  const ids = new Set(idsOf(moved));
  const own = moved.map((one) => withinMargin(one, placedOn(slide, one.id)));
  const inItsRoom = (one: SlideChild) => (moved.includes(one) ? one : withNewLines(one, slide.theme));
  // Copies are no part of the slide yet: nothing makes way for them.
  if (pointer.alt) return { entities: own.map(inItsRoom) };
  const others = slide.children.filter(isText).filter((text) => !isLocked(text) && !ids.has(text.id));
  const ending = others.flatMap((text) => shortened(text, own, slide, known) ?? []);
  const changed = new Map([...own, ...ending.map(({ text }) => text)].map((one) => [one.id, one]));
  const children = slide.children.map((child) => changed.get(child.id) ?? child);
  const { placed, resting } = makeRoom([...changed.values()].map(inItsRoom), { ...slide, children });
  return {
    entities: placed,
    // What is moved by hand rests where it is put.
    resting: resting?.filter(({ id }) => !ids.has(id)),
    shortened: ending,
  };
}
