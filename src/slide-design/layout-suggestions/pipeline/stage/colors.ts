// A layout comes from a slide in one style and is shown in another: its own colours must still tell from their ground.
import { BLACK, contrast, contrastColor, toRgb, WHITE } from "lib/color";
import { isEqual } from "lib/equal";
import { center, type EdgeRect } from "lib/geometry";
import { isLine } from "model/block/core";
import { sanitizeRichHtml } from "model/rich-html";
import type { Block, Color, ResolvedBlock, ShapeBlock, TextBlock } from "model/types";
import { isFreeOutline, isText } from "slide-design/blocks";
import { holds } from "slide-design/frames";
import { isPhoto } from "slide-design/layout-suggestions/pipeline/stage/placing";
import type { PipelineItem, TargetRecord, Transfer } from "slide-design/layout-suggestions/types";
import { type FlatSlide, groundOf } from "slide-design/slides";

const READABLE = 3.5;
const FAINT = 2;
/** Below this a shape is lost in its ground. */
const VISIBLE = 1.04;
/** How much a photo is darkened under words. */
const SHADE = 0.4;

function middleOf(frame: EdgeRect): EdgeRect {
  const [x, y] = center(frame);
  return { ...frame, xStart: x, xEnd: x, yStart: y, yEnd: y };
}

function fillOf(shape: ShapeBlock, slide: FlatSlide): Color | undefined {
  const color = shape.fillGradient?.start ?? shape.fillColor ?? slide.theme.styles.shape.color;
  return !isLine(shape as Block) && color.a * (shape.opacity ?? 1) > 0.5 ? color : undefined;
}

const colorOf = (text: TextBlock, { theme }: FlatSlide) => text.textColor ?? theme.styles[text.textStyle].color;

/** Whether the design has put a text onto a shape that leaves much of its frame open, and not beside it. */
function isMeantFor(outline: Block, text: TextBlock, { slide, semantics }: TargetRecord): boolean {
  const isOneItem = [...semantics.groups].some((grouping) =>
    [...grouping].some((ids) => ids.has(outline.id) && ids.has(text.id)),
  );
  return isOneItem || contrast(colorOf(text, slide), groundOf(slide)) < READABLE;
}

/** The photo or the solid shape that a text lies on. */
function under(text: TextBlock, slide: FlatSlide, target: TargetRecord): ResolvedBlock | undefined {
  return slide.children
    .slice(
      0,
      slide.children.findIndex(({ id }) => id === text.id),
    )
    .filter((block) => isPhoto(block) || (block.type === "shape" && fillOf(block, slide)))
    .filter((block) => !isFreeOutline(block) || isMeantFor(block, text, target))
    .findLast(({ frame }) => holds(frame, middleOf(text.frame)));
}

/** A shape in the colour of its new ground takes that of its old one. */
function visibleShape(shape: ShapeBlock, ground: Color, oldGround: Color): ShapeBlock {
  const swap = (color?: Color) => (color?.a === 1 && contrast(color, ground) < VISIBLE ? oldGround : color);
  return { ...shape, fillColor: swap(shape.fillColor), borderColor: swap(shape.borderColor) };
}

/** In a tag of sanitised text, where "<" and ">" stand for nothing else. */
const INLINE_COLOR = /(?<![\w-])color:([^;"<>]*)(?=[^<>]*>)/g;

/** Words that were coloured for another ground take the colour of the rest. */
function withoutFaintWords(text: TextBlock, behind: Color): TextBlock {
  if (!text.body?.includes("color")) return text;
  const isFaint = (value: string) => contrast(toRgb(value.trim()) ?? behind, behind) < FAINT;
  const body = sanitizeRichHtml(text.body).replace(INLINE_COLOR, (style, value) => (isFaint(value) ? "" : style));
  return { ...text, body: sanitizeRichHtml(body) };
}

export function recolor(slide: FlatSlide, { source, target }: PipelineItem, { pairs }: Transfer): FlatSlide {
  const [ground, oldGround] = [groundOf(slide), groundOf(target.slide)];
  const isSameGround = isEqual(ground, oldGround);
  const isTemplates = (block: Block) =>
    target.slide.children.some(({ id }) => id === block.id) && !pairs.some((pair) => pair.placed?.id === block.id);
  const shaped: FlatSlide = {
    ...slide,
    children: slide.children.map((block) =>
      block.type === "shape" && !isSameGround && isTemplates(block) ? visibleShape(block, ground, oldGround) : block,
    ),
  };

  function readableText(text: TextBlock): TextBlock {
    const beneath = under(text, shaped, target);
    const original = pairs.find((pair) => pair.target.id === text.id)?.source;
    // On their own background, people have chosen what can be read.
    if (beneath?.id === source.slide.backgroundImage && beneath && original && isText(original))
      return { ...text, textColor: colorOf(original, source.slide) };
    if (beneath?.type === "image")
      return beneath.id === slide.backgroundImage ? text : withoutFaintWords({ ...text, textColor: WHITE }, BLACK);
    const behind = (beneath?.type === "shape" && fillOf(beneath, shaped)) || ground;
    const styled = { ...text, textColor: undefined };
    const choices = [...(isSameGround || beneath || !original ? [text] : []), styled];
    const others = [colorOf(text, target.slide), ground, slide.theme.textColor].map((textColor) => ({
      ...text,
      textColor,
    }));
    const readable = [...choices, ...others].find((one) => contrast(colorOf(one, slide), behind) >= READABLE);
    return withoutFaintWords(readable ?? { ...text, textColor: contrastColor(behind) }, behind);
  }

  const written = new Set(shaped.children.filter(isText).map((text) => under(text, shaped, target)?.id));
  const children = shaped.children.map((block) => {
    if (isText(block)) return block.lock ? block : readableText(block);
    if (block.type === "shape" && block.body && !block.lock) {
      const behind = fillOf(block, slide) ?? ground;
      const isReadable = contrast(block.textColor ?? slide.theme.styles.shape.textColor, behind) >= READABLE;
      return isReadable ? block : { ...block, textColor: contrastColor(behind) };
    }
    const needsShade = block.id !== slide.backgroundImage && written.has(block.id);
    return needsShade && block.type === "image" ? { ...block, overlayColor: BLACK, overlayOpacity: SHADE } : block;
  });
  return { ...slide, children };
}
