/*
 * Turns plain words into the rich-text HTML of a block. The inline helpers wrap words in a tag and
 * return a string, so they can be nested or stand inside a longer text. `richText` comes last: it
 * leaves their tags as they are and wraps each line.
 */
import type { Hex } from "backend/seed/compose/draft";
import { toCss } from "lib/color";
import type { RichTextHtml, SlideId } from "model/types";

const lists = [
  { marker: /^- /, open: "<ul>", close: "</ul>" },
  { marker: /^\d\. /, open: "<ol>", close: "</ol>" },
  { marker: /^\[x\] /, open: '<ul data-checked="true">', close: "</ul>" },
  { marker: /^\[ \] /, open: '<ul data-checked="false">', close: "</ul>" },
];

/** Each line is a paragraph, or an item of a list when it begins with "- ", "1. ", "[x] " or "[ ] ". */
export function richText(words: string): RichTextHtml {
  // Each line keeps the very entry of `lists` that it matched, so neighbours can be compared by
  // identity.
  const lines = words.split("\n").map((line) => ({ line, list: lists.find(({ marker }) => marker.test(line)) }));
  const parts = lines.map(({ line, list }, index) => {
    if (!list) return `<p>${line}</p>`;
    // Items "- a" and "- b" share one `<ul>`, whereas "[x] " before "[ ] " closes one list and
    // opens another.
    const open = lines[index - 1]?.list === list ? "" : list.open;
    const close = lines[index + 1]?.list === list ? "" : list.close;
    return `${open}<li><p>${line.replace(list.marker, "")}</p></li>${close}`;
  });
  return parts.join("") as RichTextHtml;
}

export const styled = (style: string, words: string) => `<span style="${style}">${words}</span>`;
export const bold = (words: string) => styled("font-weight: 700", words);
export const italic = (words: string) => styled("font-style: italic", words);
export const tinted = (color: Hex, words: string) => styled(`color: ${toCss(color)}`, words);
export const linked = (href: string, words: string) => `<a href="${href}">${words}</a>`;
export const toSlide = (slideId: SlideId, words: string) => linked(`#slide-${slideId}`, words);
