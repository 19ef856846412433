// Text from other programs keeps its paragraphs, lists, links and emphasis. Fonts, sizes and colours are the slide's.
import { tidyForeignMarkup } from "app/text/foreign-markup";
import { readLink } from "model/links";
import { sanitizeRichHtml } from "model/rich-html";
import type { RichTextHtml } from "model/types";

/**
 * What a stretch of text inherits from the elements around it. looksOf makes a new one for each
 * element that is walked into, so a sibling never sees another sibling's emphasis.
 */
interface Looks {
  readonly bold?: boolean;
  readonly italic?: boolean;
  readonly decoration?: string;
  readonly href?: string;
  readonly keepsBreaks?: boolean;
}

const UNSEEN = "script, style, template, noscript, svg, math, iframe, object, select, textarea, [hidden]";
const BLOCKS =
  "p, div, h1, h2, h3, h4, h5, h6, li, tr, pre, blockquote, section, article, header, footer, dt, dd, figcaption";

/**
 * Keyed by localName, which is in lower case for HTML elements; looksOf asks here once the inline
 * style names no line.
 */
const DECORATIONS: Readonly<Record<string, string>> = {
  u: "underline",
  s: "line-through",
  del: "line-through",
  strike: "line-through",
};

/**
 * Numeric references, "<" becoming "&#60;", need no table of names. Quotes are included because
 * marked also puts the result inside an attribute.
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

export function plainToRichText(text: string): RichTextHtml {
  // Blank lines at the start go but the first line's indentation stays, so "\n  a\r\nb\n" gives "
  // a" and "b". "\r\n" stands first in the pattern, or a Windows line end would count as two
  // breaks.
  const lines = text.replace(/^\s*\n|\s+$/g, "").split(/\r\n|[\r\n\v\u2028\u2029]/);
  return sanitizeRichHtml(lines.map((line) => `<p>${escaped(line) || "<br>"}</p>`).join(""));
}

/** A style wins over the element: some programs wrap everything into a "b" that isn't bold. */
function looksOf(element: HTMLElement, around: Looks): Looks {
  // A property that isn't set inline reads as an empty string, and then the tag or the
  // surroundings decide. With font-weight "normal" a "b" isn't bold, while 600 and more is.
  const { fontWeight, fontStyle, textDecoration, whiteSpace } = element.style;
  const byTag = DECORATIONS[element.localName];
  return {
    bold: fontWeight
      ? /^bold|^[6-9]00/.test(fontWeight)
      : around.bold || element.matches("b, strong, th, h1, h2, h3, h4, h5, h6"),
    italic: fontStyle ? fontStyle !== "normal" : around.italic || element.matches("i, em"),
    decoration: /underline|line-through/.exec(textDecoration)?.[0] ?? byTag ?? around.decoration,
    href: (element.localName === "a" && readLink(element.getAttribute("href") ?? "")?.href) || around.href,
    keepsBreaks: whiteSpace ? whiteSpace.startsWith("pre") : around.keepsBreaks || element.matches("pre"),
  };
}

function marked(text: string, { bold, italic, decoration, href }: Looks): string {
  // A link gets no decoration of its own; bold and italic together give
  // "font-weight:700;font-style:italic".
  const style = [
    bold && "font-weight:700",
    italic && "font-style:italic",
    decoration && !href && `text-decoration:${decoration}`,
  ]
    .filter(Boolean)
    .join(";");
  const span = style ? `<span style="${style}">${escaped(text)}</span>` : escaped(text);
  return href ? `<a href="${escaped(href)}">${span}</a>` : span;
}

/** An address by itself is linked, as where it is pasted within a text. */
export function pastedToRichText(text: string): RichTextHtml {
  const address = text.trim();
  const href = /^https?:\/\/\S+$/i.test(address) ? readLink(address)?.href : undefined;
  return href ? sanitizeRichHtml(`<p>${marked(address, { href })}</p>`) : plainToRichText(text);
}

/** Collects a run of text until something ends its paragraph. */
class Writer {
  html = "";
  private line = "";
  /**
   * True at the start of a paragraph too, so that a blank there is dropped like a second one in a
   * row.
   */
  private endsInBlank = true;

  write(text: string, looks: Looks): void {
    const lines = looks.keepsBreaks ? text.split(/\r?\n/) : [text.replace(/[ \t\r\n]+/g, " ")];
    for (const [index, line] of lines.entries()) {
      if (index > 0) this.breakLine();
      // Blanks collapse across elements as well: "a " followed by " b" in another run gives "a b".
      const shown = this.endsInBlank && !looks.keepsBreaks ? line.replace(/^ /, "") : line;
      if (!shown) continue;
      this.line += marked(shown, looks);
      this.endsInBlank = shown.endsWith(" ");
    }
  }

  breakLine(): void {
    // endParagraph skips an empty line, so a break needs content to count: "a", two breaks and "b"
    // give three paragraphs, the middle one blank.
    this.line ||= "<br>";
    this.endParagraph();
  }

  endParagraph(): void {
    if (this.line) this.html += `<p>${this.line.trimEnd() || "<br>"}</p>`;
    this.line = "";
    this.endsInBlank = true;
  }
}

function walk(node: Node, looks: Looks, writer: Writer): void {
  if (node.nodeType === Node.TEXT_NODE) writer.write(node.textContent ?? "", looks);
  else if (node.nodeName === "BR") writer.breakLine();
  else if (node instanceof HTMLElement && !node.matches(UNSEEN)) walkInto(node, looks, writer);
}

function walkInto(element: HTMLElement, looks: Looks, writer: Writer): void {
  const tag = element.matches("ul, ol, :is(ul, ol) > li") ? element.localName : undefined;
  const isBlock = tag !== undefined || element.matches(BLOCKS);
  // Words before this element must be closed off first, or they would end up inside its tag.
  if (isBlock) writer.endParagraph();
  if (tag) writer.html += `<${tag}>`;
  const inside = looksOf(element, looks);
  for (const child of element.childNodes) walk(child, inside, writer);
  // Has to come before the closing tag, so that the last words of an item stay in that item.
  if (isBlock) writer.endParagraph();
  if (tag) writer.html += `</${tag}>`;
}

/** Parses inertly: nothing in it runs or loads. */
export function htmlToRichText(html: string): RichTextHtml {
  const writer = new Writer();
  const { body } = new DOMParser().parseFromString(html, "text/html");
  tidyForeignMarkup(body);
  walk(body, {}, writer);
  // Loose text at the end has no block around it that would close its paragraph, and would be
  // lost.
  writer.endParagraph();
  return sanitizeRichHtml(writer.html.replace(/^(?:<p><br><\/p>)+|(?:<p><br><\/p>)+$/g, ""));
}
