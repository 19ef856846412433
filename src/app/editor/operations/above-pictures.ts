// A title that gets longer pushes the picture or chart below it down, but not off the slide. Where there is no room for both,
// it is set smaller rather than written across that.
import { isBesideWords } from "app/editor/operations/beside-words";
import { isData, nowIn } from "app/editor/operations/body-below";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { fontSizeOf } from "app/editor/operations/formats";
import { largestWith } from "app/editor/operations/in-its-place";
import { inSmallerLetters } from "app/editor/operations/letter-sizes";
import { TINY } from "app/editor/operations/making-way";
import { isHeadline } from "app/editor/operations/new-places";
import { isBelow } from "app/editor/operations/own-room";
import { maxY, minY, rectHeight } from "lib/geometry";
import { forgettable } from "lib/own-before";
import type { ResolvedBlock, ResolvedSlide, TextBlock } from "model/types";

/** Of the slide. So little of a line holds no letters. */
const MARGIN = 0.01;

const isPicture = (block: ResolvedBlock) => isData(block) || block.type === "image" || block.type === "video";

/** `written`: in the letters that it has had so far. `placed`: in those that there is room for on the slide itself. */
export function abovePictures(
  slide: ResolvedSlide,
  written: readonly SlideChild[],
  placed: readonly SlideChild[],
  arrange: (changed: readonly SlideChild[]) => readonly SlideChild[],
): readonly SlideChild[] {
  const { theme, backgroundImage } = slide;
  const now = nowIn(placed);
  const pictures = blocksIn(slide.children).filter((block) => isPicture(block) && block.id !== backgroundImage);
  const picturesBelow = (text: TextBlock) => pictures.filter((picture) => isBelow(picture, text));
  const hasGrown = (text: TextBlock) => rectHeight(now(text).frame) > rectHeight(text.frame) + TINY;
  const title = slide.children
    .filter(isText)
    .find((text) => isHeadline(text) && hasGrown(text) && picturesBelow(text).length > 0);
  if (!title) return placed;

  const below = picturesBelow(title);
  const withTitle = (sized: TextBlock) => placed.map((child) => (child.id === title.id ? sized : child));
  const isClear = (sized: TextBlock) => {
    const [arranged, forget] = forgettable(() => nowIn(arrange(withTitle(sized))));
    forget();
    const text = arranged(title);
    return below
      .map(arranged)
      .every((picture) => maxY(text.frame) < minY(picture.frame) + MARGIN || isBesideWords(picture, text, theme));
  };
  if (isClear(now(title))) return placed;
  const sizes = inSmallerLetters(nowIn(written)(title), theme)
    .filter((sized) => fontSizeOf(sized, theme) < fontSizeOf(now(title), theme) - TINY)
    .map((sized) => fitToContent(sized, theme));
  return withTitle(largestWith(sizes, isClear) ?? sizes.at(-1) ?? now(title));
}
