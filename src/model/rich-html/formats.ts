/*
 * Collects the formats that occur in a rich text, such as colours, sizes, lists and links.
 * htmlFormats has the HTML parsed and, for each opening tag, gathers what the tag itself means and
 * then what its style attribute sets. Both come as pairs of name and value and end in one set per
 * name. formatOfStyle turns a single style attribute into plain attributes through the same table.
 */
import { toRgb } from "lib/color/convert";
import { isEqual } from "lib/equal";
import { readInlineStyle, type TextProperty } from "model/rich-html/inline-style";
import type { RichTextHtml, TextAttributes } from "model/types";
import sanitizeHtml from "sanitize-html";

/** Attributes that a piece of text can have of its own. */
export type InlineAttribute = Exclude<
  keyof TextAttributes,
  "lineHeight" | "paragraphSpacing" | "textAlign" | "verticalAlign"
>;

/** All values that occur in a text; sizes in em of the block's size. */
export type HtmlFormats = {
  readonly [Attribute in InlineAttribute]?: ReadonlySet<NonNullable<TextAttributes[Attribute]>>;
} & {
  readonly list?: ReadonlySet<"ordered" | "bullet" | "unchecked">;
  readonly link?: ReadonlySet<string>;
};

type Format = readonly [name: keyof HtmlFormats, value: unknown];

/**
 * Units and fallbacks go here: "1.5em" becomes 1.5, a font list is cut to its first family without
 * quotes, and a weight that is no number is 700 for "bold", otherwise 400.
 */
const BY_PROPERTY: Readonly<Record<TextProperty, (value: string) => Format>> = {
  color: (value) => ["textColor", toRgb(value)],
  "font-family": (value) => ["fontFamily", value.split(",")[0]?.replaceAll('"', "")],
  "font-size": (value) => ["fontSize", Number.parseFloat(value)],
  "letter-spacing": (value) => ["letterSpacing", Number.parseFloat(value)],
  "font-style": (value) => ["fontStyle", value],
  "font-weight": (value) => ["fontWeight", Number(value) || (value === "bold" ? 700 : 400)],
  "text-transform": (value) => ["textTransform", value],
  "text-decoration": (value) => ["textDecoration", value],
};

function formatOfTag(tag: string, attributes: sanitizeHtml.Attributes): Format | undefined {
  if (tag === "ol") return ["list", "ordered"];
  // Either state of data-checked makes a checklist, so ticked items count as "unchecked" too.
  if (tag === "ul") return ["list", /^(?:true|false)$/.test(attributes["data-checked"] ?? "") ? "unchecked" : "bullet"];
  if (tag === "a") return ["link", attributes.href];
  if (tag === "b" || tag === "strong") return ["fontWeight", 700];
  return tag === "i" || tag === "em" ? ["fontStyle", "italic"] : undefined;
}

/** What a style attribute sets; the size in em of the text around it. */
export function formatOfStyle(style: string): TextAttributes {
  // When a property occurs twice, the later value wins.
  return Object.fromEntries(readInlineStyle(style).map(([property, value]) => BY_PROPERTY[property](value)));
}

export function htmlFormats(html: RichTextHtml | undefined): HtmlFormats {
  const formats: Record<string, Set<unknown>> = {};
  function add([name, value]: Format): void {
    const values = [...(formats[name] ?? [])];
    // A Set compares objects by identity, so equal colours from two tags would both stay without
    // isEqual. Undefined, as from a link without href, is left out.
    if (value !== undefined && !values.some((other) => isEqual(other, value)))
      formats[name] = new Set([...values, value]);
  }
  function onOpenTag(tag: string, attributes: sanitizeHtml.Attributes): void {
    const own = formatOfTag(tag, attributes);
    if (own) add(own);
    // Added beside the tag's own format, not in its place: a b tag with font-weight 400 yields
    // both 700 and 400.
    for (const [property, value] of readInlineStyle(attributes.style)) add(BY_PROPERTY[property](value));
  }
  // Run for its callback alone; the returned string is dropped.
  sanitizeHtml(html ?? "", { allowedTags: [], onOpenTag });
  return formats as HtmlFormats;
}
