// In the file a text floats in a box; here a text's frame is the room that it takes.
import type { ImportedSlide } from "app/import-export/importer/pptx/slides";
import type { ImportedBlock } from "app/import-export/importer/pptx/types";
import { holdsText, textSize } from "app/slides/block/dom";
import { slideFonts } from "app/slides/fonts/core";
import { installFontFaces } from "app/slides/fonts/faces";
import { pacer } from "lib/async/pace";
import { center, rectHeight, rectToUnits, rectWidth, rotateVector } from "lib/geometry";
import { pixelFrame } from "model/slide-size";
import { expandTheme } from "model/theme/core";
import type { FontFamily, ResolvedTheme } from "model/types";

/** Which edge stays where it is: that at the start, that at the end, or neither. */
const PULLS = { left: -1, justify: -1, top: -1, center: 0, right: 1, bottom: 1 };

/**
 * Gives a list because a shape that can't hold its text is swapped for the parts of textOnTop,
 * each fitted in turn. They take over the shape's group, so that they still move with its
 * neighbours. Blocks other than texts come back as they are.
 */
function fitted(imported: ImportedBlock, theme: ResolvedTheme): readonly ImportedBlock[] {
  const { block, unwrapped, textOnTop } = imported;
  if (block.type === "shape" && textOnTop && !holdsText(block, theme))
    return textOnTop().flatMap((part) => fitted({ ...part, group: imported.group }, theme));
  if (block.type !== "text") return [imported];
  const room = rectToUnits(block.frame);
  const [needed, height] = textSize({ ...block, autoResize: unwrapped }, theme);
  // One px more than the rounded width keeps the last word from wrapping: 120.3 needed in a box of
  // 100 gives 122. A box that is wider already keeps its width.
  const width = unwrapped ? Math.max(Math.ceil(needed) + 1, rectWidth(room)) : rectWidth(room);
  // Growing around the centre would move both edges, so the centre shifts by half the difference.
  // At left, 100 grown to 122 gives -1 * -22 / 2 = 11 to the right, and the left edge stays.
  const across = (PULLS[block.textAlign ?? "left"] * (rectWidth(room) - width)) / 2;
  const down = (PULLS[block.verticalAlign ?? "top"] * (rectHeight(room) - height)) / 2;
  // The shift is along the text's own axes. It must be turned with the block before it is added to
  // the centre on the slide.
  const [[x, y], [shiftX, shiftY]] = [center(room), rotateVector([across, down], block.rotation ?? 0)];
  const frame = pixelFrame(x + shiftX - width / 2, y + shiftY - height / 2, width, height);
  return [{ ...imported, block: { ...block, frame } }];
}

/** The families that the slides are written in. */
export function usedFonts(slides: readonly ImportedSlide[], uploaded: readonly FontFamily[]): readonly FontFamily[] {
  const drawn = ({ style, blocks }: ImportedSlide) => ({
    theme: expandTheme(style),
    children: blocks.map(({ block }) => block),
  });
  return [...new Set(slides.flatMap((slide) => slideFonts(drawn(slide), uploaded)))];
}

/** Lays the texts out in the page. */
export async function fitTexts(
  slides: readonly ImportedSlide[],
  fonts: readonly FontFamily[],
): Promise<readonly ImportedSlide[]> {
  // Has to be done before the first textSize, whose measures depend on the fonts in the page.
  await installFontFaces(document, fonts);
  const pause = pacer();
  const result: ImportedSlide[] = [];
  for (const slide of slides) {
    const blocks: ImportedBlock[] = [];
    for (const imported of slide.blocks) {
      blocks.push(...fitted(imported, expandTheme(slide.style)));
      await pause();
    }
    result.push({ ...slide, blocks });
  }
  return result;
}
