import { typefaceToFont } from "app/import-export/importer/pptx/fonts";
import {
  type Box,
  partOf,
  pointsToBaseSize,
  shapeGeometry,
  unmirrored,
} from "app/import-export/importer/pptx/geometry";
import { textToHtml } from "app/import-export/importer/pptx/rich-text";
import {
  FLAGS,
  type RunProperties,
  runsOf,
  type Spacing,
  type TextBody,
} from "app/import-export/importer/pptx/text-body";
import type { ImportContext, ImportedBlock } from "app/import-export/importer/pptx/types";
import { firstOf } from "app/import-export/importer/pptx/xml";
import { isEqual } from "lib/equal";
import { roundTo } from "lib/geometry";
import { clamp } from "lib/number";
import { makeBlock } from "model/block/make";
import { blockStyle, expandTheme } from "model/theme/core";
import type { TextAlign, TextAttributes, TextBlock, TextStyleName, VerticalAlign } from "model/types";

/** The height of a line with single spacing, in em. */
const SINGLE_LINE = 1.2;

const ALIGNMENTS = new Map<string | undefined, TextAlign>([
  ["ctr", "center"],
  ["r", "right"],
  ["just", "justify"],
  ["dist", "justify"],
]);
const ANCHORS = new Map<string | undefined, VerticalAlign>([
  ["ctr", "center"],
  ["b", "bottom"],
]);
const TEXT_STYLES = new Map<string | undefined, TextStyleName>([
  ["ctrTitle", "headline-big"],
  ["title", "headline-medium"],
  ["subTitle", "headline-small"],
  ["ftr", "small-text"],
  ["dt", "small-text"],
]);

export const textAlignOf = ({ paragraphs }: TextBody): TextAlign => ALIGNMENTS.get(paragraphs[0]?.alignment) ?? "left";
export const verticalAlignOf = (anchor: string | undefined): VerticalAlign => ANCHORS.get(anchor) ?? "top";

/** In em of a text of this size. */
export function spacingInEm(spacing: Spacing, size: number): number {
  return clamp("lines" in spacing ? spacing.lines * SINGLE_LINE : spacing.points / size, 0, 10);
}

export function fontAttributes(run: RunProperties, { fonts }: Pick<ImportContext, "fonts">) {
  return {
    fontFamily: typefaceToFont(run.typeface ?? "", fonts),
    fontWeight: run.bold ? 700 : 400,
    fontStyle: run.italic ? "italic" : "normal",
    textTransform: run.caps ? "uppercase" : "none",
    textDecoration: run.underline ? "underline" : "none",
  } satisfies TextAttributes;
}

/** The size is the smallest: no line can be lower than one of the block's own size. */
function sharedLook(text: TextBody): RunProperties & { readonly size: number } {
  const runs = runsOf(text).map(({ properties }) => properties);
  return {
    ...Object.fromEntries(FLAGS.map((name) => [name, runs.every((run) => run[name])])),
    size: runs.reduce((least, { size }) => Math.min(least, size), Infinity),
    color: (runs.find(({ link }) => !link) ?? runs[0])?.color,
    typeface: runs[0]?.typeface,
  };
}

/** Of a text block, or of a shape with text. */
export function textAttributes(text: TextBody, context: ImportContext): TextAttributes & Pick<TextBlock, "body"> {
  const look = sharedLook(text);
  const firstSize = runsOf(text)[0]?.properties.size ?? look.size;
  function spacing(key: "lineSpacing" | "spaceBefore" | "spaceAfter"): number | undefined {
    const found = firstOf(text.paragraphs, (paragraph) => paragraph[key]);
    return found && spacingInEm(found, firstSize);
  }
  const gap = (spacing("spaceBefore") ?? 0) + (spacing("spaceAfter") ?? 0);
  return {
    ...fontAttributes(look, context),
    fontSize: roundTo(pointsToBaseSize(look.size * text.fontScale, context.slideSize), 4),
    textColor: look.color,
    lineHeight: roundTo((spacing("lineSpacing") || 1) * (1 - text.lineReduction), 3),
    paragraphSpacing: roundTo((gap * firstSize) / look.size, 3),
    textAlign: textAlignOf(text),
    verticalAlign: verticalAlignOf(text.anchor),
    body: textToHtml(text, context, look),
  };
}

/**
 * Without what its text style says anyway, so that a change of the style reaches it. In a box of its own the size only
 * happens to be the style's: it would change, and those of the texts around it stay.
 */
function fitBlockToStyle(block: TextBlock, { style, placeholder }: ImportContext): TextBlock {
  const styled = new Map(Object.entries(blockStyle(expandTheme(style), block)));
  if (!placeholder) styled.delete("fontSize");
  return Object.fromEntries(
    Object.entries(block).filter(([key, value]) => !isEqual(styled.get(key), value)),
  ) as TextBlock;
}

export function typefacesOf(text: TextBody): readonly string[] {
  return [...new Set(runsOf(text).flatMap(({ properties }) => properties.typeface ?? []))];
}

/** Its frame is the room that the text has in the box, not yet the room that it takes. */
export function textToBlocks(text: TextBody | undefined, box: Box, context: ImportContext): readonly ImportedBlock[] {
  if (!text) return [];
  const [left, top, right, bottom] = text.insets;
  const room = partOf(unmirrored(box), [left, top, box.size[0] - right, box.size[1] - bottom]);
  const block = makeBlock(context.newId(), {
    type: "text",
    textStyle: TEXT_STYLES.get(context.placeholder?.type) ?? "paragraph",
    ...textAttributes(text, context),
    ...shapeGeometry(room, context.slideSize),
  });
  return [{ block: fitBlockToStyle(block, context), unwrapped: !text.wraps, typefaces: typefacesOf(text) }];
}
