import { toCss, toRgb } from "lib/color";
import { cssValue } from "lib/css";
import { readLink } from "model/links";
import { withoutFallbacks } from "model/theme/core";
import type { Attrs, MarkSpec, ParseRule } from "prosemirror-model";

/**
 * Needs a digit before the point: 1.5em and -0.1em match, .5em and 12px don't.
 */
const EM = /^-?\d+(?:\.\d+)?em$/;

/** A mark of one property; `read` gives its value for a declaration, or nothing to leave the text unmarked. */
function styleMark(
  property: string,
  read: (value: string) => string | number | undefined,
  { unit = "", tags = [], fallback }: { unit?: string; tags?: readonly string[]; fallback?: string | number } = {},
): MarkSpec {
  function getAttrs(declared: string): Attrs | false {
    const value = read(declared);
    // Compared with undefined, so that a value of 0 still makes a mark; false tells the parser
    // that the rule doesn't match.
    return value !== undefined && { [property]: value };
  }
  // Word processors wrap what is copied in a "b" whose style says that it isn't bold.
  const unlessDeclared = ({ style }: HTMLElement) => (style.getPropertyValue(property) ? false : null);
  // A matching tag rule gives no attributes, so the value comes from the default: a b element
  // without a declared weight becomes 700. Without a fallback the attribute is required.
  return {
    attrs: { [property]: fallback === undefined ? {} : { default: fallback } },
    parseDOM: [{ style: property, getAttrs }, ...tags.map((tag) => ({ tag, getAttrs: unlessDeclared }))],
    toDOM: ({ attrs }) => ["span", { style: `${property}:${attrs[property]}${unit}` }, 0],
  };
}

/** A link keeps colour and decoration itself, so these two are read from every element but links. */
function outsideLinks(property: string, read: (element: HTMLElement) => string | undefined): MarkSpec {
  // Priority 60 puts this before rules of the default 50, and as it doesn't consume the element,
  // the rules for paragraphs, spans and other marks still get to match it.
  const rule: ParseRule = {
    tag: "*:not(a, style, script, head, title, noscript, object)",
    priority: 60,
    consuming: false,
    getAttrs(element) {
      const value = read(element);
      return value !== undefined && { [property]: value };
    },
  };
  return { ...styleMark(property, () => undefined), parseDOM: [rule] };
}

function readColor({ style }: HTMLElement): string | undefined {
  return toCss(toRgb(style?.color));
}

/** Browsers add thickness, style and colour to the shorthand; only the lines count. */
function readDecoration({ style, localName }: HTMLElement): string | undefined {
  const declared =
    style?.textDecorationLine || style?.textDecoration || { u: "underline", s: "line-through" }[localName];
  // Gives a fixed order, so equal decorations make equal marks: "line-through underline" and
  // "underline line-through solid red" both become "underline line-through". A declared "none"
  // gives undefined.
  const lines = ["underline", "line-through"].filter((line) => declared?.includes(line));
  return lines.join(" ") || undefined;
}

function readEm(property: "font-size" | "letter-spacing", value: string): number | undefined {
  return EM.test(value) ? Number.parseFloat(cssValue(property, value) ?? "") : undefined;
}

function readWeight(value: string): number | undefined {
  // Words such as "bolder" become NaN, which fails both comparisons below and so gives no mark.
  const weight = { normal: 400, bold: 700 }[value] ?? Number.parseInt(value, 10);
  return weight >= 1 && weight <= 1000 ? weight : undefined;
}

/**
 * Not inclusive, so what is typed right behind a link stays outside it. A null decoration or an
 * empty colour means that the link declares none.
 */
const link: MarkSpec = {
  attrs: { href: {}, "text-decoration": { default: null }, color: { default: "" } },
  inclusive: false,
  parseDOM: [
    {
      tag: "a[href]",
      getAttrs(element) {
        const href = readLink(element.getAttribute("href") ?? undefined)?.href;
        // readDecoration gives nothing for "none", yet a link without its underline has to stay
        // so; the second reading keeps that value.
        const decoration = readDecoration(element) ?? cssValue("text-decoration", element.style.textDecoration);
        return href ? { href, "text-decoration": decoration ?? null, color: readColor(element) ?? "" } : false;
      },
    },
  ],
  toDOM({ attrs }) {
    const style = ["text-decoration", "color"].map((name) => (attrs[name] ? `${name}:${attrs[name]};` : "")).join("");
    const fixed = { target: "_blank", rel: "noopener noreferrer", ondragstart: "event.preventDefault();" };
    // An empty style string spreads to nothing, so a plain link gets no style attribute.
    return ["a", { href: attrs.href, ...fixed, ...(style && { style }) }, 0];
  },
};

/**
 * Serves as attribute name in both the mark and the HTML; groups in HTML written under another
 * name would no longer be recognised.
 */
const GROUP = "data-ostrel-inline-group";

const inlineGroup: MarkSpec = {
  attrs: { [GROUP]: {} },
  parseDOM: [{ tag: `span[${GROUP}]`, getAttrs: (element) => ({ [GROUP]: element.getAttribute(GROUP) }) }],
  toDOM: ({ attrs }) => ["span", { [GROUP]: attrs[GROUP] }, 0],
};

/** Of the shorthand only slant and weight are written. */
const font: MarkSpec = {
  ...styleMark("font", (value) => value || undefined),
  // The browser takes the shorthand apart on a detached element: "italic bold 12px Arial" gives
  // slant italic and weight 700. One that it can't parse leaves the style empty, which gives
  // normal and 400.
  toDOM({ attrs }) {
    const { style } = document.createElement("span");
    style.font = attrs.font;
    const slant = cssValue("font-style", style.fontStyle) ?? "normal";
    return ["span", { style: `font-style:${slant};font-weight:${readWeight(style.fontWeight) ?? 400}` }, 0];
  },
};

/** The first is the outermost element. */
export const marks = {
  "inline-group": inlineGroup,
  link,
  color: outsideLinks("color", readColor),
  "font-family": styleMark(
    "font-family",
    (value) => withoutFallbacks(cssValue("font-family", value) ?? "") || undefined,
  ),
  "font-size": styleMark("font-size", (value) => readEm("font-size", value) || undefined, { unit: "em" }),
  "letter-spacing": styleMark("letter-spacing", (value) => readEm("letter-spacing", value), { unit: "em" }),
  "font-style": styleMark("font-style", (value) => cssValue("font-style", value), {
    tags: ["em", "i"],
    fallback: "italic",
  }),
  "font-weight": styleMark("font-weight", readWeight, { tags: ["strong", "b"], fallback: 700 }),
  "text-transform": styleMark("text-transform", (value) => cssValue("text-transform", value)),
  "text-decoration": outsideLinks("text-decoration", readDecoration),
  font,
} satisfies Record<string, MarkSpec>;
