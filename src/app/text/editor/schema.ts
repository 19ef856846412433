/*
 * Defines which documents the editor can hold and how they are read from HTML and written back. A
 * document is a row of paragraphs and lists; list items open with a paragraph and may hold further
 * lists. The marks come from their own module, and `markToAttributes` translates them into the
 * attributes that blocks use, so that both can be compared and merged.
 */
import { marks } from "app/text/editor/marks";
import { toRgb } from "lib/color";
import type { TextAttributes } from "model/types";
import { type Mark, type MarkType, type NodeSpec, Schema } from "prosemirror-model";

export type ListType = "bullet_list" | "ordered_list" | "checked_list" | "unchecked_list";
export type MarkName = keyof typeof marks;

const list = { group: "block list", content: "list_item+" };

/**
 * A plain `ul` rule matches these lists too. ProseMirror gives rules a priority of 50 unless told
 * otherwise, so 55 has this one tried first; without it they would be read as bullets.
 */
const checkList = (checked: boolean): NodeSpec => ({
  ...list,
  parseDOM: [{ tag: `ul[data-checked="${checked}"]`, priority: 55 }],
  toDOM: () => ["ul", { "data-checked": String(checked) }, 0],
});

/**
 * One to six digits count, anything else is 1: "12" gives 12, while "-3", "1234567" and a missing
 * attribute (null) give 1.
 */
const readStart = (start: unknown) => (/^\d{1,6}$/.test(String(start)) ? Number(start) : 1);

/**
 * The order matters: `paragraph` is the first of the group "block", which makes it the node
 * ProseMirror fills in where a block is required.
 */
const nodes = {
  doc: { content: "block+" },
  paragraph: {
    group: "block",
    content: "inline*",
    // Headings and the rows of a table are lines of their own when they are pasted.
    parseDOM: [{ tag: "p" }, { tag: "h1, h2, h3, h4, h5, h6, tr" }, { tag: "pre", preserveWhitespace: true }],
    toDOM: () => ["p", 0],
  },
  text: { group: "inline" },
  hard_break: {
    group: "inline",
    inline: true,
    selectable: false,
    linebreakReplacement: true,
    // One character for a node that takes one position, so offsets in the text and in the
    // paragraph agree.
    leafText: () => "\n",
    parseDOM: [{ tag: "br" }],
    toDOM: () => ["br"],
  },
  bullet_list: { ...list, parseDOM: [{ tag: "ul" }], toDOM: () => ["ul", 0] },
  ordered_list: {
    ...list,
    attrs: { start: { default: 1, validate: "number" } },
    parseDOM: [{ tag: "ol", getAttrs: (element) => ({ start: readStart(element.getAttribute("start")) }) }],
    toDOM: ({ attrs }) => ["ol", readStart(attrs.start) === 1 ? {} : { start: attrs.start }, 0],
  },
  checked_list: checkList(true),
  unchecked_list: checkList(false),
  list_item: {
    content: "paragraph list*",
    defining: true,
    // Older texts nest by a class on the items of a flat list.
    attrs: { indent: { default: 0, validate: "number" } },
    parseDOM: [
      { tag: "li", getAttrs: (element) => ({ indent: Number(/indent-([1-9])\b/.exec(element.className)?.[1] ?? 0) }) },
    ],
    // For the side of its marker; stored texts do without.
    toDOM: () => ["li", { dir: "auto" }, 0],
  },
} satisfies Record<string, NodeSpec>;

export const schema = new Schema({ nodes, marks });

export function markType(name: MarkName): MarkType {
  return schema.marks[name];
}

/** A mark as the attributes that blocks have; the size stays in em of the block's. */
export function markToAttributes({ type, attrs }: Mark): (TextAttributes & { readonly href?: string }) | undefined {
  // A mark for a single style keeps its value under its own name, as "font-size" does in
  // `attrs["font-size"]`. A link has several attributes and is read separately below.
  const value = attrs[type.name];
  switch (type.name as MarkName) {
    case "color":
      return { textColor: toRgb(value) };
    case "font-family":
      // The first family alone, without double quotes: `"My Font", serif` becomes `My Font`.
      return { fontFamily: value.split(",")[0].replaceAll('"', "") };
    case "font-size":
      return { fontSize: value };
    case "letter-spacing":
      return { letterSpacing: value };
    case "font-style":
      return { fontStyle: value };
    case "font-weight":
      return { fontWeight: value };
    case "text-transform":
      return { textTransform: value };
    case "text-decoration":
      return { textDecoration: value };
    case "link":
      // Decoration and colour are left out when unset, because a key holding undefined would still
      // cover another value when the result is spread over it.
      return {
        href: attrs.href,
        ...(attrs["text-decoration"] && { textDecoration: attrs["text-decoration"] }),
        ...(attrs.color && { textColor: toRgb(attrs.color) }),
      };
    default:
      return undefined;
  }
}
