// A colour that something has of its own was chosen for the ground of the old style. On that of the new one it can be lost.
import { blocksIn, isBlock, type SlideChild } from "app/editor/operations/edit";
import { inkedOnCard, isOnStyledCard } from "app/text/styles/card-ink";
import { indexBy } from "lib/collections";
import { BLACK, isFaint, toCss, toRgb, WHITE } from "lib/color";
import { isEqual } from "lib/equal";
import { overlaps } from "lib/geometry";
import { isLine } from "model/block/core";
import type { Color, ResolvedBlock, ResolvedSlide, ResolvedTheme } from "model/types";
import { groundOf } from "slide-design/slides";

const HTML_COLOR = /(<[^<>]*["';\s]color:\s*)([^;"'<>]+)/g;
const COLORED = ["textColor", "fillColor", "borderColor"] as const;

/** What single words and shapes have of a style's accent follows when that is changed in the style itself. */
export function withAccent(before: ResolvedTheme, after: ResolvedTheme): (block: ResolvedBlock) => ResolvedBlock {
  const { primaryColor: old, textColor, backgroundColor } = before;
  const isAccent = (color: unknown) => isEqual(color, old);
  const isOwn = ![textColor, backgroundColor, WHITE, BLACK].some(isAccent);
  if (before.id !== after.id || isAccent(after.primaryColor) || !isOwn) return (block) => block;
  const now = toCss(after.primaryColor) ?? "";
  return (block) => {
    const own = COLORED.filter((name) => name in block && isAccent(block[name as keyof typeof block]));
    const body = "body" in block ? block.body : undefined;
    const written = body?.replace(HTML_COLOR, (whole, tag, color) =>
      isAccent(toRgb(color.trim())) ? tag + now : whole,
    );
    if (own.length === 0 && written === body) return block;
    const colors = Object.fromEntries(own.map((name) => [name, after.primaryColor]));
    return { ...block, ...colors, ...(written !== body && { body: written }) } as ResolvedBlock;
  };
}

/** Cards and pictures stay as they are under it. */
const isUnder = (below: ResolvedBlock, { frame }: ResolvedBlock) =>
  below.type !== "text" && !isLine(below) && overlaps(below.frame, frame);

/**
 * Gives texts, lines and icons the new style's colour where their own could be seen before and can't now. What is pasted comes
 * without the slide that it was on.
 */
export function recoloring(before: ResolvedSlide | undefined, after: ResolvedSlide, blocks: readonly ResolvedBlock[]) {
  const ground = groundOf(after);
  const isLost = (color: Color | undefined) => isFaint(color, ground) && !(before && isFaint(color, groundOf(before)));
  // The background lies under everything, wherever it stands and whatever frame it had before.
  const liesOnSomething = (block: ResolvedBlock) =>
    blocks.some(
      (other, index) => other.id === after.backgroundImage || (index < blocks.indexOf(block) && isUnder(other, block)),
    );
  function recolored(block: ResolvedBlock): ResolvedBlock {
    if (block.type === "text" && isLost(block.textColor)) return { ...block, textColor: undefined };
    if (isLine(block) && isLost(block.borderColor)) return { ...block, borderColor: undefined };
    // Icons come in the ink of the style that they were added in.
    const isInk = before && block.type === "image" && isEqual(block.fillColor, before.theme.textColor);
    if (block.type === "image" && (isInk || isLost(block.fillColor)))
      return { ...block, fillColor: after.theme.textColor };
    return block;
  }
  const inked = inkedOnCard(before?.theme, after.theme);
  return (block: ResolvedBlock): ResolvedBlock => {
    if (isOnStyledCard(block, blocks)) return inked(block);
    const changed = recolored(block);
    return changed === block || liesOnSomething(block) ? block : changed;
  };
}

/** `from`: the slide that they were copied on, if it is still there. */
export function pastedOn(
  slide: ResolvedSlide,
  children: readonly SlideChild[],
  from: ResolvedSlide | undefined,
): readonly SlideChild[] {
  const blocks = blocksIn([...slide.children, ...children]);
  const changed = indexBy(blocks.map(recoloring(from, slide, blocks)), ({ id }) => id);
  // Members lie in their group, and were looked at as they lie on the slide.
  const colored = <Some extends ResolvedBlock>(block: Some): Some => ({
    ...block,
    ...changed[block.id],
    frame: block.frame,
    rotation: block.rotation,
  });
  return children.map((child) =>
    isBlock(child) ? colored(child) : { ...child, children: child.children.map(colored) },
  );
}
