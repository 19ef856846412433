// Reads a text, with all that it inherits worked in.
import { readColor } from "app/import-export/importer/pptx/colors";
import type { Area } from "app/import-export/importer/pptx/geometry";
import type { ImportContext } from "app/import-export/importer/pptx/types";
import {
  attribute,
  child,
  children,
  find,
  firstOf,
  flag,
  fraction,
  integer,
  type MaybeElement,
} from "app/import-export/importer/pptx/xml";
import { over } from "lib/collections";
import { clamp } from "lib/number";
import type { Color } from "model/types";

/** Missing keys are inherited. */
export interface RunProperties {
  /** Hundredths of a point, as all sizes and spacings in points here. */
  readonly size?: number;
  readonly typeface?: string;
  readonly color?: Color;
  readonly caps?: boolean;
  readonly bold?: boolean;
  readonly italic?: boolean;
  readonly underline?: boolean;
  /** Left out, words that were taken back would count again. */
  readonly struck?: boolean;
  readonly spacing?: number;
  /** Id of a relationship. */
  readonly link?: string;
}

export interface Run {
  /** "\n" for a line break. */
  readonly text: string;
  /** What the run and its paragraph say themselves. */
  readonly own: RunProperties;
  readonly properties: RunProperties & { readonly size: number };
}

/** lines: 1 for single spacing. */
export type Spacing = { readonly lines: number } | { readonly points: number };

export interface ParagraphProperties {
  readonly list?: "p" | "ul" | "ol" | "checked" | "unchecked";
  readonly startAt?: number;
  /** "l", "ctr", "r", "just" */
  readonly alignment?: string;
  readonly lineSpacing?: Spacing;
  readonly spaceBefore?: Spacing;
  readonly spaceAfter?: Spacing;
}

export interface Paragraph extends ParagraphProperties {
  readonly level: number;
  readonly runs: readonly Run[];
}

export interface TextBody {
  /** "t", "ctr", "b" */
  readonly anchor?: string;
  readonly insets: Area;
  readonly wraps: boolean;
  /** By which the other program has shrunk the text to fit: of the letters, and of a line's spacing. */
  readonly fontScale: number;
  readonly lineReduction: number;
  readonly paragraphs: readonly Paragraph[];
}

type Palette = Pick<ImportContext, "colors" | "typefaces">;

const DEFAULT_SIZE = 1800;
export const FLAGS = ["bold", "italic", "underline", "caps"] as const;

function isSet(element: MaybeElement, name: string): boolean | undefined {
  const value = attribute(element, name);
  return value === undefined ? undefined : !["none", "noStrike", "false"].includes(value);
}

/** "+mj-lt" and "+mn-lt" stand for the theme's two. */
function typefaceOf(name: string | undefined, { typefaces }: Palette): string | undefined {
  if (name?.startsWith("+")) return name.startsWith("+mj") ? typefaces.major : typefaces.minor;
  return name || undefined;
}

export function parseRunProperties(element: MaybeElement, palette: Palette): RunProperties {
  const size = integer(element, "sz");
  return {
    size: size && clamp(size, 100, 400_000),
    typeface: typefaceOf(attribute(child(element, "latin"), "typeface"), palette),
    color: readColor(find(element, "solidFill"), palette.colors),
    caps: isSet(element, "cap"),
    bold: flag(element, "b"),
    italic: flag(element, "i"),
    underline: isSet(element, "u"),
    struck: isSet(element, "strike"),
    spacing: integer(element, "spc"),
    link: attribute(child(element, "hlinkClick"), "r:id"),
  };
}

function parseSpacing(element: MaybeElement): Spacing | undefined {
  const [lines, points] = [fraction(child(element, "spcPct"), "val"), integer(child(element, "spcPts"), "val")];
  if (lines !== undefined) return { lines };
  return points === undefined ? undefined : { points };
}

const LISTS = new Map<string, ParagraphProperties["list"]>([
  ["buNone", "p"],
  ["buAutoNum", "ol"],
  ["buChar", "ul"],
  ["buBlip", "ul"],
]);
/** Boxes, ticked or not, stand as bullets there. */
const BOXES = new Map<string | undefined, ParagraphProperties["list"]>([
  ["\u2611", "checked"],
  ["\u2610", "unchecked"],
]);

