// A text as people see it: paragraphs, each at a depth of a list. Commands on lists change these and build the tree anew.
import { type ListType, schema } from "app/text/editor/schema";
import type { Node } from "prosemirror-model";

export interface Line {
  readonly paragraph: Node;
  /** 0 outside lists. */
  readonly depth: number;
  readonly list?: ListType;
  /** The number that its list begins with. */
  readonly start?: number;
}

export interface PlacedLine extends Line {
  /** Where its text begins and ends. */
  readonly from: number;
  readonly to: number;
}

export function linesOf(doc: Node): readonly PlacedLine[] {
  const lines: PlacedLine[] = [];
  function visit(parent: Node, start: number, place: Omit<Line, "paragraph">): void {
    parent.forEach((node, offset) => {
      const from = start + offset + 1;
      if (node.isTextblock) lines.push({ ...place, paragraph: node, from, to: from + node.content.size });
      else if (node.type.name === "list_item") visit(node, from, { ...place, depth: place.depth + node.attrs.indent });
      else visit(node, from, { depth: place.depth + 1, list: node.type.name as ListType, start: node.attrs.start });
    });
  }
  visit(doc, 0, { depth: 0 });
  return lines;
}

/** A numbered list goes on, unless the next one asks for a number of its own. */
export function continues(list: Pick<Line, "list" | "start">, next: Pick<Line, "list" | "start">): boolean {
  return list.list === next.list && [undefined, 1, list.start].includes(next.start);
}

/** Every line takes the deeper ones that follow it; no level is left out. */
function blocksOf(lines: readonly Line[]): readonly Node[] {
  const groups: { readonly first: Line; readonly items: Node[] }[] = [];
  for (let index = 0; index < lines.length; ) {
    const line = lines[index] as Line;
    let end = index + 1;
    while (line.list && (lines[end]?.depth ?? 0) > line.depth) end += 1;
    if (!line.list || !groups.at(-1) || !continues(groups.at(-1)?.first ?? {}, line))
      groups.push({ first: line, items: [] });
    const nested = blocksOf(lines.slice(index + 1, end));
    if (line.list) groups.at(-1)?.items.push(schema.node("list_item", null, [line.paragraph, ...nested]));
    index = end;
  }
  return groups.map(({ first: { list, start = 1, paragraph }, items }) =>
    list ? schema.node(list, { start }, items) : paragraph,
  );
}

export function docOf(lines: readonly Line[]): Node {
  return schema.node("doc", null, blocksOf(lines));
}
