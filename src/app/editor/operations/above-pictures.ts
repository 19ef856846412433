// A title that gets longer pushes the picture, chart or plan below it down, but not off the slide. Where there is no room for
// both, it is set smaller rather than written across that.
import { COLUMN_GAP } from "app/editor/operations/beside-words";
import { isData, nowIn } from "app/editor/operations/body-below";
import { crowdedTexts } from "app/editor/operations/crowded";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, isMovable, isText, type SlideChild } from "app/editor/operations/edit";
import { fontSizeOf } from "app/editor/operations/formats";
import { largestWith } from "app/editor/operations/in-its-place";
import { inSmallerLetters } from "app/editor/operations/letter-sizes";
import { TINY } from "app/editor/operations/making-way";
import { inOwnRoom, isBelow } from "app/editor/operations/own-room";
import { restingPlace } from "app/editor/operations/resting";
import { isHeadline } from "app/editor/operations/text-places";
import { wordLines } from "app/slides/block/dom";
import { isRule, topBelow } from "app/text/styles/drawings";
import { memoLimit } from "lib/collections/memo";
import { maxY, minX, minY, rectHeight } from "lib/geometry";
import { forgettable } from "lib/own-before";
import type { ResolvedBlock, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** Of the slide. So little of a line holds no letters. */
const MARGIN = 0.01;
/** Of the slide. It keeps as much from a picture where smaller letters leave room for that. */
const GAP = 0.015;
/** Of the slide. Heights are rounded. */
const HAIR = 0.002;

/** A plan is drawn with shapes. One that is locked makes no way: it is meant to lie there, whatever is written. */
const isPictureOn = (slide: ResolvedSlide) => (block: ResolvedBlock) =>
  block.id !== slide.backgroundImage &&
  (isData(block) ||
    block.type === "image" ||
    block.type === "video" ||
    (block.type === "shape" && !isRule(block) && isMovable(slide, block)));

/** Its last line is often short, and leaves room for something beside it. */
function isWrittenOn(things: readonly ResolvedBlock[], text: TextBlock, theme: ResolvedTheme, gap: number): boolean {
  const reached = things.filter((thing) => maxY(text.frame) + gap > topBelow(thing, text.frame));
  // Lines are measured as if they all began at the left.
  if (reached.length === 0 || (text.textAlign ?? "left") !== "left") return reached.length > 0;
  const lines = wordLines(text, theme);
  const half = maxY(text.frame) - Math.max(...lines.map(maxY));
  return reached.some((thing) =>
    lines.some((line) => {
      const xEnd = line.xEnd + COLUMN_GAP;
      return xEnd > minX(thing.frame) && maxY(line) + half + gap > topBelow(thing, { ...text.frame, xEnd });
    }),
  );
}

/** Its last line stands beside something, and its next word may reach into that. */
export const endsBeside = (text: TextBlock, { children }: ResolvedSlide): boolean =>
  isHeadline(text) &&
  children.some(({ frame }) => minY(frame) > minY(text.frame) && minY(frame) < maxY(text.frame) - MARGIN);

/** `written`: in the letters that it has had so far. `placed`: in those that there is room for on the slide itself. */
export function abovePictures(
  slide: ResolvedSlide,
  written: readonly SlideChild[],
  placed: readonly SlideChild[],
  arrange: (changed: readonly SlideChild[]) => readonly SlideChild[],
): readonly SlideChild[] {
  const { theme, children } = slide;
  const now = nowIn(placed);
  const blocks = blocksIn(children);
  const pictures = blocks.filter(isPictureOn(slide));
  // It may have been set smaller for the slide itself just now.
  const hasGrown = (text: TextBlock) =>
    [now(text), nowIn(written)(text)].some(({ frame }) => rectHeight(frame) > rectHeight(text.frame) + TINY);
  // Its last line may have had room beside the picture until now.
  const comesNear = (text: TextBlock) => (picture: ResolvedBlock) =>
    isBelow(picture, text) && (hasGrown(text) || maxY(now(text).frame) > minY(picture.frame) + MARGIN);
  const title = children
    .filter(isText)
    .find((text) => isHeadline(text) && now(text) !== text && pictures.some(comesNear(text)));
  if (!title) return placed;

  const below = [...pictures, ...blocks.filter(isText)].filter((block) => isBelow(block, title));
  const others = { ...slide, children: children.filter((child) => child !== title) };
  const withTitle = (sized: TextBlock) =>
    placed.map((child) => (child.id === title.id && child !== sized ? fitToContent(sized, theme) : child));
  const arrangedWith = memoLimit((sized: TextBlock) => {
    const [arranged, forget] = forgettable(() => arrange(withTitle(sized)));
    forget();
    return arranged;
  }, 10);
  const isClear = (sized: TextBlock, gap = -MARGIN) => {
    const arranged = nowIn(arrangedWith(sized));
    return !isWrittenOn(below.map(arranged), arranged(title), theme, gap);
  };
  const rest = restingPlace(title);
  const gaps = below.map((block) => topBelow(inOwnRoom(block), rest) - maxY(rest)).filter((gap) => gap > 0);
  const gap = Math.min(GAP, ...gaps) - HAIR;
  // What it pushes down may come to lie on a picture, or on the slide's footer.
  const hidesWords = (block: ResolvedBlock) => block.type === "shape" || pictures.includes(block);
  const leavesRoom = (sized: TextBlock) =>
    isClear(sized, gap) && crowdedTexts(others, arrangedWith(sized), hidesWords).length === 0;
  if (leavesRoom(now(title))) return placed;
  const smaller = inSmallerLetters(nowIn(written)(title), theme).filter(
    (sized) => fontSizeOf(sized, theme) < fontSizeOf(now(title), theme) - TINY,
  );
  const sizes = [now(title), ...smaller];
  return withTitle(
    largestWith(sizes, leavesRoom) ?? largestWith(sizes, (sized) => isClear(sized)) ?? sizes.at(-1) ?? now(title),
  );
}
