import { textLayout } from "app/slides/block/text";
import { px } from "lib/css";
import { minX, minY, REFERENCE_HEIGHT, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { fitFontScale } from "lib/text/fit/dom";
import { textMargins } from "model/block/outline";
import { sanitizeRichHtml } from "model/rich-html";
import { BASE_FONT_SIZE } from "model/slide-size";
import { textStyleToCss, themeClass, themeCss } from "model/theme/core";
import type { EdgeRect, ResolvedTheme, ShapeBlock, TextBlock } from "model/types";

/** The share of a shape's height that its text may take. */
const TEXT_AREA = 0.8;

export function element(
  tag: string,
  className: string,
  style: object,
  ...children: readonly (Node | string)[]
): HTMLElement {
  const node = Object.assign(document.createElement(tag), { className });
  Object.assign(node.style, style);
  node.append(...children);
  return node;
}

let sheet: HTMLElement | undefined;

/** They stay for the next time: whenever a sheet comes or goes, the browser works out the styles of the whole page again. */
function putRules(rules: string): void {
  sheet ??= element("style", "", {});
  if (sheet.textContent !== rules) sheet.textContent = rules;
  if (!sheet.isConnected) document.head.append(sheet);
}

/** Lays the content out on an unseen slide of 1920 px for as long as it is measured. */
export function offScreen<Result>(theme: ResolvedTheme, content: HTMLElement, measure: () => Result): Result {
  // A scope of its own: slides in the page may be drawn with another state of this theme.
  const scope = themeClass(theme.id, "measuring");
  putRules(themeCss(theme, scope));
  const unseen = { position: "fixed", top: 0, left: 0, visibility: "hidden", fontSize: px(BASE_FONT_SIZE) };
  const slide = element("div", `slide ${scope}`, unseen, content);
  document.body.append(slide);
  try {
    return measure();
  } finally {
    slide.remove();
  }
}

function textElement(block: TextBlock | ShapeBlock, theme: ResolvedTheme, style: object): HTMLElement {
  const { classes, whiteSpace, paragraphGap } = textLayout(block, theme);
  const content = element("div", "rich-text", {});
  content.innerHTML = sanitizeRichHtml(block.body ?? "");
  const text = element("div", classes.join(" "), { ...textStyleToCss(block), whiteSpace, ...style }, content);
  text.id = "offscreen-canvas";
  text.style.setProperty("--paragraph-spacing", paragraphGap ?? null);
  return text;
}

/** Room that a block's text takes, in px of the 1920 px slide; lays it out in the page. */
export function textSize(block: TextBlock, theme: ResolvedTheme): readonly [width: number, height: number] {
  const width = block.autoResize ? "max-content" : px(rectWidth(block.frame) * REFERENCE_WIDTH);
  const text = textElement(block, theme, { position: "absolute", width });
  const size = offScreen(theme, text, () => text.getBoundingClientRect());
  return [size.width, size.height * (textLayout(block, theme).verticalSquash ?? 1)];
}

/** The width that a text needs so that no word breaks within itself, as a share of the slide's. */
export function longestWord(block: TextBlock, theme: ResolvedTheme): number {
  const text = textElement(block, theme, { position: "absolute", width: "min-content" });
  return Math.ceil(offScreen(theme, text, () => text.getBoundingClientRect().width)) / REFERENCE_WIDTH;
}

/** Where the words of an unturned text lie on the slide, as level lines through their middle. */
export function wordLines(block: TextBlock, theme: ResolvedTheme): readonly EdgeRect[] {
  const [left, top] = [minX(block.frame), minY(block.frame)];
  const text = textElement(block, theme, { position: "absolute", width: px(rectWidth(block.frame) * REFERENCE_WIDTH) });
  const range = document.createRange();
  const boxes = offScreen(theme, text, () =>
    [...text.querySelectorAll("p")].flatMap((paragraph) => {
      range.selectNodeContents(paragraph);
      return [...range.getClientRects()];
    }),
  );
  return boxes.map((box) => {
    const y = top + (box.top + box.bottom) / 2 / REFERENCE_HEIGHT;
    return { xStart: left + box.left / REFERENCE_WIDTH, xEnd: left + box.right / REFERENCE_WIDTH, yStart: y, yEnd: y };
  });
}

function areaInShape(block: ShapeBlock, text: HTMLElement): HTMLElement {
  const [before, behind] = textMargins(block);
  const width = px(rectWidth(block.frame) * REFERENCE_WIDTH * (1 - before - behind));
  return element("div", "text-in-shape", { position: "static", width }, text);
}

/** Whether a shape's text stays within the shape's frame. */
export function holdsText(block: ShapeBlock, theme: ResolvedTheme): boolean {
  const text = textElement(block, theme, {});
  const height = rectHeight(block.frame) * REFERENCE_HEIGHT;
  return offScreen(
    theme,
    areaInShape(block, text),
    () => text.clientHeight <= height && text.scrollWidth <= text.clientWidth,
  );
}

/** The height that a shape needs for its text, as a share of the slide's. */
export function shapeTextHeight(block: ShapeBlock, theme: ResolvedTheme): number {
  const text = textElement(block, theme, {});
  return offScreen(theme, areaInShape(block, text), () => text.clientHeight) / TEXT_AREA / REFERENCE_HEIGHT;
}

/** Of its own letters. A word that is longer than that is broken. */
const LEAST_WORD_SCALE = 0.4;

/** Down to where the longest word finds room in a line. */
function wholeWordScale(text: HTMLElement): number {
  const room = text.clientWidth;
  text.style.width = "min-content";
  const scale = Math.floor((20 * room) / text.getBoundingClientRect().width) / 20;
  text.style.width = "";
  return scale < LEAST_WORD_SCALE ? 1 : Math.min(1, scale);
}

/** The font scale at which a shape's text fits into it; nothing where there is no text to measure. */
export function shapeTextScale(block: ShapeBlock, theme: ResolvedTheme): number | undefined {
  const height = rectHeight(block.frame) * REFERENCE_HEIGHT * TEXT_AREA;
  const text = textElement(block, theme, {});
  return offScreen(theme, areaInShape(block, text), () =>
    text.clientHeight > 0 ? Math.min(wholeWordScale(text), fitFontScale(text, { height })) : undefined,
  );
}
