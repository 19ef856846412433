import { memoLimit } from "lib/collections/memo";
import { readLink } from "model/links";
import { readInlineStyle } from "model/rich-html/inline-style";
import type { RichTextHtml } from "model/types";
import sanitizeHtml from "sanitize-html";

const LINK_ATTRIBUTES = {
  target: "_blank",
  rel: "noopener noreferrer nofollow",
  ondragstart: "event.preventDefault();",
};

/** Any other class could borrow a rule of the application and cover the page with it. */
const OWN_CLASS = /^(?:(?:[a-z]+-)?indent-[1-9]|mention)$/;

const ATTRIBUTE_GATES: Readonly<Record<string, (value: string) => string | undefined>> = {
  style: (style) =>
    readInlineStyle(style)
      .map(([property, value]) => `${property}:${value}`)
      .join(";"),
  href: (href) => readLink(href)?.href,
  class: (classes) =>
    classes
      .split(/\s+/)
      .filter((name) => OWN_CLASS.test(name))
      .join(" "),
  start: (start) => /^\d{1,6}$/.exec(start)?.[0],
  "data-checked": (checked) => /^(?:true|false)$/.exec(checked)?.[0],
};

function gateAttributes(tagName: string, given: sanitizeHtml.Attributes): sanitizeHtml.Tag {
  const attribs = { ...given, ...(tagName === "a" ? LINK_ATTRIBUTES : {}) } as sanitizeHtml.Attributes;
  for (const [name, gate] of Object.entries(ATTRIBUTE_GATES)) {
    const value = given[name] && gate(given[name]);
    if (value) attribs[name] = value;
    else delete attribs[name];
  }
  return { tagName, attribs };
}

/** In one text. Each takes the browser time, again and again; what is beyond keeps its words. */
const MOST_ELEMENTS = 10_000;

const OPTIONS: sanitizeHtml.IOptions = {
  allowedTags: ["p", "b", "i", "em", "s", "u", "strong", "a", "ol", "ul", "li", "br", "span"],
  allowedAttributes: {
    a: ["style", "href", ...Object.keys(LINK_ATTRIBUTES)],
    em: ["style"],
    u: ["style"],
    s: ["style"],
    span: ["class", "style", "data-ostrel-inline-group", "data-editor-id"],
    ul: ["data-checked"],
    ol: ["start", "style"],
    li: ["class"],
  },
  allowedSchemes: ["http", "https", "mailto", "tel"],
  allowProtocolRelative: false,
  // Deeper tags lose their meaning and keep their text: the browser's time grows with the square of the depth.
  nestingLimit: 50,
  parseStyleAttributes: false,
};

const sanitize = memoLimit((html: string) => {
  let elements = 0;
  const gate: sanitizeHtml.Transformer = (tagName, attributes) =>
    ++elements > MOST_ELEMENTS ? { tagName: "dropped", attribs: {} } : gateAttributes(tagName, attributes);
  return sanitizeHtml(html, { ...OPTIONS, transformTags: { "*": gate } }) as RichTextHtml;
}, 1000);

/** The gate for rich text: its elements and attributes only, links through `readLink`, styles through `cssValue`. */
export function sanitizeRichHtml(html: string): RichTextHtml;
export function sanitizeRichHtml(html: string | undefined): RichTextHtml | undefined;
export function sanitizeRichHtml(html: string | undefined): RichTextHtml | undefined {
  return html === undefined ? undefined : sanitize(html);
}

/** Absent, "", "<p></p>" or blanks only. */
export function isBlankHtml(html: string | undefined): boolean {
  return !html?.replace(/<\/?(?:p|br|span)\b[^<>]*>|&nbsp;/g, "").trim();
}
