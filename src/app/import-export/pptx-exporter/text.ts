/*
 * Writes rich text as DrawingML paragraphs, for text blocks and for the text of shapes, tables and
 * notes. HTML is read into paragraphs of runs, and a `TextLook` carries what holds for the whole
 * text down to `characterProperties`, where a run's own format has been laid over it. Sizes travel
 * as multiples of the base size and become points through `fontPoints`. `exportText` adds the text
 * box around this, after `frameInFile` has widened its frame where the weight in the file differs
 * from the block's.
 */
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import {
  clickAction,
  colorValue,
  EMU_PER_POINT,
  effects,
  identity,
  NO_FILL,
  pixelsToPoints,
  presetGeometry,
  shadowEffect,
  solidFill,
  transform,
} from "app/import-export/pptx-exporter/drawing";
import {
  type ListPlace,
  type Paragraph,
  type RunFormat,
  readParagraphs,
} from "app/import-export/pptx-exporter/paragraphs";
import { type Content, el, escapeXml, val, wrap } from "app/import-export/pptx-exporter/xml";
import { over } from "lib/collections";
import { clamp } from "lib/number";
import { BASE_FONT_SIZE } from "model/slide-size";
import { blockStyle } from "model/theme/core";
import type {
  Color,
  EdgeRect,
  ResolvedTheme,
  RichTextHtml,
  TextAttributes,
  TextBlock,
  VerticalAlign,
} from "model/types";

/** What holds for a whole text. */
export interface TextLook extends TextAttributes {
  readonly opacity?: number;
  /** Absent: that of their text. */
  readonly linkColor?: Color;
  /** Of the markers of lists; absent: that of their text. */
  readonly markerColor?: Color;
}

/** What a theme gives to links and markers. */
export const accentsOf = ({ link, bullet }: ResolvedTheme): Pick<TextLook, "linkColor" | "markerColor"> => ({
  linkColor: link.color,
  markerColor: bullet.color === "currentColor" ? undefined : bullet.color,
});

const BULLET_INDENT = 15 * EMU_PER_POINT;
/**
 * The format counts levels from 0 to 8.
 */
const DEEPEST_LEVEL = 9;
/**
 * Taken in turn by level, starting over after the third.
 */
const NUMBERINGS = ["arabicPeriod", "alphaLcPeriod", "romanLcPeriod"];
const MARKERS = { bullet: "\u2022", checked: "\u2611", unchecked: "\u2610" };
const ALIGNMENTS = { left: "l", center: "ctr", right: "r", justify: "just" };

export const anchorOf = (align: VerticalAlign = "top") => ({ top: "t", center: "ctr", bottom: "b" })[align];

/** Of a size in base sizes. */
export const fontPoints = (size = 1) => clamp(pixelsToPoints(size * BASE_FONT_SIZE), 1, 4000);

/** A file knows no other weights than 400 and 700. */
const isBold = (weight: number) => weight > 400;

/** Without it a link takes the colour of the file's theme, whatever its run says. */
const KEEPS_ITS_COLOR = wrap(
  "a:extLst",
  el(
    "a:ext",
    { uri: "{A12FA001-AC4F-418D-AE19-62706E023703}" },
    el("ahyp:hlinkClr", { "xmlns:ahyp": "http://schemas.microsoft.com/office/drawing/2018/hyperlinkcolor", val: "tx" }),
  ),
);

/** `name`: runs, ends of paragraphs and labels of charts have the same properties under different names. */
export function characterProperties(name: string, look: TextLook, context: ExportContext, link?: Content): string {
  const points = fontPoints(look.fontSize);
  const isUnderlined = look.textDecoration === "underline";
  const typeface = context.typeface(look.fontFamily ?? context.theme.fontFamily);
  // Sizes and letter spacing are in hundredths of a point: 12 points are 1200, and a spacing of
  // 0.05 at 20 points is 1 point, so 100. A link states "none" outright, since programs underline
  // links by default. Fill, fonts and link stand in the order the schema asks for.
  return el(
    name,
    {
      sz: points * 100,
      b: look.fontWeight === undefined ? undefined : isBold(look.fontWeight),
      i: look.fontStyle === "italic" || undefined,
      u: link ? (isUnderlined ? "sng" : "none") : isUnderlined ? "heavy" : undefined,
      strike: look.textDecoration === "line-through" ? "sngStrike" : undefined,
      cap: look.textTransform === "uppercase" ? "all" : undefined,
      spc: look.letterSpacing ? clamp(look.letterSpacing * points, -4000, 4000) * 100 : undefined,
    },
    solidFill(look.textColor ?? context.theme.textColor, look.opacity),
    ["a:latin", "a:ea", "a:cs"].map((script) => el(script, { typeface })),
    link,
  );
}

