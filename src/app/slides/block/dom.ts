import { textLayout } from "app/slides/block/text";
import { px } from "lib/css";
import { REFERENCE_WIDTH, rectWidth } from "lib/geometry";
import { sanitizeRichHtml } from "model/rich-html";
import { BASE_FONT_SIZE } from "model/slide-size";
import { textStyleToCss, themeClass, themeCss } from "model/theme/core";
import type { ResolvedTheme, TextBlock } from "model/types";

function element(tag: string, className: string, style: object, ...children: readonly (Node | string)[]): HTMLElement {
  const node = Object.assign(document.createElement(tag), { className });
  Object.assign(node.style, style);
  node.append(...children);
  return node;
}

/** Room that a block's text takes, in px of the 1920 px slide; lays it out in the page. */
export function textSize(block: TextBlock, theme: ResolvedTheme): readonly [width: number, height: number] {
  const { classes, whiteSpace, paragraphGap, verticalSquash = 1 } = textLayout(block, theme);
  const content = element("div", "rich-text", {});
  content.innerHTML = sanitizeRichHtml(block.body ?? "");
  const width = block.autoResize ? "max-content" : px(rectWidth(block.frame) * REFERENCE_WIDTH);
  const text = element(
    "div",
    classes.join(" "),
    { ...textStyleToCss(block), position: "absolute", whiteSpace, width },
    content,
  );
  text.id = "offscreen-canvas";
  text.style.setProperty("--paragraph-spacing", paragraphGap ?? null);
  // A scope of its own: slides in the page may be drawn with another state of this theme.
  const scope = themeClass(theme.id, "measuring");
  const offScreen = { position: "fixed", top: 0, left: 0, visibility: "hidden", fontSize: px(BASE_FONT_SIZE) };
  const slide = element("div", `slide ${scope}`, offScreen, element("style", "", {}, themeCss(theme, scope)), text);
  document.body.append(slide);
  const size = text.getBoundingClientRect();
  slide.remove();
  return [size.width, size.height * verticalSquash];
}
