// A text block's frame is as high as its lines. The editor finds that height in the page; here it comes from the font's file.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Draft } from "backend/seed/compose/draft";
import { create, type Font } from "fontkit";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { BASE_FONT_SIZE } from "model/slide-size";
import { expandTheme } from "model/theme/core";
import type { TextStyle, Theme } from "model/types";

type Type = Required<Omit<TextStyle, "color">>;

const { resolve } = createRequire(import.meta.url);
const fonts = new Map<string, Font>();

function fontOf({ fontFamily, fontWeight, fontStyle }: Type): Font {
  const name = fontFamily
    .replace(/^font-/, "")
    .toLowerCase()
    .replaceAll(" ", "-");
  const file = `@fontsource/${name}/files/${name}-latin-${fontWeight}-${fontStyle}.woff2`;
  const font = fonts.get(file) ?? (create(readFileSync(resolve(file))) as Font);
  fonts.set(file, font);
  return font;
}

/** In em. */
function widthOf(words: string, type: Type): number {
  const font = fontOf(type);
  const { advanceWidth } = font.layout(type.textTransform === "uppercase" ? words.toUpperCase() : words);
  return advanceWidth / font.unitsPerEm + words.length * type.letterSpacing;
}

function lineCount(paragraph: string, room: number, type: Type): number {
  let [count, line] = [1, ""];
  for (const word of paragraph.split(/(?<=[ -])/)) {
    if (line && widthOf((line + word).trimEnd(), type) > room) [count, line] = [count + 1, ""];
    // A word that is wider than the text goes on in the next line.
    if (!line) count += Math.floor(widthOf(word.trimEnd(), type) / room);
    line += word;
  }
  return count;
}

/** In px. */
export function textHeight(text: Draft<"text">, theme: Theme): number {
  const own = Object.fromEntries(Object.entries(text).filter(([, value]) => value !== undefined));
  const type: Type = { ...expandTheme(theme).styles[text.textStyle], ...own };
  const size = type.fontSize * BASE_FONT_SIZE;
  const room = ((text.frame.xEnd - text.frame.xStart) * REFERENCE_WIDTH) / size;
  const indent = 2 * widthOf("0", { ...type, letterSpacing: 0 });
  const paragraphs = [...(text.body ?? "").matchAll(/(<li>)?<p>(.*?)<\/p>/g)];
  const lines = paragraphs.reduce(
    (total, [, item, words = ""]) =>
      total + lineCount(words.replace(/<[^>]*>/g, ""), item ? room - indent : room, type),
    0,
  );
  return size * (lines * type.lineHeight + (paragraphs.length - 1) * type.paragraphSpacing);
}

const SHARE_ABOVE = { top: 0, center: 0.5, bottom: 1 };

/** Takes the frame as the room that the text has, and places its lines in it by `verticalAlign`. */
export function fitted(text: Draft<"text">, theme: Theme): Draft<"text"> {
  const { frame, verticalAlign = "top" } = text;
  const height = Math.ceil(textHeight(text, theme)) / REFERENCE_HEIGHT;
  const yStart = frame.yStart + (frame.yEnd - frame.yStart - height) * SHARE_ABOVE[verticalAlign];
  return { ...text, frame: { ...frame, yStart, yEnd: yStart + height } };
}
