import type { Html } from "api/ids";
import { sanitizeMessage } from "api/rules/comments";
import { isUuid } from "lib/id";
import { readLink } from "model/links";
import { DOMSerializer, type Node, Schema, DOMParser as SchemaParser } from "prosemirror-model";

/** What is pasted keeps its lines, bold, italic, links and mentions. */
export const schema = new Schema({
  nodes: {
    doc: { content: "paragraph+" },
    paragraph: { content: "inline*", parseDOM: [{ tag: "p, li, h1, h2, h3, h4, h5, h6, tr" }], toDOM: () => ["p", 0] },
    text: { group: "inline" },
    hard_break: {
      group: "inline",
      inline: true,
      selectable: false,
      leafText: () => "\n",
      parseDOM: [{ tag: "br" }],
      toDOM: () => ["br"],
    },
    mention: {
      group: "inline",
      inline: true,
      atom: true,
      selectable: false,
      attrs: { editorId: {}, name: {} },
      leafText: ({ attrs }) => `@${attrs.name}`,
      parseDOM: [
        {
          tag: "span[data-editor-id]",
          getAttrs: ({ dataset: { editorId }, textContent }) =>
            isUuid(editorId) && { editorId, name: textContent.replace(/^@/, "") },
        },
      ],
      toDOM: ({ attrs }) => ["span", { class: "mention", "data-editor-id": attrs.editorId }, `@${attrs.name}`],
    },
  },
  marks: {
    link: {
      attrs: { href: {} },
      inclusive: false,
      parseDOM: [{ tag: "a[href]", getAttrs: (a) => readLink(a.getAttribute("href") ?? "") ?? false }],
      toDOM: ({ attrs }) => ["a", { href: attrs.href }, 0],
    },
    bold: {
      // Some programs wrap all that is copied in a <b> that isn't bold.
      parseDOM: [{ tag: "strong" }, { tag: "b", getAttrs: ({ style }) => style.fontWeight !== "normal" && null }],
      toDOM: () => ["strong", 0],
    },
    italic: { parseDOM: [{ tag: "em, i" }], toDOM: () => ["em", 0] },
  },
});

export function messageToDoc(message: Html): Node {
  const { body } = new DOMParser().parseFromString(`<body>${sanitizeMessage(message)}`, "text/html");
  // Without preserveWhitespace, runs of blanks and the tabs from insertTab would collapse. An
  // empty message still gives one empty paragraph, as the doc needs at least one.
  return SchemaParser.fromSchema(schema).parse(body, { preserveWhitespace: true });
}

export function docToMessage(doc: Node): Html {
  const holder = document.createElement("div");
  holder.append(DOMSerializer.fromSchema(schema).serializeFragment(doc.content));
  // innerHTML escapes text, so a name like "<img src=x>" is stored as characters and not as an
  // element.
  return holder.innerHTML;
}
