// A colour that something has of its own was chosen for the ground of the old style. On that of the new one it can be lost.
import { blocksIn, isBlock, type SlideChild } from "app/editor/operations/edit";
import { isDrawing, isRule } from "app/text/styles/drawings";
import { following, type IsLost, lostOn, type Place } from "app/text/styles/following";
import { asGiven, givenInks, inkOn, isGiven, isSeeThrough, styledIn } from "app/text/styles/grounds";
import { groundFor, groundUnder } from "app/text/styles/grounds-of-words";
import { seriesOn } from "app/text/styles/series-inks";
import { inkedTable } from "app/text/styles/table-inks";
import { indexBy } from "lib/collections";
import { contrast, isFaint, toCss, toRgb } from "lib/color";
import { isEqual } from "lib/equal";
import { holdsMost } from "lib/geometry";
import { standingOut } from "model/block/standing-out";
import { isBlankHtml } from "model/rich-html";
import { homeOf } from "model/theme/core";
import type { Color, ResolvedBlock, ResolvedSlide, ResolvedTheme, ShapeBlock, TextBlock } from "model/types";

export const HTML_COLOR = /(<[^<>]*["';\s]color:\s*)([^;"'<>]+)/g;

/** A pie's values lie on its slices. */
const valueColor = "value-labels/font-color";
const labelColors = [valueColor, "category-labels/font-color", "scale-labels/font-color"] as const;

/** A line may be paler than words, but not lost. */
const LEAST_OF_LINES = 2;

function strokeOf({ borderColor }: ShapeBlock, was: Place | undefined, now: Required<Place>, loses: typeof lostOn) {
  const { strokeColor } = now.theme.styles.shape;
  const isChosen = borderColor && !(was && isGiven(borderColor, was.theme));
  if (isChosen && !loses(now.ground, was?.ground, LEAST_OF_LINES)(borderColor)) return borderColor;
  return isFaint(strokeColor, now.ground) ? inkOn(now.ground, { ...now, usual: strokeColor }) : undefined;
}

/** Single words in a colour that is lost, or that the old style gave them, stand out in the new style's accent. */
function tinted<Some extends TextBlock | ShapeBlock>(
  block: Some,
  was: Place | undefined,
  now: Required<Place>,
  isLost: IsLost,
): Some {
  const { primaryColor } = now.theme;
  const isSeen = !lostOn(now.ground, undefined)(primaryColor);
  const color = toCss((!isSeen && inkOn(now.ground, now)) || asGiven(isSeen ? primaryColor : now.usual));
  const given = was ? [...givenInks(was.theme), asGiven(was.usual)].map(toCss) : [];
  const body = block.body?.replace(HTML_COLOR, (whole, tag, own) =>
    given.includes(own.trim()) || isLost(toRgb(own.trim())) ? tag + color : whole,
  );
  return body === block.body ? block : { ...block, body };
}

export function recolored(
  block: ResolvedBlock,
  was: Place | undefined,
  now: Required<Place>,
  loses: typeof lostOn,
): ResolvedBlock {
  if (block.type === "table") return inkedTable(block, was, now, loses);
  const isLost = loses(now.ground, was?.ground);
  const ink = inkOn(now.ground, now);
  const follows = following(was, now, isLost);
  if (block.type === "text") {
    const text = tinted(block, was, now, isLost);
    return follows(block.textColor) ? { ...text, textColor: ink } : text;
  }
  if (block.type === "shape") {
    const borderColor = isSeeThrough(block) ? strokeOf(block, was, now, loses) : block.borderColor;
    const textColor = follows(block.textColor) ? ink : block.textColor;
    return { ...tinted(block, was, now, isLost), borderColor, textColor };
  }
  if (block.type === "chart") {
    const keys = labelColors.filter((key) => follows(block[key]) && !(key === valueColor && block.chartType === "pie"));
    const colors = seriesOn(block, was, now);
    return {
      ...block,
      ...(colors !== block.colors && { colors }),
      ...Object.fromEntries(keys.map((key) => [key, ink])),
    };
  }
  if (block.type !== "image" || !block.fillColor) return block;
  // Icons come in the ink of the style that they were added in.
  const isInk = isEqual(block.fillColor, was?.theme.textColor);
  return isInk || follows(block.fillColor) ? { ...block, fillColor: ink ?? now.theme.textColor } : block;
}

/** Unlike one that holds a number or an icon. */
const isPlainDisc = (block: ShapeBlock, blocks: readonly ResolvedBlock[]) =>
  block.shapeType === "ellipse" &&
  isBlankHtml(block.body) &&
  !blocks.some((other) => other !== block && holdsMost(block.frame, other.frame));

/** The inks of two light styles, or of two dark ones, differ by less: a logo that can be seen in both keeps the first one. */
const LIKE_INK = 1.2;

const isLikeInk = (color: Color | undefined, ink: Color) =>
  color !== undefined && color.a === ink.a && contrast(color, ink) < LIKE_INK;

/** Somebody's own choice since then is another colour. */
const isFilledByStyle = ({ fillColor, formerColors = [] }: ShapeBlock) =>
  formerColors.some(
    ({ name, own, given }) => name === "fillColor" && isEqual(given, fillColor) && !isEqual(own, given),
  );

const isInked = (mark: ShapeBlock, { textColor }: ResolvedTheme) =>
  isLikeInk(mark.fillColor, textColor) || isFilledByStyle(mark);

/**
 * Drawn in a style's ink, like a logo. A line may have kept that of an earlier one. What reaches the slide's edge belongs to
 * the background.
 */
const isMark = (block: ResolvedBlock, theme: ResolvedTheme, blocks: readonly ResolvedBlock[]): block is ShapeBlock =>
  block.type === "shape" &&
  (((isDrawing(block) || isRule(block) || isPlainDisc(block, blocks)) && isInked(block, theme)) ||
    (isRule(block) && block.fillColor !== undefined && !isSeeThrough(block))) &&
  Object.values(block.frame).every((edge) => edge > 0 && edge < 1);

/** In the ink of the new style, where its own would be lost, or has come from another style. */
function inkedMark(
  mark: ShapeBlock,
  [before, after]: readonly [ResolvedSlide, ResolvedSlide],
  blocks: readonly ResolvedBlock[],
): ShapeBlock {
  const [old, ground] = [before, after].map((slide) => groundUnder(mark, slide, blocks));
  const follows = before.theme.id !== after.theme.id && isFilledByStyle(mark);
  const least = isInked(mark, before.theme) ? undefined : LEAST_OF_LINES;
  if (!ground || !(follows || lostOn(ground, old, least)(mark.fillColor))) return mark;
  const { theme } = after;
  return {
    ...mark,
    fillColor: inkOn(ground, { theme, usual: theme.textColor, home: homeOf(theme) }) ?? theme.textColor,
  };
}

/**
 * Gives texts, icons, lines and the words in shapes and charts a colour that can be seen on what they lie on, where theirs
 * can't be any more. What somebody has chosen stays while it can be seen. What is pasted comes without the slide that it was on.
 */
export function recoloring(before: ResolvedSlide | undefined, after: ResolvedSlide, blocks: readonly ResolvedBlock[]) {
  function changed(block: ResolvedBlock): ResolvedBlock {
    if (before && isMark(block, before.theme, blocks)) return inkedMark(block, [before, after], blocks);
    const ground = groundFor(block, after, blocks);
    const was = before && { ...styledIn(before.theme, block), ground: groundFor(block, before, blocks) };
    if (ground) return recolored(block, was, { ...styledIn(after.theme, block), ground }, lostOn);
    return block.type === "table" ? inkedTable(block, was, after, lostOn) : block;
  }
  return (block: ResolvedBlock): ResolvedBlock => {
    const now = changed(block);
    return isEqual(now, block) ? block : now;
  };
}

/** The same, with a shadow for shapes that their new style would hide. */
export function showing(before: ResolvedSlide | undefined, after: ResolvedSlide, blocks: readonly ResolvedBlock[]) {
  const recolor = recoloring(before, after, blocks);
  return (block: ResolvedBlock): ResolvedBlock => {
    const wasHidden = before && standingOut(block, before) !== block;
    return wasHidden ? recolor(block) : standingOut(recolor(block), after);
  };
}

/** Members lie in their group, and were looked at as they lie on the slide. */
function recoloredIn(children: readonly SlideChild[], changed: readonly ResolvedBlock[]): readonly SlideChild[] {
  const byId = indexBy(changed, ({ id }) => id);
  const colored = <Some extends ResolvedBlock>(block: Some): Some => ({
    ...block,
    ...byId[block.id],
    frame: block.frame,
    rotation: block.rotation,
  });
  return children.map((child) =>
    isBlock(child) ? colored(child) : { ...child, children: child.children.map(colored) },
  );
}

/** `from`: the slide that they were copied on, if it is still there. */
export function pastedOn(
  slide: ResolvedSlide,
  children: readonly SlideChild[],
  from: ResolvedSlide | undefined,
): readonly SlideChild[] {
  const blocks = blocksIn([...slide.children, ...children]);
  return recoloredIn(children, blocks.map(showing(from, slide, blocks)));
}