export function parseParagraphProperties(element: MaybeElement): ParagraphProperties {
  return {
    list: firstOf(children(element), (mark) => BOXES.get(attribute(mark, "char")) ?? LISTS.get(mark.localName)),
    startAt: integer(child(element, "buAutoNum"), "startAt"),
    alignment: attribute(element, "algn"),
    lineSpacing: parseSpacing(child(element, "lnSpc")),
    spaceBefore: parseSpacing(child(element, "spcBef")),
    spaceAfter: parseSpacing(child(element, "spcAft")),
  };
}

/** A list style, or what a shape's or table's style says of its text. */
type Layer = Element | { readonly run: RunProperties } | undefined;

function inherited(layers: readonly Layer[], level: number, palette: Palette) {
  let paragraph: ParagraphProperties = {};
  let run: Run["properties"] = {
    size: DEFAULT_SIZE,
    color: palette.colors.get("tx1"),
    typeface: palette.typefaces.minor,
  };
  for (const layer of layers.toReversed()) {
    if (layer && "run" in layer) run = over(run, layer.run);
    else if (layer) {
      const style = child(layer, `lvl${level + 1}pPr`);
      paragraph = over(paragraph, parseParagraphProperties(style));
      run = over(run, parseRunProperties(child(style, "defRPr"), palette));
    }
  }
  return { paragraph, run };
}

function parseParagraph(element: Element, layers: readonly Layer[], palette: Palette): Paragraph {
  const properties = child(element, "pPr");
  const level = clamp(integer(properties, "lvl") ?? 0, 0, 8);
  const base = inherited(layers, level, palette);
  const defaults = parseRunProperties(child(properties, "defRPr"), palette);
  // A run adds to the look that its paragraph asks for, and takes nothing away from it.
  const kept = Object.fromEntries(FLAGS.filter((name) => defaults[name]).map((name) => [name, true]));
  const runs = children(element).flatMap((run): Run[] => {
    const text = run.localName === "br" ? "\n" : run.localName === "r" && child(run, "t")?.textContent;
    const own = { ...over(defaults, parseRunProperties(child(run, "rPr"), palette)), ...kept };
    return text ? [{ text, own, properties: { ...over(base.run, own), size: own.size || base.run.size } }] : [];
  });
  return { ...over(base.paragraph, parseParagraphProperties(properties)), level, runs };
}

function fontReference(element: Element, { colors, typefaces }: Palette): RunProperties {
  const reference = child(element, "style", "fontRef");
  return {
    color: readColor(reference, colors),
    typeface: attribute(reference, "idx") === "major" ? typefaces.major : undefined,
  };
}

/** Of a shape or a cell; nothing when it has no words. `look`: what lies around it says of its text. */
export function parseTextBody(
  element: Element,
  context: ImportContext,
  look = fontReference(element, context),
): TextBody | undefined {
  const { placeholder, defaultText } = context;
  const bodies = [element, ...(placeholder?.elements ?? [])].map((holder) => child(holder, "txBody"));
  const [ownStyle, ...outerStyles] = bodies.map((body) => child(body, "lstStyle"));
  const layers = [ownStyle, { run: look }, ...outerStyles, placeholder?.listStyle ?? defaultText];
  const paragraphs = children(bodies[0], "p").map((paragraph) => parseParagraph(paragraph, layers, context));
  if (!paragraphs.some(({ runs }) => runs.some(({ text }) => text.trim()))) return undefined;
  const frames = bodies.flatMap((body) => child(body, "bodyPr") ?? []);
  const inset = (name: string, usual: number) =>
    firstOf(frames, (frame) => integer(frame, name)) ?? (frames.length > 0 ? usual : 0);
  const shrunk = child(bodies[0], "bodyPr", "normAutofit");
  return {
    anchor: firstOf(frames, (frame) => attribute(frame, "anchor")),
    insets: [inset("lIns", 91_440), inset("tIns", 45_720), inset("rIns", 91_440), inset("bIns", 45_720)],
    wraps: firstOf(frames, (frame) => attribute(frame, "wrap")) !== "none",
    fontScale: clamp(fraction(shrunk, "fontScale") ?? 1, 0.01, 1),
    lineReduction: clamp(fraction(shrunk, "lnSpcReduction") ?? 0, 0, 0.5),
    paragraphs,
  };
}

/** Those with something to see. */
export function runsOf({ paragraphs }: TextBody): readonly Run[] {
  return paragraphs.flatMap(({ runs }) => runs.filter(({ text }) => text.trim()));
}
