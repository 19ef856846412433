// What a block sets for its whole text must not be hidden by formats inside the text.
import { mapValues } from "lib/collections";
import { type InlineAttribute, sanitizeRichHtml } from "model/rich-html";
import { readTokens } from "model/rich-html/tokens";
import type { Block, CellStyle, Entity, RichTextHtml, TableBlock, TextAttributes } from "model/types";

const MARKS: Readonly<Record<InlineAttribute, { readonly property: string; readonly tags?: string }>> = {
  textColor: { property: "color" },
  fontFamily: { property: "font-family" },
  fontSize: { property: "font-size" },
  letterSpacing: { property: "letter-spacing" },
  fontStyle: { property: "font-style", tags: "i|em" },
  fontWeight: { property: "font-weight", tags: "b|strong" },
  textTransform: { property: "text-transform" },
  textDecoration: { property: "text-decoration", tags: "u|s" },
};

/** What a block can have of its own in place of its text style's. */
export const styleAttributes: readonly (keyof TextAttributes)[] = [
  ...(Object.keys(MARKS) as InlineAttribute[]),
  "lineHeight",
  "paragraphSpacing",
];

/** In sanitised text "<" and ">" stand for nothing but tags, and a quote in a style is written "&quot;". */
function withoutMark(html: string, { property, tags }: (typeof MARKS)[InlineAttribute]): string {
  const declaration = new RegExp(`(?<=[";])${property}:(?:&quot;|[^;"<>])*(?=[^<>]*>)`, "g");
  const plain = html.replace(declaration, "");
  return tags ? plain.replace(new RegExp(`<(/?)(?:${tags})(?=[ >])`, "g"), "<$1span") : plain;
}

/** Those that set nothing any more: the editor leaves them out, which would count as a change. */
function withoutBareMarks(html: string): string {
  const open: boolean[] = [];
  return html.replace(/<span[^>]*>|<\/span>/g, (tag) => {
    const isBare = tag === "</span>" ? open.pop() : tag === "<span>";
    if (tag !== "</span>") open.push(isBare === true);
    return isBare ? "" : tag;
  });
}

export function htmlWithout(html: RichTextHtml, names: readonly string[]): RichTextHtml {
  const clean = sanitizeRichHtml(html);
  const stripped = names.flatMap((name) => MARKS[name as InlineAttribute] ?? []).reduce<string>(withoutMark, clean);
  return stripped === clean ? html : (withoutBareMarks(sanitizeRichHtml(stripped)) as RichTextHtml);
}

export const bodyOf = (entity: Entity | undefined): RichTextHtml | undefined =>
  entity && "body" in entity ? entity.body : undefined;

/** To compare what a text says: a size that is chosen for all of it takes those of single words away. */
export function wordsInOneSize(block: Block | undefined): RichTextHtml | undefined {
  const body = bodyOf(block);
  return body && htmlWithout(body, ["fontSize"]);
}

/** The size that all words have, in em of their block's; nothing where they differ. */
export function commonSize(html: RichTextHtml | undefined): number | undefined {
  const words = readTokens(sanitizeRichHtml(html ?? "")).filter(({ text }) => text.trim() && !text.startsWith("<"));
  const sizes = words.map(({ look }) =>
    [...look.matchAll(/(?<=[";])font-size:([\d.]+)em/g)].reduce((size, [, em]) => size * Number(em), 1),
  );
  const [first = 1, ...others] = sizes;
  return others.every((size) => size === first) ? first : undefined;
}

function tableWithout(table: TableBlock, names: readonly string[]): TableBlock {
  const keys = names.map((name) => (name === "fontStyle" ? "cellFontStyle" : name));
  const kept = (style: CellStyle) => Object.fromEntries(Object.entries(style).filter(([key]) => !keys.includes(key)));
  return {
    ...table,
    cells: table.cells.map((row) => row.map((cell) => cell && htmlWithout(cell, names))),
    cellStyles: table.cellStyles && mapValues(table.cellStyles, kept),
  };
}

/** The block without these formats inside its text or its cells. */
export function withoutMarks<Target extends Block>(block: Target, names: readonly string[]): Target {
  if (names.length === 0) return block;
  if (block.type === "table") return tableWithout(block, names) as Target;
  return "body" in block && block.body ? { ...block, body: htmlWithout(block.body, names) } : block;
}
