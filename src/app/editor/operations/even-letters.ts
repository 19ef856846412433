// Rows that find no room on the slide are all set smaller alike, and get their own size back together.
import { abovePictures } from "app/editor/operations/above-pictures";
import { nowIn } from "app/editor/operations/body-below";
import { crowdedTexts } from "app/editor/operations/crowded";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, isText, type SlideChild } from "app/editor/operations/edit";
import { inTheirPlaces, isOnCard } from "app/editor/operations/in-its-place";
import { inSmallerLetters, isSetSmaller, ownSize } from "app/editor/operations/letter-sizes";
import { isSame, TINY } from "app/editor/operations/making-way";
import { rectHeight } from "lib/geometry";
import { forgettable } from "lib/own-before";
import type { ResolvedSlide, TextBlock } from "model/types";

/** One above the other, in the same letters by themselves. */
const isMate = (a: TextBlock, b: TextBlock) =>
  a.id !== b.id && a.textStyle === b.textStyle && ownSize(a) === ownSize(b) && isSame(a.frame.xStart, b.frame.xStart);

/** What stands on a card has its room there. */
function textsInRows({ children }: ResolvedSlide): readonly TextBlock[] {
  const blocks = blocksIn(children);
  const texts = blocks.filter(isText).filter((text) => !isOnCard(text, blocks));
  return texts.filter((text) => texts.some((other) => isMate(text, other)));
}

/** What was written, and the rows in the largest letters for which there is room. */
function withEvenRows(
  slide: ResolvedSlide,
  written: readonly SlideChild[],
  arrange: (changed: readonly SlideChild[]) => readonly SlideChild[],
): readonly SlideChild[] {
  const placed = inTheirPlaces(slide, written);
  const [now, sized] = [nowIn(written), nowIn(placed)];
  // For the words of two it is reckoned anew: one that is set smaller by now may need another line in its own letters.
  const hasGrown = (text: TextBlock) =>
    [now(text), sized(text)].some(({ frame }) => rectHeight(frame) > rectHeight(text.frame) + TINY);
  // Most keys change nothing for the others, and it takes long to find what belongs together.
  if (!blocksIn(slide.children).some((text) => isText(text) && (isSetSmaller(text) || hasGrown(text)))) return placed;

  const rows = textsInRows(slide);
  const hasRoom = (changed: readonly SlideChild[]) => {
    const [arranged, forget] = forgettable(() => arrange(changed));
    forget();
    return crowdedTexts(slide, arranged).length === 0;
  };
  // What makes way may have been set smaller by itself, as there is no room below it.
  const isSqueezed = (text: TextBlock) =>
    placed.some((one) => one.id === text.id && isText(one) && one.fontSize !== ownSize(now(text)));
  const smaller = rows.filter((text) => isSetSmaller(text) || isSqueezed(text));
  if (smaller.length === 0 && (!rows.some(hasGrown) || hasRoom(placed))) return placed;

  const withMates = (some: readonly TextBlock[]) =>
    rows.filter((text) => some.some((one) => one === text || isMate(one, text)));
  // Rather what is smaller already than what is written just now.
  const choices = [withMates(smaller), withMates([...smaller, ...rows.filter(hasGrown)])];
  for (const texts of choices) {
    const others = placed.filter(({ id }) => !texts.some((text) => text.id === id));
    const sizes = texts.map((text) => inSmallerLetters(now(text), slide.theme));
    for (const size of sizes[0]?.keys() ?? []) {
      const sized = sizes.flatMap((all) => all[size] ?? []).map((text) => fitToContent(text, slide.theme));
      if (hasRoom([...others, ...sized])) return [...others, ...sized];
    }
  }
  return placed;
}

/** The same, with a title clear of the picture below it. `arrange` lets all make way for them. */
export function inEvenLetters(
  slide: ResolvedSlide,
  written: readonly SlideChild[],
  arrange: (changed: readonly SlideChild[]) => readonly SlideChild[],
): readonly SlideChild[] {
  return abovePictures(slide, written, withEvenRows(slide, written, arrange), arrange);
}