function runXml(text: string, { href, fontSize = 1, ...own }: RunFormat, look: TextLook, context: ExportContext) {
  const link = clickAction(href, context, KEEPS_ITS_COLOR);
  const { textDecoration = "underline" } = context.theme.link;
  // The accents of links lie between the look of the text and the run's own format, so a colour
  // set on the run itself still wins.
  const around = link ? over(look, { textColor: look.linkColor, textDecoration }) : look;
  // A run's size is relative to its text: 1.5 inside a text of size 2 gives 3.
  const runLook = over(around, { ...own, fontSize: fontSize * (look.fontSize ?? 1) });
  return wrap("a:r", characterProperties("a:rPr", runLook, context, link), wrap("a:t", escapeXml(text)));
}

function markerXml({ level, marker, start = 1 }: ListPlace, markerColor?: Color): Content {
  // Says outright that there is no marker, so none is inherited.
  if (!marker) return el("a:buNone");
  const color = markerColor && wrap("a:buClr", colorValue(markerColor));
  if (marker !== "number") return [color, el("a:buChar", { char: MARKERS[marker] })];
  // 1 is the default and is left out; 32,767 is the highest start the format takes.
  const startAt = start > 1 ? Math.min(start, 32_767) : undefined;
  // Level 4 gives (4 - 1) % 3 = 0 and is back at "arabicPeriod".
  return [color, el("a:buAutoNum", { type: NUMBERINGS[(level - 1) % NUMBERINGS.length], startAt })];
}

export function listProperties(list: ListPlace | undefined, markerColor?: Color) {
  if (!list) return { indents: {} };
  const level = Math.min(list.level, DEEPEST_LEVEL);
  // The negative indent hangs the marker to the left of the text: at level 2 the text starts at 30
  // points and its marker at 15. An item without a marker has no hang, so it lines up with the
  // text of its neighbours. `lvl` counts from 0.
  const indents = { marL: level * BULLET_INDENT, indent: list.marker ? -BULLET_INDENT : 0, lvl: level - 1 };
  return { indents, marker: markerXml(list, markerColor) };
}

/**
 * In hundredths of a point, like the font size; 1584 points is the format's limit.
 */
const spacing = (name: string, points: number) => wrap(name, val("a:spcPts", clamp(points, 0, 1584) * 100));

function paragraphProperties({ runs, list }: Paragraph, isFirst: boolean, look: TextLook): string {
  const points = fontPoints(look.fontSize);
  // Line spacing is written as a fixed number of points, so it must fit the largest run. At 10
  // points, a run of size 2 and a line height of 1.2 give 24 points. Starting from 1 keeps small
  // runs from pulling the lines together.
  const largest = runs.reduce((most, run) => Math.max(most, run === "line-break" ? 1 : (run.format.fontSize ?? 1)), 1);
  const { indents, marker } = listProperties(list, look.markerColor);
  return el(
    "a:pPr",
    { ...indents, algn: ALIGNMENTS[look.textAlign ?? "left"] },
    spacing("a:lnSpc", points * largest * (look.lineHeight ?? 1.2)),
    !isFirst && look.paragraphSpacing ? spacing("a:spcBef", points * look.paragraphSpacing) : undefined,
    marker,
  );
}

