// Fills, outlines and shadows.
import { readColor, type ThemeColors, TRANSPARENT } from "app/import-export/importer/pptx/colors";
import type { Guide } from "app/import-export/importer/pptx/formulas";
import { EMU_PER_POINT, emuToPixels } from "app/import-export/importer/pptx/geometry";
import type { Emu, ImportContext } from "app/import-export/importer/pptx/types";
import { attribute, child, children, firstOf, integer, type MaybeElement } from "app/import-export/importer/pptx/xml";
import { roundTo } from "lib/geometry";
import { clamp } from "lib/number";
import { shadows } from "model/presets";
import type { Color, Gradient, Shadow, ShapeBlock } from "model/types";

/** Of a gradient, the colour is the one it starts with. */
export interface Fill {
  readonly color: Color;
  readonly gradient?: Gradient;
}

export interface Line {
  readonly color: Color;
  readonly width: Emu;
  /** "triangle", "oval" */
  readonly headEnd?: string;
  readonly tailEnd?: string;
}

/** What the element lacks is its placeholder's, then its style's. */
export interface ShapeProperties {
  /** "roundRect" */
  readonly preset?: string;
  readonly adjustments: readonly Guide[];
  /** Its own outline, in place of a preset. */
  readonly freeForm?: Element;
  readonly fill: Fill;
  readonly line?: Line;
  readonly shadow?: Shadow;
}

const NO_FILL: Fill = { color: TRANSPARENT };

function readGradient(element: Element, colors: ThemeColors): Fill | undefined {
  const stops = children(child(element, "gsLst"), "gs")
    .toSorted((a, b) => (integer(a, "pos") ?? 0) - (integer(b, "pos") ?? 0))
    .flatMap((stop) => readColor(stop, colors) ?? []);
  const [start, stop] = [stops[0], stops.at(-1)];
  // The file counts from the right, we from the top.
  const angle = ((integer(child(element, "lin"), "ang") ?? 5_400_000) / 60_000 + 90) % 360;
  return start && stop && { color: start, gradient: { start, stop, angle } };
}

/** The one that a pattern seems to have from afar: "pct20" has a dot on every fifth place, most others a line on every third. */
function patternColor(element: Element, colors: ThemeColors): Color | undefined {
  const [ink, paper] = ["fgClr", "bgClr"].map((name) => readColor(child(element, name), colors));
  if (!ink || !paper) return ink;
  const share = Number(/^pct(\d+)$/.exec(attribute(element, "prst") ?? "")?.[1] ?? 33) / 100;
  const mixed = (channel: keyof Color) => ink[channel] * share + paper[channel] * (1 - share);
  return { r: Math.round(mixed("r")), g: Math.round(mixed("g")), b: Math.round(mixed("b")), a: mixed("a") };
}

const PLAIN_FILLS = new Map([
  ["solidFill", readColor],
  ["pattFill", patternColor],
]);

/** The properties of the group around the shape or group that has these. */
function groupProperties(properties: Element): MaybeElement {
  return child(properties.parentElement?.parentElement ?? undefined, "grpSpPr");
}

/** Of a shape, an outline, a cell or a background; nothing where the properties leave it open. */
export function parseFill(properties: MaybeElement, colors: ThemeColors): Fill | undefined {
  return firstOf(children(properties), (element) => {
    if (element.localName === "noFill") return NO_FILL;
    if (element.localName === "gradFill") return readGradient(element, colors);
    if (element.localName === "grpFill") return properties && parseFill(groupProperties(properties), colors);
    const color = PLAIN_FILLS.get(element.localName)?.(element, colors);
    return color && { color };
  });
}

/** A reference with the index 0 leads to nothing, whatever colour it holds. */
function styleColor(element: Element, reference: string, colors: ThemeColors): Color | undefined {
  const held = child(element, "style", reference);
  return attribute(held, "idx") === "0" ? undefined : readColor(held, colors);
}

function parseLine(element: Element, outline: MaybeElement, colors: ThemeColors): Line | undefined {
  const color = parseFill(outline, colors)?.color ?? styleColor(element, "lnRef", colors);
  if (!color || color.a === 0) return undefined;
  const end = (name: string) => child(outline, name) && (attribute(child(outline, name), "type") ?? "triangle");
  const width = outline ? (integer(outline, "w") ?? EMU_PER_POINT / 2) : EMU_PER_POINT;
  return { color, width, headEnd: end("headEnd"), tailEnd: end("tailEnd") };
}

function parseShadow(element: MaybeElement, { colors, slideSize }: ImportContext): Shadow | undefined {
  const color = readColor(element, colors);
  if (!color) return undefined;
  const blur = emuToPixels(integer(element, "blurRad") ?? 0, slideSize);
  const { small, medium, large } = shadows.box;
  const preset =
    blur < (small.blur + medium.blur) / 2 ? "small" : blur < (medium.blur + large.blur) / 2 ? "medium" : "large";
  return { enabled: true, preset, opacity: color.a };
}

export function parseShapeProperties(element: Element, context: ImportContext): ShapeProperties {
  const { colors, placeholder } = context;
  const layers = [element, ...(placeholder?.elements ?? [])].map((layer) => child(layer, "spPr"));
  const nearest = (name: string) => firstOf(layers, (layer) => child(layer, name));
  const geometry = firstOf(layers, (layer) => child(layer, "prstGeom") ?? child(layer, "custGeom"));
  return {
    preset: attribute(geometry, "prst"),
    adjustments: children(child(geometry, "avLst"), "gd").map((guide) => [
      attribute(guide, "name") ?? "",
      attribute(guide, "fmla") ?? "",
    ]),
    freeForm: geometry?.localName === "custGeom" ? geometry : undefined,
    fill: firstOf(layers, (layer) => parseFill(layer, colors)) ?? {
      color: styleColor(element, "fillRef", colors) ?? TRANSPARENT,
    },
    line: parseLine(element, nearest("ln"), colors),
    shadow: parseShadow(child(nearest("effectLst"), "outerShdw"), context),
  };
}

export function isInvisible({ fill, line }: ShapeProperties): boolean {
  return !line && !fill.gradient && fill.color.a === 0;
}

/** Px. A width of 0 means the thinnest line that can be drawn. */
export function lineWidth({ width }: Line, { slideSize }: ImportContext): number {
  return clamp(roundTo(emuToPixels(width, slideSize), 2), 1, 1000);
}

export function shapeAttributes(
  { fill, line, shadow }: ShapeProperties,
  context: ImportContext,
): Pick<ShapeBlock, "fillColor" | "fillGradient" | "border" | "borderWidth" | "borderColor" | "shadow"> {
  return {
    ...(fill.gradient ? { fillGradient: fill.gradient } : { fillColor: fill.color }),
    ...(line && { border: true, borderWidth: lineWidth(line, context), borderColor: line.color }),
    shadow,
  };
}
