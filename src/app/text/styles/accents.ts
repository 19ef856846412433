// Links and the markers of lists have the style's accent. Where that can't be read, they take the colour of their words.
import { groundBelow, inkOn } from "app/text/styles/grounds";
import { isSolid, toRgb } from "lib/color";
import { isEqual } from "lib/equal";
import { REFERENCE_WIDTH } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import { BASE_FONT_SIZE } from "model/slide-size";
import { blockStyle, homeOf } from "model/theme/core";
import type { BlockId, Color, EdgeRect, ResolvedBlock, ResolvedGroup, ResolvedSlide, ResolvedTheme } from "model/types";
import { groundOf } from "slide-design/slides";

/** `ground`: nothing where it isn't one colour. */
function losesAccent(ground: Color | undefined, theme: ResolvedTheme): boolean {
  if (!ground) return true;
  const home = homeOf(theme);
  if (isEqual(ground, home)) return false;
  return [theme.link, theme.bullet].some(({ color }) => {
    const usual = toRgb(color);
    return usual !== undefined && inkOn(ground, { theme, usual, home }) !== undefined;
  });
}

/** A broken document can hold others, too. Its slides are drawn without them. */
const isPlaced = (child: ResolvedBlock | ResolvedGroup): boolean =>
  Boolean(child.frame) && (child.kind !== "group" || Boolean(child.children?.every(isPlaced)));

/** Of the letters' height: the width of most. */
const LETTER = 0.6;

/** A text's frame as far as its words can reach: a wide one's empty end may lie on a picture. */
function reachOfWords(block: ResolvedBlock, theme: ResolvedTheme): EdgeRect {
  const { frame } = block;
  if (block.type !== "text" || block.rotation || (block.textAlign ?? "left") !== "left") return frame;
  const lines = (block.body ?? "").split(/<\/p>|<br[^>]*>/).map((line) => line.replace(/<[^>]*>|&[^;]*;/g, " "));
  const letters = Math.max(...lines.map(({ length }) => length));
  const size = block.fontSize ?? blockStyle(theme, block).fontSize ?? 1;
  const width = (letters * LETTER * size * BASE_FONT_SIZE) / REFERENCE_WIDTH;
  return { ...frame, xEnd: Math.min(frame.xEnd, frame.xStart + width) };
}

/** The texts and tables that lie where the accent would be lost. */
export function accentlessIn(slide: ResolvedSlide): readonly BlockId[] {
  const blocks = allBlocks({ ...slide, children: slide.children.filter(isPlaced) });
  const written = blocks.filter(({ type }) => type === "text" || type === "table");
  const isOver = (block: ResolvedBlock, frame?: EdgeRect) =>
    losesAccent(groundBelow(block, slide, blocks, frame), slide.theme);
  return written
    .filter((block) => isOver(block) && isOver(block, reachOfWords(block, slide.theme)))
    .map(({ id }) => id);
}

/** For the slide's number, where the style's own colour can't be read. A picture may have any. */
export function numberInk(slide: ResolvedSlide): Color | undefined {
  const { theme, backgroundImage } = slide;
  return backgroundImage ? undefined : inkOn(groundOf(slide), { theme, usual: theme.textColor, home: homeOf(theme) });
}

/** `isLostBelow`: whether the accent would be lost under the table, which can be seen through a pale fill. */
export const losesAccentInCell = (fill: Color, theme: ResolvedTheme, isLostBelow: boolean): boolean =>
  isSolid(fill) ? losesAccent(fill, theme) : isLostBelow;
