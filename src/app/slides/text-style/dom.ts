import { textSize } from "app/slides/block/dom";
import { center, minX, minY, move, rectToUnits, rectWidth, rotatePoint } from "lib/geometry";
import { sanitizeRichHtml } from "model/rich-html";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { Block, EdgeRect, ResolvedTheme, TextAttributes, TextBlock } from "model/types";
import { isRegistered, readSub } from "store/subs";

/** Narrower than this, a text that wraps would be a column of letters; fraction. */
const LEAST_WRAPPED_WIDTH = 0.1;

/** In a tag of sanitised text, where "<" and ">" stand for nothing else. */
const INLINE_SIZE = /font-size:[^;"<>]*(?=[^<>]*>)/g;

function withAttributes<Some extends Block>(block: Some, attributes: TextAttributes): Some {
  if (attributes.fontSize === undefined || !("body" in block) || !block.body) return { ...block, ...attributes };
  // The size that is set holds for the whole text.
  return { ...block, ...attributes, body: sanitizeRichHtml(sanitizeRichHtml(block.body).replace(INLINE_SIZE, "")) };
}

function measuredFrame(block: TextBlock, theme: ResolvedTheme): EdgeRect {
  const [width, height] = textSize(block, theme);
  const rect = rectToUnits(block.frame);
  return pixelFrame(minX(rect), minY(rect), block.autoResize ? width : rectWidth(rect), height);
}

/** A text that would grow over the slide's edge wraps there instead. */
function fitted(block: TextBlock, theme: ResolvedTheme, wrap: boolean): TextBlock {
  const frame = measuredFrame(block, theme);
  const leavesSlide = frame.xEnd > 1 && block.frame.xEnd <= 1 && 1 - frame.xStart >= LEAST_WRAPPED_WIDTH;
  if (!wrap || !block.autoResize || block.rotation || !leavesSlide) return { ...block, frame };
  return fitted({ ...block, autoResize: false, frame: { ...frame, xEnd: 1 } }, theme, false);
}

/** A block turns about its centre, which has moved: this brings its turned start corner back. */
function anchored(frame: EdgeRect, { frame: previous, rotation }: Block): EdgeRect {
  const [x, y] = center(frame);
  const [turnedX, turnedY] = rotatePoint([x, y], center(previous), rotation ?? 0);
  return rotation ? move(frame, [turnedX - x, turnedY - y]) : frame;
}

function currentTheme(): ResolvedTheme {
  return (isRegistered("editor/current-slide") && readSub("editor/current-slide")?.theme) || defaultTheme;
}

/** The block with these attributes and the frame its text then needs, anchored so that it doesn't jump; measures in the page. */
export function restyleBlock<Some extends Block>(
  block: Some,
  attributes: TextAttributes,
  options: {
    /** The current slide's. */
    readonly theme?: ResolvedTheme;
    /** true */
    readonly keepAnchor?: boolean;
  } = {},
): Some {
  const { theme = currentTheme(), keepAnchor = true } = options;
  const restyled = withAttributes(block, attributes);
  // The frames of other blocks don't follow their text.
  if (restyled.type !== "text") return restyled;
  const measured = fitted(restyled, theme, keepAnchor);
  return { ...restyled, ...measured, frame: anchored(measured.frame, block) };
}
