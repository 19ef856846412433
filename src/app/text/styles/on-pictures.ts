// A picture stays as it is in another style, and so does the ink that its words can be read in.
import { LEGIBLE } from "app/text/styles/following";
import { asGiven, coversBelow, styledIn } from "app/text/styles/grounds";
import { contrast } from "lib/color";
import { holdsMost, overlaps } from "lib/geometry";
import { isVectorImage } from "lib/media";
import type { ResolvedBlock, ResolvedSlide, ResolvedTheme } from "model/types";

/** With nothing else between. A pale picture shows the slide's own colour. */
function isOnPicture(block: ResolvedBlock, slide: ResolvedSlide, blocks: readonly ResolvedBlock[]): boolean {
  const touched = coversBelow(block, slide, blocks).filter((other) => overlaps(other.frame, block.frame));
  const top = touched.at(-1) ?? blocks.find(({ id }) => id === slide.backgroundImage);
  if (top?.type !== "image" || isVectorImage(top.url) || (top.opacity ?? 1) < 0.5) return false;
  return touched.length === 0 || holdsMost(top.frame, block.frame);
}

export function inkedOnPicture(
  block: ResolvedBlock,
  before: ResolvedTheme,
  after: ResolvedSlide,
  blocks: readonly ResolvedBlock[],
): ResolvedBlock {
  if (block.type !== "text" || block.textColor || !isOnPicture(block, after, blocks)) return block;
  const [ink, next] = [before, after.theme].map((theme) => styledIn(theme, block).usual);
  return ink && next && contrast(ink, next) > LEGIBLE ? { ...block, textColor: asGiven(ink) } : block;
}
