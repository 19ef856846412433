import { entry } from "lib/config";
import { cssValue } from "lib/css";
import { isSafariOrIos } from "lib/navigator";
import { BASE_FONT_SIZE } from "model/slide-size";
import { blockStyle, textStyles } from "model/theme/core";
import type { ResolvedTheme, ShapeBlock, TextBlock } from "model/types";

const WHITE_SPACES = ["normal", "pre-wrap", "pre"];

/** Safari cuts the height of a line down to whole pixels; this factor gives a text the height that it has elsewhere. */
function verticalSquash(block: TextBlock, theme: ResolvedTheme): number | undefined {
  if (!isSafariOrIos() || entry("desktop-app")) return undefined;
  const style = blockStyle(theme, block);
  const line = (block.lineHeight ?? style.lineHeight ?? 1) * (block.fontSize ?? style.fontSize ?? 1) * BASE_FONT_SIZE;
  return line >= 1 && !Number.isInteger(line) ? line / Math.floor(line) : undefined;
}

function styleNameOf(block: TextBlock | ShapeBlock): string {
  if (block.type === "shape") return "shape";
  return textStyles.includes(block.textStyle) ? block.textStyle : "paragraph";
}

/** What decides the room that a text takes, besides its own attributes: the same for drawing and for measuring. */
export function textLayout(block: TextBlock | ShapeBlock, theme: ResolvedTheme) {
  const text = block.type === "text" ? block : undefined;
  const styleName = styleNameOf(block);
  const paragraphGap = cssValue("margin-top", block.paragraphSpacing);
  return {
    classes: [
      "text",
      ...(text ? ["block", styleName] : []),
      `block-styles-${String(block.id).replace(/\s/g, "")}`,
      `block-styles-${styleName}`,
      ...(paragraphGap ? ["text-with-paragraph-spacing"] : []),
    ],
    whiteSpace: text?.autoResize ? "pre" : (WHITE_SPACES.find((value) => value === text?.whiteSpace) ?? "pre-wrap"),
    paragraphGap,
    verticalSquash: text && verticalSquash(text, theme),
  };
}
