// A small template, and texts that are measured by counting their letters.
import { rectWidth } from "lib/geometry";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { Block, ImageBlock, RichTextHtml, TemplateAnnotation, TextBlock, TextStyleName } from "model/types";
import { fontSizeOf, isText, wordsOf } from "slide-design/blocks";
import type { PipelineOptions } from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

/**
 * In pixels; the sample picture below ends at 1000 + 920 = 1920.
 */
type Place = readonly [left: number, top: number, width: number, height: number];

export function text(
  id: string,
  textStyle: TextStyleName,
  place: Place,
  words = id,
  own?: Partial<TextBlock>,
): TextBlock {
  // Words that begin with a tag are taken as finished HTML, which lets a test pass a list; others
  // become one paragraph.
  const body = (words.startsWith("<") ? words : `<p>${words}</p>`) as RichTextHtml;
  // `own` is spread last and so can replace any field, even the frame.
  return { id, kind: "block", type: "text", textStyle, body, frame: pixelFrame(...place), ...own };
}

export function photo(id: string, place: Place): ImageBlock {
  return { id, kind: "block", type: "image", url: `https://example.com/${id}.jpg`, frame: pixelFrame(...place) };
}

export function slide(id: string, children: readonly Block[], own?: Partial<FlatSlide>): FlatSlide {
  return { id, kind: "slide", index: 0, theme: defaultTheme, children, ...own };
}

/**
 * The narrower heading of 780 ends at 120 + 780 = 900, clear of the picture that starts at 1000.
 */
const heading = (id: string, width = 1680) => text(id, "headline-medium", [120, 110, width, 100], "Sample heading");
/**
 * The left edges are 120, 700 and 1280, which leaves gaps of 60; the last column ends at 1800,
 * just where the wide heading does.
 */
const columns = ["a", "b", "c"].map((id, index) =>
  text(id, "headline-small", [120 + 580 * index, 500, 520, 80], "Sample"),
);

export const targetSlides = [
  slide("plain", [
    heading("plain-heading"),
    text("plain-text", "paragraph", [120, 330, 1440, 110], "Sample text"),
    text("foot", "small-text", [120, 1000, 800, 40], "Sample footer"),
  ]),
  slide("pictured", [
    photo("sample", [1000, 0, 920, 1080]),
    heading("pictured-heading", 780),
    text("pictured-text", "paragraph", [120, 330, 780, 110], "Sample text", { textAlign: "center" }),
  ]),
  slide("columns", [heading("columns-heading"), ...columns]),
];

/**
 * Keyed by slide id. The pictured slide has no entry and gets an empty annotation below, while
 * each column is an item of a single block.
 */
const roles: Readonly<Record<string, TemplateAnnotation>> = {
  plain: { footer: new Set(["foot"]) },
  columns: { groups: new Set([new Set(columns.map(({ id }) => new Set([id])))]) },
};

export const annotations = {
  slides: Object.fromEntries(targetSlides.map(({ id }) => [id, new Set([roles[id] ?? {}])])),
};

export const options: PipelineOptions = {
  resizeTextBlockFn(block, attributes) {
    const restyled = { ...block, ...attributes };
    if (!isText(restyled)) return restyled;
    // Ten letters at a font size of 1 take 10 * 40 * 0.5 / 1920, about 0.104 of the width. A frame
    // 0.05 wide then needs 3 lines, which are 3 * 40 * 1.2 / 1080, about 0.133 high.
    const size = 40 * fontSizeOf(restyled, defaultTheme);
    const length = (wordsOf(restyled).length * size * 0.5) / 1920;
    const { frame, autoResize } = restyled;
    // A text that resizes itself stays on one line and moves its right edge instead.
    const lines = autoResize ? 1 : Math.ceil(length / rectWidth(frame));
    const xEnd = autoResize ? frame.xStart + length : frame.xEnd;
    return { ...restyled, frame: { ...frame, xEnd, yEnd: frame.yStart + (lines * size * 1.2) / 1080 } };
  },
  reflowTextFn: (changed) => changed,
  pictureFn: async () => ({ imageRatio: 2, focalPoint: { x: 20, y: 50 } }),
  pause: async () => {},
};
