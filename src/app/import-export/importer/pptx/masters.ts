// What slides take over from their layouts and masters.
import { readColor, type ThemeColors, themeColors } from "app/import-export/importer/pptx/colors";
import { typefaceToFont } from "app/import-export/importer/pptx/fonts";
import { pointsToBaseSize } from "app/import-export/importer/pptx/geometry";
import { readOptionalPart, relatedPath } from "app/import-export/importer/pptx/package";
import { type Fill, parseFill } from "app/import-export/importer/pptx/paint";
import { fontAttributes, spacingInEm } from "app/import-export/importer/pptx/text";
import { parseParagraphProperties, parseRunProperties } from "app/import-export/importer/pptx/text-body";
import type { Placeholder, Source } from "app/import-export/importer/pptx/types";
import { attribute, child, children, firstOf, integer } from "app/import-export/importer/pptx/xml";
import { t } from "app/import-export/importer/texts";
import { BLACK, WHITE } from "lib/color";
import { roundTo } from "lib/geometry";
import type { StyleEntity, TextStyle } from "model/types";

/**
 * The path stays with the root because the part's relationships are found by it.
 */
export interface Part {
  readonly path: string;
  readonly root: Element;
}

/**
 * What readMaster gathers for all slides of a master. The style is derived from the other fields,
 * so it is made last.
 */
export interface Master {
  /** A file may lack it, as it may its theme. */
  readonly part?: Part;
  readonly theme?: Element;
  /**
   * The theme's colours as the master's colour map names them, so that "bg1" and "tx1" can be
   * looked up directly.
   */
  readonly colors: ThemeColors;
  /** The theme's, for headings and for the rest. */
  readonly typefaces: { readonly major?: string; readonly minor?: string };
  readonly style: StyleEntity;
}

/**
 * "subTitle" is missing on purpose of the lookup: it has the role of a body, though placeholderOf
 * gives it the title's text style.
 */
const TITLE_TYPES = ["title", "ctrTitle"];
/** They are no kinds of body, and a master has a place of its own for each. */
const MARGIN_TYPES = ["dt", "ftr", "hdr", "sldNum"];
/**
 * In em. Larger spacing is cut to this.
 */
const MAX_LINE_HEIGHT = 2;

/**
 * A missing path and a missing part both give undefined, which the functions below accept.
 */
export function readPart({ pptx }: Pick<Source, "pptx">, path: string | undefined): Part | undefined {
  const root = readOptionalPart(pptx, path);
  return root && path !== undefined ? { path, root } : undefined;
}

/**
 * Only direct children of the shape tree: a group is one element, and placeholders inside it are
 * not found.
 */
export function elementsOf(part: Part | undefined): readonly Element[] {
  return children(child(part?.root, "cSld", "spTree"));
}

/**
 * The first child holds the non-visual properties, under another name for each kind of element, so
 * it is taken by position.
 */
const markOf = (element: Element) => child(children(element)[0], "nvPr", "ph");

/** Nothing for an element that is no placeholder. */
export function placeholderType(element: Element): string | undefined {
  const mark = markOf(element);
  // A mark without a type and one of the type "obj" both count as "body", so the two match each
  // other.
  return mark && (attribute(mark, "type") ?? "body").replace(/^obj$/, "body");
}

/**
 * Date, footer, header and slide number keep their own type as role. Of the others, "ctrTitle"
 * becomes "title", and "subTitle" or "pic" becomes "body".
 */
function roleOf(element: Element): string | undefined {
  const type = placeholderType(element);
  if (type === undefined || MARGIN_TYPES.includes(type)) return type;
  return TITLE_TYPES.includes(type) ? "title" : "body";
}

/** In the layout the one with its index, else of its type; in the master the one with its role. */
export function placeholderOf(
  element: Element,
  layout: Part | undefined,
  master: Part | undefined,
): Placeholder | undefined {
  const type = placeholderType(element);
  if (type === undefined) return undefined;
  // Compares roles, not types, so a "ctrTitle" on a slide finds a "title" in the master.
  const alike = (part: Part | undefined) => elementsOf(part).filter((other) => roleOf(other) === roleOf(element));
  // May be undefined, and then matches the first candidate that has no index either, as is usual
  // for titles.
  const index = attribute(markOf(element), "idx");
  const candidates = alike(layout);
  // A body with index 3, in a layout whose bodies have 1 and 2, takes the first of its type; if no
  // type fits, the first of its role.
  const inLayout =
    candidates.find((other) => attribute(markOf(other), "idx") === index) ??
    candidates.find((other) => placeholderType(other) === type) ??
    candidates[0];
  // Other types, such as "pic" or "ftr", get no list style from the master.
  const styleName = [...TITLE_TYPES, "subTitle"].includes(type) ? "titleStyle" : type === "body" && "bodyStyle";
  // The layout's element must come before the master's: boxOf takes the first that has a
  // transform.
  return {
    type,
    elements: [inLayout, alike(master)[0]].filter((other) => other !== undefined),
    listStyle: styleName ? child(master?.root, "txStyles", styleName) : undefined,
  };
}