export function paragraphsXml(
  html: RichTextHtml | "" | null | undefined,
  look: TextLook,
  context: ExportContext,
): Content {
  // Breaks and the end of a paragraph carry the look too; without it, empty lines would take a
  // default height.
  return readParagraphs(html).map((paragraph, index) =>
    wrap(
      "a:p",
      paragraphProperties(paragraph, index === 0, look),
      paragraph.runs.map((run) =>
        run === "line-break"
          ? wrap("a:br", characterProperties("a:rPr", look, context))
          : runXml(run.text, run.format, look, context),
      ),
      characterProperties("a:endParaRPr", look, context),
    ),
  );
}

/**
 * The name differs by place: cells of a table need `a:txBody`, while shapes, text boxes and notes
 * use the default.
 */
export function textBody(bodyProperties: string, paragraphs: Content, name = "p:txBody"): string {
  return wrap(name, bodyProperties, el("a:lstStyle"), paragraphs);
}

/** Not all letters of a text grow alike with their weight. */
const SPARE_WIDTH = 1.01;

/** Wider where the letters are, so that no line loses its last word. */
async function frameInFile(block: TextBlock, look: TextLook, context: ExportContext): Promise<EdgeRect> {
  const { frame, autoResize, rotation } = block;
  const { fontFamily: family = context.theme.fontFamily, fontStyle, fontWeight = 400, textAlign } = look;
  const weightInFile = isBold(fontWeight) ? 700 : 400;
  // A box that sizes itself needs no room to spare, and a weight of 400 or 700 is the same in the
  // file.
  if (autoResize || fontWeight === weightInFile) return frame;
  const runs = readParagraphs(block.body).flatMap((paragraph) => paragraph.runs);
  // A line break counts as a space. The widths serve as a ratio, so it doesn't matter that the
  // text is measured as one long line.
  const words = runs.map((run) => (run === "line-break" ? " " : run.text)).join("");
  const font = { family, size: BASE_FONT_SIZE, style: fontStyle === "italic" ? "italic" : "normal" } as const;
  const widthIn = (weight: number) => context.textWidth(words, { ...font, weight });
  const [own, inFile] = [await widthIn(fontWeight), await widthIn(weightInFile)];
  // Text measured at 100 in its own weight and 110 in the file's grows a frame 0.4 wide by 0.4 *
  // (1.1 * 1.01 - 1) = 0.0444. If the file's weight is narrower nothing shrinks, and a width of 0,
  // as for empty text, gives 0 instead of a division by it.
  const growth = own && (frame.xEnd - frame.xStart) * Math.max((inFile / own) * SPARE_WIDTH - 1, 0);
  // A turned text keeps its centre, or it would leave its place.
  const before = rotation || textAlign === "center" ? 0.5 : Number(textAlign === "right");
  // `before` is the part of the growth that goes to the left: 0 for left-aligned text, 1 for
  // right-aligned. Centred text with a growth of 0.0444 gets 0.0222 on either side.
  return { ...frame, xStart: frame.xStart - before * growth, xEnd: frame.xEnd + (1 - before) * growth };
}

export async function exportText(block: TextBlock, context: ExportContext): Promise<string> {
  const { theme } = context;
  const accents = context.accentless.includes(block.id) ? {} : accentsOf(theme);
  // The block's own values lie on top, over the theme's style and accents.
  const look = over({ ...blockStyle(theme, block), ...accents }, block);
  const place = transform({ ...block, frame: await frameInFile(block, look, context) });
  // Zeros must be written, as the format's default insets would shift the text and narrow its
  // lines.
  const insets = { lIns: 0, tIns: 0, rIns: 0, bIns: 0 };
  // Text that sizes its own box doesn't wrap and lets the shape follow it; otherwise the width is
  // fixed and the text wraps within it without being shrunk.
  const body = el(
    "a:bodyPr",
    { wrap: block.autoResize ? "none" : "square", ...insets, anchor: anchorOf(block.verticalAlign) },
    el(block.autoResize ? "a:spAutoFit" : "a:noAutofit"),
  );
  return wrap(
    "p:sp",
    wrap("p:nvSpPr", identity("Text", context), el("p:cNvSpPr", { txBox: true }), el("p:nvPr")),
    wrap("p:spPr", place, presetGeometry("rect"), NO_FILL, effects(shadowEffect(block.shadow, "text"))),
    textBody(body, paragraphsXml(block.body, look, context)),
  );
}
