// What words and icons lie on, and the colour in which they can be read there.
import { isDrawing, isFilledAt } from "app/text/styles/drawings";
import { BLACK, contrast, contrastColor, isFaint, isReadable, WHITE } from "lib/color";
import { isEqual } from "lib/equal";
import { center, holdsMost, overlaps } from "lib/geometry";
import { isVectorImage } from "lib/media";
import { isLine } from "model/block/core";
import { blockStyle, homeOf } from "model/theme/core";
import type { Color, EdgeRect, ResolvedBlock, ResolvedSlide, ResolvedTheme } from "model/types";
import { groundOf } from "slide-design/slides";

/** Of these only words and strokes are seen. */
export const isSeeThrough = (block: ResolvedBlock) =>
  block.type === "text" ||
  isLine(block) ||
  (block.type === "chart" && !block.background) ||
  (block.type === "shape" && !block.fillGradient && block.fillColor?.a === 0);

function ownFill(block: ResolvedBlock, { styles }: ResolvedTheme): Color | undefined {
  if (block.type === "table") return block.background ?? styles.table.backgroundColor;
  if (block.type === "chart") return block.background;
  return block.type === "shape" && !block.fillGradient ? (block.fillColor ?? styles.shape.color) : undefined;
}

/** A see-through card as it looks on the slide. Nothing for a gradient, or where a picture shines through. */
export function fillOf(block: ResolvedBlock, slide: ResolvedSlide): Color | undefined {
  const color = ownFill(block, slide.theme);
  if (!color) return undefined;
  const cover = (color.a ?? 1) * (block.opacity ?? 1);
  const below = slide.backgroundImage ? undefined : groundOf(slide);
  if (cover === 1 || !below) return cover > 0.5 ? color : undefined;
  const mixed = (part: "r" | "g" | "b") => Math.round(color[part] * cover + below[part] * (1 - cover));
  return { r: mixed("r"), g: mixed("g"), b: mixed("b"), a: 1 };
}

/** Words in the style's own colour are on its background, also where a drawing without one lies between. */
const showsGround = (picture: ResolvedBlock, block: ResolvedBlock) =>
  picture.type === "image" && isVectorImage(picture.url) && block.type === "text" && !block.textColor;

/** What can hide the slide from it, but for the background's picture. */
export const coversBelow = (block: ResolvedBlock, slide: ResolvedSlide, blocks: readonly ResolvedBlock[]) =>
  blocks.slice(0, blocks.indexOf(block)).filter((other) => other.id !== slide.backgroundImage && !isSeeThrough(other));

/** The colour of the card that holds the frame, else of the slide; nothing where it lies on a picture, or partly on something. */
export function groundBelow(
  block: ResolvedBlock,
  slide: ResolvedSlide,
  blocks: readonly ResolvedBlock[],
  frame: EdgeRect = block.frame,
): Color | undefined {
  const isOnPicture = blocks.some((other) => other.id === slide.backgroundImage && !showsGround(other, block));
  const touched = coversBelow(block, slide, blocks).filter((other) => overlaps(other.frame, frame));
  const card = touched.findLast((other) => holdsMost(other.frame, frame) && isFilledAt(other, center(frame)));
  if (card) return fillOf(card, slide);
  const near = touched.filter((other) => !isDrawing(other));
  return isOnPicture || near.length > 0 ? undefined : groundOf(slide);
}

/** Words or an icon as a style has them. */
export interface Styled {
  readonly theme: ResolvedTheme;
  readonly usual: Color;
  /** The ground that this colour was made for. */
  readonly home: Color;
}

export function styledIn(theme: ResolvedTheme, block: ResolvedBlock): Styled {
  const home = block.type === "shape" && !isSeeThrough(block) ? theme.styles.shape.color : homeOf(theme);
  return { theme, usual: blockStyle(theme, block).textColor, home };
}

/** Of the style itself, for what lies on something that its own colour can't be read on. */
const inksOf = ({ styles, textColor, backgroundColor }: ResolvedTheme) => [
  styles.shape.textColor,
  textColor,
  backgroundColor,
];

/** One step off, so that it can be told from a colour that somebody has chosen. */
export const asGiven = (ink: Color): Color => ({ ...ink, b: ink.b > 0 ? ink.b - 1 : 1 });

/** Nothing where the style's own colour for it can be read as well as on the style's own ground. */
export function inkOn(ground: Color, { theme, usual, home }: Styled): Color | undefined {
  const isAsUsual = !isFaint(usual, ground) && contrast(usual, ground) >= 0.9 * contrast(usual, home);
  if (isReadable(usual, ground) || isAsUsual) return undefined;
  return asGiven(inksOf(theme).find((ink) => isReadable(ink, ground)) ?? contrastColor(ground));
}

/** All that `inkOn` gives, and the accent for single words. They are nobody's choice. */
export const givenInks = (theme: ResolvedTheme): readonly Color[] =>
  [...inksOf(theme), theme.primaryColor, WHITE, BLACK].map(asGiven);

export const isGiven = (color: Color, theme: ResolvedTheme): boolean =>
  givenInks(theme).some((ink) => isEqual(color, ink));