/** The size that the master's first layout with such a placeholder gives it. */
function placeholderSize(layouts: readonly Part[], type: string): number | undefined {
  const elements = layouts.flatMap(elementsOf).filter((element) => placeholderType(element) === type);
  return firstOf(elements, (element) => integer(child(element, "txBody", "lstStyle", "lvl1pPr", "defRPr"), "sz"));
}

/**
 * Works without a master part or theme too: each value then falls back to a usual one.
 */
function masterStyle(master: Omit<Master, "style">, layouts: readonly Part[], source: Source): StyleEntity {
  const { part, theme, colors, typefaces } = master;
  const textColor = colors.get("tx1") ?? BLACK;
  // Reads the first level of a text style once and returns a function that makes styles of several
  // sizes from it.
  function firstLevel(name: string, usual: { readonly size: number; readonly typeface?: string }) {
    const level = child(part?.root, "txStyles", name, "lvl1pPr");
    const run = parseRunProperties(child(level, "defRPr"), master);
    const { lineSpacing } = parseParagraphProperties(level);
    // A size of 0 also gives way to the usual one.
    const size = run.size || usual.size;
    // Sizes are hundredths of a point. With a title of 4800, a share of 2 gives 9600, but if a
    // layout sets 6000 for "ctrTitle", that counts. An undefined `ownSize` brings the share back
    // in, so placeholderSize may find nothing. The line height is always reckoned from the level's
    // own size, not from the scaled one.
    return (share: number, ownSize = share * size): TextStyle => ({
      ...fontAttributes({ ...run, typeface: run.typeface ?? usual.typeface }, source),
      color: run.color ?? textColor,
      fontSize: roundTo(pointsToBaseSize(ownSize, source.slideSize), 4),
      lineHeight: lineSpacing && roundTo(Math.min(spacingInEm(lineSpacing, size), MAX_LINE_HEIGHT), 3),
    });
  }
  const title = firstLevel("titleStyle", { size: 4400, typeface: typefaces.major });
  const body = firstLevel("bodyStyle", { size: 1800, typeface: typefaces.minor });
  // Without a colour of their own, bullets follow the text through "currentColor".
  const marker = child(part?.root, "txStyles", "bodyStyle", "lvl1pPr", "buClr");
  return {
    id: source.newId(),
    kind: "style",
    name: attribute(theme, "name") || t("importer/style-name"),
    textColor,
    backgroundColor: colors.get("bg1") ?? WHITE,
    primaryColor: colors.get("accent1"),
    fontFamily: typefaceToFont(typefaces.major ?? "", source.fonts),
    link: { color: colors.get("hlink") },
    bullet: { color: readColor(marker, colors) ?? "currentColor" },
    styles: {
      "headline-big": title(2, placeholderSize(layouts, "ctrTitle")),
      "headline-medium": title(1),
      "headline-small": title(0.667, placeholderSize(layouts, "subTitle")),
      paragraph: body(1),
      "small-text": body(0.8),
    },
  };
}

export function readMaster(path: string | undefined, layouts: readonly Part[], source: Source): Master {
  const part = readPart(source, path);
  // The theme is found through the master's relationships, so a file with several masters can have
  // a theme for each.
  const theme = readOptionalPart(source.pptx, relatedPath(source.pptx, path, "theme"));
  const typeface = (name: string) => attribute(child(theme, "themeElements", "fontScheme", name, "latin"), "typeface");
  // Still without the style, for which masterStyle needs these fields.
  const master = {
    part,
    theme,
    colors: themeColors(theme, child(part?.root, "clrMap")),
    typefaces: { major: typeface("majorFont"), minor: typeface("minorFont") },
  };
  return { ...master, style: masterStyle(master, layouts, source) };
}

/** A fill, or the properties that hold a picture, with the part whose relationships lead to it. */
type Background = { readonly fill?: Fill; readonly picture?: { readonly properties: Element; readonly path: string } };

/** Of the slide, its layout and its master the first that has one. */
export function slideBackground(parts: readonly (Part | undefined)[], colors: ThemeColors): Background {
  const found = firstOf(parts, (part): Background | undefined => {
    const [properties, reference] = ["bgPr", "bgRef"].map((name) => child(part?.root, "cSld", "bg", name));
    // Has to come before the fills: a picture is returned as it stands, with the path needed to
    // find its image.
    if (part && properties && child(properties, "blipFill")) return { picture: { properties, path: part.path } };
    const color = readColor(reference, colors);
    // The colour inside a reference to a theme background wins; otherwise the slide's own fill
    // properties are read.
    const fill = color ? { color } : parseFill(properties, colors);
    // A plain colour with an alpha of 0 counts as no background, and the next part gets its turn.
    // A gradient counts whatever its colour.
    return fill?.gradient || fill?.color.a ? { fill } : undefined;
  });
  return found ?? {};
}
