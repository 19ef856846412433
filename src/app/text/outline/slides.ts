// From the lines of an outline to slides.
import type { OutlineLine } from "app/text/outline/core";
import { sanitizeRichHtml } from "model/rich-html";
import { pixelFrame } from "model/slide-size";
import { builtInTheme } from "model/theme/core";
import type { DocumentId, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";

/** The two built-in documents whose style a presentation can take. */
export const styleDocuments: readonly { readonly id: DocumentId; readonly theme: ResolvedTheme }[] = [
  { id: "6f0a1c52-7d3e-4b1a-9c55-0e8d2f4a7b01", theme: builtInTheme("dark") },
  { id: "6f0a1c52-7d3e-4b1a-9c55-0e8d2f4a7b02", theme: builtInTheme("ocean") },
];

const LETTERS_IN_A_LINE = 72;
const LETTERS_IN_A_HEADLINE = 36;
const LINES_ON_A_SLIDE = 9;

export interface Section {
  readonly headline: string;
  readonly points: readonly string[];
}

const linesTaken = (points: readonly string[]) =>
  points.reduce((lines, point) => lines + Math.ceil(point.length / LETTERS_IN_A_LINE), 0);

/** A headline's third line, and each after it, takes the room of one and a half. */
const linesUnder = (headline: string) =>
  LINES_ON_A_SLIDE - 1.5 * Math.max(0, Math.ceil(headline.length / LETTERS_IN_A_HEADLINE) - 2);

/** One for each slide. Points that don't fit go on under the same headline. */
export function sectionsOf(lines: readonly OutlineLine[]): readonly Section[] {
  const sections: { headline: string; points: string[] }[] = [];
  for (const { type, text } of lines) {
    const last = sections.at(-1);
    if (type === "headline") sections.push({ headline: text, points: [] });
    else if (last && (last.points.length === 0 || linesTaken([...last.points, text]) <= linesUnder(last.headline)))
      last.points.push(text);
    else sections.push({ headline: last?.headline ?? "", points: [text] });
  }
  return sections;
}

const paragraph = (text: string) => `<p>${text.replaceAll("&", "&amp;").replaceAll("<", "&lt;")}</p>`;

function text(
  html: string,
  top: number,
  height: number,
  attributes: Pick<TextBlock, "textStyle"> & Partial<TextBlock>,
) {
  const frame = pixelFrame(160, top, 1600, height);
  return { kind: "block", type: "text", body: sanitizeRichHtml(html), frame, ...attributes } as const;
}

function blocksOf({ headline, points }: Section) {
  if (points.length === 0)
    return [text(paragraph(headline), 470, 140, { textStyle: "headline-big", verticalAlign: "center" })];
  const list = `<ul>${points.map((point) => `<li>${paragraph(point)}</li>`).join("")}</ul>`;
  return [
    ...(headline ? [text(paragraph(headline), 120, 92, { textStyle: "headline-medium" })] : []),
    text(list, 270, 690, { textStyle: "paragraph", paragraphSpacing: 0.35 }),
  ];
}

/** Not measured yet. With ids that only tell them apart; a presentation gives them real ones. */
export function outlineSlides(lines: readonly OutlineLine[], theme: ResolvedTheme): readonly ResolvedSlide[] {
  return sectionsOf(lines).map((section, index) => ({
    id: `outline-${index}`,
    kind: "slide",
    index,
    theme,
    children: blocksOf(section).map((block, place) => ({ ...block, id: `outline-${index}-${place}` })),
  }));
}
