import { docOf, linesOf } from "app/text/editor/lines";
import { schema } from "app/text/editor/schema";
import { sanitizeRichHtml } from "model/rich-html";
import type { RichTextHtml } from "model/types";
import { type DOMOutputSpec, type Mark, type Node, DOMParser as SchemaParser } from "prosemirror-model";

const ESCAPES: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", ">": "&gt;", '"': "&quot;" };
const escaped = (text: string, signs: RegExp) => text.replace(signs, (sign) => ESCAPES[sign] ?? sign);

/** Browsers give no line to a break that ends a paragraph: one more is written, and one fewer read. */
const LAST_BREAK = /<br \/>(?=(?:<\/(?:span|a|b|i|em|s|u|strong)>)*<\/p>)/g;

/**
 * Reads only the first two entries of an array spec. Where the content hole 0 comes second, as in
 * a spec without attributes, it counts as no attributes.
 */
function tags(spec: DOMOutputSpec | undefined): readonly [open: string, close: string] {
  const [tag, attributes] = spec as readonly [string, unknown];
  const written = Object.entries(attributes || {}).map(
    ([name, value]) => ` ${name}="${escaped(String(value), /[&<>"]/g)}"`,
  );
  return [`<${tag}${written.join("")}>`, `</${tag}>`];
}

const markTags = (mark: Mark) => tags(mark.type.spec.toDOM?.(mark, true));

function inlineHtml(paragraph: Node): string {
  let html = "";
  const open: Mark[] = [];
  // Closes from the first mark that differs, innermost first, then opens what is lacking. With A
  // and B open and A and C wanted, B is closed and C opened while A goes on over both runs.
  function openOnly(marks: readonly Mark[]): void {
    const differing = open.findIndex((mark, index) => !marks[index]?.eq(mark));
    for (const mark of differing < 0 ? [] : open.splice(differing).reverse()) html += markTags(mark)[1];
    for (const mark of marks.slice(open.length)) {
      html += markTags(mark)[0];
      open.push(mark);
    }
  }
  for (const node of paragraph.children) {
    openOnly(node.marks);
    html += node.isText ? escaped(node.textContent, /[&<>]/g) : "<br>";
  }
  // Added before the last tags close, so it stands inside them; LAST_BREAK therefore looks past
  // closing inline tags.
  if (paragraph.lastChild?.type.name === "hard_break") html += "<br>";
  openOnly([]);
  return html;
}

/** A key changes one paragraph; the others keep their identity, and with it their HTML. */
const written = new WeakMap<Node, string>();

function blockHtml(node: Node): string {
  const known = written.get(node);
  if (known !== undefined) return known;
  const isItem = node.type.name === "list_item";
  const [open, close] = isItem ? ["<li>", "</li>"] : tags(node.type.spec.toDOM?.(node));
  const html = open + (node.isTextblock ? inlineHtml(node) : node.children.map(blockHtml).join("")) + close;
  written.set(node, html);
  return html;
}

export function docToHtml(doc: Node): RichTextHtml {
  return doc.children.map(blockHtml).join("") as RichTextHtml;
}

/** Old flat lists come out nested. */
export function htmlToDoc(html: string | undefined): Node {
  const { body } = new DOMParser().parseFromString(
    `<body>${sanitizeRichHtml(html ?? "").replace(LAST_BREAK, "")}`,
    "text/html",
  );
  // Without preserveWhitespace, runs of blanks would collapse and those at a paragraph's ends
  // would go.
  const doc = SchemaParser.fromSchema(schema).parse(body, { preserveWhitespace: true });
  // linesOf adds an item's indent to its list depth and docOf nests by the sum, so the classes are
  // no longer needed.
  return /indent-\d/.test(html ?? "") ? docOf(linesOf(doc)) : doc;
}
